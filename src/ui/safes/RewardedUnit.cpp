#include "ui/safes/RewardedUnit.h"

#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/safes/LevelProgress.h"

namespace qorv {

RewardedUnit::RewardedUnit(UnitTokenReward* a_reward) {
  const PlayerData* player = PlayerData::Current();
  const TownData* town = player ? player->Town.Get() : nullptr;
  if (const auto* tokens = As<CitizenTokenReward>(a_reward)) {
    unitKind = UnitManager::Get().FindUnit(tokens->CitizenTemplateId());
    if (town && unitKind) citizen = town->GetCitizenDataByID(tokens->CitizenTemplateId());
  } else if (const auto* towerTokens = As<DefenseTowerTokenReward>(a_reward)) {
    towerKind = BuildingManager::Get().FindTowerData(towerTokens->TowerDataTemplateId);
    if (town && towerKind) tower = town->GetTowerDataByID(towerTokens->TowerDataTemplateId);
  }
}

RewardedUnit::~RewardedUnit() = default;

LevelProgress RewardedUnit::Progress() const {
  if (citizen) return LevelProgress::Of(*citizen);
  return tower ? LevelProgress::Of(*tower) : LevelProgress();
}

}  // namespace qorv
