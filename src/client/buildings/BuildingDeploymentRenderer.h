// Shows the deployment zone around a building while the player moves it.
#pragma once

#include "engine/scene/SceneObject.h"
#include "foundation/math/IntVector2.h"

namespace qorv {

class AreaDrawerComponent;
class BuildingTemplate;

class BuildingDeploymentRenderer final : public Object {
  QORV_TYPE(BuildingDeploymentRenderer, Object)
 public:
  static constexpr Vector3 GROUND_DEPLOYMENT_MARKER_OFFSET{0, 0.05f, 0};

  BuildingDeploymentRenderer();
  ~BuildingDeploymentRenderer() override;

  void InitializeZoneMarker(const BuildingTemplate& a_tempalte, Vector3 a_position);  // call this once per move
  void SetDeploymentPosition(Vector3 a_position);
  void CleanUpZoneMarker();
  void SetActive(bool a_active);

 private:
  Ref<SceneObject> m_buildingDepoloymentZoneMarker;
  Ref<AreaDrawerComponent> m_buildingDepoloymentZoneRenderer;
  Vector3 m_buildingDeploymentGroundMarkerOffset;  // relative to the building
};

}  // namespace qorv
