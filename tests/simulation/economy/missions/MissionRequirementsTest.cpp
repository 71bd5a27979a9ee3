#include <gtest/gtest.h>

#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/missions/MissionRequirements.h"
#include "simulation/economy/rules/ActivityRequirements.h"
#include "simulation/economy/rules/RequirementList.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "tests/simulation/town/TestTown.h"
#include "tests/support/Authored.h"

namespace qorv {
namespace {

using namespace ServerShared;

bool IsMet(const std::string& a_condition, const Ref<EventData>& a_data) {
  EventParticipant event;
  if (a_data) event.AddData(a_data);
  return Authored<RequirementList>(R"({"m_requirements": [{"type": ")" + a_condition + "}]}")->TestRequirement(event);
}

Ref<EventData> Fight(int32_t a_stars, Location::LOCATIONTYPE a_type = Location::LOCATIONTYPE::SUPPLYRUN) {
  return New<MissionCombatEndedData>(a_stars, -1, a_type, a_stars > 1 ? "Ford" : "Mill", a_stars, a_stars > 1, a_stars);
}
template <class Record>
Ref<EventData> Amount(int32_t a_amount) {
  const auto data = New<Record>();
  data->Amount = a_amount;
  return data;
}
Ref<EventData> Upgrade(bool a_success) {
  const auto data = New<MissionUpgradeCrystalLevelData>();
  data->UpgradeSuccess = a_success;
  return data;
}

}  // namespace

