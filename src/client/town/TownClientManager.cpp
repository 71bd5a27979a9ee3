#include "client/town/TownClientManager.h"

#include "client/NotBuilt.h"
#include "client/town/TownRenderer.h"
#include "engine/sound/SoundComponents.h"
#include "engine/view/Light.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"

namespace qorv {

QORV_DESCRIBE(TownClientManager) {
  type.Add("m_minimumLevelForPvP", &Self::m_minimumLevelForPvP);
  type.Add("m_maxLevelForDefeatTips", &Self::m_maxLevelForDefeatTips);
  type.Add("m_maxNumPvPRetries", &Self::m_maxNumPvPRetries);
  type.Add("m_costForPvPRetry", &Self::m_costForPvPRetry);
  type.Add("m_suspendTimeoutSeconds", &Self::m_suspendTimeoutSeconds);
  type.Add("m_preCombatRetreatTimeoutSeconds", &Self::m_preCombatRetreatTimeoutSeconds);
  type.Add("m_postCombatCelebrateDelay", &Self::m_postCombatCelebrateDelay);
  type.Add("m_powerAvailableSound", &Self::m_powerAvailableSound);
  type.Add("m_unitAvailableSound", &Self::m_unitAvailableSound);
  type.Add("m_selectedUnitAvailableSound", &Self::m_selectedUnitAvailableSound);
  type.Add("TileRangeMarkerColor", &Self::TileRangeMarkerColor);
  type.Add("AdditionalCrystalStatColor", &Self::AdditionalCrystalStatColor);
  type.Add("m_gunTowerSlewCurve", &Self::m_gunTowerSlewCurve);
  type.Add("m_tutorialDZHighlightCurve", &Self::m_tutorialDZHighlightCurve);
  type.Add("m_Skybox", &Self::m_Skybox);
  type.Add("GhostWallShader", &Self::GhostWallShader);
  type.Add("m_townVisitFailTitle", &Self::m_townVisitFailTitle);
  type.Add("m_townVisitFailMessage", &Self::m_townVisitFailMessage);
  type.Add("DefenseTimePeriod", &Self::DefenseTimePeriod);
  type.Add("m_groundMarkerPrefabTID", &Self::m_groundMarkerPrefabTID);
  type.Add("m_rangeMarkerPrefabTID", &Self::m_rangeMarkerPrefabTID);
  type.Add("m_autoReleaseGroundMarkerPrefabTID", &Self::m_autoReleaseGroundMarkerPrefabTID);
  type.Add("m_sceneLight", &Self::m_sceneLight);
  type.Add("m_minRangeTID", &Self::m_minRangeTID);
  type.Add("m_maxRangeTID", &Self::m_maxRangeTID);
  type.Add("m_powerAreaTID", &Self::m_powerAreaTID);
  type.Add("m_buildingIsObjectiveIndicatorTID", &Self::m_buildingIsObjectiveIndicatorTID);
  type.Add("m_buildingShieldsTID", &Self::m_buildingShieldsTID);
  type.Add("m_buildingPlacementTID", &Self::m_buildingPlacementTID);
  type.Add("m_buildingMoveArrowTID", &Self::m_buildingMoveArrowTID);
  type.Add("m_destroyedSiteTID", &Self::m_destroyedSiteTID);
  type.Add("m_towerHitEffectsTID", &Self::m_towerHitEffectsTID);
  type.Add("m_starBuildingHitEffectsTID", &Self::m_starBuildingHitEffectsTID);
  type.Add("m_fodderBuildingHitEffectsTID", &Self::m_fodderBuildingHitEffectsTID);
}

LogSubSystem& TownClientManager::SubSys = LogSubSystem::Create("TownClientManager", LogLevel::All);

Ref<SceneObject> TownClientManager::BuildingContainer;
Ref<SceneObject> TownClientManager::EffectContainer;
Ref<SceneObject> TownClientManager::UnitContainer;
Ref<SceneObject> TownClientManager::WorldMapTileContainer;
Ref<SceneObject> TownClientManager::WorldMapRegionContainer;

Event<> TownClientManager::OnBuildingMoveHandler;
Event<BuildingData&> TownClientManager::del_ConstructionComplete;
Event<BuildingRenderBehavior&> TownClientManager::del_AbilityComplete;
Event<UnitTemplate&> TownClientManager::del_ResearchComplete;
Event<int32_t> TownClientManager::del_TownLevelChanged;

TownClientManager::TownClientManager() = default;
TownClientManager::~TownClientManager() = default;

void TownClientManager::OnCreated() {
  s_instance = this;
}
void TownClientManager::OnDestroyed() {
  if (s_instance == this) s_instance = nullptr;
}
void TownClientManager::OnQuit() {
  m_isShuttingDown = true;
}
void TownClientManager::OnFrame() {}
void TownClientManager::OnPaused(bool /*a_paused*/) {}
void TownClientManager::OnFocus(bool /*a_focused*/) {}

TownRenderer* TownClientManager::Renderer() const {
  return m_renderer.Get();
}
Light* TownClientManager::SceneLight() const {
  return m_sceneLight.Get();
}

void TownClientManager::RegisterOnPlayerLoadedEvent(std::function<void()> a_event) {
  if (!a_event) return;
  if (PlayerLoaded) {
    a_event();
  } else {
    OnPlayerLoadedEvent.Add(this, std::move(a_event));
  }
}

void TownClientManager::RaiseBuildingMoveEvent() {
  OnBuildingMoveHandler.Raise();
}
void TownClientManager::UnsubscribeAllMoveHandlers() {
  OnBuildingMoveHandler.Clear();
}
void TownClientManager::UpdatedBuilding(BuildingInstance& a_BI) {
  del_BuildingUpdated.Raise(a_BI);
}

void TownClientManager::PreviewTown(Ref<TownData> /*a_otherPlayerTown*/) {
  NotBuilt("TownClientManager::PreviewTown");
}
void TownClientManager::LoadNewTown(Ref<TownData> /*a_data*/) {
  NotBuilt("TownClientManager::LoadNewTown");
}
void TownClientManager::ReturnHome() {
  NotBuilt("TownClientManager::ReturnHome");
}
void TownClientManager::ReloadPlayerTown() {
  NotBuilt("TownClientManager::ReloadPlayerTown");
}
void TownClientManager::UnloadCurrentTown(bool /*a_gcCollect*/) {
  NotBuilt("TownClientManager::UnloadCurrentTown");
}
void TownClientManager::SetTown(Ref<TownInstance> /*a_town*/) {
  NotBuilt("TownClientManager::SetTown");
}
void TownClientManager::SpawnTown() {
  NotBuilt("TownClientManager::SpawnTown");
}
void TownClientManager::ReturnToMap(bool /*a_hideLoadingScreen*/) {
  NotBuilt("TownClientManager::ReturnToMap");
}
void TownClientManager::ReturnToMapWithLoadingScreen() {
  NotBuilt("TownClientManager::ReturnToMapWithLoadingScreen");
}
bool TownClientManager::TownVisible() const {
  NotBuilt("TownClientManager::TownVisible");
}
void TownClientManager::SetTownVisible(bool /*a_visible*/) {
  NotBuilt("TownClientManager::SetTownVisible");
}
bool TownClientManager::WorldMapVisible() const {
  NotBuilt("TownClientManager::WorldMapVisible");
}
void TownClientManager::SetWorldMapVisible(bool /*a_visible*/) {
  NotBuilt("TownClientManager::SetWorldMapVisible");
}
bool TownClientManager::RegionMapVisible() const {
  NotBuilt("TownClientManager::RegionMapVisible");
}
void TownClientManager::SetRegionMapVisible(bool /*a_visible*/) {
  NotBuilt("TownClientManager::SetRegionMapVisible");
}
void TownClientManager::OnTownExperienceChanged(Experience& /*a_sender*/,
                                                const Experience::ChangedEventArgs& /*a_args*/) {
  NotBuilt("TownClientManager::OnTownExperienceChanged");
}
void TownClientManager::OnGainedNewCitizen(UnitTemplate& /*a_template*/) {
  NotBuilt("TownClientManager::OnGainedNewCitizen");
}
void TownClientManager::OnGainedNewTower(TowerDataTemplate& /*a_template*/) {
  NotBuilt("TownClientManager::OnGainedNewTower");
}
void TownClientManager::LedgerTowersOnGridFirstLogin() {
  NotBuilt("TownClientManager::LedgerTowersOnGridFirstLogin");
}
SceneObject* TownClientManager::CreateTileMarker(int32_t /*a_tid*/, Vector3 /*a_position*/, Vector2 /*a_scale*/,
                                                 Color /*a_color*/, Ref<Drawn>& /*a_renderer*/) {
  NotBuilt("TownClientManager::CreateTileMarker");
}
SceneObject* TownClientManager::CreateGroundMarker(Vector3 /*a_position*/, Vector2 /*a_scale*/, Color /*a_color*/,
                                                   Ref<Drawn>& /*a_renderer*/) {
  NotBuilt("TownClientManager::CreateGroundMarker");
}
SceneObject* TownClientManager::CreateRangeMarker(Vector3 /*a_position*/, Vector2 /*a_scale*/, Color /*a_color*/,
                                                  Ref<Drawn>& /*a_renderer*/) {
  NotBuilt("TownClientManager::CreateRangeMarker");
}
SceneObject* TownClientManager::CreateDeploymentZoneMarker(Vector3 /*a_position*/,
                                                           Ref<AreaDrawerComponent>& /*a_renderer*/) {
  NotBuilt("TownClientManager::CreateDeploymentZoneMarker");
}
void TownClientManager::DisplayTemporaryGroundMarker(FixedVector3 /*a_position*/, bool /*a_success*/) {
  NotBuilt("TownClientManager::DisplayTemporaryGroundMarker");
}
void TownClientManager::PlayDustFXForBuilding(int32_t /*a_buildingSize*/, Vector3 /*a_position*/) {
  NotBuilt("TownClientManager::PlayDustFXForBuilding");
}
void TownClientManager::CreateDustFXForBuilding(int32_t /*a_buildingSize*/, Vector3 /*a_position*/) {
  NotBuilt("TownClientManager::CreateDustFXForBuilding");
}
void TownClientManager::PlayDelayedDustFx() {
  NotBuilt("TownClientManager::PlayDelayedDustFx");
}
void TownClientManager::DeactivatePlacedBuildingsBoxComponent() {
  NotBuilt("TownClientManager::DeactivatePlacedBuildingsBoxComponent");
}
void TownClientManager::ReactivatePlacedBuildingsBoxComponent() {
  NotBuilt("TownClientManager::ReactivatePlacedBuildingsBoxComponent");
}
void TownClientManager::LoadPrefabs(Ref<SceneObject>& /*a_obj*/, int32_t /*a_tid*/, int32_t /*a_preloadAmount*/) {
  NotBuilt("TownClientManager::LoadPrefabs");
}
void TownClientManager::LoadPrefabs(std::vector<Ref<SceneObject>>& /*a_objArray*/,
                                    const std::vector<int32_t>& /*a_tidArray*/,
                                    const std::vector<int32_t>& /*a_preloadAmounts*/) {
  NotBuilt("TownClientManager::LoadPrefabs");
}
void TownClientManager::UnloadPrefabs(const std::vector<int32_t>& /*a_tidArray*/) {
  NotBuilt("TownClientManager::UnloadPrefabs");
}
void TownClientManager::LoadDefaultPrefabs() {
  NotBuilt("TownClientManager::LoadDefaultPrefabs");
}
void TownClientManager::LoadTownModificationPrefabs() {
  NotBuilt("TownClientManager::LoadTownModificationPrefabs");
}
void TownClientManager::LoadCombatPrefabs(ICombatPreloader* /*a_preloader*/) {
  NotBuilt("TownClientManager::LoadCombatPrefabs");
}
void TownClientManager::UnloadCombatPrefabs() {
  NotBuilt("TownClientManager::UnloadCombatPrefabs");
}
std::string TownClientManager::AdditionalCrystalStatColorString() const {
  NotBuilt("TownClientManager::AdditionalCrystalStatColorString");
}
void TownClientManager::OnStarted() {
  NotBuilt("TownClientManager::OnStarted");
}

}  // namespace qorv
