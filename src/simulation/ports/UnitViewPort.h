// What the simulation tells the views of units, and how a unit gets its view. Nothing that a view answers changes a
// battle. Every operation does nothing unless a view gives it a body.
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

  // Stands in for a missing view.
  static UnitView& None();

  virtual void SetUnit(UnitInstance* /*a_unit*/) {}
  // Takes the unit's model and its nodes from the pool of that template id; false when there is none.
  virtual bool CreateModel(int32_t /*a_prefabID*/) { return true; }
  // Names the view's object and puts it among the units of the town.
  virtual void PlaceInTown(const std::string& /*a_objectName*/) {}
  virtual void ShowUnit(bool /*a_show*/) {}
  virtual void OnRemovedFromWorld() {}  // the view goes back to its pool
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

// What only the views of citizens show.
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

  // From the pool of views of that template id; may be none.
  virtual InterfaceRef<UnitView> TakeView(int32_t /*a_basePrefabTID*/) { return nullptr; }
  virtual void ReleaseView(UnitView& /*a_view*/) {}

  static UnitViewPort& None();
};

}  // namespace qorv
