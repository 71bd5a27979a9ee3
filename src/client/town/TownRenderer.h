// Draws a town: the surrounding landscape, the ground, the roads, the deployment zones and the grid for editing. Also
// stores the initial camera location. TownClientManager has one instance and calls SetTown when another town is shown.
// The landscape is kept if the new town uses the same one.
//
// Implemented in TownRenderer.cpp and RoadMeshes.cpp.
#pragma once

#include <functional>
#include <map>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/math/Vectors.h"
#include "foundation/types/Enums.h"
#include "simulation/town/grid/RoadTileOccupant.h"

namespace qorv {

class AreaDrawerComponent;
class AreaDrawerPulseData;
class CameraLocation;
class EnvironmentInstance;
class EnvironmentMesh;
class EnvironmentTileGridBehaviour;
class LogSubSystem;
class Material;
class Mesh;
class Routine;
class SceneObject;
class TownInstance;

class TownRenderer final : public Object {
  QORV_TYPE(TownRenderer, Object)
 public:
  static constexpr int32_t GROUND_TID = 78955439;
  static constexpr int32_t TOWERDEPLOY_ZONE_TID = 344974919;
  static constexpr int32_t GRID_QUAD_TID = 425375810;
  static constexpr float BASE_TOWN_WIDTH = 36;  // size of the town in tiles for which the landscape was made
  static constexpr float BASE_TOWN_HEIGHT = 36;
  static LogSubSystem& SubSys;

  explicit TownRenderer(Ref<TownInstance> a_town);
  ~TownRenderer() override;

  void SetTown(Ref<TownInstance> a_town);
  // Calls a_complete when the landscape is loaded, possibly immediately.
  void SpawnTown(std::function<void()> a_complete);
  void DespawnTown();
  void DestroyAll();
  void LoadEnvironmentAsync(Enums::ENVITYPE a_type, bool a_needsMeteorOutskirts);
  EnvironmentInstance* Environment() const;  // may be null
  bool Visible() const { return m_visible; }
  void SetVisible(bool a_visible);
  Ref<SceneObject> TownObject;  // the ground
  qorv::CameraLocation* CameraLocation() const;
  void ResetCameraToDefaults();

  // --- Landscape ---
  void SpawnOutskirts();
  void DespawnOutskirts();
  void SetOutskirtsActive(bool a_active);
  void CSRToggleOutSkirtsRendering();
  void SetTileGridActive(bool a_active, bool a_fade);

  // --- Grid for placing buildings ---
  void ShowBuildingPlacementGrid(bool a_excludeDeploymentZones);
  void ResizeBuildingPlacementGrid(int32_t tileWidthCount, int32_t tileHeightCount);
  void HideBuildingPlacementGrid();
  bool IsGridVisible() const;

  // --- Deployment zones for units and towers ---
  void ShowDeploymentZones();
  void HideDeploymentZones(bool a_fadeOut);
  bool DeploymentZonesVisible() const;
  void PulseDeploymentZonesIfVisible(const Ref<AreaDrawerPulseData>& a_pulseData);
  void ShowTowerDeploymentZones();
  void HideTowerDeploymentZones(bool a_fadeOut);
  void PulseTowerDeploymentAreas(const Ref<AreaDrawerPulseData>& a_pulseData);
  SceneObject* CreateTownEditDeploymentZoneObject(Ref<AreaDrawerComponent>& a_outAreaDrawer);

  // --- Roads and objects on empty tiles. The functions return an id; -1: nothing was created ---
  int32_t GetShape(RoadTileOccupant::Shape a_shape, Vector3 a_pos, Quaternion a_rotation);
  int32_t GetVariant(int32_t a_variantTID, Vector3 a_pos, Quaternion a_rotation);
  void RemoveShapeOrVariant(int32_t a_id);
  void CreateShapeMeshes();  // call this after changes

 private:
  struct ShapeRenderInfo {
    int32_t m_id = 0;
    int32_t m_meshTID = 0;
    Vector3 m_position;
    Quaternion m_quaternion;
  };
  struct ShapeMeshInfo {
    Ref<SceneObject> m_gameObject;
    Ref<Material> m_material;
    Ref<Mesh> m_mesh;
  };

  static Routine SpawnTownCR(Ref<TownRenderer> a_self, std::function<void()> a_complete, bool a_needsMeteorOutskirts);
  void PostEnvironmentLoadSpawnTown(bool a_needsMeteorOutskirts, const std::function<void()>& a_complete);
  EnvironmentMesh* GetEnvMesh(int32_t a_tid);
  ShapeMeshInfo* GetOrCreateMeshInfo(const Ref<Material>& a_material);
  void Merge(const std::vector<ShapeRenderInfo>& a_pieces, Mesh& a_merged);
  void DestroyShapeMeshInfo();
  void DestroyShapeRenderInfos();

  Ref<EnvironmentInstance> m_environment;
  Ref<SceneObject> m_outskirts;
  Ref<TownInstance> m_town;
  Ref<SceneObject> m_tileGrid;
  Ref<EnvironmentTileGridBehaviour> m_tileGridRenderer;
  Vector3 m_tileGridScale;
  Ref<qorv::CameraLocation> m_camLoc;
  Ref<SceneObject> m_buildingPlacementGrid;
  Ref<AreaDrawerComponent> m_deploymentZonesDrawer;
  Ref<AreaDrawerComponent> m_towerZoneDrawer;
  std::vector<std::pair<Ref<Material>, std::vector<ShapeRenderInfo>>>
      m_shapeRenderInfos;  // in the order in which they were added
  std::vector<ShapeMeshInfo> m_shapeMeshInfos;
  int32_t m_shapeRenderLastIndex = 0;
  bool m_shapeRenderDirty = false;
  std::map<int32_t, Ref<EnvironmentMesh>> m_envMeshCache;
  int32_t m_deploymentZoneTID = -1;
  int32_t m_townEditDeploymentZoneTID = -1;
  bool m_visible = false;
};

}  // namespace qorv
