// The part of TownClientManager for objects that are used in the town editor and in battles: markers, dust, range
// rings, shields and rubble.
#include <algorithm>
#include <array>

#include "assets/AssetCacher.h"
#include "client/buildings/BuildingRenderBehavior.h"
#include "client/combat/TintCurveBehaviour.h"
#include "client/effects/AutoReturnToPool.h"
#include "client/input/InputManager.h"
#include "client/town/AreaDrawerComponent.h"
#include "client/town/TownClientManager.h"
#include "client/town/TownRenderer.h"
#include "engine/view/Drawn.h"
#include "engine/view/RayBox.h"
#include "platform/pools/GameObjectPool.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "ui/base/Screens.h"

namespace qorv {

// --- Templates ---

void TownClientManager::LoadPrefabs(Ref<SceneObject>& a_obj, int32_t a_tid, int32_t a_preloadAmount) {
  a_obj = a_tid == 0 ? nullptr : AssetCacher::Get().CacheAsset(a_tid);
  if (a_obj && a_preloadAmount > 0) GameObjectPool::PrefillPool(a_tid, a_preloadAmount);
}

void TownClientManager::LoadPrefabs(std::vector<Ref<SceneObject>>& a_objArray, const std::vector<int32_t>& a_tidArray,
                                    const std::vector<int32_t>& a_preloadAmounts) {
  a_objArray.assign(a_tidArray.size(), nullptr);
  for (size_t i = 0; i < a_tidArray.size(); ++i) {
    LoadPrefabs(a_objArray[i], a_tidArray[i], i < a_preloadAmounts.size() ? a_preloadAmounts[i] : 0);
  }
}

void TownClientManager::UnloadPrefabs(const std::vector<int32_t>& a_tidArray) {
  for (const int32_t tid : a_tidArray) GameObjectPool::UnloadPool(tid, true);
}

void TownClientManager::LoadDefaultPrefabs() {
  if (m_loadedDefaults) return;
  LoadPrefabs(m_minRange, m_minRangeTID, 0);
  LoadPrefabs(m_maxRange, m_maxRangeTID, 0);
  LoadPrefabs(m_powerArea, m_powerAreaTID, 0);
  LoadPrefabs(m_buildingIsObjectiveIndicator, m_buildingIsObjectiveIndicatorTID, 0);
  LoadPrefabs(m_buildingShields, m_buildingShieldsTID, {});
  m_loadedDefaults = true;
}

void TownClientManager::LoadTownModificationPrefabs() {
  if (m_loadTownMods) return;
  LoadPrefabs(m_buildingPlacement, m_buildingPlacementTID, {});
  LoadPrefabs(m_buildingMoveArrow, m_buildingMoveArrowTID, 0);
  m_loadTownMods = true;
}

static std::vector<Ref<BuildingTileOccupant>> Buildings() {
  const GameInstance* game = Current::Game();
  if (!game || !game->CurrentTown) return {};
  return game->CurrentTown->Data->Grid->GetBuildings(false);
}
static BuildingRenderBehavior* ViewOf(const Ref<BuildingTileOccupant>& a_building) {
  return BuildingRenderBehavior::Of(a_building->BuildingInstance());
}

void TownClientManager::LoadCombatPrefabs(ICombatPreloader* /*a_preloader*/) {
  if (m_loadedCombat) return;
  constexpr int32_t c_widest = 4;
  constexpr int32_t c_widestTower = 2;
  std::vector<int32_t> sites(c_widest);
  std::vector<int32_t> fodderHits(c_widest);
  std::vector<int32_t> towerHits(c_widestTower);
  for (const Ref<BuildingTileOccupant>& building : Buildings()) {
    const BuildingTemplate& kind = *building->BuildingInstance()->Template();
    const int32_t width = std::clamp(kind.Dimension.X, 1, c_widest);
    if (kind.IsFodderBuilding()) {
      ++fodderHits[static_cast<size_t>(width) - 1];
    } else if (kind.IsTowerSupport() || kind.IsDefenseBuilding()) {
      ++towerHits[static_cast<size_t>(std::min(width, c_widestTower)) - 1];
    }
    const BuildingRenderBehavior* view = ViewOf(building);
    if (view && view->CustomDestroyedSiteTID() != 0) {
      GameObjectPool::PrefillPool(view->CustomDestroyedSiteTID(), 1);
    } else {
      ++sites[static_cast<size_t>(width) - 1];
    }
  }
  constexpr int32_t c_starHits = 3;
  LoadPrefabs(m_destroyedSite, m_destroyedSiteTID, sites);
  LoadPrefabs(m_towerHitEffects, m_towerHitEffectsTID, towerHits);
  LoadPrefabs(m_starBuildingHitEffects, m_starBuildingHitEffectsTID, c_starHits);
  LoadPrefabs(m_fodderBuildingHitEffects, m_fodderBuildingHitEffectsTID, fodderHits);
  m_loadedCombat = true;
}

void TownClientManager::UnloadCombatPrefabs() {
  if (!m_loadedCombat) return;
  UnloadPrefabs(m_destroyedSiteTID);
  UnloadPrefabs(m_towerHitEffectsTID);
  UnloadPrefabs({m_starBuildingHitEffectsTID});
  UnloadPrefabs(m_fodderBuildingHitEffectsTID);
  for (const Ref<BuildingTileOccupant>& building : Buildings()) {
    const BuildingRenderBehavior* view = ViewOf(building);
    if (view && view->CustomDestroyedSiteTID() != 0) UnloadPrefabs({view->CustomDestroyedSiteTID()});
  }
  m_loadedCombat = false;
}

// --- Markers ---

SceneObject* TownClientManager::CreateTileMarker(int32_t a_tid, Vector3 a_position, Vector2 a_scale, Color a_color,
                                                 Ref<Drawn>& a_renderer) {
  SceneObject* marker = GameObjectPool::GetFromPool(a_tid);
  if (!marker) return nullptr;
  marker->SetActive(true);
  SceneObject* quad = marker->FindChild("Quad");
  if (!quad) return marker;
  quad->SetLocalScale(Vector3(a_scale, 1));
  a_renderer = quad->Get<Drawn>();
  if (a_renderer && a_renderer->OwnMaterial()) {
    a_renderer->OwnMaterial()->SetColor("_tintColor", a_color);
    a_renderer->OwnMaterial()->SetNumber("_tintAmount", 1);
  }
  marker->SetPosition(a_position);
  return marker;
}
SceneObject* TownClientManager::CreateGroundMarker(Vector3 a_position, Vector2 a_scale, Color a_color,
                                                   Ref<Drawn>& a_renderer) {
  return CreateTileMarker(m_groundMarkerPrefabTID, a_position, a_scale, a_color, a_renderer);
}
SceneObject* TownClientManager::CreateRangeMarker(Vector3 a_position, Vector2 a_scale, Color a_color,
                                                  Ref<Drawn>& a_renderer) {
  return CreateTileMarker(m_rangeMarkerPrefabTID, a_position, a_scale, a_color, a_renderer);
}

SceneObject* TownClientManager::CreateDeploymentZoneMarker(Vector3 a_position, Ref<AreaDrawerComponent>& a_renderer) {
  SceneObject* zone = m_renderer ? m_renderer->CreateTownEditDeploymentZoneObject(a_renderer) : nullptr;
  if (zone) zone->SetPosition(a_position);
  return zone;
}

void TownClientManager::DisplayTemporaryGroundMarker(FixedVector3 a_position, bool a_success) {
  constexpr float c_height = 0.1f;
  constexpr float c_seconds = 0.5f;
  Vector3 place = GridData::GridToWorldCoordinatesCentered(GridData::WorldToGridCoordinates(a_position)).ToVector();
  place.y = c_height;
  Ref<Drawn> drawn;
  const SceneObject* marker =
      CreateTileMarker(m_autoReleaseGroundMarkerPrefabTID, place, {c_tileSize, c_tileSize}, Color::Clear, drawn);
  if (!marker) return;
  const Ref<TintCurveBehaviour> tint = marker->GetInChildren<TintCurveBehaviour>(true);
  if (!tint) return;
  tint->SetActiveCurve(a_success ? "UnitDeploymentSuccess" : "UnitDeploymentFailure", c_seconds);
  if (auto* release = marker->Get<AutoReturnToPool>()) {
    release->OnReturning.Add(tint.Get(), [tint](AutoReturnToPool*) { tint->StopCurrentTintCurve(); });
  }
}

// --- Dust ---

void TownClientManager::PlayDustFXForBuilding(int32_t a_buildingSize, Vector3 a_position) {
  if (TownVisible() && !Screens::IsMapOpen()) {
    CreateDustFXForBuilding(a_buildingSize, a_position);
  } else {
    m_dustCloudList.emplace_back(a_buildingSize, a_position);
  }
}

void TownClientManager::CreateDustFXForBuilding(int32_t a_buildingSize, Vector3 a_position) {
  if (m_townMode != Town::Home) return;
  CreatePlacementDust(a_buildingSize, a_position);
}

void TownClientManager::CreatePlacementDust(int32_t a_buildingSize, Vector3 a_position) {
  constexpr float c_seconds = 5;
  LoadTownModificationPrefabs();
  if (m_buildingPlacement.empty() || a_buildingSize < 1) return;
  const Ref<SceneObject>& dust =
      m_buildingPlacement[std::min(m_buildingPlacement.size(), static_cast<size_t>(a_buildingSize)) - 1];
  if (!dust) return;
  SceneObject* cloud = SceneObject::Clone(*dust);
  cloud->SetPosition(a_position);
  Destroy(cloud, c_seconds);
}

void TownClientManager::PlayDelayedDustFx() {
  for (const auto& [size, position] : std::exchange(m_dustCloudList, {})) CreateDustFXForBuilding(size, position);
}

// --- Touches while a building is moved ---

static void SetBoxesEnabled(const BuildingRenderBehavior* a_view, bool a_enabled) {
  if (!a_view) return;
  for (RayBox* box : a_view->Owner().GetAllInChildren<RayBox>(true)) box->SetEnabled(a_enabled);
}

void TownClientManager::DeactivatePlacedBuildingsBoxComponent() {
  const SceneObject* moved = InputManager::HasInstance() ? InputManager::Instance()->GetSelectedObject() : nullptr;
  for (const Ref<BuildingTileOccupant>& building : Buildings()) {
    const BuildingRenderBehavior* view = ViewOf(building);
    if (view && &view->Owner() != moved) SetBoxesEnabled(view, false);
  }
}
void TownClientManager::ReactivatePlacedBuildingsBoxComponent() {
  for (const Ref<BuildingTileOccupant>& building : Buildings()) SetBoxesEnabled(ViewOf(building), Enabled());
}

}  // namespace qorv
