// CombatManager: the sequence after a fight, with celebrations, collapsing buildings, the outro cinematic and the
// summary. Meanwhile the battle is concluded and the server sends its result.
#include <memory>

#include "foundation/time/Clock.h"
#include "net/server_actions/MapActions.h"
#include "platform/pools/GameObjectPool.h"
#include "platform/pools/PrefillHelper.h"
#include "platform/tasks/Runnable.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/ports/CameraPort.h"
#include "simulation/ports/CinematicPort.h"
#include "simulation/ports/CombatHudPort.h"
#include "simulation/ports/ScreensPort.h"
#include "simulation/ports/TowerViewPort.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/grid/WallTileOccupant.h"
#include "simulation/units/TowerControl.h"
#include "simulation/units/UnitInstancePool.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/POIData.h"

namespace qorv {

using enum Location::LOCATIONTYPE;

Routine CombatManager::EndOfCombatSequence(Ref<CombatManager> a_self, bool a_attackerWon, int32_t a_timeRemaining) {
  TownViewPort& view = TownViewPort::Get();
  const float pause = a_attackerWon ? view.BattleWonPause() : view.BattleLostPause();
  const Ref<TownInstance> town = a_self->Game->CurrentTown;
  a_self->HandlePostCombatUnitSequence(town->Attackers(), a_attackerWon);
  a_self->HandlePostCombatUnitSequence(town->Defenders(), !a_attackerWon);
  Runnable::Run(DestroyBuildingsAsyncCR(a_self, a_attackerWon), "DestroyBuildingsAsyncCR");
  for (const Ref<BuildingInstance>& wall : town->Walls()) wall->ShowHealthBar(false);

  CombatHudPort::Get().HandleCombatEnding();
  view.HideDeploymentZones(true);
  view.SetTileGridActive(false, true);
  CameraPort& camera = CameraPort::Get();
  camera.EnableSkybox(true);
  camera.MoveToPostCombatPosition(FixedVector3::ZERO, a_attackerWon, pause * 0.8f);
  camera.SetCanDrag(false);
  co_await RealSeconds(pause);
  Runnable::Run(SharedEndOfCombatSequence(a_self, a_timeRemaining, a_self->LastPOIData(), town),
                "SharedEndOfCombatSequence");
}

// After a full victory, destroys the remaining buildings one after the other. After a defeat, lets the towers
// celebrate.
Routine CombatManager::DestroyBuildingsAsyncCR(Ref<CombatManager> a_self, bool a_attackerWon) {
  const GameDataContainer* settings = GameDataContainer::Instance();
  const float spacing = settings ? settings->m_destroyBuildingsSpacingTime : 0.2f;
  const TownData& town = *a_self->Game->CurrentTown->Data;
  const float towers = std::max(1.0f, static_cast<float>(town.AllDefenseTowers.size()));
  const bool allFall = a_attackerWon && a_self->StarsAwarded >= a_self->MaxStars;
  int32_t index = 0;
  const std::vector<Ref<BuildingTileOccupant>> occupants = town.Grid->GetBuildings(false);
  for (const Ref<BuildingTileOccupant>& occupant : occupants) {
    const Ref<BuildingInstance> building = occupant->BuildingInstance();
    if (building && building->IsAlive()) {
      const Ref<qorv::TowerControl> tower = building->TowerControl;
      if (tower && !a_attackerWon) {
        const float delay = TownViewPort::Get().PostCombatCelebrateDelay() * static_cast<float>(index + 1) / towers;
        tower->View().TriggerCombatCelebrate(delay);
      }
      if (allFall) {
        building->HP = 0;
        building->View().RefreshAppearance(true);
        if (tower) tower->View().DestroyPersistantActiveEffects(false);
        co_await Seconds(spacing);
      }
      if (tower) {
        tower->SetPaused(true);
        ++index;
      }
    }
    if (building) building->ShowHealthBar(false);
  }
}

int32_t CombatManager::FindOutro(const CombatCompletionState& a_state, const POIData* a_poi) const {
  if (!a_poi || (a_state.MapData && !a_state.MapData->ShouldShowCinematic(true))) return 0;
  const int32_t id = a_state.Win ? a_poi->m_outroVictoryCinematic : a_poi->m_outroDefeatCinematic;
  return CinematicPort::Get().IsAvailable(id) ? id : 0;
}

// Shows a spinner if the result takes longer than a second, but not while the player is still writing a message to the
// opponent (a_hasMessage).
Routine CombatManager::WaitForResultCR(Ref<CombatManager> a_self, Ref<PendingCombatResult> a_result,
                                       Ref<TownInstance> a_town, bool a_hasMessage) {
  const double spinnerTime = Clock::Real() + 1;
  // A reload of the player leads home, where the spinner would block the town.
  const auto isAwaited = [&] { return a_result->Waits() && a_self->Game->CurrentTown == a_town; };
  co_await While([&] {
    const bool isWriting = a_hasMessage && a_self->m_waitingForPVPMessage;
    return isAwaited() && (isWriting || Clock::Real() < spinnerTime);
  });
  if (isAwaited()) {
    const std::shared_ptr<void> spinner = CombatHudPort::Get().ShowSpinner();
    co_await While(isAwaited);
  }
  co_await a_result;
}

Routine CombatManager::SharedEndOfCombatSequence(Ref<CombatManager> a_self, int32_t a_timeRemaining, Ref<POIData> a_poi,
                                                 Ref<TownInstance> a_town) {
  CombatHudPort& hud = CombatHudPort::Get();
  TownViewPort& view = TownViewPort::Get();
  GameInstance& game = *a_self->Game;
  CombatCompletionState state;
  bool waitsForMessage = false;
  if (a_self->m_location.Type == PVPTOWNS && game.CurrentTown == a_town &&
      ScreensPort::Get().FinalInitialTutorialComplete()) {
    a_self->m_waitingForPVPMessage = true;
    waitsForMessage = hud.OpenPvPMessage(a_self->IsVictory(), game.CurrentTown->DisplayName());
  }

  const Ref<PendingCombatResult> pending = a_self->ConcludeOnce(a_timeRemaining);
  if (pending) {
    co_await Through(WaitForResultCR(a_self, pending, a_town, waitsForMessage));
    pending->TryGetCompletionState(state);
    state.IsUndelivered = !state.Win && pending->IsUndelivered();
    if (state.IsUndelivered) {  // the record will be sent again; show the client's own result
      state.Win = a_self->IsVictory();
      state.StarCount = a_self->StarsAwarded;
      state.Time = a_timeRemaining;
      state.MapData = a_self->m_lastMapPOIData;
    }
    game.CurrentTown->RemoveBattleUnits();
    const int32_t outro = game.CurrentTown == a_town ? a_self->FindOutro(state, a_poi.Get()) : 0;
    if (outro > 0) {
      const bool collapses = state.Win && state.StarCount < a_self->MaxStars &&
                             (a_self->m_location.Type == SUPPLYRUN || a_self->m_location.Type == EVENT);
      const auto isOver = std::make_shared<bool>(false);
      const CinematicHandler onComplete = [a_self, isOver](CinematicResponse a_response) {
        a_self->OnOutroCinematicComplete(a_response);
        *isOver = true;
      };
      a_self->PlayCinematic(outro, *a_poi, onComplete, true, collapses);
      if (state.MapData && a_self->Player()) {
        POICinematicViewedAction::UpdateCinematicViewedState(*a_self->Player(), state.MapData->TemplateID(), true);
      }
      const While::Test plays = [&isOver] { return !*isOver; };
      const Wait outroEnd{While::True(plays)};
      co_await outroEnd;
    }
  }

  view.SetTileGridActive(false, false);
  OnCombatComplete.Raise(state);
  game.CurrentTown->RemoveAllUnits();  // if there was no pending result, the units are still in the town
  UnitInstancePool::ResetAndClearPool();
  if (waitsForMessage) {
    const While::Test isUnanswered = [&] { return a_self->m_waitingForPVPMessage && game.CurrentTown == a_town; };
    const Wait answer{While::True(isUnanswered)};
    co_await answer;
    if (game.CurrentTown != a_town && game.CurrentTown != game.PlayerTown) co_return;  // another fight has begun
  }

  if (CombatHudPort::IsInstalled()) {
    hud.CleanUp();
    if (game.CurrentTown != a_town) {
      // The game was reloaded in the meantime and shows the home town, so the result is not displayed.
    } else if (a_self->m_location.ShouldDisplayCombatResults()) {
      hud.DisplayCombatResults(state);
    } else {
      ScreensPort::Get().ShowLoadingScreen(true);
    }
    const While::Test isShown = [&hud] { return hud.IsSummaryActive(); };
    const Wait summary{While::True(isShown)};
    co_await summary;
  }
  game.CurrentTown->CleanupRubbleMeshes();
  co_await NextFrame();
  view.UnloadCombatObjects();
  GameObjectPool::UnloadEmptyPools(false, true);
  co_await NextFrame();
  view.ClearAssetCache();
  PrefillHelper::SetCurrentPriority(PrefillHelper::Priority::High);
  CameraPort::Get().SetCanDrag(true);
  hud.WaitForCombatSummaryPanelFade([a_self] {
    if (!a_self->IsRetrying) CameraPort::Get().ResetToDefaults();  // a retry already shows the next fight
  });
  co_await NextFrame();
  if (a_self->m_location.Type == OWNTOWN) hud.RestartTestDefenses();
  if (a_self->m_location.Type == REPLAY) hud.ReturnHomeAfterReplay();
  if (!a_self->IsRetrying) a_self->SetStage(Stage::OutOfCombat);
}

}  // namespace qorv
