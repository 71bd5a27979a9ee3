#include "server/Loot.h"

#include <algorithm>

#include "server/CrystalMaker.h"
#include "server/GameServer.h"
#include "server/PlayerGame.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/progression/LevelInfoManager.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/rewards/LootManager.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/rewards/LootTableTemplate.h"
#include "simulation/economy/rewards/RewardResults.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/rules/RequirementList.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/SurvivalRewardManager.h"

namespace qorv {

// Crystals must be created here, because the tables' results do not add them.
static void RollCrystals(GameEventParticipant& a_event, const LootTableTemplate& a_table, LootTableEventData& a_roll) {
  int32_t index;
  const std::vector<int32_t> weights = a_table.GetLootWeights(a_event, *a_table.Entries);
  const LootResultList* picked = a_table.Entries->Select(*a_event.Game->Random, weights, index);
  for (int32_t i = 0; picked && i < picked->GetResultCount(); ++i) {
    const auto* result = As<ResAddCrystal>(picked->GetResult(i));
    if (!result) continue;
    if (Ref<CrystalAttributeData> crystal = CrystalMaker::Make(result->m_generatorID, a_event)) {
      a_roll.Rewards->Rewards.push_back(New<CrystalAttributeDataReward>(crystal, 1));
    }
  }
}

// Tokens of starter units are in the tables of common ones and use their budget.
static Enums::RARITY BudgetOf(Enums::RARITY a_rarity) {
  return std::max(a_rarity, Enums::RARITY::COMMON);
}

static Ref<LootTableRewards> RollOne(PlayerGame& a_game, const SafeTemplate& a_safe, LootAmountsTemplate& a_amounts) {
  RandomManager& random = *a_game.Game()->Random;
  const auto roll = New<LootTableEventData>(random.NextInt(0, 1 << 30));
  roll->Amounts = New<LootAmountsData>(Ref(&a_amounts), a_safe.m_lootAmountPercentage);
  roll->RewardsLevel = a_amounts.m_level;
  for (const Ref<SafeTemplate::LootEntry>& entry : a_safe.LootTableIDs) {
    LootTableTemplate* table = LootManager::Get().FindLoot(entry->m_lootTableID);
    if (!table) continue;
    GameEventParticipant event(a_game.Game());
    if (entry->m_requirements && !entry->m_requirements->TestRequirement(event)) continue;
    event.AddData(roll);
    if (entry->m_overrideAmount > 0) event.AddData(New<OverrideLootAmountEventData>(entry->m_overrideAmount));
    table->CanGiveCrystal() ? RollCrystals(event, *table, *roll) : static_cast<void>(table->Roll(event));
  }
  for (const Ref<LootTableReward>& reward : roll->Rewards->Rewards) {
    if (std::ranges::count(roll->IgnoreUpdateRewards, reward) > 0) continue;  // the amount is fixed
    RewardTokenPool& pool = *roll->Amounts->TokenPool;
    if (const auto* resource = As<ResourceReward>(reward.Get())) {
      const std::vector<int32_t> range = a_amounts.GetResourceRange(resource->ResourceType());
      if (range.size() == 2) reward->Amount = random.NextInt(range[0], range[1] + 1);
    } else if (const auto* currency = As<MarketEventCurrencyReward>(reward.Get())) {
      const auto* range = a_amounts.GetEventCurrencyRange(currency->EventMarketTID());
      if (range) reward->Amount = random.NextInt(range->m_min, range->m_max + 1);
    } else if (const auto* tokens = As<CitizenTokenReward>(reward.Get())) {
      reward->Amount += pool.GetAdditionalTokens(random, BudgetOf(tokens->m_rarity), tokens->CitizenTemplateId());
    } else if (const auto* towers = As<DefenseTowerTokenReward>(reward.Get())) {
      reward->Amount += pool.GetAdditionalTokens(random, BudgetOf(towers->m_rarity), towers->TowerDataTemplateId);
    }
  }
  return roll->Rewards;
}

// Converts tokens to gold that exceed what the player needs for all levels.
static void Convert(UnitTokenReward& a_tokens, int32_t a_held, int32_t a_needed) {
  const RarityInfoTemplate* info = LevelInfoManager::Get().GetInfoForRarity(a_tokens.m_rarity);
  if (!info) return;
  const int32_t room = std::max(0, std::max(0, a_needed) + info->m_overflowAmount - a_held);
  const int32_t surplus = a_tokens.Amount - room;
  if (surplus < 1) return;
  a_tokens.Amount = room;
  a_tokens.m_convertedTokenAmount = surplus;
  a_tokens.m_extraGooAmount = surplus * info->m_tokenGoldValue;
}

static void ConvertSurplus(const TownData& a_town, const LootTableRewards& a_rewards) {
  const LevelInfoManager& levels = LevelInfoManager::Get();
  for (auto reward = a_rewards.Rewards.begin(); reward != a_rewards.Rewards.end(); ++reward) {
    auto* tokens = As<UnitTokenReward>(reward->Get());
    if (!tokens) continue;
    int32_t held = 0;  // including earlier rewards of the list
    for (auto other = a_rewards.Rewards.begin(); other != reward; ++other) {
      if (tokens->CanCombineWith(**other)) held += (*other)->Amount;
    }
    if (const auto* citizen = As<CitizenTokenReward>(tokens)) {
      const CitizenData* owned = a_town.GetCitizenDataByID(citizen->CitizenTemplateId());
      Convert(*tokens, held + (owned ? owned->RewardTokens() : 0),
              levels.GetCitizenTokenCostToMax(tokens->m_rarity, owned ? owned->Level() : 1));
    } else if (const auto* tower = As<DefenseTowerTokenReward>(tokens)) {
      const DefenseTowerUnitData* owned = a_town.GetTowerDataByID(tower->TowerDataTemplateId);
      Convert(*tokens, held + (owned ? owned->UpgradeTokens : 0),
              levels.GetTowerTokenCostToMax(tokens->m_rarity, owned ? owned->Level : 1));
    }
  }
}

Ref<LootTableRewards> Loot::Roll(PlayerGame& a_game, const SafeTemplate& a_safe, LootAmountsTemplate& a_amounts,
                                 int32_t a_safes) {
  const auto rewards = New<LootTableRewards>();
  for (int32_t i = 0; i < a_safes; ++i) rewards->MergeLootRewards(RollOne(a_game, a_safe, a_amounts).Get());
  ConvertSurplus(*a_game.Data().Town, *rewards);
  return rewards;
}

Ref<CrateReward> Loot::Crate(PlayerGame& a_game, int32_t a_safeID) {
  if (!SafeManager::Find(a_safeID)) return nullptr;
  const auto roll = New<LootTableEventData>();
  roll->RewardsLevel = a_game.Data().PvP->CurrentBandID();
  GameEventParticipant event(a_game.Game());
  event.AddData(roll);
  auto reward = New<CrateReward>(a_safeID);
  reward->GrantReward(event);
  return reward;
}

Ref<CrateReward> Loot::Open(PlayerGame& a_game, int32_t a_safeID) {
  Ref<CrateReward> reward = Crate(a_game, a_safeID);
  if (!reward) return nullptr;
  LootAmountsTemplate* amounts = reward->Crate()->AmountsTemplate();
  const SafeTemplate& safe = *SafeManager::Find(a_safeID);
  reward->RolledRewards = amounts ? Roll(a_game, safe, *amounts) : New<LootTableRewards>();
  Grant(a_game, *reward->RolledRewards);
  return reward;
}

SurvivalRewardData* Loot::AddDefenseCrate(PlayerGame& a_game, Enums::SURVIVALREWARDBAND a_band, int32_t a_rank) {
  const SafeTemplate* safe = SafeManager::Find(SurvivalRewardManager::Get().GetRewardBandCrateID(a_band));
  if (!safe)
    throw Refusal("DataLoadFail", "There is no crate for reward band " + std::to_string(int32_t(a_band)) + ".");
  return a_game.Data().PvP->AddCrate(New<SurvivalCrateData>(*safe, a_rank, a_band), *a_game.Data().Town);
}

void Loot::Grant(PlayerGame& a_game, LootTableRewards& a_rewards) {
  GameEventParticipant event(a_game.Game());
  for (const Ref<LootTableReward>& reward : a_rewards.Rewards) reward->GrantReward(event);
}

void Loot::GrantTokens(PlayerGame& a_game, const std::string& a_resource, int32_t a_amount) {
  LootTableRewards tokens;
  if (const Ref<TowerDataTemplate> tower = BuildingManager::Get().GetResourceTemplate(a_resource)) {
    tokens.Rewards.push_back(New<DefenseTowerTokenReward>(tower->TemplateID, a_amount));
  } else if (const Ref<UnitTemplate> unit = UnitManager::Get().GetResourceTemplate(a_resource)) {
    tokens.Rewards.push_back(New<CitizenTokenReward>(unit->UnitTemplateID, a_amount));
  } else {
    throw Refusal("BadParameters", "Unknown token resource " + a_resource + ".");
  }
  Grant(a_game, tokens);
}

}  // namespace qorv
