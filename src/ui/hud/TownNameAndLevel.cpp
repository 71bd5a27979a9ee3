#include "ui/hud/TownNameAndLevel.h"

#include <utility>

#include "client/NotBuilt.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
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
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/PvPData.h"
#include "ui/base/LoadingScreen.h"
#include "ui/base/UIUtils.h"
#include "ui/flow/FlowServices.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/hud/HUDClickBarrier.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/ranks/RankIconPanel.h"
#include "ui/widgets/QorvProgressBar.h"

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
  type.Add("m_mainXPBar", &Self::m_mainXPBar);
  type.Add("m_worldXpBar", &Self::m_worldXpBar);
  type.Add("m_regionXPBar", &Self::m_regionXPBar);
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

namespace {

bool IsHome() {
  const TownClientManager* town = TownClientManager::Instance();
  return !town || town->TownMode() == TownMode::Home;
}
bool CanLevel() {
  const PlayerData* player = PlayerData::Current();
  return player && player->Town && player->Town->XP->CanLevel();
}

}  // namespace

void TownNameAndLevel::ShowName(const std::string& a_name) {
  if (!m_TownNameTextField) return;
  const bool isDefault = a_name.empty() && m_defaultTownName;
  m_TownNameTextField->SetText(isDefault ? m_defaultTownName->ToString() : a_name);
}

Routine TownNameAndLevel::AnimateBarCR() {
  co_await While([] { return !LoadingScreen::IsHidden(); });
  UIUtils::SetTrigger(m_TownNameAnimator, std::exchange(m_triggerFullAnimation, false) ? "XPGain" : "XPGain_Minor");
}

void TownNameAndLevel::SetButtonsInteractive(bool a_interactive) {
  UIUtils::SetInteractive(m_levelUpButton, a_interactive);
  UIUtils::SetInteractive(m_townRewardsButton, a_interactive);
}

