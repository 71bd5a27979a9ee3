// The view of a building, wall or gate in the town. The simulation reports changes through the interface BuildingView.
// InputManager and the placement managers call the view while the player moves the building. The view and the building
// refer to each other:
//
//   BuildingRenderBehavior* view = BuildingRenderBehavior::Of(building);   // null if the building has no view
//   BuildingInstance* building = view->Instance();
//
// Implemented in BuildingRenderBehavior.cpp, BuildingMoveLook.cpp (selection, movement, placement) and
// BuildingCombatLook.cpp (battles, cinematics).
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/combat/AttachNodeInfo.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/math/FixedValue.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/town/buildings/BuildingPlacementEventData.h"

namespace qorv {

class AnimationEventSoundBehavior;
class Animator;
class BuildingClientMeshData;
class BuildingDataRenderController;
class BuildingDeploymentRenderer;
class ClipPlayer;
class CombatIconDisplay;
class Drawn;
class InWorld_Healthbar;
class InWorld_Level;
class LogSubSystem;
class RayBox;
class ShieldComponentGather;
class TintCurveBehaviour;
class TowerClientData;
class UI3DFXHelper;
class UnitOffsetSettings;
class VFXInstanceInfo;

class BuildingRenderBehavior final : public Component, public BuildingView {
  QORV_TYPE(BuildingRenderBehavior, Component)
 public:
  using VFXInstanceInfo = qorv::VFXInstanceInfo;

  static constexpr Vector3 GROUND_MARKER_OFFSET{0, 0.5f, 0};
  static constexpr FixedValue GROUND_NODE_OFFSET{5};  // height of the rings of nodes at which shots hit a shield
  static constexpr FixedValue FLYER_NODE_OFFSET{25};
  static constexpr const char* SHIELD_OFF_TRIGGER = "ShieldOff";
  static constexpr const char* SHIELD_ON_TRIGGER = "ShieldOn";
  static constexpr float ROTATION_INCREMENT = 90;
  static constexpr float c_moveRaiseHeight = 8;
  static constexpr const char* PreviewTintCurve = "Preview";
  static constexpr const char* HealthUpTintCurve = "HealthUp";
  static LogSubSystem& SubSys;

  BuildingRenderBehavior();
  ~BuildingRenderBehavior() override;

  // Returns the view of a building. Returns null if the building is null or has no view.
  static BuildingRenderBehavior* Of(const BuildingInstance* a_building);
  static BuildingRenderBehavior* Of(const BuildingInstance& a_building) { return Of(&a_building); }

  // --- Building, template and colliders ---
  BuildingInstance* Instance() const;
  BuildingTemplate* Template() const override;
  void SetTemplate(Ref<BuildingTemplate> a_template);
  SceneObject* Object() const override { return &Owner(); }
  SceneObject* InfoParentNode() const { return m_infoParentNode.Get(); }  // parent of the name and level displays
  // False if the moved building cannot be placed at its current position.
  bool CanStandHere() const { return m_canStandHere; }
  int32_t CustomDestroyedSiteTID() const { return m_customDestroyedSiteTID; }
  qorv::TowerClientData* TowerClientData();
  TintCurveBehaviour* TintCurve();
  RayBox* BuildingCollider() const;
  void SetBuildingCollider(RayBox* a_collider);
  RayBox* TileCollider() const;
  void SetTileCollider(RayBox* a_collider);
  Ref<SceneObject> ChatNode;  // place above the building for displays; set by the .tree file, like UnitNode
  Ref<SceneObject> UnitNode;
  Ref<qorv::BuildingDataRenderController> BuildingDataRenderController;

