// The icon of a PvP rank with its level, name and victory points. Used by many screens, such as profiles, leaderboards,
// missions and the defense log.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/types/Enums.h"

namespace qorv {

class Animator;
class Label;
class Picture;
class PvPData;
class RankVictoryPointView;
class Routine;

class RankIconPanel final : public Component {
  QORV_TYPE(RankIconPanel, Component)
 public:
  using Band = Enums::SURVIVALREWARDBAND;

  RankIconPanel();
  ~RankIconPanel() override;

  void InitAsLocalPlayer(bool a_initWithRewardBand);
  void Init(int32_t a_rank, Band a_rewardBand, int32_t a_victoryPoints);  // a_victoryPoints is -1 to hide them
  void Init(const PvPData& a_rankData, Band a_rewardBand);

  void AdoptPlayerBand();
  void SetBand(Band a_band);       // changes only the icon
  void SetLevel(int32_t a_level);  // changes only the number
  void ShowVictoryPoints(bool a_show);

  // Animate a won or lost victory point. If the rank changes, the panel shows the old one until its animation calls
  // SetNextRank.
  void AnimateInVictoryPoint(Ref<PvPData> a_newRank, Band a_newBand);
  void AnimateOutVictoryPoint(Ref<PvPData> a_newRank, Band a_newBand);

  // Called by the panel's animation.
  void SetNextRank();
  void ShowCelebration();

  void OnEnabled() override;

 private:
  void UpdateVictoryPoints();
  void ChangeRank(const char* a_trigger);
  Routine ChangeRankCR(const char* a_trigger);

  Ref<Picture> m_rankIcon;
  Ref<Picture> m_rankGlowIcon;
  Ref<SceneObject> m_rankTitleBG;
  Ref<Label> m_rankTitleText;
  Ref<Label> m_rankLevelText;
  Ref<Label> m_rankFlavorText;
  std::vector<Ref<RankVictoryPointView>> m_victoryPointPips;
  Ref<SceneObject> m_victoryPointBG;
  Ref<Animator> m_animator;
  Ref<SceneObject> m_celebration;
  Ref<SceneObject> m_rank10FX;
  bool m_initAsPlayer = false;
  bool m_initWithPlayerRewardBand = true;
  bool m_showName = true;
  bool m_showVictoryPoints = true;

  int32_t m_rank = -1;
  int32_t m_victoryPoints = -1;
  Ref<PvPData> m_upcomingRank;
  Band m_upcomingBand = Band::NONE;
};

}  // namespace qorv
