#include "ui/missions/DailyMissionsAlertableItem.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/TimeUtility.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/world/events/QorvEventData.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/missions/DailyMissionRecord.h"
#include "ui/missions/DailyMissionsPanel.h"
#include "ui/widgets/QorvProgressBar.h"

namespace qorv {

QORV_DESCRIBE(DailyMissionsAlertableItem) {
  QORV_FIELDS(m_missionARecord, m_missionBRecord, m_missionGroupRecord, m_timeRemainingObject, m_timeRemainingText,
              m_animator);
}

static constexpr double c_longestWait = 100;  // days; longer times are not shown

DailyMissionsAlertableItem::DailyMissionsAlertableItem() = default;
DailyMissionsAlertableItem::~DailyMissionsAlertableItem() = default;

void DailyMissionsAlertableItem::OnCreated() {
  QorvEventData::OnDailyReset.AddWhileRunning(this, &DailyMissionsAlertableItem::Refresh);
}
void DailyMissionsAlertableItem::OnEnabled() {
  const WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  if (bar && bar->Initialized()) Refresh();
  Start(UpdateTimerCR());
}

void DailyMissionsAlertableItem::Refresh() {
  m_recordsCR.Stop();
  m_recordsCR = Start(UpdateRecords());
}
void DailyMissionsAlertableItem::PlayImpactAnimation() {
  UIUtils::SetTrigger(m_animator, "tImpact");
}

// --- Missions ---

Routine DailyMissionsAlertableItem::UpdateRecords() {
  co_await Run(DailyMissions::Synchronise());
  ShowRecords();
  DailyMissionsPanel::HasActions();  // raises OnHasActions
  UpdateTimerText();
}

void DailyMissionsAlertableItem::ShowRecords() {
  const PlayerMissionData* missions = PlayerMissionData::Current();
  m_requiredCompletedMissions.clear();
  m_currentMissionsGroup = nullptr;
  m_revealCR.Stop();
  if (missions && !missions->GetDailyMissionGroups().empty()) {
    m_currentMissionsGroup = missions->GetDailyMissionGroups().front();
  }
  if (!m_currentMissionsGroup) {
    UIUtils::SetActive(m_missionARecord, false);
    UIUtils::SetActive(m_missionBRecord, false);
    UIUtils::SetBool(m_animator, m_bCrateAvailableParam, false);
    return;
  }

  const MissionGroupInstance& group = *m_currentMissionsGroup;
  Ref<MissionInstance> missionA = group.GetSubMission(0);
  if (missionA && !DailyMissions::IsPVPDailyMission(*missionA)) missionA = nullptr;
  const int32_t index = std::max(DailyMissions::RegionSlot(group) - (missionA ? 0 : 1), 0);
  const Ref<MissionInstance> missionB = group.MissionCount() > 1 ? group.GetSubMission(index) : nullptr;
  bool isCrateReady = !group.CollectedReward();
  for (const Ref<MissionInstance>& mission : {missionA, missionB}) {
    if (!mission) continue;
    m_requiredCompletedMissions.push_back(mission);
    const bool isDone = mission->CollectedReward() || mission->IsComplete();
    isCrateReady = isCrateReady && isDone && HasCompletedMission(*mission, index);
  }
  isCrateReady = isCrateReady && AreRequiredMissionsComplete();

  if (m_missionGroupRecord) {
    m_missionGroupRecord->UpdateView(m_currentMissionsGroup, &m_requiredCompletedMissions, index, isCrateReady, false);
  }
  UIUtils::SetActive(m_missionARecord, missionA != nullptr);
  UIUtils::SetActive(m_missionBRecord, missionB != nullptr);
  if (missionA && m_missionARecord) m_missionARecord->UpdateView(missionA, false, false);
  if (missionB && m_missionBRecord) m_missionBRecord->UpdateView(missionB, index, false, false);

  UIUtils::SetBool(m_animator, m_bCrateAvailableParam, isCrateReady && AreBarsFull());
  if (isCrateReady && !AreBarsFull()) m_revealCR = Start(RevealCrateCR());
}

// False while progress is still being animated.
bool DailyMissionsAlertableItem::AreBarsFull() const {
  return std::ranges::all_of(std::array{m_missionARecord, m_missionBRecord}, [](const Ref<DailyMissionRecord>& a_row) {
    const bool isShown = a_row && a_row->Owner().Active() && a_row->Mission();
    return !isShown || !a_row->ProgressBar() || a_row->ProgressBar()->isFull();
  });
}
Routine DailyMissionsAlertableItem::RevealCrateCR() {
  co_await While([this] { return !AreBarsFull(); });
  UIUtils::SetBool(m_animator, m_bCrateAvailableParam, true);
}

bool DailyMissionsAlertableItem::HasCompletedMission(const MissionInstance& a_missionInstance, int32_t a_subIndex) {
  return DailyMissions::ProgressOf(a_missionInstance, a_subIndex).IsDone();
}
int32_t DailyMissionsAlertableItem::GetRequiredMissionsProgressCount() const {
  return static_cast<int32_t>(std::ranges::count_if(m_requiredCompletedMissions, &MissionInstance::CollectedReward));
}
bool DailyMissionsAlertableItem::AreRequiredMissionsComplete() const {
  const size_t count = m_requiredCompletedMissions.size();
  return count > 0 && GetRequiredMissionsProgressCount() == static_cast<int32_t>(count);
}

// --- Time until the next missions ---

bool DailyMissionsAlertableItem::IsWaiting() const {
  return m_currentMissionsGroup && m_currentMissionsGroup->CollectedReward() &&
         m_currentMissionsGroup->ExpirationTime() > TimeUtility::Server();
}

Routine DailyMissionsAlertableItem::UpdateTimerCR() {
  bool wasWaiting = false;
  while (true) {
    const bool isWaiting = IsWaiting();
    if (std::exchange(wasWaiting, isWaiting) && !isWaiting) Refresh();  // a new day has begun
    UpdateTimerText();
    co_await Seconds(1);
  }
}

void DailyMissionsAlertableItem::UpdateTimerText() {
  if (!IsWaiting()) {
    if (m_currentMissionsGroup) UIUtils::SetBool(m_animator, m_hasMissionsParam, true);
    if (!m_currentMissionsGroup) UIUtils::SetActive(m_timeRemainingObject, false);
    return;
  }
  UIUtils::SetBool(m_animator, m_hasMissionsParam, false);
  UIUtils::SetActive(m_missionARecord, false);  // replaced by the remaining time
  UIUtils::SetActive(m_missionBRecord, false);
  const LocSettings& texts = LocSettings::Current();
  const TimeSpan remaining = m_currentMissionsGroup->ExpirationTime() - TimeUtility::Server();
  if (remaining.TotalDays() <= c_longestWait) {
    texts.FormatWithTime(m_timeRemainingText, remaining);
  } else {
    UIUtils::SetText(m_timeRemainingText, texts.Nothing());
  }
}

}  // namespace qorv
