// The results of loot table options. Each adds one reward to the roll, which is not granted yet. An
// OverrideLootAmountEventData fixes the amount, unless TakesFixedAmount returns false.
#pragma once

#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableTemplate.h"
#include "simulation/economy/rules/Result.h"

namespace qorv {

// Forward declarations are enough here, because the header uses both types only through pointers
// and references.
class GeneratedLootTableTemplate;
class LootTableEventData;

// Holds the steps that are common to results with exactly one reward. GetReward is not virtual, so
// a subclass changes the outcome through MakeReward and TakesFixedAmount, and the handling of
// fixed amounts stays in one place.
class RewardResult : public ServerShared::Result {
  QORV_TYPE(RewardResult, ServerShared::Result)
 public:
  // True means that a reward was added to the roll. An override that adds its own condition should
  // check it before it calls this method, as ResAddActiveEventCurrency does.
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
  // Returns null if a_participant has no LootTableEventData.
  Ref<LootTableReward> GetReward(ServerShared::EventParticipant& a_participant) const;

 protected:
  RewardResult() = default;
  // a_fixedAmount is null if the roll determines the amount.
  virtual Ref<LootTableReward> MakeReward(LootTableEventData& a_roll, const int32_t* a_fixedAmount) const = 0;
  // Return false if the result chooses its own amount or has none. GetReward then passes null to
  // MakeReward and does not enter the reward in IgnoreUpdateRewards.
  virtual bool TakesFixedAmount() const { return true; }
};

// Tokens for one particular citizen. The rarity and the label are looked up from the template ID,
// so both are available without a roll.
class ResAddRewardTokens : public RewardResult, public IRarityInfoProvider {
  QORV_TYPE(ResAddRewardTokens, RewardResult)
 public:
  ResAddRewardTokens() = default;
  explicit ResAddRewardTokens(int32_t a_citizenTemplateID) : m_citizenTemplateID(a_citizenTemplateID) {}
  int32_t CitizenTemplateID() const { return m_citizenTemplateID; }
  // The same value as CitizenTemplateID. ResAddDefenseRewardTokens has a method of this name too,
  // so a template can treat both classes alike, although they share no virtual method for it.
  int32_t UnitID() const { return m_citizenTemplateID; }
  Enums::RARITY GetTokenRarity() const override;
  std::string ToString() const override;
  int32_t m_citizenTemplateID = 0;

 protected:
  Ref<LootTableReward> MakeReward(LootTableEventData& a_roll, const int32_t* a_fixedAmount) const override;
};

// The counterpart of ResAddRewardTokens for towers. It follows the same rules for amount, pool and
// unknown IDs, but finds its template among the towers.
class ResAddDefenseRewardTokens : public RewardResult, public IRarityInfoProvider {
  QORV_TYPE(ResAddDefenseRewardTokens, RewardResult)
 public:
  ResAddDefenseRewardTokens() = default;
  explicit ResAddDefenseRewardTokens(int32_t a_towerID) : TowerDataTemplateID(a_towerID) {}
  int32_t UnitID() const { return TowerDataTemplateID; }
  Enums::RARITY GetTokenRarity() const override;
  std::string ToString() const override;
  int32_t TowerDataTemplateID = 0;

 protected:
  Ref<LootTableReward> MakeReward(LootTableEventData& a_roll, const int32_t* a_fixedAmount) const override;
};

// Names no unit, only a rarity and a range for the amount. The reward object gets the rarity and
// the drawn amount.
class ResAddRandomRewardTokens : public RewardResult, public IRarityInfoProvider {
  QORV_TYPE(ResAddRandomRewardTokens, RewardResult)
 public:
  ResAddRandomRewardTokens() = default;
  // Both limits go to NextInt unchanged, so they must form a range that it accepts.
  ResAddRandomRewardTokens(Enums::RARITY a_rarity, int32_t a_min, int32_t a_max)
      : m_rarity(a_rarity), m_minAmount(a_min), m_maxAmount(a_max) {}
  Enums::RARITY GetTokenRarity() const override { return m_rarity; }
  Enums::RARITY m_rarity = Enums::RARITY::STARTER;
  int32_t m_minAmount = 0;
  int32_t m_maxAmount = 0;

 protected:
  Ref<LootTableReward> MakeReward(LootTableEventData& a_roll, const int32_t* a_fixedAmount) const override;
  // The amount comes from the range of this result. With 5 and 10 as limits, an override of 50 has
  // no effect.
  bool TakesFixedAmount() const override { return false; }
};

// Has no rarity to choose, so unlike ResAddRandomRewardTokens it is not an IRarityInfoProvider.
class ResAddRandomDefenseRewardTokens : public RewardResult {
  QORV_TYPE(ResAddRandomDefenseRewardTokens, RewardResult)
 public:
  ResAddRandomDefenseRewardTokens() = default;
  ResAddRandomDefenseRewardTokens(int32_t a_min, int32_t a_max) : m_minAmount(a_min), m_maxAmount(a_max) {}
  int32_t m_minAmount = 0;
  int32_t m_maxAmount = 0;

