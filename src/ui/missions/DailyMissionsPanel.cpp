#include "ui/missions/DailyMissionsPanel.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/view/Sprite.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/MapActions.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/events/QorvEventData.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/events/ProgressNotificationManager.h"
#include "ui/hud/ResourceShowerSettings.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/missions/CollectedRewards.h"
#include "ui/missions/DailyMissionRecord.h"
#include "ui/missions/MissionsUI.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {

QORV_DESCRIBE(DailyMissionsPanel) {
  QORV_FIELDS(m_icon, m_dailyMissionsIcon, m_missionARecord, m_missionBRecord, m_missionGroupRecord, m_loadingPrompt,
              m_noDailyMissionsPrompt, m_timeRemainingObject, m_timeRemainingText, m_titleLT, m_DailyMissionsRecordTID);
}

Event<MissionInstance*> DailyMissionsPanel::OnMissionRewardCollected;
Event<bool> DailyMissionsPanel::OnHasActions;
Event<bool> DailyMissionsPanel::OnCollectingRewards;
Ref<DailyMissionsPanel> DailyMissionsPanel::sm_instance;

DailyMissionsPanel::DailyMissionsPanel() = default;
DailyMissionsPanel::~DailyMissionsPanel() = default;

DailyMissionsPanel* DailyMissionsPanel::Instance() {
  return sm_instance.Get();
}

void DailyMissionsPanel::Init(MissionsUI* a_parent) {
  m_parent = a_parent;
}

void DailyMissionsPanel::OnStarted() {
  sm_instance = this;
  UIUtils::SetActive(m_timeRemainingObject, false);
  for (const Ref<DailyMissionRecord>& row : {m_missionARecord, m_missionBRecord, m_missionGroupRecord}) {
    if (row) row->ButtonClicked.Add(this, &DailyMissionsPanel::OnRecordButtonClicked);
    UIUtils::SetActive(row, false);
  }
  Synchronise();
}
void DailyMissionsPanel::OnCreated() {
  SafeOpenUI::OnFadeInOutPeak.AddWhileRunning(this, &DailyMissionsPanel::OnOpenSafeShown);
  QorvEventData::OnDailyReset.AddWhileRunning(this, &DailyMissionsPanel::Synchronise);
}
void DailyMissionsPanel::OnEnabled() {
  if (sm_instance == this) Synchronise();  // switching to the other tab has stopped the routines
}
void DailyMissionsPanel::OnDestroyed() {
  if (sm_instance == this) sm_instance = nullptr;
  if (m_waitingForRewards) OnCollectingRewards.Raise(false);  // the response may never arrive
  if (TownHUDUI* town = Screens::TownHUD()) town->CheckForAndShowLogNotification();
}

// --- Rows ---

void DailyMissionsPanel::Synchronise() {
  m_initializeCR.Stop();
  m_initializeCR = Start(InitializeRecords());
}
Routine DailyMissionsPanel::InitializeRecords() {
  UIUtils::SetActive(m_loadingPrompt, true);
  co_await Run(DailyMissions::Synchronise());
  UIUtils::SetActive(m_loadingPrompt, false);
  RefreshRecords();
}

void DailyMissionsPanel::List(const Ref<DailyMissionRecord>& a_record, Ref<MissionInstance> a_mission) {
  if (!a_record) return;
  m_dailyMissionsRecords.push_back(a_record);
  m_missionDictionary[a_record.Get()] = std::move(a_mission);
}

void DailyMissionsPanel::RefreshRecords() {
  m_dailyMissionsRecords.clear();
  m_missionDictionary.clear();
  m_dailyMissions.clear();
  const PlayerMissionData* missions = PlayerMissionData::Current();
  if (missions) {
    for (const Ref<MissionGroupInstance>& group : missions->GetDailyMissionGroups()) ShowGroup(group);
  }
  m_updateTimeCR.Stop();
  m_updateTimeCR = Start(UpdateTimer());
  UIUtils::SetActive(m_noDailyMissionsPrompt, m_dailyMissionsRecords.empty());
}

