#include "ui/guild/GuildLeaderboardPanel.h"

#include "assets/AssetCacher.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/ScrollView.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "services/friends/PlayerHandle.h"
#include "services/guild/QorvGuildManager.h"
#include "services/scores/LeaderboardManager.h"
#include "services/scores/ScoreData.h"
#include "simulation/guild/PlayerGuildData.h"
#include "ui/base/UIUtils.h"
#include "ui/guild/GuildInfoView.h"
#include "ui/guild/GuildMemberLeaderboardView.h"

namespace qorv {

QORV_DESCRIBE(GuildLeaderboardPanel) {
  QORV_FIELDS(m_listAttachObj, m_guildMemberLeaderboardView, m_GuildListRecordViewTID);
}

LogSubSystem& GuildLeaderboardPanel::SubSys = LogSubSystem::Create("GuildLeaderboardPanel", LogLevel::All);
std::optional<std::map<std::string, std::string>> GuildLeaderboardPanel::m_imageURLs;

GuildLeaderboardPanel::GuildLeaderboardPanel() = default;
GuildLeaderboardPanel::~GuildLeaderboardPanel() = default;

void GuildLeaderboardPanel::Init(RankLeaderboardUI* a_parent) {
  m_parent = a_parent;
}

void GuildLeaderboardPanel::OnStarted() {
  m_scrollRect = Owner().GetInChildren<ScrollView>(true);
  GuildManager* guilds = GuildManager::Instance();
  if ((m_imageURLs && !m_imageURLs->empty()) || !guilds) return;
  guilds->GetAvailableBannerImages(true, [self = Ref(this)](const GuildManager::BannerImages& a_banners) {
    if (self) self->OnBannerImagesLoaded(a_banners);
  });
}
void GuildLeaderboardPanel::OnEnabled() {
  SetPrompt(RankLeaderboardUI::Prompt::Loading);
  if (m_imageURLs) RefreshGuilds();
}
void GuildLeaderboardPanel::OnDisabled() {
  UIUtils::SetActive(m_guildMemberLeaderboardView, false);
}
void GuildLeaderboardPanel::OnDestroyed() {
  m_guildRecords.clear();
}

void GuildLeaderboardPanel::OnBannerImagesLoaded(const GuildManager::BannerImages& a_banners) {
  m_imageURLs.emplace();
  for (const auto& [key, url] : a_banners) (*m_imageURLs)[key] = url;
  if (Running()) RefreshGuilds();
}

void GuildLeaderboardPanel::RefreshGuilds() {
  constexpr int32_t c_page = 15, c_scores = 10, c_neighbours = 2;
  for (const Ref<GuildInfoView>& card : m_guildRecords) UIUtils::SetActive(card, false);
  SetPrompt(RankLeaderboardUI::Prompt::Loading);
  if (m_guildRecords.empty()) {
    m_pageSize = c_page;
    RefreshRecords();
  }
  m_leaderboardScores.clear();
  m_leaderboardAPI = LeaderboardManager::Get().CreateLeaderboard();
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  const PlayerGuildData* own = guilds ? guilds->PlayerGuildData() : nullptr;
  Leaderboard::LoadListScoresArgs args;
  args.m_ids = "GuildLeaderboard";
  args.m_resultCount = c_scores;
  args.m_contextPadding = c_neighbours;
  args.m_isGuildRequest = true;
  args.m_primaryGuildId = own ? own->CurrentGuildID : "";
  const auto onDone = [this, board = m_leaderboardAPI](bool a_isLoaded) {
    if (board == m_leaderboardAPI) GuildLeaderboardLoaded(a_isLoaded);
  };
  m_leaderboardAPI->LoadScores(args, {this, onDone, nullptr});
}

void GuildLeaderboardPanel::RefreshRecords() {
  for (int32_t i = 0; i < m_pageSize && m_listAttachObj; ++i) {
    const Ref<GuildInfoView> card(
        AssetCacher::Get().InstantiateComponent<GuildInfoView>(m_GuildListRecordViewTID, m_listAttachObj.Get()));
    if (!card) return;
    card->del_ShowDetailsClicked.Add(this, &GuildLeaderboardPanel::OnShowGuildDetails);
    card->Owner().SetActive(false);
    m_guildRecords.push_back(card);
  }
}

void GuildLeaderboardPanel::GuildLeaderboardLoaded(bool a_isLoaded) {
  if (!a_isLoaded) return SetPrompt(RankLeaderboardUI::Prompt::NotLoaded);
  const Leaderboard::Scores& scores = m_leaderboardAPI->scores();
  m_leaderboardScores.assign(scores.begin(),
                             scores.begin() + static_cast<int>(std::min(scores.size(), m_guildRecords.size())));
  UpdateBoardData();
}

void GuildLeaderboardPanel::UpdateBoardData() {
  if (!m_leaderboardAPI) return;
  for (size_t i = 0; i < m_leaderboardScores.size(); ++i) {
    const Ref<ScoreData>& score = m_leaderboardScores[i];
    if (!score || !m_guildRecords[i]) continue;
    std::string url;
    if (m_imageURLs) {
      const auto found = m_imageURLs->find(score->bannerImageKey());
      if (found != m_imageURLs->end()) url = found->second;
    }
    m_guildRecords[i]->Owner().SetActive(true);
    m_guildRecords[i]->UpdateView(*score, url);
  }
  using enum RankLeaderboardUI::Prompt;
  SetPrompt(m_leaderboardScores.empty() ? NoScores : None);
}
void GuildLeaderboardPanel::SetPrompt(RankLeaderboardUI::Prompt a_prompt) {
  if (m_parent) m_parent->SetPrompt(RankLeaderboardUI::TabType::Guild, a_prompt);
}

void GuildLeaderboardPanel::OnShowGuildDetails(GuildInfo* a_guild) {
  if (m_guildMemberLeaderboardView) m_guildMemberLeaderboardView->UpdateView(a_guild);
}
void GuildLeaderboardPanel::ScrollToTop() {
  if (m_scrollRect && m_scrollRect->Content()) m_scrollRect->SetPositionY(1);
}

}  // namespace qorv
