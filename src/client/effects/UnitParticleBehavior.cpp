#include "client/effects/UnitParticleBehavior.h"

#include "client/town/TownClientManager.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(UnitParticleBehavior) {
  QORV_FIELDS(m_particlePrefab, m_offset);
}

void UnitParticleBehavior::DetatchParticles() {
  if (m_particleGO) m_particleGO->SetParent(TownClientManager::EffectContainer.Get(), Keep::World);
}

void UnitParticleBehavior::OnEnabled() {
  Start(CreateParticlesCR());
}
void UnitParticleBehavior::OnDisabled() {
  Destroy(m_particleGO.Get());
  m_particleGO = nullptr;
}

Routine UnitParticleBehavior::CreateParticlesCR() {
  co_await EndOfFrame();
  if (!Owner().Shown() || m_disallowParticleCreation || !m_particlePrefab) co_return;
  m_particleGO = SceneObject::Clone(*m_particlePrefab, &Owner());
  m_particleGO->SetLocalPosition(m_offset);
}

}  // namespace qorv
