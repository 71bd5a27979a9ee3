// The objects that the commands work on. The functions throw an exception if the object does not exist, for example
// before the player's data has been loaded. The console then shows an error, and the command has no effect.
#pragma once

#include <string>

#include "net/VTSRequest.h"

namespace qorv {

class AttackLedgerManager;
class CombatManager;
class GameInstance;
class PlayerData;
class PlayerInfoData;
class PlayerInstance;
class PurchaseInfo;
class QorvEventData;
class QorvGuildManager;
class ServerAction;
class TownInstance;

struct ConsoleGame {
  static GameInstance& Game();
  static PlayerInstance& Player();
  static PlayerData& Data();
  static PlayerInfoData& Info();
  static TownInstance& PlayerTown();
  static TownInstance& CurrentTown();  // the town that is shown, which may belong to another player
  static CombatManager& Combat();
  static AttackLedgerManager& Ledger();
  static QorvEventData& Events();
  static QorvGuildManager& Guilds();

  // Returns the description under which the ledger records resources that were added or removed by the console.
  static Ref<PurchaseInfo> CreatePurchaseInfo(const std::string& a_transactionType, const std::string& a_gameDetails);

  // Sends an action to the game server, with the next batch.
  template <class Action>
  static void Send() {
    Send(New<Action>());
  }
  static void Send(Ref<ServerAction> a_action);
  // Sends a request to the game server, after all pending actions. a_onDone is also called if the request fails, so
  // that the command can report the error.
  static void SendRequest(const char* a_call, QVServiceClient::Form a_form, VTSRequest::Callback a_onDone);
};

}  // namespace qorv
