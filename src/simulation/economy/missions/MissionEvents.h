// The event data for missions and live events. Each class describes one aspect of something that the player did or
// received. Callers pass all classes that describe the same occurrence in one call of TellMissions. Requirements and
// results of the content read those that they need.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/types/Enums.h"
#include "simulation/combat/CombatLocation.h"
#include "simulation/economy/rules/EventData.h"

namespace qorv {

// Forward declarations are enough here because the classes that hold a Ref to these types define
// their constructors and destructors in the source file. A new class with such a member must do
// the same.
class BuildingInstance;
class CrystalAttributeData;
class Experience;
class IProgressContainer;
class LootTableRewards;
class MissionInstance;
class PvPData;
class TimedCounter;
class TowerDataTemplate;
class TownData;
class UnitTemplate;
// The fixed underlying type lets the event classes store these two enums by value without knowing
// their members.
enum class SafePrefabType : int32_t;        // how a safe is displayed when it is opened
enum class CrateStorageLocation : int32_t;  // where a crate is stored

// RerollMeteor exists for both currencies but with different numbers, 3 here and 2 in
// TPTransactionType, so values must not be cast from one enum to the other.
enum class GoldTransactionType : int32_t { None, LevelCitizen, LevelTower, RerollMeteor };
QORV_ENUM(GoldTransactionType)
enum class TPTransactionType : int32_t { None, UnlockSafe, RerollMeteor, CleanseUnit };
QORV_ENUM(TPTransactionType)

// --- Battles ---

class MissionCombatEndedData : public ServerShared::EventData {
  // The outcome of one battle. There is no default constructor, so an instance cannot exist
  // without its stars, place and result.
  QORV_TYPE(MissionCombatEndedData, ServerShared::EventData)
 public:
  using LOCATIONTYPE = Location::LOCATIONTYPE;

  // Derives the victory and takes the details of the place from a_location.
  MissionCombatEndedData(int32_t a_starsEarned, int32_t a_newStarsEarned, const Location& a_location);
  // For callers that have no Location; they must determine the victory themselves.
  MissionCombatEndedData(int32_t a_starsEarned, int32_t a_newStarsEarned, LOCATIONTYPE a_locationType,
                         std::string a_locationName, int32_t a_poiTID, bool a_victory, int32_t a_regionID);
  // The copy has exactly the type named here. A subclass needs its own override, or its additional
  // fields are lost in the copy.
  Ref<EventData> Clone() const override { return New<MissionCombatEndedData>(*this); }

  int32_t m_starsEarned;
  // Code that adds up these values has to leave out -1 first.
  int32_t m_newStarsEarned;  // beyond the best result so far; -1: not tracked
  LOCATIONTYPE m_locationType;
  std::string m_locationName;
  int32_t m_poiTID;
  // Stored because the number of stars needed to win is part of the Location, which the event does
  // not keep.
  bool m_victory;
  int32_t m_regionID;
};

// What was used, destroyed and gained in a battle. In contrast to MissionCombatEndedData, all
// fields have defaults and the caller fills them one by one.
class CombatActivityData : public ServerShared::EventData {
  QORV_TYPE(CombatActivityData, ServerShared::EventData)
 public:
  Ref<EventData> Clone() const override { return New<CombatActivityData>(*this); }

  // Clone copies both lists, so changing the original's lists later does not affect the clone.
  std::vector<int32_t> m_towersDestroyed;
  std::vector<int32_t> m_unitsUsed;
  // NONE until the caller sets the place.
  Location::LOCATIONTYPE m_location = Location::LOCATIONTYPE::NONE;
  int32_t m_starsEarned = 0;
  int32_t m_meteorsAcquired = 0;
  int32_t m_regionID = 0;
  bool m_rewardsEarned = false;
};

// --- Levels ---

class MissionUpgradeData : public ServerShared::EventData {
  // Shared fields of the three level upgrades below. The concrete type says what was upgraded, so
  // each subclass overrides Clone to keep that type in the copy.
  QORV_TYPE(MissionUpgradeData, ServerShared::EventData)
 public:
  // Takes the level before and then the level after the upgrade; the order is not checked.
  MissionUpgradeData(int32_t a_templateID, int32_t a_oldLevel, int32_t a_newLevel)
      : m_templateID(a_templateID), m_oldLevel(a_oldLevel), m_newLevel(a_newLevel) {}

