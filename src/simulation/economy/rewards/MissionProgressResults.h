// Results that change the progress of a mission, a mission group or an activity of a reward bar. The MissionEventData
// of the event contains the object to change. Each class calculates an amount from the event. Most add it to the
// progress, some replace the progress.
#pragma once

#include <cstdint>

#include "foundation/types/Enums.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/rules/EventParticipant.h"
#include "simulation/economy/rules/Result.h"

namespace qorv {

// Declared here without its header, because this file only passes a group by reference.
class MissionGroupInstance;

// Fixes the steps that the mission results share. A subclass supplies an amount through
// GetProgress and, if adding it is not the right step, its own ApplyMissionProgress. Keep the two
// apart: the battle results replace only the first, while ResSetMissionProgress differs from
// ResIncrementMissionProgress only in the second.
class ResUpdateMission : public ServerShared::Result {
  QORV_TYPE(ResUpdateMission, ServerShared::Result)
 public:
  bool TestConditions(ServerShared::EventParticipant& a_participant) override;
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

 protected:
  // An implementation must cope with an event that lacks the data it reads, because not every
  // subclass checks for it in TestConditions. ResRecordProgress returns 0 in that case.
  virtual int32_t GetProgress(ServerShared::EventParticipant& a_participant) = 0;
  // ResSetMissionProgress, ResMissionProgressToPlayerLevel and ResMatchProgressToLibraryCount
  // replace this addition with their own step.
  virtual void ApplyMissionProgress(IProgressContainer& a_mission, int32_t a_amount);  // adds a_amount
};

// --- A fixed amount ---

class ResIncrementMissionProgress : public ResUpdateMission {
  QORV_TYPE(ResIncrementMissionProgress, ResUpdateMission)
 public:
  explicit ResIncrementMissionProgress(int32_t a_progress = 0) : m_progress(a_progress) {}
  int32_t m_progress;

 protected:
  // Needs no event data, so the amount is the same for every event: with m_progress 3, a mission
  // at 4 goes to 7 and, after a second event, to 10.
  int32_t GetProgress(ServerShared::EventParticipant&) override { return m_progress; }
};
// Derives from ResUpdateMission and not from ResIncrementMissionProgress, so a type check for
// increments does not match it. The amount still comes straight from m_progress.
class ResSetMissionProgress : public ResUpdateMission {
  QORV_TYPE(ResSetMissionProgress, ResUpdateMission)
 public:
  explicit ResSetMissionProgress(int32_t a_progress = 0) : m_progress(a_progress) {}
  int32_t m_progress;

 protected:
  int32_t GetProgress(ServerShared::EventParticipant&) override { return m_progress; }
  void ApplyMissionProgress(IProgressContainer& a_mission, int32_t a_amount) override;
};

// --- Amounts from event data ---

// Only runs for events that contain a Record for which Counts returns true.
template <class Record>
class ResRecordProgress : public ResUpdateMission {
 public:
  // The order matters: Counts takes a reference, so the null check must come first. The conditions
  // of the base class are tested last and are not evaluated for an event without a matching
  // record.
  bool TestConditions(ServerShared::EventParticipant& a_participant) override {
    const Record* record = a_participant.GetDataByType<Record>();
    return record && Counts(*record) && ResUpdateMission::TestConditions(a_participant);
  }

