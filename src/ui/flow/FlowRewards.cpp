#include "ui/flow/QorvUICentralizer.h"

#include "client/NotBuilt.h"

namespace qorv {
void QorvUICentralizer::GetCrateRewards(Ref<CrateReward> /*a_crateReward*/, CrateHandler /*a_callback*/) {
  NotBuilt("QorvUICentralizer::GetCrateRewards");
}
void QorvUICentralizer::ShowCrateRewardScreenPrep(SafeTemplate* /*a_template*/) {
  NotBuilt("QorvUICentralizer::ShowCrateRewardScreenPrep");
}
bool QorvUICentralizer::OpenCrate(LootTableRewards* /*a_rewards*/, SafePrefabType /*a_kind*/,
                                  std::function<void()> /*a_onClosed*/) {
  NotBuilt("QorvUICentralizer::OpenCrate");
}
void QorvUICentralizer::KillSafeView() {
  NotBuilt("QorvUICentralizer::KillSafeView");
}
void QorvUICentralizer::HandleSafeOpenUIFade(bool /*a_fadeIn*/) {
  NotBuilt("QorvUICentralizer::HandleSafeOpenUIFade");
}
void QorvUICentralizer::ConcludeQuest(CitizenData& /*a_citizen*/, QuestTemplate* /*a_quest*/) {
  NotBuilt("QorvUICentralizer::ConcludeQuest");
}
void QorvUICentralizer::UpdateGuildInfo(GuildHandler /*a_callback*/) {
  NotBuilt("QorvUICentralizer::UpdateGuildInfo");
}
void QorvUICentralizer::OnGuildInfoRetrieved() {
  NotBuilt("QorvUICentralizer::OnGuildInfoRetrieved");
}
void QorvUICentralizer::CheckForMyTokenRequest() {
  NotBuilt("QorvUICentralizer::CheckForMyTokenRequest");
}
void QorvUICentralizer::CheckTokenDonationStatus() {
  NotBuilt("QorvUICentralizer::CheckTokenDonationStatus");
}
void QorvUICentralizer::OnNotMemberOfGuildChat() {
  NotBuilt("QorvUICentralizer::OnNotMemberOfGuildChat");
}

}  // namespace qorv
