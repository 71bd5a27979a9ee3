// Rotates objects in the world, such as markers and names, so that they always face the camera. All of them are updated
// together after the camera has moved.
#pragma once

#include <vector>

#include "platform/instances/Singleton.h"

namespace qorv {

// Makes its object face the camera. Subclasses can override OnUpdateCamera to do more.
class CameraUpdateBehaviour : public Component {
  QORV_TYPE(CameraUpdateBehaviour, Component)
 public:
  void OnEnabled() override;
  void OnDisabled() override;
  virtual void OnUpdateCamera(float a_deltaTime, const SceneObject& a_cameraTransform);
};

class CameraUpdateManager final : public MonoSingleton<CameraUpdateManager> {
  QORV_TYPE(CameraUpdateManager, MonoSingleton<CameraUpdateManager>)
 public:
  // Runs after QorvSimCamera.
  static constexpr int c_frameOrder = 50;

  void RegisterUpdatable(CameraUpdateBehaviour* a_updatable);
  void UnregisterUpdatable(CameraUpdateBehaviour* a_updatable);

  bool DestroyGameObjectOnQuit() const override { return true; }
  void OnLateFrame() override;

 private:
  std::vector<Ref<CameraUpdateBehaviour>> m_updatables;  // in the order of registration
  bool m_isTurning = false;
};

}  // namespace qorv
