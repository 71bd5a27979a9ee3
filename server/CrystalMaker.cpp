#include "server/CrystalMaker.h"

#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalAttributeGenerator.h"
#include "simulation/economy/crystals/CrystalAttributeManager.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"

namespace qorv {
namespace {

// Chooses a random modifier that the crystal does not have yet.
class AnyModifier final : public ICrystalAttributeProvider<std::string> {
  QORV_TYPE(AnyModifier, ICrystalAttributeProvider<std::string>)
 public:
  std::string SelectAttribute(ServerShared::EventParticipant* a_participant) override {
    const auto* present = a_participant->GetDataByType<CrystalPropertyModifierData>();
    std::vector<std::string> names;
    for (const auto& [name, modifier] : CrystalAttributeManager::Get().Manifest->PropertyModifierTemplates) {
      const bool isThere =
          present && present->ContainsType({modifier->Category, modifier->ModifierType, modifier->Operator});
      if (!isThere) names.push_back(name);
    }
    return names.empty() ? std::string() : Draw(names, *a_participant);
  }

  template <class T>
  static T Draw(const std::vector<T>& a_values, ServerShared::EventParticipant& a_participant) {
    RandomManager& random = *dynamic_cast<GameEventParticipant&>(a_participant).Game->Random;
    return a_values[static_cast<size_t>(random.NextInt(0, static_cast<int32_t>(a_values.size())))];
  }
};
QORV_DESCRIBE(AnyModifier) {}

Ref<CrystalAttributeData> Generate(const std::string& a_slots, Enums::FACTION a_faction, Enums::RARITY a_rarity,
                                   GameEventParticipant& a_event) {
  CrystalAttributeGenerator generator;
  generator.SlotProvider = New<SlotTableCrystalAttributeProvider>(a_slots);
  generator.FactionProvider = New<FixedFactionAttributeProvider>(a_faction);
  generator.RarityProvider = New<FixedRarityAttributeProvider>(a_rarity);
  generator.SetIndexProvider = New<SetIndexTableCrystalAttributeProvider>("Sets");
  generator.PrimaryModifierProvider = New<AnyModifier>();
  generator.SecondaryModifierProvider = generator.PrimaryModifierProvider;
  Ref<CrystalAttributeData> crystal = generator.GenerateData(a_event);
  return crystal->Slot > 0 ? crystal : nullptr;
}

}  // namespace

Ref<CrystalAttributeData> CrystalMaker::Make(int32_t a_generatorID, GameEventParticipant& a_event) {
  const ClientGeneratorInformation* known = CrystalAttributeManager::Get().GetClientGenerator(a_generatorID);
  if (!known || known->PossibleRarity.empty()) return nullptr;
  return Generate(known->SlotTable, known->Faction, AnyModifier::Draw(known->PossibleRarity, a_event), a_event);
}

Ref<CrystalAttributeData> CrystalMaker::Make(Enums::FACTION a_faction, Enums::RARITY a_rarity,
                                             GameEventParticipant& a_event) {
  std::vector<std::string> slots;
  for (const auto& [name, table] : CrystalAttributeManager::Get().Manifest->SlotTables) slots.push_back(name);
  return slots.empty() ? nullptr : Generate(AnyModifier::Draw(slots, a_event), a_faction, a_rarity, a_event);
}

}  // namespace qorv
