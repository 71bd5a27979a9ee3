#include "client/camera/CameraUpdateManager.h"

#include <algorithm>

#include "client/camera/QorvSimCamera.h"
#include "engine/view/Camera.h"
#include "foundation/time/Clock.h"

namespace qorv {

QORV_DESCRIBE(CameraUpdateBehaviour) {}
QORV_DESCRIBE(CameraUpdateManager) {}

void CameraUpdateBehaviour::OnEnabled() {
  if (CameraUpdateManager* manager = CameraUpdateManager::Instance()) manager->RegisterUpdatable(this);
}
void CameraUpdateBehaviour::OnDisabled() {
  if (CameraUpdateManager::HasInstance()) CameraUpdateManager::Instance()->UnregisterUpdatable(this);
}
void CameraUpdateBehaviour::OnUpdateCamera(float /*a_deltaTime*/, const SceneObject& a_cameraTransform) {
  Owner().SetRotation(a_cameraTransform.Rotation());
}

void CameraUpdateManager::RegisterUpdatable(CameraUpdateBehaviour* a_updatable) {
  if (std::find(m_updatables.begin(), m_updatables.end(), a_updatable) == m_updatables.end()) {
    m_updatables.emplace_back(a_updatable);
  }
}
void CameraUpdateManager::UnregisterUpdatable(CameraUpdateBehaviour* a_updatable) {
  // During an update, only clear the entry. Erasing it would shift the following entries, and one would be skipped.
  const auto found = std::find(m_updatables.begin(), m_updatables.end(), a_updatable);
  if (found == m_updatables.end()) return;
  if (m_isTurning) {
    *found = nullptr;
  } else {
    m_updatables.erase(found);
  }
}

void CameraUpdateManager::OnLateFrame() {
  const Camera* camera = QorvSimCamera::MainCamera();
  if (!camera || m_updatables.empty()) return;
  m_isTurning = true;
  // Objects that register during the update are first updated in the next frame.
  for (size_t i = 0, count = m_updatables.size(); i < count; ++i) {
    if (Ref<CameraUpdateBehaviour> updatable = m_updatables[i]) {
      updatable->OnUpdateCamera(Clock::Step(), camera->Owner());
    }
  }
  m_isTurning = false;
  std::erase_if(m_updatables, [](const Ref<CameraUpdateBehaviour>& a_updatable) { return !a_updatable; });
}

}  // namespace qorv
