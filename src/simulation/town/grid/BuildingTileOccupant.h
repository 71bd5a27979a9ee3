// A building on the grid. Keeps the position of the BuildingInstance in step with its tile. To move a building, move
// its occupant.
#pragma once

#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/grid/TileOccupant.h"

namespace qorv {

class BuildingInstance;
class BuildingTemplate;
class BuildingView;
class GridData;
struct NodePassageRules;

class BuildingTileOccupant : public TileOccupant {
  QORV_TYPE(BuildingTileOccupant, TileOccupant)
 public:
  BuildingTileOccupant();
  BuildingTileOccupant(Ref<qorv::BuildingInstance> a_instance, IntVector2 a_gridPos, bool a_dontSerialize = false);
  ~BuildingTileOccupant() override;

  qorv::BuildingInstance* BuildingInstance() const;
  void SetBuildingInstance(Ref<qorv::BuildingInstance> a_instance);  // also sets its record
  qorv::BuildingData* BuildingData() const;
  void SetBuildingData(Ref<qorv::BuildingData> a_data);
  BuildingTemplate* Template() const { return m_buildingData ? m_buildingData->Template() : nullptr; }
  bool Serialize() const { return !m_dontSerialize; }
  void SyncPositionToTile();

  std::string ToString() const override;
  int32_t Width() const override;
  int32_t Height() const override;
  bool BlocksRoadPainting() const override { return true; }
  bool ShouldAddToPathGraph() const override;
  void Destroy() override;
  bool NeedCreateMesh() const override;
  void CreateMesh() override;
  Ref<TileOccupant> Clone() const override;
  bool EncodeTileValues(int32_t&, int32_t&) const override { return false; }

  virtual void ReplaceObject(InterfaceRef<BuildingView> a_object);
  // Moves a position inside the building to the nearest border node. Returns true if that node is blocked.
  virtual bool FindReachablePosition(const GridData& a_grid, const NodePassageRules& a_rules, FixedVector2& a_position,
                                     IntVector2& a_pathNode, bool& a_retestAdjacent);

 protected:
  BuildingTileOccupant(const BuildingTileOccupant&);
  const InterfaceRef<BuildingView>& View() const { return m_buildingRenderBehavior; }
  void ClearView() { m_buildingRenderBehavior = nullptr; }

 private:
  Ref<qorv::BuildingData> m_buildingData;
  Ref<qorv::BuildingInstance> m_instance;
  bool m_dontSerialize = false;
  InterfaceRef<BuildingView> m_buildingRenderBehavior;
};

}  // namespace qorv
