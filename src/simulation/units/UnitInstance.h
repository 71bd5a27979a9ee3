// A live unit in a town or battle. Once it is in the world, it acts on its own: LogicUpdate runs in every logic tick,
// evaluates targets every 8 ticks, moves the unit, and advances its behaviour (BehaviourNode), which attacks.
//
//   Ref<UnitInstance> unit = UnitInstancePool::PopUnit();
//   unit->SetData(game, templateID, BattleSide::Attacker, level, false, true, false);
//   unit->AddToWorld(position, false);
//   town.AddCombatant(unit, protectOnSpawn, source);
//
// The implementation is in UnitInstance.cpp (data, life cycle and tick), UnitMovement.cpp, UnitTargeting.cpp,
// UnitAttacks.cpp, UnitBehaviour.cpp and UnitAttackPositions.cpp.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <unordered_set>
#include <vector>

#include "foundation/math/IntVector2.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/ports/UnitViewPort.h"
#include "simulation/units/BehaviourNode.h"
#include "simulation/units/TargetInfo.h"
#include "simulation/units/TargetableInstance.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/units/navigation/NodePassageRules.h"

namespace qorv {

class BuildingInstance;
class CombatEffect;
class GridData;
class IPathDebugTracker;
class LogSubSystem;
class PathResult;
struct PathPoint;
class TileOccupant;

class UnitInstance : public TargetableInstance, public GameLogicProcessManager::IProcess {
  QORV_TYPE(UnitInstance, TargetableInstance)
 public:
  using NodeResult = qorv::NodeResult;
  enum class LogicStepState : int32_t { Active, Paused, Step };
  enum class JumpState : int32_t { NotJumping, Jump_Start, Jump_Loop, Jump_End };
  enum class ModifierPriority : int32_t { Flat, Percentage };
  using TargetFilter = std::function<bool(TargetableInstance&)>;
  using TargetList = std::vector<TargetableInstance*>;

  static constexpr int32_t c_ticksUntilScheduleCheck = 7;
  static constexpr int32_t c_deadRemovalTicks = 120;
  static constexpr int32_t BASE_BLOCKED_DELAY = 15;
  static constexpr int32_t BLOCKED_DELAY_OFFSET_MASK = 7;
  static constexpr int32_t c_maxStuckCount = 1000;
  static constexpr int32_t MAX_SEARCH_DIRECTIONS = 8;
  static constexpr int32_t ANGLE = 512;
  static constexpr int32_t UNIT_BASE_TID = 879344683;
  static constexpr FixedValue CLOSE_ENOUGH{0.25f};
  static constexpr FixedValue FORTYEIGHT{48};
  static constexpr FixedValue MIN_TURN_AMT_FOR_WALK_ANIM{0.1f};
  static constexpr FixedValue ONE_HUNDRED{100};
  static constexpr FixedValue ONE_THOUSANDTH{0.001f};
  static constexpr FixedValue FOUR{4};
  static constexpr FixedValue FIVE{5};
  static constexpr FixedValue TWENTYFIVE{25};
  static constexpr FixedValue WALK_THRESHOLD{0.02f};
  static constexpr FixedValue RANGE_MOVEMENT_ERROR{2};
  static constexpr FixedValue STUCK_DELTA_SQR{0.0009f};
  static constexpr FixedValue MIN_PATH_TOLERANCE{22};
  static constexpr FixedValue MIN_RANGE{16.5f};
  static constexpr FixedValue DUMBFIRE_TOLERANCE{11};
  static constexpr FixedValue SIDE_PUSH_THRESHOLD{-0.5f};

  static LogSubSystem& SubSys;
  // Changed by console commands.
  static bool DebugUnitPathFindingOnSpawn;
  static bool DebugUnitLogicDriverOnSpawn;

  UnitInstance();
  // Creates an actor of a cinematic.
  UnitInstance(GameInstance& a_game, int32_t a_templateID, BattleSide a_side, int32_t a_level, bool a_cinematicMode);
  ~UnitInstance() override;

