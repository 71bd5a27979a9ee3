#include "ui/ranks/ConfirmPvPBrochureUI.h"

#include "analytics/events/QorvAnalytics.h"
#include "client/camera/QorvSimCamera.h"
#include "client/input/InputManager.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMapPOI.h"
#include "engine/animation/Animator.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/text/MarkUp.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "simulation/combat/CombatLocation.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/game/Current.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/POIData.h"
#include "simulation/world/POITemplate.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/events/QorvEventComponentTemplate.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIPrefab.h"
#include "ui/base/UIUtils.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/events/EventLeaderboardRewardPanel.h"
#include "ui/events/EventTimerDisplay.h"
#include "ui/events/LiveEvents.h"
#include "ui/events/SegmentedLeaderboardLoader.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/ranks/RankIconPanel.h"
#include "ui/safes/LocksmithPanel.h"
#include "ui/safes/SafeSlot.h"

namespace qorv {

QORV_DESCRIBE(ConfirmPvPBrochureUI) {
  QORV_FIELDS(m_animator, m_playerNameText, m_eloText, m_safeSlotParent, m_rankParent, m_winLossValueText,
              m_streakValueText, m_notificationObject, m_safeRewardImage, m_noSafeImage, m_rewardDescriptionText,
              m_eventTitleText, m_eventTimerDisplay, m_leaderboardLoader, m_eventRewardPanel, m_rewardAvailableText,
              m_noRewardAvailableText, m_winStreakLT, m_lossStreakLT, m_noStreakLT);
  QORV_METHODS(OnGoClicked);
}

ConfirmPvPBrochureUI::ConfirmPvPBrochureUI() = default;
ConfirmPvPBrochureUI::~ConfirmPvPBrochureUI() = default;

static LocksmithPanel* Slots() {
  TownHUDUI* town = Screens::TownHUD();
  return town ? town->GetLocksmithPanel().Get() : nullptr;
}

// --- Content ---

void ConfirmPvPBrochureUI::OnStarted() {
  if (Current::Player()) {
    ShowStanding();
    ShowSafes();
  }
  if (InputManager* input = InputManager::Instance()) input->GiveFocus(this);
  Start(ShowEventCR());
}

void ConfirmPvPBrochureUI::ShowStanding() {
  const PlayerData& player = *Current::Player()->Data;
  const PvPData& standing = *player.PvP;
  UIUtils::SetMadlibArgs(m_playerNameText, "TEXT", Value(EscapeTags(player.Town->TownName)), true);
  UIUtils::SetMadlibArgs(m_eloText, "TEXT", Value(standing.DisplayELO()), true);
  UIUtils::SetMadlibArgs(m_winLossValueText, "WINS", Value(standing.Wins()), false);
  UIUtils::SetMadlibArgs(m_winLossValueText, "LOSSES", Value(standing.Losses()), true);
  const int32_t won = standing.WinStreak(), lost = standing.LossStreak();
  UIUtils::SetText(m_streakValueText, won > 0 ? m_winStreakLT : lost > 0 ? m_lossStreakLT : m_noStreakLT);
  if (won > 0 || lost > 0) UIUtils::SetMadlibArgs(m_streakValueText, "VALUE", Value(std::max(won, lost)), true);

  auto* rank = UIManager::Get().OpenUI<RankIconPanel>(GameSettings::Screens().PvpRankIconLargeTID());
  if (!rank) return;
  if (m_rankParent) rank->Owner().SetParent(m_rankParent.Get(), Keep::Local);
  rank->InitAsLocalPlayer(true);
  rank->ShowVictoryPoints(true);
}

void ConfirmPvPBrochureUI::ShowSafes() {
  const Locksmith* locksmith = Current::Player()->Data->Info->Locksmith.Get();
  const bool isFull = locksmith && locksmith->IsFull();
  UIUtils::SetActive(m_notificationObject, false);
  UIUtils::SetActive(m_safeRewardImage, !isFull);
  UIUtils::SetActive(m_noSafeImage, isFull);
  UIUtils::SetText(m_rewardDescriptionText, isFull ? m_noRewardAvailableText : m_rewardAvailableText);
  const LocksmithPanel* panel = Slots();
  if (!panel || !m_safeSlotParent) return;
  for (const Ref<SafeSlot>& slot : panel->SafeSlots()) {
    if (!slot || slot->SafeData()) continue;
    slot->Owner().SetParent(m_safeSlotParent.Get(), Keep::Local);
    slot->ShowGlowFX(true);
  }
}
void ConfirmPvPBrochureUI::GiveSlotsBack() {
  if (LocksmithPanel* panel = Slots()) panel->ReparentSlots();
}

// Shows the current event if it has a leaderboard.
Routine ConfirmPvPBrochureUI::ShowEventCR() {
  if (!m_eventTimerDisplay) co_return;
  do co_await NextFrame();
  while (!m_eventTimerDisplay->IsInitialized());
  do co_await NextFrame();
  while (m_animator && !m_animator->Ready());
  const Ref<QorvEventInstance> event(m_eventTimerDisplay->IsTimerActive() ? m_eventTimerDisplay->ActiveEvent()
                                                                          : nullptr);
  const Ref<QorvEventLeaderboardComponentInstance> part = event ? LiveEvents::LeaderboardOf(*event) : nullptr;
  UIUtils::SetBool(m_animator, "bPvPEventActive", part != nullptr);
  if (!part) co_return;
  UIUtils::SetText(m_eventTitleText, event->Template()->TitleText);
  if (m_leaderboardLoader) m_leaderboardLoader->LoadLeaderboards(*part, nullptr, nullptr);
  const QorvEventLeaderboardComponentTemplate* content = part->Template();
  if (!m_eventRewardPanel || !content || content->m_rankBreakpoints.empty()) co_return;
  m_eventRewardPanel->Init(*event, *content->m_rankBreakpoints.front());
}

// --- Closing and attacking ---

// Closes the screen without an attack.
void ConfirmPvPBrochureUI::CloseUI(bool a_force) {
  const TownInstance* town = Current::Town();
  if (!a_force && town && !town->SafeSlotIsOpen()) QorvAnalytics::SafesFullWarning(0);
  Leave();
}
void ConfirmPvPBrochureUI::Leave() {
  GiveSlotsBack();
  if (UIPrefab* screen = Owner().Get<UIPrefab>()) screen->CloseSelf();
}
void ConfirmPvPBrochureUI::OnDestroyed() {
  if (InputManager::HasInstance()) InputManager::Instance()->UIClosed(this);
  GiveSlotsBack();
}

void ConfirmPvPBrochureUI::OnGoClicked() {
  Leave();
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  if (map && !map->TutorialPvPLocation.empty()) {
    AttackTutorialPOI();
  } else if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) {
    bar->PvPConfirmed();
  }
}

