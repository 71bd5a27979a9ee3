#include "ui/flow/FightSummary.h"

#include <algorithm>
#include <utility>

#include "client/camera/QorvSimCamera.h"
#include "client/start/LoadTimer.h"
#include "client/town/TownClientManager.h"
#include "client/town/TownRenderer.h"
#include "client/world/RegionCompletedUI.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "platform/tasks/Runnable.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/WorldMapManager.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/combat/CombatSummaryUI.h"
#include "ui/defense/DefenseLogPanel.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/flow/CombatMode.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/InspectionScreens.h"
#include "ui/flow/OpenScreen.h"
#include "ui/flow/ScoutingPhase.h"
#include "ui/flow/WonCrates.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

using enum Location::LOCATIONTYPE;

Event<> FightSummary::OnWonLostDisplaysClosed;

// --- Summary ---

CombatSummaryUI* FightSummary::CombatSummary() const {
  return m_combatSummary.Get();
}

void FightSummary::DisplayCombatResults(const CombatCompletionState& a_state) {
  FightScreens& fight = *Screens::Fight();
  Screens::Crates()->ForgetMeteor();
  ShowCombatSummary(a_state, ScoutingPhase::GetCombatModeForLocation(fight.CombatLocation()), fight.ArmyList());
  fight.LeaveCombatLocation();
}

void FightSummary::ShowCombatSummary(const CombatCompletionState& a_state, CombatMode a_mode, TownArmyList* a_army) {
  ShowCombatSummaryPanel();
  if (m_combatSummary) {
    const FightScreens& fight = *Screens::Fight();
    m_combatSummary->InitDisplay(a_state, a_mode, a_army, fight.StartingRank(), fight.PvPResults());
  }
}

void FightSummary::ShowCombatSummaryPanel() {
  if (m_combatSummary) return;
  m_combatSummary = OpenScreen<CombatSummaryUI>(&QorvUISettings::CombatSummaryUITID);
  UIUtils::SetActive(m_combatSummary, true);
}

bool FightSummary::IsSummaryActive() const {
  return m_combatSummary && m_combatSummary->Running();
}

void FightSummary::HideCombatSummary() {
  const Ref<CombatSummaryUI> summary = std::exchange(m_combatSummary, nullptr);
  if (!summary) return;
  Screens::Crates()->KillSafeView();  // the screen of an opened crate or meteor cannot be closed without the summary
  summary->CloseUI();
}

void FightSummary::WaitForCombatSummaryPanelFade(std::function<void()> a_callback) {
  if (IsSummaryActive()) {
    m_flow.Start(WaitForCombatSummaryAnimatorState(std::move(a_callback), "BG_fadeIn"));
  } else if (Screens::Fight()->CombatLocation().Type != OWNTOWN) {
    a_callback();
  }
}

Routine FightSummary::WaitForCombatSummaryAnimatorState(std::function<void()> a_callback, std::string a_stateName) {
  co_await While([&] { return IsSummaryActive() && m_combatSummary->IsBGAnimatorStateActive(a_stateName); });
  a_callback();
}

void FightSummary::CloseWonLostDisplays(bool a_isRetry, CombatMode a_mode) {
  // If there is nothing to retry, returns as without a retry.
  const bool isRetry = a_isRetry && Screens::Scouting()->RetryLastLocation(a_mode);
  if (isRetry) {
    m_flow.Start(CompleteCloseWonLostDisplays(true));
  } else {
    LoadTimer::BeginTimingLoadEvent(LoadEvent::ExitCombatSummary);
    LoadingScreen::Show();
    m_flow.Start(ContinueCloseWonLostDisplaysAfterGooCR());
  }
  // Set after the first steps of either routine. CombatManager reads it to decide whether to reset the camera.
  if (CombatManager* combat = Current::Combat()) combat->IsRetrying = isRetry;
}

Routine FightSummary::ContinueCloseWonLostDisplaysAfterGooCR() {
  co_await Through(LoadingScreen::WaitUntilShownCR());
  const CombatManager* combat = Current::Combat();
  const Location::LOCATIONTYPE type = combat ? combat->LastCombatLocationType() : NONE;
  const auto isShown = [](const Ref<SceneObject>& a_container) { return a_container && a_container->Shown(); };
  if (type == EVENT) {
    ReturnFromEvent();
  } else if (type == QUEST || type == OWNTOWN || type == REPLAY || (combat && combat->ForceReturnToTown)) {
    ReturnToTown();
  } else if (!isShown(TownClientManager::WorldMapRegionContainer) &&
             !isShown(TownClientManager::WorldMapTileContainer)) {
    if (TownClientManager* town = TownClientManager::Instance()) town->ReturnToMap(false);
  }
  m_flow.Start(CompleteCloseWonLostDisplays(false));
}

