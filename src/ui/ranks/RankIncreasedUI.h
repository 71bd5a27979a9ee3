// Presents the player's rank on the whole screen, either idle or with the animation of a change after a battle. Each
// rank has its own RankView.
#pragma once

#include <map>
#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class BattleResultPvP;
class PvPData;
class RankView;
class Routine;

class RankIncreasedUI final : public Component {
  QORV_TYPE(RankIncreasedUI, Component)
 public:
  RankIncreasedUI();
  ~RankIncreasedUI() override;

  static void OpenRankIncrease();  // opens the screen without a change of rank

  void SetupIdle(Ref<PvPData> a_rank);
  void SetupAnimatedRankChange(Ref<PvPData> a_startingRank, const BattleResultPvP& a_rankChange);
  RankView* GetRankView(int32_t a_bandID) const;  // returns the view of the first rank if a_bandID is unknown
  void WaitForClick(bool a_wait);
  void HideAnimations(bool a_animateIcon, bool a_hidePips);

  // Called by the animation. OnRankOutroStarted is also called by a tap on the screen.
  void Animator_ShowNextRank();
  void OnRankOutroStarted();
  void Animator_Finish();

 private:
  void SetupRankViews();
  Routine ShowNextRankCR();

  // Set by the .tree file.
  Ref<Animator> m_animator;
  Ref<SceneObject> m_bgPanel;
  Ref<SceneObject> m_celebration;
  std::vector<Ref<RankView>> m_rankViews;  // in ascending order of the ranks

  Ref<PvPData> m_startRank;
  Ref<PvPData> m_nextRank;
  bool m_waitForClick = false;
  std::map<int32_t, Ref<RankView>> m_bandIDToRankView;
  int32_t m_defaultViewID = -1;
};

}  // namespace qorv
