#include "server/CrystalMaker.h"

#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalAttributeGenerator.h"
#include "simulation/economy/crystals/CrystalAttributeManager.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"

namespace qorv {
namespace {

// Draws any modifier of a kind that the crystal does not have yet.
class AnyModifier final : public ICrystalAttributeProvider<std::string> {
  QORV_TYPE(AnyModifier, ICrystalAttributeProvider<std::string>)
 public:
  std::string SelectAttribute(ServerShared::EventParticipant* a_participant) override {
    const auto* present = a_participant->GetDataByType<CrystalPropertyModifierData>();
    std::vector<std::string> names;
    for (const auto& [name, modifier] : CrystalAttributeManager::Instance()->Manifest->PropertyModifierTemplates) {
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

}  // namespace

Ref<CrystalAttributeData> CrystalMaker::Make(int32_t a_generatorID, GameEventParticipant& a_event) {
  const ClientGeneratorInformation* known = CrystalAttributeManager::Instance()->GetClientGenerator(a_generatorID);
  if (!known || known->PossibleRarity.empty()) return nullptr;
  CrystalAttributeGenerator generator;
  generator.SlotProvider = New<SlotTableCrystalAttributeProvider>(known->SlotTable);
  generator.FactionProvider = New<FixedFactionAttributeProvider>(known->Faction);
  generator.RarityProvider = New<FixedRarityAttributeProvider>(AnyModifier::Draw(known->PossibleRarity, a_event));
  generator.SetIndexProvider = New<SetIndexTableCrystalAttributeProvider>("Sets");
  generator.PrimaryModifierProvider = New<AnyModifier>();
  generator.SecondaryModifierProvider = generator.PrimaryModifierProvider;
  Ref<CrystalAttributeData> crystal = generator.GenerateData(a_event);
  return crystal->Slot > 0 ? crystal : nullptr;
}

}  // namespace qorv
