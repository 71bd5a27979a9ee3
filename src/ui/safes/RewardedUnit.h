// The unit or tower of the player's town to which won tokens belong. The reward was granted before anybody shows it, so
// it is there unless the content lacks its kind.
#pragma once

#include "foundation/Ref.h"
#include "foundation/types/Enums.h"

namespace qorv {

class CitizenData;
class DefenseTowerUnitData;
class LocalizationText;
class TowerDataTemplate;
class UnitTemplate;
class UnitTokenReward;
struct LevelProgress;

struct RewardedUnit {
  // Of none: none.
  explicit RewardedUnit(UnitTokenReward* a_reward);
  RewardedUnit(const RewardedUnit&) = delete;
  RewardedUnit& operator=(const RewardedUnit&) = delete;
  ~RewardedUnit();

  explicit operator bool() const { return citizen || tower; }
  LevelProgress Progress() const;

  // One of them at most, with its kind.
  Ref<CitizenData> citizen;
  Ref<DefenseTowerUnitData> tower;
  Ref<UnitTemplate> unitKind;
  Ref<TowerDataTemplate> towerKind;
};

}  // namespace qorv
