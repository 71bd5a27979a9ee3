// The PvP leaderboards, with tabs for the player's rank, all players, and guilds. The tabs for players load their
// scores once, and again after an error. The tab for guilds loads them whenever it is opened.
#pragma once

#include <array>

#include "ui/base/QorvBaseUI.h"

namespace qorv {

class GuildLeaderboardPanel;
class Routine;
class ScoreRows;

// The tab for all players.
class GlobalLeaderboardView final : public Component {
  QORV_TYPE(GlobalLeaderboardView, Component)
 public:
  GlobalLeaderboardView();
  ~GlobalLeaderboardView() override;

  void OnEnabled() override;

 private:
  Routine LoadCR();

  Ref<ScoreRows> m_rows;  // set by the .tree file
  bool m_isAsked = false;
};

class RankLeaderboardUI final : public QorvBaseUI {
  QORV_TYPE(RankLeaderboardUI, QorvBaseUI)
 public:
  enum class TabType : int32_t { Rank, Global, Guild };

  RankLeaderboardUI();
  ~RankLeaderboardUI() override;

  // The message that a tab shows instead of its scores. Visible only while the tab is open.
  enum class Prompt { None, Loading, NoScores, NotLoaded };
  void SetPrompt(TabType a_tab, Prompt a_prompt);

  void CloseLeaderboardUI() { BaseClose(true); }
  void OnRankLeaderboardButtonClicked() { SetTab(TabType::Rank); }
  void OnGlobalLeaderboardButtonClicked() { SetTab(TabType::Global); }
  void OnGuildsLeaderboardButtonClicked() { SetTab(TabType::Guild); }
  void Animator_OnFinishReveal();  // loads the leaderboard of the player's rank

  void OnStarted() override;
  void OnDisabled() override;

 private:
  void SetTab(TabType a_tab);
  void ShowPrompt();
  Routine LoadTable();

  // Set by the .tree file.
  Ref<SceneObject> m_loadingPrompt;
  Ref<SceneObject> m_noScoresFoundPrompt;
  Ref<ScoreRows> m_rows;
  Ref<SceneObject> m_rankLeaderboardView;
  Ref<GlobalLeaderboardView> m_globalLeaderboardView;
  Ref<GuildLeaderboardPanel> m_guildLeaderboardView;
  Ref<SceneObject> m_activeRankTab;
  Ref<SceneObject> m_activeGlobalTab;
  Ref<SceneObject> m_activeGuildTab;
  Ref<SceneObject> m_inactiveRankTab;
  Ref<SceneObject> m_inactiveGlobalTab;
  Ref<SceneObject> m_inactiveGuildTab;

  TabType m_tabType = TabType::Rank;
  std::array<Prompt, 3> m_prompts{};  // index: TabType
};

}  // namespace qorv
