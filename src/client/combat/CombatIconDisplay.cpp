/*
 * Takes one indicator per icon id from a pool, places it under a shared container and returns it
 * when its animation or timer ends. CreateIconContainer has to be called before ShowCombatIcon,
 * which otherwise does nothing. The end of an indicator travels back through its callback to
 * ReleaseIndicator. ReleaseObjectsToPool cuts this path short and returns the indicators and the
 * container itself.
 */
#include "client/combat/CombatIconDisplay.h"

#include "client/camera/QorvSimCamera.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Picture.h"
#include "engine/view/Camera.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "platform/pools/GameObjectPool.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"

namespace qorv {

QORV_DESCRIBE(StatusEffectIndicator) {
  QORV_FIELDS(m_image, m_animator);
  QORV_METHODS(Animator_OnAnimationComplete);
}
QORV_DESCRIBE(StatusEffectContainer) {
  QORV_FIELDS(m_Canvas);
}
QORV_DESCRIBE(CombatIconDisplay) {}

static constexpr float c_stillSeconds = 3;  // duration of an icon without animation

// --- StatusEffectIndicator ---

StatusEffectIndicator::StatusEffectIndicator() = default;
StatusEffectIndicator::~StatusEffectIndicator() = default;

void StatusEffectIndicator::SetStatusEffectIcon(int32_t a_iconTID) {
  SpriteDisplayData::UpdateImage(m_image, a_iconTID);
  // Undo the end of the animation, because icons without animation use the same pool.
  if (m_image) m_image->SetColor(m_image->GetColor().WithAlpha(1));
  Owner().SetLocalPosition({});
  Owner().SetLocalScale(Vector3::One);
  Owner().SetActive(true);
  Owner().MoveLast();
}

void StatusEffectIndicator::StartFloatThenDestroy(std::function<void()> a_onComplete) {
  if (!m_animator) m_animator = Get<Animator>();
  // Without an animator a timer ends the icon. With one there is no timer, so the end depends on a
  // call of Animator_OnAnimationComplete.
  if (!m_animator) return DestroyAfterSeconds(std::move(a_onComplete), c_stillSeconds);
  m_onCompleteCallback = std::move(a_onComplete);
  if (m_image) m_image->SetColor(m_image->GetColor().WithAlpha(0));  // transparent until the animation shows it
  // Stop disables the animator, so a reused indicator needs it switched on before the trigger.
  m_animator->SetEnabled(true);
  UIUtils::SetTrigger(m_animator, "Start");
}

void StatusEffectIndicator::DestroyAfterSeconds(std::function<void()> a_onComplete, float a_seconds) {
  // Does not stop an earlier timer, which would then end the new icon too soon. ShowCombatIcon
  // therefore calls Reset before it reuses an indicator.
  m_onCompleteCallback = std::move(a_onComplete);
  Start(EndAfterCR(a_seconds));
}
Routine StatusEffectIndicator::EndAfterCR(float a_seconds) {
  co_await Seconds(a_seconds);
  End();
}

void StatusEffectIndicator::Animator_OnAnimationComplete() {
  // Stops a timer that may still be waiting, so that it cannot end the next use of this object.
  StopAll();
  End();
}
void StatusEffectIndicator::End() {
  // The callback is taken out first and called last. It may return this object to the pool, so by
  // then the object must be inactive and must not hold the old callback.
  const auto tell = std::exchange(m_onCompleteCallback, nullptr);
  Stop();
  if (tell) tell();
}

void StatusEffectIndicator::Stop() {
  if (m_animator) m_animator->SetEnabled(false);
  Owner().SetActive(false);
}
void StatusEffectIndicator::Reset() {
  StopAll();
  m_onCompleteCallback = nullptr;
  Stop();
}

// --- StatusEffectContainer ---

StatusEffectContainer::StatusEffectContainer() = default;
StatusEffectContainer::~StatusEffectContainer() = default;

void StatusEffectContainer::OnLateFrame() {
  // Copying the camera's rotation keeps the icons parallel to the screen, wherever the owner
  // turns.
  if (const Camera* camera = QorvSimCamera::MainCamera()) Owner().SetRotation(camera->Owner().Rotation());
}

// --- CombatIconDisplay ---

CombatIconDisplay::CombatIconDisplay() = default;
CombatIconDisplay::~CombatIconDisplay() = default;

void CombatIconDisplay::CreateIconContainer(SceneObject* a_attachToNode, Vector3 a_position) {
  if (m_indicatorIconContainer || !a_attachToNode) return;
  m_indicatorIconContainer = GameObjectPool::GetFromPool(STATUS_EFFECT_CONTAINER_TID);
  if (!m_indicatorIconContainer) return;
  m_indicatorIconContainer->SetParent(a_attachToNode, Keep::Local);
  // Set after the parent, because Keep::Local keeps the local values and so moves the container in
  // the world.
  m_indicatorIconContainer->SetPosition(a_position);
}
void CombatIconDisplay::CreateIconContainer(Vector3 a_worldPosition) {
  if (m_indicatorIconContainer) return;
  m_indicatorIconContainer = GameObjectPool::GetFromPool(STATUS_EFFECT_CONTAINER_TID);
  if (m_indicatorIconContainer) m_indicatorIconContainer->SetPosition(a_worldPosition);
}

void CombatIconDisplay::ShowCombatIcon(int32_t a_iconTID, bool a_animate) {
  if (a_iconTID == 0 || !m_indicatorIconContainer) return;
  // The entry outlives its indicator, because lastShown is needed to judge the next request.
  Icon& icon = m_combatIcons[a_iconTID];
  if (icon.indicator) {
    icon.indicator->Reset();
  } else {
    icon.indicator = GameObjectPool::GetFromPool<StatusEffectIndicator>(STATUS_EFFECT_TID);
    // Leaves before lastShown is written, so a request that got no indicator does not delay the
    // next one.
    if (!icon.indicator) return;
    icon.indicator->Owner().SetParent(m_indicatorIconContainer.Get(), Keep::Local);
  }

  const double now = Clock::Real();
  const std::optional<double> before = std::exchange(icon.lastShown, now);
  // Hidden requests renew the time as well. With requests at 0, 2, 4 and 7 seconds, the icon is
  // shown at 0, hidden at 2 and 4, and shown again at 7, because 3 seconds have passed since the
  // last one.
  if (before && now - *before <= 2.5) return;
  UIUtils::SetActive(m_indicatorIconContainer, true);
  icon.indicator->SetStatusEffectIcon(a_iconTID);
  // Keep this object alive until the callback is called.
  const auto release = [display = Ref<CombatIconDisplay>(this), a_iconTID] { display->ReleaseIndicator(a_iconTID); };
  if (a_animate) {
    icon.indicator->StartFloatThenDestroy(release);
  } else {
    icon.indicator->DestroyAfterSeconds(release, c_stillSeconds);
  }
}

void CombatIconDisplay::ReleaseIndicator(int32_t a_iconTID) {
  const auto found = m_combatIcons.find(a_iconTID);
  if (found == m_combatIcons.end()) return;
  // Emptied before the release, so that the map does not point to an object that the pool may give
  // to another owner.
  if (const Ref<StatusEffectIndicator> indicator = std::exchange(found->second.indicator, nullptr)) {
    GameObjectPool::ReleaseToPool(indicator.Get());
  }
}

void CombatIconDisplay::ReleaseObjectsToPool() {
  for (auto& [tid, icon] : m_combatIcons) {
    const Ref<StatusEffectIndicator> indicator = std::exchange(icon.indicator, nullptr);
    if (!indicator) continue;
    // Drops the callback and the timer before the release. Otherwise an old timer could end the
    // icon of the indicator's next user.
    indicator->Reset();
    GameObjectPool::ReleaseToPool(indicator.Get());
  }
  if (m_indicatorIconContainer) GameObjectPool::ReleaseToPool(m_indicatorIconContainer.Get());
  m_indicatorIconContainer = nullptr;
}

}  // namespace qorv
