// Checks with the shipped content that new players receive rewards and make progress.
#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "foundation/files/Files.h"
#include "foundation/json/Json.h"
#include "foundation/types/Types.h"
#include "server/battle/PlayerRecord.h"
#include "simulation/combat/powers/CombatPower.h"
#include "simulation/economy/crystals/CrystalScoreManager.h"
#include "simulation/economy/crystals/CrystalSetManager.h"
#include "simulation/economy/crystals/CrystalSetResultHandler.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/rewards/LootManager.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/game/RandomManager.h"
#include "simulation/player/ExhaustionTemplateManager.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/WorldMapInstance.h"
#include "simulation/world/WorldMapManager.h"
#include "tests/simulation/combat/TestPlayer.h"
#include "tests/simulation/economy/crystals/TestCrystals.h"

namespace qorv {
namespace {

class AuthoredProgressTest : public testing::Test, public TestPlayer {
 protected:
  AuthoredProgressTest() {
    Content::SetFolder("content");
    gameData = Content::Load<GameDataContainer>("Settings/GameData");
    for (const TypeInfo* manager : Types::Derived(CoreManager::StaticType())) managers.push_back(manager->Create());
    game->PlayerTown = game->Player->Town = town;
  }
  GameDataContainer* GameData() const override { return gameData.Get(); }

  // Rolls the rewards like the game server: each table once, then the amounts for the player's rank.
  Ref<LootTableRewards> Roll(const SafeData& a_safe) {
    LootAmountsTemplate& amounts = *a_safe.AmountsTemplate();
    const auto roll = New<LootTableEventData>(1);
    roll->Amounts = New<LootAmountsData>(Ref(&amounts), 1.0f);
    roll->RewardsLevel = 1;
    GameEventParticipant event(game.Get());
    event.AddData(roll);
    for (const Ref<SafeTemplate::LootEntry>& entry : a_safe.Template->LootTableIDs) {
      EXPECT_TRUE(LootManager::Get().FindLoot(entry->m_lootTableID)->Roll(event));
    }
    for (const Ref<LootTableReward>& reward : roll->Rewards->Rewards) {
      if (const auto* resource = As<ResourceReward>(reward.Get())) {
        const std::vector<int32_t> range = amounts.GetResourceRange(resource->ResourceType());
        reward->Amount = game->Random->NextInt(range[0], range[1] + 1);
      } else if (const auto* tokens = As<CitizenTokenReward>(reward.Get())) {
        reward->Amount += roll->Amounts->TokenPool->GetAdditionalTokens(*game->Random, Enums::RARITY::COMMON,
                                                                        tokens->CitizenTemplateId());
      } else if (const auto* towers = As<DefenseTowerTokenReward>(reward.Get())) {
        reward->Amount += roll->Amounts->TokenPool->GetAdditionalTokens(*game->Random, Enums::RARITY::COMMON,
                                                                        towers->TowerDataTemplateId);
      }
    }
    return roll->Rewards;
  }
  int32_t Tokens() const {
    int32_t tokens = 0;
    for (const Ref<CitizenData>& citizen : data->AllCitizens) tokens += citizen->RewardTokens();
    for (const Ref<DefenseTowerUnitData>& tower : data->AllDefenseTowers) tokens += tower->UpgradeTokens;
    return tokens;
  }

