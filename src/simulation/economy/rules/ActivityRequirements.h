// Requirements about the player's activities: battles with certain units, upgrades, token requests, recycled crystals.
// Missions and reward bars use them. The parameters of the constructors have the order of the fields.
#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

#include "foundation/math/IntVector2.h"
#include "foundation/types/Enums.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/MissionRequirements.h"

namespace qorv {

// --- Battles ---

// Battles against other players do not count while the locksmith has no free slot.
class ReqCombatActivity : public ServerShared::Requirement {
  // Base of the battle requirements below. They override EvaluateData alone, which TestRequirement
  // calls after it has found the battle data and checked the locksmith, so they need not repeat
  // either step.
  QORV_REQUIREMENT(ReqCombatActivity, ServerShared::Requirement)
  bool ValidateRequirement(ServerShared::EventParticipant& a_participant) override;
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;

 protected:
  // The default accepts the data, so ReqCombatActivity itself is met by any battle that gets past
  // the checks in TestRequirement.
  virtual bool EvaluateData(const CombatActivityData& /*a_data*/) { return true; }
};

class ReqAcquireMeteorsFromFactionRegion : public ReqCombatActivity {
  QORV_REQUIREMENT(ReqAcquireMeteorsFromFactionRegion, ReqCombatActivity)
  explicit ReqAcquireMeteorsFromFactionRegion(Enums::FACTION a_faction = {}) : m_faction(a_faction) {}
  // Compared with the faction of the region in which the battle took place, not with that of units
  // or towers.
  Enums::FACTION m_faction;

 protected:
  bool EvaluateData(const CombatActivityData& a_data) override;
};
class ReqEventFactionTowersDestroyed : public ReqCombatActivity {
  QORV_REQUIREMENT(ReqEventFactionTowersDestroyed, ReqCombatActivity)
  explicit ReqEventFactionTowersDestroyed(Enums::FACTION a_faction = {}) : m_faction(a_faction) {}
  // Faction of the destroyed towers. There is no field for a number, because a single tower is
  // enough.
  Enums::FACTION m_faction;

 protected:
  bool EvaluateData(const CombatActivityData& a_data) override;
};

// Requires at least two stars and m_numberUnitsRequired units of the faction in the battle.
#define QORV_FACTION_UNITS_REQUIREMENT(Name)                        \
  class Name : public ReqCombatActivity {                           \
    QORV_REQUIREMENT(Name, ReqCombatActivity)                       \
    explicit Name(Enums::FACTION a_faction = {}, int32_t a_num = 0) \
        : m_faction(a_faction), m_numberUnitsRequired(a_num) {}     \
    Enums::FACTION m_faction;                                       \
    int32_t m_numberUnitsRequired;                                  \
                                                                    \
   protected:                                                       \
    bool EvaluateData(const CombatActivityData& a_data) override;   \
  };
// The three classes have the same fields and differ in their EvaluateData in the .cpp: the first
// asks for a battle at PVPTOWNS, the second for at least one acquired meteor, the third for an
// EVENT battle with earned rewards.
QORV_FACTION_UNITS_REQUIREMENT(ReqUseFactionUnitsInPVP)
QORV_FACTION_UNITS_REQUIREMENT(ReqUseFactionUnitsInMeteorMap)
QORV_FACTION_UNITS_REQUIREMENT(ReqUseFactionUnitsInEventMap)

class ReqUseUnitInPVP : public ReqCombatActivity {
  QORV_REQUIREMENT(ReqUseUnitInPVP, ReqCombatActivity)
  explicit ReqUseUnitInPVP(int32_t a_id = 0) : m_unitID(a_id) {}
  // Must occur among the units used in the battle. The default 0 is searched for like any other ID
  // and does not mean "any unit".
  int32_t m_unitID;

