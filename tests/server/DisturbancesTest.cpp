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
#include "driver/game/Home.h"
#include "driver/game/Records.h"
#include "driver/game/Scenery.h"
#include "driver/screens/Reach.h"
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
      if (!situation.without.empty() && disturbance.name.find(situation.without) != std::string::npos) continue;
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
  static std::vector<Reach> Buttons() {
    std::vector<Reach> found = Reach::Controls();
    std::erase_if(found,
                  [](const Reach& a) { return !a.isUsable || a.Name().find("ConsoleButton") != std::string::npos; });
    return found;
  }
  static std::string Names(const std::vector<Reach>& a_buttons) {
    std::string names;
    for (const Reach& button : a_buttons) names += button.Name() + "\n";
    return names;
  }
  // Without the safes, which change over time.
  static std::set<std::string> ButtonsOfTown() {
    std::set<std::string> names;
    for (const Reach& button : Buttons()) {
      if (button.Name().find("/Locksmith/") == std::string::npos) names.insert(button.Name());
    }
    return names;
  }
  void SetSilent(bool a_isSilent) const {
    for (const std::string& call : GetParam().situation->calls) TestGameServer::SetSilent(call, a_isSilent);
  }
  // Returns the player's record on the server after all waiting actions were sent.
  Json Saved(const std::string& a_handle) const {
    ServerActionManager::PushActionsToVTSImmediately();
    TestGameServer::Pass(3);
    if (!WebRequest::UnderWay().empty())
      ::usleep(300000);  // Pass does not wait for silent calls, so give them time to arrive
    return server.Record(a_handle);
  }
  // Describes how two records differ in what purchases and fights change.
  static std::string Others(const Json& a_expected, const Json& a_found) {
    std::string others = Goods::Faults(Goods::OnServer(a_expected), Goods::OnServer(a_found));
    const auto compare = [&](const char* a_name, const Json& a_one, const Json& a_other) {
      if (a_one.ToText() != a_other.ToText())
        others += fmt::format("{}: {} instead of {}; ", a_name, a_other.ToText(), a_one.ToText());
    };
    const auto& regions = a_found["MapData"]["RegionsData"].Items();
    for (size_t i = 0; i < regions.size(); ++i) {
      compare("points", a_expected["MapData"]["RegionsData"][i]["POI"], regions[i]["POI"]);
    }
    compare("safes", a_expected["Info"]["m_locksmith"], a_found["Info"]["m_locksmith"]);
    const auto missions = [](const Json& a) { return a["Challenges"]["m_playerMissionData"]["m_missionGroups"]; };
    compare("missions", missions(a_expected), missions(a_found));
    return others;
  }
  void BeginUnanswered() const {
    const std::vector<Situation>& situations = Situation::All();
    for (const auto& [name, call] : GetParam().disturbance->unanswered) {
      const auto situation = std::ranges::find(situations, name, &Situation::name);
      ASSERT_NE(situation, situations.end());
      situation->arrive(const_cast<DisturbancesTest&>(*this));
      server.Disturb({.call = call, .what = Fault::Hold});
      TestGameServer::SetSilent(call, true);
      situation->act();
      TestGameServer::Pass(12);
      ExpectWayHome();
    }
  }
  void AnswerAll() const {
    for (const Unanswered& late : GetParam().disturbance->unanswered) {
      server.Release(late.call);
      TestGameServer::SetSilent(late.call, false);
    }
  }
  void Disturb() {
    const auto& [situation, disturbance] = GetParam();
    if (disturbance->precede) disturbance->precede(*this);
    for (const std::string& call : situation->calls) {
      Fault fault = disturbance->fault.value_or(disturbance->held);
      fault.call = call;
      if (call == "ProcessBatch" && fault.what == Fault::Refuse) fault.text = "ActionBatchFail";
      server.Disturb(fault);
    }
    SetSilent(!disturbance->fault || disturbance->fault->what == Fault::Ignore);
    if (situation->act) situation->act();
    if (disturbance->happen) disturbance->happen(*this);
    if (!disturbance->fault) {
      TestGameServer::Pass(1);
      for (const std::string& call : situation->calls) {
        for (int i = 0; i < disturbance->held.times; ++i) server.Release(call);
      }
      SetSilent(false);
      AnswerAll();
    }
    if (disturbance->follow) disturbance->follow();
  }
  // Within ten seconds, the player must be able to press something or see that a request is pending.
  static void ExpectFreedom() {
    constexpr float c_longest = 10;
    const auto isAsked = [] { return LoadingPopupUI::Instance() || LoadingScreen::IsShown(); };
    float waits = 0;
    for (; waits < c_longest && Buttons().empty() && !isAsked(); waits += 0.25f) TestGameServer::Step(0.25f);
    EXPECT_LT(waits, c_longest) << "he can press nothing: " << Home::WhyNot() << "; " << Home::WhatWaits();
  }
  // Returns true if a cinematic is left over outside of a fight.
  static bool IsLeftInFilm() {
    return Current::Combat()->CurrentStage == CombatManager::Stage::OutOfCombat &&
           !Scenes::All<QorvCinematicsStage>().empty();
  }
  // Ends all faults.
  void Heal() {
    if (GetParam().disturbance->fault) server.Kill(), server.Start();
    SetSilent(false);
    TestGameServer::Pass(5);
  }
  // Such a button leads to no other screen and changes the player.
  static bool GivesLevel(const Reach& a_button) {
    return a_button.Name().ends_with("Town/Star") || a_button.Name().ends_with("Town/LevelUp");
  }
  static void ExpectWayHome() {
    std::map<std::string, int> pressed;
    std::string way;
    for (int tries = 0; tries < 40; ++tries) {
      Wait([] { return false; });
      if (Home::WhyNot().empty()) {
        InputManager::Instance()->DeselectCurrentObject();  // a tap may have selected a building
        return;
      }
      const SeenScreen screens(&MainUICanvas::Instance()->Owner());
      if (screens.IsShown("TownNamer(Clone)/Field")) screens.Type("TownNamer(Clone)/Field", "Ada");
      const std::vector<Reach> buttons = Buttons();
      const Reach* best = nullptr;
      for (const char* name : Home::WaysOut()) {
        for (const Reach& button : buttons) {
          if (!button.Name().ends_with(name)) continue;
          if (!best || pressed[button.Name()] < pressed[best->Name()]) best = &button;
        }
      }
      // There may be cards to turn; other reveals continue after a tap anywhere.
      if (!best && tries % 4 == 3) {
        for (const Reach& button : buttons) {
          if (GivesLevel(button)) continue;
          if (!best || pressed[button.Name()] < pressed[best->Name()]) best = &button;
        }
      }
      way += (best ? best->Name() : "an empty place") + "\n";
      if (best) ++pressed[best->Name()];
      TapPixel(best ? best->at : Vector2(568, 130));
      TestGameServer::Pass(1);
    }
    ADD_FAILURE() << "no way home: " << Home::WhyNot() << "; " << Home::WhatWaits() << "; pressed\n"
                  << way << "He could press:\n"
                  << Names(Buttons());
  }
  void ExpectGoods(const char* a_when) const {
    std::string fault;
    for (int tries = 0; tries < 4; ++tries) {
      ServerActionManager::PushActionsToVTSImmediately();
      TestGameServer::Pass(5);
      TestGameServer::Frames([passed = 0]() mutable { return !Home::IsQuiet() && ++passed < 3000; });
      fault = Home::IsQuiet() ? "" : "requests do not end: " + Home::WhatWaits() + "; ";
      const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
      fault += Goods::Faults(record);
      for (const std::string& difference : Records::Faults(record)) fault += difference + "; ";
      if (fault.empty()) return;
    }
    ADD_FAILURE() << a_when << ": " << fault;
  }
};

}  // namespace

