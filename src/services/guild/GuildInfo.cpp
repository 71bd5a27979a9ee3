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
  type.Add("GuildID", &Self::GuildID);
  type.Add("Name", &Self::Name);
  type.Add("Description", &Self::Description);
  type.Add("BannerImageUrl", &Self::BannerImageUrl);
  type.Add("MotD", &Self::MotD);
  type.Add("MemberChatChannel", &Self::MemberChatChannel);
  type.Add("OfficerChatChannel", &Self::OfficerChatChannel);
  type.Add("Recruiting", &Self::Recruiting);
  type.Add("MemberCount", &Self::MemberCount);
  type.Add("Score", &Self::Score);
  type.Add("LastActivityTime", &Self::LastActivityTime);
  type.Add("Locale", &Self::Locale);
  type.Add("BannerImage", &Self::BannerImage);
}

QORV_DESCRIBE(QorvGuildInfo) {
  type.Add("MinTownLevel", &Self::MinTownLevel);
  type.Add("TotalTokenDonationCount", &Self::TotalTokenDonationCount);
  type.Add("m_activeTokenRequests", &Self::m_activeTokenRequests);
}

QORV_DESCRIBE(GuildMemberInfo) {
  type.Add("PlayerHandle", &Self::PlayerHandle);
  type.Add("PlayerID", &Self::PlayerID);
  type.Add("QVAvatarImageUrl", &Self::QVAvatarImageUrl);
  type.Add("FBAvatarImageUrl", &Self::FBAvatarImageUrl);
  type.Add("LastActivityTime", &Self::LastActivityTime);
  type.Add("Role", &Self::Role);
  type.Add("ShouldBeRemoved", &Self::ShouldBeRemoved);
}

QORV_DESCRIBE(QorvGuildMemberInfo) {
  type.Add("TownLevel", &Self::TownLevel);
  type.Add("PvPRank", &Self::PvPRank);
  type.Add("PvPELO", &Self::PvPELO);
  type.Add("TokenDonationCount", &Self::TokenDonationCount);
  type.Add("RewardBand", &Self::RewardBand);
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
