// The guild tab of RankLeaderboardUI: the best guilds and those ranked next to the player's own. Tapping a guild opens
// its list of members.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "services/guild/GuildManager.h"
#include "ui/ranks/RankLeaderboardUI.h"

namespace qorv {

class GuildInfo;
class GuildInfoView;
class GuildMemberLeaderboardView;
class Leaderboard;
class LogSubSystem;
class ScoreData;
class ScrollView;

class GuildLeaderboardPanel final : public Component {
  QORV_TYPE(GuildLeaderboardPanel, Component)
 public:
  static LogSubSystem& SubSys;

  GuildLeaderboardPanel();
  ~GuildLeaderboardPanel() override;

  void Init(RankLeaderboardUI* a_parent);
  void RefreshGuilds();
  void ScrollToTop();
  void OnShowGuildDetails(GuildInfo* a_guild);

  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  void OnBannerImagesLoaded(const GuildManager::BannerImages& a_banners);
  void RefreshRecords();
  void GuildLeaderboardLoaded(bool a_isLoaded);
  void UpdateBoardData();
  void SetPrompt(RankLeaderboardUI::Prompt a_prompt);

  // Set by the .tree file.
  Ref<SceneObject> m_listAttachObj;
  Ref<GuildMemberLeaderboardView> m_guildMemberLeaderboardView;
  int32_t m_GuildListRecordViewTID = 0;

  std::vector<Ref<GuildInfoView>> m_guildRecords;
  Ref<ScrollView> m_scrollRect;
  Ref<RankLeaderboardUI> m_parent;
  int32_t m_pageSize = 0;
  static std::optional<std::map<std::string, std::string>> m_imageURLs;  // banner URLs by key; shared by all instances
  Ref<Leaderboard> m_leaderboardAPI;
  std::vector<Ref<ScoreData>> m_leaderboardScores;  // may contain null
};

}  // namespace qorv