void ConfirmPvPBrochureUI::AttackTutorialPOI() {
  const std::string& name = WorldMapClientManager::Instance()->TutorialPvPLocation;
  const Ref<POITemplate> point(WorldMapPOI::SearchForFileByName(name, 0));
  WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  if (!point || !point->POIData() || !bar) return;
  POIData& poi = *point->POIData();
  const Ref<TownData> town = POIData::MakeTownData(&poi, Current::Game(), true);
  Location location;
  location.Type = Location::LOCATIONTYPE::TUTORIAL;
  location.Name = town->TownName;
  location.Tier = town->XP ? town->XP->Level() : 0;
  location.MapRegionId = point->POIInfo()->RegionID();
  location.m_poiTemplate = point;
  location.Towers = town->GetActiveTowers();
  location.InitialCombatTime = poi.InitialCombatTime();
  location.InitialGoo = poi.InitialEnergy();
  location.GooRechargeTime = poi.EnergyRechargeTime();
  location.MinVictoryStars = poi.MinStarsForVictory();
  const TownArmyList* army = Current::Player() ? Current::Player()->Army() : nullptr;
  if (const auto locked = poi.LockedCitizenIDs(); locked && army) {
    location.TownArmyOverride = New<TownArmyLockedList>(*army, *locked);
  }
  location.CinematicsEnabled = true;
  LoadingScreen::Show();
  bar->AttackTutorialPOILoadingScreenShown(point, town, location);
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ZoomInFromCurrentLocation();
}

}  // namespace qorv