  // 0 for crystals, which pass no template.
  int32_t m_templateID;
  int32_t m_oldLevel;
  int32_t m_newLevel;
};
// Adds no data. Its type alone separates citizens from towers.
class MissionCitizenLevelUpgradeData : public MissionUpgradeData {
  QORV_TYPE(MissionCitizenLevelUpgradeData, MissionUpgradeData)
 public:
  using MissionUpgradeData::MissionUpgradeData;
  Ref<EventData> Clone() const override { return New<MissionCitizenLevelUpgradeData>(*this); }
};
class MissionDefenseTowerLevelUpgradeData : public MissionUpgradeData {
  QORV_TYPE(MissionDefenseTowerLevelUpgradeData, MissionUpgradeData)
 public:
  using MissionUpgradeData::MissionUpgradeData;
  Ref<EventData> Clone() const override { return New<MissionDefenseTowerLevelUpgradeData>(*this); }
};
class MissionCrystalLevelUpgradeData : public MissionUpgradeData {
  QORV_TYPE(MissionCrystalLevelUpgradeData, MissionUpgradeData)
 public:
  // Fills in 0 as the template: (3, 4) becomes template 0, old level 3, new level 4. Readers must
  // not look up a template with this id.
  MissionCrystalLevelUpgradeData(int32_t a_oldLevel, int32_t a_newLevel)
      : MissionUpgradeData(0, a_oldLevel, a_newLevel) {}
  Ref<EventData> Clone() const override { return New<MissionCrystalLevelUpgradeData>(*this); }
};

// --- New units and towers ---

class MissionGainedNewCitizenData : public ServerShared::EventData {
  // Sent with the template of the unit, not with an instance, so levels or other state of the
  // player's own citizen are not part of it.
  QORV_TYPE(MissionGainedNewCitizenData, ServerShared::EventData)
 public:
  // Explicit, so that a template reference does not turn into an event by accident.
  explicit MissionGainedNewCitizenData(Ref<UnitTemplate> a_template);
  ~MissionGainedNewCitizenData() override;
  Ref<EventData> Clone() const override;
  // Borrowed from the event; do not delete it.
  UnitTemplate* Template() const;

 private:
  Ref<UnitTemplate> m_template;
};
// The same for towers. TowerEventData also holds a tower template but is an unrelated type, so
// code that looks for one does not find the other.
class MissionGainedNewTowerData : public ServerShared::EventData {
  QORV_TYPE(MissionGainedNewTowerData, ServerShared::EventData)
 public:
  explicit MissionGainedNewTowerData(Ref<TowerDataTemplate> a_template);
  ~MissionGainedNewTowerData() override;
  Ref<EventData> Clone() const override;
  TowerDataTemplate* Template() const;

 private:
  Ref<TowerDataTemplate> m_template;
};

// --- Rewards ---

class MissionLootData : public ServerShared::EventData {
  // Crates or safes that the player received. All three values are fixed at construction and can
  // only be read afterwards.
  QORV_TYPE(MissionLootData, ServerShared::EventData)
 public:
  // NONE is -1, so CRATE is 0 and SAFE is 1. A value initialized with zero would therefore mean a
  // crate and not the absence of loot.
  enum class LootType : int32_t { NONE = -1, CRATE, SAFE };

  MissionLootData(LootType a_type, int32_t a_amount, CrateStorageLocation a_location)
      : m_lootType(a_type), m_location(a_location), m_amount(a_amount) {}
  Ref<EventData> Clone() const override { return New<MissionLootData>(*this); }

  LootType Kind() const { return m_lootType; }
  // Inside this class the name Location means this function. The type of the same name needs the
  // qualifier qorv:: here.
  CrateStorageLocation Location() const { return m_location; }
  int32_t Amount() const { return m_amount; }

