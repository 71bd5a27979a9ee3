// The interface between units of the simulation and their views. Return values of a view must not influence a battle.
// The default implementations do nothing.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Port.h"
#include "foundation/Ref.h"
#include "foundation/math/FixedValue.h"
#include "foundation/math/Vectors.h"
#include "foundation/types/Enums.h"

namespace qorv {

class SceneObject;
class TargetableInstance;
class UnitInstance;

class UnitView {
 public:
  virtual ~UnitView() = default;

  // Used in place of a missing view.
  static UnitView& None();

  virtual void SetUnit(UnitInstance* /*a_unit*/) {}
  // Takes the unit's model from the pool with this template id. Returns false if the view cannot show the unit.
  virtual bool CreateModel(int32_t /*a_prefabID*/) { return true; }
  // Names the object of the view and adds it to the town's container for units.
  virtual void PlaceInTown(const std::string& /*a_objectName*/) {}
  virtual void ShowUnit(bool /*a_show*/) {}
  virtual void OnRemovedFromWorld() {}  // returns the view to its pool
  virtual void SyncPositionAndRotation() {}
  virtual void SetSpawnAnimatorTrigger() {}

  virtual void SetAnimMoving(bool /*a_moving*/) {}
  virtual void SetAnimatorSpeed(FixedValue /*a_speed*/) {}
  virtual void StartJumpAnim() {}
  virtual void EndJumpAnim() {}
  virtual void PlaySingleAttack() {}
  virtual void PlayPowerUse() {}
  virtual void PlayMultipleAttacks(const std::vector<Ref<TargetableInstance>>& /*a_targets*/) {}

  virtual void OnDamageApplied() {}
  virtual void OnDeathImmediate() {}
  virtual void NotifyHealthBarChanged() {}
  virtual void ShowHealthBar(bool /*a_show*/) {}
  virtual void OnStunStart() {}
  virtual void OnStunEnd() {}
  virtual void OnTauntStart() {}
  virtual void OnTauntEnd() {}
  virtual void OnShieldApplied() {}
  virtual void OnShieldRemoved() {}
  virtual void SetShieldPercent(float /*a_percent*/) {}
  virtual void HandlePostCombatSequence(bool /*a_isWinner*/, bool /*a_isAttacker*/, float /*a_delay*/,
                                        int32_t /*a_celebrateSeconds*/) {}

  virtual void ShowCombatIcon(int32_t /*a_iconTID*/) {}
  virtual void ApplyStatusEffectForDuration(int32_t /*a_iconTID*/, float /*a_seconds*/) {}
  virtual void StartTintCurve(const std::string& /*a_name*/, float /*a_duration; -1: the curve's own*/) {}
  virtual void StopTintCurve(const std::string& /*a_name*/) {}

  virtual std::optional<Vector3> GetChatNodePosition() const { return std::nullopt; }
  virtual SceneObject* GetChatNode() const { return nullptr; }
  virtual SceneObject* GetAttachNode(const std::string& /*a_nodeName*/, int32_t /*a_effectIndex*/,
                                     Vector3 /*a_location*/) {
    return nullptr;
  }
  virtual SceneObject* Object() const { return nullptr; }
};

// The functions that only views of citizens have.
class CitizenView : public UnitView {
 public:
  virtual bool IsShowingQuestPrompt() const { return false; }
  virtual void ShowNewQuestPrompt() {}
  virtual void HideQuestPrompt() {}
  virtual void OnCitizenRestart(bool /*a_hasQuest*/) {}
  virtual void OnCombatModeChanged(bool /*a_combatMode*/) {}
  virtual void SetState(Enums::UnitStates /*a_state*/) {}
};

class UnitViewPort : public PortOf<UnitViewPort> {
 public:
  virtual ~UnitViewPort() = default;

  // Takes a view from the pool with this template id. May return null.
  virtual InterfaceRef<UnitView> AcquireView(int32_t /*a_basePrefabTID*/) { return nullptr; }
  virtual void ReleaseView(UnitView& /*a_view*/) {}
};

}  // namespace qorv
