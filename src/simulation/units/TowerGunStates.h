// The states of a gun of a defence tower: wait for the activation, find a target, turn, fire, and cool down. States
// store nothing; their data is in TowerGun.
#pragma once

#include "simulation/units/TowerControl.h"

namespace qorv {

class TowerGunState : public QorvState<TowerGun> {
 protected:
  // Returns true if the gun must search for another target.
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
  // Starts to turn when the target enters the range for the first time.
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

// Used for towers that neither target nor attack.
class IdleState final : public TowerGunState {
 public:
  static IdleState* Instance();
  QorvState<TowerGun>* UpdateState(TowerGun& a_gun) override;
};

}  // namespace qorv