Routine FightSummary::CompleteCloseWonLostDisplays(bool a_isRetry) {
  const CombatManager* combat = Current::Combat();
  const Location::LOCATIONTYPE type = combat ? combat->LastCombatLocationType() : NONE;
  HideCombatSummary();
  if (!a_isRetry) {
    co_await While([] {
      const CombatManager* current = Current::Combat();
      return current && current->CurrentStage != CombatManager::Stage::OutOfCombat;
    });
    ShowFollowUpView(type);
  }
  OnWonLostDisplaysClosed.Raise();
  if (!a_isRetry) LoadTimer::EndTimingLoadingEvent(LoadEvent::ExitCombatSummary);
  co_await While(&Screens::IsLoadingTownOrMap);
  co_await NextFrame();
  LoadingScreen::Hide();
}

void FightSummary::ShowFollowUpView(Location::LOCATIONTYPE a_type) {
  WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  CombatManager* combat = Current::Combat();
  const PlayerInstance* player = Current::Player();
  if (a_type == SUPPLYRUN) {
    // If the player data was reloaded since the fight, the player is in the town already.
    const WorldMapClientManager* map = WorldMapClientManager::Instance();
    const bool isAtHome = map && !map->MapIsOpen() && !map->LoadingMap;
    if (isAtHome) {
      ReturnToTownHUD();
    } else if (bar) {
      bar->EnteringMapHUD();
    }
    if (combat) combat->ClearPOI();
    if (!player || !player->Data || !player->Data->MapData) return;
    const std::vector<Ref<RegionData>>& regions = player->Data->MapData->RegionsData;
    const auto opened = std::ranges::find_if(regions, [&](const Ref<RegionData>& a_region) {
      return a_region && !a_region->RegionUnlockViewed() && a_region->CheckUnlocked(*player->Game);
    });
    if (opened != regions.end()) m_flow.Start(WaitToShowNewRegionView(*opened));
    return;
  }
  if (a_type == EVENT) {
    ReturnFromEventHUD();
    return;
  }
  ReturnToTownHUD();
  const QuestTemplate* quest = Current::CombatQuest();
  if (a_type == QUEST && quest) {
    const TownInstance* town = Current::Town();
    CitizenData* citizen = town ? town->Data->GetCitizenDataByID(quest->CitizenID) : nullptr;
    if (citizen && citizen->QuestCompleted()) {
      ConcludeQuest(*citizen, QuestManager::Get().GetQuestTemplate(citizen->CurrentQuestID));
    }
  } else if (bar && (a_type == REPLAY || (a_type == PVPTOWNS && combat && combat->IsRevenge))) {
    bar->OpenDefenseLog();
  }
}

void FightSummary::ConcludeQuest(CitizenData& a_citizen, QuestTemplate* a_quest) {
  GameInstance* game = Current::Game();
  if (!game || !game->PlayerTown || !game->Player || !a_quest) return;
  game->PlayerTown->RefreshActiveCitizens(false);
  game->PlayerTown->HideTownNotifications();
  game->Player->MarkQuestComplete(*a_quest);
  a_citizen.FindNextQuest(*game);
  game->PlayerTown->RefreshTownNotifications();
}

Routine FightSummary::WaitToShowNewRegionView(Ref<RegionData> a_region) {
  co_await While([] { return LoadingScreen::IsShown(); });
  // A tutorial may block taps on the popup. It is shown after a later fight, unless the map has shown the region.
  if (TutorialManager::ActiveTutorial()) co_return;
  if (auto* popup = OpenScreen<RegionCompletedUI>(&QorvUISettings::RegionCompletedUITID)) popup->Init(a_region);
}

// --- Returning to the town, the map or the event ---

void FightSummary::ReturnToTown() {
  if (TownClientManager* town = TownClientManager::Instance()) town->ReturnHome();
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ResetCameraToDefaults();
}

