// Small components for models: AnimatorMemory keeps the animation state while the model is hidden, Billboard faces the
// camera, and RandomParticleSeed makes particles look different each time.
#pragma once

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class Animator;

// When a model is shown again, plays the state in which it was hidden, starting at its end.
class AnimatorMemory final : public Component {
  QORV_TYPE(AnimatorMemory, Component)
 public:
  AnimatorMemory();
  ~AnimatorMemory() override;

  void Clear() { m_nameHash = c_nothing; }

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  static constexpr int32_t c_nothing = -1;
  Routine PlayRememberedCR();

  Ref<Animator> m_animator;  // set by the .tree file; if null, the animator on the same object is used

  int32_t m_nameHash = c_nothing;
};

class Billboard final : public Component {
  QORV_TYPE(Billboard, Component)
 public:
  void OnFrame() override;

 private:
  // Set by the .tree file. If m_alignY is false, the object only rotates about the vertical axis.
  bool m_alignX = true;
  bool m_alignY = true;
  bool m_alignZ = true;
  bool m_alwaysRotate = false;  // also rotate while the object is not visible

  Vector3 m_worldPos;  // position in the camera's viewport, updated in each frame
};

class RandomParticleSeed final : public Component {
  QORV_TYPE(RandomParticleSeed, Component)
 public:
  void OnEnabled() override;
};

}  // namespace qorv