void DailyMissionsPanel::ShowGroup(const Ref<MissionGroupInstance>& a_group) {
  m_currentMissionsGroup = a_group;
  const Ref<MissionInstance> first = a_group->GetSubMission(0);
  m_showingMissionARecord = first && DailyMissions::IsPVPDailyMission(*first);
  List(m_missionGroupRecord, a_group);
  UIUtils::SetActive(m_missionGroupRecord, true);

  UIUtils::SetActive(m_missionARecord, m_showingMissionARecord);
  if (m_showingMissionARecord && m_missionARecord) {
    m_missionARecord->UpdateView(first, false, false);
    List(m_missionARecord, first);
    m_dailyMissions.push_back(first);
  }

  const int32_t index = std::max(DailyMissions::RegionSlot(*a_group) - (m_showingMissionARecord ? 0 : 1), 0);
  const Ref<MissionInstance> region = a_group->GetSubMission(index);
  m_showingMissionBRecord = a_group->MissionCount() > 1 && region;
  UIUtils::SetActive(m_missionBRecord, m_showingMissionBRecord);
  if (m_showingMissionBRecord && m_missionBRecord) {
    m_missionBRecord->UpdateView(region, index, false, false);
    List(m_missionBRecord, region);
    m_dailyMissions.push_back(region);
  }

  if (m_missionGroupRecord) m_missionGroupRecord->UpdateView(a_group, &m_dailyMissions, index, false, true);
}

// --- Time until the next missions ---

// Returns false if the missions are shown instead of the time; a_remaining is then unchanged.
bool DailyMissionsPanel::ShowTimeRemaining(TimeSpan& a_remaining) {
  const bool isWaiting = m_currentMissionsGroup && m_currentMissionsGroup->CollectedReward();
  const DateTime end = isWaiting ? m_currentMissionsGroup->ExpirationTime() : DateTime();
  const DateTime now = TimeUtility::Server();
  const bool isCounting = isWaiting && end > now;
  UIUtils::SetActive(m_timeRemainingObject, isCounting);
  if (isCounting) {
    a_remaining = end - now;
    LocSettings::Current().FormatWithTime(m_timeRemainingText, a_remaining);
  }
  if (m_missionGroupRecord) m_missionGroupRecord->ShowSafeInfo(!isCounting);
  UIUtils::SetActive(m_missionARecord, !isCounting && m_showingMissionARecord);
  UIUtils::SetActive(m_missionBRecord, !isCounting && m_showingMissionBRecord);
  return isCounting;
}

Routine DailyMissionsPanel::UpdateTimer() {
  TimeSpan remaining;
  while (ShowTimeRemaining(remaining)) {
    // Continues one second after the next full minute.
    co_await RealSeconds(remaining.TotalMinutes() >= 1 ? static_cast<float>(remaining.Seconds() + 1) : 1);
  }
  // Both branches start this routine again.
  if (remaining > TimeSpan()) {
    Synchronise();  // a new day has begun
  } else {
    co_await Seconds(1);
    RefreshRecords();
  }
}

// --- Collecting rewards ---

void DailyMissionsPanel::OnRecordButtonClicked(DailyMissionRecord* a_record, bool a_advanceDailyMission) {
  const auto found = m_missionDictionary.find(a_record);
  if (m_waitingForRewards || found == m_missionDictionary.end()) return;
  const Ref<MissionInstance> mission = found->second;
  if (!mission->IsComplete() || mission->CollectedReward() || CollectedRewards::IsRequested(*mission)) return;
  m_waitingForRewards = true;
  OnCollectingRewards.Raise(true);
  const Ref<SafeTemplate> crate = CollectedRewards::CrateOf(*mission);
  SafeOpenUI::OpenSafePreview(CollectedRewards::KindOf(crate));
  // The panel, the row and the mission may no longer exist when the response arrives. The rewards are shown
  // nevertheless.
  CollectedRewards::Request(mission, [self = Ref(this), row = Ref(a_record), mission, crate,
                                      a_advanceDailyMission](const Ref<LootTableRewards>& a_rewards) {
    OnCollected(a_rewards, self, row, mission, crate, a_advanceDailyMission);
  });
}

static void AdvanceRegion() {
  if (const PlayerData* player = PlayerData::Current()) player->Challenges->AdvanceCurrentDailyRegionIndex();
  ServerActionManager::SendAction(New<AdvanceDailyMissionRegionAction>());
  ServerActionManager::PushActionsToVTSImmediately();  // the server has already stored that the crate is collected
  if (TownHUDUI* town = Screens::TownHUD()) town->UpdateEventButtonActiveState();
}

