/*
 * Combines a crystal's attributes and level with the shared tables that give them meaning. Upgrade
 * prices, refunds and unlock levels come from CrystalLevelDataManager, looked up by the rarity in
 * AttributeData, while CrystalAttributeManager resolves modifier names. Modifier objects are built
 * anew for each request from the current Level, so a changed level shows in the next call. The
 * level and price methods need AttributeData to be set.
 */
#include "simulation/economy/crystals/CrystalInstance.h"

#include <fmt/format.h>

#include "foundation/json/JsonMarks.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalAttributeManager.h"
#include "simulation/economy/crystals/CrystalLevelDataManager.h"
#include "simulation/economy/crystals/CrystalSetManager.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"

namespace qorv {

QORV_DESCRIBE(CrystalInstance) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("AttributeData", &Self::AttributeData).InJson();
  type.Add("Level", &Self::Level).InJson();
}

LogSubSystem& CrystalInstance::SubSys = LogSubSystem::Create("CrystalInstance");

static CrystalLevelDataManager& Levels() {
  return CoreManager::Ensure<CrystalLevelDataManager>();
}

CrystalInstance::CrystalInstance() = default;
CrystalInstance::~CrystalInstance() = default;
CrystalInstance::CrystalInstance(Ref<CrystalAttributeData> a_attributes, int32_t a_startingLevel)
    : AttributeData(std::move(a_attributes)), Level(a_startingLevel) {
  // The flag is stored in AttributeData, so this has to follow the member initialisers. With null
  // attributes it does nothing.
  SetIsNew(true);
}
CrystalInstance::CrystalInstance(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

// Searches the slots of the citizens in the town and compares addresses, so an equal crystal in
// another object does not match. The cost grows with the number of citizens. Without a current
// player or a town the result is also null.
CitizenData* CrystalInstance::Owner() const {
  const PlayerData* player = PlayerData::Current();
  if (!player || !player->Town) return nullptr;
  for (const Ref<CitizenData>& unit : player->Town->AllCitizens) {
    if (!unit || !unit->CrystalSlotData) continue;
    for (const Ref<CrystalInstance>& worn : unit->CrystalSlotData->CrystalSlots()) {
      if (worn.Get() == this) return unit.Get();
    }
  }
  return nullptr;
}

std::string CrystalInstance::PrimaryModifierName() const {
  return AttributeData->PrimaryModifierName;
}
bool CrystalInstance::IsNew() const {
  return AttributeData && AttributeData->IsNew();
}
// The crystal has no flag of its own. Whoever else holds the same attributes object sees the
// change too.
void CrystalInstance::SetIsNew(bool a_isNew) {
  if (AttributeData) AttributeData->SetIsNew(a_isNew);
}

// Throws std::out_of_range if the level table has no entry for the rarity, as do the price methods
// below.
bool CrystalInstance::GetCanUpgrade() const {
  return Levels().CanCrystalUpgrade(AttributeData->Rarity, Level);
}
int32_t CrystalInstance::GetCurrencyCostToLevelUp() const {
  return Levels().GetUpgradeCost(AttributeData->Rarity, Level);
}
int32_t CrystalInstance::GetCurrencySellValue() const {
  return Levels().GetRefundAmount(AttributeData->Rarity, Level);
}
const CostTableAddress& CrystalInstance::GetRemoveCostTableAddress() const {
  return Levels().GetRemoveCostTableAddresss(AttributeData->Rarity);
}

int32_t CrystalInstance::MaxSecondaryModifierCount() const {
  return static_cast<int32_t>(AttributeData->SecondaryModifierNames.size());
}
// Comes from the level table, not from the list of names, so it can exceed
// MaxSecondaryModifierCount. GetSecondaryPropertyModifier returns null for the surplus indices.
int32_t CrystalInstance::ActiveSecondaryModifierCount() const {
  return Levels().GetActiveSecondaryModifierCount(AttributeData->Rarity, Level);
}
int32_t CrystalInstance::GetSecondaryUnlockLevel(int32_t a_index) const {
  return Levels().GetSecondaryModifierUnlockLevel(AttributeData->Rarity, a_index);
}

bool CrystalInstance::HasValidPrimaryModifier() const {
  return AttributeData && CrystalAttributeManager::FindModifier(AttributeData->PrimaryModifierName);
}

// Takes the level as a parameter so that a preview of the next level does not have to touch the
// crystal.
static Ref<CrystalPropertyModifier> PrimaryAt(const CrystalAttributeData& a_attributes, int32_t a_level) {
  return New<CrystalPropertyPrimaryModifier>(CrystalAttributeManager::FindModifier(a_attributes.PrimaryModifierName),
                                             a_attributes.Rarity, a_level);
}

Ref<CrystalPropertyModifier> CrystalInstance::GetPrimaryPropertyModifier() const {
  return PrimaryAt(*AttributeData, Level);
}
Ref<CrystalPropertyModifier> CrystalInstance::GetNextLevelPrimaryPropertyModifier() const {
  // At the maximum level this gives the current modifier again. With four upgrade costs in the
  // table, level 4 yields the modifier of level 5, and level 5 yields that of level 5.
  return PrimaryAt(*AttributeData, GetCanUpgrade() ? Level + 1 : Level);
}

bool CrystalInstance::HasSecondaryPropertyModifierAtIndex(int32_t a_index) const {
  // The null test must stay ahead of the count, which dereferences AttributeData.
  return a_index >= 0 && AttributeData && a_index < MaxSecondaryModifierCount();
}
bool CrystalInstance::IsSecondaryPropertyModiferValidAtIndex(int32_t a_index) const {
  return HasSecondaryPropertyModifierAtIndex(a_index) &&
         CrystalAttributeManager::FindModifier(GetSecondaryPropertyModiferNameAtIndex(a_index));
}
std::string CrystalInstance::GetSecondaryPropertyModiferNameAtIndex(int32_t a_index) const {
  if (!HasSecondaryPropertyModifierAtIndex(a_index)) return "<unknown>";
  return AttributeData->SecondaryModifierNames[static_cast<size_t>(a_index)];
}

// Does not ask whether the modifier is unlocked at the current level. Callers that want active
// ones must stay below ActiveSecondaryModifierCount.
Ref<CrystalPropertyModifier> CrystalInstance::GetSecondaryPropertyModifier(int32_t a_index) const {
  if (!HasSecondaryPropertyModifierAtIndex(a_index)) return nullptr;
  const std::string name = GetSecondaryPropertyModiferNameAtIndex(a_index);
  return New<CrystalPropertySecondaryModifier>(CrystalAttributeManager::FindModifier(name), AttributeData->Rarity);
}

// Finds the modifier that unlocks exactly at this level. With unlock levels 5 and 10, level 10
// returns index 1, while level 7 passes 5 and 10, reaches 0 and returns null. If two share a
// level, the first one wins.
Ref<CrystalPropertyModifier> CrystalInstance::GetSecondaryPropertyModifierAtLevel(int32_t a_level) const {
  for (int32_t index = 0;; ++index) {
    const int32_t unlockLevel = GetSecondaryUnlockLevel(index);
    // The table answers 0 for an index past its end, and this is what ends the loop.
    if (unlockLevel == 0) return nullptr;
    if (unlockLevel == a_level) return GetSecondaryPropertyModifier(index);
  }
}

LocalizationText* CrystalInstance::GetCrystalDisplayName(const CrystalAttributeData& a_attributes) {
  const CrystalSetTemplate* set = CrystalSetManager::Find(a_attributes.SetIndex);
  // The text still belongs to the set template, so the caller gets a borrowed pointer.
  return set ? set->DisplayName.Get() : nullptr;
}

std::string CrystalInstance::ToString() const {
  return fmt::format("Crystal Level {} Attributes: {}", Level, AttributeData ? AttributeData->ToString() : "");
}

}  // namespace qorv
