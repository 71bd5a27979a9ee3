// What the commands work on. Who asks for something that is not there, as before the player is loaded, throws: the
// console says so, and nothing else happens.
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
  static TownInstance& CurrentTown();  // also one that is visited or attacked
  static CombatManager& Combat();
  static AttackLedgerManager& Ledger();
  static QorvEventData& Events();
  static QorvGuildManager& Guilds();

  // How the ledger books what the console gives and takes.
  static Ref<PurchaseInfo> Booking(const std::string& a_transactionType, const std::string& a_gameDetails);

  // To the game server with the next batch.
  template <class Action>
  static void Send() {
    Send(New<Action>());
  }
  static void Send(Ref<ServerAction> a_action);
  // A call to the game server, behind the actions that wait. Answers also when it is refused: whoever has typed the
  // command is told.
  static void Ask(const char* a_call, QVServiceClient::Form a_form, VTSRequest::Callback a_onDone);
};

}  // namespace qorv
