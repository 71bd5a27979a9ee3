// Loot tables: weighted options, of which a roll picks one and runs its results. They put rewards into the roll's
// LootTableEventData.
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

// Tells the lowest rarity of the tokens that something gives.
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
  // Each requirement must pass; NOT and the operators do not count here.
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
  // None, and the index -1, when all weights are 0. One number is drawn in any case.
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
  // False when no option could be picked. The participant tells the game.
  bool Roll(ServerShared::EventParticipant& a_participant,
            const SelectRandomLootResultList* a_modifiedEntries = nullptr);
  std::vector<int32_t> GetLootWeights(ServerShared::EventParticipant& a_part,
                                      const SelectRandomLootResultList& a_lootResults) const;

  // --- For screens ---
  bool CanGiveCrystal() const;
  void PopulatePossibleCrystalSetIDs(std::vector<int32_t>& a_setlist) const;
  int32_t GetCitizenId() const;  // -1 unless it gives tokens of one only
  int32_t GetTowerId() const;
  std::string ToString() const override;

  int32_t m_templateID;
  Ref<SelectRandomLootResultList> Entries;
  std::string DebugName;
  std::string HistoryName;  // tables with the same one share what was rolled before; empty: nothing is remembered
};

// From how many rolls on the weights are corrected, and when the record starts anew.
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
  // What came too often gets less likely. None without a template of that name.
  std::optional<std::vector<int32_t>> GetAlteredWeights(ServerShared::EventParticipant& a_part,
                                                        const SelectRandomLootResultList* a_table);
  void ClearHistory();

  std::string m_name;
  std::vector<int32_t> m_entryRolls;  // by option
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

  std::shared_ptr<Histories> HistoryData;  // copies share it
};

// What one roll knows and collects.
class LootTableEventData : public ServerShared::EventData {
  QORV_TYPE(LootTableEventData, ServerShared::EventData)
 public:
  LootTableEventData();  // with a seed of the clock
  explicit LootTableEventData(int32_t a_seed);
  ~LootTableEventData() override;
  Ref<EventData> Clone() const override;  // shares the rewards, and starts with the same seed

  Ref<LootTableRewards> Rewards;
  Ref<LootAmountsData> Amounts;
  int32_t RewardsLevel = 0;
  std::optional<std::set<int32_t>> AwardedCitizens;  // not to be given again
  std::optional<std::set<int32_t>> AwardedTowers;
  std::vector<Ref<LootTableReward>> IgnoreUpdateRewards;  // whose amounts were fixed
  Ref<RandomManager> RandomNumber;                        // for amounts; not the game's
  bool AwardImmediately = false;

 private:
  int32_t m_seed;
};

}  // namespace qorv
