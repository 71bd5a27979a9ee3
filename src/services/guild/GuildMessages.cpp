#include "services/guild/GuildMessages.h"

#include "foundation/types/Describe.h"
#include "simulation/guild/GuildSafe.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/guild/TokenDonations.h"

namespace qorv {

QORV_DESCRIBE(CreateGuildMessage) {
  type.Namespace("Core.Common");
  QORV_FIELDS(Name, Description, BannerImage, MotD, Recruiting, MinLevel, GameParams, PlayerID, Price);
}
QORV_DESCRIBE(BrowseGuildMessage) {
  type.Namespace("Core.Common");
  QORV_FIELDS(Page, PageSize, MaxMembership, PlayerLevel);
}
QORV_DESCRIBE(AddGuildMemberMessage) {
  type.Namespace("Core.Common");
  QORV_FIELDS(GuildID, PlayerID, Role, IsCSR);
}
QORV_DESCRIBE(RemoveGuildMemberMessage) {
  type.Namespace("Core.Common");
  QORV_FIELDS(GuildID, PlayerID, RemoverID, DeleteRequests, IsCSR);
}
QORV_DESCRIBE(EditGuildMemberMessage) {
  type.Namespace("Core.Common");
  QORV_FIELDS(IsCSR, GuildID, PlayerID, Role);
}
QORV_DESCRIBE(SetGuildMemberRoleMessage) {
  type.Namespace("Core.Common");
  QORV_FIELDS(RequestingPlayerID, TargetPlayerID, GuildID, Role);
}
QORV_DESCRIBE(UsurpGuildMasterMessage) {
  type.Namespace("Core.Common");
  QORV_FIELDS(GuildID, PlayerID, PrimaryCost, SecondaryCost);
}
QORV_DESCRIBE(EditGuildMessage) {
  type.Namespace("Core.Common");
  QORV_FIELDS(GuildID, UpdatedProperties, GameParams);
}
QORV_DESCRIBE(MasterEditGuildMessage) {
  type.Namespace("Core.Common");
  QORV_FIELDS(PlayerID, Description, Recruiting, Banner, MotD, MinLevel, GameParams, Price);
}
QORV_DESCRIBE(OfficerEditGuildMessage) {
  type.Namespace("Core.Common");
  QORV_FIELDS(PlayerID, Description, Recruiting, MotD, MinLevel, GameParams);
}
QORV_DESCRIBE(SetGuildRecruitmentStatusMessage) {
  type.Namespace("Core.Common");
  QORV_FIELDS(GuildID, PlayerID, Status);
}
QORV_DESCRIBE(GuildInviteMessage) {
  type.Namespace("Core.Common");
  QORV_FIELDS(GuildID, PlayerID);
}
QORV_DESCRIBE(RequestMembershipMessage) {
  type.Namespace("Core.Common");
}
QORV_DESCRIBE(UpdateInviteMessage) {
  type.Namespace("Core.Common");
  QORV_FIELDS(GuildID, PlayerID, Action, Role);
}
QORV_DESCRIBE(UpdateMembershipRequestMessage) {
  type.Namespace("Core.Common");
}
QORV_DESCRIBE(UpdatePlayerGuildStateMessage) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(PlayerID, DonateList, TokensOnly);
}
QORV_DESCRIBE(UpdatePlayerGuidStateResponse) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(GuildInfo, GuildSafe, CompletedDonations, DonationErrors, PlayerGuildData);
}

UpdatePlayerGuildStateMessage::UpdatePlayerGuildStateMessage() = default;
UpdatePlayerGuildStateMessage::~UpdatePlayerGuildStateMessage() = default;
UpdatePlayerGuidStateResponse::UpdatePlayerGuidStateResponse() = default;
UpdatePlayerGuidStateResponse::~UpdatePlayerGuidStateResponse() = default;

}  // namespace qorv
