#include "ui/missions/AchievementsPanel.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScrollView.h"
#include "engine/view/Sprite.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/events/ProgressNotificationManager.h"
#include "ui/hud/ResourceShowerSettings.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/missions/AchievementEntry.h"
#include "ui/missions/CollectedRewards.h"
#include "ui/missions/DailyMissions.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {

QORV_DESCRIBE(AchievementsPanel) {
  QORV_FIELDS(m_icon, m_achievementsIcon, m_rootViewGO, m_listAttachObj, m_loadingPrompt, m_noAchievementsPrompt,
              m_scrollRect, m_titleLT, m_AchievementsRecordTID);
}

LogSubSystem& AchievementsPanel::SubSys = LogSubSystem::Create("AchievementsPanel", LogLevel::All);
Event<MissionInstance*> AchievementsPanel::OnMissionRewardCollected;
Event<bool> AchievementsPanel::OnHasActions;
Event<bool> AchievementsPanel::OnShowAchievements;
Ref<AchievementsPanel> AchievementsPanel::sm_instance;

AchievementsPanel::AchievementsPanel() = default;
AchievementsPanel::~AchievementsPanel() = default;

AchievementsPanel* AchievementsPanel::Instance() {
  return sm_instance.Get();
}

void AchievementsPanel::OnStarted() {
  sm_instance = this;
  Start(InitializeRecords());
}
void AchievementsPanel::OnCreated() {
  SafeOpenUI::OnFadeInOutPeak.AddWhileRunning(this, &AchievementsPanel::OnOpenSafeShown);
}
void AchievementsPanel::OnEnabled() {
  OnShowAchievements.Raise(true);
  // Switching to the other tab has stopped the routine.
  if (sm_instance == this && m_initialSetup) Start(InitializeRecords());
}
void AchievementsPanel::OnDisabled() {
  OnShowAchievements.Raise(false);
}
void AchievementsPanel::OnDestroyed() {
  if (sm_instance == this) sm_instance = nullptr;
  if (TownHUDUI* town = Screens::TownHUD()) town->CheckForAndShowLogNotification();
}

// --- List ---

Routine AchievementsPanel::InitializeRecords() {
  UIUtils::SetActive(m_loadingPrompt, true);
  co_await Run(DailyMissions::Synchronise());
  UIUtils::SetActive(m_loadingPrompt, false);
  CreateRecords();
}

void AchievementsPanel::CreateRecords() {
  m_missions = PlayerMissionData::Current();
  if (m_missions) {
    for (const Ref<MissionGroupInstance>& group : m_missions->GetNonDailyMissionGroups()) {
      CreateMissionGroupDisplay(*group);
    }
  }
  UIUtils::SetActive(m_noAchievementsPrompt, m_achievementEntries.empty());
  if (std::exchange(m_initialSetup, false)) SortRecords();
  ScrollToTop();
}

// Rebuilds the list after the player data was reloaded. The reloaded data has new mission objects, in which rewards
// collected through the old objects would still be available.
void AchievementsPanel::RebuildList() {
  for (const Ref<AchievementEntry>& entry : std::exchange(m_achievementEntries, {})) Destroy(&entry->Owner());
  m_recordsToBeCollected.clear();
  m_missions = nullptr;
  m_waitingForRewards = false;
  m_initialSetup = true;
  Start(InitializeRecords());
}

void AchievementsPanel::CreateMissionGroupDisplay(MissionGroupInstance& a_groupInstance) {
  auto* entry =
      AssetCacher::Get().InstantiateComponent<AchievementEntry>(m_AchievementsRecordTID, m_listAttachObj.Get());
  if (!entry) return;
  entry->Owner().SetOrder(static_cast<int>(m_achievementEntries.size()));
  InitializeMissionGroupDisplay(a_groupInstance, *entry, true);
  m_achievementEntries.push_back(entry);
  entry->ButtonClicked.Add(this, &AchievementsPanel::OnRecordButtonClicked);
}

// Moves collectable missions to the top, the last of them first, and collected ones to the bottom.
void AchievementsPanel::SortRecords() {
  for (const Ref<AchievementEntry>& entry : m_achievementEntries) {
    if (entry->isComplete()) entry->Owner().MoveFirst();
    if (entry->isExhausted()) entry->Owner().MoveLast();
  }
}

void AchievementsPanel::ScrollToTop() {
  if (m_scrollRect) m_scrollRect->SetPositionY(1);
}

