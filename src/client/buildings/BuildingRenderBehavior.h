// The view of one building, wall or gate of the town that is shown. The building tells it what happens through
// BuildingView, the input manager and the placement managers drive it while the player moves it. Each knows the other:
//
//   BuildingRenderBehavior* view = BuildingRenderBehavior::Of(building);   // none: it is not shown
//   BuildingInstance* building = view->Instance();
//
// The bodies stand in BuildingRenderBehavior.cpp (its parts and looks), BuildingMoveLook.cpp and
// BuildingCombatLook.cpp.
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
  static constexpr FixedValue GROUND_NODE_OFFSET{5};  // heights of the rings at which a shield is hit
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

  // From what the model knows to what the client does.
  static BuildingRenderBehavior* Of(const BuildingInstance* a_building);
  static BuildingRenderBehavior* Of(const BuildingInstance& a_building) { return Of(&a_building); }

  // --- What it shows ---
  BuildingInstance* Instance() const;
  BuildingTemplate* Template() const override;
  void SetTemplate(Ref<BuildingTemplate> a_template);
  SceneObject* Object() const override { return &Owner(); }
  SceneObject* InfoParentNode() const { return m_infoParentNode.Get(); }  // where names and levels hang
  bool CanStandHere() const { return m_canStandHere; }  // while it is held: what its mark on the ground shows
  int32_t CustomDestroyedSiteTID() const { return m_customDestroyedSiteTID; }
  qorv::TowerClientData* TowerClientData();
  TintCurveBehaviour* TintCurve();
  RayBox* BuildingCollider() const;
  void SetBuildingCollider(RayBox* a_collider);
  RayBox* TileCollider() const;
  void SetTileCollider(RayBox* a_collider);
  Ref<SceneObject> ChatNode;  // these two set in the content: over it, and where a unit stands on it
  Ref<SceneObject> UnitNode;
  Ref<qorv::BuildingDataRenderController> BuildingDataRenderController;

  // --- Its looks ---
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

  // --- While the player selects, moves and places it ---
  bool IsBeingMoved() const override { return m_isBeingMoved; }
  void SetBeingMoved(bool a_moved) override { m_isBeingMoved = a_moved; }
  void SetIsBeingMoved(bool a_moved) { m_isBeingMoved = a_moved; }
  bool InitialPlacement = false;                                                // it never stood anywhere
  std::optional<IntVector2> ParentPos() const override { return m_parentPos; }  // where it stood before
  void SetParentPos(IntVector2 a_tile) override { m_parentPos = a_tile; }
  void PutIntoTown() override;
  void TakePlaceOf(const BuildingView& a_other) override;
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
  void AddMovementArrowWallGroup(Vector2 a_dir, int32_t a_rot, bool a_centered);
  void OnCreateGhostWall() override;
  void OnPlaceBuilding();
  void ShowPlacementEffect();
  void ConcludeMoveCanceled();
  void SetShadowVisibility(bool a_visible);
  // Whom the shield of a satellite tower would reach, with that building on another tile.
  static void HighlightShieldedBldgs(BuildingInstance* a_building, std::optional<IntVector2> a_newPos);
  static void DeselectShieldedBldgs(BuildingInstance* a_building);

  // --- In battle ---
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

  // Set in the content.
  Ref<RayBox> m_buildingCollider;
  Ref<RayBox> m_tileCollider;
  int32_t m_customDestroyedSiteTID = 0;  // 0: that of the town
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
  float m_nextFlash = 0;  // game time
  Ref<ClipPlayer> m_meshAnim;

  // What it shows beside the mesh.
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

  // While it is moved.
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
