/*
 * Keeps a pooled marker over its target on the canvas and counts down the lifetime given by
 * SetLifetime. At the end, Close starts the animation and enables m_returnToPool, while ForceClose
 * releases the object directly. Because markers are reused, Reset must clear the state of the
 * previous use.
 */
#include "client/combat/TargetBang.h"

#include "client/effects/AutoReturnToPool.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "platform/pools/GameObjectPool.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/UIUtils.h"
#include "ui/widgets/QVControls.h"

namespace qorv {

QORV_DESCRIBE(TargetBang) {
  QORV_FIELDS(m_Canvas, m_animator, m_rectTransform, m_image, m_returnToPool);
}

TargetBang::TargetBang() = default;
TargetBang::~TargetBang() = default;

void TargetBang::SetLifetime(float a_seconds) {
  m_lifeTime = a_seconds;
  m_countDownForDeath = true;
}

void TargetBang::Close() {
  UIUtils::SetTrigger(m_animator, "Close");
  if (m_returnToPool) {
    m_returnToPool->SetEnabled(true);
  } else {
    ForceClose();
  }
}

void TargetBang::ForceClose() {
  // The event is raised by hand, so that callbacks from RegisterOnClose also run on this path,
  // before the object goes back.
  if (m_returnToPool) m_returnToPool->RaiseOnReturning();
  GameObjectPool::ReleaseToPool(&Owner());
}

void TargetBang::RegisterOnClose(std::function<void(SceneObject*)> a_callback) {
  // Without m_returnToPool the callback is dropped and never called.
  if (!m_returnToPool) return;
  m_returnToPool->OnReturning.Add(
      this, [callback = std::move(a_callback)](AutoReturnToPool* a_returning) { callback(&a_returning->Owner()); });
}

void TargetBang::Reset() {
  m_lifeTime = -1;
  m_countDownForDeath = false;
  PersistIndicator = false;
  if (m_image) m_image->SetColor(Color::White);
  // A trigger left over from the last use could otherwise close the new marker.
  UIUtils::ResetTrigger(m_animator, "Close");
}

void TargetBang::OnEnabled() {
  if (m_returnToPool) m_returnToPool->SetEnabled(false);  // only enabled in Close
}

void TargetBang::OnFrame() {
  if (!m_countDownForDeath || PersistIndicator) return;
  m_lifeTime -= Clock::Step();
  if (m_lifeTime > 0) return;
  // Cleared first, so that Close is not called again in each frame of the closing animation.
  m_countDownForDeath = false;
  Close();
}

void TargetBang::OnLateFrame() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  if (targetTransform && canvas) Owner().SetLocalPosition(canvas->WorldToCanvas(targetTransform->Position()));
}

}  // namespace qorv
