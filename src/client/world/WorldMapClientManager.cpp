#include "client/world/WorldMapClientManager.h"

#include "client/NotBuilt.h"
#include "client/start/QorvSimClient.h"
#include "client/world/RegionInstance.h"
#include "client/world/WorldMap.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "platform/timers/TimedCounter.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/WorldMapInstance.h"

namespace qorv {

QORV_DESCRIBE(WorldMapClientManager) {
  type.Add("m_mapLightObject", &Self::m_mapLightObject);
  type.Add("m_unlockPopUpOn", &Self::m_unlockPopUpOn);
  type.Add("m_meteorOffsetTime", &Self::m_meteorOffsetTime);
  type.Add("m_POINameTID", &Self::m_POINameTID);
  type.Add("m_POILevelRequirementTID", &Self::m_POILevelRequirementTID);
  type.Add("m_newPOIUnlockedFXTID", &Self::m_newPOIUnlockedFXTID);
}

LogSubSystem& WorldMapClientManager::SubSys = LogSubSystem::Create("WorldMapClientManager", LogLevel::All);

WorldMapClientManager::WorldMapClientManager() = default;
WorldMapClientManager::~WorldMapClientManager() = default;

WorldMapClientManager::IgnoreUnlockRequirements::IgnoreUnlockRequirements() {
  ++s_ignoreUnlockRequirements;
}
void WorldMapClientManager::IgnoreUnlockRequirements::Dispose() {
  if (!std::exchange(m_disposed, true)) --s_ignoreUnlockRequirements;
}

void WorldMapClientManager::OpenMap(std::function<void()> /*a_callback*/) {
  NotBuilt("WorldMapClientManager::OpenMap");
}
RoutineHandle WorldMapClientManager::OpenWorldMap(bool /*a_refreshMeteors*/) {
  NotBuilt("WorldMapClientManager::OpenWorldMap");
}
RoutineHandle WorldMapClientManager::SetupRegionMap(Ref<RegionData> /*a_region*/,
                                                    Ref<QorvEventMapComponentInstance> /*a_event*/) {
  NotBuilt("WorldMapClientManager::SetupRegionMap");
}
void WorldMapClientManager::ReturnToRegionMap() {
  NotBuilt("WorldMapClientManager::ReturnToRegionMap");
}
void WorldMapClientManager::ClearCurrentRegion() {
  NotBuilt("WorldMapClientManager::ClearCurrentRegion");
}
void WorldMapClientManager::CloseMap() {
  NotBuilt("WorldMapClientManager::CloseMap");
}
void WorldMapClientManager::CloseUI(bool /*a_force*/) {
  NotBuilt("WorldMapClientManager::CloseUI");
}
void WorldMapClientManager::SetupWorldMapCamera() {
  NotBuilt("WorldMapClientManager::SetupWorldMapCamera");
}
void WorldMapClientManager::SetupRegionCamera() {
  NotBuilt("WorldMapClientManager::SetupRegionCamera");
}
void WorldMapClientManager::ResetCamera() {
  NotBuilt("WorldMapClientManager::ResetCamera");
}

RegionInstance* WorldMapClientManager::CurrentRegion() const {
  return m_currentRegion.Get();
}
WorldMap* WorldMapClientManager::WorldMapObject() const {
  return m_worldMapObject.Get();
}

void WorldMapClientManager::HandlePOICompletion(int32_t /*a_starsAwarded*/, int64_t /*a_bestTime*/, int32_t /*a_poiID*/,
                                                bool /*a_victory*/) {
  NotBuilt("WorldMapClientManager::HandlePOICompletion");
}
void WorldMapClientManager::GetWeeklyCounter() {
  if (m_isAskingForCounter) return;
  m_isAskingForCounter = true;
  ServerActionManager::Options options;
  options.waitForActions = false;
  options.onFail = [self = Ref<Self>(this)] {
    if (self) self->m_isAskingForCounter = false;
  };
  ServerActionManager::SendVTSRequest(
      "WeeklyCounterLog/GetWeeklyCounter", {},
      [self = Ref<Self>(this)](const ServerActionManager::Response* a_response) {
        if (!self) return;
        self->m_isAskingForCounter = false;
        const auto counter = a_response ? a_response->Get<Ref<TimedCounter>>() : nullptr;
        if (!counter) return;
        self->m_counter = counter;
        const GameInstance* game = QorvSimClient::Game();
        if (game && game->Player && game->Player->Map) game->Player->Map->SetWeeklyFaction(counter);
      },
      std::move(options));
}
TimedCounter* WorldMapClientManager::Counter() const {
  return m_counter.Get();
}

}  // namespace qorv