 protected:
  Ref<LootTableReward> MakeReward(LootTableEventData& a_roll, const int32_t* a_fixedAmount) const override;
  bool TakesFixedAmount() const override { return false; }
};

// Not a RewardResult, because the generated table handles the whole participant and there is no
// single reward for MakeReward to return. For the same reason, this class does not look at an
// OverrideLootAmountEventData itself.
class ResAddGeneratedUnitListReward : public ServerShared::Result, public IRarityInfoProvider {
  QORV_TYPE(ResAddGeneratedUnitListReward, ServerShared::Result)
 public:
  ResAddGeneratedUnitListReward() = default;
  explicit ResAddGeneratedUnitListReward(int32_t a_id) : GeneratedTableID(a_id) {}
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
  Enums::RARITY GetTokenRarity() const override;
  std::string ToString() const override;
  int32_t GeneratedTableID = 0;

 private:
  // Looks the table up on each call and may return null, which every caller has to check.
  GeneratedLootTableTemplate* Table() const;
};

// Accepts a fixed amount, since it keeps the default of TakesFixedAmount. A default-constructed
// result gives gold.
class ResAddResource : public RewardResult {
  QORV_TYPE(ResAddResource, RewardResult)
 public:
  ResAddResource() = default;
  explicit ResAddResource(Enums::RTYPE a_resource) : m_resourceID(a_resource) {}
  std::string ToString() const override;
  Enums::RTYPE m_resourceID = Enums::RTYPE::GOLD;

 protected:
  Ref<LootTableReward> MakeReward(LootTableEventData& a_roll, const int32_t* a_fixedAmount) const override;
};

// Adds its reward only if the player has event data and that data contains the market
// m_eventMarketTID. The two checks are spread over TestConditions and RunResult.
class ResAddActiveEventCurrency : public RewardResult {
  QORV_TYPE(ResAddActiveEventCurrency, RewardResult)
 public:
  ResAddActiveEventCurrency() = default;
  explicit ResAddActiveEventCurrency(int32_t a_marketTID) : m_eventMarketTID(a_marketTID) {}
  bool TestConditions(ServerShared::EventParticipant& a_participant) override;
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
  std::string ToString() const override;
  int32_t m_eventMarketTID = 0;

 protected:
  Ref<LootTableReward> MakeReward(LootTableEventData& a_roll, const int32_t* a_fixedAmount) const override;
};

class ResAddCrate : public RewardResult, public ILootInfo {
  QORV_TYPE(ResAddCrate, RewardResult)
 public:
  ResAddCrate() = default;
  explicit ResAddCrate(int32_t a_templateID) : m_templateID(a_templateID) {}
  // Builds a temporary CrateReward to answer, so that the rules for the content of a crate stay in
  // that class. No roll is needed, and nothing is added to one.
  bool CanGiveCrystal() const override { return CrateReward(m_templateID).CanGiveCrystal(); }
  // Passes a_setIds on to the temporary reward, which fills the vector of the caller.
  void PopulateCrystalSetIDs(std::vector<int32_t>& a_setIds) const override {
    CrateReward(m_templateID).PopulateCrystalSetIDs(a_setIds);
  }
  int32_t m_templateID = 0;

 protected:
  Ref<LootTableReward> MakeReward(LootTableEventData&, const int32_t*) const override;
  // A CrateReward is built from the template ID alone, so there is no amount that an override
  // could fix.
  bool TakesFixedAmount() const override { return false; }
};

// Like ResAddCrate, it takes only a template ID, but it gives a SafeReward and offers no
// information about crystals.
class ResAddSafe : public RewardResult {
  QORV_TYPE(ResAddSafe, RewardResult)
 public:
  ResAddSafe() = default;
  explicit ResAddSafe(int32_t a_templateID) : m_templateID(a_templateID) {}
  int32_t m_templateID = 0;

 protected:
  Ref<LootTableReward> MakeReward(LootTableEventData&, const int32_t*) const override;
  bool TakesFixedAmount() const override { return false; }
};

class ResAddBooster : public RewardResult {
  QORV_TYPE(ResAddBooster, RewardResult)
 public:
  ResAddBooster() = default;
  explicit ResAddBooster(int32_t a_id) : m_BoosterID(a_id) {}
  int32_t m_BoosterID = 0;

