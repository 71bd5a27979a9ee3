// What a gun of a defence tower does: it waits for its activation, finds a target, turns, fires and cools down. The
// states keep nothing themselves; what they remember lies in the gun.
#pragma once

#include "simulation/units/TowerControl.h"

namespace qorv {

class TowerGunState : public QorvState<TowerGun> {
 protected:
  // Whether the gun has to look for another target.
  static bool CheckCancelToFindTarget(const TowerGun& a_gun);
};

class HandleActivationState final : public TowerGunState {
 public:
  static HandleActivationState* Instance();
  void EnterState(TowerGun& a_gun) override;
  QorvState<TowerGun>* UpdateState(TowerGun& a_gun) override;
  void ExitState(TowerGun& a_gun) override;
};

class FindTargetState final : public TowerGunState {
 public:
  static FindTargetState* Instance();
  QorvState<TowerGun>* UpdateState(TowerGun& a_gun) override;
};

class TurnToTargetState final : public TowerGunState {
 public:
  static TurnToTargetState* Instance();
  void EnterState(TowerGun& a_gun) override;
  QorvState<TowerGun>* UpdateState(TowerGun& a_gun) override;

 private:
  // The turn starts when the target is in range for the first time.
  static void CheckTargetRange(TowerGun& a_gun);
};

class FireState final : public TowerGunState {
 public:
  static FireState* Instance();
  QorvState<TowerGun>* UpdateState(TowerGun& a_gun) override;
};

class CooldownState final : public TowerGunState {
 public:
  static CooldownState* Instance();
  void EnterState(TowerGun& a_gun) override;
  QorvState<TowerGun>* UpdateState(TowerGun& a_gun) override;
};

// Of a tower that neither targets nor attacks.
class IdleState final : public TowerGunState {
 public:
  static IdleState* Instance();
  QorvState<TowerGun>* UpdateState(TowerGun& a_gun) override;
};

}  // namespace qorv
