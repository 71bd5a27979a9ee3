#include "client/effects/ModelHelpers.h"

#include <cstdint>

#include "client/camera/QorvSimCamera.h"
#include "engine/animation/Animator.h"
#include "engine/view/Camera.h"
#include "engine/view/Particles.h"
#include "foundation/math/Chance.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(AnimatorMemory) {
  QORV_FIELDS(m_animator);
}
QORV_DESCRIBE(Billboard) {
  QORV_FIELDS(m_alignX, m_alignY, m_alignZ, m_alwaysRotate);
}
QORV_DESCRIBE(RandomParticleSeed) {}

AnimatorMemory::AnimatorMemory() = default;
AnimatorMemory::~AnimatorMemory() = default;

void AnimatorMemory::OnDisabled() {
  if (!m_animator) m_animator = Get<Animator>();
  if (m_animator) m_nameHash = m_animator->State().pathHash;
}
void AnimatorMemory::OnEnabled() {
  if (m_nameHash != c_nothing && m_animator) Start(PlayRememberedCR());
}
Routine AnimatorMemory::PlayRememberedCR() {
  do {
    co_await EndOfFrame();
  } while (m_animator && !m_animator->Running());
  if (m_animator && m_nameHash != c_nothing) m_animator->Play(m_nameHash, 1);
}

void Billboard::OnFrame() {
  const Camera* camera = QorvSimCamera::MainCamera();
  if (!camera) return;
  m_worldPos = camera->WorldToViewport(Owner().Position());
  const bool isSeen = m_worldPos.z > 0 && m_worldPos.x > 0 && m_worldPos.x < 1 && m_worldPos.y > 0 && m_worldPos.y < 1;
  if (!isSeen && !m_alwaysRotate) return;
  const Vector3 eye = camera->Owner().Position();
  const Vector3 way = eye - Owner().Position();
  Owner().LookAt(eye - Vector3(m_alignX ? 0 : way.x, m_alignY ? 0 : way.y, m_alignZ ? 0 : way.z));
}

void RandomParticleSeed::OnEnabled() {
  for (Particles* particles : Owner().GetAllInChildren<Particles>()) {
    particles->Stop(false);
    particles->SetSeed(static_cast<uint32_t>(Chance::Integer(0, INT32_MAX)));
    particles->Play(false);
  }
}

}  // namespace qorv
