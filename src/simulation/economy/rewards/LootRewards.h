// The kinds of rewards. LootTableRewards.h explains their use. GrantReward requires a GameEventParticipant.
#pragma once

#include "simulation/economy/rewards/LootTableRewards.h"

namespace qorv {

class CrateData;
class CrystalAttributeData;
class TowerDataTemplate;
class UnitTemplate;

// Provides information about the crystals that something can give.
class ILootInfo {
 public:
  virtual ~ILootInfo() = default;
  virtual bool CanGiveCrystal() const = 0;
  virtual void PopulateCrystalSetIDs(std::vector<int32_t>& a_setIds) const = 0;
};

// Tokens of a citizen or tower. The server may have converted tokens that the player cannot use into gold.
class UnitTokenReward : public LootTableReward {
  QORV_TYPE(UnitTokenReward, LootTableReward)
 public:
  // Return the template that the tokens belong to. May return null.
  static Ref<UnitTemplate> FindUnit(int32_t a_id);
  static Ref<TowerDataTemplate> FindTower(int32_t a_id);

  void GrantReward(ServerShared::EventParticipant& a_part) override;
  Enums::LOOTSORTORDER GetSortOrder() const override;
  int32_t GetIcon() const override { return 0; }
  // Returns the number of tokens to show: the tokens that the player keeps or, if there are none, the converted ones.
  int32_t TokensSeen() const { return Amount > 0 ? Amount : m_convertedTokenAmount; }

  int32_t m_extraGooAmount = 0;        // gold for the converted tokens
  int32_t m_convertedTokenAmount = 0;  // number of converted tokens
  Enums::RARITY m_rarity = Enums::RARITY::STARTER;
  bool IsNew = false;  // true if the player did not own the unit or tower before
  bool m_hasBeenUpdated = false;

 protected:
  using LootTableReward::LootTableReward;
  virtual int32_t UnitID() const = 0;
  virtual const char* UnitName() const = 0;
  // Returns true if the unit or tower is new for the player.
  virtual bool GrantTokens(ServerShared::EventParticipant& a_part) = 0;
};

class CitizenTokenReward final : public UnitTokenReward {
  QORV_TYPE(CitizenTokenReward, UnitTokenReward)
 public:
  CitizenTokenReward() = default;
  CitizenTokenReward(int32_t a_citizenTemplateID, int32_t a_amount);
  bool CanCombineWith(const LootTableReward& a_reward) const override;
  Ref<LootTableReward> Clone() const override { return New<CitizenTokenReward>(m_citizenTemplateId, Amount); }
  std::string ToString() const override;
  int32_t CitizenTemplateId() const { return m_citizenTemplateId; }

 private:
  int32_t UnitID() const override { return m_citizenTemplateId; }
  const char* UnitName() const override { return "citizen"; }
  bool GrantTokens(ServerShared::EventParticipant& a_part) override;
  int32_t m_citizenTemplateId = 0;
};

class DefenseTowerTokenReward final : public UnitTokenReward {
  QORV_TYPE(DefenseTowerTokenReward, UnitTokenReward)
 public:
  DefenseTowerTokenReward() = default;
  DefenseTowerTokenReward(int32_t a_towerDataTemplateID, int32_t a_amount);
  bool CanCombineWith(const LootTableReward& a_reward) const override;
  Ref<LootTableReward> Clone() const override { return New<DefenseTowerTokenReward>(TowerDataTemplateId, Amount); }
  std::string ToString() const override;

  int32_t TowerDataTemplateId = 0;

 private:
  int32_t UnitID() const override { return TowerDataTemplateId; }
  const char* UnitName() const override { return "tower"; }
  bool GrantTokens(ServerShared::EventParticipant& a_part) override;
};

class CitizenTokenRandomReward final : public LootTableReward {
  QORV_TYPE(CitizenTokenRandomReward, LootTableReward)
 public:
  CitizenTokenRandomReward() = default;
  CitizenTokenRandomReward(Enums::RARITY a_rarity, int32_t a_amount) : LootTableReward(a_amount), m_rarity(a_rarity) {}
  bool CanCombineWith(const LootTableReward& a_reward) const override;
  void GrantReward(ServerShared::EventParticipant& a_part) override;
  int32_t GetIcon() const override { return 0; }
  Ref<LootTableReward> Clone() const override { return New<CitizenTokenRandomReward>(m_rarity, Amount); }

