// Turns everything to the camera that always faces it: markers and names over the world. One pass for all, after the
// camera has moved.
#pragma once

#include <vector>

#include "platform/instances/Singleton.h"

namespace qorv {

// On an object that faces the camera. A subclass may do more.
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
  // After the camera.
  static constexpr int c_frameOrder = 50;

  void RegisterUpdatable(CameraUpdateBehaviour* a_updatable);
  void UnregisterUpdatable(CameraUpdateBehaviour* a_updatable);

  bool DestroyGameObjectOnQuit() const override { return true; }
  void OnLateFrame() override;

 private:
  std::vector<Ref<CameraUpdateBehaviour>> m_updatables;  // in the order of their coming
  bool m_isTurning = false;
};

}  // namespace qorv
