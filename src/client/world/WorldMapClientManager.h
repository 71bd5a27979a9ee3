// The map in place of the town: either the world with its regions or the map of one region. It loads them, switches the
// containers of the scene and the cameras, and knows what is open; town and HUDs open and close it, the input manager
// asks whether a tap may reach it. The town is hidden meanwhile, never unloaded.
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

  // While one is there, every region and point counts as unlocked.
  class IgnoreUnlockRequirements {
   public:
    IgnoreUnlockRequirements();
    ~IgnoreUnlockRequirements() { Dispose(); }
    IgnoreUnlockRequirements(const IgnoreUnlockRequirements&) = delete;
    IgnoreUnlockRequirements& operator=(const IgnoreUnlockRequirements&) = delete;
    void Dispose();  // counts once

   private:
    bool m_disposed = false;
  };

  static constexpr int32_t WORLD_00_TID = 1344760248;  // the scene object of the world
  static LogSubSystem& SubSys;

  WorldMapClientManager();
  ~WorldMapClientManager() override;

  static WorldMapClientManager* Instance() { return s_instance; }  // none outside of the game
  static bool HasInstance() { return s_instance != nullptr; }

  // --- Open and close ---
  void OpenMap(std::function<void()> a_callback);  // that which was open last; the callback may be none
  RoutineHandle OpenWorldMap(bool a_refreshMeteors);
  RoutineHandle SetupRegionMap(Ref<RegionData> a_region, Ref<QorvEventMapComponentInstance> a_event);
  void ReturnToRegionMap();  // at once
  void ClearCurrentRegion();
  void CloseMap();
  void CloseUI(bool a_force) override;  // the back key: one map up, or home
  void UpdateOpenMap();                 // its points have changed
  void SetupWorldMapCamera();
  void SetupRegionCamera();
  void ResetCamera();
  void FitDisplay();

  // --- What is open ---
  WORLDMAP_STATE WorldMapState() const { return m_state; }
  bool MapIsOpen() const { return m_bMapIsOpen; }
  bool CanInteractWithWorldMap() const { return m_bMapIsOpen && !BlockMapInteraction; }
  RegionInstance* CurrentRegion() const;  // of the open or last region map
  WorldMap* WorldMapObject() const;
  bool LoadingMap = false;
  bool BlockMapInteraction = false;  // by the tutorial
  Event<> MapOpenedEvent;            // a region map; the world's own opening is not told
  Event<> MapClosedEvent;

  // --- What others leave here ---
  void HandlePOICompletion(int32_t a_starsAwarded, int64_t a_bestTime, int32_t a_poiID, bool a_victory);
  void GetWeeklyCounter();  // asks the server
  TimedCounter* Counter() const;
  static bool ShouldIgnoreUnlockRequirements() { return s_ignoreUnlockRequirements > 0; }
  std::string TutorialPvPLocation;
  void SetForcedPvPLocation(std::string a_location) { TutorialPvPLocation = std::move(a_location); }

  bool UnlockPopUpOn() const { return m_unlockPopUpOn; }
  float MeteorOffsetTime() const { return m_meteorOffsetTime; }  // seconds between two strikes
  int32_t POINameTID() const { return m_POINameTID; }
  int32_t POILevelRequirementTID() const { return m_POILevelRequirementTID; }
  int32_t NewPOIUnlockedTID() const { return m_newPOIUnlockedFXTID; }

  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  class Port;  // speaks for it to the simulation

  Routine PoolWorldMap();
  Routine OpenMapCR(std::function<void()> a_callback);
  Routine OpenWorldMapCR(bool a_refreshMeteors);
  Routine SetupRegionMapCR(Ref<RegionData> a_region, Ref<QorvEventMapComponentInstance> a_event);
  Routine CacheNameplatesCR();
  Routine WaitForTown();
  void MakeWorldMap();
  void HideTown();
  void MapOpened();
  void OnOpened() { MapOpenedEvent.Raise(); }
  void OnClosed() { MapClosedEvent.Raise(); }

  static inline WorldMapClientManager* s_instance = nullptr;
  static inline int32_t s_ignoreUnlockRequirements = 0;

  // Set in the content.
  Ref<SceneObject> m_mapLightObject;
  bool m_unlockPopUpOn = false;
  float m_meteorOffsetTime = 0.5f;
  int32_t m_POINameTID = 0;
  int32_t m_POILevelRequirementTID = 0;
  int32_t m_newPOIUnlockedFXTID = 0;

  WORLDMAP_STATE m_state = WORLDMAP_STATE::CLOSED;
  WORLDMAP_STATE m_lastOpenState = WORLDMAP_STATE::OPEN_WORLD;  // closing leaves it
  bool m_bMapIsOpen = false;
  int32_t m_closings = 0;  // a map that is still opening when it is closed does not open any more
  std::map<int32_t, Ref<CameraLocation>> m_regionCamLoc;  // by region
  Ref<RegionInstance> m_currentRegion;
  Ref<WorldMap> m_worldMapObject;
  Ref<TimedCounter> m_counter;
  bool m_isRequestingCounter = false;
};

}  // namespace qorv
