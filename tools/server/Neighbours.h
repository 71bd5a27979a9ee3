// People who live on the server, so that a player who is alone there meets a living game: they are in guilds, talk, ask
// for tokens, give some, win stars, and become friends. content/server/Neighbours.json tells who they are and what they
// say. They are players like all others, whom nobody plays.
//
// Nothing runs by itself. What a player does, and who is around him, leads to deeds with a time; those whose time has
// come are done when he asks for his guild, his friends or messages. NeighbourDeeds.cpp has them all: one function and
// one line of its table for each.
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
  // Brings the people and guilds who are not there yet.
  explicit Neighbours(GameServer& a_server);

  static bool Is(const Player& a_player);
  // Where he belongs: between two fights with players he comes halfway back there. None: no neighbour.
  static std::optional<int32_t> OwnRating(const Player& a_player);
  static std::optional<int32_t> Face(const Player& a_player);  // the number of a portrait; none: no neighbour
  static std::optional<double> LastSeen(const Player& a_player, const DateTime& a_now);  // none: no neighbour

  // Before and after each call of a player.
  void CatchUp(const std::string& a_call, ServerCall& a_asker);
  void Notice(const std::string& a_call, ServerCall& a_asker);

 private:
  struct Deed {
    std::string name;
    std::string around;  // a player's handle, or the channel of a guild or of everybody
    std::string about;
  };
  struct Kind {
    const char* name;
    void (Neighbours::*act)(const Deed&);
  };
  static const Kind c_kinds[];

  // --- Who lives there ---
  void MoveIn(const Json& a_person);
  void GivePasts();
  void Found(const Json& a_guild);

  // --- What is due ---
  void Plan(const Deed& a_deed, TimeSpan a_after);
  bool IsPlanned(const char* a_name, const std::string& a_around);
  void KeepUp(ServerCall& a_asker, const std::string& a_guild, const std::string& a_channel);  // what never ends
  void PlanRaid(Player& a_player, double a_lastSeen);
  void DoAt(const Deed& a_deed, double a_time);

  // --- The deeds ---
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

  // --- What they need ---
  uint32_t Draw(size_t a_count);                      // below it
  TimeSpan Between(int32_t a_least, int32_t a_most);  // in seconds
  std::optional<Guild> GuildAt(const std::string& a_channel);
  std::vector<Player*> People(const std::string& a_channel);
  std::vector<Player*> Related(const std::string& a_player, const char* a_kind);  // neighbours who are that to him
  Player* Speaker(const std::string& a_channel);                                  // may be none
  void Say(const Player& a_speaker, const char* a_lines, const std::string& a_channel, const std::string& a_to = "");
  void Welcome(const std::string& a_handle);  // who has just joined a guild

  GameServer& m_server;
  const Json m_content;
  std::mt19937 m_lot;  // drawn anew for each deed
};

}  // namespace qorv
