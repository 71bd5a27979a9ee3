// A building in a running game, which units can attack. It wraps the BuildingData and has a TowerControl if it is a
// defence tower.
//
// The geometry (BuildingGeometry.cpp) treats the building as an area and not as a point. Units and towers use it in
// every tick. BuildingLook.cpp changes the appearance, BuildingPlacement.cpp contains the placement by the player.
#pragma once

#include <functional>
#include <string>
#include <unordered_set>
#include <vector>

#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

class BuildingAppearanceTemplate;
class BuildingTileOccupant;
class BuildingView;
class GridData;
class LogSubSystem;
class TowerControl;
struct NodePassageRules;

class BuildingInstance : public TargetableInstance, public GameLogicProcessManager::IProcess {
  QORV_TYPE(BuildingInstance, TargetableInstance)
 public:
  // Receives the border nodes, where units can stand, and the tiles that the building covers.
  class IBorderNodeAccumulator {
   public:
    virtual ~IBorderNodeAccumulator() = default;
    virtual void AccumulateBorderNode(FixedVector3 a_node) = 0;
    virtual void AccumulateFallbackTile(FixedVector3 a_tile) = 0;
  };
  using Node = BuildingTemplate::Node;

  static constexpr Vector3 c_biggerColliderPos{0, 6, 0};
  static constexpr Vector3 c_biggerColliderSize{38, 15, 38};
  static constexpr Vector3 c_biggerColliderWallSize{19, 12, 19};
  static float DebugDamageFactor;  // set from the console; if greater than 1, recordings are marked as influenced
  static LogSubSystem& SubSys;

  BuildingInstance();
  BuildingInstance(Ref<BuildingData> a_data, GameInstance* a_game);
  // Uses the health of a_level. Defence towers keep their own level.
  BuildingInstance(Ref<BuildingData> a_data, GameInstance* a_game, int32_t a_level);
  ~BuildingInstance() override;

  Ref<BuildingData> Data;
  Ref<qorv::TowerControl> TowerControl;
  int32_t ReplayDeathFrame = 0;          // tick of its destruction in the replayed battle
  BuildingTileOccupant* Tile = nullptr;  // null if the building is not on the grid

  // --- Properties ---
  BuildingTemplate* Template() const { return Data ? Data->Template() : nullptr; }
  BuildingAppearanceTemplate* AppearanceTemplate() const;
  std::string ToString() const override { return DebugName(); }
  int32_t BaseMaxHP() const override;
  int32_t TemplateID() const override;
  int32_t Level() const override;
  int32_t MaxLevel() const override;
  Enums::DAMAGEMODCAT DamageModifierCategory() const override;
  BattleSide Side() const final { return BattleSide::Defender; }
  FixedVector3 Position() const final { return m_position; }
  void SetPosition(FixedVector3 a_position) override;
  int32_t Rotation() const override { return m_rotation; }
  void SetRotation(int32_t a_rotation) override { m_rotation = a_rotation; }
  int32_t QuarterTurns() const { return m_rot; }  // rotation on the grid
  void SetQuarterTurns(int32_t a_turns);
  bool ValidTarget() const final { return HP > 0; }
  bool IsAlive() const final { return HP > 0; }
  bool IsDestroyed() const { return HP < 1; }
  bool IsDamaged() const { return HP < MaxHP() / 2; }
  std::string DebugName() const override;
  int32_t InstanceID() const override;
  EMovementType MovementType() const override;
  bool IsWall() const override;
  FixedValue BaseRange() const override;
  StatusEffectSet* StatusEffects() const override;
  int32_t GetMaxTargetCount() const override;
  int32_t GetIndexOfTarget(TargetableInstance* a_target) const override;
  std::string GetTemplateIdentifier() const override;  // such as "BDefender42"
  TargetingFlags GetIgnoreTargetingFlags() const override;

  // --- Battle ---
  virtual void EnterCombatMode();
  virtual void ExitCombatMode();
  void Reset() override;
  void LogicUpdate() override;
  void OnStatusEffectAdded() override;
  bool IsTargetValidType(TargetableInstance* a_target) override;
  void InvalidateTarget(TargetableInstance* a_target) override;
  void ApplyHeal(TargetableInstance* a_source, int32_t a_heal) override;
  void CommitFinalDamage(TargetableInstance* a_source, int32_t a_damage, bool a_replay) override;
  void Destroy(bool a_immediate, TargetableInstance* a_source) override;
  void StunStart() override;
  void StunEnd() override;
  void TauntStart() override;
  void TauntEnd() override;
  void OnShieldApplied();
  void OnShieldRemoved();
  Ref<TargetableInstanceRecordData> CreateInstanceRecordData() const override;
  int32_t GetBaseAttackCooldownInTicks() const override;
  int32_t GetModifiedAttackCooldownInTicks() const override;

