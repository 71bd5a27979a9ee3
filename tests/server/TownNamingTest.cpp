// Naming the town, with different responses of the service.
#include <gmock/gmock.h>

#include "engine/device/Network.h"
#include "engine/screen/Button.h"
#include "engine/screen/TextInput.h"
#include "net/Reachability.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/TownActions.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/town/TownInstance.h"
#include "tests/server/Journey.h"
#include "tests/support/Authored.h"
#include "tests/support/NewProcess.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialSequence.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/friends/TownNamer.h"

namespace qorv {
namespace {

constexpr int32_t c_naming = 60;

std::string WithoutName() {
  return Journey::ContentWith({{"Trained", "\"Version\": 1,", "\"Version\": 1, \"TownName\": \"\","}});
}
void RunTutorial() {
  TutorialManager& tutorials = *TutorialManager::Instance();
  tutorials.QueueTutorial(Authored<TutorialSequence>(R"({"m_id": 60, "m_tutorialActions": {"m_actions": [
          {"type": "GetPlayerTownNameAction", "m_TownNamerTID": 7025010}]}})"));
  TestGameServer::Frames([&] { return !tutorials.IsTutorialActive(c_naming); });
  TestGameServer::Pass(1);
}
TestScreen Prompt() {
  return Journey::Seen<TownNamer>();
}
bool CanAccept(const std::string& a_name) {
  const TestScreen prompt = Prompt();
  prompt.Find("Field")->Get<TextInput>()->SetText("");
  prompt.Type("Field", a_name);
  return prompt.Find("Accept")->Get<Button>()->Interactive();
}
bool IsNamingActive() {
  return TutorialManager::Instance()->IsTutorialActive(c_naming);
}

}  // namespace

TEST(TownNamingTest, KeepsNameThatServiceAccepts) {
  const DateTime now = Clock::Utc();
  LocalServer server({.players = {"Trained", "Rival"}, .content = WithoutName()});
  InNewProcess([&] {
    TestClock clock;
    clock.SetUtc(now);
    Journey::StartClient();
    RunTutorial();
    const TestScreen prompt = Prompt();
    EXPECT_FALSE(CanAccept("Ab"));
    EXPECT_FALSE(CanAccept("A  b"));
    EXPECT_TRUE(CanAccept("Rival"));
    prompt.Press("Accept");
    TestGameServer::Pass(1);
    EXPECT_EQ(prompt.Text("Feedback"), "Somebody has this name already.");
    EXPECT_TRUE(CanAccept("Fort Arse"));
    prompt.Press("Accept");
    TestGameServer::Pass(1);
    EXPECT_EQ(prompt.Text("Feedback"), "This name can't be used.");
    EXPECT_TRUE(IsNamingActive());

    EXPECT_TRUE(CanAccept("Ada"));
    EXPECT_EQ(prompt.Text("Feedback"), "");
    const size_t asked = server.Log("done AuthService/setAvatarInfoV2").size();
    for (int taps = 0; taps < 3; ++taps) prompt.Find("Accept")->Get<Button>()->onClick.Raise();
    prompt.Get<TownNamer>()->ValidateTownName("Ada Arse");  // must be ignored, because a request is pending
    TestGameServer::Frames(IsNamingActive);
    EXPECT_FALSE(MainUICanvas::Instance()->Owner().GetInChildren<TownNamer>());
    EXPECT_EQ(server.Log("done AuthService/setAvatarInfoV2").size(), asked + 1);
    EXPECT_EQ(QorvUserManager::LocalPlayerHandle()->FindAvatarKey(), "Qorv_Portrait_03");
    EXPECT_EQ(Journey::Game().PlayerTown->DisplayName(), "Ada");
    EXPECT_EQ(TestScreen(&MainUICanvas::Instance()->Owner()).Text("Town/Name"), "Ada");
    ServerActionManager::PushActionsToVTSImmediately();
    TestGameServer::Pass(3);
    EXPECT_EQ(server.Record(QorvUserManager::LocalPlayerHandleID())["Town"]["TownName"].AsText(), "Ada");
  });
  TestClock clock;
  clock.SetUtc(now);
  Journey::StartClient();
  RunTutorial();
  EXPECT_FALSE(IsNamingActive());
  EXPECT_FALSE(MainUICanvas::Instance()->Owner().GetInChildren<TownNamer>());

  const auto rename = New<CommitTownNameAction>();
  rename->m_name = "Rival";
  ServerActionManager::SendAction(rename);
  ServerActionManager::PushActionsToVTSImmediately();
  TestGameServer::Pass(3);
  EXPECT_EQ(server.Record(QorvUserManager::LocalPlayerHandleID())["Town"]["TownName"].AsText(), "Ada");
}

TEST(TownNamingTest, AllowsRetryAfterConnectionWasLost) {
  const auto setNetwork = [](NetworkKind a_kind) {
    Network::SetKind(a_kind);
    const bool isThere = a_kind != NetworkKind::None;
    TestGameServer::Frames([&] { return IsFullConnection(Reachability::CurrentStatus()) != isThere; });
  };
  LocalServer server({.players = {"Trained"}, .content = WithoutName()});
  TestClock clock;
  clock.SetUtc(Clock::Utc());
  Journey::StartClient();
  RunTutorial();
  EXPECT_TRUE(CanAccept("Ada"));
  const TestScreen screens(&MainUICanvas::Instance()->Owner());
  const auto failOnce = [&] {
    Prompt().Press("Accept");
    TestGameServer::Frames([&] { return !screens.IsShown("QorvPlatformMessageBox(Clone)/Go"); });
    screens.Press("QorvPlatformMessageBox(Clone)/Go");
  };
  server.Disturb({.call = "setAvatarInfoV2", .what = Fault::Refuse});
  Prompt().Press("Accept");
  TestGameServer::Pass(2);
  EXPECT_EQ(Prompt().Text("Feedback"), "The name could not be saved. Try again in a while.");
  server.Disturb({.call = "ping", .what = Fault::Refuse});
  failOnce();
  EXPECT_EQ(Prompt().Text("Feedback"), "");
  TestGameServer::Pass(2);
  setNetwork(NetworkKind::None);
  failOnce();
  setNetwork(NetworkKind::Local);
  TestGameServer::Pass(2);
  ASSERT_TRUE(Prompt().Find("Accept")->Get<Button>()->Interactive());
  Prompt().Press("Accept");
  TestGameServer::Frames(IsNamingActive);
  EXPECT_EQ(Journey::Game().PlayerTown->DisplayName(), "Ada");
}

}  // namespace qorv
