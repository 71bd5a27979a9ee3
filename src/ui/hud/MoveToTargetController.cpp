#include "ui/hud/MoveToTargetController.h"

#include "engine/scene/Scenes.h"
#include "foundation/types/Describe.h"
#include "ui/base/MainUICanvas.h"
#include "ui/widgets/UITween.h"

namespace qorv {

QORV_DESCRIBE(MoveToTargetController) {
  QORV_FIELDS(m_numFramesToCenter, m_toCenterEasing, m_centerOffset, m_targetNameToSearchFor, m_target,
              m_numFramesToTarget, m_toTargetEasing, m_targetOffset, m_onComplete, m_utilityCallback);
}

static float ToSeconds(int32_t a_frames) {
  return static_cast<float>(a_frames) / MoveToTargetController::NUM_FRAMES_PER_SEC;
}

void MoveToTargetController::FindTarget() {
  if (!m_target && !m_targetNameToSearchFor.empty()) m_target = Scenes::Find(m_targetNameToSearchFor);
}

bool MoveToTargetController::TargetIsActive() {
  FindTarget();
  return m_target && m_target->Shown();
}

void MoveToTargetController::MoveToTarget() {
  FindTarget();
  if (m_target) MoveTo(m_target.Get(), m_numFramesToTarget, m_toTargetEasing);
}

void MoveToTargetController::MoveToCenter() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  if (!canvas) return;
  const Vector3 centre = canvas->HalfScreenSize() + m_centerOffset;
  MoveTo(centre, ToSeconds(m_numFramesToCenter), Easing::GetEase(m_toCenterEasing), 0, 0);
}

void MoveToTargetController::MoveTo(SceneObject* a_target, int32_t a_numFrames, Easing::EasingFunc a_easing) {
  MoveTo(a_target, ToSeconds(a_numFrames), Easing::GetEase(a_easing), 0, 0);
}

void MoveToTargetController::MoveTo(SceneObject* a_target, float a_moveTime, Easing::Ease a_easing,
                                    float /*a_windupTime*/, float /*a_overshootTime*/) {
  UITween::On(&Owner()).MoveToTargetTranform(a_target, a_moveTime, a_easing, m_targetOffset).Call([this] {
    m_onComplete.Raise();
  });
}

void MoveToTargetController::MoveTo(const Vector3& a_pos, float a_moveTime, Easing::Ease a_easing,
                                    float /*a_windupTime*/, float /*a_overshootTime*/) {
  UITween::On(&Owner()).MoveToPosition(a_pos, a_moveTime, a_easing).Call([this] { m_onComplete.Raise(); });
}

void MoveToTargetController::Kill(bool m_triggerOnCompleteCallback) {
  UITween::Kill(&Owner());
  if (m_triggerOnCompleteCallback) m_onComplete.Raise();
}

}  // namespace qorv