 private:
  LootType m_lootType;
  CrateStorageLocation m_location;
  int32_t m_amount;
};
QORV_ENUM(MissionLootData::LootType)

// The mission, or the activity of a reward bar, whose requirements and results are being evaluated.
class MissionEventData : public ServerShared::EventData {
  QORV_TYPE(MissionEventData, ServerShared::EventData)
 public:
  // Only stores the pointer and takes no ownership.
  explicit MissionEventData(IProgressContainer* a_mission) : m_mission(a_mission) {}
  // Copies the plain pointer, so the container must outlive the clones as well.
  Ref<EventData> Clone() const override { return New<MissionEventData>(*this); }
  // The container can be changed through the result even if the event is const.
  IProgressContainer* Mission() const { return m_mission; }

 private:
  IProgressContainer* m_mission;  // outlives the event
};

// --- Other event data ---

class MissionAcceptCloseFriendInviteData : public ServerShared::EventData {
  // Has no fields: that the event was passed at all is the whole message.
  QORV_TYPE(MissionAcceptCloseFriendInviteData, ServerShared::EventData)
 public:
};

// Not related by inheritance to the event for close friends, so neither is found in a search for
// the other.
class MissionAcceptFriendInviteData : public ServerShared::EventData {
  QORV_TYPE(MissionAcceptFriendInviteData, ServerShared::EventData)
 public:
};

// Carries the ids before and after the swap, so that a requirement can test either side.
class MissionBuildingAppearanceSwapData : public ServerShared::EventData {
  QORV_TYPE(MissionBuildingAppearanceSwapData, ServerShared::EventData)
 public:
  Ref<EventData> Clone() const override { return New<MissionBuildingAppearanceSwapData>(*this); }

  // Both ids are 0 until the caller sets them.
  int32_t OldAppearanceID = 0;
  int32_t NewAppearanceID = 0;
};

// Refers to the building itself, so a requirement can read any of its public state without further
// event data.
class MissionBuildingData : public ServerShared::EventData {
  QORV_TYPE(MissionBuildingData, ServerShared::EventData)
 public:
  MissionBuildingData();
  ~MissionBuildingData() override;
  Ref<EventData> Clone() const override;

  // Null until the caller assigns it.
  Ref<BuildingInstance> Building;
};

class MissionBuildingsDestroyedData : public ServerShared::EventData {
  QORV_TYPE(MissionBuildingsDestroyedData, ServerShared::EventData)
 public:
  Ref<EventData> Clone() const override { return New<MissionBuildingsDestroyedData>(*this); }

  // A total for the occurrence; it does not tell which buildings were destroyed.
  int32_t Amount = 0;
};

// Tells only that tokens were bought. The kind and the number need other event data in the same
// call.
class MissionBuyTokenData : public ServerShared::EventData {
  QORV_TYPE(MissionBuyTokenData, ServerShared::EventData)
 public:
  Ref<EventData> Clone() const override { return New<MissionBuyTokenData>(*this); }
};

// Has no fields, so it names neither the card nor the player who received it.
class MissionCardDonatedData : public ServerShared::EventData {
  QORV_TYPE(MissionCardDonatedData, ServerShared::EventData)
 public:
  Ref<EventData> Clone() const override { return New<MissionCardDonatedData>(*this); }
};

// The counterpart for asking; a separate type, so requests and donations can be counted apart.
class MissionCardRequestedData : public ServerShared::EventData {
  QORV_TYPE(MissionCardRequestedData, ServerShared::EventData)
 public:
  Ref<EventData> Clone() const override { return New<MissionCardRequestedData>(*this); }
};

// Tells only that a unit was cleansed. A payment for it can be described beside it by
// MissionTPTransactionTypeData with CleanseUnit.
class MissionCleanseUnitData : public ServerShared::EventData {
  QORV_TYPE(MissionCleanseUnitData, ServerShared::EventData)
 public:
  Ref<EventData> Clone() const override { return New<MissionCleanseUnitData>(*this); }
};

// Carries only a count. CombatActivityData has a count of its own for the meteors of a battle.
class MissionCollectMeteorsData : public ServerShared::EventData {
  QORV_TYPE(MissionCollectMeteorsData, ServerShared::EventData)
 public:
  Ref<EventData> Clone() const override { return New<MissionCollectMeteorsData>(*this); }