  void SetData(GameInstance& a_game, int32_t a_templateID, BattleSide a_side, int32_t a_level, bool a_cinematicMode,
               bool a_ressable, bool a_wandering);

  // --- Properties ---
  std::string ToString() const override;
  int32_t BaseMaxHP() const override;
  int32_t TemplateID() const override { return m_templateID; }
  int32_t Level() const override { return m_level; }
  int32_t MaxLevel() const override;
  Enums::DAMAGEMODCAT DamageModifierCategory() const override { return Enums::DAMAGEMODCAT::ENEMYUNITS; }
  BattleSide Side() const final { return m_side; }
  FixedVector3 Position() const final { return m_position; }
  void SetPosition(FixedVector3 a_position) final;  // also updates the unit grid
  void SetPosition(Vector3 a_position);             // also moves the view immediately
  int32_t Rotation() const final { return m_rotation; }
  void SetRotation(int32_t a_rotation) override { m_rotation = a_rotation; }
  int32_t Pitch() const { return m_pitch; }
  void SetPitch(int32_t a_pitch) { m_pitch = a_pitch; }
  bool ValidTarget() const final { return HP >= 1 && AddedToWorld; }
  bool IsAlive() const final { return HP > 0; }
  bool IsUnitDead() const { return HP < 1; }
  bool IsDead() const { return HP < 1; }
  std::string DebugName() const override { return m_debugName; }
  int32_t InstanceID() const final { return m_instanceID; }
  EMovementType MovementType() const final { return m_template ? m_template->MovementType : EMovementType::None; }
  void SetDealDamageEnabled(bool a_enabled) override { m_dealDamageEnabled = a_enabled; }
  bool DealDamageEnabled() const override { return m_dealDamageEnabled; }
  FixedValue BaseRange() const override;
  StatusEffectSet* StatusEffects() const override;
  FixedValue RangeSquared() const override;  // (range + 1) squared
  std::string GetTemplateIdentifier() const override;
  int32_t GetMaxTargetCount() const override;

  UnitTemplate* Template() const { return m_template.Get(); }
  EMovementType TargetTypes() const { return m_template ? m_template->TargetTypes : EMovementType::None; }
  FixedValue SightRange() const;
  bool AttackOverWalls() const;
  bool IsAttacker() const { return m_side == BattleSide::Attacker; }
  bool IsDefender() const { return m_side == BattleSide::Defender; }
  bool HasSpawned() const {  // false until the template's CombatSpawnDuration has passed
    return Frame() >= m_spawnTime + (m_template ? m_template->CombatSpawnDuration : 0);
  }
  bool IsInCombatMode() const;  // true while the battle is under way
  bool Ressable() const { return m_ressable; }
  bool Wandering() const { return m_wandering; }
  bool HasParent() const { return ParentTemplateID > 0; }
  bool IsInCinematicMode() const { return m_cinematicMode; }
  bool ShouldWander() const;
  TargetListType MyTargetList() const;

  virtual FixedValue MoveSpeed() const;
  // Ticks between two searches for a target. Values below c_ticksUntilScheduleCheck have no effect.
  virtual int32_t TicksUntilScheduleCheck() const { return c_ticksUntilScheduleCheck; }
  virtual bool UseRoadsWhenPathing() const;
  virtual void SetUseRoadsWhenPathing(bool a_useRoads) { m_useRoads = a_useRoads; }
  virtual int32_t BasePrefabTID() const { return UNIT_BASE_TID; }
  virtual std::string ObjectName() const { return DebugName(); }
  virtual bool UseCombatAnims() const { return true; }
  virtual std::string GenerateDebugName() const;

