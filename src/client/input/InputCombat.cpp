// Part of InputManager: deploying units and aiming powers in a fight.
#include <algorithm>
#include <array>

#include "assets/AssetCacher.h"
#include "client/combat/CombatIconDisplay.h"
#include "client/effects/Shape.h"
#include "client/input/InputManager.h"
#include "client/input/InvalidSpawnLocationFeedback.h"
#include "client/start/ClientConstants.h"
#include "client/town/AreaDrawerPulseData.h"
#include "client/town/TownClientManager.h"
#include "client/town/TownRenderer.h"
#include "engine/view/Rays.h"
#include "localisation/LocalizationText.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/deployment/DeploymentGrid.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/units/navigation/NodePassageRules.h"
#include "ui/base/Screens.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/combat/FightNotices.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/PowerButtons.h"

namespace qorv {

// --- Deployment positions ---

UnitTemplate* InputManager::SelectedUnit() {
  const FightScreens* fight = Screens::Fight();
  const CombatHUDUI* hud = fight ? fight->CombatHUD() : nullptr;
  const CitizenData* unit = hud && hud->GetBattleSquadPanel() ? hud->GetBattleSquadPanel()->SelectedCitizen() : nullptr;
  return unit ? unit->Template() : nullptr;
}

bool InputManager::IsValidDeploymentPosition(const RayHit& a_hitInfo, Vector3& a_groundPos, bool& a_inSuppressedZone) {
  const auto isPassable = [&] { return IsPositionOnValidTile({a_groundPos.x, a_groundPos.y, a_groundPos.z}); };
  if (a_hitInfo.object->Layer() == ClientConstants::LAYERMASK_BUILDING && !isPassable()) {
    return FindTileBesideBuilding(a_groundPos, a_inSuppressedZone);
  }
  return IsPositionDeployable(a_groundPos, m_deploymentTapTolerance, a_inSuppressedZone) && isPassable();
}

bool InputManager::IsPositionOnValidTile(const FixedVector3& a_pos) {
  const UnitTemplate* unit = SelectedUnit();
  return unit && Current::Town()->Data->Grid->IsNodeClear(a_pos, unit->BaseNodePassageRules());
}

// Replaces the position of a tap on a building with the nearest valid position next to it. Searches two rings of tiles.
bool InputManager::FindTileBesideBuilding(Vector3& a_groundPos, bool& a_inSuppressedZone) {
  a_inSuppressedZone = false;
  const UnitTemplate* unit = SelectedUnit();
  if (!unit) return false;
  const GridData& grid = *Current::Town()->Data->Grid;
  const NodePassageRules rules = unit->BaseNodePassageRules();
  const FixedVector2 tap(a_groundPos.x, a_groundPos.z);
  IntVector2 node;
  GridData::FindClosestNode(tap, node);
  const FixedValue reach = m_deploymentBuildingTolerance;
  bool found = false;
  FixedValue closest;
  FixedVector2 best;
  bool isSecondRing = false;
  grid.RadialTileSearch({(node.X - 1) / 2, (node.Y - 1) / 2}, 1, 1, tap, [&](const std::vector<IntVector2>& a_ring) {
    for (IntVector2 tile : a_ring) {
      const FixedVector2 centre =
          GridData::GenerateGridToWorldCoordinates(tile) + FixedVector2(HALF_TILE_SIZE, HALF_TILE_SIZE);
      if (!grid.IsNodeClear({centre.x, FixedValue(), centre.y}, rules) || !IsTileDeployable(tile, a_inSuppressedZone)) {
        continue;
      }
      const FixedValue distance = (tap - centre).Magnitude();
      if (distance >= reach || (found && distance >= closest)) continue;
      found = true;
      closest = distance;
      best = centre;
    }
    return found || std::exchange(isSecondRing, true);
  });
  if (found) a_groundPos = {best.x.ToFloat(), a_groundPos.y, best.y.ToFloat()};
  return found;
}

namespace {

enum class Ground { None, Deployable, Suppressed };

Ground GroundAt(IntVector2 a_tile) {
  switch (Current::Town()->DeploymentGrid->GetDeploymentType(a_tile.X, a_tile.Y)) {
    case DeploymentType::Deployable:
      return Ground::Deployable;
    case DeploymentType::Suppressible:
      return Current::Town()->DeploymentZonesSuppressed ? Ground::Suppressed : Ground::Deployable;
    default:
      return Ground::None;
  }
}

// Finds the point of a tile that is nearest to a_at in one dimension, slightly inside the tile. gap is the distance to
// the tile's edge.
struct Place {
  float at;
  float gap;
};
Place OnTile(float a_at, float a_tileStart) {
  const float end = a_tileStart + TownClientManager::c_tileSize;
  if (a_at < a_tileStart) return {a_tileStart + 1, a_tileStart - a_at};
  if (a_at > end) return {end - 1, end - a_at};
  return {a_at, 0};
}

}  // namespace

bool InputManager::IsTileDeployable(IntVector2 a_tilePos, bool& a_suppressedZone) {
  const Ground ground = GroundAt(a_tilePos);
  a_suppressedZone = ground == Ground::Suppressed;
  return ground == Ground::Deployable;
}

bool InputManager::IsPositionDeployable(Vector3& a_pos, float a_pushTolerance, bool& a_suppressedZone) {
  constexpr float c_size = TownClientManager::c_tileSize;
  const IntVector2 tile = DeploymentGrid::WorldToTileCoordinates({a_pos.x, a_pos.z});
  const FixedValue tiles = FixedValue(a_pushTolerance) / TILE_SIZE;
  const int32_t reach = std::max(tiles.ToInt() + (FixedValue(tiles.ToInt()) < tiles ? 1 : 0), 1);
  Ground best = Ground::None;
  Vector2 bestPoint;
  float bestDistance = 0;
  for (int32_t x = tile.X - reach; x <= tile.X + reach; ++x) {
    for (int32_t z = tile.Y - reach; z <= tile.Y + reach; ++z) {
      const float left = static_cast<float>(x) * c_size;
      const float near = static_cast<float>(z) * c_size;
      const bool isInReach = a_pos.x > left - a_pushTolerance && a_pos.x < left + c_size + a_pushTolerance &&
                             a_pos.z > near - a_pushTolerance && a_pos.z < near + c_size + a_pushTolerance;
      const Ground ground = isInReach ? GroundAt({x, z}) : Ground::None;
      if (ground == Ground::None || (ground == Ground::Suppressed && best == Ground::Deployable)) continue;
      const Place across = OnTile(a_pos.x, left);
      const Place along = OnTile(a_pos.z, near);
      const float distance = Vector2(across.gap, along.gap).Magnitude();
      if (ground == best && distance >= bestDistance) continue;
      best = ground;
      bestPoint = {across.at, along.at};
      bestDistance = distance;
    }
  }
  a_suppressedZone = best == Ground::Suppressed;
  if (best != Ground::Deployable) return false;
  a_pos.x = bestPoint.x;
  a_pos.z = bestPoint.y;
  return true;
}

// --- Feedback for invalid positions ---

int32_t InputManager::InvalidTouchTID() const {
  return m_invalidSpawnFeedbackData ? m_invalidSpawnFeedbackData->m_invalidTouchTID : 0;
}

static void RemoveFeedback(InvalidSpawnLocationDisplayInstance& a_display) {
  if (a_display.TouchDisplayObject) Destroy(a_display.TouchDisplayObject.Get());
  if (a_display.SuppressedIcon) a_display.SuppressedIcon->ReleaseObjectsToPool();
}

void InputManager::HandleIncorrectUnitPlacement(Vector3 a_worldPosition, bool a_suppressedDeploymentArea) {
  if (m_blockUnitDeployment) return;
  using Data = InvalidSpawnLocationFeedbackData;
  TownClientManager* town = TownClientManager::Instance();
  if (town) town->DisplayTemporaryGroundMarker({a_worldPosition.x, a_worldPosition.y, a_worldPosition.z}, false);
  if (!m_invalidSpawnFeedbackData || !m_invalidSpawnFeedbackData->IsValid()) return;
  const Data& data = *m_invalidSpawnFeedbackData;
  if (data.m_displayType == Data::DisplayType::WaitTillFinished && m_currentInvalidSpawnDisplay) return;

  Ref<InvalidSpawnLocationDisplayInstance> display = New<InvalidSpawnLocationDisplayInstance>();
  display->TouchDisplayObject = AssetCacher::Get().InstantiateSceneObject(data.m_invalidTouchTID);
  if (display->TouchDisplayObject) display->TouchDisplayObject->SetPosition(a_worldPosition);
  display->Duration = data.m_incorrectDeploymentPulse->m_curveDuration;
  if (data.m_displayType == Data::DisplayType::Override && m_currentInvalidSpawnDisplay) {
    HUDFloatyTxt::RemoveFloatTextType(HUDFloatyTxt::MsgType::COMBAT_INVALID_UNIT_PLACEMENT);
    m_currentInvalidSpawnDisplay->CleanUpRoutine.Stop();
    RemoveFeedback(*m_currentInvalidSpawnDisplay);
  }
  if (town && town->Renderer()) town->Renderer()->PulseDeploymentZonesIfVisible(data.m_incorrectDeploymentPulse);

  Ref<LocalizationText> message = data.m_invaidTouchMessage;
  if (Current::Combat()->InCombat() && !SelectedUnit()) {
    message = data.m_noUnitSelectedMessage;
  } else if (a_suppressedDeploymentArea) {
    message = data.m_suppressedAreaMessage;
    if (data.m_suppressedSDD > 0) {
      display->SuppressedIcon = New<CombatIconDisplay>();
      display->SuppressedIcon->CreateIconContainer({a_worldPosition.x, 10, a_worldPosition.z});
      display->SuppressedIcon->ShowCombatIcon(data.m_suppressedSDD, true);
    }
  }
  FightNotices::Show(message, std::max(static_cast<int32_t>(display->Duration), 1),
                     HUDFloatyTxt::MsgType::COMBAT_INVALID_UNIT_PLACEMENT);
  m_currentInvalidSpawnDisplay = display;
  display->CleanUpRoutine = Start(CleanUpInvalidSpawnDisplay(display));
}

Routine InputManager::CleanUpInvalidSpawnDisplay(Ref<InvalidSpawnLocationDisplayInstance> a_invalidSpawnDisplay) {
  co_await Seconds(a_invalidSpawnDisplay->Duration);
  if (m_currentInvalidSpawnDisplay == a_invalidSpawnDisplay) m_currentInvalidSpawnDisplay = nullptr;
  RemoveFeedback(*a_invalidSpawnDisplay);
  a_invalidSpawnDisplay->CleanUpRoutine = {};
}

// --- Targeted powers ---

void InputManager::OnPowerSelected(CombatPower* a_power) {
  m_selectedPower = a_power;
  m_powerState = PowerState::SELECTED;
  m_waitForRelease = true;
}

void InputManager::DeselectPower() {
  m_selectedPower = nullptr;
  m_powerState = PowerState::NONE;
  m_ExternalDraggedObject = nullptr;
  StopDragging();
  DestroyTargetIndicators();
}

void InputManager::DestroyTargetIndicators() {
  for (const Ref<Shape>& indicator : m_targetIndicators) indicator->Destroy();
  m_targetIndicators.clear();
}

// The power remains selected.
void InputManager::StopAiming() {
  DestroyTargetIndicators();
  m_ExternalDraggedObject = nullptr;
  m_powerState = PowerState::SELECTED;
}

void InputManager::ShowTargetIndicators(Vector2 a_pos) {
  m_powerState = PowerState::SHOWING;
  DestroyTargetIndicators();
  m_targetIndicators = Shape::InitializeTargetIndicators(m_selectedPower);
  if (m_targetIndicators.empty() || m_targetIndicators.front()->ShapeObjects().empty()) return;
  m_ExternalDraggedObject = m_targetIndicators.front()->ShapeObjects().front().m_shapeObject;
  for (const Ref<Shape>& indicator : m_targetIndicators) {
    indicator->UpdatePosition(MousePositionToGroundPosition(a_pos));
  }
}

void InputManager::MoveTargetIndicators(Vector2 a_pos) {
  if (IsDragging()) return StopAiming();
  for (size_t i = m_targetIndicators.size(); i-- > 0;) {
    const Ref<Shape> indicator = m_targetIndicators[i];
    if (indicator->HasUsers()) {
      m_ExternalDraggedObject = indicator->ShapeObjects().front().m_shapeObject;
      indicator->UpdatePosition(MousePositionToGroundPosition(a_pos));
    } else {
      m_targetIndicators.erase(m_targetIndicators.begin() + static_cast<ptrdiff_t>(i));
    }
  }
}

void InputManager::TouchPower(Vector2 a_position) {
  const RayHit hit = Rays::First(RayThrough(a_position), ClientConstants::Mask(ClientConstants::LAYERMASK_TOWN));
  if (hit && hit.object->Tag() == ClientConstants::TAG_TOWN && Screens::Powers()) {
    const FixedVector3 target = Current::Town()->Data->Grid->ClampPointToGridBounds({hit.point.x, 0.0f, hit.point.z});
    if (Screens::Powers()->OnActivatedPower(*m_selectedPower, target, true)) return DeselectPower();
  }
  StopAiming();
}

}  // namespace qorv
