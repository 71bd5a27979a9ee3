#include "ui/ranks/RankLeaderboardUI.h"

#include "engine/content/ContentCheck.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "services/friends/PlayerHandle.h"
#include "services/guild/GuildManager.h"
#include "services/scores/LeaderboardManager.h"
#include "services/scores/ScoreData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/PvPRankManager.h"
#include "ui/base/UIUtils.h"
#include "ui/guild/GuildLeaderboardPanel.h"
#include "ui/hud/BlockWorldInteractionBehavior.h"
#include "ui/ranks/ScoreRows.h"

namespace qorv {

QORV_DESCRIBE(GlobalLeaderboardView) {
  QORV_FIELDS(m_rows);
}
QORV_DESCRIBE(RankLeaderboardUI) {
  QORV_FIELDS(m_loadingPrompt, m_noScoresFoundPrompt, m_rows, m_rankLeaderboardView, m_globalLeaderboardView,
              m_guildLeaderboardView, m_activeRankTab, m_activeGlobalTab, m_activeGuildTab, m_inactiveRankTab,
              m_inactiveGlobalTab, m_inactiveGuildTab);
  type.Method("Animator_OnFinishReveal", &Self::Animator_OnFinishReveal).With(New<AwaitedCall>());
  QORV_METHODS(OnRankLeaderboardButtonClicked, OnGlobalLeaderboardButtonClicked, OnGuildsLeaderboardButtonClicked);
}

// --- Screen and tabs ---

RankLeaderboardUI::RankLeaderboardUI() = default;
RankLeaderboardUI::~RankLeaderboardUI() = default;

void RankLeaderboardUI::OnStarted() {
  if (!Owner().Get<BlockWorldInteractionBehavior>()) Owner().Add<BlockWorldInteractionBehavior>();
  if (m_guildLeaderboardView) m_guildLeaderboardView->Init(this);
  SetTab(m_tabType);
}

void RankLeaderboardUI::OnDisabled() {
  QorvBaseUI::OnDisabled();
  BaseClose(true);
}

void RankLeaderboardUI::SetPrompt(TabType a_tab, Prompt a_prompt) {
  m_prompts[static_cast<size_t>(a_tab)] = a_prompt;
  ShowPrompt();
}
void RankLeaderboardUI::ShowPrompt() {
  const Prompt prompt = m_prompts[static_cast<size_t>(m_tabType)];
  const bool isLoaded = prompt != Prompt::NotLoaded;
  UIUtils::SetActive(m_loadingPrompt, prompt == Prompt::Loading);
  UIUtils::SetActive(m_noScoresFoundPrompt, prompt == Prompt::NoScores || !isLoaded);
  const Ref<Label> text = m_noScoresFoundPrompt ? m_noScoresFoundPrompt->Get<Label>() : nullptr;
  UIUtils::SetText(text, New<LocalizationText>("Screens", isLoaded ? "NoScores" : "ScoresNotLoaded"));
}

void RankLeaderboardUI::SetTab(TabType a_tab) {
  m_tabType = a_tab;
  const bool isRank = a_tab == TabType::Rank, isGlobal = a_tab == TabType::Global, isGuild = a_tab == TabType::Guild;
  const GuildManager* guilds = GuildManager::Instance();
  UIUtils::SetActive(m_activeRankTab, isRank);
  UIUtils::SetActive(m_activeGlobalTab, isGlobal);
  UIUtils::SetActive(m_activeGuildTab, isGuild);
  UIUtils::SetActive(m_inactiveRankTab, !isRank);
  UIUtils::SetActive(m_inactiveGlobalTab, !isGlobal);
  UIUtils::SetActive(m_inactiveGuildTab, !isGuild && guilds && guilds->GuildServiceEnabled());
  UIUtils::SetActive(m_rankLeaderboardView, isRank);
  UIUtils::SetActive(m_globalLeaderboardView, isGlobal);
  UIUtils::SetActive(m_guildLeaderboardView, isGuild);
  ShowPrompt();
  if (isRank && m_prompts[static_cast<size_t>(a_tab)] == Prompt::NotLoaded) Start(LoadTable());
}

// --- Leaderboard of the player's rank ---

void RankLeaderboardUI::Animator_OnFinishReveal() {
  Start(LoadTable());
}

static Leaderboard::LoadListScoresArgs PageOf(const std::string& a_board, int32_t a_count, int32_t a_padding) {
  Leaderboard::LoadListScoresArgs args;
  args.m_ids = a_board;
  args.m_resultCount = a_count;
  args.m_contextPadding = a_padding;
  return args;
}
static ScoreRows::Scores FirstOf(const Leaderboard& a_board, const ScoreRows& a_rows) {
  ScoreRows::Scores scores = a_board.scores();
  scores.resize(std::min(scores.size(), static_cast<size_t>(a_rows.Count())));
  return scores;
}

static RankLeaderboardUI::Prompt PromptOf(bool a_isLoaded, const ScoreRows::Scores& a_scores) {
  using enum RankLeaderboardUI::Prompt;
  return !a_isLoaded ? NotLoaded : a_scores.empty() ? NoScores : None;
}

Routine RankLeaderboardUI::LoadTable() {
  constexpr int32_t c_results = 10, c_neighbours = 2;
  SetPrompt(TabType::Rank, Prompt::Loading);
  if (m_rows) co_await Through(m_rows->Build(this));
  const PlayerData* player = PlayerData::Current();
  if (!m_rows || !player || !player->PvP) co_return;
  const int32_t rank = player->PvP->CurrentBandID();
  const Ref<Leaderboard> board = LeaderboardManager::Get().CreateLeaderboard();
  const auto onDone = [this, board, rank](bool a_isLoaded) {
    const ScoreRows::Scores scores = FirstOf(*board, *m_rows);
    SetPrompt(TabType::Rank, PromptOf(a_isLoaded, scores));
    // The leaderboard of a rank contains only ratings. GuildMemberEntry expects the rank in the upper 32 bits.
    for (const Ref<ScoreData>& score : scores) score->value += static_cast<int64_t>(rank) << 32;
    m_rows->Show(scores);
  };
  board->LoadScores(PageOf(PvPRankManager::GetBandLeaderboardName(rank), c_results, c_neighbours),
                    {this, onDone, nullptr});
}

// --- GlobalLeaderboardView ---

GlobalLeaderboardView::GlobalLeaderboardView() = default;
GlobalLeaderboardView::~GlobalLeaderboardView() = default;

void GlobalLeaderboardView::OnEnabled() {
  if (!m_isAsked) Start(LoadCR());
}

Routine GlobalLeaderboardView::LoadCR() {
  using Screen = RankLeaderboardUI;
  constexpr int32_t c_results = 25, c_neighbours = 1;
  const Ref<Screen> screen(Owner().GetInParents<Screen>());
  if (!screen || !m_rows) co_return;
  screen->SetPrompt(Screen::TabType::Global, Screen::Prompt::Loading);
  co_await Through(m_rows->Build(screen));
  m_isAsked = true;
  const Ref<Leaderboard> board = LeaderboardManager::Get().CreateLeaderboard();
  const auto onDone = [this, board, screen](bool a_isLoaded) {
    m_isAsked = a_isLoaded;
    const ScoreRows::Scores scores = FirstOf(*board, *m_rows);
    m_rows->Show(scores);
    if (screen) screen->SetPrompt(Screen::TabType::Global, PromptOf(a_isLoaded, scores));
  };
  board->LoadScores(PageOf(PvPRankManager::s_globalELOBoard, c_results, c_neighbours), {this, onDone, nullptr});
}

}  // namespace qorv
