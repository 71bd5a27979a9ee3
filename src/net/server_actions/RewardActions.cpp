/*
 * Gives the safe, reward and purchase actions their type descriptions, and defines the constructor
 * and destructor of PurchasedBundleAction. One type, CollectSubMissionAction, goes under a
 * namespace of its own; the others share the actions namespace.
 */
#include "net/server_actions/RewardActions.h"

#include "foundation/types/Describe.h"
#include "simulation/economy/rewards/LootTableRewards.h"

namespace qorv {

// Has internal linkage, so other source files cannot use this constant.
static constexpr const char* c_commonNamespace = "QorvSim.Common";

QORV_DESCRIBE(BeginUnlockSafeAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_safeSlot);
}
QORV_DESCRIBE(UnlockSafeEarlyAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_safeSlot, m_paidAmount, m_handleID);
}
QORV_DESCRIBE(SafeLootRoll) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_templateID, m_amountsID, m_isSafe, m_location, m_slotNum, m_csrReport, m_playerHandle);
}
QORV_DESCRIBE(StartPlayerDefenseRewardsAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_rewardBand, m_rank);
}
// Uses the common namespace, unlike its neighbours. Switching it to c_actionsNamespace would
// change the name the type is described under.
QORV_DESCRIBE(CollectSubMissionAction) {
  type.Namespace(c_commonNamespace);
  QORV_FIELDS(m_missionTemplateID, m_handleID);
}
QORV_DESCRIBE(CollectMeteorsAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(MeteorsCollected, m_playerHandle);
}
QORV_DESCRIBE(PurchasedBundleAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(SKU, Rewards, HandleID);
}
QORV_DESCRIBE(GrantSurveyReward) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(ResourceData);
}
QORV_DESCRIBE(UpdateSurveyMapCount) {
  type.Namespace(c_actionsNamespace);
}
QORV_DESCRIBE(MarkStorageItemsViewedAction) {
  type.Namespace(c_actionsNamespace);
}
QORV_DESCRIBE(CompleteTokenDonationAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(DonationID);
}
QORV_DESCRIBE(OpenedSafeAction) {
  type.Namespace(c_actionsNamespace);
  QORV_FIELDS(m_safeSlot);
}
QORV_DESCRIBE(GuildSafeOpenedAction) {
  type.Namespace(c_actionsNamespace);
}

// Defined in this file because LootTableRewards.h is included here, while the header has only a
// forward declaration; the Ref in Rewards is thus built and destroyed with that header in view.
PurchasedBundleAction::PurchasedBundleAction() = default;
PurchasedBundleAction::~PurchasedBundleAction() = default;

}  // namespace qorv
