/*
 * Finds the objects and screens that the flow code works with, and gives null where one is absent,
 * so a caller tests one result and not the chain behind it. Player, towns and battle are read from
 * the GameInstance that ClientPort hands out, and the quest is reached through the battle. Nothing
 * is cached here: a result reflects the moment of the call and should be asked for again after a
 * wait.
 */
#include "ui/flow/FlowServices.h"

#include "client/input/InputManager.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "client/world/WorldMapClientManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/town/TownInstance.h"
#include "ui/base/QorvUISettings.h"
#include "ui/events/ProgressNotificationManager.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

GameInstance* FlowServices::Game() {
  return ClientPort::Get().Game();
}
PlayerInstance* FlowServices::Player() {
  const GameInstance* game = Game();
  return game ? game->Player.Get() : nullptr;
}
// The current town and the player's town are separate fields of the game; code that means the
// player's own has to ask PlayerTown.
TownInstance* FlowServices::Town() {
  const GameInstance* game = Game();
  return game ? game->CurrentTown.Get() : nullptr;
}
TownInstance* FlowServices::PlayerTown() {
  const GameInstance* game = Game();
  return game ? game->PlayerTown.Get() : nullptr;
}
CombatManager* FlowServices::Combat() {
  const GameInstance* game = Game();
  return game ? game->Combat.Get() : nullptr;
}
QuestTemplate* FlowServices::CombatQuest() {
  const CombatManager* combat = Combat();
  return combat ? combat->Quest.Get() : nullptr;
}
const QorvUISettings* FlowServices::Screens() {
  const QorvSimClient* client = QorvSimClient::Instance();
  return client ? client->UISettings().Get() : nullptr;
}
WorldRegionTownNameHUDUI* FlowServices::TopBar() {
  // HasInstance is asked first, so an absent screen gives null without Instance being called. The
  // lookups below keep to the same pattern.
  return WorldRegionTownNameHUDUI::HasInstance() ? WorldRegionTownNameHUDUI::Instance() : nullptr;
}
TownHUDUI* FlowServices::TownHUD() {
  return TownHUDUI::HasInstance() ? TownHUDUI::Instance() : nullptr;
}
ResourceHUD* FlowServices::Bars() {
  return ResourceHUD::HasInstance() ? ResourceHUD::Instance() : nullptr;
}
ProgressNotificationManager* FlowServices::Notices() {
  return ProgressNotificationManager::HasInstance() ? ProgressNotificationManager::Instance() : nullptr;
}
QorvUICentralizer* FlowServices::Flow() {
  return QorvUICentralizer::HasInstance() ? QorvUICentralizer::Instance() : nullptr;
}

bool FlowServices::IsLoadingTownOrMap() {
  const TownClientManager* town = TownClientManager::Instance();
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  // One flag is enough, and both managers have one for the map. A manager that doesn't exist
  // counts as not loading.
  return (town && (town->IsLoadingTown() || town->LoadingMap)) || (map && map->LoadingMap);
}
bool FlowServices::IsMapOpen() {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  // Without a map manager the map counts as closed.
  return map && map->MapIsOpen();
}
void FlowServices::DeselectObject() {
  if (InputManager* input = InputManager::Instance()) input->DeselectCurrentObject();
}
void FlowServices::WaitForRelease() {
  if (InputManager* input = InputManager::Instance()) input->WaitForRelease();
}

}  // namespace qorv
