// CombatManager: cinematics before and after fights at points of interest.
#include <cmath>

#include "platform/tasks/Runnable.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/ports/CameraPort.h"
#include "simulation/ports/CinematicPort.h"
#include "simulation/ports/CombatHudPort.h"
#include "simulation/ports/ScreensPort.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/POIData.h"

namespace qorv {

bool CombatManager::LocationHasIntroCinematic() const {
  return LastPOIData() && m_playsIntro;
}

void CombatManager::PlayCinematic(int32_t a_cinematicID, const POIData& a_poi, CinematicHandler a_onComplete,
                                  bool a_isOutro, bool a_tryDestroyBuildings) {
  CinematicPort& cinematics = CinematicPort::Get();
  if (m_cinematicStage) m_cinematicStage->DestroyStage();
  m_cinematicStage = nullptr;
  if (CinematicsEnabled() && cinematics.IsAvailable(a_poi.m_cinematicStageID)) {
    m_cinematicStage = cinematics.CreateStage(a_poi.m_cinematicStageID);
  }
  CinematicStage::CinematicCompleteEvent.Remove(m_cinematicHandler);  // in case the last cinematic was interrupted
  m_cinematicHandler = CinematicStage::CinematicCompleteEvent.Add(nullptr, std::move(a_onComplete));
  if (!m_cinematicStage) {
    if (!a_isOutro) ScreensPort::Get().ShowLoadingScreen(false);
    Runnable::Run(ReportMissingCinematicStage(), "ReportMissingCinematicStage");
    return;
  }

  CameraPort::Get().EnableSkybox(true);
  const float collapse = a_tryDestroyBuildings ? cinematics.FirstCameraShot(a_cinematicID).value_or(-1) : -1;
  for (const Ref<BuildingInstance>& building : Game->CurrentTown->Buildings()) {
    building->View().EnterCinematicMode(collapse);
  }
  m_cinematicStage->Initialize(a_cinematicID, a_poi.m_cinematicActors);
  TownViewPort::Get().HideDeploymentZones(false);
  CameraPort::Get().SetCanDrag(false);
  m_tappedTime = 0;
  m_skippedCinematic = false;
  m_closeTimer.Reset();
  m_tappedTimer.Reset();
  if (a_isOutro) {
    m_cinematicStage->PlayOutro();
  } else {
    m_cinematicStage->Play();
    Runnable::Run(WaitForSceneInitialized(cinematics.FirstKeyFrame(a_cinematicID)), "WaitForSceneInitialized");
  }
  Runnable::Run(HideCombatHUDCR(), "HideCombatHUD");
  cinematics.ShowHud();
  TownViewPort::Get().SetTileGridActive(false, false);
}

// Raises the event in the next frame, so that it also reaches listeners that are added later in this frame.
Routine CombatManager::ReportMissingCinematicStage() {
  co_await NextFrame();
  CinematicStage::CinematicCompleteEvent.Raise(CinematicResponse::CINEMATIC_ERROR);
}

Routine CombatManager::WaitForSceneInitialized(std::optional<float> a_firstKeyFrame) {
  if (a_firstKeyFrame) co_await Seconds(*a_firstKeyFrame);
  ScreensPort::Get().ShowLoadingScreen(false);
}

Routine CombatManager::HideCombatHUDCR() {
  co_await NextFrame();
  co_await NextFrame();
  CombatHudPort::Get().SetVisible(false);
}

Routine CombatManager::WaitForCinematicUIToLoadThenAnimateAway(bool a_isQuest, bool a_isRetry,
                                                               std::function<void()> a_onComplete) {
  while (!CinematicPort::Get().IsHudLoaded()) co_await NextFrame();
  if (!a_isRetry) ScreensPort::Get().EndLoadTimer(a_isQuest ? "QuestPOI" : "RegionPOI");
  a_onComplete();
}

void CombatManager::OnIntroCinematicComplete(CinematicResponse) {
  CameraPort& camera = CameraPort::Get();
  const bool isHome = Game->CurrentTown == Game->PlayerTown;  // true if the player's data was reloaded in the meantime
  if (!isHome) {
    TownViewPort::Get().ShowDeploymentZones();
    TownViewPort::Get().SetTileGridActive(true, false);
  }
  camera.SetCanDrag(true);
  CleanupCinematic();
  if (!isHome) {
    CombatHudPort::Get().SetVisible(true);
    CombatHudPort::Get().InitEnergyBar();
  }
  camera.EnableSkybox(false);
  const TownData& town = *Game->CurrentTown->Data;
  if (town.CamStartingDist > 0) {
    camera.LookAt(town.CamStartingFocalPoint, town.CamStartingDist);
  } else {
    camera.MoveToCurrentLocation();
  }
  for (const Ref<BuildingInstance>& building : Game->CurrentTown->Buildings()) building->View().ExitCinematicMode();
}

void CombatManager::OnOutroCinematicComplete(CinematicResponse) {
  CleanupCinematic();
}

// Returns the elapsed time in whole seconds, rounded half to even.
static int32_t SecondsOf(const TimerPausable& a_timer) {
  return FixedValue::Truncate(std::nearbyint(a_timer.ElapsedTime()));
}

void CombatManager::CleanupCinematic() {
  Runnable::Cancel("HideCombatHUD");  // still pending if the cinematic was skipped immediately
  CinematicPort::Get().DestroyHud();
  // Removes only the callback of this class, because the event has other listeners.
  CinematicStage::CinematicCompleteEvent.Remove(std::exchange(m_cinematicHandler, EventToken()));
  if (m_cinematicStage) {
    AnalyticsPort::Get().CinematicEngagement(m_cinematicStage->CinematicName(),
                                             !m_lastMapPOIData || !m_lastMapPOIData->IsCompleted(), m_tappedTime,
                                             m_skippedCinematic ? SecondsOf(m_closeTimer) : -1);
  }
  m_closeTimer.Disable();
  m_tappedTimer.Disable();
}

void CombatManager::SkipCurrentCinematic() {
  if (!m_cinematicStage) return;
  m_skippedCinematic = true;
  m_cinematicStage->SkipCinematic();
}

void CombatManager::AdvancedCinematic() {
  if (m_tappedTime < 1) m_tappedTime = SecondsOf(m_tappedTimer);
}

}  // namespace qorv
