// Shows the player's own town and other towns that the player visits or attacks. Creates the PlayerInstance, draws the
// town with TownRenderer, and contains the parent objects for everything that belongs to a town. Also creates markers,
// dust and other objects for editing and battles.
//
// Implemented in TownClientManager.cpp, TownGains.cpp (levels and new units), TownTemplates.cpp (markers, dust,
// templates) and TownGroundMarks.cpp (console commands).
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/animation/Curve.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/math/FixedVectors.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/grid/TileSize.h"

namespace qorv {

class AreaDrawerComponent;
class BuildingData;
class BuildingRenderBehavior;
class Drawn;
class ICombatPreloader;
class Light;
class LocalizationText;
class LogSubSystem;
class Routine;
class SoundSource;
class TowerDataTemplate;
class TownData;
class TownRenderer;
class UnitTemplate;

class TownClientManager final : public Component {
  QORV_TYPE(TownClientManager, Component)
 public:
  using Town = qorv::TownMode;

  static constexpr float c_tileSize = 11;
  static constexpr float c_halfTileSize = 5.5f;
  static constexpr float c_quarterTileSize = 2.75f;
  static constexpr FixedValue TILE_SIZE = qorv::TILE_SIZE;
  static constexpr FixedValue INV_TILE_SIZE = qorv::INV_TILE_SIZE;
  static constexpr FixedValue TILE_SIZE_SQR = qorv::TILE_SIZE_SQR;
  static constexpr FixedValue HALF_TILE_SIZE = qorv::HALF_TILE_SIZE;
  static constexpr FixedValue HALF_TILE_SIZE_SQR = qorv::HALF_TILE_SIZE_SQR;
  static constexpr FixedValue QUARTER_TILE_SIZE = qorv::QUARTER_TILE_SIZE;
  static constexpr FixedValue EIGHTH_TILE_SIZE = qorv::EIGHTH_TILE_SIZE;
  static inline bool s_enablePOIUnits = true;
  static LogSubSystem& SubSys;

  TownClientManager();
  ~TownClientManager() override;

  static TownClientManager* Instance() { return s_instance; }  // null outside the game scene
  static TownClientManager& Get() {                            // throws outside the game scene
    if (!s_instance) ThrowMissingObject(nullptr);
    return *s_instance;
  }
  using Component::Get;
  static bool HasInstance() { return s_instance != nullptr; }

  // --- Current town ---
  Town TownMode() const { return m_townMode; }
  void SetTownMode(Town a_mode) { m_townMode = a_mode; }
  bool ViewingRemoteTown() const { return m_townMode != Town::Home; }
  TownRenderer* Renderer() const;  // null until the player's town has been created
  bool IsLoadingTown() const { return m_loadingTown || m_waitingForEnvLoad; }
  void SetIsLoadingTown(bool a_loading) { m_loadingTown = a_loading; }
  static bool LoadingMap();
  static inline bool PlayerLoaded = false;  // true after the player's town was loaded for the first time
  // Calls a_event immediately if the player is already loaded.
  void RegisterOnPlayerLoadedEvent(std::function<void()> a_event);
  Event<> OnPlayerReloadedEvent;  // raised after each reload
  bool IsShuttingDown() const { return m_isShuttingDown; }

  // --- Changing the town ---
  void PreviewTown(Ref<TownData> a_otherPlayerTown);  // shows the town as the target of an attack
  void LoadNewTown(Ref<TownData> a_data);             // call SetTownMode first
  void ReturnHome();
  void ReloadPlayerTown();
  void UnloadCurrentTown(bool a_gcCollect);
  void SetTown(Ref<TownInstance> a_town);
  void SpawnTown();
  void ReturnToMap(bool a_hideLoadingScreen);
  void ReturnToMapWithLoadingScreen();

  // --- Visibility ---
  bool TownVisible() const;
  void SetTownVisible(bool a_visible);
  bool WorldMapVisible() const;
  void SetWorldMapVisible(bool a_visible);
  bool RegionMapVisible() const;
  void SetRegionMapVisible(bool a_visible);
  // Parent objects for everything that belongs to a town or a map. Created by OnStarted and destroyed with the scene.
  static Ref<SceneObject> BuildingContainer;
  static Ref<SceneObject> EffectContainer;
  static Ref<SceneObject> UnitContainer;
  static Ref<SceneObject> WorldMapTileContainer;
  static Ref<SceneObject> WorldMapRegionContainer;

