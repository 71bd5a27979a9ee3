#include "tutorial/results/CameraResults.h"

#include <algorithm>

#include "client/buildings/BuildingRenderBehavior.h"
#include "client/camera/QorvSimCamera.h"
#include "client/combat/UnitRenderBehavior.h"
#include "client/town/TownClientManager.h"
#include "client/world/WorldMapClientManager.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/Current.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/CitizenInstance.h"
#include "tutorial/results/WorldResults.h"
#include "ui/base/Screens.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/ScoutingPhase.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

using Participant = ServerShared::EventParticipant;

QORV_DESCRIBE(MoveCameraToBuildingRes) {
  QORV_FIELDS(m_templateID, m_offset);
}
QORV_DESCRIBE(MoveCameraToCitizenResult) {
  QORV_FIELDS(m_citID, m_offset);
}
QORV_DESCRIBE(MoveCameraToAndStopQuestCitResult) {
  QORV_FIELDS(m_offset);
}
QORV_DESCRIBE(MoveCameraToPositionResult) {
  QORV_FIELDS(m_position, m_distance, m_duration);
}
QORV_DESCRIBE(PlayCloudsResult) {
  QORV_FIELDS(m_animType, m_zoomType);
}
QORV_DESCRIBE(ReturnHomeRes) {}

// Returns null while a map is open.
static TownInstance* TownInView() {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  const bool isMapOpen = map && map->WorldMapState() != WORLDMAP_STATE::CLOSED;
  return QorvSimCamera::HasInstance() && !isMapOpen ? Current::Town() : nullptr;
}
static bool MoveClose(const SceneObject& a_object, Vector3 a_offset) {
  QorvSimCamera* camera = QorvSimCamera::Instance();
  camera->MoveGameCameraToPosition(a_object.Position() + a_offset, camera->Loc().m_settings->m_minDistance, -1);
  return true;
}

bool MoveCameraToBuildingRes::RunResult(Participant&) {
  const TownInstance* town = TownInView();
  if (!town) return false;
  for (const Ref<BuildingTileOccupant>& occupant : town->Data->Grid->GetBuildings(false)) {
    if (!occupant->Template() || occupant->Template()->TemplateID != m_templateID) continue;
    const BuildingRenderBehavior* view = BuildingRenderBehavior::Of(occupant->BuildingInstance());
    if (view) return MoveClose(view->Owner(), m_offset);
  }
  return false;
}

bool MoveCameraToCitizenResult::RunResult(Participant&) {
  const TownInstance* town = TownInView();
  const CitizenInstance* citizen = town ? town->GetActiveCitizenByID(m_citID) : nullptr;
  const UnitRenderBehavior* view = citizen ? UnitRenderBehavior::Of(citizen) : nullptr;
  return view && MoveClose(view->Owner(), m_offset);
}

bool MoveCameraToAndStopQuestCitResult::RunResult(Participant& a_participant) {
  const TownInstance* town = Current::PlayerTown();
  if (!town) return false;
  const auto& citizens = town->ActiveCitizens();
  const auto found = std::ranges::find_if(citizens, [](const Ref<CitizenInstance>& a_citizen) {
    const UnitRenderBehavior* view = UnitRenderBehavior::Of(a_citizen.Get());
    return view && view->IsShowingQuestPrompt();
  });
  if (found == citizens.end() || (*found)->TemplateID() <= 0) return false;
  const int32_t citizen = (*found)->TemplateID();
  return New<MoveCameraToCitizenResult>(citizen, m_offset)->RunResult(a_participant) &&
         New<StopCitizenResult>(citizen, false)->RunResult(a_participant);
}

bool MoveCameraToPositionResult::RunResult(Participant&) {
  QorvSimCamera* camera = QorvSimCamera::Instance();
  if (camera) camera->MoveGameCameraToPosition(m_position, m_distance, m_duration);
  return camera;
}

bool PlayCloudsResult::RunResult(Participant&) {
  Clouds::Play(m_animType);
  Clouds::MoveCamera(m_zoomType);
  return true;
}

bool ReturnHomeRes::RunResult(Participant&) {
  WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  TownClientManager* towns = TownClientManager::Instance();
  if (!bar || !towns || !Screens::Fight()) return false;
  CombatManager* combat = Current::Combat();
  CombatHUDUI* scouting = Screens::Fight()->CombatHUD();
  if (combat && combat->CurrentStage == CombatManager::Stage::PreCombat && scouting) {
    scouting->ConcedeCombat(true);
    return true;
  }
  if (combat && combat->CurrentStage != CombatManager::Stage::OutOfCombat) {
    // Only tutorial fights can be cancelled. After the end of a fight, the player returns home anyway.
    if (!combat->InCombat() || combat->LastCombatLocation().Type != Location::LOCATIONTYPE::TUTORIAL) return false;
    combat->ShutdownCombat(true);
    Screens::Scouting()->ExitWhileInScouting();
    bar->HideForCombat(false);
  }
  // In TownMode::Home, BackToTown would not load the town.
  towns->SetTownMode(TownMode::PvP);
  bar->BackToTown();
  return true;
}

}  // namespace qorv
