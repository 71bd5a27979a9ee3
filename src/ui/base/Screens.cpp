#include "ui/base/Screens.h"

#include "client/input/InputManager.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "client/world/WorldMapClientManager.h"
#include "ui/base/QorvUISettings.h"
#include "ui/events/ProgressNotificationManager.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

const QorvUISettings* Screens::Settings() {
  const QorvSimClient* client = QorvSimClient::Instance();
  return client ? client->UISettings().Get() : nullptr;
}
WorldRegionTownNameHUDUI* Screens::TopBar() {
  return WorldRegionTownNameHUDUI::HasInstance() ? WorldRegionTownNameHUDUI::Instance() : nullptr;
}
TownHUDUI* Screens::TownHUD() {
  return TownHUDUI::HasInstance() ? TownHUDUI::Instance() : nullptr;
}
ResourceHUD* Screens::Bars() {
  return ResourceHUD::HasInstance() ? ResourceHUD::Instance() : nullptr;
}
ProgressNotificationManager* Screens::Notices() {
  return ProgressNotificationManager::HasInstance() ? ProgressNotificationManager::Instance() : nullptr;
}
QorvUICentralizer* Screens::Flow() {
  return QorvUICentralizer::HasInstance() ? QorvUICentralizer::Instance() : nullptr;
}

bool Screens::IsLoadingTownOrMap() {
  const TownClientManager* town = TownClientManager::Instance();
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  return (town && (town->IsLoadingTown() || town->LoadingMap)) || (map && map->LoadingMap);
}
bool Screens::IsMapOpen() {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  return map && map->MapIsOpen();
}
void Screens::DeselectObject() {
  if (InputManager* input = InputManager::Instance()) input->DeselectCurrentObject();
}
void Screens::WaitForRelease() {
  if (InputManager* input = InputManager::Instance()) input->WaitForRelease();
}

}  // namespace qorv
