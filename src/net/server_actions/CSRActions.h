// Actions of the customer service console. See ServerAction.h for their use.
#pragma once

#include "foundation/time/TimeSpan.h"
#include "foundation/types/Enums.h"
#include "net/server_actions/ServerAction.h"

namespace qorv {

class PlayerData;

class CSRSyncResourcesAction : public CSRAction {
  QORV_TYPE(CSRSyncResourcesAction, CSRAction)
 public:
  CSRSyncResourcesAction() = default;

  Ref<Object> m_quantities;
};
class CSRSyncCitizenTokensAction : public CSRAction {
  QORV_TYPE(CSRSyncCitizenTokensAction, CSRAction)
 public:
  CSRSyncCitizenTokensAction() = default;

  int32_t m_citizenID = 0;
  int32_t m_amount = 0;
};
class CSRSyncDefenseTokensAction : public CSRAction {
  QORV_TYPE(CSRSyncDefenseTokensAction, CSRAction)
 public:
  CSRSyncDefenseTokensAction() = default;

  int32_t m_towerID = 0;
  int32_t m_amount = 0;
};
class CSRSyncXPAction : public CSRAction {
  QORV_TYPE(CSRSyncXPAction, CSRAction)
 public:
  CSRSyncXPAction() = default;

  int32_t m_amount = 0;
};
class CSRSetPlayerLevelAction : public ServerAction {
  QORV_TYPE(CSRSetPlayerLevelAction, ServerAction)
 public:
  CSRSetPlayerLevelAction() = default;

  int32_t m_level = 0;
};
class CSRSetUnitLevelAction : public CSRAction {
  QORV_TYPE(CSRSetUnitLevelAction, CSRAction)
 public:
  CSRSetUnitLevelAction() = default;

  int32_t m_templateID = 0;
  int32_t m_level = 0;
};
class CSRLevelCitizenMaxAction : public ServerAction {
  QORV_TYPE(CSRLevelCitizenMaxAction, ServerAction)
 public:
  CSRLevelCitizenMaxAction() = default;

  int32_t m_citizenTemplateID = 0;
};
class CSRLevelTowerMaxAction : public ServerAction {
  QORV_TYPE(CSRLevelTowerMaxAction, ServerAction)
 public:
  CSRLevelTowerMaxAction() = default;

  int32_t m_towerTemplateID = 0;
};
class CSRResetCitizensAction : public CSRAction {
  QORV_TYPE(CSRResetCitizensAction, CSRAction)
 public:
  CSRResetCitizensAction() = default;
  static void Execute(PlayerData& a_player);
};
class CSRRemoveCitizenAction : public CSRAction {
  QORV_TYPE(CSRRemoveCitizenAction, CSRAction)
 public:
  CSRRemoveCitizenAction() = default;

  int32_t m_citizenID = 0;
};
class CSRRemoveTowerAction : public CSRAction {
  QORV_TYPE(CSRRemoveTowerAction, CSRAction)
 public:
  CSRRemoveTowerAction() = default;

  int32_t m_towerID = 0;
};
class CSRUnlockPOIsAction : public CSRAction {
  QORV_TYPE(CSRUnlockPOIsAction, CSRAction)
 public:
  CSRUnlockPOIsAction() = default;
};
class CSRCompleteAllPOIsAction : public CSRAction {
  QORV_TYPE(CSRCompleteAllPOIsAction, CSRAction)
 public:
  CSRCompleteAllPOIsAction() = default;
  static void Execute(PlayerData& a_playerData);
};
class CSRCompleteAllPOIsInRegionAction : public CSRAction {
  QORV_TYPE(CSRCompleteAllPOIsInRegionAction, CSRAction)
 public:
  CSRCompleteAllPOIsInRegionAction() = default;
  static void Execute(int32_t a_regionID, bool a_mainLineOnly, PlayerData& a_playerData);

  int32_t m_regionID = 0;
  bool m_mainlineOnly = false;
};
class CSRCompletePOIAction : public CSRAction {
  QORV_TYPE(CSRCompletePOIAction, CSRAction)
 public:
  CSRCompletePOIAction() = default;

