// The changes of the player that the client reports, one function or one line for each class of action.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "foundation/json/Json.h"
#include "foundation/time/DateTime.h"

namespace qorv {

class GameServer;
class Player;
class PlayerGame;

struct ActionCall {
  GameServer& server;
  Player& player;
  const Json& action;

  int32_t Whole(const char* a_field) const { return action[a_field].AsInt().value_or(0); }
  bool IsOn(const char* a_field) const { return action[a_field].AsBool().value_or(false); }
  std::string Text(const char* a_field) const { return action[a_field].AsText().value_or(""); }
  // When it was done: shortly before it came, whatever the client says.
  DateTime Time() const;
  // Refuses the whole batch: the client then loads the player again.
  static void Check(bool a_holds, const std::string& a_reason);
};

struct ServerActions {
  // Gives what goes to the client for this action, mostly nothing.
  using Change = Json (*)(const ActionCall&);
  using Changes = std::map<std::string, Change, std::less<>>;  // "UpdateTownAction"

  static Json Apply(const ActionCall& a_call);
  // One that the model makes.
  template <void (*Make)(const ActionCall&, PlayerGame&)>
  static Json InGame(const ActionCall& a_call) {
    return RunInGame(a_call, Make);
  }

 private:
  static Json RunInGame(const ActionCall& a_call, void (*a_make)(const ActionCall&, PlayerGame&));
};

// What the files of services/ add.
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