  // 0 until the caller sets it, like the other Amount fields that have a default.
  int32_t Amount = 0;
};

// The energy used in a battle.
class MissionCombatEnergyData : public ServerShared::EventData {
  QORV_TYPE(MissionCombatEnergyData, ServerShared::EventData)
 public:
  Ref<EventData> Clone() const override { return New<MissionCombatEnergyData>(*this); }

  int32_t Amount = 0;
};

// A pure signal without data.
class MissionConnectToFacebookData : public ServerShared::EventData {
  QORV_TYPE(MissionConnectToFacebookData, ServerShared::EventData)
 public:
  Ref<EventData> Clone() const override { return New<MissionConnectToFacebookData>(*this); }
};

// Does not describe the crystal. Its rarity can be given beside it with MissionRarityData.
class MissionCrystalGainedData : public ServerShared::EventData {
  QORV_TYPE(MissionCrystalGainedData, ServerShared::EventData)
 public:
  Ref<EventData> Clone() const override { return New<MissionCrystalGainedData>(*this); }
};

// A type of its own beside MissionRarityData, so that equipping a crystal is not mistaken for
// another event that has a rarity.
class MissionCrystalRarityEquipData : public ServerShared::EventData {
  QORV_TYPE(MissionCrystalRarityEquipData, ServerShared::EventData)
 public:
  MissionCrystalRarityEquipData() = default;
  explicit MissionCrystalRarityEquipData(Enums::RARITY a_equippedRarity) : m_equippedRarity(a_equippedRarity) {}
  Ref<EventData> Clone() const override { return New<MissionCrystalRarityEquipData>(*this); }

  // The default is a real rarity. An event that was not filled in looks like one for a STARTER
  // crystal.
  Enums::RARITY m_equippedRarity = Enums::RARITY::STARTER;
};

// A sale without details; recycling has its own type, which also carries the attributes.
class MissionCrystalSoldData : public ServerShared::EventData {
  QORV_TYPE(MissionCrystalSoldData, ServerShared::EventData)
 public:
  Ref<EventData> Clone() const override { return New<MissionCrystalSoldData>(*this); }
};

// The number of attackers killed while defending the town.
class MissionDefenseFragData : public ServerShared::EventData {
  QORV_TYPE(MissionDefenseFragData, ServerShared::EventData)
 public:
  Ref<EventData> Clone() const override { return New<MissionDefenseFragData>(*this); }

  // Starts at 0 and is filled in after construction, because the class has no constructor with a
  // value.
  int32_t Amount = 0;
};

class MissionEventRecycleCrystalData : public ServerShared::EventData {
  QORV_TYPE(MissionEventRecycleCrystalData, ServerShared::EventData)
 public:
  MissionEventRecycleCrystalData();
  ~MissionEventRecycleCrystalData() override;
  Ref<EventData> Clone() const override;

  // Null until assigned, so readers have to test it first.
  Ref<CrystalAttributeData> AttributeData;
};

// Says what gold was spent on. The amount is not included; MissionPlayerResourceChangedData can
// carry it in the same call.
class MissionGoldTransactionTypeData : public ServerShared::EventData {
  QORV_TYPE(MissionGoldTransactionTypeData, ServerShared::EventData)
 public:
  MissionGoldTransactionTypeData() = default;
  explicit MissionGoldTransactionTypeData(GoldTransactionType a_type) : m_type(a_type) {}
  Ref<EventData> Clone() const override { return New<MissionGoldTransactionTypeData>(*this); }