  int32_t m_poiID = 0;
};
class CSRForceResetAllPeriodicPOIControllersAction : public CSRAction {
  QORV_TYPE(CSRForceResetAllPeriodicPOIControllersAction, CSRAction)
 public:
  CSRForceResetAllPeriodicPOIControllersAction() = default;
};
class CSRResetPeriodicPOIRefreshTimerAction : public CSRAction {
  QORV_TYPE(CSRResetPeriodicPOIRefreshTimerAction, CSRAction)
 public:
  CSRResetPeriodicPOIRefreshTimerAction() = default;

  int32_t m_periodicPOIControllerID = 0;
};
class CSRExpirePeriodicPOIReplenishTimerAction : public CSRAction {
  QORV_TYPE(CSRExpirePeriodicPOIReplenishTimerAction, CSRAction)
 public:
  CSRExpirePeriodicPOIReplenishTimerAction() = default;

  int32_t m_periodicPOIControllerID = 0;
};
class CSRSetPeriodicPOIControllerReplenishTimeRemaining : public CSRAction {
  QORV_TYPE(CSRSetPeriodicPOIControllerReplenishTimeRemaining, CSRAction)
 public:
  CSRSetPeriodicPOIControllerReplenishTimeRemaining() = default;

  int32_t m_controllerID = 0;
  TimeSpan m_timeRemaining;
};
class CSRSetPeriodicPOIControllerGroupRefreshTimeRemaining : public CSRAction {
  QORV_TYPE(CSRSetPeriodicPOIControllerGroupRefreshTimeRemaining, CSRAction)
 public:
  CSRSetPeriodicPOIControllerGroupRefreshTimeRemaining() = default;

  int32_t m_groupID = 0;
  TimeSpan m_timeRemaining;
};
class CSRAddSafeAction : public CSRAction {
  QORV_TYPE(CSRAddSafeAction, CSRAction)
 public:
  CSRAddSafeAction() = default;

  int32_t m_safeID = 0;
};
class CSRUnlockSafesAction : public CSRAction {
  QORV_TYPE(CSRUnlockSafesAction, CSRAction)
 public:
  CSRUnlockSafesAction() = default;
};
class CSRGetSurvivalDataSafeAction : public CSRAction {
  QORV_TYPE(CSRGetSurvivalDataSafeAction, CSRAction)
 public:
  CSRGetSurvivalDataSafeAction() = default;
};
class CSRSetDefenseRewardTimerAction : public CSRAction {
  QORV_TYPE(CSRSetDefenseRewardTimerAction, CSRAction)
 public:
  CSRSetDefenseRewardTimerAction() = default;

  int32_t m_minutes = 0;
};
class CSRCompleteQuestAction : public CSRAction {
  QORV_TYPE(CSRCompleteQuestAction, CSRAction)
 public:
  CSRCompleteQuestAction() = default;

  int32_t m_citizenID = 0;
};
class CSRResetQuestAction : public CSRAction {
  QORV_TYPE(CSRResetQuestAction, CSRAction)
 public:
  CSRResetQuestAction() = default;

  int32_t m_citizenID = 0;
};
class CSRResetDailyMissionsAction : public CSRAction {
  QORV_TYPE(CSRResetDailyMissionsAction, CSRAction)
 public:
  CSRResetDailyMissionsAction() = default;
};
class CSRCompleteDailyMissionsAction : public CSRAction {
  QORV_TYPE(CSRCompleteDailyMissionsAction, CSRAction)
 public:
  CSRCompleteDailyMissionsAction() = default;
};
class CSRResetDailyMissionsTimerAction : public CSRAction {
  QORV_TYPE(CSRResetDailyMissionsTimerAction, CSRAction)
 public:
  CSRResetDailyMissionsTimerAction() = default;

  int32_t m_minutes = 0;
};
class CSRResetExhaustionDataAction : public CSRAction {
  QORV_TYPE(CSRResetExhaustionDataAction, CSRAction)
 public:
  CSRResetExhaustionDataAction() = default;
};
class CSRResetTutorialAction : public ServerAction {
  QORV_TYPE(CSRResetTutorialAction, ServerAction)
 public:
  CSRResetTutorialAction() = default;

  int32_t m_id = 0;
};
class CSRSetPlayerPvPBandAction : public CSRAction {
  QORV_TYPE(CSRSetPlayerPvPBandAction, CSRAction)
 public:
  CSRSetPlayerPvPBandAction() = default;

  int32_t m_bandID = 0;
  std::string m_playerID;
};
class CSRSetPlayerELOAction : public CSRAction {
  QORV_TYPE(CSRSetPlayerELOAction, CSRAction)
 public:
  CSRSetPlayerELOAction() = default;

