// A guild: who belongs to it, who asks to, and the safe that its members fill with the stars of a week. Each call loads
// it, and stores what has changed.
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
  static constexpr int32_t c_mostMembers = 20;
  static constexpr const char* c_defaultBanner = "DefaultBanner";

  int64_t id = 0;
  Json record;

  static std::vector<Guild> All(GameServer& a_server);
  static std::optional<Guild> Of(GameServer& a_server, const std::string& a_member);
  static Guild ById(GameServer& a_server, const std::string& a_id);  // refuses an unknown one
  static Guild Found(GameServer& a_server, const std::string& a_name, const Player& a_master, const Json& a_about);
  void Store(GameServer& a_server);                                  // one without members is gone
  void Tell(GameServer& a_server, const std::string& a_line) const;  // in its chat, without an author

  std::string Channel() const { return "Guild" + std::to_string(id); }
  Json& Members() { return Player::Member(record, "members"); }    // role by handle
  Json& Requests() { return Player::Member(record, "requests"); }  // who asked to join
  Json& Invites() { return Player::Member(record, "invites"); }
  Json& SentAway() { return Player::Member(record, "sentAway"); }  // who has to ask to come back
  std::optional<int32_t> RoleOf(const std::string& a_handle) { return Members()[a_handle].AsInt(); }

  // How he gets in: whom it has sent away, or an officer has blocked, asks also where others walk in.
  int32_t RecruitingOf(GameServer& a_server, const std::string& a_joiner);
  int32_t Score(GameServer& a_server);  // what clients show of its members, in all

  static const GuildConfig& Rules();  // levels, prices and times, as the content sets them
  void RequireRole(const Player& a_player, Role a_role);
  [[noreturn]] static void Refuse(GuildErrorCode a_error, const std::string& a_reason,
                                  const Json& a_details = Json::Object());
};

// Members fill it on some days of the week; then it rests, and each of them may open his own.
struct WeeklySafe {
  // Brings it up to the present day. Hands out what was earned.
  static Ref<GuildSafe> Of(GameServer& a_server, Guild& a_guild);
  static void AddStars(GameServer& a_server, const std::string& a_player, int32_t a_stars);
  // Whoever has filled another safe this week gets no second one.
  static void Exclude(GameServer& a_server, Guild& a_guild, const std::string& a_joiner);
};

}  // namespace qorv