  // --- Events in the town ---
  static Event<> OnBuildingMoveHandler;  // raised when the player starts to move a building
  static void RaiseBuildingMoveEvent();
  static void UnsubscribeAllMoveHandlers();
  Event<BuildingInstance&> del_BuildingUpdated;
  void UpdatedBuilding(BuildingInstance& a_BI);
  static Event<BuildingData&> del_ConstructionComplete;
  static Event<BuildingRenderBehavior&> del_AbilityComplete;
  static Event<UnitTemplate&> del_ResearchComplete;
  static Event<int32_t> del_TownLevelChanged;
  void PlayAmbience(size_t a_wanted);  // 0: ambient sound of the town, 1: of the map
  void RequestUpdateSAFEIndicators() { m_updateSAFEIndicators = true; }
  void OnTownExperienceChanged(Experience& a_sender, const Experience::ChangedEventArgs& a_args);
  void OnGainedNewCitizen(UnitTemplate& a_template);
  void OnGainedNewTower(TowerDataTemplate& a_template);
  void LedgerTowersOnGridFirstLogin();

  // --- Markers on the ground. May be null. All except the deployment zones come from object pools ---
  SceneObject* CreateTileMarker(int32_t a_tid, Vector3 a_position, Vector2 a_scale, Color a_color,
                                Ref<Drawn>& a_renderer);
  SceneObject* CreateGroundMarker(Vector3 a_position, Vector2 a_scale, Color a_color, Ref<Drawn>& a_renderer);
  SceneObject* CreateRangeMarker(Vector3 a_position, Vector2 a_scale, Color a_color, Ref<Drawn>& a_renderer);
  SceneObject* CreateDeploymentZoneMarker(Vector3 a_position, Ref<AreaDrawerComponent>& a_renderer);
  // Marks a tile for a moment, in a color that shows whether a unit could be deployed there.
  void DisplayTemporaryGroundMarker(FixedVector3 a_position, bool a_success);

  // --- Dust clouds. a_buildingSize is the width in tiles ---
  // If the town is not visible, the dust is shown later.
  void PlayDustFXForBuilding(int32_t a_buildingSize, Vector3 a_position);
  void CreateDustFXForBuilding(int32_t a_buildingSize, Vector3 a_position);  // only in the player's own town
  void CreatePlacementDust(int32_t a_buildingSize, Vector3 a_position);
  void PlayDelayedDustFx();

  // --- Other buildings ignore touches while one is moved ---
  void DeactivatePlacedBuildingsBoxComponent();
  void ReactivatePlacedBuildingsBoxComponent();

  // --- Templates for editing and battles. May be null. Index in lists: the building's width in tiles, minus 1 ---
  void LoadPrefabs(Ref<SceneObject>& a_obj, int32_t a_tid, int32_t a_preloadAmount);
  void LoadPrefabs(std::vector<Ref<SceneObject>>& a_objArray, const std::vector<int32_t>& a_tidArray,
                   const std::vector<int32_t>& a_preloadAmounts);
  void UnloadPrefabs(const std::vector<int32_t>& a_tidArray);
  void LoadDefaultPrefabs();
  void LoadTownModificationPrefabs();
  void LoadCombatPrefabs(ICombatPreloader* a_preloader);
  void UnloadCombatPrefabs();
  Ref<SceneObject> m_minRange;
  Ref<SceneObject> m_maxRange;
  Ref<SceneObject> m_powerArea;
  Ref<SceneObject> m_buildingIsObjectiveIndicator;
  std::vector<Ref<SceneObject>> m_buildingShields;
  std::vector<Ref<SceneObject>> m_buildingPlacement;
  Ref<SceneObject> m_buildingMoveArrow;
  std::vector<Ref<SceneObject>> m_destroyedSite;
  std::vector<Ref<SceneObject>> m_towerHitEffects;
  Ref<SceneObject> m_starBuildingHitEffects;
  std::vector<Ref<SceneObject>> m_fodderBuildingHitEffects;

  // --- Set by console commands ---
  bool ShowPathNodes = false;
  bool DisplayGridCoordinates = false;

