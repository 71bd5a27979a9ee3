#include "client/buildings/BuildingDeploymentRenderer.h"

#include "client/town/AreaDrawerComponent.h"
#include "client/town/TownClientManager.h"
#include "foundation/types/Describe.h"
#include "simulation/town/buildings/BuildingTemplate.h"

namespace qorv {

QORV_DESCRIBE(BuildingDeploymentRenderer) {}

BuildingDeploymentRenderer::BuildingDeploymentRenderer() = default;
BuildingDeploymentRenderer::~BuildingDeploymentRenderer() = default;

void BuildingDeploymentRenderer::InitializeZoneMarker(const BuildingTemplate& a_tempalte, Vector3 a_position) {
  TownClientManager* town = TownClientManager::Instance();
  const IntVector2 band = a_tempalte.DeploymentDimesnion;
  if (m_buildingDepoloymentZoneMarker || !town || band.X < 1 || band.Y < 1) return;

  // Cells are relative to the marker. If the footprint has an odd size, the marker is half a tile off its center.
  const IntVector2 half((band.X * 2 + a_tempalte.Dimension.X) / 2, (band.Y * 2 + a_tempalte.Dimension.Y) / 2);
  IntVector2 upper = half;
  m_buildingDeploymentGroundMarkerOffset = GROUND_DEPLOYMENT_MARKER_OFFSET;
  const auto align = [](int32_t a_size, float& a_offset, int32_t& a_upper) {
    if (a_size % 2 != 0) {
      a_offset = -TownClientManager::c_halfTileSize;
    } else {
      --a_upper;
    }
  };
  align(a_tempalte.Dimension.X, m_buildingDeploymentGroundMarkerOffset.x, upper.X);
  align(a_tempalte.Dimension.Y, m_buildingDeploymentGroundMarkerOffset.z, upper.Y);

  m_buildingDepoloymentZoneMarker = town->CreateDeploymentZoneMarker(
      a_position + m_buildingDeploymentGroundMarkerOffset, m_buildingDepoloymentZoneRenderer);
  if (!m_buildingDepoloymentZoneRenderer) return;
  for (int32_t x = -half.X; x <= upper.X; ++x) {
    for (int32_t y = -half.Y; y <= upper.Y; ++y) {
      m_buildingDepoloymentZoneRenderer->AddArea(Rectangle(IntVector2(x, y), IntVector2(x, y)), false);
    }
  }
  m_buildingDepoloymentZoneRenderer->Refresh();
}

void BuildingDeploymentRenderer::SetDeploymentPosition(Vector3 a_position) {
  if (m_buildingDepoloymentZoneMarker) {
    m_buildingDepoloymentZoneMarker->SetPosition(a_position + m_buildingDeploymentGroundMarkerOffset);
  }
}
void BuildingDeploymentRenderer::CleanUpZoneMarker() {
  Destroy(m_buildingDepoloymentZoneMarker);
  m_buildingDepoloymentZoneMarker = nullptr;
  m_buildingDepoloymentZoneRenderer = nullptr;
}
void BuildingDeploymentRenderer::SetActive(bool a_active) {
  if (m_buildingDepoloymentZoneMarker) m_buildingDepoloymentZoneMarker->SetActive(a_active);
}

}  // namespace qorv