  // None means that no purpose was given.
  GoldTransactionType m_type = GoldTransactionType::None;
};

// The same for TP, with its own enum, so the two currencies cannot be mixed up at compile time.
class MissionTPTransactionTypeData : public ServerShared::EventData {
  QORV_TYPE(MissionTPTransactionTypeData, ServerShared::EventData)
 public:
  MissionTPTransactionTypeData() = default;
  explicit MissionTPTransactionTypeData(TPTransactionType a_type) : m_type(a_type) {}
  Ref<EventData> Clone() const override { return New<MissionTPTransactionTypeData>(*this); }

  TPTransactionType m_type = TPTransactionType::None;
};

// The mission whose reward was collected. It shares ownership of the mission, whereas
// MissionEventData only borrows its container.
class MissionInstanceCollectedData : public ServerShared::EventData {
  QORV_TYPE(MissionInstanceCollectedData, ServerShared::EventData)
 public:
  MissionInstanceCollectedData();
  explicit MissionInstanceCollectedData(Ref<MissionInstance> a_mission);
  ~MissionInstanceCollectedData() override;
  Ref<EventData> Clone() const override;

  // Null after default construction.
  Ref<MissionInstance> Mission;
};

// A pure signal; the guild is not named.
class MissionJoinGuildData : public ServerShared::EventData {
  QORV_TYPE(MissionJoinGuildData, ServerShared::EventData)
 public:
  Ref<EventData> Clone() const override { return New<MissionJoinGuildData>(*this); }
};

// Holds the experience before and after the change, so that readers can work out the gain or a
// change of level themselves.
class MissionPlayerExperienceChangedData : public ServerShared::EventData {
  QORV_TYPE(MissionPlayerExperienceChangedData, ServerShared::EventData)
 public:
  MissionPlayerExperienceChangedData();
  MissionPlayerExperienceChangedData(Ref<Experience> a_oldXP, Ref<Experience> a_newXP);
  ~MissionPlayerExperienceChangedData() override;
  Ref<EventData> Clone() const override;

  // Must be a different object from m_newXP. If both referred to one object that is updated in
  // place, no change would be visible.
  Ref<Experience> m_oldXP;
  Ref<Experience> m_newXP;
};

// m_amount is positive for gains and negative for spending.
class MissionPlayerResourceChangedData : public ServerShared::EventData {
  QORV_TYPE(MissionPlayerResourceChangedData, ServerShared::EventData)
 public:
  MissionPlayerResourceChangedData() = default;
  // Spending 50 gold is (GOLD, -50), and gaining 50 is (GOLD, 50).
  MissionPlayerResourceChangedData(Enums::RTYPE a_resourceType, int32_t a_amount)
      : m_resourceType(a_resourceType), m_amount(a_amount) {}
  Ref<EventData> Clone() const override { return New<MissionPlayerResourceChangedData>(*this); }

  // The default is GOLD and not NONE, so an event that was not filled in reads as a gold change of
  // 0.
  Enums::RTYPE m_resourceType = Enums::RTYPE::GOLD;
  int32_t m_amount = 0;
};

class MissionPurchasedItemData : public ServerShared::EventData {
  QORV_TYPE(MissionPurchasedItemData, ServerShared::EventData)
 public:
  // Empty until the caller sets it.
  std::string SKU;
};

// Carries both values, so that a reader can tell whether a threshold between them was passed by
// this change and not earlier.
class MissionPvPRankChangeData : public ServerShared::EventData {
  QORV_TYPE(MissionPvPRankChangeData, ServerShared::EventData)
 public:
  Ref<EventData> Clone() const override { return New<MissionPvPRankChangeData>(*this); }

  // Both ranks are highest values reached, not the current standing.
  int32_t m_previousHighestRank = 0;
  int32_t m_currentHighestRank = 0;
};

// Gives access to the whole PvP data, for conditions that need more than the two numbers of
// MissionPvPRankChangeData.
class MissionPvPRankData : public ServerShared::EventData {
  QORV_TYPE(MissionPvPRankData, ServerShared::EventData)
 public:
  MissionPvPRankData();
  ~MissionPvPRankData() override;
  Ref<EventData> Clone() const override;

