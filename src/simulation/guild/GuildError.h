// The error of a guild request: a code shared by client and server, and its parameters. GuildConfig has the texts for
// the player.
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "foundation/Object.h"

namespace qorv {

enum class GuildErrorCode : int32_t {
  Unknown,
  TransactionFail,
  NameTooLong,
  BannerImageKeyTooLong,
  DescriptionTooLong,
  InvalidGuildName,
  InvalidGuildDescription,
  InvalidGuildMotD,
  UnknownBannerImage,
  CreateAlreadyInGuild,
  NameTaken,
  UnknownGuild,
  NoNewMembers,
  GuildDisabled,
  UnknownPlayer,
  PlayerBanned,
  GuildFull,
  OfficerRequired,
  MasterRequired,
  InviteGriefing,
  RequestGriefing,
  CorruptGuildInfo,
  GuildEmpty,
  CallerNotInAnyGuild,
  CallerNotInThisGuild,
  TargetNotInThisGuild,
  MultipleGuildMasters,
  CantUsurpGuildMaster,
  NoNewGuildMastersAvailable,
  UsurperNotInThisGuild,
  EmptyGuildList,
  SearchFail,
  EmptyMemberList,
  NoInvites,
  NoRequests,
  RequestorInOtherGuild,
  GuildServiceDisabled,
  JoinerInOtherGuild,
  ServerException,
  MaxInvitesReached,
  MaxRequestsReached,
  // codes specific to this game
  QORV_GuildLevelReqInvalid = 1000,
  QORV_GuildLevelReqTooHigh,
  QORV_GuildLevelReqTooLow,
  QORV_PriorTokenRequest,
  QORV_TokenRequestTargetNotUnlocked,
  QORV_TokenRequestTooLarge,
  QORV_TokenRequestInvalidRarity,
  QORV_TokenRequestTargetMaxLevel,
  QORV_TokenRequestExpired,
  QORV_TokenRequestCompleted,
  QORV_TokenDonationMoreThanOwned,
  QORV_TokenDonationExceededDailyLimit,
  QORV_TokenDonationTooLarge,
  QORV_NotReadyForTokenActions,
  QORV_GuildLeaderboardNotFound,
  QORV_PlayerFailsGlobalLevelReq,
  QORV_PlayerFailsGuildLevelReq,
  QORV_FailedToLoadGuildData,
};
QORV_ENUM(GuildErrorCode)

class GuildError final : public Object {
  QORV_TYPE(GuildError, Object)
 public:
  using Parameters = std::map<std::string, std::string>;

  // Error codes of the platform's guild service. The client does not use them.
  static constexpr int32_t VORSK_PLAYER_IN_OTHER_GUILD = 2519;
  static constexpr int32_t VORSK_GUILD_SERVICE_DISABLED = 222;

  GuildError() = default;
  explicit GuildError(GuildErrorCode a_code) : ErrorCode(a_code) {}

  const Parameters& Params() const { return m_params; }
  // Has no effect if the parameter is already set.
  void AddParam(const std::string& a_key, const std::string& a_value) { m_params.emplace(a_key, a_value); }
  void AppendParams(const Parameters& a_params) { m_params.insert(a_params.begin(), a_params.end()); }
  // Distinguishes errors that share a code but have different texts. Empty for most errors.
  std::string GetErrorKey() const;
  std::string ToString() const override;

  GuildErrorCode ErrorCode = GuildErrorCode::Unknown;

 private:
  Parameters m_params;
};

}  // namespace qorv
