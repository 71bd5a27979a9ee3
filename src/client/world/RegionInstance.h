// The region whose map is open or was opened last. Contains its points, the list of locked points, and the map object
// with its nodes. It is kept while the map is closed.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class LogSubSystem;
class MapPOIData;
class POINode;
class QorvEventMapComponentInstance;
class RegionData;
class RegionMap;
class Routine;
class SceneObject;

class RegionInstance final : public Object {
  QORV_TYPE(RegionInstance, Object)
 public:
  static LogSubSystem& SubSys;

  explicit RegionInstance(Ref<RegionData> a_data);
  ~RegionInstance() override;

  Routine InitMapCR();
  void UpdateMap();
  void HandlePOICompletion(int32_t a_starsAwarded, int64_t a_bestTime, int32_t a_poiID, bool a_victory);
  int64_t GetPOIHighScore(int32_t a_poiID) const;  // 0: no high score
  int64_t GetPOIBestTime(int32_t a_poiID) const;   // 0: no such point
  bool IsNextPOIOnMainline(int32_t a_poiID) const;
  void Destroy();

  RegionData* Data() const;
  qorv::RegionMap* RegionMap() const;
  SceneObject* MapObject() const;  // null until the map is loaded
  MapPOIData* FindPOI(int32_t a_poiID) const;

  Ref<QorvEventMapComponentInstance> EventComponent;  // set for the map of an event, whose points are event battles
  std::map<int32_t, Ref<MapPOIData>> POIDictionary;   // by template id

 private:
  void SetData(Ref<RegionData> a_data);
  void FollowPlayer();
  POINode* FindNode(int32_t a_poiID) const;
  void CheckForNewPossibleUnlocks();
  void NewRegionUnlocked(MapPOIData& a_point);
  void ShowRequirementsForLockedPOIs();
  void InheritResult(MapPOIData& a_point, int32_t a_stars, int64_t a_bestTime, bool a_victory);

  Ref<RegionData> m_data;
  Ref<qorv::RegionMap> m_regionMap;
  std::vector<int32_t> m_lockedPOIs;
  bool m_isDestroyed = false;
};

}  // namespace qorv
