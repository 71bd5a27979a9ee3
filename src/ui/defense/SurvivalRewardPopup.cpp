#include "ui/defense/SurvivalRewardPopup.h"

#include "client/NotBuilt.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/Describe.h"
#include "ui/safes/SafeSlot.h"

namespace qorv {

QORV_DESCRIBE(SurvivalRewardPopup) {
  type.Add("m_info", &Self::m_info);
  type.Add("m_PlayerScoreRectTrans", &Self::m_PlayerScoreRectTrans);
  type.Add("m_PlayerScoreText", &Self::m_PlayerScoreText);
  type.Add("m_bandFillImages", &Self::m_bandFillImages);
  type.Add("m_infoBandThresholdTexts", &Self::m_infoBandThresholdTexts);
  type.Add("m_playerOverallScoreText", &Self::m_playerOverallScoreText);
}
SurvivalRewardPopup::SurvivalRewardPopup() = default;
SurvivalRewardPopup::~SurvivalRewardPopup() = default;
void SurvivalRewardPopup::Init() {
  NotBuilt("SurvivalRewardPopup::Init");
}
void SurvivalRewardPopup::Open(int32_t /*a_bandTier*/) {
  NotBuilt("SurvivalRewardPopup::Open");
}
void SurvivalRewardPopup::OnCloseClicked() {
  NotBuilt("SurvivalRewardPopup::OnCloseClicked");
}
void SurvivalRewardPopup::SetPlayerInfo(int32_t /*a_bandIndex*/, float /*a_elo*/, const Pictures& /*a_fillAmounts*/) {
  NotBuilt("SurvivalRewardPopup::SetPlayerInfo");
}
void SurvivalRewardPopup::SetPlayerInfo(int32_t /*a_bandIndex*/, int32_t /*a_elo*/, const Pictures& /*a_fillAmounts*/) {
  NotBuilt("SurvivalRewardPopup::SetPlayerInfo");
}
void SurvivalRewardPopup::SetPlayerInfo(int32_t /*a_bandIndex*/, const Pictures& /*a_fillAmounts*/) {
  NotBuilt("SurvivalRewardPopup::SetPlayerInfo");
}
void SurvivalRewardPopup::OnEnabled() {}

}  // namespace qorv
