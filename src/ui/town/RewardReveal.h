// Base class of screens that list the gains of a new level. The tiles are tilted alternately to the left and right, and
// appear one after the other.
#pragma once

#include <deque>

#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class LocalizedText;

class RewardReveal : public Component {
  QORV_TYPE(RewardReveal, Component)
 public:
  RewardReveal();
  ~RewardReveal() override;

  // Called by the animation clips of the screen and of its tiles.
  void Animate_StartRewardAnimations() { AnimateNextReward(); }
  void AnimateNextReward();

 protected:
  // Shows the tile if a_number is positive, and returns whether it is shown. a_text may be null.
  bool ShowTile(const Ref<SceneObject>& a_tile, const Ref<LocalizedText>& a_text, int32_t a_number);
  void TiltTile(SceneObject& a_tile);
  virtual void OnAllRevealed() = 0;

  // Set by the .tree file.
  Ref<SceneObject> m_towersRewardGO;
  Ref<LocalizedText> m_towersRewardText;
  Ref<SceneObject> m_wallsRewardGO;
  Ref<LocalizedText> m_wallsRewardText;
  Ref<SceneObject> m_obstaclesRewardGO;
  Ref<LocalizedText> m_obstaclesRewardText;
  Ref<SceneObject> m_obstacleHealthRewardGO;
  Ref<LocalizedText> m_obstacleHealthRewardText;
  Ref<SceneObject> m_towerZonesRewardGO;
  Ref<LocalizedText> m_towerZonesRewardText;
  Ref<SceneObject> m_towerPointsRewardGO;
  Ref<LocalizedText> m_towerPointsRewardText;
  Ref<SceneObject> m_contructionPointsRewardGO;
  Ref<LocalizedText> m_contructionPointsRewardText;

 private:
  float m_rewardRotation = 5.111f;  // degrees; set by the .tree file

  std::deque<Ref<Animator>> m_tokenAnimators;
};

}  // namespace qorv