 protected:
  bool EvaluateData(const CombatActivityData& a_data) override;
};
class ReqUseUnitInMeteorMap : public ReqCombatActivity {
  QORV_REQUIREMENT(ReqUseUnitInMeteorMap, ReqCombatActivity)
  explicit ReqUseUnitInMeteorMap(int32_t a_id = 0) : m_unitID(a_id) {}
  // Searched for in the same way as in ReqUseUnitInPVP, but the battle must have brought at least
  // one meteor instead of having a certain location.
  int32_t m_unitID;

 protected:
  bool EvaluateData(const CombatActivityData& a_data) override;
};
// Can occur in the content, but is never met, because the random faction is not defined anywhere.
class ReqUseRandomFactionUnit : public ReqCombatActivity {
  // ValidateRequirement is inherited unchanged, so an event with battle data still passes it. It
  // is the test that fails.
  QORV_REQUIREMENT(ReqUseRandomFactionUnit, ReqCombatActivity)
 protected:
  bool EvaluateData(const CombatActivityData&) override { return false; }
};

// Met by any number except 0. This includes -1, which means that the stars are not tracked.
class ReqCombatNewStarsEarned : public ReqMissionCombatEnded {
  // Reads MissionCombatEndedData and is not derived from ReqCombatActivity, so the locksmith check
  // there plays no part in this requirement.
  QORV_REQUIREMENT(ReqCombatNewStarsEarned, ReqMissionCombatEnded)
 protected:
  bool EvaluateData(const MissionCombatEndedData& a_data) override { return a_data.m_newStarsEarned != 0; }
};

// --- Levels ---

template <class Record>
class ReqUpgrade : public ReqRecord<Record> {
 protected:
  // The level must really rise: 3 to 4 counts, 4 to 4 and 4 to 3 do not. The size of the step does
  // not matter, so 3 to 6 counts as well.
  bool EvaluateData(const Record& a_data) override { return a_data.m_oldLevel < a_data.m_newLevel; }
};
// Names ServerShared::Requirement as the base of the type instead of the template
// ReqUpgrade<Record> that stands between them. The record needs the fields m_oldLevel and
// m_newLevel, or the comparison in ReqUpgrade does not compile.
#define QORV_UPGRADE_REQUIREMENT(Name, Record)                \
  class Name : public ReqUpgrade<Record> {                    \
    QORV_REQUIREMENT(Name, ::qorv::ServerShared::Requirement) \
  };
// These ask for a rise, whatever the level. ReqUpgradeCitizenLevel and ReqUpgradeDefenseTower
// further down compare the new level alone: with a minimum of 5, a step from 5 to 6 meets both
// kinds, while one from 3 to 4 meets just the kind here.
QORV_UPGRADE_REQUIREMENT(ReqUpgradeCitizen, MissionCitizenLevelUpgradeData)
QORV_UPGRADE_REQUIREMENT(ReqUpgradeTower, MissionDefenseTowerLevelUpgradeData)
QORV_UPGRADE_REQUIREMENT(ReqUpgradeCrystal, MissionCrystalLevelUpgradeData)

QORV_VALUE_REQUIREMENT(ReqUpgradeCitizenLevel, ReqRecord, MissionCitizenLevelUpgradeData, int32_t, m_minRequiredLevel,
                       0, a_data.m_newLevel >= m_minRequiredLevel)
QORV_VALUE_REQUIREMENT(ReqUpgradeDefenseTower, ReqRecord, MissionDefenseTowerLevelUpgradeData, int32_t,
                       m_minRequiredLevel, 0, a_data.m_newLevel >= m_minRequiredLevel)
QORV_VALUE_REQUIREMENT(ReqUpgradeCrystalLevel, ReqRecord, MissionUpgradeCrystalLevelData, bool, m_upgradeSuccessful,
                       false, a_data.UpgradeSuccess == m_upgradeSuccessful)

class ReqTownLevelChanged : public ReqOptionalRecord<MissionPlayerExperienceChangedData> {
  QORV_REQUIREMENT(ReqTownLevelChanged, ServerShared::Requirement)
  explicit ReqTownLevelChanged(int32_t a_levelRequired = 0) : m_levelRequired(a_levelRequired) {}
  // The level that must be reached exactly. It is not a lower limit like m_minRequiredLevel above.
  int32_t m_levelRequired;

