#include "tests/server/FormerAccount.h"

#include <fmt/format.h>

#include "driver/game/HomeState.h"
#include "engine/content/TreePath.h"
#include "engine/screen/Label.h"
#include "engine/view/Sprite.h"
#include "engine/view/Texture.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/QorvGuildManager.h"
#include "tests/server/Journey.h"

namespace qorv {

FormerAccount::FormerAccount()
    : m_handle(QorvUserManager::LocalPlayerHandleID()), m_name(QorvUserManager::LocalPlayerHandle()->userName()) {
  bool isTold = false;
  QorvUserManager::Get().UpdateLocalPlayerHandle("", "Qorv_Portrait_07", nullptr,
                                                 [&](const Ref<Texture>&) { isTold = true; });
  TestGameServer::Frames([&] { return !isTold; });
}

std::string FormerAccount::Traces(const LocalServer& a_server) const {
  const std::string now = QorvUserManager::LocalPlayerHandleID();
  if (now == m_handle) return "the account is still signed in";
  std::string traces;
  const std::string guild = a_server.Record(now)["m_clientGuildData"]["CurrentGuildID"].AsText().value_or("");
  const std::string shown = QorvGuildManager::Instance()->LocalPlayerGuildID();
  if (shown != guild) traces += fmt::format("the guild is {} instead of {}; ", shown, guild);

  const Ref<Sprite> picture = QorvUserManager::LocalPlayerAvatarSprite();
  if (!picture || picture->Picture() != QorvUserManager::Get().DefaultProfileIcon()) traces += "the profile picture; ";

  const TestScreen all(&MainUICanvas::Instance()->Owner());
  traces += TracesOnScreen();
  for (const char* button : {"Side/Options", "Missions", "Chat/Open", "Side/Friends", "Trophies", "Buttons/Defence"}) {
    all.Press(button);
    TestGameServer::Pass(5);
    traces += TracesOnScreen();
    if (button == std::string_view("Side/Options")) {
      all.Press("Tabs/Makers/Other");
      TestGameServer::Pass(2);
      traces += TracesOnScreen();
    }
    for (int tries = 0; tries < 3 && !HomeState::Blocker().empty(); ++tries) {
      SeenScreen::PressBack();
      TestGameServer::Pass(2);
    }
  }
  return traces + Requests(a_server);
}

std::string FormerAccount::TracesOnScreen() const {
  std::string traces;
  for (const Label* label : MainUICanvas::Instance()->Owner().GetAllInChildren<Label>()) {
    if (!label->Running() || label->Text().find(m_name) == std::string::npos) continue;
    traces += fmt::format("{} shows {}; ", TreePath::Of(label->Owner()), label->Text());
  }
  return traces;
}

// Returns the requests in the former player's name since the new player loaded his town.
std::string FormerAccount::Requests(const LocalServer& a_server) const {
  const std::string first = "done PlayerDataStore/LoadPlayerData " + QorvUserManager::LocalPlayerHandleID();
  std::string requests;
  bool isOver = false;
  for (const std::string& line : a_server.Log("")) {
    isOver |= line == first;
    if (isOver && line.ends_with(" " + m_handle)) requests += line + "; ";
  }
  return requests;
}

}  // namespace qorv
