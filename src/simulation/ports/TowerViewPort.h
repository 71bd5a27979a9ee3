// The interface between defence towers of the simulation and their views. Return values of a view must not influence a
// battle. The default implementations do nothing.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/Port.h"
#include "foundation/Ref.h"

namespace qorv {

class BuildingDataDefenseTower;
class BuildingInstance;
class BuildingView;
class PresentationEffectInfo;
class TargetableInstance;
class TowerControl;

class TowerView {
 public:
  virtual ~TowerView() = default;

  // Used in place of a missing view.
  static TowerView& None();

  virtual void Initialize(TowerControl& /*a_tower*/) {}
  virtual void SetTowerData(const BuildingDataDefenseTower& /*a_data*/) {}
  virtual void StartCombat() {}
  virtual void EndCombat() {}
  virtual void EnterPausedState() {}
  virtual void ExitPausedState() {}
  virtual void UpdateTick() {}
  virtual void Fire(int32_t /*a_gunIndex*/) {}
  virtual void TurnToTarget(int32_t /*a_gunIndex*/, float /*a_yawInDegrees*/, float /*a_pitchInDegrees*/) {}
  virtual void Activate() {}
  virtual void StartActiveEffect() {}
  virtual void TowerDestroyed() {}
  virtual void TriggerAbility(const std::vector<Ref<PresentationEffectInfo>>& /*a_effects*/,
                              TargetableInstance* /*a_target*/) {}
  virtual void TriggerCombatCelebrate(float /*a_delay*/) {}
  virtual void SpawnPersistantActiveEffects(bool /*a_stunEnd*/) {}
  virtual void DestroyPersistantActiveEffects(bool /*a_stunBegin*/) {}
  virtual void SetAnimatorStateIndex(int32_t /*a_stage*/) {}
};

class TowerViewPort : public PortOf<TowerViewPort> {
 public:
  virtual ~TowerViewPort() = default;

  // Returns the TowerView of the building's view. May be null.
  virtual InterfaceRef<TowerView> FindView(BuildingInstance& /*a_building*/) { return nullptr; }
  // Like FindView, for a new view. Adds a TowerView if there is none. May return null. a_turns: the tower has a turning
  // gun.
  virtual InterfaceRef<TowerView> AddView(BuildingView& /*a_building*/, bool /*a_turns*/) { return nullptr; }
};

}  // namespace qorv
