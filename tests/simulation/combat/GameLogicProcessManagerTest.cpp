#include "simulation/combat/GameLogicProcessManager.h"

#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "simulation/combat/PreCombatTimer.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/units/UnitInstance.h"
#include "tests/simulation/town/TestTown.h"

namespace qorv {

using Stage = CombatManager::Stage;

namespace {

struct GameLogicTest : testing::Test {
  TestClock clock;
  TestTown town;
  GameLogicProcessManager& logic = *town.game->Logic;

  // Runs a frame of that duration and returns the number of its ticks.
  int32_t Frame(float a_seconds) {
    const int32_t before = logic.FrameNumber();
    logic.Update(a_seconds);
    return logic.FrameNumber() - before;
  }
  int32_t FrameAfterSleep(Stage a_stage, double a_seconds) {
    town.game->Combat->CurrentStage = a_stage;
    logic.DevicePause();
    clock.Pass(a_seconds);
    logic.DeviceResume();
    return Frame(0);
  }
};

struct Noted : Object, GameLogicProcessManager::IProcess {
  Noted(std::string& a_log, char a_name) : log(a_log), name(a_name) {}
  void LogicUpdate() override {
    log += name;
    if (then) then();
  }
  std::string& log;
  char name;
  std::function<void()> then;
};

}  // namespace

TEST_F(GameLogicTest, SpreadsTicksOfSlowFrame) {
  std::vector<int32_t> ticks;
  for (const float seconds : {1.0f, 0.0f, 0.0f, 0.0f, 0.0f}) ticks.push_back(Frame(seconds));
  EXPECT_EQ(ticks, (std::vector<int32_t>{8, 8, 8, 6, 0}));
  logic.FrameRateMultiplier = 0;
  EXPECT_EQ(Frame(1), 0);
  logic.FrameRateMultiplier = 4;
  EXPECT_EQ(Frame(0.034f), 4);
}

TEST_F(GameLogicTest, TickRateStaysExactAfterTwoDays) {
  constexpr float c_frame = 1.0f / 144;
  constexpr int32_t c_hour = 3600 * 144;
  const auto ticksOfAnHour = [&] {
    const int32_t before = logic.FrameNumber();
    for (int32_t i = 0; i < c_hour; ++i) logic.Update(c_frame);
    return logic.FrameNumber() - before;
  };
  const int32_t first = ticksOfAnHour();
  EXPECT_NEAR(first, 3600 * 30, 30);
  for (int32_t minutes = 0; minutes < 2 * 24 * 60; ++minutes) {
    for (int32_t i = 0; i < 240; ++i) logic.Update(0.25f);  // a slow frame
  }
  EXPECT_NEAR(ticksOfAnHour(), first, 30);
}

TEST_F(GameLogicTest, BattleCatchesUpAfterSuspend) {
  Frame(0.5f);
  EXPECT_EQ(FrameAfterSleep(Stage::CombatUnderWay, 600), 6300);
  EXPECT_EQ(Frame(0), 0);
  EXPECT_EQ(Frame(0.034f), 1);
  EXPECT_EQ(FrameAfterSleep(Stage::CombatUnderWay, 1e10), 6300);
  EXPECT_EQ(FrameAfterSleep(Stage::CombatUnderWay, -5), 0);
  EXPECT_EQ(FrameAfterSleep(Stage::PreCombat, 600), PreCombatTimer::TotalTicks());
  logic.DeviceResume();  // without DevicePause
  EXPECT_EQ(Frame(0), 0);
}

TEST_F(GameLogicTest, ReloadsPlayerAfterLongAbsenceOutsideBattles) {
  struct Client : ClientPort {
    GameInstance* Game() const override { return nullptr; }
    void ReloadPlayerData() override { ++reloads; }
    bool IsShowingRewards() const override { return isShowingRewards; }
    int reloads = 0;
    bool isShowingRewards = false;
  } client;
  const ClientPort::Installation installed(client);
  FrameAfterSleep(Stage::OutOfCombat, 299);
  EXPECT_EQ(client.reloads, 0);
  FrameAfterSleep(Stage::OutOfCombat, 300);
  Frame(0);
  EXPECT_EQ(client.reloads, 1);
  // The player must not miss the result of a battle or the content of a safe.
  client.isShowingRewards = true;
  FrameAfterSleep(Stage::PostCombat, 300);
  town.game->Combat->CurrentStage = Stage::OutOfCombat;
  Frame(0);
  EXPECT_EQ(client.reloads, 1);
  client.isShowingRewards = false;
  town.game->Combat->CurrentStage = Stage::PreCombat;  // a retry
  Frame(0);
  EXPECT_EQ(client.reloads, 1);
  town.game->Combat->CurrentStage = Stage::OutOfCombat;
  Frame(0);
  EXPECT_EQ(client.reloads, 2);
}

TEST_F(GameLogicTest, ReloadsPlayerAfterHeHasEditedHisTown) {
  struct Client : ClientPort {
    void ReloadPlayerData() override { ++reloads; }
    int reloads = 0;
  } client;
  const ClientPort::Installation installed(client);
  town.Load();
  town.town->TakeTownSnapshot();
  FrameAfterSleep(Stage::OutOfCombat, 300);
  EXPECT_EQ(client.reloads, 0);
  town.town->ClearTownSnapShot();
  Frame(0);
  EXPECT_EQ(client.reloads, 1);
}

TEST_F(GameLogicTest, ProcessesKeepTheirOrder) {
  std::string log;
  const auto a = New<Noted>(log, 'a'), b = New<Noted>(log, 'b'), c = New<Noted>(log, 'c');
  for (const auto& process : {a, b, c, a}) logic.AddProcess(process);
  logic.UpdateFixed();
  EXPECT_EQ(std::exchange(log, ""), "abc");
  // A process that is removed during a tick is skipped immediately, even if it is removed twice. If it is added again,
  // it keeps its place.
  a->then = [&] {
    logic.RemoveProcess(b);
    logic.RemoveProcess(b);
  };
  logic.UpdateFixed();
  EXPECT_EQ(std::exchange(log, ""), "ac");
  a->then = nullptr;
  logic.AddProcess(b);
  logic.UpdateFixed();
  EXPECT_EQ(std::exchange(log, ""), "abc");
  // A process that is added during a tick runs from the next tick on.
  const auto d = New<Noted>(log, 'd');
  a->then = [&] { logic.AddProcess(d); };
  logic.UpdateFixed();
  EXPECT_EQ(std::exchange(log, ""), "abc");
  a->then = nullptr;
  logic.UpdateFixed();
  EXPECT_EQ(log, "abcd");
}

TEST_F(GameLogicTest, LimitsPathSearchesPerTick) {
  logic.UpdateFixed();  // there is no limit in the first tick
  std::vector<Ref<UnitInstance>> units;
  for (int i = 0; i < 12; ++i) units.push_back(New<UnitInstance>());
  const auto search = [&](bool a_reserves) {
    std::string granted;
    for (const auto& unit : units) granted += logic.CanPerformPathfindsThisFrame(*unit, a_reserves) ? 'x' : '-';
    return granted;
  };
  EXPECT_EQ(search(true), "xxxxx-------");
  logic.UpdateFixed();
  EXPECT_EQ(search(false), "------------");  // all searches of this tick are reserved for the waiting units
  EXPECT_EQ(search(true), "-----xxxxx--");
  logic.ReleasePathFindReservation(*units[10]);
  logic.UpdateFixed();
  EXPECT_EQ(search(true).substr(11), "x");
}

TEST_F(GameLogicTest, CountdownContinuesUntilRetreat) {
  PreCombatTimer timer(10, 5);
  const auto pass = [&](int32_t a_ticks) {
    for (int32_t i = 0; i < a_ticks; ++i) timer.LogicUpdate();
  };
  pass(299);
  EXPECT_FALSE(timer.IsComplete());
  EXPECT_FLOAT_EQ(timer.GetSecondsLeft(), 1 / 30.0f);
  pass(1);
  EXPECT_TRUE(timer.IsComplete());
  pass(149);
  EXPECT_FALSE(timer.AutoRetreat());
  pass(1);
  EXPECT_TRUE(timer.AutoRetreat());
}

}  // namespace qorv
