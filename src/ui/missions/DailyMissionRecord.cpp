#include "ui/missions/DailyMissionRecord.h"

#include <algorithm>
#include <utility>

#include "client/camera/QorvSimCamera.h"
#include "client/start/LoadTimer.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "engine/view/Sprite.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "platform/tasks/Runnable.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/missions/MissionTemplate.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/WorldMapInstance.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/hud/ResourceShower.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/missions/DailyMissionsAlertableItem.h"
#include "ui/missions/DailyMissionsPanel.h"
#include "ui/ranks/RankIconPanel.h"
#include "ui/safes/SafeContents.h"
#include "ui/safes/SafeSlot.h"
#include "ui/widgets/QorvProgressBar.h"

namespace qorv {

QORV_DESCRIBE_ENUM(DailyMissionRecord::AR_STATE) {
  type.In<DailyMissionRecord>();
  QORV_MEMBERS(DailyMissionRecord::AR_STATE, INCOMPLETE, READY_TO_COLLECT, EXHAUSTED);
}
QORV_DESCRIBE(DailyMissionRecord) {
  QORV_FIELDS(m_Icon, m_showRewardBeforeComplete, m_generatePvEProgressShower, m_generatePvPProgressShower, m_Title,
              m_Description, m_pvpRankIcon, m_goToMissionLocationButton, m_CollectButton, m_rewardImage,
              m_placeHolderRewardImage, m_resourceEmitPoint, m_resourceShowerSettings, m_progressBar, m_safeInfo,
              m_region1Icon, m_region2Icon, m_region3Icon, m_region4Icon, m_region5Icon, m_meteorsIcon);
  QORV_METHODS(OnButtonClicked, OnSafeInfoClosed, OpenPvPBrochure, OpenPvERegion);
}

static constexpr int32_t c_meteorMission = 1013;
static constexpr float c_widestSmallIcon = 75;

DailyMissionRecord::DailyMissionRecord() = default;
DailyMissionRecord::~DailyMissionRecord() = default;

void DailyMissionRecord::OnStarted() {
  DailyMissionsPanel::OnCollectingRewards.Add(this, &DailyMissionRecord::CollectingRewards);
}
void DailyMissionRecord::OnDestroyed() {
  if (m_safeInfoGO) Destroy(m_safeInfoGO);
}

// --- Content ---

void DailyMissionRecord::UpdateView(Ref<MissionInstance> a_missionInstance, bool a_forceShowRewardImage,
                                    bool a_advanceDailyMission) {
  UpdateView(std::move(a_missionInstance), nullptr, m_subMissionIndex, a_forceShowRewardImage, a_advanceDailyMission);
}
void DailyMissionRecord::UpdateView(Ref<MissionInstance> a_missionInstance, int32_t a_subMissionIndex,
                                    bool a_forceShowRewardImage, bool a_advanceDailyMission) {
  UpdateView(std::move(a_missionInstance), nullptr, a_subMissionIndex, a_forceShowRewardImage, a_advanceDailyMission);
}
void DailyMissionRecord::UpdateView(Ref<MissionInstance> a_missionInstance, const Missions* a_requiredCompletedMissions,
                                    int32_t a_subMissionIndex, bool a_forceShowRewardImage,
                                    bool a_advanceDailyMission) {
  if (!a_missionInstance) return;
  m_hasRequiredMissions = a_requiredCompletedMissions != nullptr;
  m_requiredCompletedMissions = a_requiredCompletedMissions ? *a_requiredCompletedMissions : Missions();
  m_missionInstance = std::move(a_missionInstance);
  m_advanceDailyMission = a_advanceDailyMission;
  m_subMissionIndex = a_subMissionIndex;
  if (m_index != m_missionInstance->TemplateID()) ForgetProgress();
  m_index = m_missionInstance->TemplateID();

  UIUtils::SetText(m_Title, m_missionInstance->DisplayName());
  UIUtils::SetText(m_Description, m_missionInstance->Description(), m_missionInstance->GetDescriptionMadlibs());
  ShowIcon();
  ShowSafe();

  const bool isComplete = m_hasRequiredMissions ? AreRequiredMissionsComplete() : m_missionInstance->IsComplete();
  const bool isReached = HasCompletedMission(*m_missionInstance);
  const bool isCollected = isComplete && isReached && m_missionInstance->CollectedReward();
  // The text of the group asks to collect the other rewards.
  UIUtils::SetActive(m_Description, !(isCollected && m_hasRequiredMissions));
  if (isCollected) {
    SetCollected();
  } else if (a_forceShowRewardImage || (isComplete && isReached)) {
    SetComplete();
  } else {
    SetIncomplete();
  }
}

void DailyMissionRecord::ShowIcon() {
  if (!m_Icon) return;
  const Ref<Sprite> regions[] = {m_region1Icon, m_region2Icon, m_region3Icon, m_region4Icon, m_region5Icon};
  const int32_t region = DailyMissions::RegionIndexOf(*m_missionInstance);
  if (region >= 0) m_Icon->SetSprite(regions[region]);
  if (m_index == c_meteorMission) m_Icon->SetSprite(m_meteorsIcon);
}

void DailyMissionRecord::ShowSafe() {
  const MissionTemplate* mission = m_missionInstance->Template();
  SafeTemplate* safe = mission ? SafeManager::Find(mission->Reward()) : nullptr;
  // The placeholder shows the same safe, but faded.
  for (const Ref<Picture>& image : {m_rewardImage, m_placeHolderRewardImage}) {
    if (!image || !safe) continue;
    const ScreenRect* rect = image->Owner().Rect();
    const bool isLarge = rect && rect->Size().x > c_widestSmallIcon;
    SpriteDisplayData::UpdateImage(image, isLarge ? safe->GetIcon() : safe->GetSmallIcon());
  }
  if (!m_safeInfo) return;
  LootAmountsTemplate* amounts = safe ? SafeContents::AmountsOf(*safe) : nullptr;
  if (amounts) {
    m_safeInfo->SetupInfoPanel(*safe, *amounts, false);
  } else {
    ShowSafeInfo(false);
  }
}

void DailyMissionRecord::ShowReward(bool a_isShown) {
  UIUtils::SetActive(m_rewardImage, a_isShown);
  UIUtils::SetActive(m_placeHolderRewardImage, !a_isShown);
}
void DailyMissionRecord::ShowRank() {
  if (!m_pvpRankIcon) return;
  const PlayerData* player = PlayerData::Current();
  UIUtils::SetActive(m_pvpRankIcon, IsCrateReward());
  if (IsCrateReward() && player) m_pvpRankIcon->Init(*player->PvP, Enums::SURVIVALREWARDBAND::NONE);
}

void DailyMissionRecord::SetCollected() {
  m_state = AR_STATE::EXHAUSTED;
  UIUtils::SetActive(m_CollectButton, false);
  UIUtils::SetActive(m_progressBar, true);
  SetProgress();
  ShowReward(false);
  UIUtils::SetActive(m_pvpRankIcon, false);
}
void DailyMissionRecord::SetComplete() {
  if (m_collectingReward) return;
  UIUtils::SetEnabled(m_Icon, true);
  ShowReward(true);
  ShowRank();
  if (m_state == AR_STATE::READY_TO_COLLECT) return;
  m_state = AR_STATE::READY_TO_COLLECT;
  UIUtils::SetActive(m_CollectButton, true);
  UIUtils::SetInteractive(m_CollectButton, true);
  UIUtils::SetActive(m_progressBar, true);
  SetProgress();
}
void DailyMissionRecord::SetIncomplete() {
  UIUtils::SetEnabled(m_Icon, m_showRewardBeforeComplete);
  ShowReward(false);
  m_state = AR_STATE::INCOMPLETE;
  UIUtils::SetActive(m_CollectButton, true);
  UIUtils::SetInteractive(m_CollectButton, false);
  UIUtils::SetActive(m_progressBar, true);
  SetProgress();
  ShowRank();
}

void DailyMissionRecord::CollectingRewards(bool a_collecting) {
  m_collectingReward = a_collecting;
  const bool isComplete =
      m_hasRequiredMissions ? AreRequiredMissionsComplete() : m_missionInstance && m_missionInstance->IsComplete();
  UIUtils::SetInteractive(m_CollectButton, isComplete && !a_collecting);
}
void DailyMissionRecord::ShowSafeInfo(bool a_value) {
  UIUtils::SetActive(m_safeInfo, a_value);
}
void DailyMissionRecord::OnSafeInfoClosed() {
  UIUtils::SetActive(m_safeInfoGO, false);
}
void DailyMissionRecord::OnButtonClicked() {
  ButtonClicked.Raise(this, m_advanceDailyMission);
  UIUtils::SetInteractive(m_CollectButton, false);
}

// --- Queries ---

bool DailyMissionRecord::IsCrateReward() const {
  const MissionTemplate* mission = m_missionInstance ? m_missionInstance->Template() : nullptr;
  return mission && mission->RewardType() == MissionRewardType::Crate;
}
Ref<Sprite> DailyMissionRecord::Icon() const {
  return m_Icon ? m_Icon->GetSprite() : nullptr;
}
Vector3 DailyMissionRecord::rewardPosition() const {
  return m_rewardImage ? m_rewardImage->Owner().Position() : Owner().Position();
}
Vector3 DailyMissionRecord::resourceEmitPoint() const {
  return m_resourceEmitPoint ? m_resourceEmitPoint->Position() : Owner().Position();
}
bool DailyMissionRecord::HasCompletedMission(const MissionInstance& a_mission) const {
  return DailyMissions::ProgressOf(a_mission, m_subMissionIndex).IsDone();
}
int32_t DailyMissionRecord::GetRequiredMissionsProgressCount() const {
  return static_cast<int32_t>(std::ranges::count_if(m_requiredCompletedMissions, [this](const auto& a_mission) {
    return (a_mission->CollectedReward() || a_mission->IsComplete()) && HasCompletedMission(*a_mission);
  }));
}
bool DailyMissionRecord::AreRequiredMissionsComplete() const {
  // Collecting the crate hides the other missions until they are renewed, so their rewards must be collected first.
  const size_t count = m_requiredCompletedMissions.size();
  return count > 0 && GetRequiredMissionsProgressCount() == static_cast<int32_t>(count) &&
         std::ranges::all_of(m_requiredCompletedMissions, &MissionInstance::CollectedReward);
}

// --- Progress animation ---

// Resets the progress when the row shows another mission, so that the difference is not animated as a gain.
void DailyMissionRecord::ForgetProgress() {
  m_progressInitComplete = false;
  m_generateShowerOnEnable = false;
  m_reservedProgressAmt = 0;
}

void DailyMissionRecord::SetProgress() {
  if (m_hasRequiredMissions) {
    const auto count = static_cast<int32_t>(m_requiredCompletedMissions.size());
    if (m_progressBar) m_progressBar->UpdateProgressBar(GetRequiredMissionsProgressCount(), count, false);
    return;
  }
  const auto [progress, goal] = DailyMissions::ProgressOf(*m_missionInstance, m_subMissionIndex);
  if (progress < m_currentProgress) ForgetProgress();  // a new day has begun
  if (m_reservedProgressAmt >= 1) return;              // the flying icons will update the bar
  const bool showsGains = m_generatePvEProgressShower || m_generatePvPProgressShower;
  if (m_progressInitComplete && showsGains && progress > m_currentProgress) {
    m_generateShowerOnEnable = true;
    m_reservedProgressAmt = progress - m_currentProgress;
    if (Running()) Start(ShowerCR());
  }
  m_currentProgress = progress;
  m_currentGoal = goal;
  m_progressInitComplete = true;
  if (m_progressBar) m_progressBar->UpdateProgressBar(progress - m_reservedProgressAmt, goal, false);
  UIUtils::SetActive(m_goToMissionLocationButton, progress < goal);
}

void DailyMissionRecord::OnEnabled() {
  if (m_generateShowerOnEnable) Start(ShowerCR());
}

Routine DailyMissionRecord::ShowerCR() {
  co_await While([] { return !LoadingScreen::IsHidden(); });
  // If the row is hidden before this point, the animation plays the next time it is shown.
  m_generateShowerOnEnable = false;
  MainUICanvas* canvas = MainUICanvas::Instance();
  const SceneObject* start = ShowerStart();
  auto* shower =
      start && m_progressBar && m_Icon
          ? canvas->LoadAndInstantiateTIDNotOffset<ResourceShower>(GameSettings::Screens().GameObjectShowerTID())
          : nullptr;
  if (!shower) {
    AnimateFinalIncrement();
    co_return;
  }
  shower->Owner().SetPosition(start->Position());
  const Ref<DailyMissionRecord> self = this;  // the row may be destroyed before the icons arrive
  const auto onParticle = [self] {
    if (self) self->AnimateSingleIncrement();
  };
  const auto onFinalParticle = [self] {
    if (self) self->AnimateFinalIncrement();
  };
  SceneObject* icon = SceneObject::Clone(m_Icon->Owner());
  icon->Rect()->SetAt({0, 0});
  shower->Init(&m_progressBar->Owner(), icon, m_reservedProgressAmt, m_resourceShowerSettings.Get(), nullptr,
               onParticle, onFinalParticle);
}

SceneObject* DailyMissionRecord::ShowerStart() const {
  MainUICanvas* canvas = MainUICanvas::Instance();
  const UIPrefab* island = m_generatePvPProgressShower && UIManager::HasInstance()
                               ? UIManager::Instance()->GetUI(WorldMap_RegionObject::PVPREGION_PANEL_TID)
                               : nullptr;
  if (island) return &island->Owner();
  return canvas ? canvas->FullScreenTransform() : nullptr;
}

void DailyMissionRecord::AnimateSingleIncrement() {
  m_reservedProgressAmt = std::max(m_reservedProgressAmt - 1, 0);
  if (m_progressBar) m_progressBar->IncrementProgressBarBy(1, true);
  const TownHUDUI* town = Screens::TownHUD();
  if (town && town->DailyMissionsItem()) town->DailyMissionsItem()->PlayImpactAnimation();
}
void DailyMissionRecord::AnimateFinalIncrement() {
  m_reservedProgressAmt = 0;
  if (m_progressBar) m_progressBar->UpdateProgressBar(m_currentProgress, m_currentGoal, false);
}

// --- Opening the mission's location ---

void DailyMissionRecord::CloseMissions() {
  if (UIManager::HasInstance()) UIManager::Instance()->CloseUI(GameSettings::Screens().MissionsUITID());
}

void DailyMissionRecord::OpenPvPBrochure() {
  TownHUDUI* town = Screens::TownHUD();
  if (!town) return;
  town->ShowWorldMap();
  CloseMissions();
  town->OpenPvPBrochureOnLoadComplete();
}

void DailyMissionRecord::OpenPvERegion() {
  TownHUDUI* town = Screens::TownHUD();
  if (!town || !WorldMapClientManager::HasInstance() || !m_missionInstance) return;
  const int32_t regionIndex = DailyMissions::RegionIndexOf(*m_missionInstance);
  const PlayerInstance* player = Current::Player();
  const Ref<RegionData> region =
      regionIndex >= 0 && player && player->Map ? player->Map->GetRegion(regionIndex + 1) : nullptr;
  if (region) {
    Runnable::Run(OpenRegionCR(region), "OpenMissionRegionCR");
    return;
  }
  if (m_index == c_meteorMission) town->ShowWorldMap();
  CloseMissions();
}

Routine DailyMissionRecord::OpenRegionCR(Ref<RegionData> a_region) {
  LoadingScreen::Show();
  co_await Through(LoadingScreen::WaitUntilShownCR());
  if (WorldMapClientManager* map = WorldMapClientManager::Instance()) {
    co_await Done(map->SetupRegionMap(a_region, nullptr));
  }
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ZoomInToCurrentLocation();
  LoadTimer::EndTimingLoadingEvent(LoadEvent::RegionMap);
  LoadingScreen::Hide();
  CloseMissions();
}

}  // namespace qorv
