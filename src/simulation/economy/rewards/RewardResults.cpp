/*
 * Turns the chosen options of a loot table into rewards on the current roll. For classes derived
 * from RewardResult, RunResult calls GetReward, which finds the LootTableEventData of the
 * participant, looks for a fixed amount and lets MakeReward build the object. RunResult then adds
 * that object to the Rewards of the roll. Other results bypass this path: some pass the
 * participant on to another table, and StartPlayerDefenseRewardResult changes the player's data
 * and sends a server action.
 */
#include "simulation/economy/rewards/RewardResults.h"

#include <algorithm>
#include <stdexcept>

#include <fmt/format.h>

#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/RewardActions.h"
#include "simulation/economy/crystals/CrystalAttributeManager.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/rewards/LootManager.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/SurvivalRewardManager.h"
#include "simulation/world/events/QorvEventData.h"

namespace qorv {

using RARITY = Enums::RARITY;

QORV_DESCRIBE(RewardResult) {}
QORV_DESCRIBE(ResAddRewardTokens) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_citizenTemplateID);
}
QORV_DESCRIBE(ResAddDefenseRewardTokens) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(TowerDataTemplateID);
}
QORV_DESCRIBE(ResAddRandomRewardTokens) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_rarity, m_minAmount, m_maxAmount);
}
QORV_DESCRIBE(ResAddRandomDefenseRewardTokens) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_minAmount, m_maxAmount);
}
QORV_DESCRIBE(ResAddGeneratedUnitListReward) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(GeneratedTableID);
}
QORV_DESCRIBE(ResAddResource) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_resourceID);
}
QORV_DESCRIBE(ResAddActiveEventCurrency) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_eventMarketTID);
}
QORV_DESCRIBE(ResAddCrate) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_templateID);
}
QORV_DESCRIBE(ResAddSafe) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_templateID);
}
QORV_DESCRIBE(ResAddBooster) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_BoosterID);
}
QORV_DESCRIBE(ResAddExperience) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(ResAddCrystal) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_generatorID, FactionCyclesWeekly);
}
QORV_DESCRIBE(ResAddCreature) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_creatureTemplateId);
}
QORV_DESCRIBE(ResRollLootTable) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_lootTableID);
}
QORV_DESCRIBE(ResCFGrantDerivedCurrency) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_currencyType, m_percentage);
}
QORV_DESCRIBE(ResCFGrantLootBundle) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_lootID);
}
QORV_DESCRIBE(ResCFShowDMOffer) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(SKU);
}
QORV_DESCRIBE(StartPlayerDefenseRewardResult) {
  QORV_FIELDS(m_rewardBand, m_rewardRank);
}

Ref<LootTableReward> RewardResult::GetReward(ServerShared::EventParticipant& a_participant) const {
  auto* roll = a_participant.GetDataByType<LootTableEventData>();
  if (!roll) return nullptr;
  // Results that choose their own amount, or have none, do not even look for the override, so
  // MakeReward gets null for them.
  const auto* fixed = TakesFixedAmount() ? a_participant.GetDataByType<OverrideLootAmountEventData>() : nullptr;
  Ref<LootTableReward> reward = MakeReward(*roll, fixed ? &fixed->m_amount : nullptr);
  // The list and, through RunResult, the Rewards of the roll then refer to the same reward. It
  // marks the rewards whose amount did not come from the roll.
  if (fixed) roll->IgnoreUpdateRewards.push_back(reward);
  return reward;
}

bool RewardResult::RunResult(ServerShared::EventParticipant& a_participant) {
  const Ref<LootTableReward> reward = GetReward(a_participant);
  // The second lookup needs no null check: GetReward returns null if there is no
  // LootTableEventData, so a reward proves that it exists.
  if (reward) a_participant.GetDataByType<LootTableEventData>()->Rewards->AddReward(reward);
  return reward != nullptr;
}

// --- Tokens ---

