#include "net/server_actions/RewardActions.h"

#include "foundation/types/Describe.h"
#include "simulation/economy/rewards/LootTableRewards.h"

namespace qorv {

static constexpr const char* c_namespace = "Assets.Scripts.QorvSim.Shared.ServerActions";
static constexpr const char* c_commonNamespace = "QorvSim.Common";

QORV_DESCRIBE(BeginUnlockSafeAction) {
  type.Namespace(c_namespace);
  type.Add("m_safeSlot", &Self::m_safeSlot);
}
QORV_DESCRIBE(UnlockSafeEarlyAction) {
  type.Namespace(c_namespace);
  type.Add("m_safeSlot", &Self::m_safeSlot);
  type.Add("m_paidAmount", &Self::m_paidAmount);
  type.Add("m_handleID", &Self::m_handleID);
}
QORV_DESCRIBE(SafeLootRoll) {
  type.Namespace(c_namespace);
  type.Add("m_templateID", &Self::m_templateID);
  type.Add("m_amountsID", &Self::m_amountsID);
  type.Add("m_isSafe", &Self::m_isSafe);
  type.Add("m_location", &Self::m_location);
  type.Add("m_slotNum", &Self::m_slotNum);
  type.Add("m_csrReport", &Self::m_csrReport);
  type.Add("m_playerHandle", &Self::m_playerHandle);
}
QORV_DESCRIBE(StartPlayerDefenseRewardsAction) {
  type.Namespace(c_namespace);
  type.Add("m_rewardBand", &Self::m_rewardBand);
  type.Add("m_rank", &Self::m_rank);
}
QORV_DESCRIBE(CollectSubMissionAction) {
  type.Namespace(c_commonNamespace);
  type.Add("m_missionTemplateID", &Self::m_missionTemplateID);
  type.Add("m_handleID", &Self::m_handleID);
}
QORV_DESCRIBE(CollectMeteorsAction) {
  type.Namespace(c_namespace);
  type.Add("MeteorsCollected", &Self::MeteorsCollected);
  type.Add("m_playerHandle", &Self::m_playerHandle);
}
QORV_DESCRIBE(PurchasedBundleAction) {
  type.Namespace(c_namespace);
  type.Add("SKU", &Self::SKU);
  type.Add("Rewards", &Self::Rewards);
  type.Add("HandleID", &Self::HandleID);
}
QORV_DESCRIBE(GrantSurveyReward) {
  type.Namespace(c_namespace);
  type.Add("ResourceData", &Self::ResourceData);
}
QORV_DESCRIBE(UpdateSurveyMapCount) {
  type.Namespace(c_namespace);
}
QORV_DESCRIBE(MarkStorageItemsViewedAction) {
  type.Namespace(c_namespace);
}
QORV_DESCRIBE(CompleteTokenDonationAction) {
  type.Namespace(c_namespace);
  type.Add("DonationID", &Self::DonationID);
}
QORV_DESCRIBE(OpenedSafeAction) {
  type.Namespace(c_namespace);
  type.Add("m_safeSlot", &Self::m_safeSlot);
}
QORV_DESCRIBE(GuildSafeOpenedAction) {
  type.Namespace(c_namespace);
}

PurchasedBundleAction::PurchasedBundleAction() = default;
PurchasedBundleAction::~PurchasedBundleAction() = default;

}  // namespace qorv
