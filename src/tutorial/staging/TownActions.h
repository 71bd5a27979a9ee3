// Steps that arrange what the player meets outside of fights: no meteors fall while he is told something, his first
// attack leads to a chosen town. They succeed at once.
#pragma once

#include <string>

#include "foundation/types/Enums.h"
#include "tutorial/StatefulAction.h"

namespace qorv {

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

}  // namespace qorv
