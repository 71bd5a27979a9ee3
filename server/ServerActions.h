// Applies the actions that the client reports to the player's record. Each class of action has a function or a table
// entry.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "foundation/json/Json.h"
#include "foundation/time/DateTime.h"
#include "server/GameServer.h"

namespace qorv {

class PlayerGame;

// Thrown before an action has changed anything if the player pays less than the price, which usually means that the
// client's content is older than the server's. Earlier actions of the batch remain valid.
struct NewPrice : Refusal {
  explicit NewPrice(int32_t a_price)
      : Refusal("ActionBatchFail", "NewPrice: The price is " + std::to_string(a_price) + ".") {
    keepsChanges = true;
  }
};

struct ActionCall {
  GameServer& server;
  Player& player;
  const Json& action;

  int32_t Int(const char* a_field) const { return action[a_field].AsInt().value_or(0); }
  bool Bool(const char* a_field) const { return action[a_field].AsBool().value_or(false); }
  std::string Text(const char* a_field) const { return action[a_field].AsText().value_or(""); }
  DateTime Time() const;  // when the player did this, see GameServer::LimitTime
  // Refuses the whole batch if `a_holds` is false. The client then reloads the player.
  static void Check(bool a_holds, const std::string& a_reason);
};

struct ServerActions {
  // Returns the action's result for the client, usually null.
  using Change = Json (*)(const ActionCall&);
  using Changes = std::map<std::string, Change, std::less<>>;  // by class name, such as "UpdateTownAction"

  static Json Apply(const ActionCall& a_call);
  // Applies an action with the game's model.
  template <void (*Make)(const ActionCall&, PlayerGame&)>
  static Json InGame(const ActionCall& a_call) {
    return RunInGame(a_call, Make);
  }

 private:
  static Json RunInGame(const ActionCall& a_call, void (*a_make)(const ActionCall&, PlayerGame&));
};

// Defined in the files of services/.
void AddPlayerChanges(ServerActions::Changes& a_changes);
void AddTownChanges(ServerActions::Changes& a_changes);
void AddSafeChanges(ServerActions::Changes& a_changes);
void AddMissionChanges(ServerActions::Changes& a_changes);
void AddMapChanges(ServerActions::Changes& a_changes);
void AddCrystalChanges(ServerActions::Changes& a_changes);
void AddFightChanges(ServerActions::Changes& a_changes);
void AddEventChanges(ServerActions::Changes& a_changes);
void AddCustomerServiceChanges(ServerActions::Changes& a_changes);
void AddGuildSafeChanges(ServerActions::Changes& a_changes);

}  // namespace qorv
