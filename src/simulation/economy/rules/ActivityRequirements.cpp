/*
 * Judges events of the game against configured conditions and describes the fields that hold these
 * conditions. Battle requirements share one path: ReqCombatActivity fetches the CombatActivityData
 * from the participant, turns down battles against players while the locksmith is full, and then
 * asks the subclass through EvaluateData. The other requirements compare a record or a building
 * with their configured value. Where a record can be present but incomplete, ValidateRequirement
 * is overridden to look into it as well.
 */
#include "simulation/economy/rules/ActivityRequirements.h"

#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/rules/DescribeRule.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/RegionTemplate.h"
#include "simulation/world/WorldMapManager.h"

namespace qorv {

// A PLAIN entry names no field, VALUE names one and TWO names two. ReqRequestFactionTowerTokens
// and ReqRequestFactionUnitTokens are plain although they have m_faction, because they inherit it
// from ReqRequestFactionTokens, whose entry names it.
QORV_DESCRIBE_PLAIN(ReqCombatActivity)
QORV_DESCRIBE_VALUE(ReqAcquireMeteorsFromFactionRegion, m_faction)
QORV_DESCRIBE_VALUE(ReqEventFactionTowersDestroyed, m_faction)
QORV_DESCRIBE_TWO(ReqUseFactionUnitsInPVP, m_faction, m_numberUnitsRequired)
QORV_DESCRIBE_TWO(ReqUseFactionUnitsInMeteorMap, m_faction, m_numberUnitsRequired)
QORV_DESCRIBE_TWO(ReqUseFactionUnitsInEventMap, m_faction, m_numberUnitsRequired)
QORV_DESCRIBE_VALUE(ReqUseUnitInPVP, m_unitID)
QORV_DESCRIBE_VALUE(ReqUseUnitInMeteorMap, m_unitID)
QORV_DESCRIBE_PLAIN(ReqUseRandomFactionUnit)
QORV_DESCRIBE_PLAIN(ReqCombatNewStarsEarned)
QORV_DESCRIBE_PLAIN(ReqUpgradeCitizen)
QORV_DESCRIBE_PLAIN(ReqUpgradeTower)
QORV_DESCRIBE_PLAIN(ReqUpgradeCrystal)
QORV_DESCRIBE_VALUE(ReqUpgradeCitizenLevel, m_minRequiredLevel)
QORV_DESCRIBE_VALUE(ReqUpgradeDefenseTower, m_minRequiredLevel)
QORV_DESCRIBE_VALUE(ReqUpgradeCrystalLevel, m_upgradeSuccessful)
QORV_DESCRIBE_VALUE(ReqTownLevelChanged, m_levelRequired)
QORV_DESCRIBE_PLAIN(ReqGainedNewCitizen)
QORV_DESCRIBE_PLAIN(ReqGainedNewTower)
QORV_DESCRIBE_VALUE(ReqBuildingDimensionMatches, Dimension)
QORV_DESCRIBE_PLAIN(ReqBuildingIsDefenseBuilding)
QORV_DESCRIBE_PLAIN(ReqBuildingIsFodderBuilding)
QORV_DESCRIBE_PLAIN(ReqBuildingIsStarBuilding)
QORV_DESCRIBE_PLAIN(ReqIsWall)
QORV_DESCRIBE_TWO(RequestTokenFactionData, m_isUnit, m_factionTokensRequested)
QORV_DESCRIBE_PLAIN(ReqRequestTokens)
QORV_DESCRIBE_VALUE(ReqRequestFactionTokens, m_faction)
QORV_DESCRIBE_PLAIN(ReqRequestFactionTowerTokens)
QORV_DESCRIBE_PLAIN(ReqRequestFactionUnitTokens)
QORV_DESCRIBE_TWO(ReqTowersUsedForDefenseReward, m_faction, m_numRequired)
QORV_DESCRIBE_VALUE(ReqRarity, m_rarity)
QORV_DESCRIBE_VALUE(ReqRarityEquip, m_rarity)
QORV_DESCRIBE_VALUE(ReqSafeType, m_safeType)
QORV_DESCRIBE_VALUE(ReqEventRecycleCrystal, Rarity)
QORV_DESCRIBE_VALUE(ReqPurchasedItems, SKUs)
QORV_DESCRIBE_VALUE(ReqPvpBandReached, m_requiredBandID)
QORV_DESCRIBE_VALUE(ReqCollectGroupInstance, m_templateID)
QORV_DESCRIBE_PLAIN(ReqBuyToken)
QORV_DESCRIBE_PLAIN(ReqCardRequested)
QORV_DESCRIBE_PLAIN(ReqCleanseUnit)
QORV_DESCRIBE_PLAIN(ReqConnectToFacebook)
QORV_DESCRIBE_PLAIN(ReqCrystalGained)
QORV_DESCRIBE_PLAIN(ReqCrystalSold)
QORV_DESCRIBE_PLAIN(ReqJoinGuild)
QORV_DESCRIBE_PLAIN(ReqPlayerHasDonatedMaxTokens)
QORV_DESCRIBE_PLAIN(ReqTestDefenses)
QORV_DESCRIBE_PLAIN(ReqWatchReplay)
QORV_DESCRIBE_PLAIN(ReqWonDefense)
QORV_DESCRIBE_PLAIN(ReqDonatedCard)

// --- Battles ---

using LOCATIONTYPE = Location::LOCATIONTYPE;

// Answers true when it can't tell: a missing game, player, info or locksmith does not block the
// battle. Only a locksmith that reports IsFull gives false.
static bool HasRoomForSafes(const ServerShared::EventParticipant& a_participant) {
  const auto* event = dynamic_cast<const GameEventParticipant*>(&a_participant);
  if (!event || !event->Game || !event->Game->Player || !event->Game->Player->Data) return true;
  const PlayerInfoData* info = event->Game->Player->Data->Info.Get();
  return !info || !info->Locksmith || !info->Locksmith->IsFull();
}

// Looks just for the presence of battle data. The locksmith and the conditions of the subclasses
// are left to TestRequirement.
bool ReqCombatActivity::ValidateRequirement(ServerShared::EventParticipant& a_participant) {
  return a_participant.GetDataByType<CombatActivityData>() != nullptr;
}
// Fetches the data again instead of relying on an earlier ValidateRequirement, so a call on its
// own with an event that has no battle data returns false.
bool ReqCombatActivity::TestRequirement(ServerShared::EventParticipant& a_participant) {
  const auto* data = a_participant.GetDataByType<CombatActivityData>();
  if (!data) return false;
  // The location comes first, so the locksmith matters for PVPTOWNS alone. Because this stands
  // before EvaluateData, it holds for the subclasses too; one that overrides TestRequirement would
  // lose it.
  if (data->m_location == LOCATIONTYPE::PVPTOWNS && !HasRoomForSafes(a_participant)) return false;
  return EvaluateData(*data);
}

bool ReqAcquireMeteorsFromFactionRegion::EvaluateData(const CombatActivityData& a_data) {
  if (!a_data.m_rewardsEarned || a_data.m_meteorsAcquired < 1) return false;
  const RegionTemplate* region = WorldMapManager::Get().GetRegionTemplate(a_data.m_regionID);
  // A region without a template counts as GENERIC. It therefore meets a requirement for GENERIC
  // and no other.
  return (region ? region->m_faction : Enums::FACTION::GENERIC) == m_faction;
}
// The battle need not be at the EVENT location: any location except REPLAY counts if rewards were
// earned with more than one star. One destroyed tower of the faction is enough.
bool ReqEventFactionTowersDestroyed::EvaluateData(const CombatActivityData& a_data) {
  return a_data.m_rewardsEarned && a_data.m_starsEarned > 1 && a_data.m_location != LOCATIONTYPE::REPLAY &&
         TowerDataManifest::GetNumberTowerFactions(a_data.m_towersDestroyed, m_faction) > 0;
}

// With the default number 0, a count of 0 already passes, and the units no longer matter. With 2
// required, three units of the faction pass and one does not.
static bool HasUsed(const CombatActivityData& a_data, Enums::FACTION a_faction, int32_t a_number) {
  return UnitManager::GetNumberUnitFactions(a_data.m_unitsUsed, a_faction) >= a_number;
}
// Does not ask for m_rewardsEarned, unlike the event variant below.
bool ReqUseFactionUnitsInPVP::EvaluateData(const CombatActivityData& a_data) {
  return a_data.m_starsEarned >= 2 && a_data.m_location == LOCATIONTYPE::PVPTOWNS &&
         HasUsed(a_data, m_faction, m_numberUnitsRequired);
}
// The battle is recognised by its meteors, not by its location: two stars with 0 meteors do not
// count, two stars with 1 meteor do.
bool ReqUseFactionUnitsInMeteorMap::EvaluateData(const CombatActivityData& a_data) {
  return a_data.m_starsEarned >= 2 && a_data.m_meteorsAcquired >= 1 &&
         HasUsed(a_data, m_faction, m_numberUnitsRequired);
}
// Stars and location are not enough here: a battle at the EVENT location without earned rewards is
// turned down.
bool ReqUseFactionUnitsInEventMap::EvaluateData(const CombatActivityData& a_data) {
  return a_data.m_rewardsEarned && a_data.m_starsEarned >= 2 && a_data.m_location == LOCATIONTYPE::EVENT &&
         HasUsed(a_data, m_faction, m_numberUnitsRequired);
}

// Looks for one particular unit instead of counting a faction. Finding the ID once is enough, so
// duplicates in the list change nothing.
static bool HasUsed(const CombatActivityData& a_data, int32_t a_unitID) {
  return std::ranges::find(a_data.m_unitsUsed, a_unitID) != a_data.m_unitsUsed.end();
}
bool ReqUseUnitInPVP::EvaluateData(const CombatActivityData& a_data) {
  return a_data.m_starsEarned > 1 && a_data.m_location == LOCATIONTYPE::PVPTOWNS && HasUsed(a_data, m_unitID);
}
// Sets the same conditions on stars and meteors as ReqUseFactionUnitsInMeteorMap and leaves the
// location open as well.
bool ReqUseUnitInMeteorMap::EvaluateData(const CombatActivityData& a_data) {
  return a_data.m_starsEarned >= 2 && a_data.m_meteorsAcquired >= 1 && HasUsed(a_data, m_unitID);
}

// --- Town ---

bool ReqTownLevelChanged::EvaluateData(const MissionPlayerExperienceChangedData& a_data) {
  // Met by the change that arrives at the level, not by later gains within it. With
  // m_levelRequired 5, a change from 4 to 5 counts, but 5 to 5 does not, and neither does 4 to 6,
  // which never shows level 5. Without old experience, arriving at the level counts as a change.
  return a_data.m_newXP && a_data.m_newXP->Level() == m_levelRequired &&
         (!a_data.m_oldXP || a_data.m_oldXP->Level() != m_levelRequired);
}

// The building must have a template, which this method and the next two read directly.
bool ReqBuildingDimensionMatches::EvaluateData(BuildingInstance& a_buildingInstance) {
  return a_buildingInstance.Template()->Dimension == Dimension;
}
bool ReqBuildingIsDefenseBuilding::EvaluateData(BuildingInstance& a_buildingInstance) {
  return a_buildingInstance.Template()->IsDefenseBuilding();
}
bool ReqBuildingIsFodderBuilding::EvaluateData(BuildingInstance& a_buildingInstance) {
  return a_buildingInstance.Template()->IsFodderBuilding();
}
// Comes from the data of the building itself, not from its template as in the checks above.
bool ReqBuildingIsStarBuilding::EvaluateData(BuildingInstance& a_buildingInstance) {
  return a_buildingInstance.Data->StarBuilding();
}
bool ReqIsWall::EvaluateData(BuildingInstance& a_buildingInstance) {
  return a_buildingInstance.IsWall();
}

// --- Rewards, crystals and purchases ---

bool ReqTowersUsedForDefenseReward::EvaluateData(const TowersUsedData& a_data) {
  // Counts over all towers in the record. With m_numRequired 0, a count of 0 is enough.
  return TowerDataManifest::GetNumberTowerFactions(a_data.m_towersUsed, m_faction) >= m_numRequired;
}
// The rarity must be equal, so a crystal of a higher rarity does not count. A record without
// attribute data never matches.
bool ReqEventRecycleCrystal::EvaluateData(const MissionEventRecycleCrystalData& a_data) {
  return a_data.AttributeData && a_data.AttributeData->Rarity == Rarity;
}

// An empty list of SKUs fails here, so it does not stand for "any purchase". A record with an
// empty SKU fails too, even if the list should contain an empty entry.
bool ReqPurchasedItems::ValidateRequirement(ServerShared::EventParticipant& a_participant) {
  const auto* data = a_participant.GetDataByType<MissionPurchasedItemData>();
  return !SKUs.empty() && data && !data->SKU.empty();
}

bool ReqPvpBandReached::ValidateRequirement(ServerShared::EventParticipant& a_participant) {
  const auto* data = a_participant.GetDataByType<MissionPvPRankData>();
  return data && data->RankData;
}
// Checks RankData once more, so it does not depend on ValidateRequirement having run. With
// m_requiredBandID 3, the bands 3 and 4 count and band 2 does not.
bool ReqPvpBandReached::EvaluateData(const MissionPvPRankData& a_data) {
  return a_data.RankData && a_data.RankData->CurrentBandID() >= m_requiredBandID;
}

// The cast gives null both for a mission of another type and for a missing mission, so one test
// covers the two cases.
bool ReqCollectGroupInstance::ValidateRequirement(ServerShared::EventParticipant& a_participant) {
  const auto* data = a_participant.GetDataByType<MissionInstanceCollectedData>();
  return data && dynamic_cast<MissionGroupInstance*>(data->Mission.Get());
}
// Does not check the type of the mission again: one that is not a group but has the same template
// ID would pass here. ValidateRequirement is what keeps it out.
bool ReqCollectGroupInstance::EvaluateData(const MissionInstanceCollectedData& a_data) {
  return a_data.Mission && a_data.Mission->TemplateID() == m_templateID;
}

}  // namespace qorv