  // --- Appearance ---
  void InitializeBuildingData(BuildingInstance& a_instance) override;
  void RefreshAppearance(bool a_bShowDestructionEffects) override;
  void AssignTile() override;
  void ClearGroundTile() override;
  bool TileIsVisible() const { return m_tileIsVisible; }
  void SetTileIsVisible(bool a_visible);
  void SetTileVisible(bool a_visible) override { SetTileIsVisible(a_visible); }
  void RemoveRubbleMesh();
  void RemoveRubble() override { RemoveRubbleMesh(); }
  void ShowHealthbar();
  void ShowHealthBar(bool a_show) override;
  void UpdateHealthBar(bool a_EaseIn, float a_shieldPercent);
  void HideHealthbar();
  void ShowLevel(bool a_show);
  void AnimateAwayLevel();
  void ShowObjectiveStar(bool a_show);
  void CreateObjectiveStar() { ShowHealthbar(); }
  void ShowIdleUnit();
  void RemoveIdleUnit();
  SceneObject* CreateInstanceForBuildingSize(const std::vector<int32_t>& a_prefabIDArray);
  static SceneObject* CreateInstanceFromPrefabArray(const std::vector<Ref<SceneObject>>& a_prefabArray,
                                                    int32_t a_minValue);
  void SetBuildingRotation(float a_degrees) override;
  void SetBuildingRotationFromIndex(int32_t a_rotIndex);
  void AnimateGate() override;
  void CelebrateTownLevelUp();
  void SetupFXForUIRendering();
  void PrepareForRemove() override;
  void DestroyBuilding() override;

  // --- Selection, movement and placement ---
  bool IsBeingMoved() const override { return m_isBeingMoved; }
  void SetBeingMoved(bool a_moved) override { m_isBeingMoved = a_moved; }
  void SetIsBeingMoved(bool a_moved) { m_isBeingMoved = a_moved; }
  bool InitialPlacement = false;  // true while a new building is placed for the first time
  std::optional<IntVector2> ParentPos() const override { return m_parentPos; }  // the tile it was last placed on
  void SetParentPos(IntVector2 a_tile) override { m_parentPos = a_tile; }
  void AttachToTown() override;
  void CopyPlacementFrom(const BuildingView& a_other) override;
  void SetPosition(Vector3 a_position) override;
  void SelectForMoving(bool a_canMoveCamera) override;
  void CreateBiggerCollider(Vector3 a_center, Vector3 a_size) override;
  void HideBiggerCollider() override;
  void OnSelectBuilding();
  void OnDeselectBuilding();
  void SetRenderControllerSelected();
  void SetRenderControllerUnselected() override;
  void RenderControllerRefreshRangeIndicators();
  void OnCreateBuilding(bool a_blockCameraMove);
  void OnMoveBuilding();
  void PrepareToMove();
  void MoveBuilding(Vector3 a_position);
  void MoveBuildingWithGroup(Vector3 a_position);
  Vector3 ClampOriginToGrid(Vector3 a_originPos) const;
  BuildingPlacementEventData CheckPosition();
  void SnapBuilding() override;
  void SetGroundMarker(bool a_isValid);
  void AddMovementObjects();
  void RemoveMovementObjects() override;
  void InitializeMovementVisualState(Color a_color);
  void ResetMovementVisualState();
  void AddGhostWallArrow(int32_t a_rot);
  void FitGhostWallBox();  // must be called after each move of a ghost wall with an arrow
  void AddMovementArrowWallGroup(Vector2 a_dir, int32_t a_rot, bool a_centered);
  void OnCreateGhostWall() override;
  void OnPlaceBuilding();
  void ShowPlacementEffect();
  void ConcludeMoveCanceled();
  void SetShadowVisibility(bool a_visible);
  // Highlights the buildings that the shield of a satellite tower covers. If a_newPos is set, a_building counts as
  // standing there.
  static void HighlightShieldedBldgs(BuildingInstance* a_building, std::optional<IntVector2> a_newPos);
  static void DeselectShieldedBldgs(BuildingInstance* a_building);