  // --- Geometry ---
  FixedValue DistanceFromPoint(FixedVector3 a_point) const override;
  FixedValue SqrDistanceFromPoint(FixedVector3 a_point) const override;
  FixedVector3 GetNearestLOSTarget(FixedVector3 a_point) const override;
  FixedVector3 GetClosestTargetPoint(FixedVector3 a_point) const override;
  FixedVector3 GetClosestTargetImpactPoint(FixedVector3 a_point) const override;
  // Passes the surrounding tiles to a_accumulator. If the building has a skirt and a_useIntermediate is true, passes
  // the nodes at its own edge instead.
  void GetBorderNodes(bool a_useIntermediate, IBorderNodeAccumulator& a_accumulator) const;
  bool FindClosestBorderNode(const NodePassageRules& a_rules, const GridData* a_grid, FixedVector2 a_position,
                             FixedVector2& a_found) const;
  // Both append to a_nodes.
  void PopulateClearBorderNodes(std::vector<FixedVector3>& a_nodes, const NodePassageRules& a_rules) const;
  void PopulateClearBorderNodes(std::unordered_set<FixedVector3>& a_nodes, const NodePassageRules& a_rules) const;
  FixedVector3 GetRandomBorderNode(const NodePassageRules& a_rules) const;  // draws one random number
  const Node& GetNode(const std::vector<Node>& a_list, int32_t a_index) const;
  const Node& HomeNode() const { return m_homeNode; }

  // --- Placement ---
  FixedVector3 GetWorldGridPos() const;  // centre of the footprint
  bool IsValidPosition(int32_t a_x, int32_t a_y) const;
  IntVector2 ChooseGridTilePosition(IntVector2 a_tile) const;
  Vector3 ChooseTilePosition(Vector3 a_worldPosition) const;
  void InitializeBuildingObject(IntVector2 a_tile, bool a_selectBuilding, bool a_canMoveCamera);
  void OnCreateGhostWall(Vector3 a_worldPosition);
  void OnCreateTransientBuilding(Vector3 a_worldPosition);
  void OnBuildingAdded();
  void OnBuildingRemoved();
  void CreateBiggerColliderObject();
  void HideBiggerColliderObject();

  // --- Changes of the appearance ---
  void ChangeWall(WallType a_shape, int32_t a_rotation);
  void SwapTemplate(int32_t a_newAppearanceID);  // ignores unknown ids
  void SwapTemplate(const Ref<BuildingAppearanceTemplate>& a_appearance);
  void SetUpgradedBuildingTemplate(int32_t a_appearanceID);
  void ChangeEnemyTownHall();

  // --- View ---
  BuildingView& View() const;  // never null: returns BuildingView::None() without a view
  const InterfaceRef<BuildingView>& RenderBehavior() const { return m_renderBehavior; }
  void SetRenderBehavior(InterfaceRef<BuildingView> a_view);
  SceneObject* ViewTransform() const override;
  SceneObject* ViewObject() const override;
  void ShowCombatIcon(int32_t a_iconTID) override;
  void SetActiveCurve(const std::string& a_tintCurveIdentifier, float a_durationInSeconds) override;
  void StartTintCurve(const std::string& a_curveName) override;
  void StopTintCurve(const std::string& a_curveName) override;
  std::optional<Vector3> GetChatNodePosition() const override;
  SceneObject* GetChatNode() const override;
  SceneObject* GetAttachNode(const std::string& a_nodeName, int32_t a_effectIndex, Vector3 a_location) override;
  void PopulateAttackTintCurveData(CombatEffectParticipant& a_participant) override;
  void RegisterAttachNodeOverrides(const std::string& a_nodeKey, std::vector<Ref<SceneObject>> a_transforms) override;
  void UnregisterAttachNodeOverrides(const std::string& a_nodeKey) override;
  void ShowHealthBar(bool a_show);

 private:
  void Bind(Ref<BuildingData> a_data, GameInstance* a_game);
  static void ReportDamage(TargetableInstance* a_source, int32_t a_damage);
  void HandleDestruction(TargetableInstance* a_source);
  int32_t TownLevel() const;
  bool ReplaceView(InterfaceRef<BuildingView> a_newView, GridData& a_grid);

  InterfaceRef<BuildingView> m_renderBehavior;
  FixedVector3 m_position;
  int32_t m_rotation = 0;
  int32_t m_rot = 0;
  Node m_homeNode;
  Ref<StatusEffectSet> m_statusEffects;
  mutable std::string m_debugName;
};

}  // namespace qorv
