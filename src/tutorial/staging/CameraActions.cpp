#include "tutorial/staging/CameraActions.h"

#include <algorithm>

#include "client/camera/QorvSimCamera.h"
#include "foundation/types/Describe.h"
#include "simulation/game/Current.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/UnitInstance.h"
#include "tutorial/TutorialTargets.h"

namespace qorv {

QORV_DESCRIBE(SetCameraTransformAction) {
  QORV_FIELDS(m_focalPoint, m_rotation, m_distance);
}
QORV_DESCRIBE(ZoomInOnUnitTargetAction) {
  QORV_FIELDS(m_unitID, m_length, m_distance);
}
QORV_DESCRIBE(ZoomInOnStarBuildingTargetAction) {
  QORV_FIELDS(m_length, m_distance, m_preferredStarBldgID, m_offset);
}

// --- SetCameraTransformAction ---

SetCameraTransformAction::SetCameraTransformAction() = default;
SetCameraTransformAction::~SetCameraTransformAction() = default;

bool SetCameraTransformAction::CanStart() {
  return QorvSimCamera::HasInstance();
}
void SetCameraTransformAction::Start() {
  QorvSimCamera* camera = QorvSimCamera::Instance();
  if (!camera) return;
  camera->ResetLocation(&camera->Loc());  // cancels a guided move
  oldRotation = camera->Owner().Angles();

  // The pitch is computed from the distance, within limits that are set in the shared CameraSettings.
  CameraLocation& place = camera->Loc();
  m_changedSettings = place.m_settings;
  minPitch = m_changedSettings->m_minPitch;
  maxPitch = m_changedSettings->m_maxPitch;
  m_changedSettings->m_minPitch = m_changedSettings->m_maxPitch = m_rotation.x;

  place.m_pitch = m_rotation.x;
  place.m_yaw = m_rotation.y;
  place.m_focalGroundPoint = m_focalPoint;
  oldDistance = place.m_dist;
  place.m_dist = m_distance;
  camera->ResetLocation(&place);  // stops any remaining movement
}
void SetCameraTransformAction::CleanUp() {
  // The settings are part of the content, so they must be restored even if the camera no longer exists.
  if (const auto settings = std::exchange(m_changedSettings, nullptr)) {
    settings->m_minPitch = minPitch;
    settings->m_maxPitch = maxPitch;
  }
  QorvSimCamera* camera = QorvSimCamera::Instance();
  if (!camera) return;
  camera->Owner().SetAngles(oldRotation);
  CameraLocation& place = camera->Loc();
  place.m_pitch = oldRotation.x;
  place.m_yaw = oldRotation.y;
  place.m_dist = oldDistance;
  camera->ResetCameraToDefaults();
}

// --- CameraVisit ---

bool CameraVisit::Leave(float a_seconds) {
  const QorvSimCamera* camera = QorvSimCamera::Instance();
  if (!camera) return false;
  m_from = Place{camera->Loc().m_focalGroundPoint, camera->Distance()};
  m_seconds = a_seconds;
  return true;
}
void CameraVisit::Begin(SceneObject* a_target, float a_distance, float a_seconds) {
  if (a_target && Leave(a_seconds)) {
    QorvSimCamera::Instance()->MoveGameCameraToPosition(a_target, a_distance, a_seconds);
  }
}
void CameraVisit::Begin(Vector3 a_target, float a_distance, float a_seconds) {
  if (Leave(a_seconds)) QorvSimCamera::Instance()->MoveGameCameraToPosition(a_target, a_distance, a_seconds);
}
void CameraVisit::End() {
  const std::optional<Place> from = std::exchange(m_from, std::nullopt);
  QorvSimCamera* camera = QorvSimCamera::Instance();
  if (from && camera) camera->MoveGameCameraToPosition(from->point, from->distance, m_seconds);
}

// --- ZoomInOnUnitTargetAction ---

bool ZoomInOnUnitTargetAction::CanStart() {
  const TownInstance* town = Current::Town();
  if (!town || !QorvSimCamera::HasInstance()) return false;
  const auto hasTarget = [this](const Ref<UnitInstance>& a_unit) {
    return a_unit->TemplateID() == m_unitID && a_unit->CurrentTarget().Instance;
  };
  return std::ranges::any_of(town->Attackers(), hasTarget) || std::ranges::any_of(town->Defenders(), hasTarget);
}
// Uses the first unit with this id. If only another one has a target, the camera does not move.
void ZoomInOnUnitTargetAction::Start() {
  const UnitInstance* unit = TutorialTargets::Fighter(m_unitID);
  const Ref<TargetableInstance> target = unit ? unit->CurrentTarget().Instance : nullptr;
  if (target) m_visit.Begin(target->ViewTransform(), m_distance, m_length);
}

// --- ZoomInOnStarBuildingTargetAction ---

static std::vector<BuildingInstance*> StandingStarBuildings() {
  std::vector<BuildingInstance*> found;
  const TownInstance* town = Current::Town();
  if (!town) return found;
  for (const Ref<BuildingTileOccupant>& tile : town->Data->Grid->GetBuildings(false)) {
    BuildingInstance* building = tile->BuildingInstance();
    if (building && building->Data->StarBuilding() && building->HP > 0) found.push_back(building);
  }
  return found;
}
bool ZoomInOnStarBuildingTargetAction::CanStart() {
  return QorvSimCamera::HasInstance() && !StandingStarBuildings().empty();
}
void ZoomInOnStarBuildingTargetAction::Start() {
  const auto buildings = StandingStarBuildings();
  if (buildings.empty()) return;
  const auto preferred = std::ranges::find(buildings, m_preferredStarBldgID, &BuildingInstance::TemplateID);
  const BuildingInstance* building = preferred != buildings.end() ? *preferred : buildings.back();
  const SceneObject* view = building->ViewTransform();
  if (view) m_visit.Begin(view->Position() + m_offset, m_distance, m_length);
}

}  // namespace qorv
