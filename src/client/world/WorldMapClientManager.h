// Shows the world map or the map of a region instead of the town. Loads the maps and switches between the objects and
// cameras of town and map. The town is only hidden, not unloaded.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class CameraLocation;
class LogSubSystem;
class QorvEventMapComponentInstance;
class RegionData;
class RegionInstance;
class Routine;
class RoutineHandle;
class TimedCounter;
class WorldMap;

enum class WORLDMAP_STATE : int32_t { CLOSED, OPEN_WORLD, OPEN_REGION };
QORV_ENUM(WORLDMAP_STATE)

class WorldMapClientManager final : public Component, public IQorvUIFocus {
  QORV_TYPE(WorldMapClientManager, Component)
 public:
  using WORLDMAP_STATE = qorv::WORLDMAP_STATE;

  // All regions and points count as unlocked until the object is destroyed or Dispose is called.
  class IgnoreUnlockRequirements {
   public:
    IgnoreUnlockRequirements();
    ~IgnoreUnlockRequirements() { Dispose(); }
    IgnoreUnlockRequirements(const IgnoreUnlockRequirements&) = delete;
    IgnoreUnlockRequirements& operator=(const IgnoreUnlockRequirements&) = delete;
    void Dispose();  // only the first call has an effect

   private:
    bool m_disposed = false;
  };

  static constexpr int32_t WORLD_00_TID = 1344760248;  // template id of the world map
  static LogSubSystem& SubSys;

  WorldMapClientManager();
  ~WorldMapClientManager() override;

  static WorldMapClientManager* Instance() { return s_instance; }  // null outside the game scene
  static bool HasInstance() { return s_instance != nullptr; }

  // --- Opening and closing ---
  void OpenMap(std::function<void()> a_callback);  // opens the map that was opened last; a_callback may be null
  RoutineHandle OpenWorldMap(bool a_refreshMeteors);
  RoutineHandle SetupRegionMap(Ref<RegionData> a_region, Ref<QorvEventMapComponentInstance> a_event);
  void ReturnToRegionMap();  // does not wait for anything to load
  void ClearCurrentRegion();
  void CloseMap();
  // Called by the back key: goes from a region to the world map, or back to the town.
  void CloseUI(bool a_force) override;
  void UpdateOpenMap();  // call this after changes to points
  void SetupWorldMapCamera();
  void SetupRegionCamera();
  void ResetCamera();
  void FitDisplay();

  // --- State ---
  WORLDMAP_STATE WorldMapState() const { return m_state; }
  bool MapIsOpen() const { return m_bMapIsOpen; }
  bool CanInteractWithWorldMap() const { return m_bMapIsOpen && !BlockMapInteraction; }
  RegionInstance* CurrentRegion() const;  // region of the open map, or of the one opened last
  WorldMap* WorldMapObject() const;
  bool LoadingMap = false;
  bool BlockMapInteraction = false;  // set by tutorials
  Event<> MapOpenedEvent;            // only raised for maps of regions
  Event<> MapClosedEvent;

  // --- Battle results, weekly counter and settings ---
  void HandlePOICompletion(int32_t a_starsAwarded, int64_t a_bestTime, int32_t a_poiID, bool a_victory);
  void GetWeeklyCounter();  // requests the counter from the server
  TimedCounter* Counter() const;
  static bool ShouldIgnoreUnlockRequirements() { return s_ignoreUnlockRequirements > 0; }
  std::string TutorialPvPLocation;
  void SetForcedPvPLocation(std::string a_location) { TutorialPvPLocation = std::move(a_location); }

  bool UnlockPopUpOn() const { return m_unlockPopUpOn; }
  float MeteorOffsetTime() const { return m_meteorOffsetTime; }  // seconds between two meteors
  int32_t POINameTID() const { return m_POINameTID; }
  int32_t POILevelRequirementTID() const { return m_POILevelRequirementTID; }
  int32_t NewPOIUnlockedTID() const { return m_newPOIUnlockedFXTID; }

  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  class Port;  // implements the simulation's WorldMapPort

  Routine PoolWorldMap();
  Routine OpenMapCR(std::function<void()> a_callback);
  Routine OpenOrReturnCR(Routine a_opening, WORLDMAP_STATE a_wanted);
  Routine OpenWorldMapCR(bool a_refreshMeteors);
  Routine SetupRegionMapCR(Ref<RegionData> a_region, Ref<QorvEventMapComponentInstance> a_event);
  Routine ReturnToRegionMapCR();
  Routine CheckSurveyCR();
  Routine CacheNameplatesCR();
  Routine WaitForTown();
  void MakeWorldMap();
  void ShowWorldMapLocation();
  void HideTown();
  void MapOpened();
  void OnOpened() { MapOpenedEvent.Raise(); }
  void OnClosed() { MapClosedEvent.Raise(); }

  static inline WorldMapClientManager* s_instance = nullptr;
  static inline int32_t s_ignoreUnlockRequirements = 0;

  // Set by the .tree file.
  Ref<SceneObject> m_mapLightObject;
  bool m_unlockPopUpOn = false;
  float m_meteorOffsetTime = 0.5f;
  int32_t m_POINameTID = 0;
  int32_t m_POILevelRequirementTID = 0;
  int32_t m_newPOIUnlockedFXTID = 0;

  WORLDMAP_STATE m_state = WORLDMAP_STATE::CLOSED;
  WORLDMAP_STATE m_lastOpenState = WORLDMAP_STATE::OPEN_WORLD;  // not changed when the map is closed
  bool m_bMapIsOpen = false;
  int32_t m_closings = 0;  // incremented when the map is closed, which cancels maps that are still opening
  std::map<int32_t, Ref<CameraLocation>> m_regionCamLoc;  // by template id of the region
  std::map<bool, Ref<CameraLocation>> m_worldCamLoc;      // by Display::IsUpright; only those used since the map opened
  Ref<RegionInstance> m_currentRegion;
  Ref<WorldMap> m_worldMapObject;
  Ref<TimedCounter> m_counter;
  bool m_isRequestingCounter = false;
};

}  // namespace qorv
