/*
 * Determines how much loot a crate-like template gives and which units or towers receive tokens.
 * LootAmountsData scales a template's amounts into a RewardTokenPool. GeneratedLootTableTemplate
 * then rolls ids for a level, adds a token reward for the result and reports it to the pool. The
 * pool tracks what remains for each rarity, and GetAdditionalTokens later splits that among the
 * rewarded units. Units therefore have to be reported before the extra tokens are drawn.
 */
#include "simulation/economy/rewards/LootAmounts.h"

#include <algorithm>

#include <fmt/format.h>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableTemplate.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/game/SyncedExpirationDate.h"

namespace qorv {

using RARITY = Enums::RARITY;

QORV_DESCRIBE(LootAmountsTemplate) {
  QORV_FIELDS(m_templateID, m_level, m_rarity, m_unlockTime, m_unlockCost, m_totalTokens, m_rareTokens, m_epicTokens,
              m_legendaryTokens, m_crystals, m_worldCrisis, m_minResources, m_maxResources, m_lootCategory,
              m_eventCurrencies);
}
QORV_DESCRIBE(LootAmountsTemplate::EventCurrencyRange) {
  type.In<LootAmountsTemplate>();
  QORV_FIELDS(m_eventID, m_min, m_max);
}
QORV_DESCRIBE(RewardTokenPool) {}
QORV_DESCRIBE(LootAmountsData) {}
QORV_DESCRIBE(OverrideLootAmountEventData) {}
QORV_DESCRIBE_ENUM(GeneratedLootTableTemplate::LootType) {
  type.In<GeneratedLootTableTemplate>();
  QORV_MEMBERS(GeneratedLootTableTemplate::LootType, UNIT, TOWER, CRYSTAL, GUARDTOWER);
}
QORV_DESCRIBE(GeneratedLootTableTemplate) {
  QORV_FIELDS(m_debugName, m_templateID, m_lootType, m_rarity, m_factions, m_levelData);
}
QORV_DESCRIBE(GeneratedLootTableTemplate::LevelData) {
  type.In<GeneratedLootTableTemplate>();
  QORV_FIELDS(m_templateIDs);
}
QORV_DESCRIBE(AvalibleTokensResponse) {
  QORV_FIELDS(TokenPurchaseInfo, ServerResetTime);
}

// --- Amounts ---

static int32_t At(const std::vector<int32_t>& a_list, Enums::RTYPE a_type) {
  // A type beyond the end of the list counts as 0, so lists may be shorter than the enum. A
  // negative type becomes a huge index and also gives 0.
  const auto index = static_cast<size_t>(a_type);
  return index < a_list.size() ? a_list[index] : 0;
}

std::vector<int32_t> LootAmountsTemplate::GetResourceRange(Enums::RTYPE a_type) const {
  return {At(m_minResources, a_type), At(m_maxResources, a_type)};
}

LootAmountsTemplate::EventCurrencyRange* LootAmountsTemplate::GetEventCurrencyRange(int32_t a_eventID) const {
  EventCurrencyRange* others = nullptr;
  for (const Ref<EventCurrencyRange>& range : m_eventCurrencies) {
    if (range->m_eventID == a_eventID) return range.Get();
    // The range with id -1 serves events that have none of their own. It is only remembered here,
    // because an exact match may still follow. If several have id -1, the last one is used.
    if (range->m_eventID == -1) others = range.Get();
  }
  return others;
}

std::string LootAmountsTemplate::ToString() const {
  std::string text = fmt::format("LootAmountsTemplate TemplateID {}\nLevel : {}\n", m_templateID, m_level);
  if (m_totalTokens > 0) {
    text += fmt::format("Total Tokens : {}\nMax Rare Tokens : {}\nMax Epic Tokens : {}\nMax Legendary Tokens : {}\n",
                        m_totalTokens, m_rareTokens, m_epicTokens, m_legendaryTokens);
  }
  if (m_crystals > 0) text += fmt::format("Total Crystals : {}\n", m_crystals);
  const std::pair<Enums::RTYPE, const char*> resources[] = {
      {Enums::RTYPE::GOLD, "Gold"}, {Enums::RTYPE::TP, "TP"}, {Enums::RTYPE::DUST, "Dust"}};
  for (const auto& [resource, name] : resources) {
    const int32_t most = At(m_maxResources, resource);
    if (most > 0) text += fmt::format("{} Reward Range : {} - {}\n", name, At(m_minResources, resource), most);
  }
  if (!m_eventCurrencies.empty()) {
    text += "Event Currency Ranges (ID -1 denotes a range for all unspecified event currencies)\n";
  }
  for (const auto& range : m_eventCurrencies) {
    text +=
        fmt::format("Event Currency Reward Range for ID {} : {} - {}\n", range->m_eventID, range->m_min, range->m_max);
  }
  return text;
}

// The pool's arguments read the member Template because a_template has been moved from. Members
// are initialised in the order of their declaration, so Template has to be declared before
// TokenPool.
LootAmountsData::LootAmountsData(Ref<LootAmountsTemplate> a_template, float a_percent)
    : Template(std::move(a_template)),
      TokenPool(New<RewardTokenPool>(Template->GetTokenAmounts(), Template->m_crystals, a_percent)) {}

static int32_t Share(int32_t a_amount, float a_percent) {
  // The cast drops the fraction, and the result is at least 1: 25 at 0.5 gives 12, while 1 at 0.5
  // gives 0 and is raised to 1. An amount of 0 becomes 1 as well.
  return std::max(1, static_cast<int32_t>(static_cast<float>(a_amount) * a_percent));
}

RewardTokenPool::RewardTokenPool(const std::vector<int32_t>& a_tokenAmounts, int32_t a_remaingCrystals, float a_percent)
    : m_remainingCrystals(Share(a_remaingCrystals, a_percent)) {
  auto rarity = static_cast<int32_t>(RARITY::COMMON);
  // Amounts have no rarity of their own: the first belongs to COMMON and each further one to the
  // next enum value, so their order must match the enum.
  for (const int32_t amount : a_tokenAmounts) m_remainingTokens[RARITY(rarity++)] = Share(amount, a_percent);
}

int32_t RewardTokenPool::RemainingTokens(RARITY a_rarity) const {
  const auto found = m_remainingTokens.find(a_rarity);
  return found == m_remainingTokens.end() ? 0 : found->second;
}

// The total, which common units receive, includes the tokens of the rarer ones.
void RewardTokenPool::UnitRewarded(RARITY a_rarity, int32_t a_templateID) {
  // The first unit of a rarer kind takes that rarity's whole share out of the common total; later
  // ones find the rarity in m_units and don't take it again. With 100 common and 20 rare tokens,
  // the first rare unit leaves 80 and 19, the second 80 and 18. The test must precede the
  // push_back below, which creates the entry.
  if (!m_units.contains(a_rarity) && a_rarity != RARITY::COMMON) {
    m_remainingTokens[RARITY::COMMON] -= RemainingTokens(a_rarity);
  }
  --m_remainingTokens[a_rarity];
  m_units[a_rarity].push_back(a_templateID);
}

int32_t RewardTokenPool::GetAdditionalTokens(RandomManager& a_random, RARITY a_rarity, int32_t a_templateID) {
  // operator[] creates an entry for a new rarity, after which UnitRewarded would no longer take
  // that rarity's share out of the common total.
  std::vector<int32_t>& units = m_units[a_rarity];
  const auto unit = std::ranges::find(units, a_templateID);
  // One occurrence is removed per call, so a unit rewarded twice can draw twice.
  if (unit != units.end()) units.erase(unit);
  int32_t& remaining = m_remainingTokens[a_rarity];
  if (remaining < 1) return 0;
  // The last unit gets whatever is left, so the rarity's tokens are used up. With 18 tokens and
  // two units, if the first draws 7, the second gets 11 and 0 remain.
  if (units.empty()) return std::exchange(remaining, 0);
  const int32_t tokens = a_random.NextInt(0, remaining);
  remaining -= tokens;
  return tokens;
}

// --- GeneratedLootTableTemplate ---

LogSubSystem& GeneratedLootTableTemplate::SubSys = LogSubSystem::Create("GeneratedLootTableTemplate");

std::vector<int32_t> GeneratedLootTableTemplate::GetTemplatesForLevel(int32_t a_level) const {
  std::vector<int32_t> result;
  // Gathers the ids of the given level and the levels below it, down to 1; entry 0 isn't read.
  // With 4 entries, level 10 is cut to 3. The size is cast before the subtraction, so an empty
  // list gives -1 and no pass.
  for (int32_t level = std::min(a_level, static_cast<int32_t>(m_levelData.size()) - 1); level >= 1; --level) {
    const Ref<LevelData>& data = m_levelData[static_cast<size_t>(level)];
    // Duplicates are kept, so an id listed at several levels fills several places among the
    // candidates in Roll.
    if (data) result.insert(result.end(), data->m_templateIDs.begin(), data->m_templateIDs.end());
  }
  return result;
}

static std::vector<int32_t> Without(std::vector<int32_t> a_ids, const std::optional<std::set<int32_t>>& a_others) {
  // No set means that nothing is excluded. The list was passed by value, so erasing leaves the
  // caller's data unchanged.
  if (a_others) std::erase_if(a_ids, [&](int32_t a_id) { return a_others->contains(a_id); });
  return a_ids;
}

bool GeneratedLootTableTemplate::HasValidTemplatesToAward(
    int32_t a_level, const std::optional<std::set<int32_t>>& a_awardedItems) const {
  return !Without(GetTemplatesForLevel(a_level), a_awardedItems).empty();
}

int32_t GeneratedLootTableTemplate::Roll(RandomManager& a_rnd, int32_t a_level,
                                         const std::optional<std::set<int32_t>>& a_awardedItems) const {
  const std::vector<int32_t> candidates = Without(GetTemplatesForLevel(a_level), a_awardedItems);
  // -1 tells GetGeneratedLootReward that no id is left to award.
  if (candidates.empty()) return -1;
  return candidates[static_cast<size_t>(a_rnd.NextInt(0, static_cast<int32_t>(candidates.size())))];
}

void GeneratedLootTableTemplate::GetGeneratedLootReward(ServerShared::EventParticipant& a_part) const {
  auto* roll = a_part.GetDataByType<LootTableEventData>();
  if (!roll || m_lootType == LootType::CRYSTAL) return;
  // The cast to a reference throws std::bad_cast for another kind of participant, and Game and its
  // Random must be set.
  RandomManager& random = *dynamic_cast<GameEventParticipant&>(a_part).Game->Random;
  const bool isUnit = m_lootType == LootType::UNIT;
  // Citizens and towers have separate sets of awarded ids. TOWER and GUARDTOWER share the second.
  const int32_t id = Roll(random, roll->RewardsLevel, isUnit ? roll->AwardedCitizens : roll->AwardedTowers);
  if (id < 1) return;

  const auto* fixed = a_part.GetDataByType<OverrideLootAmountEventData>();
  // Without an override the reward starts with one token, matching the single token that
  // UnitRewarded deducts.
  const int32_t amount = fixed ? fixed->m_amount : 1;
  const Ref<LootTableReward> reward =
      isUnit ? Ref<LootTableReward>(New<CitizenTokenReward>(id, amount)) : New<DefenseTowerTokenReward>(id, amount);
  if (fixed) {
    // A fixed amount doesn't come from the pool, so the pool isn't told and the unit gets no place
    // in the split of the remaining tokens.
    roll->IgnoreUpdateRewards.push_back(reward);
  } else {
    roll->Amounts->TokenPool->UnitRewarded(m_rarity, id);
  }
  roll->Rewards->AddReward(reward);
}

AvalibleTokensResponse::AvalibleTokensResponse() = default;
AvalibleTokensResponse::~AvalibleTokensResponse() = default;

}  // namespace qorv