  // --- Public fields ---
  bool ReceiveDamageEnabled = true;
  Event<const TargetInfo&> OnFoundTargetCB;
  LogicStepState CurrentLogicStepState = LogicStepState::Active;
  bool IsLogicStopped = false;  // pauses the behaviour
  FixedValue WallJumpSpeed;
  FixedValue JumpStartDuration;
  FixedValue JumpEndDuration;
  bool AddedToWorld = false;
  bool CinematicControl = false;  // only movement and status effects are updated
  bool ShouldStepPathFollow = false;
  bool AllowNextPathFollowStep = false;
  bool PushesOthers = false;  // only valid while the town calculates pushes
  bool WaitingOnNextPathFollowStep = false;
  int32_t ParentTemplateID = 0;  // template id of its spawner; 0: none
  Event<> OnMoveComplete;
  Event<> OnTurnComplete;

  FixedValue WalkSpeed() const { return ComputeMoveSpeed(m_walkSpeed); }
  void SetWalkSpeed(FixedValue a_speed) { m_walkSpeed = a_speed; }
  FixedValue ComputeMoveSpeed(FixedValue a_base) const { return m_moveSpeedModifier.ModifyBaseValue(a_base); }
  ScalableFixedValuePropertyModifier& MoveSpeedModifier() { return m_moveSpeedModifier; }
  void SetCinematicMoveSpeed(FixedValue a_speed) { m_cinematicMoveSpeed = a_speed; }

  const NodePassageRules& PassageRules() const { return m_nodePassageRules; }
  void SetPassageRules(const NodePassageRules& a_rules) { m_nodePassageRules = a_rules; }
  bool IgnoresGates() const { return m_nodePassageRules.m_ignoreGates; }
  void SetIgnoresGates(bool a_ignores) { m_nodePassageRules.m_ignoreGates = a_ignores; }
  int32_t WallThreshold() const { return m_nodePassageRules.m_wallThreshold; }
  void SetWallThreshold(int32_t a_threshold) { m_nodePassageRules.m_wallThreshold = a_threshold; }
  bool CanUseIntermediateNodes() const { return m_nodePassageRules.m_canUseIntermediateNodes; }
  void SetCanUseIntermediateNodes(bool a_can) { m_nodePassageRules.m_canUseIntermediateNodes = a_can; }

  bool CanPush() const { return m_canPush; }
  void SetCanPush(bool a_canPush) { m_canPush = a_canPush; }
  FixedVector2 PushVec() const { return m_push; }
  void SetPushVec(FixedVector2 a_push) { m_push = a_push; }
  bool Paused() const { return m_isPaused; }
  void SetPaused(bool a_paused) { m_isPaused = a_paused; }

  // --- Adding to and removing from the world ---
  // Without a position, the default spawn point is used. If a_preparingPlayback is true, the unit is not updated by the
  // logic ticks yet.
  void AddToWorld(std::optional<FixedVector3> a_position = std::nullopt, bool a_preparingPlayback = false);
  // If the unit is already in the world, this only restores its HP.
  void AddToWorldAtPoint(FixedVector3 a_position, bool a_preparingPlayback = false);
  virtual FixedVector3 GetDefaultSpawnPoint();
  virtual bool CreateGameObject(UnitView& a_view);  // false: the unit is not added to the world
  virtual void RemoveFromWorld();
  void RemoveAnalyzerFromWorld();
  void RemoveFromGrid();
  void UpdateUnitGridPosition();
  void Reset() override;  // resets the unit for the pool

  // --- Logic tick ---
  void LogicUpdate() final;
  virtual void UpdateSchedule() { UpdateCombatSchedule(); }
  void UpdateCombatSchedule();
  void StepLogic();
  void DoUnitDeadLogicUpdate();
  void DoCinematicMovementUpdate();

  void InitLogic();
  void SetupLogic() { InitLogic(); }
  void RestartAI();
  void ForceScheduleEvaluation();
  void ClearScheduleCheckTimer();
  void RecordSpawnTime();
  void Stop();
  virtual void StopAndHideUnit();
  virtual void ShowUnit();
  virtual void HandleEndOfCombat(bool a_isWinner, float a_delay);

