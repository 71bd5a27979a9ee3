// Requirements about mission events. Each class checks one type of event data.
#pragma once

#include <string>

#include "foundation/types/Enums.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/rules/EventParticipant.h"
#include "simulation/economy/rules/Requirement.h"
#include "simulation/economy/safes/CrateStorageLocation.h"

namespace qorv {

class BuildingInstance;

// Met if the event contains a Record. With NOT, met if it does not.
template <class Record>
class ReqRecordPresent : public ServerShared::Requirement {
 public:
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override {
    return a_participant.GetDataByType<Record>() != nullptr;
  }
};
#define QORV_RECORD_REQUIREMENT(Name, Record)                 \
  class Name : public ReqRecordPresent<Record> {              \
    QORV_REQUIREMENT(Name, ::qorv::ServerShared::Requirement) \
  };

QORV_RECORD_REQUIREMENT(ReqMissionAcceptCloseFriendInvite, MissionAcceptCloseFriendInviteData)
QORV_RECORD_REQUIREMENT(ReqMissionAcceptFriendInvite, MissionAcceptFriendInviteData)
QORV_RECORD_REQUIREMENT(ReqMissionSendCloseFriendInvite, MissionSendCloseFriendInviteData)
QORV_RECORD_REQUIREMENT(ReqMissionSendFriendInvite, MissionSendFriendInviteData)

// The reward for a close friend was collected.
class CloseFriendRewardCollectedData : public ServerShared::EventData {
  QORV_TYPE(CloseFriendRewardCollectedData, ServerShared::EventData)
 public:
  enum class RewardTypeFlags : int32_t { None = 0, Invitee = 1, Inviter = 2, Slot = 3, Global = 4, Any = 7 };
  explicit CloseFriendRewardCollectedData(RewardTypeFlags a_type = RewardTypeFlags::None) : m_rewardType(a_type) {}
  Ref<EventData> Clone() const override { return New<CloseFriendRewardCollectedData>(m_rewardType); }
  RewardTypeFlags m_rewardType;
};
QORV_ENUM(CloseFriendRewardCollectedData::RewardTypeFlags)

// Checks the Record of an event. Events without a Record never meet the requirement, not even with NOT.
template <class Record>
class ReqRecord : public ServerShared::Requirement {
 public:
  bool ValidateRequirement(ServerShared::EventParticipant& a_participant) override {
    return a_participant.GetDataByType<Record>() != nullptr;
  }
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override {
    const Record* record = a_participant.GetDataByType<Record>();
    return record && EvaluateData(*record);
  }

 protected:
  virtual bool EvaluateData(const Record& /*a_data*/) { return true; }
};
// Like ReqRecord, but with NOT it is also met by events without a Record.
template <class Record>
class ReqOptionalRecord : public ReqRecord<Record> {
 public:
  bool ValidateRequirement(ServerShared::EventParticipant&) override { return true; }
};

class ReqMissionCollectCloseFriendReward : public ReqRecord<CloseFriendRewardCollectedData> {
  QORV_REQUIREMENT(ReqMissionCollectCloseFriendReward, ServerShared::Requirement)
  CloseFriendRewardCollectedData::RewardTypeFlags m_rewardType = CloseFriendRewardCollectedData::RewardTypeFlags::None;

 protected:
  bool EvaluateData(const CloseFriendRewardCollectedData& a_data) override {
    return (int32_t(a_data.m_rewardType) & int32_t(m_rewardType)) != 0;
  }
};

class ReqMissionBuilding : public ServerShared::Requirement {
  QORV_TYPE(ReqMissionBuilding, ServerShared::Requirement)
 public:
  bool ValidateRequirement(ServerShared::EventParticipant& a_participant) override;
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;

 protected:
  virtual bool EvaluateData(BuildingInstance& a_buildingInstance) = 0;
};

// --- Battles ---

class ReqMissionCombatEnded : public ReqRecord<MissionCombatEndedData> {
  QORV_REQUIREMENT(ReqMissionCombatEnded, ServerShared::Requirement)
};

#define QORV_COMBAT_REQUIREMENT(Name, Type, Field, Default, ...)       \
  class Name : public ReqMissionCombatEnded {                          \
    QORV_REQUIREMENT(Name, ReqMissionCombatEnded)                      \
    Name() = default;                                                  \
    explicit Name(Type a_value) : Field(std::move(a_value)) {}         \
    Type Field = Default;                                              \
                                                                       \
   protected:                                                          \
    bool EvaluateData(const MissionCombatEndedData& a_data) override { \
      return __VA_ARGS__;                                              \
    }                                                                  \
  };
QORV_COMBAT_REQUIREMENT(ReqMissionCombatStars, int32_t, m_requiredStars, 0, a_data.m_starsEarned >= m_requiredStars)
QORV_COMBAT_REQUIREMENT(ReqMissionCombatType, Location::LOCATIONTYPE, m_typeRequired, Location::LOCATIONTYPE::NONE,
                        a_data.m_locationType == m_typeRequired)
QORV_COMBAT_REQUIREMENT(ReqMissionCombatTownName, std::string, m_townName, {}, a_data.m_locationName == m_townName)
QORV_COMBAT_REQUIREMENT(ReqMissionCompletePOIInRegion, int32_t, m_regionID, 0, a_data.m_regionID == m_regionID)
// Despite its name, it compares the point of interest.
QORV_COMBAT_REQUIREMENT(ReqMissionMapRegionID, int32_t, m_requiredMapRegionID, 0,
                        a_data.m_poiTID == m_requiredMapRegionID)

class ReqMissionCombatVictory : public ReqMissionCombatEnded {
  QORV_REQUIREMENT(ReqMissionCombatVictory, ReqMissionCombatEnded)
 protected:
  bool EvaluateData(const MissionCombatEndedData& a_data) override { return a_data.m_victory; }
};

// Met by points of interest with at least this id. Can exclude periodic ones.
class ReqMissionCompletedUpToRegionID : public ReqMissionCombatEnded {
  QORV_REQUIREMENT(ReqMissionCompletedUpToRegionID, ReqMissionCombatEnded)
  ReqMissionCompletedUpToRegionID() = default;
  ReqMissionCompletedUpToRegionID(int32_t a_id, bool a_exclude)
      : m_requiredMapRegionID(a_id), m_excludePeriodicPOIIDs(a_exclude) {}
  int32_t m_requiredMapRegionID = 0;
  bool m_excludePeriodicPOIIDs = false;

