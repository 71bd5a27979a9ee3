// Small helpers on models of the content: one keeps the pose over a time in which the model is hidden, one turns to the
// camera, one makes particles look different each time.
#pragma once

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class Animator;

// A model that is shown again stands at the end of the state in which it was hidden.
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

  Ref<Animator> m_animator;  // set in the content, or the one on this object

  int32_t m_nameHash = c_nothing;
};

class Billboard final : public Component {
  QORV_TYPE(Billboard, Component)
 public:
  void OnFrame() override;

 private:
  // Set in the content. With y off it turns about the vertical axis only.
  bool m_alignX = true;
  bool m_alignY = true;
  bool m_alignZ = true;
  bool m_alwaysRotate = false;  // also while it is not seen

  Vector3 m_worldPos;  // where it is seen
};

class RandomParticleSeed final : public Component {
  QORV_TYPE(RandomParticleSeed, Component)
 public:
  void OnEnabled() override;
};

}  // namespace qorv
