#include "tutorial/results/WorldResults.h"

#include "analytics/notices/QorvPushNotificationManager.h"
#include "assets/AssetCacher.h"
#include "client/buildings/PlacementManager.h"
#include "client/camera/QorvSimCamera.h"
#include "client/input/InputManager.h"
#include "client/world/WorldMap.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/powers/CombatPower.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/CitizenInstance.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/PvPData.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialSequence.h"
#include "tutorial/TutorialTargets.h"
#include "ui/base/Screens.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

using Participant = ServerShared::EventParticipant;

QORV_DESCRIBE(ZoomCameraResult) {
  QORV_FIELDS(m_zoomTarget, m_zoomStartDistance, m_zoomEndDistance, m_zoomDuration);
}
QORV_DESCRIBE(StopCitizenResult) {
  QORV_FIELDS(m_citID, m_turnTowardsCamera);
}
QORV_DESCRIBE(PlaceSelectedBuildingRes) {}
QORV_DESCRIBE(RefreshQuestsResult) {}
QORV_DESCRIBE(SetMapButtonPressedRes) {
  QORV_FIELDS(m_pressed);
}
QORV_DESCRIBE(SetRegionLockStateResult) {
  QORV_FIELDS(m_locked, m_regionID);
}
QORV_DESCRIBE(SetPlayerToTutorialPvPBandResult) {
  QORV_FIELDS(m_bandLevel, m_VictoryPts);
}
QORV_DESCRIBE(SetUnitInSlotRes) {
  QORV_FIELDS(m_unitID, m_slotID);
}
QORV_DESCRIBE(EndPowerCooldownResult) {
  QORV_FIELDS(m_unitID);
}
QORV_DESCRIBE(SetCanRequestPNFlag) {}
QORV_DESCRIBE(QueueTutorialResult) {
  QORV_FIELDS(m_tutorialID);
}

// --- Town and map ---

bool ZoomCameraResult::RunResult(Participant&) {
  QorvSimCamera* camera = QorvSimCamera::Instance();
  if (!camera) return false;
  camera->ZoomGameCameraToPosition(m_zoomTarget, m_zoomStartDistance, m_zoomEndDistance, m_zoomDuration,
                                   camera->Loc().m_settings->m_zoomCurve);
  return true;
}

bool StopCitizenResult::RunResult(Participant&) {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  if (map && map->WorldMapState() != WORLDMAP_STATE::CLOSED) return false;
  const TownInstance* town = Current::Town();
  CitizenInstance* citizen = town ? town->GetActiveCitizenByID(m_citID) : nullptr;
  if (!citizen) return false;
  citizen->Stop();
  const QorvSimCamera* camera = QorvSimCamera::Instance();
  if (m_turnTowardsCamera && camera) citizen->TurnToFaceTargetInstantly(FixedVector3(camera->Owner().Position()));
  return true;
}

bool PlaceSelectedBuildingRes::RunResult(Participant&) {
  const InputManager* input = InputManager::Instance();
  if (!input || !input->SelectedObject()) return true;
  PlacementManager& placement = PlacementManager::Get();
  if (!placement.ChangeBuildingLocation()) placement.ReplaceBuilding();
  if (BuildingPanels* panels = Screens::Buildings()) panels->HideBuildingMovePanel(nullptr);
  return true;
}

bool RefreshQuestsResult::RunResult(Participant&) {
  if (TownInstance* town = Current::PlayerTown()) town->RefreshQuestIcons(false);
  return true;
}

bool SetMapButtonPressedRes::RunResult(Participant&) {
  WorldMapClientManager* map = WorldMapClientManager::Instance();
  if (map) map->BlockMapInteraction = m_pressed;
  return map;
}

bool SetRegionLockStateResult::RunResult(Participant&) {
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  const WorldMap* world = map ? map->WorldMapObject() : nullptr;
  if (!world) return false;
  if (WorldMap_RegionObject* region = world->GetRegion(m_regionID)) region->SetRegionLocked(m_locked);
  return true;
}

bool EndPowerCooldownResult::RunResult(Participant&) {
  const UnitInstance* unit = TutorialTargets::Fighter(m_unitID);
  CombatPower* power = unit ? Current::Combat()->FindCombatPower(unit->Template()->ActivePowerTID) : nullptr;
  if (power) power->ReadyHandler()->EndCooldown();
  return power;
}

// --- Player data ---

bool SetPlayerToTutorialPvPBandResult::RunResult(Participant&) {
  const PlayerData* player = PlayerData::Current();
  if (!player) return true;
  player->PvP->SetCurrentBandID(m_bandLevel);
  player->PvP->VictoryPoints = m_VictoryPts;
  const WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  if (bar && bar->TownNameplate()) bar->TownNameplate()->RefreshPlayerPvPDisplay();
  return true;
}

bool SetUnitInSlotRes::RunResult(Participant&) {
  const PlayerData* player = PlayerData::Current();
  // The server refuses an army with a unit that the player does not have.
  const bool hasUnit = player && player->Town && player->Town->GetCitizenDataByID(m_unitID);
  if (hasUnit) player->Info->Army->ReplaceOccupant(m_slotID, m_unitID);
  return true;
}

bool SetCanRequestPNFlag::RunResult(Participant&) {
  QorvPushNotificationManager::Get().SetCanRequestFlag();
  return true;
}

// --- QueueTutorialResult ---

QueueTutorialResult::QueueTutorialResult() = default;
QueueTutorialResult::~QueueTutorialResult() = default;

bool QueueTutorialResult::TestConditions(Participant& a_participant) {
  if (m_tutorialID <= 0) return false;
  m_tutorial = AssetCacher::Get().CacheAsset<TutorialSequence>(m_tutorialID);
  return m_tutorial && TutorialManager::HasInstance() &&
         !TutorialManager::Instance()->IsTutorialComplete(m_tutorial->ID()) && Result::TestConditions(a_participant);
}
bool QueueTutorialResult::RunResult(Participant&) {
  TutorialManager::Instance()->QueueTutorial(m_tutorial);
  return true;
}

}  // namespace qorv
