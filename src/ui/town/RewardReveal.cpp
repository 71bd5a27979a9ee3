#include "ui/town/RewardReveal.h"

#include "engine/animation/Animator.h"
#include "engine/screen/CellLayout.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizedText.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(RewardReveal) {
  type.Add("m_rewardRotation", &Self::m_rewardRotation);
  type.Add("m_towersRewardGO", &Self::m_towersRewardGO);
  type.Add("m_towersRewardText", &Self::m_towersRewardText);
  type.Add("m_wallsRewardGO", &Self::m_wallsRewardGO);
  type.Add("m_wallsRewardText", &Self::m_wallsRewardText);
  type.Add("m_obstaclesRewardGO", &Self::m_obstaclesRewardGO);
  type.Add("m_obstaclesRewardText", &Self::m_obstaclesRewardText);
  type.Add("m_obstacleHealthRewardGO", &Self::m_obstacleHealthRewardGO);
  type.Add("m_obstacleHealthRewardText", &Self::m_obstacleHealthRewardText);
  type.Add("m_towerZonesRewardGO", &Self::m_towerZonesRewardGO);
  type.Add("m_towerZonesRewardText", &Self::m_towerZonesRewardText);
  type.Add("m_towerPointsRewardGO", &Self::m_towerPointsRewardGO);
  type.Add("m_towerPointsRewardText", &Self::m_towerPointsRewardText);
  type.Add("m_contructionPointsRewardGO", &Self::m_contructionPointsRewardGO);
  type.Add("m_contructionPointsRewardText", &Self::m_contructionPointsRewardText);
  type.Method("Animate_StartRewardAnimations", &Self::Animate_StartRewardAnimations);
  type.Method("AnimateNextReward", &Self::AnimateNextReward);
}

RewardReveal::RewardReveal() = default;
RewardReveal::~RewardReveal() = default;

bool RewardReveal::ShowTile(const Ref<SceneObject>& a_tile, const Ref<LocalizedText>& a_text, int32_t a_number) {
  const bool isShown = a_tile && a_number > 0;
  UIUtils::SetActive(a_tile, isShown);
  if (!isShown) return false;
  UIUtils::SetMadlibArgs(a_text, "NUM", Value(a_number), true);
  Lean(*a_tile);
  return true;
}

void RewardReveal::Lean(SceneObject& a_tile) {
  a_tile.SetLocalAngles({0, 0, m_rewardRotation});
  m_rewardRotation = -m_rewardRotation;
  if (auto* animator = a_tile.Get<Animator>()) m_tokenAnimators.emplace_back(animator);
}

void RewardReveal::AnimateNextReward() {
  while (!m_tokenAnimators.empty()) {
    const Ref<Animator> next = m_tokenAnimators.front();
    m_tokenAnimators.pop_front();
    if (!next) continue;
    SceneObject& tile = next->Owner();
    const bool isInGrid =
        tile.Parent() && tile.Parent()->Get<CellLayout>() && tile.Parent()->Get<CellLayout>()->Running();
    if (!isInGrid) tile.MoveLast();  // above the others; in a grid that is another place
    next->SetEnabled(true);
    return;
  }
  OnAllRevealed();
}

}  // namespace qorv
