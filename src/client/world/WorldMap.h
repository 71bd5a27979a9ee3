// The world map with its islands and falling meteors. There is one object, which is kept while the map is closed.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

namespace qorv {

class LogSubSystem;
class MapPOITemplate;
class MeteorStrike;
class WorldMap_RegionObject;

class WorldMap final : public Component {
  QORV_TYPE(WorldMap, Component)
 public:
  static LogSubSystem& SubSys;

  WorldMap();
  ~WorldMap() override;
  static WorldMap* Instance() { return s_instance; }  // the instance created last; may be null

  const std::vector<Ref<WorldMap_RegionObject>>& Regions() const { return m_regions; }
  WorldMap_RegionObject* GetRegion(int32_t a_regionID) const;
  void AddRegion(Ref<WorldMap_RegionObject> a_region);
  void AddPvPSafeNode(Ref<SceneObject> a_node);
  void ClearRegions();

  void UpdateRegions();
  std::vector<int32_t> GetRegionNameplateTIDs() const;
  bool NameplatesInitialized() const;
  void AlwaysShowNameplates(bool a_always);
  Routine FireMeteors();
  void UpdateNameplateWithMeteor(MeteorStrike* a_strike, int32_t a_regionID, int32_t a_poiID);

  void OnCreated() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  void DropMeteor(const MapPOITemplate& a_point);

  static inline WorldMap* s_instance = nullptr;

  // Set by the .tree file.
  std::vector<Ref<WorldMap_RegionObject>> m_regions;
  Ref<SceneObject> m_pvpSafeNode;

  std::vector<Ref<MeteorStrike>> m_meteors;
  RoutineHandle m_fireMeteorsCR;
};

}  // namespace qorv
