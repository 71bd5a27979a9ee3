#include "server/Disturbances.h"

#include "client/start/QorvSimClient.h"
#include "server/Journey.h"
#include "services/login/LoginClient.h"
#include "services/login/QorvLoginManager.h"
#include "ui/base/QorvPlatformMessageBox.h"

namespace qorv {

namespace {

constexpr int c_always = 1000;  // times

void LoadAnew(bool a_isResync) {
  QorvSimClient& client = *QorvSimClient::Instance();
  client.ReconnectingPlayer = true;
  client.ReloadPlayerData(false, a_isResync, a_isResync);
}

// Anna's, who has a town of her own.
void TakeOver(Journey& a_game) {
  const auto ask = [&](const std::string& a_call, const std::string& a_fields) {
    return Json::Parse(a_game.server.Ask("/mobile/rest/external/AuthService/" + a_call, a_fields));
  };
  const std::string other = ask("loginV2", "authenticator=ANONYMOUS&deviceId=other")["cid"].AsText().value_or("");
  ask("addAuthenticator", "cid=" + other + "&authenticator=GOOGLE&authenticatorCredentials=" +
                              Listener::Encode(R"({"accountId":"anna|1"})"));
  LoginClient::Instance()->Login(AuthenProvider::AP_GOOGLE_PLAY, true, false);
  for (int box = 0; box < 2; ++box) {  // who he is, and whether he goes on there
    TestGameServer::Frames([] { return !Journey::Seen<QorvPlatformMessageBox>().IsOpen(); });
    TestGameServer::Pass(1);
    Journey::Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
    TestGameServer::Pass(1);
  }
  TestGameServer::Frames([] { return LoginClient::Instance()->IsLoggingIn(); });
}

}  // namespace

const std::vector<Disturbance>& Disturbance::All() {
  using Game = Journey&;
  static const std::vector<Disturbance> s_all = {
      {"Refused", Fault{.what = Fault::Refuse, .times = c_always, .code = 1, .text = "BadParameters"}},
      {"Nonsense",
       Fault{.what = Fault::Text, .times = c_always, .text = "<html>Please sign in to this network</html>"}},
      {"Silent", Fault{.what = Fault::Silence, .times = c_always}},
      {"AnswerLost", Fault{.what = Fault::LoseAnswer}},
      {"AllAnswersLost", Fault{.what = Fault::LoseAnswer, .times = c_always}},
      {"Late",
       {},
       [](Game) {
         SeenScreen::PressBack();
         TestGameServer::Pass(2);
       }},
      {"LoadedAnew", {}, [](Game) { LoadAnew(true); }},
      {"LoadedQuietly", {}, [](Game) { LoadAnew(false); }},
      {"OtherAccount", {}, &TakeOver},
      {"Pause",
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
      {"Box", {}, [](Game) { MessageBox::OK(QorvLoginManager::Instance()->MessageNetworkUnavailable()); }},
      {"BackTwice",
       {},
       [](Game) {
         SeenScreen::PressBack();
         SeenScreen::PressBack();
       }},
  };
  return s_all;
}

}  // namespace qorv