 protected:
  bool EvaluateData(const MissionPlayerExperienceChangedData& a_data) override;
};

// --- New units and towers ---

template <class Template, class Record>
class ReqGainedNewToken : public ReqRecord<Record> {
 protected:
  // The record must also lead to a template. One whose Template() is null does not count as a
  // gain.
  bool EvaluateData(const Record& a_data) override { return a_data.Template() != nullptr; }
};
// Ties the check to the records of units, as ReqGainedNewTower does for towers. Neither has a
// value to configure, so it does not matter which unit or tower was gained.
class ReqGainedNewCitizen : public ReqGainedNewToken<UnitTemplate, MissionGainedNewCitizenData> {
  QORV_REQUIREMENT(ReqGainedNewCitizen, ServerShared::Requirement)
};
class ReqGainedNewTower : public ReqGainedNewToken<TowerDataTemplate, MissionGainedNewTowerData> {
  QORV_REQUIREMENT(ReqGainedNewTower, ServerShared::Requirement)
};

// --- Buildings ---

class ReqBuildingDimensionMatches : public ReqMissionBuilding {
  // No constructor parameter exists for Dimension, so it has to be set after the object is made.
  // The dimension of the building's template must equal it; a larger building does not count.
  QORV_REQUIREMENT(ReqBuildingDimensionMatches, ReqMissionBuilding)
  IntVector2 Dimension;

 protected:
  bool EvaluateData(BuildingInstance& a_buildingInstance) override;
};
// For checks of a building that need no configured value. The macro only declares EvaluateData, so
// a new Name also needs its definition in the .cpp, or the program does not link.
#define QORV_BUILDING_REQUIREMENT(Name)                               \
  class Name : public ReqMissionBuilding {                            \
    QORV_REQUIREMENT(Name, ReqMissionBuilding)                        \
   protected:                                                         \
    bool EvaluateData(BuildingInstance& a_buildingInstance) override; \
  };
QORV_BUILDING_REQUIREMENT(ReqBuildingIsDefenseBuilding)
QORV_BUILDING_REQUIREMENT(ReqBuildingIsFodderBuilding)
QORV_BUILDING_REQUIREMENT(ReqBuildingIsStarBuilding)
QORV_BUILDING_REQUIREMENT(ReqIsWall)

// --- Token requests to the guild ---

class RequestTokenFactionData : public ServerShared::EventData {
  // Carries what was asked for in a token request. The requirements below read it to tell units
  // from towers and one faction from another.
  QORV_TYPE(RequestTokenFactionData, ServerShared::EventData)
 public:
  // Leaves the request at the defaults of the fields: MILITARY tokens of a tower.
  RequestTokenFactionData() = default;
  RequestTokenFactionData(bool a_isUnit, Enums::FACTION a_factionTokensRequested)
      : m_isUnit(a_isUnit), m_factionTokensRequested(a_factionTokensRequested) {}
  // Copies through the copy constructor of this class, so the flag and the faction are kept even
  // if the caller knows the object only as EventData.
  Ref<EventData> Clone() const override { return New<RequestTokenFactionData>(*this); }

  bool m_isUnit = false;  // false: tokens of a tower
  Enums::FACTION m_factionTokensRequested = Enums::FACTION::MILITARY;
};

// Adds no condition on the unit flag or the faction. The classes below narrow it down step by
// step: first by faction, then by tower or unit.
class ReqRequestTokens : public ReqRecord<RequestTokenFactionData> {
  QORV_REQUIREMENT(ReqRequestTokens, ServerShared::Requirement)
};
// A request for GENERIC tokens counts for every faction.
class ReqRequestFactionTokens : public ReqRequestTokens {
  QORV_REQUIREMENT(ReqRequestFactionTokens, ReqRequestTokens)
  explicit ReqRequestFactionTokens(Enums::FACTION a_faction = Enums::FACTION::GENERIC) : m_faction(a_faction) {}
  Enums::FACTION m_faction;

