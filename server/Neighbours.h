// Simulated players who make the game feel alive for a single player: they are in guilds, write messages, request and
// donate tokens, win stars and become friends. They are defined in content/server/Neighbours.json and stored like real
// players.
//
// Nothing runs in the background. Actions of a player plan further actions at a certain time; these run when the player
// requests his guild, friends or messages. Each action has a function and an entry of the table in NeighbourDeeds.cpp.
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
  static std::optional<int32_t> OwnRating(const Player& a_player);
  static std::optional<int32_t> Face(const Player& a_player);  // number of a portrait; empty for other players
  static std::optional<double> LastSeen(const Player& a_player, const DateTime& a_now);  // empty for other players

  // Must be called before and after each call of a player.
  void CatchUp(const std::string& a_call, ServerCall& a_asker);
  void Notice(const std::string& a_call, ServerCall& a_asker);

 private:
  struct Deed {
    std::string name;
    std::string around;  // a player's handle, or the channel of a guild or of the public chat
    std::string about;
  };
  struct Kind {
    const char* name;
    void (Neighbours::*act)(const Deed&);
  };
  static const Kind c_kinds[];

  // --- Creating the neighbours ---
  void MoveIn(const Json& a_person);
  void GivePasts();
  void Found(const Json& a_guild);

  // --- Planning ---
  void Plan(const Deed& a_deed, TimeSpan a_after);
  bool IsPlanned(const char* a_name, const std::string& a_around);
  void KeepUp(ServerCall& a_asker, const std::string& a_guild,
              const std::string& a_channel);  // plans the actions that repeat forever
  void PlanRaid(Player& a_player, double a_lastSeen);
  void DoAt(const Deed& a_deed, double a_time);

  // --- Actions ---
  void Greet(const Deed& a_deed);
  void Answer(const Deed& a_deed);
  void Talk(const Deed& a_deed);
  void Gossip(const Deed& a_deed);
  void Ask(const Deed& a_deed);
  void Give(const Deed& a_deed);
  void WinStars(const Deed& a_deed);
  void Apply(const Deed& a_deed);
  void Judge(const Deed& a_deed);
  void FollowInvitation(const Deed& a_deed);
  void AskForFriendship(const Deed& a_deed);
  void AcceptFriendship(const Deed& a_deed);
  void SendGift(const Deed& a_deed);
  void MoveNextDoor(const Deed& a_deed);
  void WinFight(const Deed& a_deed);
  void Raid(const Deed& a_deed);

  // --- Helpers ---
  uint32_t Draw(size_t a_count);                      // a random number below `a_count`
  TimeSpan Between(int32_t a_least, int32_t a_most);  // a random time in seconds
  std::optional<Guild> GuildAt(const std::string& a_channel);
  std::vector<Player*> People(const std::string& a_channel);
  std::vector<Player*> Related(const std::string& a_player,
                               const char* a_kind);  // neighbours with this relation to the player
  Player* Speaker(const std::string& a_channel);     // may be null
  void Say(const Player& a_speaker, const char* a_lines, const std::string& a_channel, const std::string& a_to = "");
  void Welcome(const std::string& a_handle);  // plans greetings for a new guild member

  GameServer& m_server;
  const Json m_content;
  std::mt19937 m_lot;  // seeded again for each action
};

}  // namespace qorv
