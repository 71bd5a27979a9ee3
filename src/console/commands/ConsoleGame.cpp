/*
 * Gives console commands access to the running game by following references that start at
 * Current::Game(). The getters build on one another: Info() goes through Data(), Player() and
 * Game(), so a missing link stops the command at that point. Ledger descriptions are also created
 * here, and actions and requests are handed to ServerActionManager.
 */
#include "console/commands/ConsoleGame.h"

#include "net/ServerActionManager.h"
#include "net/server_actions/ServerAction.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/reports/AttackLedgerManager.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/events/QorvEventData.h"

namespace qorv {

GameInstance& ConsoleGame::Game() {
  return *Current::Game();
}
PlayerInstance& ConsoleGame::Player() {
  return *Game().Player;
}
PlayerData& ConsoleGame::Data() {
  return *Player().Data;
}
PlayerInfoData& ConsoleGame::Info() {
  return *Data().Info;
}
TownInstance& ConsoleGame::PlayerTown() {
  return *Game().PlayerTown;
}
TownInstance& ConsoleGame::CurrentTown() {
  return *Game().CurrentTown;
}
CombatManager& ConsoleGame::Combat() {
  return *Game().Combat;
}
AttackLedgerManager& ConsoleGame::Ledger() {
  // Instance() is wrapped in a Ref so that this dereference is checked like those in the getters
  // above.
  return *Ref(AttackLedgerManager::Instance());
}
QorvEventData& ConsoleGame::Events() {
  return *Data().QorvEventData;
}
QorvGuildManager& ConsoleGame::Guilds() {
  // The result is dropped. The call is here for its exception, which stops guild commands while
  // there is no player.
  Player();
  return *Ref(QorvGuildManager::Instance());
}

Ref<PurchaseInfo> ConsoleGame::CreatePurchaseInfo(const std::string& a_transactionType,
                                                  const std::string& a_gameDetails) {
  const auto info = New<PurchaseInfo>(LedgerReason::CSR);
  info->transactionType = a_transactionType;
  info->gameDetails = a_gameDetails;
  return info;
}

void ConsoleGame::Send(Ref<ServerAction> a_action) {
  ServerActionManager::SendAction(std::move(a_action));
}
void ConsoleGame::SendRequest(const char* a_call, QVServiceClient::Form a_form, VTSRequest::Callback a_onDone) {
  // Throws before the request is built if there is no player, so nothing is sent in that case.
  Player();
  VTSRequest::Options options;
  options.callNormalCallbackOnFailure = true;
  ServerActionManager::SendVTSRequest(a_call, std::move(a_form), std::move(a_onDone), std::move(options));
}

}  // namespace qorv