 private:
  Enums::RARITY m_rarity = Enums::RARITY::STARTER;
};

class DefenseTowerTokenRandomReward final : public LootTableReward {
  QORV_TYPE(DefenseTowerTokenRandomReward, LootTableReward)
 public:
  DefenseTowerTokenRandomReward() = default;
  explicit DefenseTowerTokenRandomReward(int32_t a_amount) : LootTableReward(a_amount) {}
  bool CanCombineWith(const LootTableReward& a_reward) const override;
  void GrantReward(ServerShared::EventParticipant& a_part) override;
  int32_t GetIcon() const override { return 0; }
  Ref<LootTableReward> Clone() const override { return New<DefenseTowerTokenRandomReward>(Amount); }
};

class ResourceReward final : public LootTableReward {
  QORV_TYPE(ResourceReward, LootTableReward)
 public:
  static constexpr int32_t c_questRewardTID = 1261702755;

  ResourceReward() = default;
  ResourceReward(Enums::RTYPE a_resourceType, int32_t a_amount)
      : LootTableReward(a_amount), m_resourceType(a_resourceType) {}
  bool CanCombineWith(const LootTableReward& a_reward) const override;
  void GrantReward(ServerShared::EventParticipant& a_part) override;
  Enums::LOOTSORTORDER GetSortOrder() const override;
  int32_t GetIcon() const override;
  Ref<LootTableReward> Clone() const override { return New<ResourceReward>(m_resourceType, Amount); }
  std::string ToString() const override;
  Enums::RTYPE ResourceType() const { return m_resourceType; }

 private:
  Enums::RTYPE m_resourceType = Enums::RTYPE::GOLD;
};

class XPReward final : public LootTableReward {
  QORV_TYPE(XPReward, LootTableReward)
 public:
  XPReward() = default;
  explicit XPReward(int32_t a_amount) : LootTableReward(a_amount) {}
  bool CanCombineWith(const LootTableReward& a_reward) const override;
  void GrantReward(ServerShared::EventParticipant& a_part) override;
  int32_t GetIcon() const override { return 0; }
  Ref<LootTableReward> Clone() const override { return New<XPReward>(Amount); }
};

class CrateReward final : public LootTableReward, public ILootInfo {
  QORV_TYPE(CrateReward, LootTableReward)
 public:
  CrateReward();
  explicit CrateReward(int32_t a_templateID);
  ~CrateReward() override;
  void GrantReward(ServerShared::EventParticipant& a_part) override;
  int32_t GetIcon() const override;
  Ref<LootTableReward> Clone() const override { return New<CrateReward>(m_templateID); }
  bool CanGiveCrystal() const override;
  void PopulateCrystalSetIDs(std::vector<int32_t>& a_setIds) const override;
  int32_t TemplateID() const { return m_templateID; }
  CrateData* Crate() const;

  Ref<LootTableRewards> RolledRewards;  // set if the crate has already been opened

 private:
  int32_t m_templateID = 0;
  Ref<CrateData> m_crate;
};

// The safe is lost if the locksmith has no free slot.
class SafeReward final : public LootTableReward {
  QORV_TYPE(SafeReward, LootTableReward)
 public:
  SafeReward() = default;
  explicit SafeReward(int32_t a_templateID) : LootTableReward(1), m_templateID(a_templateID) {}
  void GrantReward(ServerShared::EventParticipant& a_part) override;
  int32_t GetIcon() const override;
  Ref<LootTableReward> Clone() const override { return New<SafeReward>(m_templateID); }
  int32_t TemplateID() const { return m_templateID; }

  bool IsLost = false;  // true if there was no free slot

 private:
  int32_t m_templateID = 0;
};

class CrystalAttributeDataReward final : public LootTableReward {
  QORV_TYPE(CrystalAttributeDataReward, LootTableReward)
 public:
  CrystalAttributeDataReward();
  CrystalAttributeDataReward(Ref<CrystalAttributeData> a_attributeData, int32_t a_amount);
  ~CrystalAttributeDataReward() override;
  void GrantReward(ServerShared::EventParticipant& a_part) override;
  Enums::LOOTSORTORDER GetSortOrder() const override;
  int32_t GetIcon() const override { return 0; }
  Ref<LootTableReward> Clone() const override { return New<CrystalAttributeDataReward>(m_attributeData, Amount); }
  std::string ToString() const override;
  CrystalAttributeData* AttributeData() const;