Ref<LootTableReward> ResAddRewardTokens::MakeReward(LootTableEventData& a_roll, const int32_t* a_fixedAmount) const {
  // Only a rolled token is reported to the TokenPool. With a fixed amount of 25 the reward holds
  // 25 tokens and the pool is not told. Without one, the pool is told once and the reward starts
  // with 1 token.
  if (!a_fixedAmount) a_roll.Amounts->TokenPool->UnitRewarded(GetTokenRarity(), m_citizenTemplateID);
  return New<CitizenTokenReward>(m_citizenTemplateID, a_fixedAmount ? *a_fixedAmount : 1);
}
RARITY ResAddRewardTokens::GetTokenRarity() const {
  const auto unit = UnitTokenReward::FindUnit(m_citizenTemplateID);
  // An unknown ID counts as COMMON, and MakeReward reports it to the pool with that rarity.
  return unit ? unit->Rarity : RARITY::COMMON;
}
std::string ResAddRewardTokens::ToString() const {
  const auto unit = UnitTokenReward::FindUnit(m_citizenTemplateID);
  return unit ? fmt::format("Unit - {} Tokens", unit->DisplayName() ? unit->DisplayName()->Text() : "") : "";
}

Ref<LootTableReward> ResAddDefenseRewardTokens::MakeReward(LootTableEventData& a_roll,
                                                           const int32_t* a_fixedAmount) const {
  // Towers are reported to the same TokenPool as citizens, under their own template ID.
  if (!a_fixedAmount) a_roll.Amounts->TokenPool->UnitRewarded(GetTokenRarity(), TowerDataTemplateID);
  return New<DefenseTowerTokenReward>(TowerDataTemplateID, a_fixedAmount ? *a_fixedAmount : 1);
}
RARITY ResAddDefenseRewardTokens::GetTokenRarity() const {
  const auto tower = UnitTokenReward::FindTower(TowerDataTemplateID);
  return tower ? tower->m_rarity : RARITY::COMMON;
}
std::string ResAddDefenseRewardTokens::ToString() const {
  const auto tower = UnitTokenReward::FindTower(TowerDataTemplateID);
  return tower ? fmt::format("Tower - {} Tokens", tower->DisplayName ? tower->DisplayName->Text() : "") : "";
}

Ref<LootTableReward> ResAddRandomRewardTokens::MakeReward(LootTableEventData& a_roll, const int32_t*) const {
  // The amount is drawn immediately from the generator of the roll. An additional draw, or a
  // different order of draws, would change the later results of the same roll.
  return New<CitizenTokenRandomReward>(m_rarity, a_roll.RandomNumber->NextInt(m_minAmount, m_maxAmount));
}
Ref<LootTableReward> ResAddRandomDefenseRewardTokens::MakeReward(LootTableEventData& a_roll, const int32_t*) const {
  return New<DefenseTowerTokenRandomReward>(a_roll.RandomNumber->NextInt(m_minAmount, m_maxAmount));
}

GeneratedLootTableTemplate* ResAddGeneratedUnitListReward::Table() const {
  return LootManager::Get().GetGeneratedLootTable(GeneratedTableID);
}
// Fails only if there is no roll. An unknown table adds nothing but still returns true, unlike in
// ResRollLootTable.
bool ResAddGeneratedUnitListReward::RunResult(ServerShared::EventParticipant& a_participant) {
  if (!a_participant.GetDataByType<LootTableEventData>()) return false;
  if (const GeneratedLootTableTemplate* table = Table()) table->GetGeneratedLootReward(a_participant);
  return true;
}
RARITY ResAddGeneratedUnitListReward::GetTokenRarity() const {
  return Table() ? Table()->m_rarity : RARITY::COMMON;
}
std::string ResAddGeneratedUnitListReward::ToString() const {
  const GeneratedLootTableTemplate* table = Table();
  // The order must match the numeric values of m_lootType, which is used as the index.
  const std::vector<const char*> labels = {"Units", "Towers", "Crystals", "GuardTower"};
  // Without a table the index is -1, which becomes the largest size_t. The check below therefore
  // catches a missing table as well as a type without a label, and table is not null after it.
  const auto label = static_cast<size_t>(table ? static_cast<int32_t>(table->m_lootType) : -1);
  if (label >= labels.size()) return {};
  std::string factions;
  for (const Enums::FACTION faction : table->m_factions) {
    // GENERIC stands for no particular faction, so it discards the names collected so far,
    // wherever it is in the list.
    if (faction == Enums::FACTION::GENERIC) {
      factions.clear();
      break;
    }
    // The separator comes before every name but the first, so the factions X and Y give "X& Y".
    factions += (factions.empty() ? "" : "& ") + Value(faction).ToText();
  }
  return fmt::format("{} {} {}", Value(table->m_rarity).ToText(), factions, labels[label]);
}

// --- Other rewards ---

Ref<LootTableReward> ResAddResource::MakeReward(LootTableEventData&, const int32_t* a_fixedAmount) const {
  // Starts at 0 if no amount is fixed, whereas the token rewards start at 1.
  return New<ResourceReward>(m_resourceID, a_fixedAmount ? *a_fixedAmount : 0);
}
std::string ResAddResource::ToString() const {
  return Value(m_resourceID).ToText() + " Reward ";
}

