#include "tests/server/Disturbances.h"

#include "client/start/QorvSimClient.h"
#include "driver/screens/TouchTarget.h"
#include "engine/content/TreePath.h"
#include "engine/device/Network.h"
#include "engine/screen/PointerEvents.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "net/Reachability.h"
#include "net/ServerActionManager.h"
#include "services/login/LoginClient.h"
#include "services/login/QorvLoginManager.h"
#include "tests/server/Journey.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"

namespace qorv {

namespace {

constexpr int c_always = 1000;  // for Fault::times
constexpr const char* c_load = "LoadPlayerData";

// Reloads the player, as after a batch that the server rejected.
void ReloadPlayer() {
  QorvSimClient::Get().ReconnectingPlayer = true;
  ServerActionManager::ForceRestart();
}

// Signs in with Anna's account, which has its own town. The player chooses his account and confirms the switch.
void SignInToOtherAccount() {
  LoginClient::Get().Login(AuthenProvider::AP_GOOGLE_PLAY, true, false);
}
void ConfirmOtherAccount() {
  const auto top = [] {
    const auto boxes = MainUICanvas::Instance()->Owner().GetAllInChildren<QorvPlatformMessageBox>();
    return boxes.empty() ? nullptr : boxes.back();
  };
  for (int box = 0; box < 8; ++box) {  // there may also be messages about what he had started
    for (int frame = 0; frame < 200 && !top(); ++frame) TestGameServer::Step(0.05f);
    TestGameServer::Pass(1);
    if (!top()) break;
    TestScreen(top()).SeenScreen::Press("Buttons/Go");
    TestGameServer::Pass(1);
  }
  TestGameServer::Frames([] { return LoginClient::Get().IsLoggingIn(); });
}

// Returns all visible controls except the button of the developer console.
std::vector<TouchTarget> Buttons() {
  std::vector<TouchTarget> buttons = TouchTarget::Controls();
  std::erase_if(buttons, [](const TouchTarget& a) { return a.Name().find("ConsoleButton") != std::string::npos; });
  return buttons;
}

// Taps each button together with the next one. Both fingers leave the display at the same time.
void TapInPairs() {
  const std::vector<TouchTarget> buttons = Buttons();
  for (size_t i = 0; i < buttons.size(); ++i) {
    const Vector2 pair[] = {buttons[i].at, buttons[(i + 1) % buttons.size()].at};
    for (const int finger : {0, 1}) Input::FingerDown(finger + 1, pair[finger]);
    TestGameServer::Step(0.02f);
    for (const int finger : {0, 1}) Input::FingerUp(finger + 1, pair[finger]);
    for (int frame = 0; frame < 2; ++frame) TestGameServer::Step(0.02f);
  }
}

// Added to controls that appear under a tapping finger.
class TapDetector final : public Component, public PointerClickHandler {
  QORV_TYPE(TapDetector, Component)
 public:
  void OnPointerClick(PointerData&) override {
    ADD_FAILURE() << TreePath::Of(Owner()) << " received a tap on the object that was there before";
  }
};
QORV_DESCRIBE(TapDetector) {}

// Faster than a player can react.
void TapFourTimes(Vector2 a_at) {
  const auto target = [a_at]() -> SceneObject* {
    std::vector<Visual*> hits;
    Pointers::HitAll(a_at, hits);
    SceneObject* object = hits.empty() ? nullptr : &hits[0]->Owner();
    while (object && !object->Get<PointerClickHandler>()) object = object->Parent();
    return object;
  };
  const Ref<SceneObject> meant = target();
  for (int tap = 0; tap < 4; ++tap) {
    SceneObject* there = target();
    const Ref<TapDetector> detector = there && there != meant.Get() ? there->Add<TapDetector>() : nullptr;
    TestFingers::TapPixel(a_at);
    if (detector) Destroy(detector.Get());
  }
}

// --- Requests that fail immediately because the client knows that there is no connection ---

void CheckConnection() {
  bool isDone = false;
  Reachability::Check([&isDone](ReachabilityStatus) { isDone = true; });
  TestGameServer::Frames([&isDone] { return !isDone; });
}
void RestoreConnection() {
  Network::SetKind(NetworkKind::Local);
  for (CheckConnection(); !IsFullConnection(Reachability::CurrentStatus()); CheckConnection()) TestGameServer::Pass(1);
}
// The network requires a sign-in on a web page first.
void RequireNetworkSignIn(Journey& a_game) {
  a_game.server.Disturb({.call = "qvncsi.txt", .what = Fault::Text, .times = 2, .text = "Please sign in"});
  CheckConnection();
  ASSERT_EQ(Reachability::CurrentStatus(), ReachabilityStatus::WiFi_Limited);
}
void DisableNetwork(Journey&) {
  Network::SetKind(NetworkKind::None);
  CheckConnection();
  ASSERT_EQ(Reachability::CurrentStatus(), ReachabilityStatus::No_Connection);
}
void TapAllButtons() {
  for (const TouchTarget& button : Buttons()) {
    TestFingers::TapPixel(button.at);
    TestGameServer::Pass(0.25f);
  }
}

// The server has processed both calls.
std::vector<PendingCall> TwoPendingCalls() {
  return {{"GemsBought", "RqCRC"}, {"FightWon", "RegisterPvEBattle"}};
}

}  // namespace

const std::vector<Disturbance>& Disturbance::All() {
  using Game = Journey&;
  static const std::vector<Disturbance> s_all = {
      {"Refused", Fault{.what = Fault::Refuse, .times = c_always, .code = 1, .text = "BadParameters"}},
      {"InvalidResponse",
       Fault{.what = Fault::Text, .times = c_always, .text = "<html>Please sign in to this network</html>"}},
      {"NoResponse", Fault{.what = Fault::Ignore, .times = c_always}},
      {"ResponseLost", Fault{.what = Fault::LoseResponse}},
      {"AllResponsesLost", Fault{.what = Fault::LoseResponse, .times = c_always}},
      {"BackWhileWaiting",
       {},
       [](Game) {
         SeenScreen::PressBack();
         TestGameServer::Pass(2);
       }},
      {"Reload", {}, [](Game) { ReloadPlayer(); }},
      // The server receives a request after the client has given up on it.
      {"LateRequest",
       {},
       [](Game) {
         TestGameServer::Pass(40);
         ReloadPlayer();
         TestGameServer::Pass(15);
       },
       nullptr,
       nullptr,
       {},
       Fault{.what = Fault::HoldRequest, .times = 20}},
      {"BackgroundReload",
       {},
       [](Game) {
         for (int i = 0; i < 2; ++i) QorvSimClient::Get().ReloadPlayerData(false, false, false);
       }},
      // The response does not include what the player does meanwhile.
      {"DuringReload",
       {},
       [](Game a_game) {
         TestGameServer::Pass(1);
         a_game.server.Release(c_load);
         TestGameServer::SetSilent(c_load, false);
       },
       nullptr,
       [](Game a_game) {
         a_game.server.Disturb({.call = c_load, .what = Fault::Hold});
         TestGameServer::SetSilent(c_load, true);
         QorvSimClient::Get().ReloadPlayerData(false, false, false);
         TestGameServer::Pass(1);
       }},
      {"NoNetwork",
       {},
       [](Game) {
         Network::SetKind(NetworkKind::None);
         TestGameServer::Pass(30);
         Network::SetKind(NetworkKind::Local);
       }},
      {"NetworkSignIn",
       {},
       [](Game) {
         TestGameServer::Pass(2);
         RestoreConnection();
       },
       nullptr,
       &RequireNetworkSignIn},
      {"Offline",
       {},
       [](Game) {
         TestGameServer::Pass(2);
         RestoreConnection();
       },
       nullptr,
       &DisableNetwork},
      {"OfflineTaps",
       {},
       [](Game) {
         TapAllButtons();
         RestoreConnection();
       },
       nullptr,
       &DisableNetwork},
      {"OtherAccount", {}, [](Game) { SignInToOtherAccount(); }, &ConfirmOtherAccount},
      {"Suspended",
       {},
       [](Game a_game) {
         FrameLoop::SetFocus(false);
         FrameLoop::SetPaused(true);
         TestGameServer::Pass(1);
         a_game.clock.Pass(120);
         a_game.server.Forward(120);
         FrameLoop::SetPaused(false);
         FrameLoop::SetFocus(true);
       }},
      {"MessageBox", {}, [](Game) { MessageBox::OK(QorvLoginManager::Instance()->MessageNetworkUnavailable()); }},
      {"BackTwice",
       {},
       [](Game) {
         SeenScreen::PressBack();
         SeenScreen::PressBack();
       }},
      {"QuickTaps",
       {},
       [](Game) {
         for (const TouchTarget& button : TouchTarget::Controls()) TapFourTimes(button.at);
       }},
      {"TwoFingers", {}, [](Game) { TapInPairs(); }},
      {"ReloadWithPendingCalls", {}, [](Game) { ReloadPlayer(); }, nullptr, nullptr, TwoPendingCalls()},
      {"OtherAccountWithPendingCalls",
       {},
       [](Game) { SignInToOtherAccount(); },
       &ConfirmOtherAccount,
       nullptr,
       TwoPendingCalls()},
  };
  return s_all;
}

}  // namespace qorv