  // --- Set by the .tree file. Times are in seconds ---
  int32_t m_minimumLevelForPvP = 1;
  int32_t m_maxLevelForDefeatTips = 5;
  int32_t m_maxNumPvPRetries = -1;
  int32_t m_costForPvPRetry = 100;
  float m_suspendTimeoutSeconds = 300;
  float m_preCombatRetreatTimeoutSeconds = 300;
  float m_postCombatCelebrateDelay = 2;
  float m_battleWonPause = 4;  // pause before the results are shown
  float m_battleLostPause = 4;
  std::string m_powerAvailableSound = "UI_Combat_UnitAvailable";
  std::string m_unitAvailableSound = "UI_Combat_UnitAvailable";
  std::string m_selectedUnitAvailableSound = "UI_Combat_UnitAvailable";
  Color TileRangeMarkerColor{0, 1, 1};
  Color AdditionalCrystalStatColor;
  Curve m_gunTowerSlewCurve;
  Curve m_tutorialDZHighlightCurve;
  Ref<SceneObject> m_Skybox;
  std::string GhostWallShader;
  Ref<LocalizationText> m_townVisitFailTitle;
  Ref<LocalizationText> m_townVisitFailMessage;
  int32_t DefenseTimePeriod = 0;  // minutes
  int32_t m_groundMarkerPrefabTID = 0;
  int32_t m_rangeMarkerPrefabTID = 0;
  int32_t m_autoReleaseGroundMarkerPrefabTID = 0;
  Ref<Light> m_sceneLight;
  int32_t m_minRangeTID = 0;
  int32_t m_maxRangeTID = 0;
  int32_t m_powerAreaTID = 0;
  int32_t m_buildingIsObjectiveIndicatorTID = 0;
  std::vector<int32_t> m_buildingShieldsTID;
  std::vector<int32_t> m_buildingPlacementTID;
  int32_t m_buildingMoveArrowTID = 0;
  std::vector<int32_t> m_destroyedSiteTID;
  std::vector<int32_t> m_towerHitEffectsTID;
  int32_t m_starBuildingHitEffectsTID = 0;
  std::vector<int32_t> m_fodderBuildingHitEffectsTID;

  int32_t MaxLevelForDefeatTips() const { return m_maxLevelForDefeatTips; }
  int32_t MaxNumPvPRetries() const { return m_maxNumPvPRetries; }
  int32_t CostForPvPRetry() const { return m_costForPvPRetry; }
  std::string AdditionalCrystalStatColorString() const;
  static int32_t DefenseTimePeriodMinutes() { return s_instance ? s_instance->DefenseTimePeriod : 0; }
  int32_t GroundMarkerPrefabTID() const { return m_groundMarkerPrefabTID; }
  int32_t RangeMarkerPrefabTID() const { return m_rangeMarkerPrefabTID; }
  int32_t AutoReleaseGroundMarkerPrefabTID() const { return m_autoReleaseGroundMarkerPrefabTID; }
  Light* SceneLight() const;

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnDebugPanel() override;
  void OnPaused(bool a_paused) override;
  void OnQuit() override;
  void OnDestroyed() override;

 private:
  class Port;  // implements the simulation's TownViewPort

  void InitializeManager();
  Routine CreatePlayerInstanceCR();
  void MakePlayer();
  void SetUpPlayer();
  void ShowNewTown(Ref<TownInstance> a_town);
  void LeaveCurrentTown(bool a_gcCollect);  // can also be called during a battle
  Routine ReturnToMapCR();
  void MarkPathNodes() const;

  static inline TownClientManager* s_instance = nullptr;

  Ref<TownRenderer> m_renderer;
  Town m_townMode = Town::Home;
  bool m_updateSAFEIndicators = false;
  bool m_waitingForEnvLoad = false;
  bool m_loadingTown = true;
  std::vector<std::pair<int32_t, Vector3>> m_dustCloudList;  // dust clouds to show when the town is visible again
  bool m_isShuttingDown = false;
  Event<> OnPlayerLoadedEvent;  // only raised once
  bool m_loadedDefaults = false;
  bool m_loadedCombat = false;
  bool m_loadTownMods = false;
  std::vector<Ref<SoundSource>> m_ambientSounds;
  mutable std::string m_additionalStatColorString;
};

}  // namespace qorv