  // --- Behaviour ---
  virtual BehaviourNode MainLogic();
  BehaviourNode Fight();  // approaches the suggested target and attacks it; fails if there is none
  BehaviourNode MoveToTarget();
  BehaviourNode AttackTarget();
  BehaviourNode AttackSingleTarget();
  BehaviourNode AttackMultipleTargets();
  BehaviourNode Wander();
  BehaviourNode Loiter();
  BehaviourNode PushUpDaisies();
  BehaviourNode RunCinematic();

  // --- Movement ---
  void MovementUpdate();
  // Returns false only if the limit of path searches per tick is reached. Call it again in a later tick.
  bool MoveToTarget(FixedVector3 a_target, bool a_direct, bool a_forcePathFind);
  void GeneratePath(FixedVector3 a_end);
  void GeneratePathDirect(FixedVector3 a_target);
  void TurnToFaceTarget(FixedVector3 a_position);
  void TurnToFaceTargetInstantly(FixedVector3 a_position);
  void TurnToFaceTargetInstantlyWithPitch(TargetableInstance& a_target);
  void StopMoving();
  FixedValue GetCurrentMoveSpeed() const;
  bool IsPositionValid(FixedVector3 a_position) const;

  void StartJump();
  void EndJump(bool a_forceEnd);
  void UpdateJumpState();
  bool ReadyToJump() const { return m_jumpState == JumpState::NotJumping; }
  bool ReadyToLand() const { return m_jumpState == JumpState::Jump_Loop; }

  // Called for both units that push each other.
  void OnPushed(const UnitInstance& a_pusher);
  void OtherHasSameDestination();

  bool MovingToLocation() const { return m_movingToTarget; }
  bool TurningToTarget() const { return m_turningToTarget; }
  bool Jumping() const { return m_jumpState != JumpState::NotJumping; }
  bool IsMoving() const { return m_isMoving; }
  bool Stuck() const { return m_stuckCount >= c_maxStuckCount; }
  bool IsFindingPath() const;
  bool PathingFailed() const;
  FixedVector3 MoveTarget() const { return m_moveTarget; }
  FixedVector3 WaypointPos() const;  // zero if there is no waypoint
  std::optional<IntVector2> WaypointNode() const;
  float IdealYaw() const;  // NaN if there is no waypoint
  std::string DumpPath() const;
  static FixedValue SimplePow(FixedValue a_value, int32_t a_power);

  // --- Targets ---
  const TargetInfo& CurrentTarget() const { return m_currentTarget; }
  const TargetInfo& SuggestedTarget() const { return m_suggestedTarget; }
  bool IsCurrentTargetValid() const { return TargetStillAlive(m_currentTarget.Instance.Get()); }

  void FindTarget();
  // Does not change the unit's own targets.
  Ref<TargetableInstance> FindPotentialTarget(FixedValue a_pathTolerance, const TargetFilter& a_filter = nullptr);
  void EvaluateTarget(TargetInfo& a_target, FixedValue a_pathTolerance, const TargetFilter& a_filter,
                      bool a_forcePathFind);
  bool SatisfiesMinimumTargetingConstraints(TargetableInstance* a_target) const;
  bool SatisfiesStandardTargetingConstraints(TargetableInstance* a_target) const;
  bool IsSuitableTargetType(TargetableInstance* a_target) const;
  bool IsWorthAttacking(TargetableInstance* a_target) const;
  TargetableInstance* GetTauntTarget() const;
  void SelectTargets(UnitTemplate::TargetCategory a_category, const TargetList& a_candidates, TargetList& a_selected);
  void SelectTargetsNotAllies(const TargetList& a_candidates, TargetList& a_selected) const;
  bool Match(UnitTemplate::TargetCategory a_category, TargetableInstance& a_target);
  TargetableInstance* GetBestRatedTarget(const TargetList& a_targets) const;
  bool TargetInRange() const;
  bool TargetInRange(TargetableInstance* a_target, FixedVector3 a_position) const;
  bool TargetInSightRange(TargetableInstance& a_target) const;
  bool CanAttackTarget();
  bool CanAttackTarget(TargetableInstance* a_target);
  bool IsTargetValidType(TargetableInstance* a_target) override;
  void InvalidateTarget(TargetableInstance* a_target) override;
  void InvalidateCurrentTarget();
  void InvalidateSuggestedTarget() { m_suggestedTarget.Clear(); }
  bool HaveTarget() const { return static_cast<bool>(m_suggestedTarget.Instance); }
  bool HaveNewTarget() const;
  bool TargetStillAlive(TargetableInstance* a_target) const { return a_target && a_target->ValidTarget(); }
  bool TargetedByAttacker() const;

