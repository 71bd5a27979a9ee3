#include "simulation/economy/missions/PlayerMissionData.h"

#include <algorithm>

#include "foundation/Busy.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/MissionManager.h"
#include "simulation/economy/rules/EventParticipant.h"
#include "simulation/game/SyncedExpirationDate.h"
#include "simulation/player/PlayerData.h"

namespace qorv {

QORV_DESCRIBE(CompletedMissionResponseData) {
  QORV_FIELDS(TemplateID, Progress, IsComplete, LootRank);
}
QORV_DESCRIBE(DailyMissionGroupData) {
  QORV_FIELDS(MissionTemplateID, ResetTime, Progress, IsComplete, SubMissionData);
}
QORV_DESCRIBE(DailyMissionGroupSyncResponse) {
  QORV_FIELDS(DailyMissionData, MissionData);
}
QORV_DESCRIBE(CompletedMissionMessage) {
  QORV_FIELDS(MissionData);
}
QORV_DESCRIBE(CompletedMissionsResponse) {
  QORV_FIELDS(MissionGroupsData);
}
QORV_DESCRIBE(UpdateMissionGroupProgress) {
  QORV_FIELDS(MissionTemplateID, NewProgress);
}
QORV_DESCRIBE(PlayerMissionData) {
  type.Namespace("QorvSim.Common");
  type.Add("m_missionGroups", &Self::m_missionGroups).InJson();
  type.Add("m_dailyMissionGroups", &Self::m_dailyMissionGroups).InJson();
  type.Method("RemoveMissing", &Self::RemoveMissing).With(New<JsonAfterRead>());
}

DailyMissionGroupData::DailyMissionGroupData() = default;
DailyMissionGroupData::~DailyMissionGroupData() = default;

LogSubSystem& PlayerMissionData::SubSys = LogSubSystem::Create("PlayerMissionData", LogLevel::All);

PlayerMissionData::PlayerMissionData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

void PlayerMissionData::RemoveMissing() {
  std::erase(m_missionGroups, nullptr);
  std::erase(m_dailyMissionGroups, nullptr);
}

PlayerMissionData* PlayerMissionData::Current() {
  const PlayerData* player = PlayerData::Current();
  return player && player->Challenges ? player->Challenges->m_playerMissionData.Get() : nullptr;
}

// Iterates over copies, because results can replace the groups.
void PlayerMissionData::HandleMissionEvent(ServerShared::EventParticipant& a_event) {
  m_isProcessingDailyGroups = false;
  for (const Ref<MissionGroupInstance>& group : Groups(m_missionGroups)) group->ProcessEvent(a_event);
  m_isProcessingDailyGroups = true;
  for (const Ref<MissionGroupInstance>& group : Groups(m_dailyMissionGroups)) group->ProcessEvent(a_event);
}

MissionInstance* PlayerMissionData::GetNonDailyMissionInstance(int32_t a_templateID) {
  const PlayerMissionData* missions = Current();
  if (!missions) return nullptr;
  for (const Ref<MissionGroupInstance>& group : missions->m_missionGroups) {
    if (group->TemplateID() == a_templateID) return group.Get();
    for (const Ref<MissionInstance>& mission : group->SubMissions()) {
      if (mission->TemplateID() == a_templateID) return mission.Get();
    }
  }
  return nullptr;
}

void PlayerMissionData::RegisterCompletedSubMission(MissionInstance* a_mission) {
  if (std::ranges::find(m_updatedMissions, a_mission, &Ref<MissionInstance>::Get) == m_updatedMissions.end()) {
    m_updatedMissions.emplace_back(a_mission);
  }
}

void PlayerMissionData::RegisterCompletedMissionGroup(MissionGroupInstance* a_group) {
  if (m_isProcessingDailyGroups) RegisterCompletedSubMission(a_group);
}

Ref<MissionInstance> PlayerMissionData::GetNextUpdatedMission() {
  if (m_updatedMissions.empty()) return nullptr;
  Ref<MissionInstance> mission = std::move(m_updatedMissions.front());
  m_updatedMissions.pop_front();
  return mission;
}

bool PlayerMissionData::IsOutOfDate() const {
  return m_dailyMissionGroups.empty() || MissionCompletedLocally ||
         std::ranges::any_of(m_dailyMissionGroups, [](const Ref<MissionGroupInstance>& a_group) {
           return a_group->IsExpired() && a_group->CollectedReward();
         });
}

// Both requests reset their busy flag when the callback is destroyed, so also if no response arrives.
void PlayerMissionData::RequestSyncDailyMissions() {
  if (m_isRefreshing) return;
  const auto busy = std::make_shared<Busy>(m_isRefreshing);
  ServerActionManager::SendVTSRequest(
      "MissionsAPI/RequestSyncDailyMissionGroup", {},
      [self = Ref<PlayerMissionData>(this), busy](const ServerActionManager::Response* a_response) {
        if (!a_response || a_response->StatusCode != 0) return;
        self->ProcessDailyMissionResponseData(a_response->Get<Ref<DailyMissionGroupSyncResponse>>().Get());
      });
}

void PlayerMissionData::ProcessDailyMissionResponseData(const DailyMissionGroupSyncResponse* a_response) {
  if (!a_response) return;
  Groups groups;
  for (const Ref<DailyMissionGroupData>& data : a_response->DailyMissionData) {
    const MissionGroupTemplate* kind =
        data ? MissionManager::Get().GetMissionGroupTemplate(data->MissionTemplateID) : nullptr;
    const auto isKnown = [&data](const auto& a_group) { return a_group->TemplateID() == data->MissionTemplateID; };
    if (!kind || std::ranges::any_of(groups, isKnown)) continue;

    const auto known =
        std::ranges::find(m_dailyMissionGroups, data->MissionTemplateID, &MissionGroupInstance::TemplateID);
    Ref<MissionGroupInstance> group;
    if (known == m_dailyMissionGroups.end()) {
      group = New<MissionGroupInstance>(*kind, data->ResetTime);
    } else {
      group = *known;
      // Without a new reset time the group keeps its current one.
      if (data->ResetTime && group->ExpirationTime() != data->ResetTime->GetExpirationTime()) {
        group->Reset(*kind, data->ResetTime, false);
      }
    }
    CompletedMissionResponseData own;
    own.Progress = data->Progress;
    own.IsComplete = data->IsComplete;
    group->SyncMissionToVTS(own);
    for (const Ref<MissionInstance>& mission : group->SubMissions()) {
      const auto record = std::ranges::find_if(data->SubMissionData, [&](const auto& a_record) {
        return a_record && a_record->TemplateID == mission->TemplateID();
      });
      if (record != data->SubMissionData.end()) mission->SyncMissionToVTS(**record);
    }
    groups.push_back(std::move(group));
  }
  m_dailyMissionGroups = std::move(groups);
}

void PlayerMissionData::RequestVerifyCompletedMissions() {
  if (m_isCheckingCompletedStates) return;
  const auto busy = std::make_shared<Busy>(m_isCheckingCompletedStates);
  const auto message = New<CompletedMissionMessage>();
  const auto add = [&](MissionInstance& a_mission) {
    if (a_mission.IsComplete() && !a_mission.CollectedReward()) message->MissionData.push_back(a_mission.TemplateID());
  };
  for (const Ref<MissionGroupInstance>& group : m_missionGroups) {
    add(*group);
    for (const Ref<MissionInstance>& mission : group->SubMissions()) add(*mission);
  }
  ServerActionManager::SendVTSRequest(
      "MissionsAPI/RequestVerifyCompletedMissionProgress", {{"a_missionData", Value(message)}},
      [self = Ref<PlayerMissionData>(this), busy](const ServerActionManager::Response* a_response) {
        self->MissionCompletedLocally = false;
        if (!a_response || a_response->StatusCode != 0) return;
        const auto reply = a_response->Get<Ref<CompletedMissionsResponse>>();
        if (!reply) return;
        for (const Ref<CompletedMissionResponseData>& record : reply->MissionGroupsData) {
          MissionInstance* mission = record ? GetNonDailyMissionInstance(record->TemplateID) : nullptr;
          if (mission) mission->SyncMissionToVTS(*record);
        }
      });
}

void PlayerMissionData::CSR_ForceCompleteDailySubMissions(int32_t a_currentDailyRegionIndex) {
  const auto complete = [](MissionInstance* a_mission) {
    if (!a_mission) return;
    a_mission->SetProgress(a_mission->Goal());
    a_mission->IsComplete();
  };
  for (const Ref<MissionGroupInstance>& group : m_dailyMissionGroups) {
    complete(group->GetSubMission(0));
    complete(group->GetSubMission(a_currentDailyRegionIndex));
    complete(group.Get());
  }
}

void PlayerMissionData::CSR_ForceResetAllMissions() {
  m_missionGroups.clear();
  CSR_ResetDailyMissions();
}

void PlayerMissionData::CSR_ResetDailyMissions() {
  m_dailyMissionGroups.clear();
  ServerActionManager::SendAction(New<CSRResetDailyMissionsAction>());
}

void PlayerMissionData::CSR_ResetDailyMissionsTimer(int32_t a_minutes) {
  const auto action = New<CSRResetDailyMissionsTimerAction>();
  action->m_minutes = a_minutes;
  ServerActionManager::SendAction(action);
}

}  // namespace qorv