void AchievementsPanel::InitializeMissionGroupDisplay(MissionGroupInstance& a_groupInstance, AchievementEntry& a_record,
                                                      bool a_creating) {
  int32_t index = 0;
  const int32_t last = a_groupInstance.MissionCount() - 1;
  const auto isOver = [&](int32_t a_index) {
    MissionInstance* mission = a_groupInstance.GetSubMission(a_index);
    return !mission || (mission->IsComplete() && mission->CollectedReward());
  };
  while (index < last && isOver(index)) ++index;
  a_record.UpdateView(&a_groupInstance, index, a_creating);
}

// --- Collecting rewards ---

void AchievementsPanel::OnFrame() {
  if (m_missions && m_missions.Get() != PlayerMissionData::Current()) RebuildList();
  // The next rewards would close the crate that the player is looking at.
  if (m_waitingForRewards || m_recordsToBeCollected.empty() || SafeOpenUI::IsOpen()) return;
  const Ref<AchievementEntry> next = m_recordsToBeCollected.front();
  m_recordsToBeCollected.pop_front();
  if (next) OnRecordButtonClicked(next.Get());
}

static Ref<MissionInstance> NextToCollect(const AchievementEntry& a_entry) {
  if (!a_entry.Group()) return nullptr;
  for (const Ref<MissionInstance>& mission : a_entry.Group()->SubMissions()) {
    if (!mission || !CollectedRewards::IsUncollected(*mission)) continue;
    return CollectedRewards::IsRequested(*mission) ? nullptr : mission;
  }
  return nullptr;
}

void AchievementsPanel::OnRecordButtonClicked(AchievementEntry* a_record) {
  a_record->ShowInProgress(true);
  if (m_waitingForRewards) {
    m_recordsToBeCollected.push_back(a_record);
    return;
  }
  const Ref<MissionInstance> mission = NextToCollect(*a_record);
  if (!mission) {
    a_record->ShowInProgress(false);
    return;
  }
  m_waitingForRewards = true;
  const Ref<SafeTemplate> crate = CollectedRewards::CrateOf(*mission);
  CollectedRewards::Request(
      mission, [self = Ref(this), entry = Ref(a_record), mission, crate](const Ref<LootTableRewards>& a_rewards) {
        OnCollected(a_rewards, self, entry, mission, crate);
      });
}

void AchievementsPanel::OnCollected(const Ref<LootTableRewards>& a_rewards, const Ref<AchievementsPanel>& a_panel,
                                    const Ref<AchievementEntry>& a_entry, const Ref<MissionInstance>& a_mission,
                                    const Ref<SafeTemplate>& a_crate) {
  CollectedRewards::Source source;
  if (a_entry) source = {a_entry->resourceEmitPoint(), a_entry->resourceShowerSettings().Get()};
  const bool isRevealed = CollectedRewards::Show(a_rewards, a_crate, source, -1, &ClosedCrateRewardsCallback);
  if (a_rewards) OnMissionRewardCollected.Raise(a_mission.Get());
  if (!isRevealed) SafeOpenUI::CloseSafeOpen();
  if (a_entry) {
    InitializeMissionGroupDisplay(*a_entry->Group(), *a_entry, false);
    a_entry->ShowInProgress(false);
  }
  if (a_panel) a_panel->m_waitingForRewards = false;
  HasActions();
}

void AchievementsPanel::ClosedCrateRewardsCallback() {
  SafeOpenUI::CloseSafeOpen();
}
void AchievementsPanel::OnOpenSafeShown(bool a_shown) {
  UIUtils::SetActive(m_rootViewGO, !a_shown);
}

// --- Queries of the town HUD ---

bool AchievementsPanel::HasActions() {
  const PlayerMissionData* missions = PlayerMissionData::Current();
  const bool hasActions = missions && CollectedRewards::HasUncollected(missions->GetNonDailyMissionGroups());
  OnHasActions.Raise(hasActions);
  return hasActions;
}

void AchievementsPanel::GetCompletedMissions(std::vector<Ref<AchievementData>>& a_completedMissions) {
  const PlayerMissionData* missions = PlayerMissionData::Current();
  if (!missions) return;
  const PlayerMissionData::Groups& groups = missions->GetNonDailyMissionGroups();
  for (int32_t i = 0; i < static_cast<int32_t>(groups.size()); ++i) {
    const Ref<MissionGroupInstance>& group = groups[static_cast<size_t>(i)];
    if (CollectedRewards::IsUncollected(*group)) {
      a_completedMissions.push_back(New<AchievementData>(group, true, nullptr, i));
      return;
    }
    for (int32_t j = 0; j < group->MissionCount(); ++j) {
      const Ref<MissionInstance> mission = group->GetSubMission(j);
      if (!mission || !CollectedRewards::IsUncollected(*mission)) continue;
      a_completedMissions.push_back(New<AchievementData>(group, true, mission, j));
      break;
    }
  }
}

}  // namespace qorv
