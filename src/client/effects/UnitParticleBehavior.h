// Particles that follow a unit, such as dust or smoke. They exist while this component is enabled. After
// DetatchParticles, they no longer follow the unit.
#pragma once

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class UnitParticleBehavior final : public Component {
  QORV_TYPE(UnitParticleBehavior, Component)
 public:
  void Stop() { m_disallowParticleCreation = true; }  // creates no particles from now on
  void DetatchParticles();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Routine CreateParticlesCR();

  // Set by the .tree file.
  Ref<SceneObject> m_particlePrefab;
  Vector3 m_offset;

  Ref<SceneObject> m_particleGO;
  bool m_disallowParticleCreation = false;
};

}  // namespace qorv
