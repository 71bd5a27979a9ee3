#include "ui/friends/PlayerProfileDetailsUI.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(PlayerProfileDetailsUI) {}

Event<> PlayerProfileDetailsUI::OnPvpRankUpdated;

void PlayerProfileDetailsUI::PromoteCanvas(int32_t /*a_depth*/) {
  NotBuilt("PlayerProfileDetailsUI::PromoteCanvas");
}

void PlayerProfileDetailsUI::UpdateView(IAuthUser& /*a_user*/, PlayerSummaryData* /*a_summary*/,
                                        QorvGuildMemberInfo* /*a_memberInfo*/) {
  NotBuilt("PlayerProfileDetailsUI::UpdateView");
}

void PlayerProfileDetailsUI::UpdateView(PlayerSummaryData* /*a_summary*/, ScoreData* /*a_score*/, bool /*a_isLocal*/,
                                        int32_t /*a_rankOverride*/) {
  NotBuilt("PlayerProfileDetailsUI::UpdateView");
}

}  // namespace qorv