 protected:
  bool EvaluateData(const RequestTokenFactionData& a_data) override {
    // The exception works in one direction. With m_faction MILITARY, requests for MILITARY and for
    // GENERIC count. With m_faction GENERIC, only requests for GENERIC do, so the default does not
    // accept every faction.
    return a_data.m_factionTokensRequested == Enums::FACTION::GENERIC || a_data.m_factionTokensRequested == m_faction;
  }
};
class ReqRequestFactionTowerTokens : public ReqRequestFactionTokens {
  // Adds no field of its own. The constructor taken over from the base sets m_faction, with
  // GENERIC as its default.
  QORV_REQUIREMENT(ReqRequestFactionTowerTokens, ReqRequestFactionTokens)
  using ReqRequestFactionTokens::ReqRequestFactionTokens;

 protected:
  bool EvaluateData(const RequestTokenFactionData& a_data) override {
    // The rule for factions is taken from the base, including its exception: a GENERIC request for
    // a tower counts for every faction, a GENERIC request for a unit does not count here.
    return !a_data.m_isUnit && ReqRequestFactionTokens::EvaluateData(a_data);
  }
};
class ReqRequestFactionUnitTokens : public ReqRequestFactionTokens {
  QORV_REQUIREMENT(ReqRequestFactionUnitTokens, ReqRequestFactionTokens)
  using ReqRequestFactionTokens::ReqRequestFactionTokens;

 protected:
  bool EvaluateData(const RequestTokenFactionData& a_data) override {
    // The opposite of the tower version in m_isUnit alone, so a single request can never meet
    // both.
    return a_data.m_isUnit && ReqRequestFactionTokens::EvaluateData(a_data);
  }
};

// --- Rewards, crystals and purchases ---

class ReqTowersUsedForDefenseReward : public ReqOptionalRecord<TowersUsedData> {
  QORV_REQUIREMENT(ReqTowersUsedForDefenseReward, ServerShared::Requirement)
  explicit ReqTowersUsedForDefenseReward(Enums::FACTION a_faction = {}, int32_t a_num = 0)
      : m_faction(a_faction), m_numRequired(a_num) {}
  Enums::FACTION m_faction;
  // Smallest number of towers of m_faction among the towers used. The default 0 sets no lower
  // limit.
  int32_t m_numRequired;

 protected:
  bool EvaluateData(const TowersUsedData& a_data) override;
};

// The comparisons differ: ReqRarity and ReqSafeType want exactly the configured value, while
// ReqRarityEquip also accepts each rarity that compares higher. The order of the values in
// Enums::RARITY therefore matters for ReqRarityEquip.
QORV_VALUE_REQUIREMENT(ReqRarity, ReqOptionalRecord, MissionRarityData, Enums::RARITY, m_rarity, Enums::RARITY::STARTER,
                       a_data.m_rarity == m_rarity)
QORV_VALUE_REQUIREMENT(ReqRarityEquip, ReqOptionalRecord, MissionCrystalRarityEquipData, Enums::RARITY, m_rarity,
                       Enums::RARITY::STARTER, a_data.m_equippedRarity >= m_rarity)
QORV_VALUE_REQUIREMENT(ReqSafeType, ReqOptionalRecord, MissionSafeTypeData, SafePrefabType, m_safeType,
                       SafePrefabType(), a_data.SafeType == m_safeType)

class ReqEventRecycleCrystal : public ReqOptionalRecord<MissionEventRecycleCrystalData> {
  QORV_REQUIREMENT(ReqEventRecycleCrystal, ServerShared::Requirement)
  explicit ReqEventRecycleCrystal(Enums::RARITY a_rarity = Enums::RARITY::STARTER) : Rarity(a_rarity) {}
  // Compared with the rarity in the attribute data of the recycled crystal. The default STARTER is
  // a real condition and does not stand for "any rarity".
  Enums::RARITY Rarity;