// Returns null as soon as one link is missing: another kind of participant, no game, no player or
// no player data. The cast is on a pointer, so a wrong type gives null and does not throw.
static QorvEventData* EventsOf(ServerShared::EventParticipant& a_participant) {
  const auto* event = dynamic_cast<GameEventParticipant*>(&a_participant);
  const PlayerInstance* player = event && event->Game ? event->Game->Player.Get() : nullptr;
  return player && player->Data ? player->Data->QorvEventData.Get() : nullptr;
}

// Tests only that event data exists. The market itself is checked in RunResult, which can still
// return false after this has returned true.
bool ResAddActiveEventCurrency::TestConditions(ServerShared::EventParticipant& a_participant) {
  return EventsOf(a_participant) && RewardResult::TestConditions(a_participant);
}
// Looks the events up again because a caller may run the result without testing it. The base call
// must stay last, since it adds the reward to the roll.
bool ResAddActiveEventCurrency::RunResult(ServerShared::EventParticipant& a_participant) {
  const QorvEventData* events = EventsOf(a_participant);
  return events && events->HasMarket(m_eventMarketTID) && RewardResult::RunResult(a_participant);
}
Ref<LootTableReward> ResAddActiveEventCurrency::MakeReward(LootTableEventData&, const int32_t* a_fixedAmount) const {
  return New<MarketEventCurrencyReward>(m_eventMarketTID, a_fixedAmount ? *a_fixedAmount : 0);
}
std::string ResAddActiveEventCurrency::ToString() const {
  return fmt::format("Event Market Currency ID:{} Reward ", m_eventMarketTID);
}

Ref<LootTableReward> ResAddCrate::MakeReward(LootTableEventData&, const int32_t*) const {
  return New<CrateReward>(m_templateID);
}
Ref<LootTableReward> ResAddSafe::MakeReward(LootTableEventData&, const int32_t*) const {
  return New<SafeReward>(m_templateID);
}
Ref<LootTableReward> ResAddBooster::MakeReward(LootTableEventData&, const int32_t*) const {
  return New<BoosterReward>(m_BoosterID);
}
Ref<LootTableReward> ResAddExperience::MakeReward(LootTableEventData&, const int32_t*) const {
  // The amount is a constant 1, and an override does not replace it.
  return New<XPReward>(1);
}

// The actual rarity is not known before the server creates the crystal, so this is the lower limit
// of the generator. An unknown generator gives NONE, not COMMON as for tokens.
RARITY ResAddCrystal::GetTokenRarity() const {
  const ClientGeneratorInformation* generator = CrystalAttributeManager::Get().GetClientGenerator(m_generatorID);
  return generator ? generator->LowestPossibleRarity() : RARITY::NONE;
}
std::string ResAddCrystal::ToString() const {
  return fmt::format("Crystal GeneratorID {}", m_generatorID);
}

bool ResAddCreature::RunResult(ServerShared::EventParticipant&) {
  throw std::logic_error("Zoo not implemented");
}

// Hands over the same participant, so the other table works with the same event data. An unknown
// table counts as a failure.
bool ResRollLootTable::RunResult(ServerShared::EventParticipant& a_participant) {
  LootTableTemplate* table = LootManager::Find(m_lootTableID);
  return table && table->Roll(a_participant);
}

// Does not depend on a loot roll. The local crate needs a known safe, PvP data and a town, but the
// action is sent in any case and the result is true.
bool StartPlayerDefenseRewardResult::RunResult(ServerShared::EventParticipant&) {
  // The band leads to a crate ID, and that ID to the template from which the crate is built.
  const SafeTemplate* safe = SafeManager::Find(SurvivalRewardManager::Get().GetRewardBandCrateID(m_rewardBand));
  const PlayerData* player = PlayerData::Current();
  if (safe && player && player->PvP && player->Town) {
    player->PvP->AddCrate(New<SurvivalCrateData>(*safe, m_rewardRank, m_rewardBand), *player->Town);
  }
  // Carries only the rank and the band, so nothing about the local crate reaches the server
  // through it.
  const auto action = New<StartPlayerDefenseRewardsAction>();
  action->m_rank = m_rewardRank;
  action->m_rewardBand = m_rewardBand;
  ServerActionManager::SendAction(action);
  return true;
}

}  // namespace qorv