  // --- Attack positions ---
  bool HasValidAttackTrajectory(TargetableInstance& a_target);
  bool HasValidAttackTrajectory(FixedVector3 a_startPos, TargetableInstance& a_target);
  FixedVector3 GetBestTargetPosition(TargetableInstance& a_target);
  FixedVector3 GetBestBuildingTargetPosition(BuildingInstance& a_building);
  FixedVector3 GetBestUnitTargetPosition(TargetableInstance& a_target);
  FixedVector3 GetClosestClearNodeInRange(TargetableInstance& a_target);
  FixedVector3 GetPositionWithBestLOS(TargetableInstance& a_target, FixedVector3 a_initialPosition,
                                      FixedVector3 a_direction, FixedValue a_offset);
  bool IsValidTargetPosition(const NodePassageRules& a_rules, GridData& a_grid, FixedVector3 a_position) const;
  // May replace the target by an obstacle. Sets a_updateTarget to false if the unit must wait for a path search.
  void UpdateTargetIfBlocked(TargetInfo& a_target, bool& a_updateTarget, FixedValue a_pathTolerance,
                             bool a_forcePathFind);
  void CheckTargetIsBlocked(GridData& a_grid, TargetInfo& a_target, bool& a_updateTarget, FixedValue a_pathTolerance,
                            bool a_forcePathFind);
  bool IsPathToTargetWithinTolerance(FixedVector3 a_position, FixedValue a_tolerance);
  TargetableInstance* GetBlockTarget(GridData& a_grid, TileOccupant* a_blocked, std::optional<IntVector2> a_node) const;

  // --- Attacks, damage and death ---
  int32_t GetBaseAttackCooldownInTicks() const override;
  int32_t GetModifiedAttackCooldownInTicks() const override;
  void AddAttackCooldownModifier(const PropertyModifierDelegate<FixedValue>& a_modifier, ModifierPriority a_priority);
  void RemoveAttackCooldownModifier(const PropertyModifierDelegate<FixedValue>& a_modifier,
                                    ModifierPriority a_priority);
  void ClearAttackCooldownModifiers();
  void ClearModifiedProperties() override;
  void ResetAttackCooldown() { m_attackCooldownTime = 0; }
  int32_t AttackCooldownTime() const { return m_attackCooldownTime; }
  void ActivateSingleAttack(TargetableInstance* a_target);
  void ActivateMultipleAttacks(const std::vector<Ref<TargetableInstance>>& a_targets);
  bool InterruptAttackEffects();  // returns true if a shot was cancelled
  void Activate();
  void ApplyHeal(TargetableInstance* a_source, int32_t a_heal) override;
  void CommitFinalDamage(TargetableInstance* a_source, int32_t a_damage, bool a_replay) override;
  void Destroy(bool a_immediate, TargetableInstance* a_source) override;
  void ForceDeath(TargetableInstance* a_source);      // adds a UnitDeathRecord
  void DeathImmediate(TargetableInstance* a_source);  // adds no UnitDeathRecord
  virtual void ReportUnitDeath(TargetableInstance* a_source);
  Ref<TargetableInstanceRecordData> CreateInstanceRecordData() const override;
  void StunStart() override;
  void StunEnd() override;
  void TauntStart() override;
  void TauntEnd() override;

