#include "simulation/economy/missions/MissionInstance.h"

#include <algorithm>

#include "foundation/json/JsonMarks.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/RewardActions.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/currency/TransactionID.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/MissionManager.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/rules/ResultList.h"
#include "simulation/game/Current.h"
#include "simulation/game/SyncedExpirationDate.h"
#include "simulation/ports/LoginPort.h"

namespace qorv {

QORV_DESCRIBE_INTERFACE(IProgressContainer) {}
QORV_DESCRIBE_ENUM(MissionInstance::MissionFlags) {
  type.In<MissionInstance>();
  QORV_MEMBERS(MissionInstance::MissionFlags, None, Completed, Collected);
}
QORV_DESCRIBE(MissionInstance) {
  type.Namespace("QorvSim.Common");
  type.Implements<IProgressContainer>();
  type.With(New<JsonOptIn>());
  type.Add("m_missionTemplateID", &Self::m_missionTemplateID).JsonName("TID").AlsoRead("m_missionTemplateID");
  type.Add("m_progress", &Self::m_progress).JsonName("PRG").AlsoRead("m_progress");
  type.Add("m_flags", &Self::m_flags).JsonName("FLG");
  type.Property("m_isCompleted", &Self::IsCompleted, &Self::SetIsCompleted).JsonReadOnly();
  type.Property("m_collected", &Self::HasBeenCollected, &Self::SetHasBeenCollected).JsonReadOnly();
}
QORV_DESCRIBE(MissionGroupInstance) {
  type.Namespace("QorvSim.Common");
  type.Add("m_subMissions", &Self::m_subMissions).JsonName("SUB").AlsoRead("m_subMissions");
  type.Add("m_expirationTime", &Self::m_expirationTime).JsonName("EXP").AlsoRead("m_expirationTime");
  type.Method("RemoveMissing", &Self::RemoveMissing).With(New<JsonAfterRead>());
}

static PlayerMissionData* Missions() {
  return PlayerMissionData::Current();
}

// --- MissionInstance ---

MissionInstance::MissionInstance(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

MissionTemplate* MissionInstance::Template() const {
  return MissionManager::Get().GetMissionTemplate(m_missionTemplateID);
}

void MissionInstance::SetProgress(int32_t a_progress) {
  const MissionTemplate* mission = Template();
  m_progress = mission ? std::min(a_progress, mission->Goal()) : a_progress;
}

int32_t MissionInstance::Goal() const {
  const MissionTemplate* mission = Template();
  return mission ? mission->Goal() : 0;
}
LocalizationText* MissionInstance::DisplayName() const {
  const MissionTemplate* mission = Template();
  return mission ? mission->DisplayName.Get() : nullptr;
}
LocalizationText* MissionInstance::Description() const {
  const MissionTemplate* mission = Template();
  return mission ? mission->Description.Get() : nullptr;
}

void MissionInstance::SetFlag(MissionFlags a_flag, bool a_value) {
  const int32_t others = int32_t(m_flags) & ~int32_t(a_flag);
  m_flags = MissionFlags(others | (a_value ? int32_t(a_flag) : 0));
}

bool MissionInstance::IsComplete() {
  const MissionTemplate* mission = Template();
  if (mission && !IsCompleted() && m_progress == mission->Goal()) MarkAsCompleted(*mission);
  return IsCompleted();
}

void MissionInstance::MarkAsCompleted(const MissionTemplate& a_template) {
  SetIsCompleted(true);
  if (!a_template.HasReward()) SetHasBeenCollected(true);
}

bool MissionInstance::CollectedReward() const {
  const MissionTemplate* mission = Template();
  return !mission || (!mission->HasReward() && m_progress >= mission->Goal()) || HasBeenCollected();
}

void MissionInstance::ProcessEvent(ServerShared::EventParticipant& a_event) {
  MissionTemplate* mission = Template();
  if (!mission) return;
  if (mission->m_results) {
    const Ref<ServerShared::EventParticipant> event = a_event.Clone();
    event->AddData(New<MissionEventData>(this));
    mission->m_results->RunResults(*event);
  }
  if (IsCompleted() || !IsComplete()) return;
  OnCompleted();
  if (Missions()) Missions()->MissionCompletedLocally = true;
}

void MissionInstance::OnCompleted() {
  if (Missions()) Missions()->RegisterCompletedSubMission(this);
}

void MissionInstance::RequestCollectReward(CollectedCallback a_callback) {
  if (!IsComplete() || CollectedReward()) {
    if (a_callback) a_callback(nullptr);
    return;
  }
  const auto action = New<CollectSubMissionAction>();
  action->m_missionTemplateID = m_missionTemplateID;
  action->m_handleID = LoginPort::Get().HandleID();
  action->OnActionProcessed = [self = Ref<MissionInstance>(this), a_callback](ServerAction&, const Value& a_result) {
    auto* rewards = a_result.GetObject<LootTableRewards>();
    if (rewards) self->GrantResponseRewards(*rewards);
    if (a_callback) a_callback(rewards);
  };
  action->IsAwaited = true;
  ServerActionManager::SendAction(action);
  ServerActionManager::PushActionsToVTSImmediately();
}

void MissionInstance::GrantResponseRewards(LootTableRewards& a_rewards) {
  SetHasBeenCollected(true);
  GameInstance* game = Current::Game();

  const auto info = PurchaseInfo::Booked(LedgerReason::Reward);
  info->templateId = static_cast<uint32_t>(m_missionTemplateID);
  info->transactionReferenceNumber = GenerateTransactionID();
  info->gameDetails = "Collecting rewards from MissionID: " + std::to_string(m_missionTemplateID);
  const auto event = New<GameEventParticipant>(game);
  event->AddData(New<LootTablePurchaseData>(info));
  for (const Ref<LootTableReward>& reward : a_rewards.Rewards) reward->Grant(*event);

  TellMissions({TownOfPlayer()}, ToldTo::Missions);
  TellMissions({New<MissionInstanceCollectedData>(Ref<MissionInstance>(this))}, ToldTo::Both);
}

void MissionInstance::SyncMissionToVTS(const CompletedMissionResponseData& a_record) {
  m_progress = a_record.Progress;
  SetIsCompleted(a_record.IsComplete);
}

void MissionInstance::AddProgressArgs(MadlibBlock& a_block) {
  a_block.AddArg("Progress", m_progress);
  a_block.AddArg("Goal", Goal());
  a_block.AddArg("ProgressDisplay", IsComplete() ? ": Complete" : ": $Progress$/$Goal$");
}

Ref<MadlibBlock> MissionInstance::GetDescriptionMadlibs() {
  const auto block = New<MadlibBlock>();
  AddProgressArgs(*block);
  return block;
}

std::string MissionInstance::GetCollectButtonText() {
  if (CollectedReward()) return "Collected";
  if (!IsComplete()) return "Not Finished";
  const MissionTemplate& mission = *Template();
  if (mission.RewardType() == MissionRewardType::Crate) return "Collect: Crate";
  return "Collect: " + std::to_string(mission.Reward()) + Value(mission.RewardType()).ToText();
}

// --- MissionGroupInstance ---

LogSubSystem& MissionGroupInstance::SubSys = LogSubSystem::Create("MissionGroupInstance", LogLevel::All);

MissionGroupInstance::MissionGroupInstance() = default;
MissionGroupInstance::~MissionGroupInstance() = default;

MissionGroupInstance::MissionGroupInstance(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

MissionGroupInstance::MissionGroupInstance(const MissionGroupTemplate& a_template,
                                           Ref<SyncedExpirationDate> a_resetTime)
    : MissionInstance(a_template.TemplateID()) {
  Reset(a_template, std::move(a_resetTime), false);
}

MissionTemplate* MissionGroupInstance::Template() const {
  return MissionManager::Get().GetMissionGroupTemplate(m_missionTemplateID);
}

MissionInstance* MissionGroupInstance::GetSubMission(int32_t a_index) const {
  return a_index >= 0 && a_index < MissionCount() ? m_subMissions[static_cast<size_t>(a_index)].Get() : nullptr;
}

LocalizationText* MissionGroupInstance::GetSubMissionDescription(int32_t a_index) const {
  if (const MissionInstance* mission = GetSubMission(a_index)) return mission->Description();
  return LocSettings::Current().Nothing();
}

Ref<MadlibBlock> MissionGroupInstance::GetSubMissionMadLibs(int32_t a_index) const {
  MissionInstance* mission = GetSubMission(a_index);
  const Ref<MadlibBlock> block = mission ? mission->GetDescriptionMadlibs() : New<MadlibBlock>();
  block->AddArg("StageNumber", std::to_string(a_index + 1));
  block->AddArg("StageDisplay", a_index + 1 == MissionCount() ? "Final Stage:" : "Stage $StageNumber$:");
  return block;
}

DateTime MissionGroupInstance::ExpirationTime() const {
  return m_expirationTime ? m_expirationTime->GetExpirationTime() : QorvTime().AsDateTime();
}

SyncedExpirationDate* MissionGroupInstance::ExperationDate() const {
  return m_expirationTime.Get();
}

void MissionGroupInstance::ResetTimer(Ref<SyncedExpirationDate> a_resetTime) {
  m_expirationTime = std::move(a_resetTime);
}

bool MissionGroupInstance::IsExpired() const {
  return !m_expirationTime || m_expirationTime->IsExpired();
}

bool MissionGroupInstance::IsTimed() const {
  return ExpirationTime() != QorvTime(QorvTime::MaxTime).AsDateTime();
}

void MissionGroupInstance::Reset(const MissionGroupTemplate& a_template, Ref<SyncedExpirationDate> a_resetTime,
                                 bool a_forceResetAll) {
  m_expirationTime = std::move(a_resetTime);
  if (MissionCount() != a_template.Count()) {
    m_subMissions.assign(static_cast<size_t>(a_template.Count()), nullptr);
  }
  for (int32_t i = 0; i < MissionCount(); ++i) {
    Ref<MissionInstance>& mission = m_subMissions[static_cast<size_t>(i)];
    if (mission && !a_forceResetAll && i != 0 && i != MissionCount() - 1) continue;
    mission = New<MissionInstance>(a_template.GetMissionTemplateID(i));
  }
  m_progress = 0;
  m_flags = MissionFlags::None;
}

void MissionGroupInstance::ProcessEvent(ServerShared::EventParticipant& a_event) {
  for (const Ref<MissionInstance>& mission : std::vector(m_subMissions)) mission->ProcessEvent(a_event);
  MissionInstance::ProcessEvent(a_event);
}

void MissionGroupInstance::OnCompleted() {
  if (Missions()) Missions()->RegisterCompletedMissionGroup(this);
}

void MissionGroupInstance::RequestCollectReward(CollectedCallback a_callback) {
  if (!IsComplete() || CollectedReward()) {
    if (a_callback) a_callback(nullptr);
    return;
  }
  ServerActionManager::SendVTSRequest(
      "MissionsAPI/RequestCollectMissionGroup",
      {{"a_missionTemplateID", Value(m_missionTemplateID)}, {"a_handleID", Value(LoginPort::Get().HandleID())}},
      [self = Ref<MissionGroupInstance>(this), a_callback](const ServerActionManager::Response* a_response) {
        const bool isDone = a_response && a_response->StatusCode == 0;
        const auto rewards = isDone ? a_response->Get<Ref<LootTableRewards>>() : nullptr;
        if (rewards) self->GrantResponseRewards(*rewards);
        if (a_callback) a_callback(rewards.Get());
      });
}

}  // namespace qorv
