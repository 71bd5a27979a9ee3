// The view of a unit. The simulation reports events through the interface UnitView. In addition, the view copies the
// position of the unit in every frame. It sets the animator parameters of the model and shows the health bar, tints,
// icons and effects. Views and models come from object pools and return there when the unit is removed from the world.
//
//   UnitRenderBehavior* view = UnitRenderBehavior::Of(unit);   // null if the unit has no view
//
// Citizens use the subclass CitizenRenderBehavior. Implemented in UnitRenderBehavior.cpp and UnitViewEnd.cpp (death and
// removal).
#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

#include "client/combat/AttachNodeInfo.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Component.h"
#include "simulation/ports/UnitViewPort.h"

namespace qorv {

class ClientAttackEffects;
class CombatIconDisplay;
class InWorld_CombatDragInfo;
class InWorld_Healthbar;
class LogSubSystem;
class TintCurveBehaviour;
class UnitOffsetSettings;

class UnitRenderBehavior : public Component, public CitizenView {
  QORV_TYPE(UnitRenderBehavior, Component)
 public:
  static LogSubSystem& SubSys;

  UnitRenderBehavior();
  ~UnitRenderBehavior() override;

  static UnitRenderBehavior* Of(const UnitInstance* a_unit);

  // --- Unit and model ---
  UnitInstance* Unit() const;
  void SetUnit(UnitInstance* a_unit) override;
  UnitOffsetSettings* UnitSettings() const;  // the model; may be null
  void SetUnitSettings(UnitOffsetSettings* a_model);
  void SetTintCurveBehaviour(TintCurveBehaviour* a_tint);
  SceneObject* RenderObject() const { return m_renderObject.Get(); }
  Enums::UnitStates CurrentState() const { return m_currState; }
  qorv::Animator* Animator() const;
  ClientAttackEffects* ClientFX() const;
  SceneObject* ChatNodeTransform() const;  // node above the model, or this object if there is none
  SceneObject* TargetNode() const;
  SceneObject* Object() const override { return &Owner(); }
  SceneObject* GetChatNode() const override;
  std::optional<Vector3> GetChatNodePosition() const override;
  SceneObject* GetAttachNode(const std::string& a_name, int32_t a_effectIndex, Vector3 a_location) override;

  // --- Position and visibility ---
  bool CreateModel(int32_t a_prefabID) override;
  void PlaceInTown(const std::string& a_objectName) override;
  void SyncPositionAndRotation() override;
  void ShowUnit(bool a_show) override;
  void ShowRenderers(bool a_show);
  void SetSpawnAnimatorTrigger() override;
  void SetState(Enums::UnitStates a_state) override;
  void OnRemovedFromWorld() override;
  // Makes the model's shadow visible inside a screen.
  static void SetupShadowForUIRendering(const UnitOffsetSettings& a_settings, Vector3 a_offset);

  // --- Actions of the unit ---
  void SetAnimMoving(bool a_moving) override;
  void SetAnimatorSpeed(FixedValue a_ratio) override;
  void StartJumpAnim() override;
  void EndJumpAnim() override;
  void PlaySingleAttack() override;
  void PlayMultipleAttacks(const std::vector<Ref<TargetableInstance>>& a_targets) override;
  void PlayPowerUse() override { UsedPower(true); }
  virtual void UsedPower(bool /*a_playAnimation*/) {}
  void PlayCinematicAnimation(const std::string& a_name);

  // --- Damage and status effects ---
  void OnDamageApplied() override;
  void OnDeathImmediate() override;
  void NotifyHealthBarChanged() override;
  void OnHealApplied() { NotifyHealthBarChanged(); }
  void ShowHealthBar(bool a_show) override;
  void OnStunStart() override;
  void OnStunEnd() override;
  void OnTauntStart() override;
  void OnTauntEnd() override;
  void OnShieldApplied() override;
  void OnShieldRemoved() override;
  void SetShieldPercent(float a_percent) override;
  void ShowCombatIcon(int32_t a_iconTID) override;
  void ApplyStatusEffectForDuration(int32_t a_iconTID, float a_seconds) override;
  void StartTintCurve(const std::string& a_name, float a_duration) override;
  void StopTintCurve(const std::string& a_name) override;

  // --- End of the battle ---
  void HandlePostCombatSequence(bool a_isWinner, bool a_isAttacker, float a_delay, int32_t a_celebrateSeconds) override;
  void PostCombatCelebrate();
  void ForceEndPostCombatSequence();
  void PostCombatRemoveUnit();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  void OnDestroyed() override;

 protected:
  virtual bool NeedsAnimator() const { return true; }
  virtual std::span<const Enums::UnitStates> SupportedAnimStates() const { return {}; }
  virtual void OnStart();
  void PlayHurtSound();
  virtual void OnDeath();

  bool IsCombatRunning() const;
  void MakeIconContainer();

  Ref<UnitInstance> m_unit;
  Ref<CombatIconDisplay> m_iconDisplay;
  Ref<InWorld_Healthbar> m_healthDisplay;
  Ref<SceneObject> m_renderObject;  // only used by citizens
  Ref<InWorld_CombatDragInfo> m_combatDragInfo;

 private:
  void Init();
  void InitUnit();
  Routine SetSpawnedFlagCR();
  Routine ShowCombatIconCR(int32_t a_iconTID);
  void ShowShadow(bool a_show);
  void DisplayHealthbar();
  void UpdateHealthBar(bool a_easeIn);
  void HideHealthbar();
  void DestroyStunnedFX();

  void DeathProcess();
  void PlayDeathPresentationEffects();
  Routine DeathProcessWhenInitializedCR();
  Routine RemoveUnitAtEndOfFrameCR();
  Routine CelebrateCR(float a_delay);
  // Calls a_callback when the state has been played to 95 %, or when the battle is over.
  Routine WaitForAnimThemExecute(NameHash a_state, std::function<void()> a_callback);
  void FinalCleanup(HiddenMode a_cullingMode);

  // Set by the .tree file.
  Ref<SceneObject> m_chatNodeAnchor;
  AttachNodeInfo::List m_effectAttachNodes;

  Ref<TintCurveBehaviour> m_tintCurve;
  bool m_initialized = false;
  bool m_dead = false;
  double m_nextHurtSound = 0;  // game time; no "Hurt" sound is played earlier
  Enums::UnitStates m_currState = Enums::UnitStates::None;
  Ref<SceneObject> m_stunnedFxInstance;
  RoutineHandle m_postCombatRoutine;
  bool m_isShielded = false;
  bool m_moving = false;  // last value of the animator parameter
  Ref<UnitOffsetSettings> m_unitSettings;
};

}  // namespace qorv
