#include "services/guild/GuildInfo.h"

#include "engine/view/Texture.h"
#include "foundation/types/Describe.h"
#include "simulation/guild/TokenRequest.h"

namespace qorv {

QORV_DESCRIBE_ENUM(GuildRecruitmentStatus) {
  QORV_MEMBERS(GuildRecruitmentStatus, OPEN, INVITE, CLOSED);
}

QORV_DESCRIBE_ENUM(GuildMemberRole) {
  QORV_MEMBERS(GuildMemberRole, MEMBER, OFFICER, MASTER);
}

QORV_DESCRIBE_ENUM(GuildMembershipAction) {
  QORV_MEMBERS(GuildMembershipAction, ACCEPT, CANCEL, REJECT);
}

QORV_DESCRIBE(GuildInfo) {
  QORV_FIELDS(GuildID, Name, Description, BannerImageUrl, MotD, MemberChatChannel, OfficerChatChannel, Recruiting,
              MemberCount, Score, LastActivityTime, Locale, BannerImage);
}

QORV_DESCRIBE(QorvGuildInfo) {
  QORV_FIELDS(MinTownLevel, TotalTokenDonationCount, m_activeTokenRequests);
}

QORV_DESCRIBE(GuildMemberInfo) {
  QORV_FIELDS(PlayerHandle, PlayerID, QVAvatarImageUrl, FBAvatarImageUrl, LastActivityTime, Role, ShouldBeRemoved);
}

QORV_DESCRIBE(QorvGuildMemberInfo) {
  QORV_FIELDS(TownLevel, PvPRank, PvPELO, TokenDonationCount, RewardBand);
}

GuildInfo::GuildInfo() = default;
GuildInfo::~GuildInfo() = default;

void GuildInfo::LoadBannerImage(std::function<void()> /*a_onBannerImageLoaded*/) {}

QorvGuildInfo::QorvGuildInfo() = default;
QorvGuildInfo::~QorvGuildInfo() = default;

const std::vector<Ref<TokenRequest>>& QorvGuildInfo::ActiveTokenRequests() const {
  return m_activeTokenRequests;
}

TokenRequest* QorvGuildInfo::FindTokenRequestForPlayer(const std::string& a_playerID) const {
  for (const Ref<TokenRequest>& request : m_activeTokenRequests) {
    if (request && request->m_data && request->m_data->PlayerID() == a_playerID) return request.Get();
  }
  return nullptr;
}

}  // namespace qorv
