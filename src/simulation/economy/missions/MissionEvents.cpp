/*
 * Registers the event data types and their enums for reflection and defines the members that need
 * complete types. The header only forward-declares the classes behind most of the Ref members, so
 * the constructors, destructors and Clone functions that handle those references are here, where
 * the full types are included. A clone copies the reference and not the object behind it, so
 * original and clone share the same template, mission, town or counter.
 */
#include "simulation/economy/missions/MissionEvents.h"

#include "foundation/types/Describe.h"
#include "platform/timers/TimedCounter.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/town/TownData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/PvPData.h"

namespace qorv {

// Keep this list in step with the enum in the header.
QORV_DESCRIBE_ENUM(GoldTransactionType) {
  QORV_MEMBERS(GoldTransactionType, None, LevelCitizen, LevelTower, RerollMeteor);
}
QORV_DESCRIBE_ENUM(TPTransactionType) {
  QORV_MEMBERS(TPTransactionType, None, UnlockSafe, RerollMeteor, CleanseUnit);
}
QORV_DESCRIBE_ENUM(MissionLootData::LootType) {
  // Places the nested enum inside its class, which is described further down.
  type.In<MissionLootData>();
  QORV_MEMBERS(MissionLootData::LootType, NONE, CRATE, SAFE);
}
// The empty bodies from here on register the types without describing any of their fields.
QORV_DESCRIBE(MissionCombatEndedData) {}
QORV_DESCRIBE(CombatActivityData) {}
QORV_DESCRIBE(MissionUpgradeData) {}
QORV_DESCRIBE(MissionCitizenLevelUpgradeData) {}
QORV_DESCRIBE(MissionDefenseTowerLevelUpgradeData) {}
QORV_DESCRIBE(MissionCrystalLevelUpgradeData) {}
QORV_DESCRIBE(MissionGainedNewCitizenData) {}
QORV_DESCRIBE(MissionGainedNewTowerData) {}
QORV_DESCRIBE(MissionLootData) {}
QORV_DESCRIBE(MissionEventData) {}
QORV_DESCRIBE(MissionAcceptCloseFriendInviteData) {}
QORV_DESCRIBE(MissionAcceptFriendInviteData) {}
QORV_DESCRIBE(MissionBuildingAppearanceSwapData) {}
QORV_DESCRIBE(MissionBuildingData) {}
QORV_DESCRIBE(MissionBuildingsDestroyedData) {}
QORV_DESCRIBE(MissionBuyTokenData) {}
QORV_DESCRIBE(MissionCardDonatedData) {}
QORV_DESCRIBE(MissionCardRequestedData) {}
QORV_DESCRIBE(MissionCleanseUnitData) {}
QORV_DESCRIBE(MissionCollectMeteorsData) {}
QORV_DESCRIBE(MissionCombatEnergyData) {}
QORV_DESCRIBE(MissionConnectToFacebookData) {}
QORV_DESCRIBE(MissionCrystalGainedData) {}
QORV_DESCRIBE(MissionCrystalRarityEquipData) {}
QORV_DESCRIBE(MissionCrystalSoldData) {}
QORV_DESCRIBE(MissionDefenseFragData) {}
QORV_DESCRIBE(MissionEventRecycleCrystalData) {}
QORV_DESCRIBE(MissionGoldTransactionTypeData) {}
QORV_DESCRIBE(MissionTPTransactionTypeData) {}
QORV_DESCRIBE(MissionInstanceCollectedData) {}
QORV_DESCRIBE(MissionJoinGuildData) {}
QORV_DESCRIBE(MissionPlayerExperienceChangedData) {}
QORV_DESCRIBE(MissionPlayerResourceChangedData) {}
QORV_DESCRIBE(MissionPurchasedItemData) {}
QORV_DESCRIBE(MissionPvPRankChangeData) {}
QORV_DESCRIBE(MissionPvPRankData) {}
QORV_DESCRIBE(MissionRarityData) {}
QORV_DESCRIBE(MissionRewardsData) {}
QORV_DESCRIBE(MissionSafeTypeData) {}
QORV_DESCRIBE(MissionSendCloseFriendInviteData) {}
QORV_DESCRIBE(MissionSendFriendInviteData) {}
QORV_DESCRIBE(MissionSentMaxGuildTokensToPlayerData) {}
QORV_DESCRIBE(MissionTestDefensesData) {}
QORV_DESCRIBE(MissionTownData) {}
QORV_DESCRIBE(MissionTutorialCompleteData) {}
QORV_DESCRIBE(MissionUnitAcquiredData) {}
QORV_DESCRIBE(MissionUpgradeCrystalLevelData) {}
QORV_DESCRIBE(MissionWatchReplayData) {}
QORV_DESCRIBE(MissionWonDefenseData) {}
QORV_DESCRIBE(EventActivityData) {}
QORV_DESCRIBE(IdData) {}
QORV_DESCRIBE(PlayerEventData) {}
QORV_DESCRIBE(TimedCounterEventData) {}
QORV_DESCRIBE(TowerEventData) {}
QORV_DESCRIBE(TowersUsedData) {}

// Derives the victory from the location's own threshold: if MinVictoryStars is 1, 0 stars is a
// defeat and 2 stars a victory. The other values are copied from the location, so the event does
// not depend on it afterwards.
MissionCombatEndedData::MissionCombatEndedData(int32_t a_starsEarned, int32_t a_newStarsEarned,
                                               const Location& a_location)
    : MissionCombatEndedData(a_starsEarned, a_newStarsEarned, a_location.Type, a_location.Name,
                             a_location.POITemplateId, a_starsEarned >= a_location.MinVictoryStars,
                             a_location.MapRegionId) {}
// Stores a_victory as given and does not compare it with the stars, so the caller has to keep the
// two consistent.
MissionCombatEndedData::MissionCombatEndedData(int32_t a_starsEarned, int32_t a_newStarsEarned,
                                               LOCATIONTYPE a_locationType, std::string a_locationName,
                                               int32_t a_poiTID, bool a_victory, int32_t a_regionID)
    : m_starsEarned(a_starsEarned),
      m_newStarsEarned(a_newStarsEarned),
      m_locationType(a_locationType),
      m_locationName(std::move(a_locationName)),
      m_poiTID(a_poiTID),
      m_victory(a_victory),
      m_regionID(a_regionID) {}

// Takes the reference by value and moves it into the member, which avoids a second change of the
// reference count.
MissionGainedNewCitizenData::MissionGainedNewCitizenData(Ref<UnitTemplate> a_template)
    : m_template(std::move(a_template)) {}
MissionGainedNewCitizenData::~MissionGainedNewCitizenData() = default;
// The clone refers to the same template as the original.
Ref<ServerShared::EventData> MissionGainedNewCitizenData::Clone() const {
  return New<MissionGainedNewCitizenData>(*this);
}
// The event keeps its reference; the caller gets a plain pointer and must hold its own Ref to use
// the template longer than the event. The result is null if the event was created with a null
// reference.
UnitTemplate* MissionGainedNewCitizenData::Template() const {
  return m_template.Get();
}

MissionGainedNewTowerData::MissionGainedNewTowerData(Ref<TowerDataTemplate> a_template)
    : m_template(std::move(a_template)) {}
MissionGainedNewTowerData::~MissionGainedNewTowerData() = default;
Ref<ServerShared::EventData> MissionGainedNewTowerData::Clone() const {
  return New<MissionGainedNewTowerData>(*this);
}
// As for citizens, the pointer is borrowed and does not extend the life of the template.
TowerDataTemplate* MissionGainedNewTowerData::Template() const {
  return m_template.Get();
}

// Leaves Building empty; the caller assigns it before passing on the event.
MissionBuildingData::MissionBuildingData() = default;

MissionBuildingData::~MissionBuildingData() = default;

// Shares the building, so a clone that is read later shows the building's state at that time.
Ref<ServerShared::EventData> MissionBuildingData::Clone() const {
  return New<MissionBuildingData>(*this);
}

// Leaves AttributeData empty until the caller assigns it.
MissionEventRecycleCrystalData::MissionEventRecycleCrystalData() = default;

MissionEventRecycleCrystalData::~MissionEventRecycleCrystalData() = default;

// Both events refer to one attribute object, so a change made to it through either shows in both.
Ref<ServerShared::EventData> MissionEventRecycleCrystalData::Clone() const {
  return New<MissionEventRecycleCrystalData>(*this);
}

MissionInstanceCollectedData::MissionInstanceCollectedData() = default;
// Holds a reference of its own, so the mission stays alive while the event or one of its clones
// exists, even if its group drops it.
MissionInstanceCollectedData::MissionInstanceCollectedData(Ref<MissionInstance> a_mission)
    : Mission(std::move(a_mission)) {}

MissionInstanceCollectedData::~MissionInstanceCollectedData() = default;

Ref<ServerShared::EventData> MissionInstanceCollectedData::Clone() const {
  return New<MissionInstanceCollectedData>(*this);
}

MissionPlayerExperienceChangedData::MissionPlayerExperienceChangedData() = default;
// The order is old, then new. Both parameters have the same type, so the compiler does not notice
// if they are swapped.
MissionPlayerExperienceChangedData::MissionPlayerExperienceChangedData(Ref<Experience> a_oldXP, Ref<Experience> a_newXP)
    : m_oldXP(std::move(a_oldXP)), m_newXP(std::move(a_newXP)) {}

MissionPlayerExperienceChangedData::~MissionPlayerExperienceChangedData() = default;

// Copies both references, so the clone compares the same two experience objects.
Ref<ServerShared::EventData> MissionPlayerExperienceChangedData::Clone() const {
  return New<MissionPlayerExperienceChangedData>(*this);
}

// Leaves RankData empty until the caller assigns it.
MissionPvPRankData::MissionPvPRankData() = default;

MissionPvPRankData::~MissionPvPRankData() = default;

// Shares the PvP data, so the clone is no snapshot of the rank.
Ref<ServerShared::EventData> MissionPvPRankData::Clone() const {
  return New<MissionPvPRankData>(*this);
}

// Leaves Rewards empty until the caller assigns it.
MissionRewardsData::MissionRewardsData() = default;

MissionRewardsData::~MissionRewardsData() = default;

MissionTownData::MissionTownData() = default;

MissionTownData::~MissionTownData() = default;

// Shares the town instead of copying it: changes made to the town after cloning are visible
// through the clone.
Ref<ServerShared::EventData> MissionTownData::Clone() const {
  return New<MissionTownData>(*this);
}

TimedCounterEventData::TimedCounterEventData() = default;
// Shares ownership of the counter, so the event can still be read after the counter's other owners
// have released it.
TimedCounterEventData::TimedCounterEventData(Ref<TimedCounter> a_counter) : m_counter(std::move(a_counter)) {}

TimedCounterEventData::~TimedCounterEventData() = default;

// The clone follows the same running counter and does not freeze its value.
Ref<ServerShared::EventData> TimedCounterEventData::Clone() const {
  return New<TimedCounterEventData>(*this);
}

TowerEventData::TowerEventData() = default;
// Keeps the tower's template alive as long as the event.
TowerEventData::TowerEventData(Ref<TowerDataTemplate> a_tower) : m_tower(std::move(a_tower)) {}

TowerEventData::~TowerEventData() = default;

}  // namespace qorv