// Each requirement is written as in the content, with an event that meets it and one that does not. If isOptional is
// true, NOT is also met by events without the data.
TEST(MissionRequirements, CheckTheDataOfTheEvent) {
  using enum CloseFriendRewardCollectedData::RewardTypeFlags;
  using Loot = MissionLootData;
  MissionInstance mission(1);
  MissionGroupInstance group;
  mission.SetProgress(5);
  const Ref<EventData> other = New<EventActivityData>(1);
  const struct {
    const char* condition;
    Ref<EventData> met, unmet;
    bool isOptional;
  } cases[] = {
      {R"(ReqMissionAcceptFriendInvite")", New<MissionAcceptFriendInviteData>(), other, true},
      {R"(ReqMissionAcceptCloseFriendInvite")", New<MissionAcceptCloseFriendInviteData>(), other, true},
      {R"(ReqMissionSendFriendInvite")", New<MissionSendFriendInviteData>(), other, true},
      {R"(ReqMissionSendCloseFriendInvite")", New<MissionSendCloseFriendInviteData>(), other, true},
      {R"(ReqMissionCollectCloseFriendReward", "m_rewardType": "Slot")", New<CloseFriendRewardCollectedData>(Invitee),
       New<CloseFriendRewardCollectedData>(Global), false},
      {R"(ReqMissionCombatEnded")", Fight(0), other, false},
      {R"(ReqMissionCombatStars", "m_requiredStars": 2)", Fight(2), Fight(1), false},
      {R"(ReqMissionCombatType", "m_typeRequired": "EVENT")", Fight(2, Location::LOCATIONTYPE::EVENT), Fight(2), false},
      {R"(ReqMissionCombatTownName", "m_townName": "Ford")", Fight(2), Fight(1), false},
      {R"(ReqMissionCombatVictory")", Fight(2), Fight(1), false},
      {R"(ReqMissionCompletePOIInRegion", "m_regionID": 2)", Fight(2), Fight(1), false},
      {R"(ReqMissionMapRegionID", "m_requiredMapRegionID": 2)", Fight(2), Fight(3), false},
      {R"(ReqMissionCompletedUpToRegionID", "m_requiredMapRegionID": 2)", Fight(3), Fight(1), false},
      {R"(ReqMissionInstance")", New<MissionEventData>(&mission), other, false},
      {R"(ReqMissionGroupInstance")", New<MissionEventData>(&group), New<MissionEventData>(&mission), false},
      {R"(ReqMissionProgressLess", "m_progress": 5)", New<MissionEventData>(&group), New<MissionEventData>(&mission),
       false},
      {R"(ReqMissionResourceGain")", New<MissionPlayerResourceChangedData>(Enums::RTYPE::TP, 1),
       New<MissionPlayerResourceChangedData>(Enums::RTYPE::TP, 0), false},
      {R"(ReqMissionResourceSpend")", New<MissionPlayerResourceChangedData>(Enums::RTYPE::TP, -1),
       New<MissionPlayerResourceChangedData>(Enums::RTYPE::TP, 0), false},
      {R"(ReqMissionResourceType", "m_resourceType": "DUST")",
       New<MissionPlayerResourceChangedData>(Enums::RTYPE::DUST, 1),
       New<MissionPlayerResourceChangedData>(Enums::RTYPE::TP, 1), false},
      {R"(ReqMissionGoldTransactionType", "TransactionType": "LevelTower")",
       New<MissionGoldTransactionTypeData>(GoldTransactionType::LevelTower), New<MissionGoldTransactionTypeData>(),
       false},
      {R"(ReqMissionTPTransactionType", "TransactionType": "CleanseUnit")",
       New<MissionTPTransactionTypeData>(TPTransactionType::CleanseUnit), New<MissionTPTransactionTypeData>(), false},
      {R"(ReqMissionLootDataLocation", "m_location": "Guild")",
       New<Loot>(Loot::LootType::SAFE, 1, CrateStorageLocation::Guild),
       New<Loot>(Loot::LootType::SAFE, 1, CrateStorageLocation::Survival), true},
      {R"(ReqMissionLootGranted", "m_type": "SAFE")", New<Loot>(Loot::LootType::SAFE, 1, CrateStorageLocation::Guild),
       New<Loot>(Loot::LootType::CRATE, 1, CrateStorageLocation::Guild), false},
      {R"(ReqMissionMeteorsCollected")", Amount<MissionCollectMeteorsData>(1), Amount<MissionCollectMeteorsData>(0),
       true},
      {R"(ReqMissionTutorialComplete", "m_tutorialID": 7)", New<MissionTutorialCompleteData>(7),
       New<MissionTutorialCompleteData>(8), true},
      {R"(ReqMissionUnitAcquired", "m_unitID": 7)", New<MissionUnitAcquiredData>(7), New<MissionUnitAcquiredData>(8),
       true},
      // Activities of the player.
      {R"(ReqUpgradeCitizen")", New<MissionCitizenLevelUpgradeData>(1, 2, 3),
       New<MissionCitizenLevelUpgradeData>(1, 3, 3), false},
      {R"(ReqUpgradeCitizenLevel", "m_minRequiredLevel": 3)", New<MissionCitizenLevelUpgradeData>(1, 2, 3),
       New<MissionCitizenLevelUpgradeData>(1, 1, 2), false},
      {R"(ReqUpgradeTower")", New<MissionDefenseTowerLevelUpgradeData>(1, 2, 3),
       New<MissionDefenseTowerLevelUpgradeData>(1, 3, 3), false},
      {R"(ReqUpgradeDefenseTower", "m_minRequiredLevel": 3)", New<MissionDefenseTowerLevelUpgradeData>(1, 2, 3),
       New<MissionDefenseTowerLevelUpgradeData>(1, 1, 2), false},
      {R"(ReqUpgradeCrystalLevel", "m_upgradeSuccessful": true)", Upgrade(true), Upgrade(false), false},
      {R"(ReqGainedNewCitizen")", New<MissionGainedNewCitizenData>(New<UnitTemplate>()),
       New<MissionGainedNewCitizenData>(nullptr), false},
      {R"(ReqGainedNewTower")", New<MissionGainedNewTowerData>(New<TowerDataTemplate>()),
       New<MissionGainedNewTowerData>(nullptr), false},
      {R"(ReqRequestTokens")", New<RequestTokenFactionData>(), other, false},
      {R"(ReqRequestFactionTokens", "m_faction": "TECH")", New<RequestTokenFactionData>(true, Enums::FACTION::GENERIC),
       New<RequestTokenFactionData>(true, Enums::FACTION::ALIEN), false},
      {R"(ReqRarity", "m_rarity": "EPIC")", New<MissionRarityData>(Enums::RARITY::EPIC),
       New<MissionRarityData>(Enums::RARITY::RARE), true},
      {R"(ReqBuyToken")", New<MissionBuyTokenData>(), other, true},
      {R"(ReqCardRequested")", New<MissionCardRequestedData>(), other, true},
      {R"(ReqCleanseUnit")", New<MissionCleanseUnitData>(), other, true},
      {R"(ReqConnectToFacebook")", New<MissionConnectToFacebookData>(), other, true},
      {R"(ReqCrystalGained")", New<MissionCrystalGainedData>(), other, true},
      {R"(ReqCrystalSold")", New<MissionCrystalSoldData>(), other, true},
      {R"(ReqPlayerHasDonatedMaxTokens")", New<MissionSentMaxGuildTokensToPlayerData>(), other, true},
      {R"(ReqTestDefenses")", New<MissionTestDefensesData>(), other, true},
      {R"(ReqWatchReplay")", New<MissionWatchReplayData>(), other, true},
      {R"(ReqWonDefense")", New<MissionWonDefenseData>(), other, true},
  };
  for (const auto& [condition, met, unmet, isOptional] : cases) {
    EXPECT_TRUE(IsMet(condition, met)) << condition;
    EXPECT_FALSE(IsMet(condition, unmet)) << condition;
    const std::string isNot = condition + std::string(R"(, "m_applyNOT": true)");
    EXPECT_FALSE(IsMet(isNot, met)) << condition;
    EXPECT_EQ(IsMet(isNot, nullptr), isOptional) << condition;
  }
}

TEST(MissionRequirements, DistinguishBuildings) {
  TestTown town;
  town.Record(TestTown::House2, {0, 0})->SetStarBuilding(true);
  town.Walls({{8, 8}, {9, 8}});
  town.Load();
  const auto data = New<MissionBuildingData>();
  const auto isMet = [&](const char* a_condition, TileOccupant* a_tile) {
    data->Building = As<BuildingTileOccupant>(a_tile)->BuildingInstance();
    return IsMet(a_condition, data);
  };
  TileOccupant* house = town.Grid().GetOccupant(0, 0);
  TileOccupant* wall = town.Grid().GetOccupant(8, 8);
  EXPECT_TRUE(isMet(R"(ReqBuildingIsStarBuilding")", house));
  EXPECT_FALSE(isMet(R"(ReqBuildingIsStarBuilding")", wall));
  EXPECT_TRUE(isMet(R"(ReqIsWall")", wall));
  EXPECT_FALSE(isMet(R"(ReqIsWall")", house));
  EXPECT_TRUE(isMet(R"(ReqBuildingDimensionMatches", "Dimension": [2, 2])", house));
  EXPECT_FALSE(isMet(R"(ReqBuildingDimensionMatches", "Dimension": [2, 2])", wall));
  EXPECT_FALSE(isMet(R"(ReqBuildingIsDefenseBuilding")", house));
}

}  // namespace qorv
