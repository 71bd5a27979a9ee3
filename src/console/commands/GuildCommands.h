// Commands that create, find and manage guilds, also those that the player does not belong to. Except for CreateGuild,
// commands that change something print nothing, even if the guild service refuses the change.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

// Holds no state: all methods are static and are registered by name in the .cpp file. Arguments of
// type Text are references to the caller's strings, so a callback that can run later must keep its
// own copy, as SearchGuilds does.
class GuildCommands final : public Object {
  QORV_TYPE(GuildCommands, Object)
 public:
  using Text = const std::string&;

  // --- Guilds ---
  static void CreateGuild(Text a_name, Text a_description, Text a_MotD, int32_t a_minJoinGuildLevel);
  static void BrowseGuilds(int32_t a_page);
  static void SearchGuilds(Text a_namePrefix);
  static void GetGuildByName(Text a_guildName);
  static void GetGuildByID(Text a_guildID);
  static void GetPlayerGuild();
  static void DeleteGuild(Text a_guildID);
  static void SetGuildMessage(Text a_guildID, Text a_message);
  static void SetGuildName(Text a_guildID, Text a_name);
  static void SetGuildBannerImageKey(Text a_guildID, Text a_bannerImageKey);
  static void SetGuildDescription(Text a_guildID, Text a_description);
  // a_recruiting is the exact name of a GuildRecruitmentStatus value or its number. Other text
  // prints an error.
  static void SetGuildRecruitmentStatus(Text a_guildID, Text a_recruiting);
  static void SetGuildScore(Text a_guildID, int32_t a_score);
  static void SetGuildMinLevel(Text a_guildID, int32_t a_minLevel);
  // Has no guild id, so SetGuildBannerImageKey is the one to use for a particular guild.
  static void ChangeGuildBanner(Text a_bannerImageKey);
  static void GetAvailableGuildBannerImages();
  static void SecondsToNextGuildUpdate();

  // --- Members ---
  static void AddGuildMember(Text a_guildID, Text a_playerID);
  static void RemoveGuildMember(Text a_guildID, Text a_playerID);
  // a_role is the exact name of a GuildMemberRole value or its number, here and in
  // ForceGuildMemberRole. Other text has no effect.
  static void SetGuildMemberRole(Text a_guildID, Text a_playerID, Text a_role);
  static void ForceGuildMemberRole(Text a_guildID, Text a_playerID, Text a_role);
  static void UsurpGuildMaster(Text a_guildID);
  static void RemoveGuildMaster();
  static void LeaveGuild();

  // --- Invitations and membership requests ---
  static void GetGuildInvites(Text a_guildID);
  static void GetPlayerGuildInvites();
  // The only method here that takes the player before the guild.
  static void InvitePlayerToGuild(Text a_playerID, Text a_guildID);
  static void AcceptGuildInvite(Text a_guildID);
  static void RejectGuildInvite(Text a_guildID);
  // The invited player is named here, while AcceptGuildInvite and RejectGuildInvite act for the
  // local player.
  static void CancelGuildInvite(Text a_guildID, Text a_playerID);
  static void GetGuildMembershipRequests(Text a_guildID);
  static void GetPlayerGuildMembershipRequests();
  static void RequestGuildMembership(Text a_guildID);
  static void AcceptGuildMembershipRequest(Text a_guildID, Text a_playerID);
  static void RejectGuildMembershipRequest(Text a_guildID, Text a_playerID);
  // Acts for the local player, while accepting and rejecting a request need the id of the player
  // who sent it.
  static void CancelGuildMembershipRequest(Text a_guildID);
};

}  // namespace qorv
