#include "driver/game/HomeState.h"

#include <fmt/format.h>

#include "client/input/InputManager.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/content/TreePath.h"
#include "engine/net/WebRequest.h"
#include "engine/screen/Control.h"
#include "engine/screen/ScreenRect.h"
#include "net/ServerActionManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "store/shop/QorvStoreManager.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/base/loading/LoadingScreen.h"

namespace qorv {

static bool IsFighting() {
  const GameInstance* game = QorvSimClient::HasInstance() ? Current::Game() : nullptr;
  return game && game->Combat && game->Combat->CurrentStage != CombatManager::Stage::OutOfCombat;
}

std::string HomeState::Blocker() {
  const GameInstance* game = QorvSimClient::HasInstance() ? Current::Game() : nullptr;
  if (!game || !game->Player) return "there is no player";
  if (!LoadingScreen::IsHidden()) return "the loading screen is shown";
  if (IsFighting()) return "a fight is running";
  if (WorldMapClientManager::HasInstance() && WorldMapClientManager::Instance()->MapIsOpen()) return "the map is open";
  const TownClientManager* town = TownClientManager::Instance();
  if (!town || town->ViewingRemoteTown() || game->CurrentTown != game->PlayerTown) return "another town is shown";
  if (town->IsLoadingTown()) return "the town is loading";
  const SceneObject& screens = MainUICanvas::Instance()->OffsetTransform()->Owner();
  for (int i = screens.ChildCount(); i-- > 0;) {
    const SceneObject& screen = *screens.Child(i);
    if (screen.Active() && screen.GetInChildren<Control>())
      return screen.Name() + " is open";  // a tutorial's pointing hand has no controls
  }
  if (const auto top = InputManager::Get().UIWithFocus()) {
    const auto* component = dynamic_cast<const Component*>(top.Get());
    return (component ? TreePath::Of(component->Owner()) : "?") + " has the focus";
  }
  if (LoadingPopupUI::Instance()) return "the loading popup is shown";  // covers the town, but has no controls
  return "";
}

std::string HomeState::PendingWork() {
  const ServerActionManager* actions = ServerActionManager::Instance();
  const QorvSimClient* client = QorvSimClient::Instance();
  if (!actions || !client) return "no client";
  std::string text = fmt::format("{}{}{} actions", client->ReconnectingPlayer ? "reconnecting, " : "",
                                 actions->IsWaitingOnBatch() ? "a batch, " : "", actions->WaitingActions().size());
  for (const auto& request : actions->WaitingRequests()) text += ", " + request->URL();
  for (const std::string& address : WebRequest::UnfinishedUrls())
    text += ", web request " + address.substr(address.rfind('/') + 1);
  if (QorvStoreManager::Get().IsQueueActive()) text += ", purchases in the shop";
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  const TownClientManager* town = TownClientManager::Instance();
  if (map && map->LoadingMap) text += ", loading the map";
  if (town && town->IsLoadingTown()) text += ", loading the town";
  return text;
}

bool HomeState::IsIdle() {
  const ServerActionManager& actions = ServerActionManager::Get();
  return !actions.IsWaitingOnBatch() && actions.WaitingActions().empty() && actions.WaitingRequests().empty() &&
         WebRequest::UnfinishedUrls().empty();
}

bool HomeState::SendActions(const std::function<void(float)>& a_pass) {
  constexpr int c_longest = 60;
  for (int i = 0; i < c_longest; ++i) {
    ServerActionManager::PushActionsToVTSImmediately();
    a_pass(1);
    if (IsIdle()) return true;
  }
  return false;
}

std::span<const char* const> HomeState::CloseButtons() {
  static constexpr const char* c_closeButtons[] = {"Close", "Cancel", "Cancel/Button", "Leave", "Done", "Map",  "Home",
                                                   "Skip",  "Later",  "End",           "Red",   "Go",   "Green"};
  static constexpr const char* c_fightCloseButtons[] = {"Go",   "Green", "End",  "Leave", "Retreat", "Close",
                                                        "Done", "Send",  "Skip", "Next",  "Back",    "Map"};
  if (IsFighting()) return c_fightCloseButtons;
  return c_closeButtons;
}

}  // namespace qorv
