// The player's periodic points of interest: which are active, how often they were attacked, and when new ones replace
// them. The server chooses them. Battles, and the response to a forced reset, also change this copy.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <utility>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/json/QorvTime.h"
#include "foundation/time/TimeSpan.h"

namespace qorv {

class MapPOITemplate;
class PeriodicPOIControllerTemplate;
class PlayerMapData;
class QSJsonReader;

class PeriodicPOIActiveState : public Object {
  QORV_TYPE(PeriodicPOIActiveState, Object)
 public:
  PeriodicPOIActiveState() = default;
  explicit PeriodicPOIActiveState(QSJsonReader& a_reader);

  bool IsNew() const { return m_attackCount < 1; }
  bool IsActive(const PeriodicPOIControllerTemplate& a_controllerTemplate) const;
  void MarkAttack() { ++m_attackCount; }
  void MarkVictory() { ++m_victoryCount; }

  int32_t m_attackCount = 0;
  int32_t m_victoryCount = 0;
};

class PeriodicPOIGroupData : public Object {
  QORV_TYPE(PeriodicPOIGroupData, Object)
 public:
  PeriodicPOIGroupData() = default;
  explicit PeriodicPOIGroupData(QSJsonReader& a_reader);

  // Points that are no longer active, the oldest first.
  const std::vector<int32_t>& InactiveHistory() const { return m_inactiveHistory; }
  bool InHistory(int32_t a_poiID) const;
  bool Active() const { return m_active; }
  void MarkInactive() { m_active = false; }
  DateTime RefreshTime() const;  // the latest possible date if there is none
  void SetRefreshTime(const DateTime& a_time) { m_refreshTime = QorvTime(a_time); }
  void InvalidateRefreshTime() { m_refreshTime.reset(); }
  void OnGroupUnlocked();  // a group that never had a point is due at once
  void AddToInactiveHistory(int32_t a_poiID, const PeriodicPOIControllerTemplate& a_controllerTemplate);

 private:
  std::vector<int32_t> m_inactiveHistory;
  std::optional<QorvTime> m_refreshTime;
  bool m_active = true;
};

// The remaining times, for display.
class PeriodicPOIControllerTimerData : public Object {
  QORV_TYPE(PeriodicPOIControllerTimerData, Object)
 public:
  TimeSpan m_replenishTimeRemaining;                                 // zero if nothing is pending
  std::vector<std::pair<int32_t, TimeSpan>> m_refreshTimeRemaining;  // by group id
};

class PeriodicPOIControllerData : public Object {
  QORV_TYPE(PeriodicPOIControllerData, Object)
 public:
  using States = std::vector<std::pair<int32_t, Ref<PeriodicPOIActiveState>>>;  // by id of the point

  PeriodicPOIControllerData();
  explicit PeriodicPOIControllerData(QSJsonReader& a_reader);
  ~PeriodicPOIControllerData() override;

  const States& ActivePOIs() const { return m_activePOIs; }
  bool IsPOIActive(int32_t a_poiID, const PeriodicPOIControllerTemplate& a_controllerTemplate) const;
  DateTime EndOf(int32_t a_poiID) const;  // when the point is replaced or starts again
  // Whether a forced reset could bring a point that is not active yet.
  bool CanActivateNewPOI(const PeriodicPOIControllerTemplate& a_controllerTemplate,
                         const PlayerMapData& a_mapData) const;
  // Call this after a battle at the point.
  void UpdatePOICompletionState(const PeriodicPOIControllerTemplate& a_controllerTemplate, int32_t a_poiID,
                                bool a_victory);
  void SetPOIInactive(int32_t a_poiID, const PeriodicPOIControllerTemplate& a_controllerTemplate,
                      bool a_updateReplenishTimer);
  // Deactivates all other points of its group.
  void SetPOIActive(int32_t a_newPOIID, const PeriodicPOIControllerTemplate& a_controllerTemplate,
                    const PlayerMapData* a_mapData);
  void ForcePOIActive(int32_t a_poiID, const PeriodicPOIControllerTemplate& a_controllerTemplate,
                      const PlayerMapData* a_mapData);
  bool SetPOIsInactiveByGroupID(int32_t a_groupID, const PeriodicPOIControllerTemplate& a_controllerTemplate);
  bool GroupNeedsReplenish(const PeriodicPOIControllerTemplate& a_controllerTemplate,
                           const MapPOITemplate& a_poiTemplate) const;
  void ResetReplenishTimer();
  Ref<PeriodicPOIControllerTimerData> GetTimerData() const;
  void HandleForceResetResponse(const PeriodicPOIControllerTemplate& a_controllerTemplate,
                                const std::vector<int32_t>& a_rerolledPOIs, const PlayerMapData* a_mapData);

  std::vector<std::pair<int32_t, Ref<PeriodicPOIGroupData>>> m_groupData;  // by group id
  std::optional<QorvTime> m_replenishTime;  // when the waiting groups get new points; empty if no group is waiting
  States m_activePOIs;
  std::vector<int32_t> m_groupsToReplenish;
  std::vector<int32_t> m_activeGroups;

 private:
  void RemoveMissing();
  PeriodicPOIGroupData* FindGroup(int32_t a_groupID) const;
  PeriodicPOIActiveState* FindState(int32_t a_poiID) const;
};

class LimitedTimePOIData : public Object {
  QORV_TYPE(LimitedTimePOIData, Object)
 public:
  using PeriodicPOIControllerTimerData = qorv::PeriodicPOIControllerTimerData;
  using ControllerStates = std::map<int32_t, Ref<PeriodicPOIControllerData>>;

  LimitedTimePOIData();
  explicit LimitedTimePOIData(QSJsonReader& a_reader);
  ~LimitedTimePOIData() override;

  void SetPeriodicPOIControllerState(ControllerStates a_newState) {
    m_periodicControllerState = std::move(a_newState);
    RemoveMissing();
  }
  const ControllerStates& PeriodicControllerState() const { return m_periodicControllerState; }
  const PeriodicPOIControllerData::States* GetActivePOIsForController(int32_t a_controllerID) const;
  Ref<PeriodicPOIControllerTimerData> GetTimerDataForController(int32_t a_controllerID) const;
  // Whether the time of some points has run out, so that the server would replace them on request.
  bool IsOverdue(int32_t a_controllerID) const;
  bool IsActivePeriodicPOI(const PeriodicPOIControllerTemplate& a_controllerTemplate, int32_t a_poiID) const;
  bool CanActivateNewPOI(const PeriodicPOIControllerTemplate& a_controllerTemplate,
                         const PlayerMapData& a_mapData) const;
  void UpdatePeriodicPOICompletionState(const PeriodicPOIControllerTemplate& a_controllerTemplate, int32_t a_poiID,
                                        bool a_victory);
  void ForcePOIActive(int32_t a_poiID, const PeriodicPOIControllerTemplate& a_controllerTemplate,
                      const PlayerMapData* a_mapData);
  void HandleForceResetPeriodicPOIControllerResponse(int32_t a_controllerID, const std::vector<int32_t>& a_rerolledPOIs,
                                                     const PlayerMapData* a_mapData);

 private:
  void RemoveMissing();
  PeriodicPOIControllerData* Find(int32_t a_controllerID) const;

  ControllerStates m_periodicControllerState;
};

}  // namespace qorv