 protected:
  bool EvaluateData(const MissionCombatEndedData& a_data) override;
};

// --- The evaluated mission ---

class ReqMissionInstance : public ReqRecord<MissionEventData> {
  QORV_REQUIREMENT(ReqMissionInstance, ServerShared::Requirement)
};
class ReqMissionGroupInstance : public ReqMissionInstance {
  QORV_REQUIREMENT(ReqMissionGroupInstance, ReqMissionInstance)
 protected:
  bool EvaluateData(const MissionEventData& a_data) override;
};
class ReqMissionProgressLess : public ReqMissionInstance {
  QORV_REQUIREMENT(ReqMissionProgressLess, ReqMissionInstance)
  explicit ReqMissionProgressLess(int32_t a_progress = 0) : m_progress(a_progress) {}
  int32_t m_progress;

 protected:
  bool EvaluateData(const MissionEventData& a_data) override;
};

// --- Resources ---

class ReqMissionResource : public ReqRecord<MissionPlayerResourceChangedData> {
  QORV_TYPE(ReqMissionResource, ServerShared::Requirement)
 protected:
  ReqMissionResource() = default;
};
class ReqMissionResourceGain : public ReqMissionResource {
  QORV_REQUIREMENT(ReqMissionResourceGain, ReqMissionResource)
 protected:
  bool EvaluateData(const MissionPlayerResourceChangedData& a_data) override { return a_data.m_amount > 0; }
};
class ReqMissionResourceSpend : public ReqMissionResource {
  QORV_REQUIREMENT(ReqMissionResourceSpend, ReqMissionResource)
 protected:
  bool EvaluateData(const MissionPlayerResourceChangedData& a_data) override { return a_data.m_amount < 0; }
};
class ReqMissionResourceType : public ReqMissionResource {
  QORV_REQUIREMENT(ReqMissionResourceType, ReqMissionResource)
  explicit ReqMissionResourceType(Enums::RTYPE a_type = Enums::RTYPE::GOLD) : m_resourceType(a_type) {}
  Enums::RTYPE m_resourceType;

 protected:
  bool EvaluateData(const MissionPlayerResourceChangedData& a_data) override {
    return a_data.m_resourceType == m_resourceType;
  }
};

// --- Single values ---

// Parent is ReqRecord or ReqOptionalRecord.
#define QORV_VALUE_REQUIREMENT(Name, Parent, Record, Type, Field, Default, ...) \
  class Name : public Parent<Record> {                                          \
    QORV_REQUIREMENT(Name, ::qorv::ServerShared::Requirement)                   \
    Name() = default;                                                           \
    explicit Name(Type a_value) : Field(a_value) {}                             \
    Type Field = Default;                                                       \
                                                                                \
   protected:                                                                   \
    bool EvaluateData(const Record& a_data) override {                          \
      return __VA_ARGS__;                                                       \
    }                                                                           \
  };
QORV_VALUE_REQUIREMENT(ReqMissionGoldTransactionType, ReqRecord, MissionGoldTransactionTypeData, GoldTransactionType,
                       TransactionType, GoldTransactionType::None, a_data.m_type == TransactionType)
QORV_VALUE_REQUIREMENT(ReqMissionTPTransactionType, ReqRecord, MissionTPTransactionTypeData, TPTransactionType,
                       TransactionType, TPTransactionType::None, a_data.m_type == TransactionType)
QORV_VALUE_REQUIREMENT(ReqMissionLootDataLocation, ReqOptionalRecord, MissionLootData, CrateStorageLocation, m_location,
                       CrateStorageLocation(), a_data.Location() == m_location)
QORV_VALUE_REQUIREMENT(ReqMissionLootGranted, ReqRecord, MissionLootData, MissionLootData::LootType, m_type,
                       MissionLootData::LootType::CRATE, a_data.Kind() == m_type)
QORV_VALUE_REQUIREMENT(ReqMissionTutorialComplete, ReqOptionalRecord, MissionTutorialCompleteData, int32_t,
                       m_tutorialID, 0, a_data.m_tutorialID == m_tutorialID)
QORV_VALUE_REQUIREMENT(ReqMissionUnitAcquired, ReqOptionalRecord, MissionUnitAcquiredData, int32_t, m_unitID, 0,
                       a_data.m_unitID == m_unitID)

class ReqMissionMeteorsCollected : public ReqOptionalRecord<MissionCollectMeteorsData> {
  QORV_REQUIREMENT(ReqMissionMeteorsCollected, ServerShared::Requirement)
 protected:
  bool EvaluateData(const MissionCollectMeteorsData& a_data) override { return a_data.Amount > 0; }
};

}  // namespace qorv
