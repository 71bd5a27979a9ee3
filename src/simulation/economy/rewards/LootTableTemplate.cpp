/*
 * Picks one option of a loot table by weight and runs its results on the participant. Roll gets
 * the weights from GetLootWeights, which sets options with unmet requirements to 0 and, if the
 * participant carries histories and the table has a HistoryName, lets LootHistoryData shift weight
 * away from options picked too often. The pick is then recorded in that history. GetLootWeights
 * must run before the recording, because it creates a missing history. The query methods for
 * screens read the stored weights and roll nothing.
 */
#include "simulation/economy/rewards/LootTableTemplate.h"

#include <algorithm>
#include <numeric>

#include <fmt/format.h>

#include "foundation/time/Clock.h"
#include "foundation/time/DateTime.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/rewards/LootManager.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/RewardResults.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/rules/Requirement.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/game/SelectRandom.h"

namespace qorv {

QORV_DESCRIBE(LootResultList) {
  type.Add("m_requirements", &Self::m_requirements).InJson();
}
QORV_DESCRIBE(RandomPairLootResultList) {
  QORV_FIELDS(Option, Weight);
}
QORV_DESCRIBE(SelectRandomLootResultList) {
  QORV_FIELDS(Options);
}
QORV_DESCRIBE(LootTableTemplate) {
  QORV_FIELDS(m_templateID, Entries, DebugName, HistoryName);
}
QORV_DESCRIBE(LootHistoryTemplate) {
  QORV_FIELDS(Name, MinHistorySize, MaxHistorySize);
}
QORV_DESCRIBE(LootHistoryData) {
  QORV_FIELDS(m_name, m_entryRolls, m_numRolls);
}
QORV_DESCRIBE(LootHistoryEventData) {}
QORV_DESCRIBE(LootTableEventData) {}

// --- Options ---

LootResultList::LootResultList() : m_requirements(New<SerializedListBridge>(ServerShared::Requirement::StaticType())) {}

void LootResultList::AddRequirement(Ref<ServerShared::Requirement> a_req) {
  m_requirements->Add(Value(a_req));
}

// A null list counts as met, and so does an item that holds no Requirement. The first unmet
// requirement ends the test.
bool LootResultList::TestRequirements(ServerShared::EventParticipant& a_part) const {
  if (!m_requirements) return true;
  for (const Value& item : *m_requirements) {
    auto* requirement = item.GetObject<ServerShared::Requirement>();
    if (requirement && !requirement->TestRequirement(a_part)) return false;
  }
  return true;
}

std::string LootResultList::ToString() const {
  std::string text;
  for (int32_t i = 0; i < GetResultCount(); ++i) {
    if (i > 0) text += "& ";
    if (const ServerShared::Result* result = GetResult(i)) text += result->ToString();
  }
  return text;
}

void SelectRandomLootResultList::AddOption(Ref<LootResultList> a_option, int32_t a_weight) {
  const auto pair = New<RandomPairLootResultList>();
  pair->Option = std::move(a_option);
  pair->Weight = a_weight;
  Options.push_back(pair);
}

LootResultList* SelectRandomLootResultList::Select(RandomManager& a_rnd, const std::vector<int32_t>& a_alteredWeights,
                                                   int32_t& a_idx) const {
  // Only indices that exist in both lists can be drawn, so the index is valid for Options even if
  // the number of weights differs.
  const size_t count = std::min(Options.size(), a_alteredWeights.size());
  a_idx = SelectRandom<>::SelectRandomIndex(a_rnd, std::span(a_alteredWeights).first(count));
  return a_idx < 0 ? nullptr : Options[static_cast<size_t>(a_idx)]->Option.Get();
}

// Uses the stored weights alone: requirements are not tested and no history is involved.
LootResultList* SelectRandomLootResultList::Select(RandomManager& a_rnd) const {
  std::vector<int32_t> weights;
  for (const auto& pair : Options) weights.push_back(pair->Weight);
  int32_t index;
  return Select(a_rnd, weights, index);
}

void SelectRandomLootResultList::RemoveOption(const LootResultList* a_option) {
  std::erase_if(Options, [&](const auto& a_pair) { return a_pair->Option.Get() == a_option; });
}

// Calls a_visit for each result of type T until it returns false.
template <class T, class Visit>
static void ForEachResult(const SelectRandomLootResultList& a_options, bool a_possibleOnly, Visit a_visit) {
  for (const Ref<RandomPairLootResultList>& pair : a_options.Options) {
    // Possible means a weight above 0 here; requirements are not tested. Pairs without an option
    // are skipped in both modes.
    if ((a_possibleOnly && pair->Weight <= 0) || !pair->Option) continue;
    for (int32_t i = 0; i < pair->Option->GetResultCount(); ++i) {
      auto* result = dynamic_cast<T*>(pair->Option->GetResult(i));
      if (result && !a_visit(*result)) return;
    }
  }
}

Enums::RARITY SelectRandomLootResultList::GetLowestPossibleRarity() const {
  std::optional<Enums::RARITY> lowest;
  ForEachResult<IRarityInfoProvider>(*this, true, [&](const IRarityInfoProvider& a_result) {
    const Enums::RARITY rarity = a_result.GetTokenRarity();
    // COMMON wins whatever its numeric value and ends the visit. Among other rarities the smallest
    // value is kept.
    lowest = rarity == Enums::RARITY::COMMON ? rarity : std::min(lowest.value_or(rarity), rarity);
    return rarity != Enums::RARITY::COMMON;
  });
  return lowest.value_or(Enums::RARITY::NONE);
}

// --- LootTableTemplate ---

std::vector<int32_t> LootTableTemplate::GetLootWeights(ServerShared::EventParticipant& a_part,
                                                       const SelectRandomLootResultList& a_lootResults) const {
  const auto* histories = a_part.GetDataByType<LootHistoryEventData>();
  if (histories && !HistoryName.empty()) {
    Ref<LootHistoryData>& history = (*histories->HistoryData)[HistoryName];
    // The first use of a name creates the history, sized by this table's own options. Roll relies
    // on the entry being there afterwards.
    if (!history) history = New<LootHistoryData>(*this);
    if (auto weights = history->GetAlteredWeights(a_part, &a_lootResults)) return std::move(*weights);
  }
  std::vector<int32_t> weights;
  for (const Ref<RandomPairLootResultList>& pair : a_lootResults.Options) {
    // The 0 keeps the option's place in the list, so that an index into the weights is also an
    // index into Options.
    weights.push_back(pair->Option->TestRequirements(a_part) ? pair->Weight : 0);
  }
  return weights;
}

bool LootTableTemplate::Roll(ServerShared::EventParticipant& a_participant,
                             const SelectRandomLootResultList* a_modifiedEntries) {
  const SelectRandomLootResultList& options = a_modifiedEntries ? *a_modifiedEntries : *Entries;
  // The cast to a reference throws std::bad_cast if another kind of participant is passed.
  RandomManager& random = *dynamic_cast<GameEventParticipant&>(a_participant).Game->Random;
  const std::vector<int32_t> weights = GetLootWeights(a_participant, options);
  int32_t index;
  LootResultList* picked = options.Select(random, weights, index);
  const auto* histories = a_participant.GetDataByType<LootHistoryEventData>();
  // The entry is not null here because GetLootWeights has filled it under the same condition. An
  // index of -1 is passed on too, and AddRollToRecord ignores it.
  if (histories && !HistoryName.empty()) (*histories->HistoryData)[HistoryName]->AddRollToRecord(index);
  if (!picked) return false;
  picked->RunResults(a_participant);
  return true;
}

bool LootTableTemplate::CanGiveCrystal() const {
  bool result = false;
  // The assignment in the lambda keeps the answer and stops the visit at the first result that can
  // give a crystal.
  ForEachResult<ILootInfo>(*Entries, true,
                           [&](const ILootInfo& a_result) { return !(result = a_result.CanGiveCrystal()); });
  return result;
}

void LootTableTemplate::PopulatePossibleCrystalSetIDs(std::vector<int32_t>& a_setlist) const {
  ForEachResult<ILootInfo>(*Entries, true, [&](const ILootInfo& a_result) {
    a_result.PopulateCrystalSetIDs(a_setlist);
    return true;
  });
}

// Gives the unit id of the sole result of type T, or -1. Results are counted, not units, so two
// results for the same unit also give -1. Options with weight 0 count as well.
template <class T>
static int32_t OnlyUnit(const SelectRandomLootResultList& a_options) {
  int32_t count = 0;
  int32_t id = -1;
  ForEachResult<T>(a_options, false, [&](const T& a_result) {
    id = a_result.UnitID();
    return ++count < 2;
  });
  return count == 1 ? id : -1;
}

int32_t LootTableTemplate::GetCitizenId() const {
  return OnlyUnit<ResAddRewardTokens>(*Entries);
}
int32_t LootTableTemplate::GetTowerId() const {
  return OnlyUnit<ResAddDefenseRewardTokens>(*Entries);
}

std::string LootTableTemplate::ToString() const {
  int32_t total = 0;
  for (const auto& pair : Entries->Options) total += pair->Weight;
  std::string text = fmt::format("LootTableTemplate ID {} Total Weight {}\n", m_templateID, total);
  int32_t number = 0;
  for (const auto& pair : Entries->Options) {
    // The percentages ignore requirements and histories: weight 1 of a total of 4 gives 25. The
    // lower bound of 1 avoids a division by zero when the total is 0.
    const float percent = static_cast<float>(pair->Weight) / static_cast<float>(std::max(total, 1)) * 100.0f;
    text += fmt::format("Option {} : {} | Weight {} PercentChance {}%\n", ++number, pair->Option->ToString(),
                        pair->Weight, percent);
  }
  return text;
}

// --- LootHistoryData ---

LootHistoryData::LootHistoryData(const LootTableTemplate& a_table)
    : m_name(a_table.HistoryName), m_entryRolls(a_table.Entries->Options.size()) {}

LootHistoryTemplate* LootHistoryData::Template() const {
  return LootManager::Get().GetHistoryTemplate(m_name);
}

void LootHistoryData::AddRollToRecord(int32_t a_entry) {
  // Both counters change together or not at all, so that the shares computed in GetAlteredWeights
  // add up to 1.
  if (a_entry < 0 || a_entry >= static_cast<int32_t>(m_entryRolls.size())) return;
  ++m_entryRolls[static_cast<size_t>(a_entry)];
  ++m_numRolls;
}

void LootHistoryData::ClearHistory() {
  std::ranges::fill(m_entryRolls, 0);
  m_numRolls = 0;
}

std::optional<std::vector<int32_t>> LootHistoryData::GetAlteredWeights(ServerShared::EventParticipant& a_part,
                                                                       const SelectRandomLootResultList* a_table) {
  const LootHistoryTemplate* limits = Template();
  if (!limits || !a_table) return std::nullopt;
  std::vector<int32_t> weights;
  std::vector<bool> isPossible;
  for (const Ref<RandomPairLootResultList>& pair : a_table->Options) {
    isPossible.push_back(pair->Option->TestRequirements(a_part));
    weights.push_back(isPossible.back() ? pair->Weight : 0);
  }
  // Below the minimum the plain weights apply. Above the maximum the history is emptied and this
  // roll uses the plain weights as well. A count equal to either limit still gets altered weights.
  if (m_numRolls < limits->MinHistorySize) return weights;
  if (m_numRolls > limits->MaxHistorySize) {
    ClearHistory();
    return weights;
  }
  const auto total = static_cast<float>(std::accumulate(weights.begin(), weights.end(), 0));
  for (size_t i = 0; i < weights.size() && i < m_entryRolls.size(); ++i) {
    const float share = m_numRolls > 0 ? static_cast<float>(m_entryRolls[i]) / static_cast<float>(m_numRolls) : 0.0f;
    const int32_t expected = isPossible[i] ? static_cast<int32_t>(total * share) : 0;
    // Each weight is doubled and then reduced by the part of the total that the option has already
    // taken. With weights 50 and 50 and picks 3 and 1, the expected values are 75 and 25, and the
    // new weights are 25 and 75. An option without picks gets twice its weight, and one rolled far
    // too often stops at 0.
    weights[i] = std::max(0, 2 * weights[i] - expected);
  }
  return weights;
}

LootHistoryEventData::LootHistoryEventData(const std::vector<Ref<LootHistoryData>>& a_histories)
    : LootHistoryEventData() {
  // emplace keeps the first history of a name and ignores later ones with the same name.
  for (const Ref<LootHistoryData>& history : a_histories) HistoryData->emplace(history->m_name, history);
}

// --- LootTableEventData ---

LootTableEventData::LootTableEventData() : LootTableEventData(static_cast<int32_t>(Clock::Utc().Ticks())) {
  m_seed = 0;
}
LootTableEventData::LootTableEventData(int32_t a_seed)
    : Rewards(New<LootTableRewards>()), RandomNumber(New<RandomManager>()), m_seed(a_seed) {
  RandomNumber->ResetSequence(a_seed);
}
LootTableEventData::~LootTableEventData() = default;

Ref<ServerShared::EventData> LootTableEventData::Clone() const {
  // The copy starts its random sequence from m_seed again instead of continuing at this object's
  // position.
  const auto copy = New<LootTableEventData>(m_seed);
  copy->Rewards = Rewards;
  copy->AwardImmediately = AwardImmediately;
  return copy;
}

}  // namespace qorv