  int32_t m_elo = 0;
  std::string m_playerID;
};
class ChangeGuildSafeToActiveAction : public CSRAction, public IGuildAction {
  QORV_TYPE(ChangeGuildSafeToActiveAction, CSRAction)
 public:
  ChangeGuildSafeToActiveAction() = default;
  const std::string& GuildID() const override { return m_guildID; }

  std::string m_guildID;
  int32_t m_length = 0;
};
class SetTimeRemainingGuildSafeAction : public CSRAction, public IGuildAction {
  QORV_TYPE(SetTimeRemainingGuildSafeAction, CSRAction)
 public:
  SetTimeRemainingGuildSafeAction() = default;
  const std::string& GuildID() const override { return m_guildID; }

  int32_t m_length = 0;
  std::string m_guildID;
};
class AddStarsToGuildSafe : public CSRAction, public IGuildAction {
  QORV_TYPE(AddStarsToGuildSafe, CSRAction)
 public:
  AddStarsToGuildSafe() = default;
  const std::string& GuildID() const override { return m_guildID; }

  std::string m_guildID;
  std::string m_playerID;
  int32_t m_starsToAdd = 0;
};
class ChangeGuildSafeToInactiveAction : public CSRAction, public IGuildAction {
  QORV_TYPE(ChangeGuildSafeToInactiveAction, CSRAction)
 public:
  ChangeGuildSafeToInactiveAction() = default;
  const std::string& GuildID() const override { return m_guildID; }

  std::string m_guildID;
  int32_t m_length = 0;
};
class CSRResetTokenRequestTime : public CSRAction, public IGuildAction {
  QORV_TYPE(CSRResetTokenRequestTime, CSRAction)
 public:
  CSRResetTokenRequestTime() = default;
  const std::string& GuildID() const override { return m_guildID; }

  std::string m_guildID;
  std::string m_playerID;
};
class CSRCompleteTokenActionDelayAction : public CSRAction {
  QORV_TYPE(CSRCompleteTokenActionDelayAction, CSRAction)
 public:
  CSRCompleteTokenActionDelayAction() = default;
};
class TestFailAction : public ServerAction {
  QORV_TYPE(TestFailAction, ServerAction)
 public:
  TestFailAction() = default;

  std::string m_exampleData;
};
class TestAction : public ServerAction {
  QORV_TYPE(TestAction, ServerAction)
 public:
  TestAction() = default;

  std::string m_exampleData;
};
class CSRAddDefenseCrateAction : public CSRAction {
  QORV_TYPE(CSRAddDefenseCrateAction, CSRAction)
 public:
  CSRAddDefenseCrateAction() = default;

  Enums::SURVIVALREWARDBAND RewardBand = Enums::SURVIVALREWARDBAND::GOLD;
};
class CSRClearSafeSlotAction : public CSRAction {
  QORV_TYPE(CSRClearSafeSlotAction, CSRAction)
 public:
  CSRClearSafeSlotAction() = default;

  int32_t m_slotIndex = 0;
};
class CSRSetDefenseSlotAction : public CSRAction {
  QORV_TYPE(CSRSetDefenseSlotAction, CSRAction)
 public:
  CSRSetDefenseSlotAction() = default;

  int32_t m_towerID = 0;
  int32_t m_slot = 0;
};
class CSRSwapBuildingAction : public CSRAction {
  QORV_TYPE(CSRSwapBuildingAction, CSRAction)
 public:
  CSRSwapBuildingAction() = default;

  int32_t m_buildingID = 0;
  int32_t m_templateID = 0;
};
class CSRMarkQuestComplete : public CSRAction {
  QORV_TYPE(CSRMarkQuestComplete, CSRAction)
 public:
  CSRMarkQuestComplete() = default;

  int32_t m_questID = 0;
};
class CSRPlaceSafeInPurchaseStorageAction : public CSRAction {
  QORV_TYPE(CSRPlaceSafeInPurchaseStorageAction, CSRAction)
 public:
  CSRPlaceSafeInPurchaseStorageAction() = default;

  int32_t m_safeID = 0;
};
class CSRClearExternalMessageData : public CSRAction {
  QORV_TYPE(CSRClearExternalMessageData, CSRAction)
 public:
  CSRClearExternalMessageData() = default;
};

}  // namespace qorv
