// A guild with its members, join requests and the weekly safe. Each call loads it from the database, and must call
// Store after changes.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "server/GameServer.h"
#include "simulation/guild/GuildError.h"

namespace qorv {

class GuildConfig;
class GuildSafe;

struct Guild {
  enum Role { Member, Officer, Master };
  enum Recruiting { Open, OnInvitation, Closed };
  static constexpr int32_t c_maxMembers = 20;
  static constexpr const char* c_defaultBanner = "DefaultBanner";

  int64_t id = 0;
  Json record;

  static std::vector<Guild> All(GameServer& a_server);
  static std::optional<Guild> Of(GameServer& a_server, const std::string& a_member);
  static Guild ById(GameServer& a_server, const std::string& a_id);  // throws a Refusal for an unknown guild
  static Guild Create(GameServer& a_server, const std::string& a_name, const Player& a_master, const Json& a_about);
  void Store(GameServer& a_server);  // deletes the guild if it has no members
  void PostNews(GameServer& a_server,
                const std::string& a_line) const;  // adds a line without an author to the guild's chat

  std::string Channel() const { return "Guild" + std::to_string(id); }
  const Json& Members() const { return record["members"]; }    // roles by player handle
  const Json& Requests() const { return record["requests"]; }  // join requests
  const Json& Invites() const { return record["invites"]; }
  const Json& RemovedMembers() const { return record["sentAway"]; }  // removed members, who need approval to return
  // Returns one of these lists for writing, such as At("members"). Creates it if it is missing.
  Json& At(const char* a_list) { return Player::Member(record, a_list); }
  std::optional<int32_t> RoleOf(const std::string& a_handle) const { return Members()[a_handle].AsInt(); }

  // Returns how the player can join. Removed players, and players whom an officer has blocked, need approval even for
  // an open guild.
  int32_t RecruitingOf(GameServer& a_server, const std::string& a_joiner) const;
  int32_t Score(GameServer& a_server) const;  // sum of the members' trophies, as shown by clients

  static const GuildConfig& Rules();  // levels, prices and times, defined by the content
  void RequireRole(const Player& a_player, Role a_role) const;
  [[noreturn]] static void Refuse(GuildErrorCode a_error, const std::string& a_reason,
                                  const Json& a_details = Json::Object());
};

// A safe that the members fill with stars on certain days of the week. On the other days, each member can open his own
// copy.
struct WeeklySafe {
  // Updates the safe to the current day and distributes the earned safes.
  static Ref<GuildSafe> Of(GameServer& a_server, Guild& a_guild);
  // Sets the model's clock to the current time, so call it after PlayerGame::Store.
  static void AddStars(GameServer& a_server, const std::string& a_player, int32_t a_stars);
  // Excludes a new member who has already filled another guild's safe this week.
  static void Exclude(GameServer& a_server, Guild& a_guild, const std::string& a_joiner);
  // Sends the player's copy by letter if he has not opened it.
  static void SendUnopened(GameServer& a_server, Player& a_player);
  // The same, but only if it can no longer be opened. Call Of first, which sets the model's clock.
  static void SendExpired(GameServer& a_server, Player& a_player);
};

}  // namespace qorv