 protected:
  bool EvaluateData(const MissionEventRecycleCrystalData& a_data) override;
};

class ReqPurchasedItems : public ReqRecord<MissionPurchasedItemData> {
  QORV_REQUIREMENT(ReqPurchasedItems, ServerShared::Requirement)
  bool ValidateRequirement(ServerShared::EventParticipant& a_participant) override;
  // These are alternatives, not a set to complete: with two entries, the purchase of either one
  // counts. The list must be filled before the requirement is used.
  std::vector<std::string> SKUs;

 protected:
  bool EvaluateData(const MissionPurchasedItemData& a_data) override {
    // Compares whole strings, including upper and lower case, so "pack_1" does not match "pack_10"
    // or "Pack_1".
    return std::ranges::find(SKUs, a_data.SKU) != SKUs.end();
  }
};

class ReqPvpBandReached : public ReqRecord<MissionPvPRankData> {
  QORV_REQUIREMENT(ReqPvpBandReached, ServerShared::Requirement)
  explicit ReqPvpBandReached(int32_t a_requiredBandId = 0) : m_requiredBandID(a_requiredBandId) {}
  // Overridden because the record alone is not enough: its RankData must be set too.
  bool ValidateRequirement(ServerShared::EventParticipant& a_participant) override;
  // Lowest band ID that counts. Since higher IDs count as well, the check relies on IDs that rise
  // with the bands.
  int32_t m_requiredBandID;

 protected:
  bool EvaluateData(const MissionPvPRankData& a_data) override;
};

class ReqCollectGroupInstance : public ReqRecord<MissionInstanceCollectedData> {
  QORV_REQUIREMENT(ReqCollectGroupInstance, ServerShared::Requirement)
  explicit ReqCollectGroupInstance(int32_t a_templateID = 0) : m_templateID(a_templateID) {}
  // Narrows the collected missions down to groups, which the template ID alone could not do.
  bool ValidateRequirement(ServerShared::EventParticipant& a_participant) override;
  // Must equal the template ID of the collected mission. The default 0 is compared like any other
  // ID.
  int32_t m_templateID;

 protected:
  bool EvaluateData(const MissionInstanceCollectedData& a_data) override;
};

// --- Occurrences without further data ---

QORV_RECORD_REQUIREMENT(ReqBuyToken, MissionBuyTokenData)
QORV_RECORD_REQUIREMENT(ReqCardRequested, MissionCardRequestedData)
QORV_RECORD_REQUIREMENT(ReqCleanseUnit, MissionCleanseUnitData)
QORV_RECORD_REQUIREMENT(ReqConnectToFacebook, MissionConnectToFacebookData)
QORV_RECORD_REQUIREMENT(ReqCrystalGained, MissionCrystalGainedData)
QORV_RECORD_REQUIREMENT(ReqCrystalSold, MissionCrystalSoldData)
QORV_RECORD_REQUIREMENT(ReqJoinGuild, MissionJoinGuildData)
QORV_RECORD_REQUIREMENT(ReqPlayerHasDonatedMaxTokens, MissionSentMaxGuildTokensToPlayerData)
QORV_RECORD_REQUIREMENT(ReqTestDefenses, MissionTestDefensesData)
QORV_RECORD_REQUIREMENT(ReqWatchReplay, MissionWatchReplayData)
QORV_RECORD_REQUIREMENT(ReqWonDefense, MissionWonDefenseData)

// Unlike the requirements above, events without the data never meet it, not even with NOT.
class ReqDonatedCard : public ReqRecord<MissionCardDonatedData> {
  QORV_REQUIREMENT(ReqDonatedCard, ServerShared::Requirement)
};

}  // namespace qorv