 protected:
  // Accepts every record unless a subclass overrides it. Use it to reject a record as a whole,
  // since a false result makes TestConditions fail, whereas an Amount of 0 still lets the result
  // run.
  virtual bool Counts(const Record& /*a_data*/) const { return true; }
  virtual int32_t Amount(const Record& a_data) const = 0;
  // Looks the record up again because TestConditions stores nothing in the result. Counts is not
  // repeated here, so a caller that skips TestConditions also gets the Amount of a record that
  // should not count.
  int32_t GetProgress(ServerShared::EventParticipant& a_participant) override {
    const Record* record = a_participant.GetDataByType<Record>();
    return record ? Amount(*record) : 0;
  }
};

// For results that accept every record of their type. The class has no fields, and its Amount must
// be defined in a source file. QORV_TYPE names ResUpdateMission as the base because the template
// ResRecordProgress has no QORV_TYPE of its own.
#define QORV_PROGRESS_RESULT(Name, Record)               \
  class Name : public ResRecordProgress<Record> {        \
    QORV_TYPE(Name, ResUpdateMission)                    \
   protected:                                            \
    int32_t Amount(const Record& a_data) const override; \
  };
// Like QORV_PROGRESS_RESULT, but Counts must be defined as well. To give an existing result a
// filter, change its macro first: a definition of Counts does not compile if the class does not
// declare it.
#define QORV_COUNTED_PROGRESS_RESULT(Name, Record)       \
  class Name : public ResRecordProgress<Record> {        \
    QORV_TYPE(Name, ResUpdateMission)                    \
   protected:                                            \
    bool Counts(const Record& a_data) const override;    \
    int32_t Amount(const Record& a_data) const override; \
  };

// Results may share a record type. The three star results all read MissionCombatEndedData and
// differ only in the bodies of Amount and Counts.
QORV_COUNTED_PROGRESS_RESULT(ResIncrementProgressByBuildingAppearanceSwaps, MissionBuildingAppearanceSwapData)
QORV_COUNTED_PROGRESS_RESULT(ResIncrementProgressByBuildingsDestroyed, MissionBuildingsDestroyedData)
QORV_PROGRESS_RESULT(ResIncrementProgressByCitizenLevelChange, MissionCitizenLevelUpgradeData)
QORV_PROGRESS_RESULT(ResIncrementProgressByCrystalLevelChange, MissionCrystalLevelUpgradeData)
QORV_PROGRESS_RESULT(ResIncrementProgressByDefenseTowerLevelChange, MissionDefenseTowerLevelUpgradeData)
QORV_COUNTED_PROGRESS_RESULT(ResIncrementProgressByDefenseFrags, MissionDefenseFragData)
QORV_COUNTED_PROGRESS_RESULT(ResIncrementProgressByEnergySpent, MissionCombatEnergyData)
QORV_COUNTED_PROGRESS_RESULT(ResIncrementProgressByMeteorsCollected, MissionCollectMeteorsData)
QORV_COUNTED_PROGRESS_RESULT(ResIncrementProgressByNewPOIStarsEarned, MissionCombatEndedData)
QORV_PROGRESS_RESULT(ResIncrementProgressByStarsEarned, MissionCombatEndedData)
QORV_PROGRESS_RESULT(ResIncrementProgressByPvEStars, MissionCombatEndedData)
QORV_PROGRESS_RESULT(ResIncrementProgressByPlayerLevelChange, MissionPlayerExperienceChangedData)
QORV_PROGRESS_RESULT(ResIncrementProgressByPvPRankChange, MissionPvPRankChangeData)
QORV_PROGRESS_RESULT(ResIncrementProgressByResourceGain, MissionPlayerResourceChangedData)  // counts losses, too

class ResIncrementProgressByLootGain : public ResRecordProgress<MissionLootData> {
  QORV_TYPE(ResIncrementProgressByLootGain, ResUpdateMission)
 public:
  using LootType = MissionLootData::LootType;
  // Written without the macros because they provide neither a constructor nor a field. If no type
  // is passed, the result is limited to crates.
  explicit ResIncrementProgressByLootGain(LootType a_lootType = LootType::CRATE) : m_lootType(a_lootType) {}
  LootType m_lootType;  // NONE: all types

 protected:
  bool Counts(const MissionLootData& a_data) const override;
  // Does not look at m_lootType, because Counts has already rejected the other types when this
  // runs after TestConditions.
  int32_t Amount(const MissionLootData& a_data) const override { return a_data.Amount(); }
};

// Reads the same record as ResIncrementProgressByPlayerLevelChange, but replaces the addition with
// its own ApplyMissionProgress.
class ResMissionProgressToPlayerLevel : public ResRecordProgress<MissionPlayerExperienceChangedData> {
  QORV_TYPE(ResMissionProgressToPlayerLevel, ResUpdateMission)
 protected:
  int32_t Amount(const MissionPlayerExperienceChangedData& a_data) const override;
  void ApplyMissionProgress(IProgressContainer& a_mission, int32_t a_amount) override;
};
// Sets the progress to the number of units and towers that the player owns.
class ResMatchProgressToLibraryCount : public ResRecordProgress<MissionTownData> {
  QORV_TYPE(ResMatchProgressToLibraryCount, ResUpdateMission)
 protected:
  // The record can be present while its town pointer is null. Rejecting it here keeps such an
  // event from reaching Amount by way of TestConditions.
  bool Counts(const MissionTownData& a_data) const override { return a_data.TownData != nullptr; }
  int32_t Amount(const MissionTownData& a_data) const override;
  void ApplyMissionProgress(IProgressContainer& a_mission, int32_t a_amount) override;
};

// --- Battles. These results run for every event and add 0 if it contains no battle data. ---

class ResUpdateCombatMission : public ResIncrementMissionProgress {
  QORV_TYPE(ResUpdateCombatMission, ResIncrementMissionProgress)
 public:
  // Used directly, this class still adds a_progress like its base, because only the subclasses
  // replace GetProgress.
  explicit ResUpdateCombatMission(int32_t a_progress = 0, bool a_multiplyByStars = false)
      : ResIncrementMissionProgress(a_progress), m_multiplyByStars(a_multiplyByStars) {}
  bool m_multiplyByStars;  // only used by the subclasses below, which ignore m_progress

