/*
 * Builds a crystal by asking one provider after another, and connects the table providers for
 * slots and sets to CrystalAttributeManager. GenerateData works on a clone of the participant and
 * adds the choices made so far to it, so later providers can react to earlier ones.
 * GetAllPossibleSetIndexes takes a separate path: it lists the sets of a provider without drawing
 * a random number.
 */
#include "simulation/economy/crystals/CrystalAttributeGenerator.h"

#include <algorithm>

#include "foundation/json/JsonMarks.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalAttributeManager.h"
#include "simulation/economy/crystals/CrystalLevelDataManager.h"
#include "simulation/economy/rules/DescribeRule.h"
#include "simulation/economy/rules/EventParticipant.h"

namespace qorv {

QORV_DESCRIBE_PLAIN(FixedSlotAttributeProvider)
QORV_DESCRIBE_PLAIN(FixedSetIndexAttributeProvider)
QORV_DESCRIBE_PLAIN(FixedFactionAttributeProvider)
QORV_DESCRIBE_PLAIN(FixedRarityAttributeProvider)
QORV_DESCRIBE_PLAIN(SlotTableCrystalAttributeProvider)
QORV_DESCRIBE_PLAIN(SetIndexTableCrystalAttributeProvider)
QORV_DESCRIBE_PLAIN(RarityTableCrystalAttributeProvider)
QORV_DESCRIBE_PLAIN(ModifierNameTableCrystalAttributeProvider)
QORV_DESCRIBE(CrystalAttributeGenerator) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("DebugName", &Self::DebugName).InJson();
  type.Add("GeneratorID", &Self::GeneratorID).InJson();
  type.Add("SlotProvider", &Self::SlotProvider).InJson();
  type.Add("FactionProvider", &Self::FactionProvider).InJson();
  type.Add("RarityProvider", &Self::RarityProvider).InJson();
  type.Add("SetIndexProvider", &Self::SetIndexProvider).InJson();
  type.Add("PrimaryModifierProvider", &Self::PrimaryModifierProvider).InJson();
  type.Add("SecondaryModifierProvider", &Self::SecondaryModifierProvider).InJson();
}
QORV_DESCRIBE(CrystalAttributeGeneratorSlotData) {}
QORV_DESCRIBE(CrystalPropertyModifierData) {}

static CrystalAttributeManager& Tables() {
  return CoreManager::Ensure<CrystalAttributeManager>();
}

int32_t SlotTableCrystalAttributeProvider::SelectAttribute(ServerShared::EventParticipant* a_participant) {
  return Tables().GetSlotFromTable(m_tableName, *a_participant);
}
int32_t SetIndexTableCrystalAttributeProvider::SelectAttribute(ServerShared::EventParticipant* a_participant) {
  return Tables().GetSetIndexFromTable(m_tableName, *a_participant);
}
// Appends to a_list and keeps what is already in it. An unknown table adds nothing.
void SetIndexTableCrystalAttributeProvider::PopulateLootList(std::vector<int32_t>& a_list) const {
  const auto& tables = Tables().Manifest->SetIndexTables;
  const auto table = tables.find(m_tableName);
  if (table == tables.end()) return;
  for (const int32_t value : table->second->GetAllPossibleValues()) a_list.push_back(value);
}

bool CrystalPropertyModifierData::ContainsType(const CrystalPropertyModifierType& a_type) const {
  // Two types are equal only if category, modifier type and operator all match.
  return std::ranges::find(m_existingTypes, a_type) != m_existingTypes.end();
}

// The results depend on the order of the random numbers.
Ref<CrystalAttributeData> CrystalAttributeGenerator::GenerateData(
    const ServerShared::EventParticipant& a_participant) const {
  // The clone receives the data added below, so the caller's participant is left as it was.
  const Ref<ServerShared::EventParticipant> event = a_participant.Clone();
  const auto crystal = New<CrystalAttributeData>();
  crystal->Slot = SlotProvider->SelectAttribute(event.Get());
  crystal->Faction = FactionProvider->SelectAttribute(event.Get());
  // Must be known before the loop below, because the rarity decides how many secondary modifiers
  // are drawn.
  crystal->Rarity = RarityProvider->SelectAttribute(event.Get());
  crystal->SetIndex = SetIndexProvider->SelectAttribute(event.Get());

  event->AddData(New<CrystalAttributeGeneratorSlotData>(crystal->Slot));
  const auto chosen = New<CrystalPropertyModifierData>();
  const auto choose = [&](ICrystalAttributeProvider<std::string>& a_provider) {
    std::string name = a_provider.SelectAttribute(event.Get());
    // A name without a modifier template is still returned and stored in the crystal, but it is
    // not recorded in chosen, so ContainsType cannot find it.
    if (const auto kind = CrystalAttributeManager::FindModifier(name)) {
      chosen->AddType({kind->Category, kind->ModifierType, kind->Operator});
    }
    return name;
  };
  crystal->PrimaryModifierName = choose(*PrimaryModifierProvider);
  // The primary modifier is already in chosen at this point, so the first secondary choice can
  // take it into account. The provider of the primary modifier runs before this data is added.
  event->AddData(chosen);
  const auto& levels = CoreManager::Ensure<CrystalLevelDataManager>();
  // A count of 0 or less skips the loop and leaves the crystal without secondary modifiers. With a
  // count of 2, two names are added in the order drawn.
  for (int32_t i = levels.GetMaxSecondaryModifierCount(crystal->Rarity); i > 0; --i) {
    crystal->SecondaryModifierNames.push_back(choose(*SecondaryModifierProvider));
  }
  crystal->SetIsNew(true);
  return crystal;
}

std::vector<int32_t> CrystalAttributeGenerator::GetAllPossibleSetIndexes() const {
  std::vector<int32_t> sets;
  // ILootDataPopulator is not a base of the provider interface, so only a dynamic_cast can tell
  // whether this provider lists its values. If it does not, the result is empty, just as for an
  // unknown table.
  const auto* known = dynamic_cast<const ILootDataPopulator<int32_t>*>(SetIndexProvider.Get());
  if (known) known->PopulateLootList(sets);
  return sets;
}

}  // namespace qorv