 protected:
  Ref<LootTableReward> MakeReward(LootTableEventData&, const int32_t*) const override;
  // The booster is identified by its ID only, so an override has nothing to change.
  bool TakesFixedAmount() const override { return false; }
};

// Has nothing to configure: no field, and an amount that MakeReward sets itself.
class ResAddExperience : public RewardResult {
  QORV_TYPE(ResAddExperience, RewardResult)
 public:
  ResAddExperience() = default;

 protected:
  Ref<LootTableReward> MakeReward(LootTableEventData&, const int32_t*) const override;
  bool TakesFixedAmount() const override { return false; }
};

// Only informs screens that a table can give crystals. The server creates them.
class ResAddCrystal : public ServerShared::Result, public ILootInfo, public IRarityInfoProvider {
  QORV_TYPE(ResAddCrystal, ServerShared::Result)
 public:
  ResAddCrystal() = default;
  explicit ResAddCrystal(int32_t a_generatorID) : m_generatorID(a_generatorID) {}
  // Returns false and leaves the roll unchanged, so a caller must not take the false for a missing
  // roll.
  bool RunResult(ServerShared::EventParticipant&) override { return false; }
  bool CanGiveCrystal() const override { return true; }
  // Leaves the vector as it is. A caller learns from CanGiveCrystal that crystals are possible,
  // but gets no set IDs from this option.
  void PopulateCrystalSetIDs(std::vector<int32_t>&) const override {}
  Enums::RARITY GetTokenRarity() const override;
  std::string ToString() const override;
  int32_t m_generatorID = 0;
  bool FactionCyclesWeekly = false;
};

// Not supported: RunResult throws.
class ResAddCreature : public ServerShared::Result {
  QORV_TYPE(ResAddCreature, ServerShared::Result)
 public:
  ResAddCreature() = default;
  explicit ResAddCreature(int32_t a_id) : m_creatureTemplateId(a_id) {}
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
  // Unrelated to RewardResult::GetReward in spite of the name: it needs no roll, does not return
  // null for a missing one and adds nothing to it. The quantity is 1, as in GetQuantity.
  Ref<LootTableReward> GetReward(ServerShared::EventParticipant&) const {
    return New<CreatureReward>(m_creatureTemplateId, 1);
  }
  int32_t GetIcon() const { return 0; }
  int32_t GetQuantity() const { return 1; }
  int32_t m_creatureTemplateId = 0;
};

// Links one table to another. It has no reward of its own, so it derives directly from Result and
// passes on what Roll returns.
class ResRollLootTable : public ServerShared::Result, public ILootInfo {
  QORV_TYPE(ResRollLootTable, ServerShared::Result)
 public:
  ResRollLootTable() = default;
  explicit ResRollLootTable(int32_t a_id) : m_lootTableID(a_id) {}
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
  bool CanGiveCrystal() const override { return false; }
  void PopulateCrystalSetIDs(std::vector<int32_t>&) const override {}
  int32_t m_lootTableID = 0;
};

// These three can occur in the content, but they never run.
class ResCFGrantDerivedCurrency : public ServerShared::Result {
  QORV_TYPE(ResCFGrantDerivedCurrency, ServerShared::Result)
 public:
  // Both methods return false, so the option fails its conditions and has no effect even if a
  // caller runs it without testing them.
  bool TestConditions(ServerShared::EventParticipant&) override { return false; }
  bool RunResult(ServerShared::EventParticipant&) override { return false; }
  Enums::RTYPE m_currencyType = Enums::RTYPE::GOLD;
  float m_percentage = 0;
};
class ResCFGrantLootBundle : public ServerShared::Result {
  QORV_TYPE(ResCFGrantLootBundle, ServerShared::Result)
 public:
  bool TestConditions(ServerShared::EventParticipant&) override { return false; }
  bool RunResult(ServerShared::EventParticipant&) override { return false; }
  int32_t m_lootID = 0;
};
class ResCFShowDMOffer : public ServerShared::Result {
  QORV_TYPE(ResCFShowDMOffer, ServerShared::Result)
 public:
  bool TestConditions(ServerShared::EventParticipant&) override { return false; }
  bool RunResult(ServerShared::EventParticipant&) override { return false; }
  std::string SKU;
};

// Gives the player a defence crate immediately and notifies the server.
class StartPlayerDefenseRewardResult : public ServerShared::Result {
  QORV_TYPE(StartPlayerDefenseRewardResult, ServerShared::Result)
 public:
  // Ignores the participant and takes the player from PlayerData::Current(), so the crate goes to
  // the current player whoever triggered the event.
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
  // Selects the crate and is also sent to the server. Set it before the result runs, because the
  // default NONE names no real band.
  Enums::SURVIVALREWARDBAND m_rewardBand = Enums::SURVIVALREWARDBAND::NONE;
  int32_t m_rewardRank = 1;
};

}  // namespace qorv
