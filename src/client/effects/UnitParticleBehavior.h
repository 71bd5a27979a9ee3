// Particles that go with a unit: dust at its feet, smoke of its engine. They hang on its model while that is shown, and
// may be left behind where the unit vanished.
#pragma once

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class UnitParticleBehavior final : public Component {
  QORV_TYPE(UnitParticleBehavior, Component)
 public:
  void Stop() { m_disallowParticleCreation = true; }  // none are made from now on
  void DetatchParticles();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Routine CreateParticlesCR();

  // Set in the content.
  Ref<SceneObject> m_particlePrefab;
  Vector3 m_offset;

  Ref<SceneObject> m_particleGO;
  bool m_disallowParticleCreation = false;
};

}  // namespace qorv
