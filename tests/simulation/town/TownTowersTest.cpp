/*
 * Checks how a town keeps its defense towers in slots, on deployment areas and at their levels.
 * The fixture makes three tower kinds and one area. Tests record towers, allowed tiles and level
 * costs before Load, because Load builds the running town from them and already demolishes a tower
 * that stands outside of the area. Later calls to the town change the shared data, which the tests
 * read back through Slots, Standing and the collected reports and actions.
 */
#include <gmock/gmock.h>

#include "engine/storage/Preferences.h"
#include "net/server_actions/TownActions.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/town/LevelPayment.h"
#include "simulation/town/grid/RoadBuilder.h"
#include "simulation/town/grid/RoadTileOccupant.h"
#include "simulation/town/land/TowerDeploymentManager.h"
#include "tests/simulation/economy/TestEconomy.h"
#include "tests/simulation/town/TestTownLevels.h"

namespace qorv {
namespace {

using testing::ElementsAre;

struct TownTowersTest : testing::Test, TestEconomy {
  std::vector<std::string> reports;
  Ref<TowerDeploymentManager> areas = New<TowerDeploymentManager>();
  Ref<TowerDeploymentArea> area = New<TowerDeploymentArea>(1);
  Ref<TownDataManager> townLevels = TestTownLevels(3, [](TownDataTemplate& a_level) {
    a_level.m_additionalDefenseSlots = 1;
    a_level.m_totalTowerPts = 5;
    a_level.m_totalConstructionPts = 2;
  });

