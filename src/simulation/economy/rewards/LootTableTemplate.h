// Loot tables. A roll picks one of the weighted options and runs its results, which add rewards to the
// LootTableEventData of the roll.
#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "foundation/types/Enums.h"
#include "simulation/economy/rules/EventData.h"
#include "simulation/economy/rules/ResultList.h"

namespace qorv {

class LootAmountsData;
class LootTableReward;
class LootTableRewards;
class RandomManager;
namespace ServerShared {
class Requirement;
}

// Provides the lowest rarity of the tokens that something can give.
class IRarityInfoProvider {
 public:
  virtual ~IRarityInfoProvider() = default;
  virtual Enums::RARITY GetTokenRarity() const = 0;
};

class LootResultList : public ServerShared::ResultList {
  QORV_TYPE(LootResultList, ServerShared::ResultList)
 public:
  LootResultList();
  void AddRequirement(Ref<ServerShared::Requirement> a_req);
  // All requirements must be met. NOT and the operators are ignored.
  bool TestRequirements(ServerShared::EventParticipant& a_part) const;
  std::string ToString() const override;

 private:
  Ref<SerializedListBridge> m_requirements;
};

class RandomPairLootResultList : public Object {
  QORV_TYPE(RandomPairLootResultList, Object)
 public:
  Ref<LootResultList> Option;
  int32_t Weight = 1;
};

class SelectRandomLootResultList : public Object {
  QORV_TYPE(SelectRandomLootResultList, Object)
 public:
  void AddOption(Ref<LootResultList> a_option, int32_t a_weight);
  // Returns null and sets a_idx to -1 if all weights are 0. Always draws one random number.
  LootResultList* Select(RandomManager& a_rnd, const std::vector<int32_t>& a_alteredWeights, int32_t& a_idx) const;
  LootResultList* Select(RandomManager& a_rnd) const;
  void RemoveOption(const LootResultList* a_option);
  Enums::RARITY GetLowestPossibleRarity() const;

  std::vector<Ref<RandomPairLootResultList>> Options;
};

class LootTableTemplate : public Object {
  QORV_TYPE(LootTableTemplate, Object)
 public:
  explicit LootTableTemplate(int32_t a_templateID = 0)
      : m_templateID(a_templateID), Entries(New<SelectRandomLootResultList>()) {}

  int32_t TemplateID() const { return m_templateID; }
  void AddEntry(Ref<LootResultList> a_resultList, int32_t a_weight) { Entries->AddOption(a_resultList, a_weight); }
  // Returns false if no option is possible. a_participant must be a GameEventParticipant.
  bool Roll(ServerShared::EventParticipant& a_participant,
            const SelectRandomLootResultList* a_modifiedEntries = nullptr);
  std::vector<int32_t> GetLootWeights(ServerShared::EventParticipant& a_part,
                                      const SelectRandomLootResultList& a_lootResults) const;

  // --- Information for screens ---
  bool CanGiveCrystal() const;
  void PopulatePossibleCrystalSetIDs(std::vector<int32_t>& a_setlist) const;
  int32_t GetCitizenId() const;  // -1 unless exactly one result gives citizen tokens
  int32_t GetTowerId() const;
  std::string ToString() const override;

  int32_t m_templateID;
  Ref<SelectRandomLootResultList> Entries;
  std::string DebugName;
  std::string HistoryName;  // tables with the same name share a history; empty: no history
};

// The number of rolls after which the weights are adjusted, and the number after which the history is cleared.
class LootHistoryTemplate : public Object {
  QORV_TYPE(LootHistoryTemplate, Object)
 public:
  std::string Name;
  int32_t MinHistorySize = 0;
  int32_t MaxHistorySize = 0;
};

class LootHistoryData : public Object {
  QORV_TYPE(LootHistoryData, Object)
 public:
  LootHistoryData() = default;
  explicit LootHistoryData(const LootTableTemplate& a_table);

  const std::string& Name() const { return m_name; }
  LootHistoryTemplate* Template() const;
  void AddRollToRecord(int32_t a_entry);
  // Reduces the weights of options that were rolled too often, and raises those of the other options. Returns nullopt
  // if there is no LootHistoryTemplate with this name.
  std::optional<std::vector<int32_t>> GetAlteredWeights(ServerShared::EventParticipant& a_part,
                                                        const SelectRandomLootResultList* a_table);
  void ClearHistory();

  std::string m_name;
  std::vector<int32_t> m_entryRolls;  // number of rolls by option
  int32_t m_numRolls = 0;
};

class LootHistoryEventData : public ServerShared::EventData {
  QORV_TYPE(LootHistoryEventData, ServerShared::EventData)
 public:
  using Histories = std::map<std::string, Ref<LootHistoryData>>;

  LootHistoryEventData() : HistoryData(std::make_shared<Histories>()) {}
  explicit LootHistoryEventData(std::shared_ptr<Histories> a_histories) : HistoryData(std::move(a_histories)) {}
  explicit LootHistoryEventData(const std::vector<Ref<LootHistoryData>>& a_histories);
  Ref<EventData> Clone() const override { return New<LootHistoryEventData>(HistoryData); }

  std::shared_ptr<Histories> HistoryData;  // shared by all copies
};

// The parameters and the rewards of a roll.
class LootTableEventData : public ServerShared::EventData {
  QORV_TYPE(LootTableEventData, ServerShared::EventData)
 public:
  LootTableEventData();  // uses the time as seed
  explicit LootTableEventData(int32_t a_seed);
  ~LootTableEventData() override;
  Ref<EventData> Clone() const override;  // shares the rewards, but has no amounts, level or awarded items

  Ref<LootTableRewards> Rewards;
  Ref<LootAmountsData> Amounts;
  int32_t RewardsLevel = 0;
  std::optional<std::set<int32_t>> AwardedCitizens;  // not awarded again
  std::optional<std::set<int32_t>> AwardedTowers;
  std::vector<Ref<LootTableReward>> IgnoreUpdateRewards;  // rewards with a fixed amount
  Ref<RandomManager> RandomNumber;                        // for amounts; independent of the game's random numbers
  bool AwardImmediately = false;

 private:
  int32_t m_seed;
};

}  // namespace qorv
