// What the guild service tells of guilds and of the people in them.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/types/Enums.h"

namespace qorv {

class Texture;
class TokenRequest;

enum class GuildRecruitmentStatus : int32_t { OPEN, INVITE, CLOSED };
enum class GuildMemberRole : int32_t { MEMBER, OFFICER, MASTER };
enum class GuildMembershipAction : int32_t { ACCEPT, CANCEL, REJECT };

class GuildInfo : public Object {
  QORV_TYPE(GuildInfo, Object)
 public:
  GuildInfo();
  ~GuildInfo() override;

  // Told only when the banner has come.
  void LoadBannerImage(std::function<void()> a_onBannerImageLoaded);

  std::string GuildID;
  std::string Name;
  std::string Description;
  std::string BannerImageUrl;
  std::string MotD;  // the message of the day
  std::string MemberChatChannel;
  std::string OfficerChatChannel;
  GuildRecruitmentStatus Recruiting = GuildRecruitmentStatus::OPEN;
  int32_t MemberCount = 0;
  float Score = 0;
  int64_t LastActivityTime = 0;  // milliseconds since 1970, as below
  std::string Locale;
  Ref<Texture> BannerImage;  // none until it was loaded
};

class QorvGuildInfo final : public GuildInfo {
  QORV_TYPE(QorvGuildInfo, GuildInfo)
 public:
  QorvGuildInfo();
  ~QorvGuildInfo() override;

  // The tokens for which members ask.
  const std::vector<Ref<TokenRequest>>& ActiveTokenRequests() const;
  TokenRequest* FindTokenRequestForPlayer(const std::string& a_playerID) const;

  int32_t MinTownLevel = 0;
  int32_t TotalTokenDonationCount = 0;

 private:
  std::vector<Ref<TokenRequest>> m_activeTokenRequests;
};

class GuildMemberInfo : public Object {
  QORV_TYPE(GuildMemberInfo, Object)
 public:
  std::string PlayerHandle;  // the name
  std::string PlayerID;
  std::string QVAvatarImageUrl;
  std::string FBAvatarImageUrl;
  int64_t LastActivityTime = 0;
  GuildMemberRole Role = GuildMemberRole::MEMBER;
  bool ShouldBeRemoved = false;
};

class QorvGuildMemberInfo final : public GuildMemberInfo {
  QORV_TYPE(QorvGuildMemberInfo, GuildMemberInfo)
 public:
  int32_t TownLevel = 0;
  int32_t PvPRank = 0;
  int32_t PvPELO = 0;
  int32_t TokenDonationCount = 0;
  Enums::SURVIVALREWARDBAND RewardBand = Enums::SURVIVALREWARDBAND::BRONZE;
};
QORV_ENUM(GuildRecruitmentStatus)
QORV_ENUM(GuildMemberRole)
QORV_ENUM(GuildMembershipAction)

}  // namespace qorv