TEST_P(DisturbancesTest, StaysPlayable) {
  ASSERT_EQ(Home::WhyNot(), "");
  const auto& [situation, disturbance] = GetParam();
  std::optional<FormerAccount> own;
  if (disturbance->name.starts_with("OtherAccount")) own.emplace();
  const Scenery::Counts scenery = Scenery::Shown();
  const std::set<std::string> buttons = ButtonsOfTown();
  const std::string handle = QorvUserManager::LocalPlayerHandleID();
  const Json start = server.Record(handle);
  BeginUnanswered();
  situation->arrive(*this);
  ASSERT_FALSE(HasFailure()) << "he does not arrive. He could press:\n" << Names(Buttons());
  const Json owed = disturbance->unanswered.empty() ? Json() : Saved(handle);
  const size_t done = server.Log("").size();
  Disturb();
  ExpectFreedom();
  TestGameServer::Pass(3);
  if (std::getenv("QORV_TELL_CALLS")) {
    const std::vector<std::string> log = server.Log("");
    for (size_t i = done; i < log.size(); ++i) fmt::print("  {}\n", log[i]);
  }
  Heal();
  EXPECT_FALSE(IsLeftInFilm()) << "the film goes on without its fight";
  ExpectWayHome();
  ExpectGoods("at home");
  for (int i = 0; i < 20 && !Scenery::Added(scenery, Scenery::Shown()).empty(); ++i) {
    TestGameServer::Pass(1);  // notifications, one of which may open a window
    if (!Home::WhyNot().empty()) ExpectWayHome();
  }
  EXPECT_EQ(Scenery::Added(scenery, Scenery::Shown()), "") << "remains in the scene";
  std::vector<std::string> missing;
  std::ranges::set_difference(buttons, ButtonsOfTown(), std::back_inserter(missing));
  EXPECT_EQ(fmt::format("{}", fmt::join(missing, " ")), "") << "is hidden at home";
  const Goods::Amounts before = Goods::InGame();
  ConsoleJourney::LoadAnew();
  ExpectGoods("after the next load");
  EXPECT_EQ(Goods::Faults(before, Goods::InGame()), "") << "other than before the load";
  EXPECT_EQ(own ? own->Traces(server) : "", "") << "of the account before";
  if (disturbance->unanswered.empty()) return;
  if (!situation->act) {
    EXPECT_EQ(Others(owed, server.Record(handle)), "") << "in what he had when it came";
  }
  if (own) {
    EXPECT_EQ(Others(start, server.Record(QorvUserManager::LocalPlayerHandleID())), "") << "in the other town";
  }
}

INSTANTIATE_TEST_SUITE_P(, DisturbancesTest, testing::ValuesIn(Pairs()),
                         [](const auto& a_info) { return a_info.param.Name(); });

}  // namespace qorv