// The server renews the duels of a past day once their reward is collected.
static void RequestNewDuels() {
  PlayerMissionData* missions = PlayerMissionData::Current();
  const auto isOver = [](const Ref<MissionGroupInstance>& a_group) { return a_group->IsExpired(); };
  if (!missions || std::ranges::none_of(missions->GetDailyMissionGroups(), isOver)) return;
  missions->RequestSyncDailyMissions();
  if (TownHUDUI* town = Screens::TownHUD()) town->UpdatePvPButtons();
}

void DailyMissionsPanel::OnCollected(const Ref<LootTableRewards>& a_rewards, const Ref<DailyMissionsPanel>& a_panel,
                                     const Ref<DailyMissionRecord>& a_row, const Ref<MissionInstance>& a_mission,
                                     const Ref<SafeTemplate>& a_crate, bool a_advanceDailyMission) {
  if (a_rewards && a_advanceDailyMission) AdvanceRegion();
  CollectedRewards::Source source;
  if (a_row) source = {a_row->resourceEmitPoint(), a_row->resourceShowerSettings().Get()};
  const PlayerData* player = PlayerData::Current();
  const auto onClosed = [a_panel] {
    if (a_panel) a_panel->ClosedCrateRewardsCallback();
  };
  const bool isRevealed =
      CollectedRewards::Show(a_rewards, a_crate, source, player ? player->PvP->CurrentBandID() : -1, onClosed);
  if (a_rewards) OnMissionRewardCollected.Raise(a_mission.Get());
  if (!isRevealed) SafeOpenUI::CloseSafeOpen();
  if (a_row) a_row->UpdateView(a_mission, false, false);
  if (a_panel) a_panel->m_waitingForRewards = false;
  OnCollectingRewards.Raise(false);
  HasActions();
  if (a_rewards) RequestNewDuels();
}

void DailyMissionsPanel::ClosedCrateRewardsCallback() {
  SafeOpenUI::CloseSafeOpen();
  if (m_parent) m_parent->CloseUI(false);
}
void DailyMissionsPanel::OnOpenSafeShown(bool /*a_shown*/) {
  Synchronise();
}

// --- Queries of the town HUD ---

// The group also counts regions that were won on other days, so it can be complete before today's missions are.
static bool IsCrateUncollected(MissionGroupInstance& a_group) {
  const auto isCollected = [&a_group](int32_t a_index) {
    const MissionInstance* mission = a_group.GetSubMission(a_index);
    return mission && mission->CollectedReward();
  };
  return CollectedRewards::IsUncollected(a_group) && isCollected(0) && isCollected(DailyMissions::RegionSlot(a_group));
}

static bool IsMissionUncollected(const MissionGroupInstance& a_group, int32_t a_index) {
  const Ref<MissionInstance> mission = a_group.GetSubMission(a_index);
  // Repeated victories at one point of interest can complete the mission before the region's other points are won.
  return mission && CollectedRewards::IsUncollected(*mission) && DailyMissions::ProgressOf(*mission, a_index).IsDone();
}

bool DailyMissionsPanel::HasActions() {
  const PlayerMissionData* missions = PlayerMissionData::Current();
  const bool hasActions =
      missions && std::ranges::any_of(missions->GetDailyMissionGroups(), [](const auto& a_group) {
        if (IsCrateUncollected(*a_group)) return true;
        // Other missions of the group may also be complete, but the panel does not list them.
        return !a_group->CollectedReward() && (IsMissionUncollected(*a_group, 0) ||
                                               IsMissionUncollected(*a_group, DailyMissions::RegionSlot(*a_group)));
      });
  OnHasActions.Raise(hasActions);
  return hasActions;
}

void DailyMissionsPanel::GetCompletedMissions(std::vector<Ref<AchievementData>>& a_completedMissions) {
  const PlayerMissionData* missions = PlayerMissionData::Current();
  if (!missions) return;
  const PlayerMissionData::Groups& groups = missions->GetDailyMissionGroups();
  for (int32_t i = 0; i < static_cast<int32_t>(groups.size()); ++i) {
    const Ref<MissionGroupInstance>& group = groups[static_cast<size_t>(i)];
    if (IsCrateUncollected(*group)) {
      a_completedMissions.push_back(New<AchievementData>(group, false, nullptr, i));
      return;
    }
    const int32_t last = std::min(DailyMissions::RegionSlot(*group), group->MissionCount() - 1);
    for (int32_t j = 0; j <= last; ++j) {
      if (!IsMissionUncollected(*group, j)) continue;
      a_completedMissions.push_back(New<AchievementData>(group, false, group->GetSubMission(j), j));
    }
  }
}

}  // namespace qorv