  // Null until assigned. The object is shared with its other owners, so its content can change
  // after the event was created.
  Ref<PvPData> RankData;
};

// Only qualifies other event data of the same call; alone it does not tell what has this rarity.
class MissionRarityData : public ServerShared::EventData {
  QORV_TYPE(MissionRarityData, ServerShared::EventData)
 public:
  MissionRarityData() = default;
  explicit MissionRarityData(Enums::RARITY a_rarity) : m_rarity(a_rarity) {}
  Ref<EventData> Clone() const override { return New<MissionRarityData>(*this); }

  // STARTER is also the default, so it does not prove that a rarity was set.
  Enums::RARITY m_rarity = Enums::RARITY::STARTER;
};

class MissionRewardsData : public ServerShared::EventData {
  QORV_TYPE(MissionRewardsData, ServerShared::EventData)
 public:
  MissionRewardsData();
  ~MissionRewardsData() override;

  // Null until assigned. The rewards are shared and not copied.
  Ref<LootTableRewards> Rewards;
};

// Describes a safe by the way it is displayed, not by its content.
class MissionSafeTypeData : public ServerShared::EventData {
  QORV_TYPE(MissionSafeTypeData, ServerShared::EventData)
 public:
  MissionSafeTypeData() = default;
  explicit MissionSafeTypeData(SafePrefabType a_safeType) : SafeType(a_safeType) {}
  Ref<EventData> Clone() const override { return New<MissionSafeTypeData>(*this); }

  // Becomes the value 0, because the members of the enum are not known in this header.
  SafePrefabType SafeType = SafePrefabType();
};

// A signal for sending; accepting an invitation has a separate type above.
class MissionSendCloseFriendInviteData : public ServerShared::EventData {
  QORV_TYPE(MissionSendCloseFriendInviteData, ServerShared::EventData)
 public:
};

class MissionSendFriendInviteData : public ServerShared::EventData {
  QORV_TYPE(MissionSendFriendInviteData, ServerShared::EventData)
 public:
};

// A pure signal: the sender must check that the maximum was reached before passing it, because
// there is no number here to test.
class MissionSentMaxGuildTokensToPlayerData : public ServerShared::EventData {
  QORV_TYPE(MissionSentMaxGuildTokensToPlayerData, ServerShared::EventData)
 public:
  Ref<EventData> Clone() const override { return New<MissionSentMaxGuildTokensToPlayerData>(*this); }
};

// Separate from the battle events, so that a test of the player's own defenses can be recognized
// by its type.
class MissionTestDefensesData : public ServerShared::EventData {
  QORV_TYPE(MissionTestDefensesData, ServerShared::EventData)
 public:
  Ref<EventData> Clone() const override { return New<MissionTestDefensesData>(*this); }
};

// The player's town, after the player has received rewards.
class MissionTownData : public ServerShared::EventData {
  QORV_TYPE(MissionTownData, ServerShared::EventData)
 public:
  MissionTownData();
  ~MissionTownData() override;
  Ref<EventData> Clone() const override;

  // The qualifier is required because the member has the same name as its type.
  Ref<qorv::TownData> TownData;
};

class MissionTutorialCompleteData : public ServerShared::EventData {
  QORV_TYPE(MissionTutorialCompleteData, ServerShared::EventData)
 public:
  MissionTutorialCompleteData() = default;
  explicit MissionTutorialCompleteData(int32_t a_tutorialID) : m_tutorialID(a_tutorialID) {}
  Ref<EventData> Clone() const override { return New<MissionTutorialCompleteData>(*this); }

  // 0 until set. Only the id is stored, so the event needs no tutorial object.
  int32_t m_tutorialID = 0;
};

// Identifies the unit by a number, whereas MissionGainedNewCitizenData holds the template itself.
class MissionUnitAcquiredData : public ServerShared::EventData {
  QORV_TYPE(MissionUnitAcquiredData, ServerShared::EventData)
 public:
  MissionUnitAcquiredData() = default;
  explicit MissionUnitAcquiredData(int32_t a_unitID) : m_unitID(a_unitID) {}
  Ref<EventData> Clone() const override { return New<MissionUnitAcquiredData>(*this); }