  // --- Battles and cinematics ---
  void EnterCombat() override;
  void ExitCombat() override;
  void OnDamageApplied() override;
  void OnShieldDamageApplied(float a_shieldPercent) override;
  void OnHealthUp();
  void OnShieldApplied() override;
  void OnShieldRemoved() override;
  void ShowShield() override;
  void HideShield() override;
  void DisplayStunnedFX() override;
  void RemoveStunnedFX() override;
  void DisplayTauntedFX() override;
  void RemoveTauntedFX() override;
  void ShowStatusEffectIndicator(int32_t a_iconTID) override;
  void StartTintCurve(const std::string& a_name, float a_duration) override;
  void StopTintCurve(const std::string& a_name) override;
  void EnterCinematicMode(float a_destroyBuildingDelay) override;
  void ExitCinematicMode() override;
  SceneObject* GetAttachNode(const std::string& a_nodeName, int32_t a_effectIndex, Vector3 a_location) override;
  void RegisterAttachNodeOverrides(const std::string& a_nodeKey, std::vector<Ref<SceneObject>> a_transforms) override;
  void UnregisterAttachNodeOverrides(const std::string& a_nodeKey) override;
  std::optional<Vector3> GetChatNodePosition() const override;
  SceneObject* GetChatNode() const override { return ChatNode.Get(); }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  void Forget();
  int32_t GroundTileTID() const;
  void ShowDestroyed(bool a_withEffects);
  void ShowDestructionEffect();
  void ChooseSound(SceneObject& a_effect, const char* a_ofWalls);
  void PlayDeathSound(SceneObject& a_effect);
  void DestroyLevel();
  Routine PlayIdleCR(Ref<UnitOffsetSettings> a_unit);
  void CreateVFXs();
  void DestroyVFXs();
  Routine CloseGateCR();
  Routine UnmuteCR(Ref<AnimationEventSoundBehavior> a_sounds);
  void ShowHealthOfHit(float a_shieldPercent);
  ShieldComponentGather* CreateShieldObject();
  Ref<Animator> TowerAnimator() const;
  Routine CollapseCR(float a_delay);
  void EvaluatePosition(BuildingPlacementEventData& a_record) const;
  SceneObject* AddArrow();
  Routine BlinkCR();

  // Set by the .tree file.
  Ref<RayBox> m_buildingCollider;
  Ref<RayBox> m_tileCollider;
  int32_t m_customDestroyedSiteTID = 0;  // template id; 0: use the rubble of the town
  std::string m_stopSFXOnDeath;
  Ref<SceneObject> m_chatNodeAnchor;
  AttachNodeInfo::List m_effectAttachNodes;
  std::vector<Ref<VFXInstanceInfo>> m_vfxInstanceInfos;
  Ref<SceneObject> m_meshRoot;
  Ref<BuildingClientMeshData> m_baseMesh;

  Ref<BuildingInstance> m_instance;
  Ref<BuildingTemplate> m_template;
  Ref<SceneObject> m_infoParentNode;
  Ref<qorv::TowerClientData> m_towerClientData;
  Ref<TintCurveBehaviour> m_tintCurve;
  double m_nextFlash = 0;  // game time; no short flash starts earlier
  Ref<ClipPlayer> m_meshAnim;

  // Displays and effects in addition to the mesh.
  Ref<SceneObject> m_groundTile;
  bool m_tileIsVisible = true;
  Ref<InWorld_Healthbar> m_healthDisplay;
  Ref<InWorld_Level> m_levelDisplay;
  Ref<SceneObject> m_rubble;
  Ref<UnitOffsetSettings> m_idleUnit;
  std::vector<Ref<UI3DFXHelper>> m_instancedVFXs;
  bool m_isGateOpen = false;
  RoutineHandle m_closeGateRoutine;
  Ref<SceneObject> m_stunnedFxInstance;
  Ref<CombatIconDisplay> m_iconDisplay;
  bool m_isShielded = false;
  Ref<ShieldComponentGather> m_shieldObject;

  // Used while the building is moved.
  Ref<SceneObject> m_biggerCollider;
  bool m_isBeingMoved = false;
  bool m_canStandHere = true;
  std::optional<IntVector2> m_parentPos;
  std::vector<Ref<SceneObject>> m_moveArrows;
  Ref<SceneObject> m_groundMarker;
  Ref<Drawn> m_groundMarkerRenderer;
  Ref<SceneObject> m_plotHole;
  Ref<SceneObject> m_plotGround;
  Ref<SceneObject> m_plotShadow;
  Ref<SceneObject> m_dustFX;
  Ref<BuildingDeploymentRenderer> m_deploymentRenderer;
};

}  // namespace qorv
