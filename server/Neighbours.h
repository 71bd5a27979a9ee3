// Simulated players who make the game feel alive for a single player: they are in guilds, write messages, request and
// donate tokens, win stars and become friends. They are defined in content/server/Neighbours.json and stored like real
// players.
//
// Nothing runs in the background. Actions of a player schedule further actions at a certain time; these run when the
// player requests his guild, friends or messages. Each action has a function and an entry of the table in
// NeighbourActions.cpp.
#pragma once

#include <cstdint>
#include <optional>
#include <random>
#include <string>
#include <vector>

#include "foundation/json/Json.h"
#include "foundation/time/DateTime.h"
#include "foundation/time/TimeSpan.h"

namespace qorv {

class GameServer;
class Player;
struct Guild;
struct ServerCall;

class Neighbours {
 public:
  // Creates missing neighbours and guilds.
  explicit Neighbours(GameServer& a_server);

  static bool Is(const Player& a_player);
  // Returns the neighbour's initial rating; between two duels, his rating returns halfway to it. Empty for other
  // players.
  static std::optional<int32_t> InitialRating(const Player& a_player);
  static std::optional<int32_t> Portrait(const Player& a_player);  // number of a portrait; empty for other players
  static std::optional<double> LastSeen(const Player& a_player, const DateTime& a_now);  // empty for other players

  // Must be called before and after each call of a player.
  void BeforeCall(const std::string& a_name, ServerCall& a_call);
  void AfterCall(const std::string& a_name, ServerCall& a_call);

 private:
  struct Action {
    std::string name;
    std::string target;  // a player's handle, or the channel of a guild or of the public chat
    std::string detail;
  };
  struct ActionKind {
    const char* name;
    void (Neighbours::*run)(const Action&);
  };
  static const ActionKind c_kinds[];

  // --- Creating the neighbours ---
  void CreateNeighbour(const Json& a_person);
  void CreateHistories();
  void CreateGuild(const Json& a_guild);

  // --- Scheduling ---
  void Schedule(const Action& a_action, TimeSpan a_after);
  bool IsScheduled(const char* a_name, const std::string& a_target);
  void ScheduleRecurring(ServerCall& a_call, const std::string& a_guild,
                         const std::string& a_channel);  // schedules the actions that repeat forever
  void ScheduleAttack(const Player& a_player, double a_lastSeen);
  void RunAt(const Action& a_action, double a_time);

  // --- Actions ---
  void GreetMember(const Action& a_action);
  void AnswerChat(const Action& a_action);
  void ChatInGuild(const Action& a_action);
  void ChatInPublic(const Action& a_action);
  void RequestTokens(const Action& a_action);
  void DonateTokens(const Action& a_action);
  void WinStars(const Action& a_action);
  void JoinPlayersGuild(const Action& a_action);
  void AnswerJoinRequest(const Action& a_action);
  void AnswerInvitation(const Action& a_action);
  void SendFriendRequest(const Action& a_action);
  void AcceptFriendRequest(const Action& a_action);
  void SendGift(const Action& a_action);
  void BecomeCloseFriend(const Action& a_action);
  void AddVictory(const Action& a_action);
  void AttackTown(const Action& a_action);

  // --- Helpers ---
  uint32_t RandomIndex(size_t a_count);                   // a random number below `a_count`
  TimeSpan RandomDelay(int32_t a_least, int32_t a_most);  // a random time in seconds
  std::optional<Guild> GuildAt(const std::string& a_channel);
  std::vector<Player*> NeighboursIn(const std::string& a_channel);
  std::vector<Player*> NeighboursWithRelation(const std::string& a_player,
                                              const char* a_kind);  // neighbours with this relation to the player
  Player* ChooseSpeaker(const std::string& a_channel);              // may be null
  void PostLine(const Player& a_speaker, const char* a_lines, const std::string& a_channel,
                const std::string& a_to = "");
  void ScheduleGreetings(const std::string& a_handle);  // for a new guild member

  GameServer& m_server;
  const Json m_content;
  std::mt19937 m_random;  // seeded again for each action
};

}  // namespace qorv