  int32_t m_unitID = 0;
};

// One attempt to level up a crystal. Unlike MissionCrystalLevelUpgradeData it has no levels, only
// the outcome.
class MissionUpgradeCrystalLevelData : public ServerShared::EventData {
  QORV_TYPE(MissionUpgradeCrystalLevelData, ServerShared::EventData)
 public:
  Ref<EventData> Clone() const override { return New<MissionUpgradeCrystalLevelData>(*this); }

  // A requirement that counts successful upgrades must test this flag; the presence of the event
  // is not enough.
  bool UpgradeSuccess = false;
};

class MissionWatchReplayData : public ServerShared::EventData {
  QORV_TYPE(MissionWatchReplayData, ServerShared::EventData)
 public:
  Ref<EventData> Clone() const override { return New<MissionWatchReplayData>(*this); }
};

// Has no fields. The number of attackers killed is passed separately in MissionDefenseFragData.
class MissionWonDefenseData : public ServerShared::EventData {
  QORV_TYPE(MissionWonDefenseData, ServerShared::EventData)
 public:
  Ref<EventData> Clone() const override { return New<MissionWonDefenseData>(*this); }
};

// Refers to a live event by its id, so the event does not have to be loaded to create this data.
class EventActivityData : public ServerShared::EventData {
  QORV_TYPE(EventActivityData, ServerShared::EventData)
 public:
  EventActivityData() = default;
  explicit EventActivityData(int32_t a_eventID) : m_eventID(a_eventID) {}
  Ref<EventData> Clone() const override { return New<EventActivityData>(*this); }

  int32_t m_eventID = 0;
};

// Carries a text id without saying what it belongs to. Code that reads it has to know that from
// the occurrence.
class IdData : public ServerShared::EventData {
  QORV_TYPE(IdData, ServerShared::EventData)
 public:
  IdData() = default;
  // Takes the string by value and moves it, so a temporary is not copied.
  explicit IdData(std::string a_id) : m_id(std::move(a_id)) {}
  Ref<EventData> Clone() const override { return New<IdData>(*this); }

  std::string m_id;
};

// Stores the level as a number, which stays the same if the player levels up after the event was
// created.
class PlayerEventData : public ServerShared::EventData {
  QORV_TYPE(PlayerEventData, ServerShared::EventData)
 public:
  PlayerEventData() = default;
  explicit PlayerEventData(int32_t a_playerLevel) : PlayerLevel(a_playerLevel) {}
  Ref<EventData> Clone() const override { return New<PlayerEventData>(*this); }

  int32_t PlayerLevel = 0;
};

// Holds the counter itself and not its value, so readers see the count at the time they look.
class TimedCounterEventData : public ServerShared::EventData {
  QORV_TYPE(TimedCounterEventData, ServerShared::EventData)
 public:
  TimedCounterEventData();
  explicit TimedCounterEventData(Ref<TimedCounter> a_counter);
  ~TimedCounterEventData() override;
  Ref<EventData> Clone() const override;

  // Null after default construction.
  Ref<TimedCounter> m_counter;
};

class TowerEventData : public ServerShared::EventData {
  QORV_TYPE(TowerEventData, ServerShared::EventData)
 public:
  TowerEventData();
  explicit TowerEventData(Ref<TowerDataTemplate> a_tower);
  ~TowerEventData() override;

  // Null after default construction, so readers have to test it.
  Ref<TowerDataTemplate> m_tower;
};

class TowersUsedData : public ServerShared::EventData {
  QORV_TYPE(TowersUsedData, ServerShared::EventData)
 public:
  TowersUsedData() = default;
  // Moves the list in. Callers that no longer need theirs can pass it with std::move and avoid a
  // copy.
  explicit TowersUsedData(std::vector<int32_t> a_towersUsed) : m_towersUsed(std::move(a_towersUsed)) {}
  Ref<EventData> Clone() const override { return New<TowersUsedData>(*this); }

  // An empty list is valid and is also the default, so it cannot be told apart from a list that
  // was not set.
  std::vector<int32_t> m_towersUsed;
};

}  // namespace qorv
