#include "client/world/RegionInstance.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "client/ports/TownScreensPort.h"
#include "client/town/TownClientManager.h"
#include "client/world/POINode.h"
#include "client/world/RegionMap.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/RegionTemplate.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventInstance.h"
#include "simulation/world/events/QorvEventMapComponentInstance.h"
#include "ui/analytics/RateTheGame.h"
#include "ui/base/Screens.h"

namespace qorv {

QORV_DESCRIBE(RegionInstance) {
  type.Namespace("QorvSim.Common");
}

LogSubSystem& RegionInstance::SubSys = LogSubSystem::Create("RegionInstance", LogLevel::All);

RegionInstance::RegionInstance(Ref<RegionData> a_data) {
  SetData(std::move(a_data));
}
RegionInstance::~RegionInstance() = default;

void RegionInstance::SetData(Ref<RegionData> a_data) {
  m_data = std::move(a_data);
  POIDictionary.clear();
  m_lockedPOIs.clear();
  for (const Ref<MapPOIData>& point : m_data->m_pois) {
    POIDictionary[point->TemplateID()] = point;
    if (point->MeetsUnlockRequirements()) {
      NewRegionUnlocked(*point);
    } else {
      m_lockedPOIs.push_back(point->TemplateID());
    }
  }
}

// Uses the region data of the current player. Necessary after the player was reloaded, which may happen while the map
// is opening.
void RegionInstance::FollowPlayer() {
  if (EventComponent) return;  // the map of an event has its own data
  const Ref<RegionData> current = Current::Player()->Map->GetRegion(m_data->m_templateID);
  if (current && current != m_data) SetData(current);
}

RegionData* RegionInstance::Data() const {
  return m_data.Get();
}
qorv::RegionMap* RegionInstance::RegionMap() const {
  return m_regionMap.Get();
}
SceneObject* RegionInstance::MapObject() const {
  return m_regionMap ? &m_regionMap->Owner() : nullptr;
}
MapPOIData* RegionInstance::FindPOI(int32_t a_poiID) const {
  const auto found = POIDictionary.find(a_poiID);
  return found == POIDictionary.end() ? nullptr : found->second.Get();
}
POINode* RegionInstance::FindNode(int32_t a_poiID) const {
  return m_regionMap ? m_regionMap->GetPOINode(a_poiID) : nullptr;
}

// --- Map ---

Routine RegionInstance::InitMapCR() {
  const Ref<RegionInstance> self = this;  // keeps this object alive while the map is loading
  AssetCacher& cacher = AssetCacher::Get();
  const int32_t map = m_data->Template() ? m_data->Template()->m_regionPrefabTID : 0;
  if (!cacher.IsAssetCached(map)) {
    const RoutineHandle loading = Runnable::Run(cacher.CacheAssetAsync(map), "CacheRegionMap");
    co_await Done(loading);
  }
  if (m_isDestroyed) co_return;
  FollowPlayer();
  m_regionMap = cacher.InstantiateComponent<qorv::RegionMap>(map, TownClientManager::WorldMapRegionContainer.Get());
  if (!m_regionMap) co_return;
  m_regionMap->SetupMarkers(*m_data);
  ShowRequirementsForLockedPOIs();
}

void RegionInstance::UpdateMap() {
  FollowPlayer();
  const RegionTemplate* type = m_data->Template();
  if (type && type->m_mustMatchWeeklyFaction && !m_data->CheckUnlocked(*Current::Game())) {
    TownScreensPort::Get().MapButtonClicked();
    return;
  }
  CheckForNewPossibleUnlocks();
  if (m_regionMap) m_regionMap->SetupMarkers(*m_data);
  ShowRequirementsForLockedPOIs();
}

void RegionInstance::Destroy() {
  m_isDestroyed = true;
  if (m_regionMap) qorv::Destroy(&m_regionMap->Owner());
  m_regionMap = nullptr;
}

// --- Locked points ---

void RegionInstance::CheckForNewPossibleUnlocks() {
  for (const Ref<MapPOIData>& point : m_data->m_pois) {
    const auto locked = std::ranges::find(m_lockedPOIs, point->TemplateID());
    if (locked == m_lockedPOIs.end() || !point->MeetsUnlockRequirements()) continue;
    m_lockedPOIs.erase(locked);
    NewRegionUnlocked(*point);
  }
}

void RegionInstance::NewRegionUnlocked(MapPOIData& a_point) {
  if (POINode* node = FindNode(a_point.TemplateID()))
    node->DisplayLevelRequirement(a_point.RequiredTownLevelForUnlock());
  a_point.UnlockMapPOI();
}

// Shows the required town level on locked points, if at least one of the required points is completed.
void RegionInstance::ShowRequirementsForLockedPOIs() {
  const WorldMapInstance& map = *Current::Player()->Map;
  for (const int32_t id : m_lockedPOIs) {
    const MapPOIData& point = *POIDictionary[id];
    POINode* node = FindNode(id);
    const std::vector<int32_t>* required = point.RequiredPOIsForUnlock();
    if (!node || !required) continue;
    const bool isNear = std::ranges::any_of(*required, [&](int32_t a_id) {
      const MapPOIData* before = map.GetPOI(a_id);
      return before && before->IsCompleted();
    });
    if (isNear) node->DisplayLevelRequirement(point.RequiredTownLevelForUnlock());
  }
}

static bool IsOver(const QorvEventMapComponentInstance& a_map) {
  const PlayerData* player = PlayerData::Current();
  const QorvEventInstance* event =
      player && player->QorvEventData ? player->QorvEventData->FindEventInstance(a_map) : nullptr;
  return event && event->HasEventEnded();
}

bool RegionInstance::IsNextPOIOnMainline(int32_t a_poiID) const {
  if (EventComponent && IsOver(*EventComponent)) return false;
  return std::ranges::none_of(m_data->m_pois, [&](const Ref<MapPOIData>& point) {
    const std::vector<int32_t>* required = point->RequiredPOIsForUnlock();
    return point->IsAvailable && required && point->Template()->m_isMainline &&
           std::ranges::count(*required, a_poiID) > 0;
  });
}

// --- Battle results ---

int64_t RegionInstance::GetPOIHighScore(int32_t a_poiID) const {
  const POINode* node = FindNode(a_poiID);
  return node ? node->PlayerHighScore() : 0;
}
int64_t RegionInstance::GetPOIBestTime(int32_t a_poiID) const {
  const MapPOIData* point = FindPOI(a_poiID);
  return point ? point->BestTimeRemaining() : 0;
}

void RegionInstance::HandlePOICompletion(int32_t a_starsAwarded, int64_t a_bestTime, int32_t a_poiID, bool a_victory) {
  MapPOIData* point = FindPOI(a_poiID);
  if (!point) return;
  point->UpdateBestTimeRemaining(static_cast<int32_t>(a_bestTime));
  POINode* node = FindNode(a_poiID);
  if (!node) return;
  node->SetPlayerBestTime(a_bestTime);
  const bool isPeriodic = point->Template()->IsPeriodicPOI();
  if (point->HighestRewardCollected() < a_starsAwarded && !isPeriodic) {
    point->SetHighestRewardCollected(a_starsAwarded);
    node->DisplayPlayerStars(a_starsAwarded);
  }
  constexpr int32_t c_pointBeforeRating = 84;
  if (a_poiID == c_pointBeforeRating) RateTheGame::CurrentPrompt = RateTheGame::PromptLocation::RareSafeAward;
  if (!isPeriodic) return;
  for (const Ref<MapPOIData>& neighbour : m_data->m_pois) {
    const MapPOITemplate* type = neighbour->Template();
    if (!type || type->IsPeriodicPOI() || type->m_poiNode != point->Template()->m_poiNode) continue;
    if (neighbour->HighestRewardCollected() < a_starsAwarded) {
      InheritResult(*neighbour, a_starsAwarded, a_bestTime, a_victory);
    }
  }
}

// The result of a meteor also counts for the point that was hidden by it.
void RegionInstance::InheritResult(MapPOIData& a_point, int32_t a_stars, int64_t a_bestTime, bool a_victory) {
  a_point.UpdateBestTimeRemaining(static_cast<int32_t>(a_bestTime));
  a_point.SetHighestRewardCollected(a_stars);
  if (POINode* node = FindNode(a_point.TemplateID())) {
    node->DisplayPlayerStars(a_stars);
    node->SetPlayerBestTime(a_bestTime);
  }
  TellMissions(
      {New<MissionCombatEndedData>(a_stars, 0, Location::LOCATIONTYPE::SUPPLYRUN, a_point.Template()->m_debugName,
                                   a_point.TemplateID(), a_victory, m_data->m_templateID)},
      ToldTo::Both);
}

}  // namespace qorv