  TownTowersTest() {
    areas->Manifest = New<TowerDeploymentManager::TowerDeploymentManifest>();
    areas->Manifest->DeploymentAreas = {area};
    // The 1 is the number of levels. The ID of the area is set to 3 below, and its buildings carry
    // that ID as TowerAreaID.
    area->TemplateID = 3;
    area->m_levels[0].m_totalEnergy = TowerDeploymentArea::c_noLimit;
    area->m_allowTowerCopies = true;
    for (const int32_t kind : {5, 8, 9}) AddTowerKind(kind).m_placementType = PlacementType::Tower;
    data->Grid->m_autoRouteRoads = true;
    // Tower 9 has a kind but no slot, so tests can bring it in as a new tower.
    data->m_towerSlots = {5, 8};
  }
  // Both overrides write to the same list, so a test can also check the order of the calls.
  void TokenUpgradeReady(int32_t a_templateID, int32_t a_gold, int32_t a_nextLevel) override {
    reports.push_back(fmt::format("{} ready for {} with {} gold", a_templateID, a_nextLevel, a_gold));
  }
  void PostMarketingEvent(const std::string& a_name, const std::vector<int32_t>& a_arguments) override {
    reports.push_back(fmt::format("{} {}", a_name, fmt::join(a_arguments, " ")));
  }
  // The second level costs 100 tokens and 40 gold. There is no third level.
  void GiveSecondLevel(int32_t a_tower) const {
    const auto epic = New<LevelInfoTemplate>();
    epic->m_rarity = Enums::RARITY::EPIC;
    epic->m_rewardTokensToLevel = {1, 100};
    epic->m_currencyCostToLevel = {0, 40};
    epic->m_townExperienceReward = {0, 70};
    levels->TowerLevels = New<LevelInfoManager::TowerLevelInfoManifest>();
    levels->TowerLevels->LevelInfoTemplates = {epic};
    levels->TowerLevels->OnPostLoad();
    // The costs belong to a rarity and not to a tower, so the tower needs the rarity of the
    // template above to get them.
    BuildingManager::Get().FindTowerData(a_tower)->m_rarity = Enums::RARITY::EPIC;
  }
  // Replaces the tiles of the first level, so a second call would drop those of the first one.
  void Allow(const std::vector<IntVector2>& a_tiles) { area->m_levels[0].m_addedTiles = a_tiles; }
  size_t Standing(int32_t a_kind) const { return data->Grid->FindTowerCopies(a_kind).size(); }
  const std::vector<int32_t>& Slots() const { return *data->m_towerSlots; }
  // Returns the positions and exits of all roads.
  std::vector<int32_t> Roads() const {
    std::vector<int32_t> exits;
    for (const auto& road : data->Grid->GetRoads()) {
      // Packs a road into one number: tile (3, 2) with exit code 5 gives 3000 + 32 + 5 = 3037.
      if (!road->IsEmptyPlot()) exits.push_back(road->GridPos.X * 1000 + road->GridPos.Y * 16 + road->ExitCodes());
    }
    // Sorting makes two results comparable even if the grid lists its roads in another order.
    std::ranges::sort(exits);
    return exits;
  }
};

TEST_F(TownTowersTest, RemovingFromSlotDemolishesAllCopies) {
  const std::vector<IntVector2> tiles = {{3, 3}, {5, 3}, {7, 3}};
  Allow(tiles);
  const auto first = RecordTower<BuildingDataMultiDefenseTower>(5, tiles[0]);
  const auto second = RecordTower<BuildingDataMultiDefenseTower>(5, tiles[1]);
  first->m_buildingId = 901;
  second->m_buildingId = 902;
  // The two towers name each other as copies, so each record leads to the other one.
  first->m_copyIds = {902};
  second->m_copyIds = {901};
  RecordTower(8, tiles[2]);
  Load();
  EXPECT_EQ(Standing(5), 2u);
  EXPECT_EQ(town->GetBuildingById(901)->Data->TowerAreaID, 3);
  EXPECT_FALSE(Action<DemolishBuildingAction>());

  // Tower 9 takes the slot of tower 5, so both buildings of 5 must go, while 8 keeps its slot and
  // its building.
  EXPECT_TRUE(town->SetTowerInSlot(0, 9));
  EXPECT_THAT(Slots(), ElementsAre(9, 8));
  EXPECT_EQ(Standing(5), 0u);
  EXPECT_EQ(Standing(8), 1u);
  EXPECT_EQ(area, town->GetTowerDeployAreasByID(3)->Template);
  EXPECT_EQ(town->GetTowerDeployAreasByID(3)->m_containedBuildings.size(), 1u);
  const std::vector<int32_t> roads = Roads();
  // Building the roads once more must change nothing, which shows that the removal has already
  // left them as RoadBuilder lays them.
  RoadBuilder(*town).Build();
  EXPECT_EQ(Roads(), roads);
}

TEST_F(TownTowersTest, IgnoresTowersInOtherGrids) {
  Allow({{3, 3}, {7, 3}});
  RecordTower(5, {3, 3});
  Load();
  const auto other = New<GridData>();
  other->CreateGrid(*data);
  const auto tower = BuildingManager::Get().FindTowerData(8)->CreateInstance(game.Get());
  // The tile (7, 3) is allowed in the area, so the grid is all that keeps this tower from being
  // counted.
  other->AddOccupant(New<BuildingTileOccupant>(tower, IntVector2(7, 3)), false, true);
  EXPECT_EQ(town->GetTowerDeployAreasByID(3)->m_containedBuildings.size(), 1u);
}

TEST_F(TownTowersTest, DemolishesTowersOutsideOfAreas) {
  Allow({{3, 3}});
  RecordTower(5, {3, 3});
  const auto outside = RecordTower(8, {7, 3});
  outside->m_buildingId = 77;
  Load();
  EXPECT_EQ(Standing(5), 1u);
  EXPECT_EQ(Standing(8), 0u);
  EXPECT_EQ(ActionCount<DemolishBuildingAction>(), 1);
  EXPECT_EQ(Action<DemolishBuildingAction>()->m_buildingID, 77);
  EXPECT_FALSE(town->GetBuildingById(77));
}

TEST_F(TownTowersTest, SwapsOrEmptiesSlots) {
  Load();
  // Both 0 and -1 mean an empty slot. A value that is already in another slot is swapped: {5, 0,
  // 0} with 5 put into slot 2 becomes {0, 0, 5}. Emptying a filled slot writes -1 even if 0 is
  // passed, and emptying an empty one changes nothing, so its 0 stays.
  const struct {
    std::vector<int32_t> before;
    int32_t slot, tower;
    std::vector<int32_t> after;
    bool changes = true;
  } cases[] = {{{5, 0, 0}, 2, 5, {0, 0, 5}},  {{5, -1}, 0, -1, {-1, 5}},      {{5, 8}, 0, 0, {-1, 8}},
               {{5, 8}, 0, 5, {5, 8}, false}, {{0, 8}, 0, -1, {0, 8}, false}, {{5, 8}, 1, 9, {5, 9}}};
  for (const auto& [before, slot, tower, after, changes] : cases) {
    data->m_towerSlots = before;
    EXPECT_EQ(town->SetTowerInSlot(slot, tower), changes);
    EXPECT_EQ(Slots(), after);
  }
  // The last case left {5, 9}, so index 2 is just past the end. The slot count below is 3
  // nevertheless, and the list gets its third entry, a 0, only from ExpandTowerSlots.
  EXPECT_THROW(town->SetTowerInSlot(2, 5), std::out_of_range);
  EXPECT_THROW(town->SetTowerInSlot(0, 77), std::invalid_argument);
  EXPECT_EQ(town->GetSlotCount(), 3);
  town->ExpandTowerSlots(1);
  EXPECT_THAT(Slots(), ElementsAre(5, 9, 0));
}

TEST_F(TownTowersTest, FirstTokensAddTower) {
  Load();
  PurchaseInfo info(LedgerReason::Reward);
  std::vector<int32_t> gained;
  town->OnGainedNewTower.Add(nullptr, [&](TowerDataTemplate& a_tower) { gained.push_back(a_tower.TemplateID); });
  // The result tells whether the tower is new to the town, not whether tokens were added: the
  // second 5 tokens return false and still raise the total to 10. Zero tokens do not make a tower
  // owned.
  EXPECT_FALSE(town->ModifyDefenseTowerRewardTokens(9, 0, &info));
  EXPECT_FALSE(town->IsTowerOwned(9));
  EXPECT_TRUE(town->ModifyDefenseTowerRewardTokens(9, 5, &info));
  EXPECT_FALSE(town->ModifyDefenseTowerRewardTokens(9, 5, &info));
  EXPECT_EQ(data->GetTowerDataByID(9)->UpgradeTokens, 10);
  EXPECT_TRUE(data->GetTowerDataByID(9)->IsNew());
  EXPECT_THAT(gained, ElementsAre(9));
}

TEST_F(TownTowersTest, ReportsOnceThatTowerCanLevelUp) {
  GiveSecondLevel(9);
  Preferences::Set("TutorialEpic", 9);
  Load();
  Info().InitInventory(50, 0, 0);
  PurchaseInfo info(LedgerReason::Reward);
  // The totals are 90, 110 and 130. The second amount passes the 100 tokens for level 2 and causes
  // the report; the third must not repeat it. After paying, 130 - 100 = 30 tokens would be left.
  for (const int32_t amount : {90, 20, 20}) town->ModifyDefenseTowerRewardTokens(9, amount, &info);
  // UnitAcquired follows the first report, so it is not sent for the 90 tokens that add the tower.
  // The stored preference is gone afterwards.
  EXPECT_THAT(reports, ElementsAre("9 ready for 2 with 50 gold", "UnitAcquired 9"));
  EXPECT_FALSE(Preferences::Has("TutorialEpic"));
  EXPECT_EQ(data->GetTowerDataByID(9)->GetTokensLeftAfterNextLevelUp(*town), 30);
  EXPECT_EQ(town->GetTowerUpgradeCurrencyCost(9), 40);
  EXPECT_EQ(town->GetExperienceGrantedOnUpgrade(9), 70);
  EXPECT_EQ(town->GetTowerUpgradeTokensCostForLevel(9, 2), -1);  // there is no third level
  // An unknown tower costs 0, unlike the -1 for a level that does not exist.
  EXPECT_EQ(town->GetTowerUpgradeTokensCost(77), 0);
}

TEST_F(TownTowersTest, LevelUpIsOneTransaction) {
  GiveSecondLevel(9);
  Load();
  Info().InitInventory(50, 0, 0);
  PurchaseInfo info(LedgerReason::Reward);
  town->ModifyDefenseTowerRewardTokens(9, 230, &info);
  const DefenseTowerUnitData& tower = *data->GetTowerDataByID(9);
  const int32_t experience = data->XP->Points();
  // Taken after the tokens were granted, so that their ledger entries do not count as part of the
  // level up.
  const size_t booked = Ledger::PendingEntries().size();
  // The first call pays 100 of 230 tokens and 40 of 50 gold. The second finds no third level, so
  // it must return false and leave all values as they are.
  for (const bool rises : {true, false}) {
    EXPECT_EQ(town->LevelUpTower(9, {Enums::RTYPE::GOLD, 40}), rises);
    EXPECT_EQ(tower.Level, 2);
    EXPECT_EQ(tower.UpgradeTokens, 130);
    EXPECT_EQ(Info().GetResourceBalance(Enums::RTYPE::GOLD), 10);
    EXPECT_EQ(data->XP->Points(), experience + 70);
  }
  EXPECT_EQ(Heard<MissionDefenseTowerLevelUpgradeData>()->m_newLevel, 2);
  const auto& entries = Ledger::PendingEntries();
  ASSERT_GT(entries.size(), booked);
  EXPECT_FALSE(entries.back()->transRefNum.empty());
  // A shared reference number ties all entries of the level up together as one transaction.
  for (size_t i = booked; i < entries.size(); ++i) EXPECT_EQ(entries[i]->transRefNum, entries.back()->transRefNum);
  EXPECT_FALSE(town->LevelUpTower(77, {}));
}

TEST(TowerDeploymentArea, GrowsWithItsLevel) {
  const auto area = New<TowerDeploymentArea>(3);
  for (int32_t i = 0; i < 3; ++i) area->m_levels[static_cast<size_t>(i)].m_addedTiles = {{i, 0}};
  area->m_levels[0].m_totalEnergy = 5;
  area->m_levels[1].m_totalEnergy = area->m_levels[2].m_totalEnergy = TowerDeploymentArea::c_noLimit;
  // Level 0 has no tiles. From 0 to 2 one would expect two added tiles, but only that of level 2
  // counts. A level above the last, such as 7, uses the energy of the last one.
  EXPECT_EQ(area->GetTilesAtLevel(0).size(), 0u);
  EXPECT_EQ(area->GetAddedTiles(0, 2).size(), 1u);  // never includes the tiles of the first level
  EXPECT_EQ(area->GetEnergy(7), TowerDeploymentArea::c_noLimit);
  TowerDeploymentAreaInstance live(area, 2);
  EXPECT_FALSE(live.HasEnergyLimit());
  EXPECT_EQ(live.m_tiles, (std::vector<IntVector2>{{0, 0}, {1, 0}}));
  // Level 5 is beyond the last level and adds just the tile of level 3. Going back to level 1
  // takes no tiles away.
  live.LevelDeployArea(5);
  live.LevelDeployArea(1);
  EXPECT_EQ(live.m_tiles, (std::vector<IntVector2>{{0, 0}, {1, 0}, {2, 0}}));
}

}  // namespace
}  // namespace qorv
