#include "simulation/guild/GuildError.h"

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "simulation/economy/rules/GuildActionData.h"

namespace qorv {

QORV_DESCRIBE_ENUM(GuildErrorCode) {
  type.Namespace("Core.Common");
  QORV_MEMBERS(GuildErrorCode, Unknown, TransactionFail, NameTooLong, BannerImageKeyTooLong, DescriptionTooLong,
               InvalidGuildName, InvalidGuildDescription, InvalidGuildMotD, UnknownBannerImage, CreateAlreadyInGuild,
               NameTaken, UnknownGuild, NoNewMembers, GuildDisabled, UnknownPlayer, PlayerBanned, GuildFull,
               OfficerRequired, MasterRequired, InviteGriefing, RequestGriefing, CorruptGuildInfo, GuildEmpty,
               CallerNotInAnyGuild, CallerNotInThisGuild, TargetNotInThisGuild, MultipleGuildMasters,
               CantUsurpGuildMaster, NoNewGuildMastersAvailable, UsurperNotInThisGuild, EmptyGuildList, SearchFail,
               EmptyMemberList, NoInvites, NoRequests, RequestorInOtherGuild, GuildServiceDisabled, JoinerInOtherGuild,
               ServerException, MaxInvitesReached, MaxRequestsReached, QORV_GuildLevelReqInvalid,
               QORV_GuildLevelReqTooHigh, QORV_GuildLevelReqTooLow, QORV_PriorTokenRequest,
               QORV_TokenRequestTargetNotUnlocked, QORV_TokenRequestTooLarge, QORV_TokenRequestInvalidRarity,
               QORV_TokenRequestTargetMaxLevel, QORV_TokenRequestExpired, QORV_TokenRequestCompleted,
               QORV_TokenDonationMoreThanOwned, QORV_TokenDonationExceededDailyLimit, QORV_TokenDonationTooLarge,
               QORV_NotReadyForTokenActions, QORV_GuildLeaderboardNotFound, QORV_PlayerFailsGlobalLevelReq,
               QORV_PlayerFailsGuildLevelReq, QORV_FailedToLoadGuildData);
}
QORV_DESCRIBE(GuildError) {
  type.Namespace("Core.Common");
  type.With(New<JsonOptIn>());
  type.Add("ErrorCode", &Self::ErrorCode).InJson();
  type.Add("m_params", &Self::m_params).InJson();
}

std::string GuildError::GetErrorKey() const {
  const auto has = [this](const char* a_key) { return m_params.contains(a_key); };
  const auto reason = m_params.find("reason");
  const std::string why = reason == m_params.end() ? "" : reason->second;
  switch (ErrorCode) {
    case GuildErrorCode::Unknown:
      return m_params.empty() ? "GenericUnknown" : "UnknownVORSK";
    case GuildErrorCode::TransactionFail: {
      if (why == "NewPrice") return why;
      using enum GuildTransactionFailureReason;
      GuildTransactionFailureReason failure;
      if (!Enum<GuildTransactionFailureReason>::TryParse(why, failure)) return "";
      if (failure == FailedRequirementsCheck && has("expected_level")) return "FailedLevelRequirement";
      return failure == InsufficentFunds ? "InsufficentFunds" : "";
    }
    case GuildErrorCode::InvalidGuildName:
      return why.empty() ? "InvalidGuildName_NoReason" : "InvalidGuildName";
    case GuildErrorCode::InvalidGuildDescription:
      return why.empty() ? "InvalidGuildDescription_NoReason" : "InvalidGuildDescription";
    case GuildErrorCode::InvalidGuildMotD:
      return why.empty() ? "InvalidGuildMotD_NoReason" : "InvalidGuildMotD";
    case GuildErrorCode::NoInvites:
      return has("guild") ? "NoGuildInvites" : "NoPlayerInvites";
    case GuildErrorCode::NoRequests:
      return has("guild") ? "NoGuildRequests" : "NoPlayerRequests";
    default:
      return "";
  }
}

std::string GuildError::ToString() const {
  std::string text = "\nGuildError\nCode: " + EnumTable::Describe(TypeOf<GuildErrorCode>(), int64_t(ErrorCode));
  if (!m_params.empty()) text += "\nParams";
  for (const auto& [key, value] : m_params) text += "\n\t" + key + ": " + value;
  return text;
}

}  // namespace qorv
