#include "ui/town/RewardReveal.h"

#include "engine/animation/Animator.h"
#include "engine/screen/CellLayout.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizedText.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(RewardReveal) {
  QORV_FIELDS(m_rewardRotation, m_towersRewardGO, m_towersRewardText, m_wallsRewardGO, m_wallsRewardText,
              m_obstaclesRewardGO, m_obstaclesRewardText, m_obstacleHealthRewardGO, m_obstacleHealthRewardText,
              m_towerZonesRewardGO, m_towerZonesRewardText, m_towerPointsRewardGO, m_towerPointsRewardText,
              m_contructionPointsRewardGO, m_contructionPointsRewardText);
  QORV_METHODS(Animate_StartRewardAnimations, AnimateNextReward);
}

RewardReveal::RewardReveal() = default;
RewardReveal::~RewardReveal() = default;

bool RewardReveal::ShowTile(const Ref<SceneObject>& a_tile, const Ref<LocalizedText>& a_text, int32_t a_number) {
  const bool isShown = a_tile && a_number > 0;
  UIUtils::SetActive(a_tile, isShown);
  if (!isShown) return false;
  UIUtils::SetMadlibArgs(a_text, "NUM", Value(a_number), true);
  TiltTile(*a_tile);
  return true;
}

void RewardReveal::TiltTile(SceneObject& a_tile) {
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
    if (!isInGrid) tile.MoveLast();  // draws it above the others; in a grid this would change its cell
    next->SetEnabled(true);
    return;
  }
  OnAllRevealed();
}

}  // namespace qorv