void TownNameAndLevel::DisplayTownName(const std::string& a_name) {
  ShowName(a_name);
  RefreshPlayerPvPDisplay();
}
void TownNameAndLevel::SyncDisplayToPlayerTownName() {
  if (const PlayerData* player = PlayerData::Current()) ShowName(player->Town->TownName);
}
void TownNameAndLevel::RefreshPlayerPvPDisplay() {
  if (m_rank) m_rank->InitAsLocalPlayer(true);
  const PlayerData* player = PlayerData::Current();
  if (player && player->PvP) SetElo(player->PvP->DisplayELO());
}
void TownNameAndLevel::SetRankPanelActive(bool /*a_active*/) {
  NotBuilt("TownNameAndLevel::SetRankPanelActive");
}
void TownNameAndLevel::SetELOPanelActive(bool a_active) {
  UIUtils::SetActive(m_ELOPanel, a_active);
}
void TownNameAndLevel::SetXPBarActive(bool a_active) {
  UIUtils::SetActive(m_mainXPBar, a_active);
}
void TownNameAndLevel::TurnOnNameplate(bool a_active) {
  UIUtils::SetActive(m_TownLevelUpCanvas, a_active);
  UIUtils::SetActive(m_nameBackground, a_active);
  UIUtils::SetActive(m_TownNameTextField, a_active);
}
void TownNameAndLevel::SetRank(int32_t a_rank) {
  if (m_rank) m_rank->Init(a_rank, Enums::SURVIVALREWARDBAND::NONE, -1);
}
void TownNameAndLevel::SetRankToLocalPlayer() {
  RefreshPlayerPvPDisplay();
}
void TownNameAndLevel::SetElo(int32_t a_elo) {
  UIUtils::SetMadlibArgs(m_eloText, "NUM", Value(a_elo), true);
}
void TownNameAndLevel::SetLevel(int32_t a_level) {
  for (const Ref<Label>& text : {m_LevelTextField, m_worldTownLevelText, m_regionTownLevelText}) {
    if (text) text->SetText(std::to_string(a_level));
  }
}
void TownNameAndLevel::DirectUpdateLevelNumber(int32_t a_nLevel) {
  SetLevel(a_nLevel);
}
void TownNameAndLevel::SetLevelNumber() {
  const TownInstance* town = FlowServices::Town();
  if (!town) return;
  SetLevel(town->Data->XP->Level());
  DirectUpdateXPBar(*town->Data->XP, false);
  if (IsHome()) UpdateLevelUpButton();
}
void TownNameAndLevel::SetPlayerLevelNumber() {
  const PlayerData* player = PlayerData::Current();
  if (!player) return;
  SetLevel(player->Town->XP->Level());
  DirectUpdateXPBar(*player->Town->XP, true);
}
void TownNameAndLevel::CheckXPAndLevel() {
  const TownInstance* town = FlowServices::Town();
  if (!town) return;
  DirectUpdateXPBar(*town->Data->XP, true);
  SetLevel(town->Data->XP->Level());
  if (IsHome() && LoadingScreen::IsHidden()) UpdateLevelUpButton();
}
void TownNameAndLevel::UpdatePanel() {
  const QorvSimClient* client = QorvSimClient::Instance();
  if (client && client->GameInitialized) CheckXPAndLevel();
}
void TownNameAndLevel::UpdateXPAndLevel(const Experience::ChangedEventArgs& a_args) {
  m_nextLevelNum = a_args.XP.Level();
  if (HUDClickBarrier::HasInstance() && HUDClickBarrier::Instance()->IsShown()) return;
  DirectUpdateXPBar(a_args.XP, false);
  SetLevel(m_nextLevelNum);
  UpdateLevelUpButton();
}
void TownNameAndLevel::DirectUpdateXPBar(const Experience& a_exp, bool a_animate) {
  DirectUpdateXPBar(a_exp.Points(), a_exp.Level(), a_animate);
}
void TownNameAndLevel::DirectUpdateXPBar(int32_t a_expPoints, int32_t a_expLevel, bool a_animate) {
  if (m_mainXPBar && (a_expPoints != m_lastSeenXPPoints || m_townLevelUpBegun)) {
    m_lastSeenXPPoints = a_expPoints;
    m_lastSeenXPLevel = a_expLevel;
    if (a_animate) Start(AnimateBarCR());
    // Above level 1 it shows the points within the level.
    const int32_t from = a_expLevel > 1 ? Experience::RequiredPoints(a_expLevel) : 0;
    const int32_t to = Experience::RequiredPoints(a_expLevel + 1);
    m_mainXPBar->SetMaxxedOut(to == -1);
    if (to != -1) m_mainXPBar->UpdateProgressBar(a_expPoints - from, to - from, false);
    for (const Ref<QorvProgressBar>& copy : {m_worldXpBar, m_regionXPBar}) {
      if (copy) copy->CopyProgressBar(*m_mainXPBar);
    }
  }
  if (!m_townLevelUpBegun) UIUtils::SetBool(m_TownNameAnimator, "CanLevel", CanLevel());
}
void TownNameAndLevel::ShowDelayedXPUpdates(int32_t /*a_amount*/, bool /*a_animate*/) {
  NotBuilt("TownNameAndLevel::ShowDelayedXPUpdates");
}
void TownNameAndLevel::ShowDelayedXPUpdates(bool /*a_emitChange*/, int32_t /*a_totalAmount*/, bool /*a_animate*/) {
  NotBuilt("TownNameAndLevel::ShowDelayedXPUpdates");
}
SceneObject* TownNameAndLevel::GetAttractionPoint() const {
  return m_mainXPBar ? &m_mainXPBar->Owner() : nullptr;
}
Vector3 TownNameAndLevel::GetXPTextPosition() const {
  return m_mainXPBar ? m_mainXPBar->Owner().Position() : Vector3();
}
Ref<Sprite> TownNameAndLevel::GetEloIcon() const {
  return m_eloIcon ? m_eloIcon->GetSprite() : nullptr;
}
void TownNameAndLevel::EnablePlayerInfoBtn(bool a_enable) {
  UIUtils::SetEnabled(m_playerInfoButton, a_enable);
}
void TownNameAndLevel::TurnOffLevelUpButton() {
  UIUtils::SetBool(m_LevelUpButtonAnimator, "CanUpgrade", false);
}
void TownNameAndLevel::UpdateLevelUpButton() {
  const bool isAvailable = LoadingScreen::IsHidden() && CanLevel();
  UIUtils::SetBool(m_LevelUpButtonAnimator, "CanUpgrade", isAvailable);
  UIUtils::SetActive(m_fillAnimationObject, isAvailable);
  if (!m_townLevelUpBegun) UIUtils::SetBool(m_TownNameAnimator, "CanLevel", CanLevel());
  if (m_previousCanLevel && isAvailable && FlowServices::IsMapOpen()) {
    UIUtils::SetTrigger(m_LevelUpButtonAnimator, "SkipUpgradeAnimation");
  }
  m_previousCanLevel = isAvailable;
}
void TownNameAndLevel::Overlay(bool a_show, bool a_fade, bool /*overrideTutorial*/,
                               std::function<void()> a_onOverlayComplete) {
  const QorvUICentralizer* flow = QorvUICentralizer::HasInstance() ? QorvUICentralizer::Instance() : nullptr;
  WorldRegionTownNameHUDUI* bar = FlowServices::TopBar();
  if (!flow || flow->IsLoading() || !bar) return;
  if (a_show) {
    SetButtonsInteractive(false);
    bar->OverlayCanvas(m_TownLevelUpCanvas.Get(), m_TownLevelUpCanvasGroup.Get(), true, a_fade,
                       std::move(a_onOverlayComplete));
    return;
  }
  const auto complete = [self = Ref<TownNameAndLevel>(this), a_onOverlayComplete] {
    if (self) self->SetButtonsInteractive(true);
    if (a_onOverlayComplete) a_onOverlayComplete();
  };
  bar->OverlayCanvas(m_TownLevelUpCanvas.Get(), m_TownLevelUpCanvasGroup.Get(), false, a_fade, complete);
}
void TownNameAndLevel::HideCanvas() {
  UIUtils::SetActive(m_TownLevelUpCanvas, false);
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
  UpdateLevelUpButton();
}
void TownNameAndLevel::OnDisabled() {}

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
