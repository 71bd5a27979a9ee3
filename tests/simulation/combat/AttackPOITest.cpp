#include <fmt/format.h>
#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "platform/timers/TimeManager.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/ports/CinematicPort.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/POIData.h"
#include "simulation/world/POITemplate.h"
#include "tests/simulation/combat/TestPlayer.h"

namespace qorv {

using Stage = CombatManager::Stage;

namespace {

// A cinematic stage that logs its calls and ends when SkipCinematic is called.
struct TestStage : CinematicStage {
  explicit TestStage(std::string& a_log) : log(a_log) {}
  void Initialize(int32_t a_cinematicID, const std::vector<CinematicActorEntry>&) override {
    log += "stage " + std::to_string(a_cinematicID) + " ";
  }
  void Play() override { log += "intro "; }
  void PlayOutro() override { log += "outro "; }
  void SkipCinematic() override { CinematicCompleteEvent.Raise(CinematicResponse::CINEMATIC_SKIPPED); }
  void DestroyStage() override {}
  std::string CinematicName() const override { return "Landing"; }
  std::string& log;
};

struct AttackPOITest : testing::Test, CinematicPort, AnalyticsPort {
  static constexpr int32_t c_intro = 5;
  static constexpr int32_t c_victory = 6;

  AttackPOITest() {
    fight.Load();
    point->POIInfo()->m_poiData = poi;
    poi->m_introCinematic = c_intro;
    poi->m_outroVictoryCinematic = c_victory;
    poi->LayoutData->Grid->AddObject(New<POIBuilding>(TestTown::House3, IntVector2{3, 3}, 1, 7, true), 2, 1);
    poi->LayoutData->PreSave();
    const auto region = New<RegionData>();
    region->m_pois = {known};
    fight.player->MapData->RegionsData = {region};
    fight.location.Type = Location::LOCATIONTYPE::QUEST;
    fight.location.CinematicsEnabled = true;
  }
  void Attack() {
    poi->LayoutData->PostLoad();
    const Ref<TownData> town = POIData::MakeTownData(poi.Get(), fight.game.Get(), true);
    combat.AttackPOI(point, town, fight.location, true, false, known);
  }

  bool IsAvailable(int32_t a_assetID) const override { return a_assetID > 0; }
  Ref<CinematicStage> CreateStage(int32_t) override { return New<TestStage>(log); }
  void CinematicEngagement(const std::string& a_name, bool, int32_t a_beforeAdvance, int32_t a_beforeSkip) override {
    log += fmt::format("{} {} {} ", a_name, a_beforeAdvance, a_beforeSkip);
  }

  TestClock clock;
  TestPlayer fight;
  CombatManager& combat = *fight.game->Combat;
  Ref<POITemplate> point = New<POITemplate>();
  Ref<POIData> poi = New<POIData>();
  Ref<MapPOITemplate> kind = New<MapPOITemplate>();
  Ref<MapPOIData> known = New<MapPOIData>(*kind, std::nullopt);
  std::string log;
  const CinematicPort::Installation cinematicPort{*this};
  const AnalyticsPort::Installation analyticsPort{*this};
};

}  // namespace

TEST_F(AttackPOITest, PlaysIntroBeforeFight) {
  TimeManager::Instance();
  TestClock::Frames(1);
  int32_t others = 0;
  CinematicStage::CinematicCompleteEvent.Add(&combat, [&](CinematicResponse) { ++others; });
  Attack();
  EXPECT_EQ(combat.CurrentStage, Stage::PreCombat);
  EXPECT_NE(fight.Town().Data, fight.data);
  EXPECT_EQ(combat.LastPOI(), point.Get());
  EXPECT_EQ(std::exchange(log, ""), "stage 5 intro ");
  EXPECT_TRUE(known->StartCinematicViewed());
  TestClock::Frames(1, 3);
  combat.AdvancedCinematic();
  TestClock::Frames(1, 4.4f);
  combat.AdvancedCinematic();
  combat.SkipCurrentCinematic();
  EXPECT_EQ(std::exchange(log, ""), "Landing 3 7 ");
  // CombatManager has removed only its own callback.
  CinematicStage::CinematicCompleteEvent.Raise(CinematicResponse::CINEMATIC_COMPLETE);
  EXPECT_EQ(others, 2);
  EXPECT_EQ(log, "");
  CinematicStage::CinematicCompleteEvent.Clear();
}

TEST_F(AttackPOITest, PlaysOutroAfterFight) {
  fight.location.CinematicsEnabled = false;
  Attack();
  EXPECT_EQ(log, "");
  fight.location.CinematicsEnabled = true;
  fight.Start();
  EXPECT_EQ(combat.MaxStars, 1);
  fight.Town().GetBuildingById(7)->Destroy(true, nullptr);
  fight.Tick();
  TestClock::Frames(60);
  TestServer::Answer("AttackLedger/RegisterPvEBattle", R"({"m_won":true})");
  TestClock::Frames(5);
  EXPECT_EQ(log, "stage 6 outro ");
  EXPECT_TRUE(known->EndCinematicViewed());
  EXPECT_EQ(combat.CurrentStage, Stage::PostCombat);
  combat.SkipCurrentCinematic();
  TestClock::Frames(5);
  EXPECT_EQ(combat.CurrentStage, Stage::OutOfCombat);
  combat.ClearPOI();
  EXPECT_FALSE(combat.LastPOI());
}

}  // namespace qorv
