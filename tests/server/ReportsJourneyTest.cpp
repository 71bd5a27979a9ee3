// The analytics events and the device's notifications of a player's session.
#include <gmock/gmock.h>

#include "analytics/events/Analytics.h"
#include "analytics/events/FirstRun.h"
#include "analytics/notices/PNMessageTemplate.h"
#include "assets/AssetFactory.h"
#include "engine/content/Content.h"
#include "engine/device/NativeStandIns.h"
#include "engine/ports/NotificationPort.h"
#include "engine/scene/Scenes.h"
#include "engine/storage/Preferences.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "tests/server/Journey.h"
#include "tests/support/NewProcess.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/options/OptionsView.h"
#include "ui/options/PushNotificationsUI.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {
namespace {

using testing::Contains;
using testing::Not;

struct ReportsJourneyTest : Journey {
  ReportsJourneyTest()
      : Journey({.players = {"Trained"}, .content = ContentWith({StrongArmy(), Experienced(), Unasked()})}) {}

  // Gives the player enough experience for the next level.
  static Edit Experienced() {
    return {"Trained", "\"MaxActiveCitizens\": 4",
            "\"MaxActiveCitizens\": 4, \"m_XP\": {\"m_points\": 200, \"m_level\": 1}"};
  }
  static Edit Unasked() { return {"Trained", "\"m_surveyMapsCompleted\": 7", "\"m_surveyMapsCompleted\": 0"}; }
  // Leaves the game and returns the ids of the scheduled notifications.
  static std::vector<int32_t> Leave() {
    FrameLoop::SetFocus(true);
    FrameLoop::SetFocus(false);
    std::vector<int32_t> ids;
    for (const auto& notice : NotificationStandIn::Instance().Notices()) ids.push_back(notice.id);
    FrameLoop::SetFocus(true);
    return ids;
  }
  size_t Told(const std::string& a_type) const { return server.Log("event " + a_type + " ").size(); }
};

}  // namespace

TEST_F(ReportsJourneyTest, ReportsFightAndLevelAndSchedulesSafeNotification) {
  const TestScreen home(&MainUICanvas::Instance()->Owner());
  home.Press("Town/LevelUp");
  TestGameServer::Pass(10);
  home.Press("TownLevelUpDetailsUI(Clone)/Continue");
  TestGameServer::Pass(5);
  for (int taps = 0; SafeOpenUI::IsOpen() && taps < 40; ++taps) {
    TapPixel({568, 130});
    TestGameServer::Pass(1.5F);
  }
  WinFirstFight();
  TestGameServer::Pass(65);
  for (const char* type : {"FIRSTLAUNCHAFTERINSTALL", "TOWNLEVELUP", "PVEPVQQUESTMATCHAGGREGATE_V2"}) {
    EXPECT_EQ(Told(type), 1U) << type;
  }
  EXPECT_GE(Told("TROOPUSED_V2"), 2U);
  EXPECT_GE(Told("TOWERUSED_V2"), 1U);
}

TEST_F(ReportsJourneyTest, SchedulesNoSafeNotificationIfDisabled) {
  constexpr auto c_safe = static_cast<int32_t>(NotificationType::SafeReady);
  constexpr auto c_idle = static_cast<int32_t>(NotificationType::Inactivity);
  const auto action = New<CSRAddSafeAction>();
  action->m_safeID = 11;
  ServerActionManager::SendAction(action);
  Game().Player->Data->Info->Locksmith->AddSafe(New<SafeData>(*SafeManager::Find(11), 1));
  TownHUDUI::Get().RefreshLocksmith();
  TestGameServer::Pass(2);
  const TestScreen home(&MainUICanvas::Instance()->Owner());
  home.Press("Locksmith/Slots/1/Slot/Locked/Face");
  TestGameServer::Pass(0.5F);
  home.Press("Locksmith/Info/Window/Foot/Start");
  TestGameServer::Pass(1);
  EXPECT_THAT(Leave(), testing::IsSupersetOf({c_safe, c_idle}));
  EXPECT_TRUE(NotificationStandIn::Instance().Notices().empty())
      << "notifications must be removed when the player returns";

  const NotificationPort::Installation shown(NotificationPort::None());  // otherwise the options hide the button
  home.Press("Side/Options");
  TestGameServer::Pass(1);
  home.Press("OptionsView(Clone)/Reminders");
  TestGameServer::Pass(1);
  home.Press("PushNotificationsUI(Clone)/Rows/PNSectionUI(Clone)/On");
  EXPECT_THAT(Leave(), testing::AllOf(Contains(c_idle), Not(Contains(c_safe))))
      << "after closing the app on this screen";
  home.Press("PushNotificationsUI(Clone)/Close");
  home.Press("OptionsView(Clone)/Window/Close");
  TestGameServer::Pass(30);
  const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
  EXPECT_EQ(record["Info"]["m_pnFilters"].ToText(), R"(["Safes"])");
  EXPECT_THAT(Leave(), testing::AllOf(Contains(c_idle), Not(Contains(c_safe))));
}

