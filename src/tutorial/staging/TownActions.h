// Steps that arrange what the player meets outside of fights: no meteors fall while he is told something, his first
// attack leads to a chosen town. They succeed at once.
#pragma once

#include <string>

#include "foundation/math/FixedValue.h"
#include "foundation/math/Vectors.h"
#include "foundation/types/Enums.h"
#include "tutorial/StatefulAction.h"

namespace qorv {

class CitizenInstance;
class RegionMap;

// On the open region map, as long as the list runs.
class StallRegionMeteorsAction : public StatefulAction {
  QORV_TYPE(StallRegionMeteorsAction, StatefulAction)
 public:
  StallRegionMeteorsAction();
  ~StallRegionMeteorsAction() override;

  bool CanStart() override;
  void Start() override;
  void CleanUp() override;

 private:
  Ref<RegionMap> m_regionMap;
};

// As long as the list runs, an attack on a player is one on the town of that point.
class SetForcedPvPLocationAction : public StatefulAction {
  QORV_TYPE(SetForcedPvPLocationAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  void CleanUp() override;

 private:
  std::string m_location;  // the file of its layout
};

class SetDailyNewsViewedAction : public StatefulAction {
  QORV_TYPE(SetDailyNewsViewedAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
};

// Tells the server and the live events of all units of that rarity that the player has.
class RegisterEventUnitAcquiredAction : public StatefulAction {
  QORV_TYPE(RegisterEventUnitAcquiredAction, StatefulAction)
 public:
  void Start() override;

 private:
  Enums::RARITY m_rarity = Enums::RARITY::STARTER;
};

// He walks from one point to the other. Whether he has arrived is only looked after while something else in the list
// waits; and nobody gives him back to his own day, until the town is left.
class MoveCitizenToPointAction : public StatefulAction {
  QORV_TYPE(MoveCitizenToPointAction, StatefulAction)
 public:
  static constexpr FixedValue TWO{2};  // so near is there

  MoveCitizenToPointAction();
  ~MoveCitizenToPointAction() override;

  bool CanStart() override;
  void Start() override;
  ActionResult CheckResult(GameInstance* a_game) override;
  void CleanUp() override;

 private:
  int32_t m_unitID = 0;
  Vector3 m_startPos;
  Vector3 m_Endpos;
  bool m_TurnToCamera = false;

  Ref<CitizenInstance> m_cit;
  bool m_moving = false;
  bool m_turning = false;
};
// All units of that kind who fight.
class ForceCombatUnitAnimationAction : public StatefulAction {
  QORV_TYPE(ForceCombatUnitAnimationAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  int32_t m_unitID = 0;
  std::string m_animationName;
};
// The player gets what is in it. The step does not wait for the server.
class OpenMeteorAction : public StatefulAction {
  QORV_TYPE(OpenMeteorAction, StatefulAction)
 public:
  void Start() override;

 private:
  int32_t m_meteorID = 0;  // a safe's template
};

}  // namespace qorv