  std::vector<Ref<Object>> managers;
  Ref<GameDataContainer> gameData;
};

}  // namespace

TEST_F(AuthoredProgressTest, FirstSafeGivesGoldAndTokens) {
  SafeData safe(*SafeManager::Get().GetSafeTemplate(11), 0);
  ASSERT_TRUE(safe.AmountsTemplate());
  const std::vector<int32_t> gold = safe.AmountsTemplate()->GetResourceRange(Enums::RTYPE::GOLD);
  const int32_t tokensBefore = Tokens();
  safe.OnGetRewardResponse(Roll(safe).Get(), CrateStorageLocation::Locksmith);
  const int32_t balance = player->Info->GetResourceBalance(Enums::RTYPE::GOLD);
  EXPECT_TRUE(gold[0] > 0 && balance >= gold[0] && balance <= gold[1]) << balance;
  EXPECT_EQ(Tokens() - tokensBefore, safe.AmountsTemplate()->m_totalTokens);
}

TEST_F(AuthoredProgressTest, GuildSafesGiveNoEmptyRewards) {
  for (const int32_t safeID : {51, 52, 53, 54}) {
    const SafeData safe(*SafeManager::Get().GetSafeTemplate(safeID), 1);
    const Ref<LootTableRewards> rewards = Roll(safe);
    for (const Ref<LootTableReward>& reward : rewards->Rewards) {
      EXPECT_GT(reward->Amount, 0) << safeID << ": " << reward->Type().Name();
    }
  }
}

// Otherwise nobody could join some of the guilds or match some of the opponents.
TEST_F(AuthoredProgressTest, NeighboursDoNotExceedHighestLevels) {
  const int32_t last = TownDataManager::Get().MaxTownLevel();
  const Json neighbours = Json::Parse(Files::Read("content/server/Neighbours.json"));
  for (const Json& person : neighbours["people"].Items()) {
    EXPECT_LE(person["level"].AsInt(), last) << person["name"].ToText();
    for (const Json& unit : person["units"].Items()) {
      const Ref<UnitTemplate> kind = UnitManager::Get().FindUnit(unit[0].AsInt().value_or(0));
      ASSERT_TRUE(kind) << unit.ToText();
      EXPECT_LE(unit[1].AsInt(), kind->GetMaxLevel()) << person["name"].ToText() << unit.ToText();
    }
  }
  for (const Json& guild : neighbours["guilds"].Items()) {
    EXPECT_LE(guild["minTownLevel"].AsInt(), last) << guild["name"].ToText();
  }
}

// The first daily missions of a new player are the one for raids and the one for the first region.
TEST_F(AuthoredProgressTest, FirstVictoryUnlocksNextPoint) {
  const Ref<PlayerData> fresh = ReadPlayer("content", "Trained");
  player->MapData = fresh->MapData;
  player->Challenges = fresh->Challenges;
  game->Player->Map = New<WorldMapInstance>(player->MapData->RegionsData);
  const RegionData& region = *player->MapData->RegionsData.at(0);
  const MissionGroupInstance& today = *player->Challenges->m_playerMissionData->GetDailyMissionGroups().at(0);
  const Ref<MissionInstance> mission = today.GetSubMission(player->Challenges->GetValidDailyRegionIndex());
  ASSERT_TRUE(mission);
  EXPECT_EQ(today.GetSubMission(0)->TemplateID(), gameData->m_pvpDailyMissionID);
  EXPECT_EQ(mission->TemplateID(), 1008);
  MapPOIData& first = *game->Player->Map->GetPOI(1);
  MapPOIData& next = *game->Player->Map->GetPOI(3);
  EXPECT_TRUE(first.MeetsUnlockRequirements());
  EXPECT_FALSE(next.MeetsUnlockRequirements());

  first.SetHighestRewardCollected(2);
  GameEventParticipant event(game.Get());
  event.AddData(New<MissionCombatEndedData>(2, 2, Location::LOCATIONTYPE::SUPPLYRUN, "Hamlet", 1, true, 1));
  player->Challenges->m_playerMissionData->HandleMissionEvent(event);
  EXPECT_TRUE(next.MeetsUnlockRequirements());
  EXPECT_EQ(mission->Progress(), 1);
  EXPECT_EQ(mission->Goal(), region.NumNonExhaustionMainlinePOIs());
  // The number that the mission list shows.
  EXPECT_EQ(region.CompletedNonExhaustionMainlinePOIAmount(), 1);
}

// Each point counts once. Points that are not on the main line do not count.
TEST_F(AuthoredProgressTest, MissionCountsEachMainlinePointOnce) {
  player->Challenges = ReadPlayer("content", "Trained")->Challenges;
  const auto& today = player->Challenges->m_playerMissionData->GetDailyMissionGroups().at(0);
  const Ref<MissionInstance> mission = today->GetSubMission(1);
  ASSERT_TRUE(mission);
  const auto fight = [&](int32_t a_point, bool a_isWon) {
    GameEventParticipant event(game.Get());
    event.AddData(New<MissionCombatEndedData>(2, 2, Location::LOCATIONTYPE::SUPPLYRUN, "", a_point, a_isWon, 1));
    player->Challenges->m_playerMissionData->HandleMissionEvent(event);
    return mission->Progress();
  };
  int32_t won = 0;
  for (const auto& point : WorldMapManager::Get().m_poiManifest->POITemplates) {
    if (point->m_regionID != 1) continue;
    SCOPED_TRACE(point->m_debugName);
    EXPECT_EQ(fight(point->m_templateID, false), won);
    won += point->m_isMainline ? 1 : 0;
    for (int i = 0; i < 2; ++i) EXPECT_EQ(fight(point->m_templateID, true), won);
  }
  EXPECT_EQ(won, mission->Goal());
}

// The first price applies in the arsenal, where all units are woken up at once. The second one applies before a battle.
TEST_F(AuthoredProgressTest, WakingAllUnitsCostsSumOfSinglePrices) {
  const ExhaustionTemplate& tired = *ExhaustionTemplateManager::Find(1);
  constexpr int32_t c_fighters = 12;
  for (int32_t count = 1; count <= c_fighters; ++count) {
    EXPECT_EQ(tired.GetLibraryResetCost(count), count * tired.m_unitResetCost) << count;
  }
}

// Whatever triggers the set, the wearer must have a new status effect or a ready power afterwards.
TEST_F(AuthoredProgressTest, EveryCrystalSetHasAnEffect) {
  Load();
  StartCombat();
  CombatManager& combat = *game->Combat;
  for (const Ref<CrystalSetTemplate>& set : CrystalSetManager::Get().Manifest->m_setData) {
    for (const Ref<CrystalSetEffectData>& tier : set->EffectData) {
      const Ref<UnitInstance> wearer = Spawn(c_soldier, Side::Attacker, {100, 0, 0});
      const Ref<BuildingInstance> foe = Star(0);
      wearer->EngagedTarget = foe;
      combat.Powers().ClearPowers();
      combat.Powers().RegisterActivePower(wearer->Template()->ActivePowerTID, 1);
      combat.Powers().RegisterCitizenWithPower(*wearer);
      CombatPower& power = *combat.FindCombatPower(wearer->Template()->ActivePowerTID);
      const int32_t effects = wearer->StatusEffects()->Count();

      tier->EffectChance = FixedValue(2);
      CrystalSetResultHandler handler(set, c_soldier);
      handler.SetPieceCount = tier->RequiredSetPieces;
      handler.Initialize(combat);
      combat.NotifyInstanceActivate(wearer.Get());
      combat.NotifyInstanceAttack(wearer.Get(), foe.Get());
      combat.NotifyInstanceAttack(foe.Get(), wearer.Get());
      combat.NotifyCombatPowerUsed(&power);
      combat.OnBuildingDestroyed.Raise(*combat.CreateNewCombatEffectParticipant(foe.Get(), nullptr));
      combat.m_combatEffects->LogicUpdate();
      power.LogicUpdate();
      EXPECT_TRUE(wearer->StatusEffects()->Count() > effects || power.IsReady()) << set->DebugName;
      handler.CleanUp(combat);
    }
  }
}

// Otherwise the boost would end without having changed any attack.
TEST_F(AuthoredProgressTest, FuryBoostLastsUntilNextAttack) {
  constexpr int32_t c_fury = 1, c_damage = 1000;
  Load();
  StartCombat();
  CombatManager& combat = *game->Combat;
  const Ref<CrystalSetTemplate> fury = CrystalSetManager::Get().Manifest->SetDataMap.at(c_fury);
  for (const Ref<UnitTemplate>& unit : UnitManager::Get().Manifest->UnitTemplates) {
    if (!unit->IsCitizen || unit->IsSuicidal) continue;
    for (const Ref<CrystalSetEffectData>& tier : fury->EffectData) {
      const Ref<UnitInstance> wearer = Spawn(unit->UnitTemplateID, Side::Attacker, {100, 0, 0});
      tier->EffectChance = FixedValue(2);
      CrystalSetResultHandler handler(fury, unit->UnitTemplateID);
      handler.SetPieceCount = tier->RequiredSetPieces;
      handler.Initialize(combat);
      combat.NotifyInstanceAttack(wearer.Get(), Star(0).Get());
      combat.m_combatEffects->LogicUpdate();
      for (int32_t i = 0; i < wearer->GetBaseAttackCooldownInTicks(); ++i) wearer->StatusEffects()->UpdateTick();
      EXPECT_GT(wearer->DamageModifier().ModifyBaseValue(c_damage), c_damage) << unit->DebugName;
      handler.CleanUp(combat);
    }
  }
}

// A unit with an empty slot must not be shown as fully equipped.
TEST_F(AuthoredProgressTest, IdealCrystalScoreNeedsAllSlots) {
  CitizenData citizen(c_soldier, 1);
  for (int32_t slot = 1; slot < CrystalSlotData::c_slotCount; ++slot) {
    const Ref<CrystalInstance> best = TestCrystals::Crystal(slot, "HealthPercent", 0, Enums::RARITY::LEGENDARY);
    while (best->GetCanUpgrade()) ++best->Level;
    TestCrystals::Wear(*citizen.CrystalSlotData, {best});
  }
  const FixedValue score = citizen.CalculateCrystalScore();
  EXPECT_GT(score, FixedValue::ZERO);
  for (const std::vector<FixedValue>& row : CrystalScoreManager::Get().m_table->TableData()) {
    for (const FixedValue ideal : row) EXPECT_LT(score, ideal);
  }
}

}  // namespace qorv