  // --- View ---
  // Returns UnitView::None() if there is no view. Its functions do nothing.
  UnitView& View() const { return m_unitRenderBehavior ? *m_unitRenderBehavior : UnitView::None(); }
  const InterfaceRef<UnitView>& UnitRenderBehavior() const { return m_unitRenderBehavior; }
  void SetUnitRenderBehavior(InterfaceRef<UnitView> a_view);
  SceneObject* ViewTransform() const override { return View().Object(); }
  SceneObject* ViewObject() const override { return AddedToWorld ? View().Object() : nullptr; }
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
  void ShowHealthBar(bool a_show) { View().ShowHealthBar(a_show); }

  // --- Debugging of path searches (IPathDebugTracker) ---
  IPathDebugTracker& DebugTracker() const;  // EmptyPathDebugTracker by default
  void SetDebugTracker(IPathDebugTracker* a_tracker) { m_debugTracker = a_tracker; }
  bool DebugTracking() const;
  void SetDebugTracking(bool a_tracks);
  bool ShouldStepPathGen() const { return m_shouldStepPathGen; }
  void SetShouldStepPathGen(bool a_steps);
  bool AllowNextPathGenStep() const;
  void SetAllowNextPathGenStep(bool a_allows);
  bool WaitingOnNextPathGenStep() const;
  bool ShouldSkipToPathConstruction() const;
  void SetShouldSkipToPathConstruction(bool a_skips);
  bool IsReconstructingPath() const;
  bool HasRewindData() const;
  bool ShowSearchedNodes() const;
  void SetShowSearchedNodes(bool a_shows);
  bool ShowDebugPoints() const;
  void SetShowDebugPoints(bool a_shows);
  bool ShowQueue() const;
  void SetShowQueue(bool a_shows);
  bool ShowPathNodes() const;
  void SetShowPathNodes(bool a_shows);
  void DisplayTrackedDebugInfo();
  void LogTrack(const std::string& a_text);

 protected:
  // For subclasses with their own data (CitizenInstance).
  void SetTemplate(Ref<UnitTemplate> a_template, int32_t a_instanceID, BattleSide a_side, bool a_cinematicMode);
  int32_t TimeSinceLastScheduleCheck() const { return m_timeSinceLastScheduleCheck; }
  void SetTimeSinceLastScheduleCheck(int32_t a_ticks) { m_timeSinceLastScheduleCheck = a_ticks; }

 private:
  struct Movement {
    FixedValue step;
    FixedValue turn;
  };
  static constexpr Movement NO_MOVEMENT{};

  int32_t Frame() const { return Game->Logic->FrameNumber(); }
  GridData& Grid() const;
  FixedVector3 GenerateRandomPosition();
  void EvaluateInNextTick();
  void CountFodderEngagement() const;
  void PlayEffects(const std::vector<Ref<CombatEffectLevelData>>& a_effects, TargetableInstance* a_target);
  void ReportDamage(TargetableInstance& a_source, int32_t a_damage) const;
  void OnDeath(TargetableInstance* a_source);

  // Returns true if the target is not null, is alive and can be targeted.
  static bool IsAttackable(TargetableInstance* a_target);
  TargetableInstance* ChooseTargetQuickly(TargetableInstance* a_oldTarget);
  TargetableInstance* FindNearest(UnitTemplate::TargetCategory a_category);
  bool CollectCandidates(const TargetFilter& a_filter);
  TargetableInstance* ChooseTarget(TargetableInstance* a_oldTarget);
  FixedVector3 FollowMovingTarget(TargetableInstance& a_target);
  bool IsInPositionToAttack(TargetableInstance& a_target);
  std::vector<Ref<TargetableInstance>> ChooseAttackTargets();
  std::optional<FixedVector3> ChooseWanderDestination();

