#include "simulation/world/LimitedTimePOIData.h"

#include <algorithm>

#include "foundation/json/JsonMarks.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Numbers.h"
#include "foundation/types/Describe.h"
#include "foundation/types/MapInOrder.h"
#include "net/TimeUtility.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/PeriodicPOIControllerTemplate.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/WorldMapManager.h"

namespace qorv {

// No code logs to these channels, but logging settings can refer to them by name.
[[maybe_unused]] static LogSubSystem& s_periodicPOIControllerDataLog =
    LogSubSystem::Create("PeriodicPOIControllerData", LogLevel::All);
[[maybe_unused]] static LogSubSystem& s_periodicPOIGroupDataLog =
    LogSubSystem::Create("PeriodicPOIGroupData", LogLevel::All);
[[maybe_unused]] static LogSubSystem& s_limitedTimePOIDataLog =
    LogSubSystem::Create("LimitedTimePOIData", LogLevel::All);

QORV_DESCRIBE(PeriodicPOIActiveState) {
  type.Add("m_attackCount", &Self::m_attackCount).JsonName("AC");
  type.Add("m_victoryCount", &Self::m_victoryCount).JsonName("VC");
}
QORV_DESCRIBE(PeriodicPOIGroupData) {
  type.Add("m_inactiveHistory", &Self::m_inactiveHistory).JsonName("IH");
  type.Add("m_refreshTime", &Self::m_refreshTime).JsonName("RFT");
}
QORV_DESCRIBE(PeriodicPOIControllerTimerData) {}
QORV_DESCRIBE(PeriodicPOIControllerData) {
  type.Add("m_groupData", &Self::m_groupData).JsonName("GD");
  type.Add("m_replenishTime", &Self::m_replenishTime).JsonName("RPT");
  type.Add("m_activePOIs", &Self::m_activePOIs).JsonName("POI");
  type.Add("m_groupsToReplenish", &Self::m_groupsToReplenish).JsonName("GTR");
  type.Add("m_activeGroups", &Self::m_activeGroups).JsonName("AG");
  type.Method("RemoveMissing", &Self::RemoveMissing).With(New<JsonAfterRead>());
}
QORV_DESCRIBE(LimitedTimePOIData) {
  type.Add("m_periodicControllerState", &Self::m_periodicControllerState).JsonName("PCS");
  type.Method("RemoveMissing", &Self::RemoveMissing).With(New<JsonAfterRead>());
}

// Registers the type, because server replies refer to it by name.
[[maybe_unused]] static const TypeInfo& s_controllerStates = TypeOf<LimitedTimePOIData::ControllerStates>();

static constexpr auto c_isMissing = [](const auto& a_entry) { return !a_entry.second; };
void PeriodicPOIControllerData::RemoveMissing() {
  std::erase_if(m_groupData, c_isMissing);
  std::erase_if(m_activePOIs, c_isMissing);
}
void LimitedTimePOIData::RemoveMissing() {
  std::erase_if(m_periodicControllerState, c_isMissing);
}

// The latest possible date.
static DateTime Never() {
  return QorvTime(QorvTime::MaxTime).AsDateTime();
}

template <class T>
static T* Lookup(const std::vector<std::pair<int32_t, Ref<T>>>& a_map, int32_t a_id) {
  const auto found = std::ranges::find(a_map, a_id, &std::pair<int32_t, Ref<T>>::first);
  return found == a_map.end() ? nullptr : found->second.Get();
}

static const MapPOITemplate* KindOf(int32_t a_poiID) {
  return WorldMapManager::Get().GetPOITemplate(a_poiID);
}

static WorldMapInstance* PlayersMap() {
  const GameInstance* game = Current::Game();
  return game && game->Player ? game->Player->Map.Get() : nullptr;
}

// --- PeriodicPOIActiveState ---

PeriodicPOIActiveState::PeriodicPOIActiveState(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

bool PeriodicPOIActiveState::IsActive(const PeriodicPOIControllerTemplate& a_controllerTemplate) const {
  if (a_controllerTemplate.m_maxAttackCount > 0 && m_attackCount >= a_controllerTemplate.m_maxAttackCount) return false;
  return a_controllerTemplate.m_maxVictoryCount < 1 || m_victoryCount < a_controllerTemplate.m_maxVictoryCount;
}

// --- PeriodicPOIGroupData ---

PeriodicPOIGroupData::PeriodicPOIGroupData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

bool PeriodicPOIGroupData::InHistory(int32_t a_poiID) const {
  return std::ranges::count(m_inactiveHistory, a_poiID) > 0;
}

DateTime PeriodicPOIGroupData::RefreshTime() const {
  return m_refreshTime ? m_refreshTime->AsDateTime() : Never();
}

void PeriodicPOIGroupData::OnGroupUnlocked() {
  if (!m_refreshTime && m_inactiveHistory.empty()) SetRefreshTime(TimeUtility::Server() - TimeSpan(1));
}

void PeriodicPOIGroupData::AddToInactiveHistory(int32_t a_poiID,
                                                const PeriodicPOIControllerTemplate& a_controllerTemplate) {
  const MapPOITemplate* kind = KindOf(a_poiID);
  const auto* others =
      kind ? WorldMapManager::Get().GetPOIsForPeriodicPOIControllerGroup(kind->m_periodicPOIControllerGroupID)
           : nullptr;
  if (!others || others->empty()) return;

  // The list of the group's points does not contain the tutorial's point. The point at the same node is recorded
  // instead.
  if (a_poiID == a_controllerTemplate.m_tutorialPOIID) {
    const auto substitute = std::ranges::find_if(*others, [&](int32_t a_id) {
      const MapPOITemplate* other = KindOf(a_id);
      return a_id != a_poiID && other && other->m_regionID == kind->m_regionID && other->m_poiNode == kind->m_poiNode;
    });
    if (substitute != others->end()) a_poiID = *substitute;
  }
  if (InHistory(a_poiID)) return;

  const size_t limit = others->size() - 1;
  if (m_inactiveHistory.size() >= limit) {
    if (a_controllerTemplate.m_fullHistoryAction == PeriodicPOIControllerTemplate::FullHistoryAction::Clear) {
      m_inactiveHistory.clear();
    }
    while (!m_inactiveHistory.empty() && m_inactiveHistory.size() >= limit) {
      m_inactiveHistory.erase(m_inactiveHistory.begin());
    }
  }
  m_inactiveHistory.push_back(a_poiID);
}

// --- PeriodicPOIControllerData ---

PeriodicPOIControllerData::PeriodicPOIControllerData() = default;
PeriodicPOIControllerData::~PeriodicPOIControllerData() = default;

PeriodicPOIControllerData::PeriodicPOIControllerData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

PeriodicPOIGroupData* PeriodicPOIControllerData::FindGroup(int32_t a_groupID) const {
  return Lookup(m_groupData, a_groupID);
}
PeriodicPOIActiveState* PeriodicPOIControllerData::FindState(int32_t a_poiID) const {
  return Lookup(m_activePOIs, a_poiID);
}

bool PeriodicPOIControllerData::IsPOIActive(int32_t a_poiID,
                                            const PeriodicPOIControllerTemplate& a_controllerTemplate) const {
  const PeriodicPOIActiveState* state = FindState(a_poiID);
  return state && state->IsActive(a_controllerTemplate);
}

void PeriodicPOIControllerData::UpdatePOICompletionState(const PeriodicPOIControllerTemplate& a_controllerTemplate,
                                                         int32_t a_poiID, bool a_victory) {
  PeriodicPOIActiveState* state = FindState(a_poiID);
  if (!state) return;
  state->MarkAttack();
  if (a_victory) state->MarkVictory();
  const bool isTutorial =
      a_controllerTemplate.m_requiredTutorialID > 0 && a_poiID == a_controllerTemplate.m_tutorialPOIID;
  if (isTutorial || !state->IsActive(a_controllerTemplate)) SetPOIInactive(a_poiID, a_controllerTemplate, true);
}

DateTime PeriodicPOIControllerData::EndOf(int32_t a_poiID) const {
  const MapPOITemplate* kind = KindOf(a_poiID);
  const PeriodicPOIGroupData* group = kind ? FindGroup(kind->m_periodicPOIControllerGroupID) : nullptr;
  return group ? group->RefreshTime() : DateTime();
}

bool PeriodicPOIControllerData::CanActivateNewPOI(const PeriodicPOIControllerTemplate& a_controllerTemplate,
                                                  const PlayerMapData& a_mapData) const {
  return std::ranges::any_of(m_activeGroups, [&](int32_t a_group) {
    const WorldMapManager::Ids* points = WorldMapManager::Get().GetPOIsForPeriodicPOIControllerGroup(a_group);
    return points && std::ranges::any_of(*points, [&](int32_t a_poi) {
             const RegionData* region = a_mapData.LookupRegionByID(KindOf(a_poi)->m_regionID);
             return region && region->IsUnlocked() && !IsPOIActive(a_poi, a_controllerTemplate);
           });
  });
}

void PeriodicPOIControllerData::SetPOIInactive(int32_t a_poiID,
                                               const PeriodicPOIControllerTemplate& a_controllerTemplate,
                                               bool a_updateReplenishTimer) {
  const MapPOITemplate* kind = KindOf(a_poiID);
  if (!kind) return;
  if (PeriodicPOIGroupData* group = FindGroup(kind->m_periodicPOIControllerGroupID)) {
    group->AddToInactiveHistory(a_poiID, a_controllerTemplate);
    group->InvalidateRefreshTime();
  }
  std::erase_if(m_activePOIs, [&](const auto& a_entry) { return a_entry.first == a_poiID; });
  if (a_updateReplenishTimer && GroupNeedsReplenish(a_controllerTemplate, *kind)) {
    m_groupsToReplenish.push_back(kind->m_periodicPOIControllerGroupID);
    if (!m_replenishTime) m_replenishTime = QorvTime(TimeUtility::Server() + a_controllerTemplate.ReplenishTime());
  }
  if (WorldMapInstance* map = PlayersMap()) map->RemovePeriodicPOI(a_poiID);
}

bool PeriodicPOIControllerData::GroupNeedsReplenish(const PeriodicPOIControllerTemplate& a_controllerTemplate,
                                                    const MapPOITemplate& a_poiTemplate) const {
  const int32_t group = a_poiTemplate.m_periodicPOIControllerGroupID;
  return a_poiTemplate.m_templateID == a_controllerTemplate.m_tutorialPOIID ||
         (std::ranges::count(m_activeGroups, group) > 0 && std::ranges::count(m_groupsToReplenish, group) == 0);
}

void PeriodicPOIControllerData::SetPOIActive(int32_t a_newPOIID,
                                             const PeriodicPOIControllerTemplate& a_controllerTemplate,
                                             const PlayerMapData* a_mapData) {
  const MapPOITemplate* kind = KindOf(a_newPOIID);
  if (!kind) return;
  SetPOIsInactiveByGroupID(kind->m_periodicPOIControllerGroupID, a_controllerTemplate);
  std::erase_if(m_activePOIs, [&](const auto& a_entry) { return a_entry.first == a_newPOIID; });
  m_activePOIs.emplace_back(a_newPOIID, New<PeriodicPOIActiveState>());
  if (PeriodicPOIGroupData* group = FindGroup(kind->m_periodicPOIControllerGroupID)) {
    group->SetRefreshTime(TimeUtility::Server() + a_controllerTemplate.RefreshTime());
  }
  if (MapPOIData* poi = a_mapData ? a_mapData->LookupPOIByID(a_newPOIID) : nullptr) poi->ResetPeriodicPOIState();
  if (WorldMapInstance* map = PlayersMap()) map->PeriodicPOIAdded(a_newPOIID, true);
}

void PeriodicPOIControllerData::ForcePOIActive(int32_t a_poiID,
                                               const PeriodicPOIControllerTemplate& a_controllerTemplate,
                                               const PlayerMapData* a_mapData) {
  std::erase_if(m_activePOIs, [&](const auto& a_entry) { return a_entry.first == a_poiID; });
  SetPOIActive(a_poiID, a_controllerTemplate, a_mapData);
}

bool PeriodicPOIControllerData::SetPOIsInactiveByGroupID(int32_t a_groupID,
                                                         const PeriodicPOIControllerTemplate& a_controllerTemplate) {
  std::vector<int32_t> ids;
  for (const auto& [id, state] : m_activePOIs) {
    const MapPOITemplate* kind = KindOf(id);
    if (kind && kind->m_periodicPOIControllerGroupID == a_groupID) ids.push_back(id);
  }
  for (const int32_t id : ids) SetPOIInactive(id, a_controllerTemplate, false);
  return !ids.empty();
}

void PeriodicPOIControllerData::ResetReplenishTimer() {
  m_groupsToReplenish.clear();
  m_replenishTime.reset();
}

Ref<PeriodicPOIControllerTimerData> PeriodicPOIControllerData::GetTimerData() const {
  const auto timers = New<PeriodicPOIControllerTimerData>();
  const DateTime now = TimeUtility::Server();
  if (m_replenishTime) timers->m_replenishTimeRemaining = m_replenishTime->AsDateTime() - now;
  for (const auto& [id, group] : m_groupData) {
    if (group->RefreshTime() != Never()) {
      timers->m_refreshTimeRemaining.emplace_back(id, group->RefreshTime() - now);
    }
  }
  return timers;
}

void PeriodicPOIControllerData::HandleForceResetResponse(const PeriodicPOIControllerTemplate& a_controllerTemplate,
                                                         const std::vector<int32_t>& a_rerolledPOIs,
                                                         const PlayerMapData* a_mapData) {
  ResetReplenishTimer();
  for (const int32_t id : a_rerolledPOIs) SetPOIActive(id, a_controllerTemplate, a_mapData);
}

// --- LimitedTimePOIData ---

LimitedTimePOIData::LimitedTimePOIData() = default;
LimitedTimePOIData::~LimitedTimePOIData() = default;

LimitedTimePOIData::LimitedTimePOIData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

PeriodicPOIControllerData* LimitedTimePOIData::Find(int32_t a_controllerID) const {
  const auto found = m_periodicControllerState.find(a_controllerID);
  return found == m_periodicControllerState.end() ? nullptr : found->second.Get();
}

const PeriodicPOIControllerData::States* LimitedTimePOIData::GetActivePOIsForController(int32_t a_controllerID) const {
  const PeriodicPOIControllerData* data = Find(a_controllerID);
  return data ? &data->ActivePOIs() : nullptr;
}

Ref<PeriodicPOIControllerTimerData> LimitedTimePOIData::GetTimerDataForController(int32_t a_controllerID) const {
  const PeriodicPOIControllerData* data = Find(a_controllerID);
  return data ? data->GetTimerData() : nullptr;
}

bool LimitedTimePOIData::IsOverdue(int32_t a_controllerID) const {
  const Ref<PeriodicPOIControllerTimerData> timers = GetTimerDataForController(a_controllerID);
  return timers &&
         (timers->m_replenishTimeRemaining < TimeSpan() ||
          std::ranges::any_of(
              timers->m_refreshTimeRemaining, [](const auto& a_entry) { return a_entry.second < TimeSpan(); }));
}

bool LimitedTimePOIData::IsActivePeriodicPOI(const PeriodicPOIControllerTemplate& a_controllerTemplate,
                                             int32_t a_poiID) const {
  const PeriodicPOIControllerData* data = Find(a_controllerTemplate.m_templateID);
  return data && data->IsPOIActive(a_poiID, a_controllerTemplate);
}

bool LimitedTimePOIData::CanActivateNewPOI(const PeriodicPOIControllerTemplate& a_controllerTemplate,
                                           const PlayerMapData& a_mapData) const {
  const PeriodicPOIControllerData* data = Find(a_controllerTemplate.m_templateID);
  return data && data->CanActivateNewPOI(a_controllerTemplate, a_mapData);
}

void LimitedTimePOIData::UpdatePeriodicPOICompletionState(const PeriodicPOIControllerTemplate& a_controllerTemplate,
                                                          int32_t a_poiID, bool a_victory) {
  PeriodicPOIControllerData* data = Find(a_controllerTemplate.m_templateID);
  if (data) data->UpdatePOICompletionState(a_controllerTemplate, a_poiID, a_victory);
}

void LimitedTimePOIData::ForcePOIActive(int32_t a_poiID, const PeriodicPOIControllerTemplate& a_controllerTemplate,
                                        const PlayerMapData* a_mapData) {
  PeriodicPOIControllerData* data = Find(a_controllerTemplate.m_templateID);
  if (data) data->ForcePOIActive(a_poiID, a_controllerTemplate, a_mapData);
}

void LimitedTimePOIData::HandleForceResetPeriodicPOIControllerResponse(int32_t a_controllerID,
                                                                       const std::vector<int32_t>& a_rerolledPOIs,
                                                                       const PlayerMapData* a_mapData) {
  PeriodicPOIControllerData* data = Find(a_controllerID);
  const PeriodicPOIControllerTemplate* controller = WorldMapManager::Get().GetPeriodicPOIController(a_controllerID);
  if (data && controller) data->HandleForceResetResponse(*controller, a_rerolledPOIs, a_mapData);
}

}  // namespace qorv
