// The marker above the target that a unit attacks or would attack. It comes from an object pool, follows its target,
// and closes after its lifetime.
#pragma once

#include <functional>

#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class AutoReturnToPool;
class Canvas;
class QVImage;
class ScreenRect;

class TargetBang final : public Component {
  QORV_TYPE(TargetBang, Component)
 public:
  TargetBang();
  ~TargetBang() override;

  void SetLifetime(float a_seconds);
  void Close();       // plays the closing animation first
  void ForceClose();  // closes immediately
  void RegisterOnClose(std::function<void(SceneObject*)> a_callback);
  void Reset();

  void OnEnabled() override;
  void OnFrame() override;
  void OnLateFrame() override;

  Ref<SceneObject> targetTransform;
  bool PersistIndicator = false;  // if true, the lifetime is paused

 private:
  // Set by the .tree file.
  Ref<Canvas> m_Canvas;
  Ref<Animator> m_animator;
  Ref<ScreenRect> m_rectTransform;
  Ref<QVImage> m_image;
  Ref<AutoReturnToPool> m_returnToPool;

  bool m_countDownForDeath = false;
  float m_lifeTime = -1;
};

}  // namespace qorv
