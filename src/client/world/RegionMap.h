// The map of a region. Assigns the points of the region to nodes by their node ids, and shows falling meteors.
// RegionInstance creates it.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class MapPOIData;
class MeteorStrike;
class POINode;
class RegionData;

class RegionMap final : public Component {
  QORV_TYPE(RegionMap, Component)
 public:
  RegionMap();
  ~RegionMap() override;

  void SetupMarkers(const RegionData& a_region);
  std::vector<Ref<POINode>> POINodes() const;          // nodes that show a point
  POINode* GetPOINode(int32_t a_poiTemplateID) const;  // may be null
  Routine FireMeteors();
  void UpdatePOINodeWithMeteor(MeteorStrike* a_strike, int32_t a_regionID, int32_t a_poiID);

  bool StallMeteors = false;  // set by tutorials to delay meteors

  void OnCreated() override;
  void OnDisabled() override;

 private:
  bool IsShown(const MapPOIData& a_point) const;
  POINode* FindNode(int32_t a_nodeID) const;
  void DropMeteor(const MapPOIData& a_point);

  // Set by the .tree file.
  std::vector<Ref<POINode>> m_POIMarkerNodes;
  Ref<SceneObject> m_regionSafeNode;

  std::map<int32_t, Ref<POINode>> m_nodes;  // by template id of the point
  Ref<POINode> m_startNode;
  std::vector<Ref<MeteorStrike>> m_meteors;
};

}  // namespace qorv