 protected:
  // A neutral 1 if stars do not matter. An amount of 4 from a battle with 3 stars becomes 12 with
  // the flag and stays 4 without it. With the flag, a battle with 0 stars contributes nothing.
  int32_t StarFactor(const CombatActivityData& a_data) const { return m_multiplyByStars ? a_data.m_starsEarned : 1; }
};

// Each class made with this needs its own GetProgress, which replaces the fixed amount of
// ResIncrementMissionProgress. a_faction defaults to the enumerator with the value 0, so pass the
// faction explicitly if another one is meant.
#define QORV_FACTION_BATTLE_RESULT(Name)                                                                 \
  class Name : public ResUpdateCombatMission {                                                           \
    QORV_TYPE(Name, ResUpdateCombatMission)                                                              \
   public:                                                                                               \
    explicit Name(int32_t a_progress = 0, bool a_multiplyByStars = false, Enums::FACTION a_faction = {}) \
        : ResUpdateCombatMission(a_progress, a_multiplyByStars), m_faction(a_faction) {}                 \
    Enums::FACTION m_faction;                                                                            \
                                                                                                         \
   protected:                                                                                            \
    int32_t GetProgress(ServerShared::EventParticipant& a_participant) override;                         \
  };
QORV_FACTION_BATTLE_RESULT(ResDestroyFactionTowers)
QORV_FACTION_BATTLE_RESULT(ResUseFactionUnitsPVP)
QORV_FACTION_BATTLE_RESULT(ResUseFactionUnitsMeteorMap)
QORV_FACTION_BATTLE_RESULT(ResUseFactionUnitsEventMap)
QORV_FACTION_BATTLE_RESULT(ResUseRandomFactionUnit)  // counts every battle, whatever the faction

#define QORV_FACTION_RESULT(Name)                                                \
  class Name : public ResIncrementMissionProgress {                              \
    QORV_TYPE(Name, ResIncrementMissionProgress)                                 \
   public:                                                                       \
    explicit Name(int32_t a_progress = 0, Enums::FACTION a_faction = {})         \
        : ResIncrementMissionProgress(a_progress), m_faction(a_faction) {}       \
    Enums::FACTION m_faction;                                                    \
                                                                                 \
   protected:                                                                    \
    int32_t GetProgress(ServerShared::EventParticipant& a_participant) override; \
  };
QORV_FACTION_RESULT(ResAcquireMeteorsFactionRegion)
QORV_FACTION_RESULT(ResTowersUsedForDefenseReward)

// --- Mission groups ---

class ResUpdateMissionGroup : public ServerShared::Result {
  QORV_TYPE(ResUpdateMissionGroup, ServerShared::Result)
 public:
  bool TestConditions(ServerShared::EventParticipant& a_participant) override;
  bool RunResult(ServerShared::EventParticipant& a_participant) override;
  // Gets the whole group and no amount, so an implementation works the new progress out from the
  // group itself.
  virtual void UpdateMissionGroup(MissionGroupInstance& a_group) = 0;
};
// Sets the progress to the number of missions in the group whose reward was collected, or that are complete without a
// reward.
class ResUpdateGroupProgress : public ResUpdateMissionGroup {
  QORV_TYPE(ResUpdateGroupProgress, ResUpdateMissionGroup)
 public:
  // Because the count is taken anew, a repeated call does not add up: with two rewards collected
  // and one mission complete without a reward, the progress is 3 each time.
  void UpdateMissionGroup(MissionGroupInstance& a_group) override;
};

}  // namespace qorv