void FightSummary::ReturnToTownHUD() {
  if (const TownInstance* town = Current::Town()) {
    const std::vector<Ref<CitizenInstance>> citizens = town->ActiveCitizens();
    for (const Ref<CitizenInstance>& citizen : citizens) {
      CitizenView* view = citizen && citizen->AddedToWorld ? citizen->CitizenRenderBehavior() : nullptr;
      if (view) view->SetState(Enums::UnitStates::None);
    }
  }
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) {
    bar->SetButtonVisibility(true);
    bar->InPvECombat(false);
  }
}

// Returns a region of the island whose map was open before the events screen: the only one, or else the first unlocked
// one, or else the first one.
static RegionData* FindEventRegion() {
  const PlayerInstance* player = Current::Player();
  const WorldMapManager::Ids* ids = WorldMapManager::Get().GetRegionTemplates(ActiveEventsUI::RegionMapID);
  if (!ids || !player || !player->Map) return nullptr;
  RegionData* first = nullptr;
  for (const int32_t id : *ids) {
    RegionData* region = player->Map->GetRegion(id);
    if (!region) continue;
    if (ids->size() == 1 || region->CheckUnlocked(*player->Game)) return region;
    if (!first) first = region;
  }
  return first;
}

void FightSummary::ReturnFromEvent() {
  switch (ActiveEventsUI::PreviousMapState) {
    case WORLDMAP_STATE::CLOSED:
      ReturnToTown();
      break;
    case WORLDMAP_STATE::OPEN_WORLD:
      if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->EnterMap();
      break;
    case WORLDMAP_STATE::OPEN_REGION: {
      RegionData* region = FindEventRegion();
      WorldMapClientManager* map = WorldMapClientManager::Instance();
      region&& map ? void(map->SetupRegionMap(region, nullptr)) : ReturnToTown();
      break;
    }
  }
}

void FightSummary::ReturnFromEventHUD() {
  if (ActiveEventsUI::PreviousMapState == WORLDMAP_STATE::CLOSED) {
    ReturnToTownHUD();
  } else if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) {
    bar->EnteringMapHUD();
  }
  Screens::Inspection()->OpenEvents(ActiveEventsUI::PreviousOpenEventID);
}

static Routine ReturnHomeAfterReplayCR() {
  co_await Through(LoadingScreen::WaitUntilShownCR());
  WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  if (bar) bar->HideForCombat(false);
  if (std::exchange(DefenseLogPanel::ReplayStartLocation, WORLDMAP_STATE::CLOSED) != WORLDMAP_STATE::CLOSED) {
    if (bar) bar->EnteringMapHUD();
    if (WorldMapClientManager* map = WorldMapClientManager::Instance()) map->OpenMap(nullptr);
  } else {
    if (TownClientManager* town = TownClientManager::Instance()) town->ReturnHome();
    if (TownHUDUI* townHUD = Screens::TownHUD()) townHUD->ExitMapToHUD();
  }
  if (bar) bar->OpenDefenseLog();
  co_await While(&Screens::IsLoadingTownOrMap);
  LoadingScreen::Hide();
}

void FightSummary::ReturnHomeAfterReplay() {
  Screens::Scouting()->ExitWhileInScouting();
  LoadingScreen::Show();
  Runnable::Run(ReturnHomeAfterReplayCR(), "ReturnHomeAfterReplayLoadingScreen");
}

void FightSummary::RestartTestDefenses() {
  m_flow.Start(RestartTestDefensesCR());
}

Routine FightSummary::RestartTestDefensesCR() {
  co_await Through(LoadingScreen::WaitUntilShownCR());
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->InPvECombat(false);
  const TownClientManager* town = TownClientManager::Instance();
  if (town && town->Renderer()) town->Renderer()->SetTileGridActive(false, false);
  ReturnFromTest();
  LoadingScreen::Hide();
}

// Returns to the town editor. Towns of level 1 have no editor yet, but can be tested from the defence log.
void FightSummary::ReturnFromTest() {
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ResetCameraToDefaults();
  const TownHUDUI* buttons = Screens::TownHUD();
  if (!buttons || buttons->CanAccessMoveMode()) {
    return Screens::Buildings()->OpenBuildingMovePanel(false, false, false, true);
  }
  const TownClientManager* town = TownClientManager::Instance();
  if (town && town->Renderer()) town->Renderer()->HideDeploymentZones(true);
  if (Current::Town()) Current::Town()->RefreshActiveCitizens(false);
  BuildingPanels::ShowObjectives();
  ReturnToTownHUD();
}

}  // namespace qorv