 private:
  Ref<CrystalAttributeData> m_attributeData;
};

class BoosterReward final : public LootTableReward {
  QORV_TYPE(BoosterReward, LootTableReward)
 public:
  BoosterReward() : LootTableReward(1) {}
  explicit BoosterReward(int32_t a_templateID) : LootTableReward(1), m_boosterID(a_templateID) {}
  void GrantReward(ServerShared::EventParticipant& a_part) override;
  Enums::LOOTSORTORDER GetSortOrder() const override;
  int32_t GetIcon() const override { return 0; }
  Ref<LootTableReward> Clone() const override { return New<BoosterReward>(m_boosterID); }
  std::string ToString() const override { return "Booster Reward"; }
  int32_t BoosterID() const { return m_boosterID; }

 private:
  int32_t m_boosterID = 0;
};

class MarketEventCurrencyReward final : public LootTableReward {
  QORV_TYPE(MarketEventCurrencyReward, LootTableReward)
 public:
  MarketEventCurrencyReward() = default;
  MarketEventCurrencyReward(int32_t a_eventMarketTID, int32_t a_amount)
      : LootTableReward(a_amount), m_eventMarketTID(a_eventMarketTID) {}
  bool CanCombineWith(const LootTableReward& a_reward) const override;
  void GrantReward(ServerShared::EventParticipant& a_part) override;
  Enums::LOOTSORTORDER GetSortOrder() const override { return Enums::LOOTSORTORDER::EVENT_CURRENCY; }
  int32_t GetIcon() const override;
  Ref<LootTableReward> Clone() const override { return New<MarketEventCurrencyReward>(m_eventMarketTID, Amount); }
  std::string ToString() const override;
  int32_t EventMarketTID() const { return m_eventMarketTID; }

 private:
  int32_t m_eventMarketTID = 0;
};

// Not supported: GrantReward throws.
class CreatureReward final : public LootTableReward {
  QORV_TYPE(CreatureReward, LootTableReward)
 public:
  CreatureReward() = default;
  CreatureReward(int32_t a_creatureTemplateId, int32_t a_amount)
      : LootTableReward(a_amount), m_creatureTemplateId(a_creatureTemplateId) {}
  bool CanCombineWith(const LootTableReward& a_reward) const override;
  void GrantReward(ServerShared::EventParticipant& a_part) override;
  int32_t GetIcon() const override;
  Ref<LootTableReward> Clone() const override { return New<CreatureReward>(m_creatureTemplateId, Amount); }

 private:
  int32_t m_creatureTemplateId = 0;
};

// The level that determines the amounts of safes, instead of the player's PvP band.
class CrateLootAmountLevelEventData : public ServerShared::EventData {
  QORV_TYPE(CrateLootAmountLevelEventData, ServerShared::EventData)
 public:
  CrateLootAmountLevelEventData() = default;
  explicit CrateLootAmountLevelEventData(int32_t a_level) : m_level(a_level) {}
  Ref<EventData> Clone() const override { return New<CrateLootAmountLevelEventData>(m_level); }
  int32_t m_level = 0;
};

// The reward for a message from outside the game.
class ExternalMessageRewardTemplate : public Object {
  QORV_TYPE(ExternalMessageRewardTemplate, Object)
 public:
  enum class RewardType : int32_t { None, Gold, TP, Crate };

  ExternalMessageRewardTemplate() = default;
  ExternalMessageRewardTemplate(int32_t a_templateId, bool a_senderReward, int32_t a_goal, RewardType a_rewardType,
                                int32_t a_rewardAmount, int32_t a_rewardTemplateId)
      : m_templateId(a_templateId),
        m_senderReward(a_senderReward),
        m_goal(a_goal),
        m_rewardType(a_rewardType),
        m_rewardAmount(a_rewardAmount),
        m_rewardTemplateId(a_rewardTemplateId) {}

  int32_t m_templateId = 0;
  bool m_senderReward = false;
  int32_t m_goal = 0;
  RewardType m_rewardType = RewardType::None;
  int32_t m_rewardAmount = 0;
  int32_t m_rewardTemplateId = 0;
};
QORV_ENUM(ExternalMessageRewardTemplate::RewardType)

}  // namespace qorv
