// Moves a part of a screen to another object or to the centre: for example stars that were won, or a new level. Several
// moves of the same part are played one after another.
#pragma once

#include <string>

#include "engine/content/BoundEvent.h"
#include "ui/widgets/Easing.h"

namespace qorv {

class MoveToTargetController final : public Component {
  QORV_TYPE(MoveToTargetController, Component)
 public:
  static constexpr float NUM_FRAMES_PER_SEC = 60;  // for the fields that contain a number of frames

  void MoveToTarget();
  void MoveToCenter();
  void MoveTo(SceneObject* a_target, int32_t a_numFrames, Easing::EasingFunc a_easing);
  // a_windupTime and a_overshootTime are ignored.
  void MoveTo(SceneObject* a_target, float a_moveTime, Easing::Ease a_easing, float a_windupTime,
              float a_overshootTime);
  void MoveTo(const Vector3& a_pos, float a_moveTime, Easing::Ease a_easing, float a_windupTime, float a_overshootTime);
  bool TargetIsActive();
  void Kill(bool m_triggerOnCompleteCallback);
  void TriggerUtilityCallback() { m_utilityCallback.Raise(); }
  const Ref<SceneObject>& Target() const { return m_target; }
  void SetTarget(Ref<SceneObject> a_target) { m_target = std::move(a_target); }

  BoundEvent<> m_onComplete;
  BoundEvent<> m_utilityCallback;

 private:
  void FindTarget();

  int32_t m_numFramesToCenter = 10;
  Easing::EasingFunc m_toCenterEasing = Easing::EasingFunc::SineEaseInOut;
  Vector3 m_centerOffset;
  std::string m_targetNameToSearchFor;  // used if no target is set
  Ref<SceneObject> m_target;
  int32_t m_numFramesToTarget = 10;
  Easing::EasingFunc m_toTargetEasing = Easing::EasingFunc::SineEaseInOut;
  Vector3 m_targetOffset;
};

}  // namespace qorv
