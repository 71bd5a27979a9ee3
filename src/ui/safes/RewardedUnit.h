// Finds the player's unit or tower that a token reward belongs to. Rewards are granted before they are shown, so it
// exists unless the content does not define it.
#pragma once

#include "foundation/Ref.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CitizenData;
class DefenseTowerUnitData;
class TowerDataTemplate;
class UnitTemplate;
class UnitTokenReward;
struct LevelProgress;

struct RewardedUnit {
  // All members stay null if a_reward is null.
  explicit RewardedUnit(UnitTokenReward* a_reward);
  RewardedUnit(const RewardedUnit&) = delete;
  RewardedUnit& operator=(const RewardedUnit&) = delete;
  ~RewardedUnit();

  explicit operator bool() const { return citizen || tower; }
  LevelProgress Progress() const;

  // Set either for a citizen or for a tower.
  Ref<CitizenData> citizen;
  Ref<DefenseTowerUnitData> tower;
  Ref<UnitTemplate> unitKind;
  Ref<TowerDataTemplate> towerKind;
};

}  // namespace qorv
