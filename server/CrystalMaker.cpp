#include "server/CrystalMaker.h"

#include <algorithm>

#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalAttributeGenerator.h"
#include "simulation/economy/crystals/CrystalAttributeManager.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"

namespace qorv {
namespace {

// Returns false if none of the units that can wear the crystals of a faction profits from the modifier.
bool IsUseful(const Ref<CrystalPropertyModifierTemplate>& a_modifier, Enums::FACTION a_faction) {
  const auto modifier = New<CrystalPropertyPrimaryModifier>(a_modifier, Enums::RARITY::COMMON, 1);
  return std::ranges::any_of(UnitManager::Get().Manifest->ResourceIDMap, [&](const auto& a_entry) {
    const UnitTemplate& unit = *a_entry.second;
    return (a_faction == Enums::FACTION::GENERIC || unit.Faction == a_faction) &&
           unit.CanUseCrystalModifier(modifier.Get());
  });
}

// Chooses a random useful modifier that the crystal does not have yet.
class AnyModifier final : public ICrystalAttributeProvider<std::string> {
  QORV_TYPE(AnyModifier, ICrystalAttributeProvider<std::string>)
 public:
  explicit AnyModifier(Enums::FACTION a_faction) : m_faction(a_faction) {}

  std::string SelectAttribute(ServerShared::EventParticipant* a_participant) override {
    const auto* present = a_participant->GetDataByType<CrystalPropertyModifierData>();
    std::vector<std::string> names;
    for (const auto& [name, modifier] : CrystalAttributeManager::Get().Manifest->PropertyModifierTemplates) {
      const bool isThere =
          present && present->ContainsType({modifier->Category, modifier->ModifierType, modifier->Operator});
      if (!isThere && IsUseful(modifier, m_faction)) names.push_back(name);
    }
    return names.empty() ? std::string() : Draw(names, *a_participant);
  }

  template <class T>
  static T Draw(const std::vector<T>& a_values, ServerShared::EventParticipant& a_participant) {
    RandomManager& random = *dynamic_cast<GameEventParticipant&>(a_participant).Game->Random;
    return a_values[static_cast<size_t>(random.NextInt(0, static_cast<int32_t>(a_values.size())))];
  }

 private:
  Enums::FACTION m_faction;
};
QORV_DESCRIBE(AnyModifier) {}

Ref<CrystalAttributeData> Generate(const std::string& a_slots, Enums::FACTION a_faction, Enums::RARITY a_rarity,
                                   GameEventParticipant& a_event) {
  CrystalAttributeGenerator generator;
  generator.SlotProvider = New<SlotTableCrystalAttributeProvider>(a_slots);
  generator.FactionProvider = New<FixedFactionAttributeProvider>(a_faction);
  generator.RarityProvider = New<FixedRarityAttributeProvider>(a_rarity);
  generator.SetIndexProvider = New<SetIndexTableCrystalAttributeProvider>("Sets");
  generator.PrimaryModifierProvider = New<AnyModifier>(a_faction);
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
