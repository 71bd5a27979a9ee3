// Actions for safes, rewards and purchases. See ServerAction.h for their use.
#pragma once

#include "foundation/ids/GUID.h"
#include "foundation/types/Enums.h"
#include "net/server_actions/ServerAction.h"
#include "simulation/economy/safes/CrateStorageLocation.h"

namespace qorv {

// Enough for the Ref in PurchasedBundleAction; code that reads the rewards must include
// LootTableRewards.h.
class LootTableRewards;

class BeginUnlockSafeAction : public ServerAction {
  QORV_TYPE(BeginUnlockSafeAction, ServerAction)
 public:
  BeginUnlockSafeAction() = default;

  int32_t m_safeSlot = 0;
};
// Adds a paid amount and a handle to the slot that BeginUnlockSafeAction carries. The amount
// starts at 0, so an unset one looks like an unlock that cost nothing.
class UnlockSafeEarlyAction : public ServerAction {
  QORV_TYPE(UnlockSafeEarlyAction, ServerAction)
 public:
  UnlockSafeEarlyAction() = default;

  int32_t m_safeSlot = 0;
  int32_t m_paidAmount = 0;
  std::string m_handleID;
};
// Both bools start as false, so a roll counts as a safe, or as a CSR report, only if the sender
// says so.
class SafeLootRoll : public ServerAction {
  QORV_TYPE(SafeLootRoll, ServerAction)
 public:
  SafeLootRoll() = default;

  int32_t m_templateID = 0;
  int32_t m_amountsID = 0;
  bool m_isSafe = false;
  // Naming an enumerator here needs the full enum, which is why CrateStorageLocation.h is included
  // and not just declared ahead.
  CrateStorageLocation m_location = CrateStorageLocation::Locksmith;
  int32_t m_slotNum = 0;
  bool m_csrReport = false;
  std::string m_playerHandle;
};
class StartPlayerDefenseRewardsAction : public ServerAction {
  QORV_TYPE(StartPlayerDefenseRewardsAction, ServerAction)
 public:
  StartPlayerDefenseRewardsAction() = default;

  Enums::SURVIVALREWARDBAND m_rewardBand = Enums::SURVIVALREWARDBAND::NONE;
  // Starts at -1, so an action with no rank set differs from one carrying rank 0.
  int32_t m_rank = -1;
};
// Looks like its neighbours here, but RewardActions.cpp describes it under a different namespace.
class CollectSubMissionAction : public ServerAction {
  QORV_TYPE(CollectSubMissionAction, ServerAction)
 public:
  CollectSubMissionAction() = default;

  int32_t m_missionTemplateID = 0;
  std::string m_handleID;
};
class CollectMeteorsAction : public ServerAction {
  QORV_TYPE(CollectMeteorsAction, ServerAction)
 public:
  CollectMeteorsAction() = default;

  // A list, so one action can cover several entries; it is empty until filled.
  std::vector<int32_t> MeteorsCollected;
  std::string m_playerHandle;
};
class PurchasedBundleAction : public ServerAction {
  QORV_TYPE(PurchasedBundleAction, ServerAction)
 public:
  // Both are defined in RewardActions.cpp. Defaulting them here would have them compiled in files
  // that may not know LootTableRewards in full.
  PurchasedBundleAction();
  ~PurchasedBundleAction() override;

  std::string SKU;
  Ref<LootTableRewards> Rewards;
  std::string HandleID;
};
class GrantSurveyReward : public ServerAction {
  QORV_TYPE(GrantSurveyReward, ServerAction)
 public:
  GrantSurveyReward() = default;

  // A bare Object, so the reader has to know the real type behind it.
  Ref<Object> ResourceData;
};
class UpdateSurveyMapCount : public ServerAction {
  QORV_TYPE(UpdateSurveyMapCount, ServerAction)
 public:
  UpdateSurveyMapCount() = default;
};
class MarkStorageItemsViewedAction : public ServerAction {
  QORV_TYPE(MarkStorageItemsViewedAction, ServerAction)
 public:
  MarkStorageItemsViewedAction() = default;
};
class CompleteTokenDonationAction : public ServerAction {
  QORV_TYPE(CompleteTokenDonationAction, ServerAction)
 public:
  CompleteTokenDonationAction() = default;

  // A GUID, where the other IDs in this header are integers or strings.
  GUID DonationID;
};
// Has the same single member as BeginUnlockSafeAction, so the type alone separates a safe that was
// opened from one whose unlocking began.
class OpenedSafeAction : public ServerAction {
  QORV_TYPE(OpenedSafeAction, ServerAction)
 public:
  OpenedSafeAction() = default;

  int32_t m_safeSlot = 0;
};
// Carries no slot, unlike OpenedSafeAction.
class GuildSafeOpenedAction : public ServerAction {
  QORV_TYPE(GuildSafeOpenedAction, ServerAction)
 public:
  GuildSafeOpenedAction() = default;
};

}  // namespace qorv
