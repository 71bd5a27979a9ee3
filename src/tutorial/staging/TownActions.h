// Steps that prepare maps, towns and units for a tutorial, for example by delaying meteors or by choosing the town that
// the player attacks. They succeed immediately.
#pragma once

#include <string>

#include "foundation/math/FixedValue.h"
#include "foundation/math/Vectors.h"
#include "foundation/types/Enums.h"
#include "tutorial/StatefulAction.h"

namespace qorv {

class CitizenInstance;
class RegionMap;

// Delays the meteors that fall on the open region map until its StatefulActionList ends. Has no effect if they have
// begun to fall.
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

// While its StatefulActionList runs, an attack on another player leads to the town of this point of interest.
class SetForcedPvPLocationAction : public StatefulAction {
  QORV_TYPE(SetForcedPvPLocationAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
  void CleanUp() override;

 private:
  std::string m_location;  // the file name of the point of interest
};

class SetDailyNewsViewedAction : public StatefulAction {
  QORV_TYPE(SetDailyNewsViewedAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;
};

// Reports all units of this rarity that the player has to the server and the live events, as newly acquired units.
class RegisterEventUnitAcquiredAction : public StatefulAction {
  QORV_TYPE(RegisterEventUnitAcquiredAction, StatefulAction)
 public:
  void Start() override;

 private:
  Enums::RARITY m_rarity = Enums::RARITY::STARTER;
};

// Makes a citizen walk from one point to another. His arrival is only noticed while other steps of the list are in
// progress. After the step, he stays under the control of the tutorial until the town is unloaded.
class MoveCitizenToPointAction : public StatefulAction {
  QORV_TYPE(MoveCitizenToPointAction, StatefulAction)
 public:
  static constexpr FixedValue TWO{2};  // the distance at which the citizen has arrived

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
// Plays an animation on all units with this template id that are in the fight.
class ForceCombatUnitAnimationAction : public StatefulAction {
  QORV_TYPE(ForceCombatUnitAnimationAction, StatefulAction)
 public:
  bool CanStart() override;
  void Start() override;

 private:
  int32_t m_unitID = 0;
  std::string m_animationName;
};
// Gives the player the contents of a meteor. The step does not wait for the server's response.
class OpenMeteorAction : public StatefulAction {
  QORV_TYPE(OpenMeteorAction, StatefulAction)
 public:
  void Start() override;

 private:
  int32_t m_meteorID = 0;  // the template id of a safe
};

}  // namespace qorv
