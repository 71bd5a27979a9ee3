#include "ui/hud/TownNameAndLevel.h"

#include "client/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/view/Sprite.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizedText.h"
#include "ui/ranks/RankIconPanel.h"

namespace qorv {

QORV_DESCRIBE(TownNameAndLevel) {
  type.Add("m_TownNameAnimator", &Self::m_TownNameAnimator);
  type.Add("m_TownNameTextField", &Self::m_TownNameTextField);
  type.Add("m_nameBackground", &Self::m_nameBackground);
  type.Add("m_rank", &Self::m_rank);
  type.Add("m_eloText", &Self::m_eloText);
  type.Add("m_eloIcon", &Self::m_eloIcon);
  type.Add("m_additionParent", &Self::m_additionParent);
  type.Add("m_additionTemplateTID", &Self::m_additionTemplateTID);
  type.Add("m_ELOPanel", &Self::m_ELOPanel);
  type.Add("m_townRewardsButton", &Self::m_townRewardsButton);
  type.Add("m_levelUpButton", &Self::m_levelUpButton);
  type.Add("m_LevelUpButtonAnimator", &Self::m_LevelUpButtonAnimator);
  type.Add("m_TownLevelUpCanvas", &Self::m_TownLevelUpCanvas);
  type.Add("m_TownLevelUpCanvasGroup", &Self::m_TownLevelUpCanvasGroup);
  type.Add("m_levelUpDelay", &Self::m_levelUpDelay);
  type.Add("m_playerInfoButton", &Self::m_playerInfoButton);
  type.Add("m_TownLevelUpSummaryTID", &Self::m_TownLevelUpSummaryTID);
  type.Add("m_fillAnimationObject", &Self::m_fillAnimationObject);
  type.Add("m_defaultTownName", &Self::m_defaultTownName);
  type.Add("m_LevelTextField", &Self::m_LevelTextField);
  type.Add("m_NextLevelTextField", &Self::m_NextLevelTextField);
  type.Add("m_worldTownLevelText", &Self::m_worldTownLevelText);
  type.Add("m_regionTownLevelText", &Self::m_regionTownLevelText);
  type.Method("OpenTownRewards", &Self::OpenTownRewards);
  type.Method("OnLevelUpButtonClicked", &Self::OnLevelUpButtonClicked);
  type.Method("Animator_UpdateLevelText", &Self::Animator_UpdateLevelText);
  type.Method("Animator_UpdateLevelComplete", &Self::Animator_UpdateLevelComplete);
  type.Method("Animator_CenterNewTownLevelGraphics", &Self::Animator_CenterNewTownLevelGraphics);
  type.Method("Animator_MoveNewTownLevelGraphicsToCurrentTownLevel",
              &Self::Animator_MoveNewTownLevelGraphicsToCurrentTownLevel);
}

void TownNameAndLevel::DisplayTownName(const std::string& /*a_name*/) {
  NotBuilt("TownNameAndLevel::DisplayTownName");
}
void TownNameAndLevel::SyncDisplayToPlayerTownName() {
  NotBuilt("TownNameAndLevel::SyncDisplayToPlayerTownName");
}
void TownNameAndLevel::RefreshPlayerPvPDisplay() {
  NotBuilt("TownNameAndLevel::RefreshPlayerPvPDisplay");
}
void TownNameAndLevel::SetRankPanelActive(bool /*a_active*/) {
  NotBuilt("TownNameAndLevel::SetRankPanelActive");
}
void TownNameAndLevel::SetELOPanelActive(bool /*a_active*/) {
  NotBuilt("TownNameAndLevel::SetELOPanelActive");
}
void TownNameAndLevel::SetXPBarActive(bool /*a_active*/) {
  NotBuilt("TownNameAndLevel::SetXPBarActive");
}
void TownNameAndLevel::TurnOnNameplate(bool /*a_active*/) {
  NotBuilt("TownNameAndLevel::TurnOnNameplate");
}
void TownNameAndLevel::SetRank(int32_t /*a_rank*/) {
  NotBuilt("TownNameAndLevel::SetRank");
}
void TownNameAndLevel::SetRankToLocalPlayer() {
  NotBuilt("TownNameAndLevel::SetRankToLocalPlayer");
}
void TownNameAndLevel::SetElo(int32_t /*a_elo*/) {
  NotBuilt("TownNameAndLevel::SetElo");
}
void TownNameAndLevel::SetLevel(int32_t /*a_level*/) {
  NotBuilt("TownNameAndLevel::SetLevel");
}
void TownNameAndLevel::DirectUpdateLevelNumber(int32_t /*a_nLevel*/) {
  NotBuilt("TownNameAndLevel::DirectUpdateLevelNumber");
}
void TownNameAndLevel::SetLevelNumber() {
  NotBuilt("TownNameAndLevel::SetLevelNumber");
}
void TownNameAndLevel::SetPlayerLevelNumber() {
  NotBuilt("TownNameAndLevel::SetPlayerLevelNumber");
}
void TownNameAndLevel::CheckXPAndLevel() {
  NotBuilt("TownNameAndLevel::CheckXPAndLevel");
}
void TownNameAndLevel::UpdatePanel() {
  NotBuilt("TownNameAndLevel::UpdatePanel");
}
void TownNameAndLevel::UpdateXPAndLevel(const Experience::ChangedEventArgs& /*a_args*/) {
  NotBuilt("TownNameAndLevel::UpdateXPAndLevel");
}
void TownNameAndLevel::DirectUpdateXPBar(const Experience& /*a_exp*/, bool /*a_animate*/) {
  NotBuilt("TownNameAndLevel::DirectUpdateXPBar");
}
void TownNameAndLevel::DirectUpdateXPBar(int32_t /*a_expPoints*/, int32_t /*a_expLevel*/, bool /*a_animate*/) {
  NotBuilt("TownNameAndLevel::DirectUpdateXPBar");
}
void TownNameAndLevel::ShowDelayedXPUpdates(int32_t /*a_amount*/, bool /*a_animate*/) {
  NotBuilt("TownNameAndLevel::ShowDelayedXPUpdates");
}
void TownNameAndLevel::ShowDelayedXPUpdates(bool /*a_emitChange*/, int32_t /*a_totalAmount*/, bool /*a_animate*/) {
  NotBuilt("TownNameAndLevel::ShowDelayedXPUpdates");
}
SceneObject* TownNameAndLevel::GetAttractionPoint() const {
  NotBuilt("TownNameAndLevel::GetAttractionPoint");
}
Vector3 TownNameAndLevel::GetXPTextPosition() const {
  NotBuilt("TownNameAndLevel::GetXPTextPosition");
}
Ref<Sprite> TownNameAndLevel::GetEloIcon() const {
  return m_eloIcon ? m_eloIcon->GetSprite() : nullptr;
}
void TownNameAndLevel::EnablePlayerInfoBtn(bool /*a_enable*/) {
  NotBuilt("TownNameAndLevel::EnablePlayerInfoBtn");
}
void TownNameAndLevel::TurnOffLevelUpButton() {
  NotBuilt("TownNameAndLevel::TurnOffLevelUpButton");
}
void TownNameAndLevel::UpdateLevelUpButton() {
  NotBuilt("TownNameAndLevel::UpdateLevelUpButton");
}
void TownNameAndLevel::Overlay(bool /*a_show*/, bool /*a_fade*/, bool /*overrideTutorial*/,
                               std::function<void()> /*a_onOverlayComplete*/) {
  NotBuilt("TownNameAndLevel::Overlay");
}
void TownNameAndLevel::HideCanvas() {
  NotBuilt("TownNameAndLevel::HideCanvas");
}
void TownNameAndLevel::SetLevelupRewards(const Ref<LootTableRewards>& /*a_rewards*/) {
  NotBuilt("TownNameAndLevel::SetLevelupRewards");
}
void TownNameAndLevel::DisplayLevelUpRewards() {
  NotBuilt("TownNameAndLevel::DisplayLevelUpRewards");
}
void TownNameAndLevel::OpenTownRewards() {
  NotBuilt("TownNameAndLevel::OpenTownRewards");
}
void TownNameAndLevel::OnLevelUpButtonClicked() {
  NotBuilt("TownNameAndLevel::OnLevelUpButtonClicked");
}
void TownNameAndLevel::Animator_UpdateLevelText() {
  NotBuilt("TownNameAndLevel::Animator_UpdateLevelText");
}
void TownNameAndLevel::Animator_UpdateLevelComplete() {
  NotBuilt("TownNameAndLevel::Animator_UpdateLevelComplete");
}
void TownNameAndLevel::Animator_CenterNewTownLevelGraphics() {
  NotBuilt("TownNameAndLevel::Animator_CenterNewTownLevelGraphics");
}
void TownNameAndLevel::Animator_MoveNewTownLevelGraphicsToCurrentTownLevel() {
  NotBuilt("TownNameAndLevel::Animator_MoveNewTownLevelGraphicsToCurrentTownLevel");
}
void TownNameAndLevel::OnEnabled() {
  NotBuilt("TownNameAndLevel::OnEnabled");
}
void TownNameAndLevel::OnDisabled() {
  NotBuilt("TownNameAndLevel::OnDisabled");
}

QORV_DESCRIBE(TownNameAnimatorFunctions) {
  type.Add("m_townNameAndLevelRef", &Self::m_townNameAndLevelRef);
  type.Method("Animator_UpdateLevelText", &Self::Animator_UpdateLevelText);
  type.Method("Animator_UpdateLevelComplete", &Self::Animator_UpdateLevelComplete);
  type.Method("Animator_CenterNewTownLevelGraphics", &Self::Animator_CenterNewTownLevelGraphics);
  type.Method("Animator_MoveNewTownLevelGraphicsToCurrentTownLevel",
              &Self::Animator_MoveNewTownLevelGraphicsToCurrentTownLevel);
}

void TownNameAnimatorFunctions::Animator_UpdateLevelText() {
  NotBuilt("TownNameAnimatorFunctions::Animator_UpdateLevelText");
}
void TownNameAnimatorFunctions::Animator_UpdateLevelComplete() {
  NotBuilt("TownNameAnimatorFunctions::Animator_UpdateLevelComplete");
}
void TownNameAnimatorFunctions::Animator_CenterNewTownLevelGraphics() {
  NotBuilt("TownNameAnimatorFunctions::Animator_CenterNewTownLevelGraphics");
}
void TownNameAnimatorFunctions::Animator_MoveNewTownLevelGraphicsToCurrentTownLevel() {
  NotBuilt("TownNameAnimatorFunctions::Animator_MoveNewTownLevelGraphicsToCurrentTownLevel");
}

}  // namespace qorv
