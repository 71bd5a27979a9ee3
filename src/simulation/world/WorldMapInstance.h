// The player's world map in the running game. Finds regions and points of interest by id, keeps track of the active
// periodic points, and determines what the map screens show as open or new. PlayerInstance creates it each time the
// player is loaded.
#pragma once

#include <cstdint>
#include <map>
#include <utility>
#include <vector>

#include "foundation/types/Enums.h"
#include "simulation/economy/rules/EventData.h"

namespace qorv {

class MapPOIData;
class MapPOITemplate;
class PeriodicPOIActiveState;
class RegionData;
class TimedCounter;

class WorldMapInstance : public Object {
  QORV_TYPE(WorldMapInstance, Object)
 public:
  using ActivePOIs = std::vector<std::pair<int32_t, Ref<PeriodicPOIActiveState>>>;

  // Adds missing points of interest to a_regions, which belongs to the player's data.
  explicit WorldMapInstance(std::vector<Ref<RegionData>>& a_regions);
  ~WorldMapInstance() override;
  void Initialize(std::vector<Ref<RegionData>>& a_regions);

  Enums::FACTION WeeklyFaction() const;  // GENERIC until it is known
  void SetWeeklyFaction(Ref<TimedCounter> a_counter);
  TimedCounter* WeeklyFactionCounter() const;

  RegionData* GetRegion(int32_t a_regionID) const;
  MapPOIData* GetPOI(int32_t a_poiID) const;
  const std::map<int32_t, Ref<RegionData>>& Regions() const { return m_regions; }
  int32_t NumUnlockedPOIs() const;
  bool HasCompletedPOI(int32_t a_poiID) const;  // this point or another one at the same node
  bool HasUnlockedNormalPOIAtNode(int32_t a_regionID, int32_t a_nodeID) const;
  bool HasUnlockedPeriodicPOIAtNode(int32_t a_regionID, int32_t a_nodeID, int32_t a_controllerID) const;
  bool IsActivePeriodicPOIAtNode(const MapPOITemplate& a_poiTemplate, int32_t a_controllerID) const;
  bool HasUnviewedWorldMapMeteor() const;
  bool HasUnviewedRegionMapMeteor(int32_t a_regionID) const;

  void AddPeriodicPOIs(int32_t a_controllerID, const ActivePOIs* a_activePOIs);
  void PeriodicPOIAdded(int32_t a_poiID, bool a_newPeriodicPOI);
  void RemovePeriodicPOI(int32_t a_poiID);
  void ClearPeriodicPOIs();
  void UpdatePeriodicPOICompletionState(int32_t a_poiID);  // call this after a battle at the point

 private:
  std::map<int32_t, Ref<RegionData>> m_regions;
  std::map<int32_t, Ref<MapPOIData>> m_pois;
  Ref<TimedCounter> m_weeklyFactionCounter;
};

// Event data with the world map, for requirements in the content. None uses it.
class WorldMapInstanceRegionEventData : public ServerShared::EventData {
  QORV_TYPE(WorldMapInstanceRegionEventData, ServerShared::EventData)
 public:
  explicit WorldMapInstanceRegionEventData(Ref<qorv::WorldMapInstance> a_map = nullptr);
  ~WorldMapInstanceRegionEventData() override;
  qorv::WorldMapInstance* WorldMapInstance() const { return m_worldMapInstance.Get(); }
  Ref<EventData> Clone() const override;

 private:
  Ref<qorv::WorldMapInstance> m_worldMapInstance;
};

}  // namespace qorv
