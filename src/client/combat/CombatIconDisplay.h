// Shows icons of status effects above a unit or building, or above a place where no unit can be deployed. Each icon is
// shown once at a time. If it is requested again within 2.5 seconds, it is hidden and not shown again. All objects come
// from pools.
#pragma once

#include <functional>
#include <map>
#include <optional>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/math/Vectors.h"
#include "foundation/time/DateTime.h"

namespace qorv {

class Animator;
class Canvas;
class Picture;

// A single icon.
class StatusEffectIndicator final : public Component {
  QORV_TYPE(StatusEffectIndicator, Component)
 public:
  StatusEffectIndicator();
  ~StatusEffectIndicator() override;

  void SetStatusEffectIcon(int32_t a_iconTID);
  // Both call a_onComplete once at the end, but not after Reset.
  void StartFloatThenDestroy(std::function<void()> a_onComplete);
  void DestroyAfterSeconds(std::function<void()> a_onComplete, float a_seconds);
  void Stop();
  void Reset();  // does not call the callback

  void Animator_OnAnimationComplete();
  void OnDestroyed() override { m_onCompleteCallback = nullptr; }

 private:
  Routine EndAfterCR(float a_seconds);
  void End();

  // Set by the .tree file.
  Ref<Picture> m_image;
  Ref<Animator> m_animator;

  std::function<void()> m_onCompleteCallback;
};

// The parent of all icons of one owner. Always faces the camera.
class StatusEffectContainer final : public Component {
  QORV_TYPE(StatusEffectContainer, Component)
 public:
  StatusEffectContainer();
  ~StatusEffectContainer() override;

  void OnLateFrame() override;

 private:
  Ref<Canvas> m_Canvas;  // set by the .tree file
};

class CombatIconDisplay final : public Object {
  QORV_TYPE(CombatIconDisplay, Object)
 public:
  static constexpr int32_t STATUS_EFFECT_TID = 1205130065;
  static constexpr int32_t STATUS_EFFECT_CONTAINER_TID = 1199966392;

  CombatIconDisplay();
  ~CombatIconDisplay() override;

  // Sets the position of the icons. Further calls have no effect until ReleaseObjectsToPool is called.
  void CreateIconContainer(SceneObject* a_attachToNode, Vector3 a_position);
  void CreateIconContainer(Vector3 a_worldPosition);
  void ShowCombatIcon(int32_t a_iconTID, bool a_animate);
  void ReleaseIndicator(int32_t a_iconTID);
  void ReleaseObjectsToPool();

 private:
  struct Icon {
    Ref<StatusEffectIndicator> indicator;  // null after the indicator was returned to its pool
    std::optional<double> lastShown;       // real time of the last request
  };

  std::map<int32_t, Icon> m_combatIcons;  // by template id of the icon
  Ref<SceneObject> m_indicatorIconContainer;
};

}  // namespace qorv
