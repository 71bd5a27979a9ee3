// Combines situations with disturbances: whatever happens, the player can continue, can get home, and keeps what he
// owns.
//
// By default, a selection runs: one disturbance for every other situation; EveryPlaceTest covers the remaining
// situations. tools/monkey/pairs runs all pairs.
#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <map>
#include <set>

#include "cinematics/stage/QorvCinematicsStage.h"
#include "client/input/InputManager.h"
#include "driver/game/Goods.h"
#include "driver/game/HomeState.h"
#include "driver/game/Records.h"
#include "driver/game/VisibleObjects.h"
#include "driver/screens/TouchTarget.h"
#include "engine/net/WebRequest.h"
#include "engine/scene/Scenes.h"
#include "net/ServerActionManager.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/Current.h"
#include "tests/server/ConsoleJourney.h"
#include "tests/server/Disturbances.h"
#include "tests/server/EventJourney.h"
#include "tests/server/FormerAccount.h"
#include "tests/server/Situations.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/base/loading/LoadingScreen.h"

namespace qorv {
namespace {

struct Pair {
  const Situation* situation;
  const Disturbance* disturbance;

  std::string Name() const { return situation->name + "_" + disturbance->name; }
  friend void PrintTo(const Pair& a_pair, std::ostream* a_out) { *a_out << a_pair.Name(); }
};

std::vector<Pair> Pairs() {
  const auto& disturbances = Disturbance::All();
  std::vector<Pair> pairs;
  size_t next = 0;
  std::map<const Disturbance*, int> met;
  for (const Situation& situation : Situation::All()) {
    std::vector<Pair> own;
    for (const Disturbance& disturbance : disturbances) {
      if (!situation.skippedDisturbances.empty() &&
          disturbance.name.find(situation.skippedDisturbances) != std::string::npos)
        continue;
      if (!disturbance.fault || !situation.calls.empty()) own.push_back({&situation, &disturbance});
    }
    if (std::getenv("QORV_ALL_PAIRS")) {
      pairs.insert(pairs.end(), own.begin(), own.end());
    } else if (next++ % 2 == 0) {
      const Pair& rarest = *std::ranges::min_element(own, {}, [&](const Pair& a) { return met[a.disturbance]; });
      ++met[rarest.disturbance];
      pairs.push_back(rarest);
    }
  }
  return pairs;
}

struct DisturbancesTest : SituationJourney, testing::WithParamInterface<Pair> {
  // Returns all visible buttons except the one of the developer console.
  static std::vector<TouchTarget> Buttons() {
    std::vector<TouchTarget> found = TouchTarget::Controls();
    std::erase_if(
        found, [](const TouchTarget& a) { return !a.isUsable || a.Name().find("ConsoleButton") != std::string::npos; });
    return found;
  }
  static std::string Names(const std::vector<TouchTarget>& a_buttons) {
    std::string names;
    for (const TouchTarget& button : a_buttons) names += button.Name() + "\n";
    return names;
  }
  // Without the safes, which change over time.
  static std::set<std::string> ButtonsOfTown() {
    std::set<std::string> names;
    for (const TouchTarget& button : Buttons()) {
      if (button.Name().find("/Locksmith/") == std::string::npos) names.insert(button.Name());
    }
    return names;
  }
  void SetSilent(bool a_isSilent) const {
    for (const std::string& call : GetParam().situation->calls) TestGameServer::SetSilent(call, a_isSilent);
  }
  size_t CountRequests() const {
    size_t count = 0;
    for (const std::string& call : GetParam().situation->calls) count += server.CountRequests(call);
    return count;
  }
  // Returns the player's record on the server after all waiting actions were sent.
  Json RecordOnServer(const std::string& a_handle) const {
    ServerActionManager::PushActionsToVTSImmediately();
    TestGameServer::Pass(3);
    if (!WebRequest::UnfinishedUrls().empty())
      ::usleep(300000);  // Pass does not wait for silent calls, so give them time to arrive
    return server.Record(a_handle);
  }
  // Unlike Goods::Differences, also finds units that are missing in `a_found`.
  static std::string GoodsDifferences(const Goods::Amounts& a_expected, Goods::Amounts a_found) {
    for (const auto& [name, amount] : a_expected) a_found.try_emplace(name, 0);
    return Goods::Differences(a_expected, a_found);
  }
  // Describes how two records differ in what purchases and fights change.
  static std::string DescribeDifferences(const Json& a_expected, const Json& a_found) {
    std::string differences = GoodsDifferences(Goods::OnServer(a_expected), Goods::OnServer(a_found));
    const auto compare = [&](const char* a_name, const Json& a_one, const Json& a_other) {
      if (a_one.ToText() != a_other.ToText())
        differences += fmt::format("{}: {} instead of {}; ", a_name, a_other.ToText(), a_one.ToText());
    };
    const Json& before = a_expected["MapData"]["RegionsData"];
    const Json& after = a_found["MapData"]["RegionsData"];
    for (size_t i = 0; i < std::max(before.Items().size(), after.Items().size()); ++i) {
      compare("points", before[i]["POI"], after[i]["POI"]);
    }
    compare("safes", a_expected["Info"]["m_locksmith"], a_found["Info"]["m_locksmith"]);
    const auto missions = [](const Json& a) { return a["Challenges"]["m_playerMissionData"]["m_missionGroups"]; };
    compare("missions", missions(a_expected), missions(a_found));
    return differences;
  }
  void StartPendingCalls() const {
    const std::vector<Situation>& situations = Situation::All();
    for (const auto& [name, call] : GetParam().disturbance->pendingCalls) {
      const auto situation = std::ranges::find(situations, name, &Situation::name);
      ASSERT_NE(situation, situations.end());
      situation->open(const_cast<DisturbancesTest&>(*this));
      server.Disturb({.call = call, .what = Fault::Hold});
      TestGameServer::SetSilent(call, true);
      situation->act();
      TestGameServer::Pass(12);
      ReturnToTown();
    }
  }
  void ReleasePendingCalls() const {
    for (const PendingCall& late : GetParam().disturbance->pendingCalls) {
      server.Release(late.call);
      TestGameServer::SetSilent(late.call, false);
    }
  }
  void Disturb() {
    const auto& [situation, disturbance] = GetParam();
    if (disturbance->before) disturbance->before(*this);
    for (const std::string& call : situation->calls) {
      Fault fault = disturbance->fault.value_or(disturbance->held);
      fault.call = call;
      if (call == "ProcessBatch" && fault.what == Fault::Refuse) fault.text = "ActionBatchFail";
      server.Disturb(fault);
    }
    SetSilent(!disturbance->fault || disturbance->fault->what == Fault::Ignore);
    if (situation->act) situation->act();
    if (disturbance->interrupt) disturbance->interrupt(*this);
    if (!disturbance->fault) {
      TestGameServer::Pass(1);
      for (const std::string& call : situation->calls) {
        for (int i = 0; i < disturbance->held.times; ++i) server.Release(call);
      }
      SetSilent(false);
      ReleasePendingCalls();
    }
    if (disturbance->after) disturbance->after();
  }
  // Within ten seconds, the player must be able to press something or see that a request is pending.
  static void ExpectUsable() {
    constexpr float c_longest = 10;
    const auto isAsked = [] {
      const SeenScreen screens(&MainUICanvas::Instance()->Owner());
      return LoadingPopupUI::Instance() || LoadingScreen::IsShown() || screens.IsShown("Offer/Spinner") ||
             screens.IsShown("LoadingOverlay(Clone)/Spinner");
    };
    float waits = 0;
    for (; waits < c_longest && Buttons().empty() && !isAsked(); waits += 0.25f) TestGameServer::Step(0.25f);
    EXPECT_LT(waits, c_longest) << "No control is usable: " << HomeState::Blocker() << "; " << HomeState::PendingWork();
  }
  // Returns true if a cinematic is left over outside of a fight.
  static bool HasLeftoverCinematic() {
    return Current::Combat()->CurrentStage == CombatManager::Stage::OutOfCombat &&
           !Scenes::All<QorvCinematicsStage>().empty();
  }
  // Ends all faults.
  void EndFaults() {
    if (GetParam().disturbance->fault) server.Kill(), server.Start();
    SetSilent(false);
    TestGameServer::Pass(5);
  }
  // Such a button leads to no other screen and changes the player.
  static bool IsLevelUpButton(const TouchTarget& a_button) {
    return a_button.Name().ends_with("Town/Star") || a_button.Name().ends_with("Town/LevelUp");
  }
  static void ReturnToTown() {
    std::map<std::string, int> pressed;
    std::string way;
    for (int tries = 0; tries < 40; ++tries) {
      Wait([] { return false; });
      if (HomeState::Blocker().empty()) {
        InputManager::Get().DeselectCurrentObject();  // a tap may have selected a building
        return;
      }
      const SeenScreen screens(&MainUICanvas::Instance()->Owner());
      if (screens.IsShown("TownNamer(Clone)/Field")) screens.Type("TownNamer(Clone)/Field", "Ada");
      const std::vector<TouchTarget> buttons = Buttons();
      const TouchTarget* best = nullptr;
      for (const char* name : HomeState::CloseButtons()) {
        for (const TouchTarget& button : buttons) {
          if (!button.Name().ends_with(name)) continue;
          if (!best || pressed[button.Name()] < pressed[best->Name()]) best = &button;
        }
      }
      // There may be cards to turn; other reveals continue after a tap anywhere.
      if (!best && tries % 4 == 3) {
        for (const TouchTarget& button : buttons) {
          if (IsLevelUpButton(button)) continue;
          if (!best || pressed[button.Name()] < pressed[best->Name()]) best = &button;
        }
      }
      way += (best ? best->Name() : "(no button)") + "\n";
      if (best) ++pressed[best->Name()];
      TapPixel(best ? best->at : Vector2(568, 130));
      TestGameServer::Pass(1);
    }
    ADD_FAILURE() << "The town cannot be reached: " << HomeState::Blocker() << "; " << HomeState::PendingWork()
                  << "; pressed\n"
                  << way << "Usable buttons:\n"
                  << Names(Buttons());
  }
  void ExpectConsistentGoods(const char* a_when) const {
    std::string fault;
    for (int tries = 0; tries < 4; ++tries) {
      ServerActionManager::PushActionsToVTSImmediately();
      TestGameServer::Pass(5);
      TestGameServer::Frames([passed = 0]() mutable { return !HomeState::IsIdle() && ++passed < 3000; });
      fault = HomeState::IsIdle() ? "" : "requests are still pending: " + HomeState::PendingWork() + "; ";
      const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
      fault += Goods::Differences(record);
      for (const std::string& difference : Records::Differences(record)) fault += difference + "; ";
      if (fault.empty()) return;
    }
    ADD_FAILURE() << a_when << ": " << fault;
  }
};

}  // namespace

TEST_P(DisturbancesTest, StaysPlayable) {
  ASSERT_EQ(HomeState::Blocker(), "");
  const auto& [situation, disturbance] = GetParam();
  std::optional<FormerAccount> own;
  if (disturbance->name.starts_with("OtherAccount")) own.emplace();
  const VisibleObjects::Counts scenery = VisibleObjects::CountAll();
  const std::set<std::string> buttons = ButtonsOfTown();
  const std::string handle = QorvUserManager::LocalPlayerHandleID();
  const Json start = server.Record(handle);
  StartPendingCalls();
  situation->open(*this);
  ASSERT_FALSE(HasFailure()) << "The situation was not reached. Usable buttons:\n" << Names(Buttons());
  const Json recordBefore = disturbance->pendingCalls.empty() ? Json() : RecordOnServer(handle);
  const size_t done = server.Log("").size();
  const size_t requests = CountRequests();
  Disturb();
  ExpectUsable();
  TestGameServer::Pass(6);  // the result of a fight is sent after four seconds
  if (std::getenv("QORV_PRINT_CALLS")) {
    const std::vector<std::string> log = server.Log("");
    for (size_t i = done; i < log.size(); ++i) fmt::print("  {}\n", log[i]);
  }
  if (disturbance->fault) {
    const auto isReceived = [&] { return CountRequests() > requests; };
    for (int i = 0; i < 100 && !isReceived(); ++i) ::usleep(100000);  // Pass does not wait for silent calls
    EXPECT_TRUE(isReceived()) << "the action has sent none of the situation's calls";
  }
  EndFaults();
  EXPECT_FALSE(HasLeftoverCinematic()) << "the cinematic continues after the fight";
  ReturnToTown();
  ExpectConsistentGoods("in the town");
  for (int i = 0; i < 20 && !VisibleObjects::Added(scenery, VisibleObjects::CountAll()).empty(); ++i) {
    TestGameServer::Pass(1);  // notifications, one of which may open a window
    if (!HomeState::Blocker().empty()) ReturnToTown();
  }
  EXPECT_EQ(VisibleObjects::Added(scenery, VisibleObjects::CountAll()), "") << "remains in the scene";
  std::vector<std::string> missing;
  std::ranges::set_difference(buttons, ButtonsOfTown(), std::back_inserter(missing));
  EXPECT_EQ(fmt::format("{}", fmt::join(missing, " ")), "") << "missing buttons";
  const Goods::Amounts before = Goods::InGame();
  ConsoleJourney::ReloadPlayer();
  ExpectConsistentGoods("after reloading the player");
  EXPECT_EQ(GoodsDifferences(before, Goods::InGame()), "") << "changed by reloading the player";
  EXPECT_EQ(own ? own->Traces(server) : "", "") << "remains of the previous account";
  if (disturbance->pendingCalls.empty()) return;
  if (!situation->act) {
    EXPECT_EQ(DescribeDifferences(recordBefore, server.Record(handle)), "")
        << "the pending calls have changed the record";
  }
  if (own) {
    EXPECT_EQ(DescribeDifferences(start, server.Record(QorvUserManager::LocalPlayerHandleID())), "")
        << "the record of the other account has changed";
  }
}

INSTANTIATE_TEST_SUITE_P(, DisturbancesTest, testing::ValuesIn(Pairs()),
                         [](const auto& a_info) { return a_info.param.Name(); });

}  // namespace qorv
