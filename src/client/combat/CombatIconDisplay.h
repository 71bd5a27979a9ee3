// The icons of effects over a unit or a building, and over a place where none can be deployed. Each icon exists once;
// asked for again within moments it is taken away and not shown anew. All of it comes from pools.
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

// One icon.
class StatusEffectIndicator final : public Component {
  QORV_TYPE(StatusEffectIndicator, Component)
 public:
  StatusEffectIndicator();
  ~StatusEffectIndicator() override;

  void SetStatusEffectIcon(int32_t a_iconTID);
  // Each tells once when it has ended.
  void StartFloatThenDestroy(std::function<void()> a_onComplete);
  void DestroyAfterSeconds(std::function<void()> a_onComplete, float a_seconds);
  void Stop();
  void Reset();  // without telling

  void Animator_OnAnimationComplete();
  void OnDestroyed() override { m_onCompleteCallback = nullptr; }

 private:
  Routine EndAfterCR(float a_seconds);
  void End();

  // Set in the content.
  Ref<Picture> m_image;
  Ref<Animator> m_animator;

  std::function<void()> m_onCompleteCallback;
};

// Holds the icons of one owner, and looks at the camera.
class StatusEffectContainer final : public Component {
  QORV_TYPE(StatusEffectContainer, Component)
 public:
  StatusEffectContainer();
  ~StatusEffectContainer() override;

  void OnLateFrame() override;

 private:
  Ref<Canvas> m_Canvas;  // set in the content
};

class CombatIconDisplay final : public Object {
  QORV_TYPE(CombatIconDisplay, Object)
 public:
  static constexpr int32_t STATUS_EFFECT_TID = 1205130065;
  static constexpr int32_t STATUS_EFFECT_CONTAINER_TID = 1199966392;

  CombatIconDisplay();
  ~CombatIconDisplay() override;

  // Where the icons are shown; made once.
  void CreateIconContainer(SceneObject* a_attachToNode, Vector3 a_position);
  void CreateIconContainer(Vector3 a_worldPosition);
  void ShowCombatIcon(int32_t a_iconTID, bool a_animate);
  void ReleaseIndicator(int32_t a_iconTID);
  void ReleaseObjectsToPool();

 private:
  struct Icon {
    Ref<StatusEffectIndicator> indicator;  // none: it went back to its pool
    std::optional<double> lastShown;       // when it was last asked for
  };

  std::map<int32_t, Icon> m_combatIcons;  // by template
  Ref<SceneObject> m_indicatorIconContainer;
};

}  // namespace qorv