  Movement FollowPath();
  Movement Walk(FixedVector2 a_offset, FixedValue a_distanceSquared, bool a_isLastPoint);
  Movement FinishPath();
  Movement TurnInPlace();
  bool MayTakeNextPathStep();
  void OpenGatesAhead() const;
  const PathPoint* Waypoint() const;
  void PushOutOfObstacles(FixedVector3& a_position, FixedVector2& a_push) const;
  bool CanBePushed(FixedVector3 a_from, FixedVector3 a_to) const;
  bool IsFree(FixedVector3 a_position);

  // The fields that are read in every tick are adjacent in memory.
  FixedVector3 m_position;
  int32_t m_instanceID = 0;
  FixedVector2 m_push;
  int32_t m_rotation = 0;
  int32_t m_spawnTime = 0;
  int32_t m_attackCooldownTime = 0;
  int32_t m_timeSinceLastScheduleCheck = 0;
  int32_t m_pathNode = 0;  // index of the next point of the path
  JumpState m_jumpState = JumpState::NotJumping;
  BattleSide m_side = BattleSide::Attacker;
  NodePassageRules m_nodePassageRules;
  bool m_isPaused = false;
  bool m_movingToTarget = false;
  bool m_turningToTarget = false;
  bool m_isMoving = false;
  bool m_canPush = true;
  bool m_cinematicMode = false;
  bool m_touchingMobWithSameDestination = false;
  bool m_touchingStationaryUnit = false;
  Ref<UnitTemplate> m_template;
  BehaviourNode m_logicTask;
  Ref<StatusEffectSet> m_statusEffects;
  std::unique_ptr<PathResult> m_currPath;
  InterfaceRef<UnitView> m_unitRenderBehavior;
  TargetInfo m_currentTarget;        // target that the unit approaches or attacks
  TargetInfo m_suggestedTarget;      // result of the last evaluation
  size_t m_lastNearestBuilding = 0;  // index in the town's list; only speeds up the next search
  FixedVector3 m_moveTarget;
  int32_t m_gridX = -1;  // -1: in no cell
  int32_t m_gridY = -1;
  FixedValue m_walkSpeed{10};
  FixedVector2 m_lastDistToTarget;
  int32_t m_stuckCount = 0;  // ticks without progress
  // The last position at which nothing blocked the unit, with the rules and the ground at that time. While they are the
  // same, the position is not tested again.
  struct FreePlace {
    FixedVector3 position;
    NodePassageRules rules;
    uint32_t ground = 0;  // value of QuadNavTree::Changes
    bool operator==(const FreePlace&) const = default;
  };
  FreePlace m_freePlace;
  IPathDebugTracker* m_debugTracker = nullptr;

  bool m_dealDamageEnabled = true;
  bool m_useRoads = false;
  bool m_shouldStepPathGen = false;
  bool m_attackingTarget = false;
  bool m_ressable = true;
  bool m_wandering = false;
  int32_t m_templateID = 0;
  int32_t m_level = 1;
  FixedValue m_jumpTimer;  // seconds in the current phase
  FixedValue m_currPathLength;
  int32_t m_lastBlockedFrame = 0;
  int32_t m_blockFrameDelay = 0;
  FixedValue m_cinematicMoveSpeed = FixedValue::NEGONE;  // -1: not set
  int32_t m_deathTimer = 0;
  int32_t m_pitch = 0;
  std::string m_debugName;
  PrioritizedPropertyModifier<FixedValue> m_attackCooldownModifier{2};
  ScalableFixedValuePropertyModifier m_moveSpeedModifier;
  std::vector<Ref<CombatEffect>> m_attackEffects;
  // Buffers that are only used within one call.
  TargetList m_possibleTargetsWork;
  TargetList m_selectedTargetsWork;
  std::vector<Ref<TargetableInstance>> m_targetableWorkList;
  // The last search of IsPathToTargetWithinTolerance, which reuses it until something changes. May be null.
  std::unique_ptr<PathResult> m_pathToleranceWork;
};

}  // namespace qorv
