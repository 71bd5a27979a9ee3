// The player's mission groups: achievements and the daily missions, which the server renews. TellMissions passes them
// the mission events.
#pragma once

#include <deque>
#include <vector>

#include "simulation/economy/missions/MissionInstance.h"

namespace qorv {

class QSJsonReader;

// --- Messages and responses of the server ---

class CompletedMissionResponseData : public Object {
  QORV_TYPE(CompletedMissionResponseData, Object)
 public:
  int32_t TemplateID = 0;
  int32_t Progress = 0;
  bool IsComplete = false;
  int32_t LootRank = 0;
};

class DailyMissionGroupData : public Object {
  QORV_TYPE(DailyMissionGroupData, Object)
 public:
  DailyMissionGroupData();
  ~DailyMissionGroupData() override;

  int32_t MissionTemplateID = 0;
  Ref<SyncedExpirationDate> ResetTime;
  int32_t Progress = 0;
  bool IsComplete = false;
  std::vector<Ref<CompletedMissionResponseData>> SubMissionData;
};

class DailyMissionGroupSyncResponse : public Object {
  QORV_TYPE(DailyMissionGroupSyncResponse, Object)
 public:
  std::vector<Ref<DailyMissionGroupData>> DailyMissionData;
  std::vector<int32_t> MissionData;
};

class CompletedMissionMessage : public Object {
  QORV_TYPE(CompletedMissionMessage, Object)
 public:
  std::vector<int32_t> MissionData;
};

class CompletedMissionsResponse : public Object {
  QORV_TYPE(CompletedMissionsResponse, Object)
 public:
  std::vector<Ref<CompletedMissionResponseData>> MissionGroupsData;
};

class UpdateMissionGroupProgress : public Object {
  QORV_TYPE(UpdateMissionGroupProgress, Object)
 public:
  int32_t MissionTemplateID = 0;
  int32_t NewProgress = 0;
};

// --- PlayerMissionData ---

class PlayerMissionData : public Object {
  QORV_TYPE(PlayerMissionData, Object)
 public:
  static LogSubSystem& SubSys;
  using Groups = std::vector<Ref<MissionGroupInstance>>;

  PlayerMissionData() = default;
  explicit PlayerMissionData(QSJsonReader& a_reader);
  static PlayerMissionData* Current();  // of the client's player; may be null

  void HandleMissionEvent(ServerShared::EventParticipant& a_event);

  const Groups& GetNonDailyMissionGroups() const { return m_missionGroups; }
  const Groups& GetDailyMissionGroups() const { return m_dailyMissionGroups; }
  const Groups& GetMissionGroups(bool a_isDaily) const { return a_isDaily ? m_dailyMissionGroups : m_missionGroups; }
  void ClearDailyMissionGroups() { m_dailyMissionGroups.clear(); }
  // Searches groups and their missions. Returns null if there is no such mission.
  static MissionInstance* GetNonDailyMissionInstance(int32_t a_templateID);

  // --- Missions completed on the client, without duplicates, oldest first ---
  void RegisterCompletedSubMission(MissionInstance* a_mission);
  void RegisterCompletedMissionGroup(MissionGroupInstance* a_group);  // ignores groups that are not daily
  int32_t UpdatedMissionCount() const { return static_cast<int32_t>(m_updatedMissions.size()); }
  Ref<MissionInstance> GetNextUpdatedMission();
  bool MissionCompletedLocally = false;  // true if a mission was completed since the last check by the server

  // --- Synchronisation with the server ---
  bool IsOutOfDate() const;
  void RequestSyncDailyMissions();
  bool IsRefreshing() const { return m_isRefreshing; }
  void ProcessDailyMissionResponseData(const DailyMissionGroupSyncResponse* a_response);
  void RequestVerifyCompletedMissions();
  bool IsCheckingCompletedStates() const { return m_isCheckingCompletedStates; }

  // --- Customer service ---
  void CSR_ForceCompleteDailySubMissions(int32_t a_currentDailyRegionIndex);
  void CSR_ForceResetAllMissions();
  void CSR_ResetDailyMissions();
  void CSR_ResetDailyMissionsTimer(int32_t a_minutes);

 private:
  void RemoveMissing();

  Groups m_missionGroups;
  Groups m_dailyMissionGroups;
  std::deque<Ref<MissionInstance>> m_updatedMissions;
  bool m_isRefreshing = false;
  bool m_isCheckingCompletedStates = false;
  bool m_isProcessingDailyGroups = false;
};

}  // namespace qorv
