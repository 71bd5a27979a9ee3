// Requests to the guild service, and its response to the regular updates.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "foundation/types/Value.h"
#include "services/guild/GuildInfo.h"

namespace qorv {

class GuildError;
class GuildSafePackage;
class PlayerGuildData;
class TokenDonationRequest;
class TokenDonationResponse;

class CreateGuildMessage final : public Object {
  QORV_TYPE(CreateGuildMessage, Object)
 public:
  static constexpr const char* DEFAULT_BANNER_IMAGE_KEY = "DefaultBanner";

  std::string Name;
  std::string Description;
  std::string BannerImage = DEFAULT_BANNER_IMAGE_KEY;
  std::string MotD;
  GuildRecruitmentStatus Recruiting = GuildRecruitmentStatus::OPEN;
  std::optional<int32_t> MinLevel;
  Value GameParams;  // not used by this game; also in the messages below
  std::string PlayerID;
  int32_t Price = 0;  // as displayed
};
class BrowseGuildMessage final : public Object {
  QORV_TYPE(BrowseGuildMessage, Object)
 public:
  int32_t Page = 0;
  int32_t PageSize = 0;
  int32_t MaxMembership = 0;
  std::optional<int32_t> PlayerLevel;
};

// --- Members ---

class AddGuildMemberMessage final : public Object {
  QORV_TYPE(AddGuildMemberMessage, Object)
 public:
  std::string GuildID;
  std::string PlayerID;
  GuildMemberRole Role = GuildMemberRole::MEMBER;
  bool IsCSR = false;
};
class RemoveGuildMemberMessage final : public Object {
  QORV_TYPE(RemoveGuildMemberMessage, Object)
 public:
  std::string GuildID;
  std::string PlayerID;
  std::string RemoverID;
  bool DeleteRequests = false;
  bool IsCSR = false;
};
class EditGuildMemberMessage final : public Object {
  QORV_TYPE(EditGuildMemberMessage, Object)
 public:
  bool IsCSR = false;
  std::string GuildID;
  std::string PlayerID;
  GuildMemberRole Role = GuildMemberRole::MEMBER;
};
class SetGuildMemberRoleMessage final : public Object {
  QORV_TYPE(SetGuildMemberRoleMessage, Object)
 public:
  std::string RequestingPlayerID;
  std::string TargetPlayerID;
  std::string GuildID;
  GuildMemberRole Role = GuildMemberRole::MEMBER;
};
class UsurpGuildMasterMessage final : public Object {
  QORV_TYPE(UsurpGuildMasterMessage, Object)
 public:
  std::string GuildID;
  std::string PlayerID;
  int32_t PrimaryCost = 0;
  int32_t SecondaryCost = 0;
};

// --- Editing guilds ---

class EditGuildMessage final : public Object {
  QORV_TYPE(EditGuildMessage, Object)
 public:
  std::string GuildID;
  std::map<std::string, std::string> UpdatedProperties;
  Value GameParams;
};
// Null fields are not changed.
class MasterEditGuildMessage final : public Object {
  QORV_TYPE(MasterEditGuildMessage, Object)
 public:
  std::string PlayerID;
  std::optional<std::string> Description;
  std::optional<GuildRecruitmentStatus> Recruiting;
  std::string Banner;  // empty: unchanged
  std::optional<std::string> MotD;
  std::optional<int32_t> MinLevel;
  Value GameParams;
  int32_t Price = 0;  // of the banner, as displayed
};
class OfficerEditGuildMessage final : public Object {
  QORV_TYPE(OfficerEditGuildMessage, Object)
 public:
  std::string PlayerID;
  std::optional<std::string> Description;
  std::optional<GuildRecruitmentStatus> Recruiting;
  std::optional<std::string> MotD;
  std::optional<int32_t> MinLevel;
  Value GameParams;
};
class SetGuildRecruitmentStatusMessage final : public Object {
  QORV_TYPE(SetGuildRecruitmentStatusMessage, Object)
 public:
  std::string GuildID;
  std::string PlayerID;
  GuildRecruitmentStatus Status = GuildRecruitmentStatus::OPEN;
};

// --- Invitations and requests to join ---

class GuildInviteMessage : public Object {
  QORV_TYPE(GuildInviteMessage, Object)
 public:
  std::string GuildID;
  std::string PlayerID;
};
class RequestMembershipMessage final : public GuildInviteMessage {
  QORV_TYPE(RequestMembershipMessage, GuildInviteMessage)
};
class UpdateInviteMessage : public Object {
  QORV_TYPE(UpdateInviteMessage, Object)
 public:
  std::string GuildID;
  std::string PlayerID;
  GuildMembershipAction Action = GuildMembershipAction::ACCEPT;
  GuildMemberRole Role = GuildMemberRole::MEMBER;
};
class UpdateMembershipRequestMessage final : public UpdateInviteMessage {
  QORV_TYPE(UpdateMembershipRequestMessage, UpdateInviteMessage)
};

// --- Regular updates of the player's guild, which also send donated tokens ---

class UpdatePlayerGuildStateMessage final : public Object {
  QORV_TYPE(UpdatePlayerGuildStateMessage, Object)
 public:
  UpdatePlayerGuildStateMessage();
  ~UpdatePlayerGuildStateMessage() override;

  std::string PlayerID;
  std::optional<std::vector<Ref<TokenDonationRequest>>> DonateList;
  bool TokensOnly = false;
};
class UpdatePlayerGuidStateResponse final : public Object {
  QORV_TYPE(UpdatePlayerGuidStateResponse, Object)
 public:
  UpdatePlayerGuidStateResponse();
  ~UpdatePlayerGuidStateResponse() override;

  std::string GuildInfo;  // a QorvGuildInfo as JSON; empty without a guild
  Ref<GuildSafePackage> GuildSafe;
  // Successful donations, and the errors of failed ones, by the ids of the token requests.
  std::map<std::string, Ref<TokenDonationResponse>> CompletedDonations;
  std::map<std::string, Ref<GuildError>> DonationErrors;
  Ref<qorv::PlayerGuildData> PlayerGuildData;
};

}  // namespace qorv