// Runs each start of the client in its own process.
struct ClientStarts : testing::Test {
  const DateTime now = Clock::Utc();
  LocalServer server;

  // Runs the client for this many seconds, then ends it. If `a_isHeard` is given, waits until it returns true, because
  // the server may be slow on a busy machine.
  void Play(float a_seconds, const std::function<bool()>& a_isHeard = nullptr) const {
    InNewProcess([&] {
      TestClock clock;
      clock.SetUtc(now);
      Network::SetKind(NetworkKind::Local);
      Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
      Content::SetFolder("content");
      AssetFactory::Instance();
      Scenes::Load("MainMenu");
      // Time also advances while no response arrives.
      const auto step = [](useconds_t a_rest = 1000) {
        ::usleep(a_rest);
        FrameLoop::Step(0.05F);
      };
      // Slower at first: if requests time out during the start, it stops with a message box.
      for (int i = 0; i < 5000 && !(QorvSimClient::HasInstance() && Current::Player()); ++i) step(10000);
      EXPECT_TRUE(QorvSimClient::HasInstance() && Current::Player());
      const auto pass = [&](float a_time) {
        for (float passed = 0; passed < a_time; passed += 0.05F) step();
      };
      pass(a_seconds);
      for (int i = 0; i < 200 && a_isHeard && !a_isHeard(); ++i) pass(5);
      FrameLoop::Quit();
      FrameLoop::Finish();
    });
  }
  // Returns the events as "TYPE [values]", by their number. Events without an account have no number.
  std::map<int, std::set<std::string>> Numbered() const {
    std::map<int, std::set<std::string>> events;
    for (const std::string& line : server.Log("event ")) {
      const size_t end = line.rfind(' ');
      if (line.find("OFFLINETRANSITION") == std::string::npos) {
        events[std::stoi(line.substr(end))].insert(line.substr(6, end - 6));
      }
    }
    return events;
  }
  std::map<std::string, int> Counted() const {
    std::map<std::string, int> counts;
    for (const auto& [number, texts] : Numbered()) {
      for (const std::string& text : texts) ++counts[text.substr(0, text.find(' '))];
    }
    return counts;
  }
};

TEST_F(ClientStarts, SendsEachEventUnderOneNumber) {
  server.Disturb({.call = "logFlexEventBatch", .what = Fault::LoseResponse});
  server.Disturb({.call = "logFlexEventBatch", .what = Fault::Ignore, .from = 2});
  Play(70);
  Play(3);
  const std::string file = Folders::Data() + "/ClientConfig.xml";
  std::string configuration = Files::Read(file);
  configuration.insert(configuration.find("</AppVersion>"), ".1");
  Files::Replace(file, configuration);
  Play(70, [this] { return Counted()["BATTERY"] >= 3 && Counted()["ARSENALSNAPSHOT"] >= 3; });

  for (const auto& [number, texts] : Numbered()) EXPECT_TRUE(number == 0 || texts.size() == 1) << number;
  std::map<std::string, int> launches = Counted();
  EXPECT_EQ(launches["FIRSTLAUNCHAFTERINSTALL"], 1);
  EXPECT_EQ(launches["FIRSTLAUNCHAFTERUPDATE"], 1);
  EXPECT_EQ(launches["BATTERY"], 3) << "one for each start";
  EXPECT_EQ(launches["ARSENALSNAPSHOT"], 3);
}

}  // namespace qorv
