// The marker over what a unit would attack, or has just begun to. It comes from a pool, follows its target and closes
// by itself when its time is over.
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
  void Close();       // with its animation
  void ForceClose();  // at once
  void RegisterOnClose(std::function<void(SceneObject*)> a_callback);
  void Reset();

  void OnEnabled() override;
  void OnFrame() override;
  void OnLateFrame() override;

  Ref<SceneObject> targetTransform;
  bool PersistIndicator = false;  // its time stands still

 private:
  // Set in the content.
  Ref<Canvas> m_Canvas;
  Ref<Animator> m_animator;
  Ref<ScreenRect> m_rectTransform;
  Ref<QVImage> m_image;
  Ref<AutoReturnToPool> m_returnToPool;

  bool m_countDownForDeath = false;
  float m_lifeTime = -1;
};

}  // namespace qorv
