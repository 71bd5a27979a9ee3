#include "ui/hud/TownNameAndLevel.h"

#include <algorithm>
#include <utility>

#include "analytics/events/QorvAnalytics.h"
#include "assets/AssetCacher.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/text/MarkUp.h"
#include "engine/view/Sprite.h"
#include "foundation/logging/Guarded.h"
#include "foundation/text/Numbers.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizedText.h"
#include "platform/tasks/Runnable.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownDataTemplate.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/PvPData.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIPrefab.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/FadingText.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/flow/OpenScreen.h"
#include "ui/flow/StartProgress.h"
#include "ui/hud/HUDClickBarrier.h"
#include "ui/hud/MoveToTargetController.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/offers/DMOfferUI.h"
#include "ui/ranks/RankIconPanel.h"
#include "ui/ranks/RankRewardsDetailsUI.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/safes/SafeOpenUI.h"
#include "ui/town/TownLevelUpDetailsUI.h"
#include "ui/widgets/QorvProgressBar.h"

namespace qorv {

QORV_DESCRIBE(TownNameAndLevel) {
  QORV_FIELDS(m_TownNameAnimator, m_TownNameTextField, m_NextLevelMoveController, m_nameBackground, m_rank, m_eloText,
              m_eloIcon, m_additionParent, m_additionTemplateTID, m_ELOPanel, m_townRewardsButton, m_levelUpButton,
              m_LevelUpButtonAnimator, m_TownLevelUpCanvas, m_TownLevelUpCanvasGroup, m_levelUpDelay,
              m_playerInfoButton, m_TownLevelUpSummaryTID, m_fillAnimationObject, m_defaultTownName, m_mainXPBar,
              m_worldXpBar, m_regionXPBar, m_LevelTextField, m_NextLevelTextField, m_worldTownLevelText,
              m_regionTownLevelText);
  QORV_METHODS(OpenTownRewards, OnLevelUpButtonClicked, Animator_UpdateLevelText, Animator_UpdateLevelComplete,
               Animator_CenterNewTownLevelGraphics);
  type.Method("Animator_MoveNewTownLevelGraphicsToCurrentTownLevel",
              &Self::Animator_MoveNewTownLevelGraphicsToCurrentTownLevel);
}

namespace {

bool IsHome() {
  const TownClientManager* town = TownClientManager::Instance();
  return !town || town->TownMode() == TownMode::Home;
}
bool IsBarrierShown() {
  return HUDClickBarrier::HasInstance() && HUDClickBarrier::Instance()->IsShown();
}
// Only the player's own town can level up.
bool CanLevel() {
  const PlayerData* player = PlayerData::Current();
  return IsHome() && player && player->Town && player->Town->XP->CanLevel();
}

constexpr const char* c_lateCrate = "OpenLateLevelUpCrate";

}  // namespace

void TownNameAndLevel::ShowName(const std::string& a_name) {
  if (!m_TownNameTextField) return;
  const bool isDefault = a_name.empty() && m_defaultTownName;
  m_TownNameTextField->SetText(isDefault ? m_defaultTownName->ToString() : EscapeTags(a_name));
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
void TownNameAndLevel::SetRankPanelActive(bool a_active) {
  UIUtils::SetActive(m_rank, a_active);
  if (m_rank) m_rank->ShowVictoryPoints(a_active);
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
  const TownInstance* town = Current::Town();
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
  const TownInstance* town = Current::Town();
  if (!town) return;
  DirectUpdateXPBar(*town->Data->XP, true);
  const int32_t level = town->Data->XP->Level();
  int32_t shown = 0;
  if (!m_LevelTextField || !TryParse(m_LevelTextField->Text(), shown)) {
    SetLevel(level);
  } else if (shown != level) {
    m_nextLevelNum = level;
    AnimateNextLevel();
  }
  if (IsHome() && LoadingScreen::IsHidden()) UpdateLevelUpButton();
}
void TownNameAndLevel::UpdatePanel() {
  if (QorvSimClient::Get().GameInitialized) CheckXPAndLevel();
}
void TownNameAndLevel::UpdateXPAndLevel(const Experience::ChangedEventArgs& a_args) {
  if (a_args.OldXP.Level() != a_args.XP.Level()) m_townLeveledUp = true;
  m_newExperience = New<Experience>(a_args.XP);
  m_nextLevelNum = a_args.XP.Level();
  if (IsBarrierShown()) {  // wait until the popups are closed
    HUDClickBarrier::Get().del_OnScreenHidden.Remove(this, &TownNameAndLevel::CatchUp);
    HUDClickBarrier::Get().del_OnScreenHidden.Add(this, &TownNameAndLevel::CatchUp);
    return;
  }
  ShowNewExperience(0, false);
  UpdateLevelUpButton();
}
void TownNameAndLevel::CatchUp() {
  HUDClickBarrier::Get().del_OnScreenHidden.Remove(this, &TownNameAndLevel::CatchUp);
  const PlayerData* player = PlayerData::Current();
  if (!player || !IsHome()) return;
  DirectUpdateXPBar(*player->Town->XP, true);
  UpdateLevelUpButton();
}
// Displays the experience after the last change. a_gain is the amount that is displayed beside the bar.
void TownNameAndLevel::ShowNewExperience(int32_t a_gain, bool a_animate) {
  if (m_newExperience) {
    EmitXPChange(a_gain);
    m_triggerFullAnimation = a_gain > 0;
    DirectUpdateXPBar(*m_newExperience, a_animate);
  }
  OnLevelUp();
}
void TownNameAndLevel::EmitXPChange(int32_t a_amt) {
  if (a_amt < 1 || m_additionTemplateTID == 0 || !m_additionParent) return;
  auto* text = AssetCacher::Get().InstantiateComponent<FadingText>(m_additionTemplateTID, m_additionParent.Get());
  if (text) text->SetIntValue(a_amt, true);
}
void TownNameAndLevel::DirectUpdateXPBar(const Experience& a_exp, bool a_animate) {
  DirectUpdateXPBar(a_exp.Points(), a_exp.Level(), a_animate);
}
void TownNameAndLevel::DirectUpdateXPBar(int32_t a_expPoints, int32_t a_expLevel, bool a_animate) {
  const bool isChanged = a_expPoints != m_lastSeenXPPoints || a_expLevel != m_lastSeenXPLevel;
  if (m_mainXPBar && (isChanged || m_townLevelUpBegun)) {
    m_lastSeenXPPoints = a_expPoints;
    m_lastSeenXPLevel = a_expLevel;
    if (a_animate && Owner().Active()) Start(AnimateBarCR());
    const PlayerData* player = PlayerData::Current();
    // Above level 1, the bar displays the points since the last level.
    const int32_t from = a_expLevel > 1 && player ? player->Town->XP->CurrentLevelXP(a_expLevel) : 0;
    const int32_t to = Experience::RequiredPoints(a_expLevel + 1);
    m_mainXPBar->SetMaxxedOut(to == -1);
    if (to != -1) m_mainXPBar->UpdateProgressBar(a_expPoints - from, to - from, false);
    for (const Ref<QorvProgressBar>& copy : {m_worldXpBar, m_regionXPBar}) {
      if (!copy) continue;
      copy->CopyProgressBar(*m_mainXPBar);
      copy->SetMaxxedOut(to == -1);
    }
  }
  if (!m_townLevelUpBegun) UIUtils::SetBool(m_TownNameAnimator, "CanLevel", CanLevel());
}
void TownNameAndLevel::ShowDelayedXPUpdates(int32_t a_amount, bool a_animate) {
  if (m_newExperience) {
    const int32_t points = std::min(m_lastSeenXPPoints + a_amount, m_newExperience->Points());
    DirectUpdateXPBar(points, m_lastSeenXPLevel, a_animate);
  }
  OnLevelUp();
  UpdateLevelUpButton();
}
void TownNameAndLevel::ShowDelayedXPUpdates(bool a_emitChange, int32_t a_totalAmount, bool a_animate) {
  int32_t gain = 0;
  if (a_emitChange && m_newExperience) {
    gain = a_totalAmount != 0 ? a_totalAmount : m_newExperience->Points() - m_lastSeenXPPoints;
  }
  ShowNewExperience(gain, a_animate);
  UpdateLevelUpButton();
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
  UIUtils::SetBool(m_TownNameAnimator, "CanLevel", false);
  UIUtils::SetActive(m_fillAnimationObject, false);
  m_previousCanLevel = false;
}
void TownNameAndLevel::UpdateLevelUpButton() {
  const bool isAvailable = LoadingScreen::IsHidden() && CanLevel();
  UIUtils::SetBool(m_LevelUpButtonAnimator, "CanUpgrade", isAvailable);
  UIUtils::SetActive(m_fillAnimationObject, isAvailable);
  if (!m_townLevelUpBegun) UIUtils::SetBool(m_TownNameAnimator, "CanLevel", CanLevel());
  if (m_previousCanLevel && isAvailable && Screens::IsMapOpen()) {
    UIUtils::SetTrigger(m_LevelUpButtonAnimator, "SkipUpgradeAnimation");
  }
  m_previousCanLevel = isAvailable;
}
void TownNameAndLevel::Overlay(bool a_show, bool a_fade, bool /*overrideTutorial*/,
                               std::function<void()> a_onOverlayComplete) {
  const StartProgress* start = Screens::Startup();
  WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  if (!start || start->IsLoading() || !bar) return;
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

// --- Level-up: button, animation, summary and reward ---

void TownNameAndLevel::OnLevelUpButtonClicked() {
  const PlayerData* player = PlayerData::Current();
  if (m_townLevelUpBegun || IsBarrierShown() || !player) return;
  m_townLevelUpBegun = true;
  m_levelUpRewards = nullptr;  // not taken if a reload has closed the summary
  m_clickBlock = ClickBlock::Begin();
  Experience& experience = *player->Town->XP;
  bool isLevelled = false;  // remains false after an error, because the animation that removes the block may not start
  Guarded(this, "levelling the town up", [&] { isLevelled = experience.LevelUp(); });
  if (isLevelled) {
    const auto balance = [&](Enums::RTYPE a_type) { return player->Info->GetResourceBalance(a_type); };
    const int32_t rest = experience.Points() - Experience::RequiredPoints(experience.Level());
    QorvAnalytics::TownLevelUp(experience.Level(), balance(Enums::RTYPE::TP), balance(Enums::RTYPE::GOLD), rest,
                               balance(Enums::RTYPE::DUST));
  } else {
    m_clickBlock = {};
    m_townLevelUpBegun = false;
  }
  UIUtils::SetBool(m_LevelUpButtonAnimator, "CanUpgrade", LoadingScreen::IsHidden() && CanLevel());
}

void TownNameAndLevel::OnLevelUp() {
  if (!m_townLeveledUp || DMOfferUI::InstanceOpen()) return;
  if (!IsBarrierShown()) {
    AnimateNextLevel();
    return;
  }
  HUDClickBarrier::Get().del_OnScreenHidden.Remove(this, &TownNameAndLevel::AnimateNextLevel);
  HUDClickBarrier::Get().del_OnScreenHidden.Add(this, &TownNameAndLevel::AnimateNextLevel);
}

void TownNameAndLevel::AnimateNextLevel() {
  if (HUDClickBarrier::HasInstance()) {
    HUDClickBarrier::Instance()->del_OnScreenHidden.Remove(this, &TownNameAndLevel::AnimateNextLevel);
  }
  if (m_levelUpCR.Running()) return;  // called several times for the same level
  m_levelUpCR = Runnable::Run(LevelUpCR(this), "TownLevelUpCR");
  if (BuildingPanels* panels = Screens::Buildings()) panels->PrepareBuildingMovePanel();
}

// Also runs if the plate is hidden, or is hidden in the meantime. Then only the summary is displayed.
Routine TownNameAndLevel::LevelUpCR(Ref<TownNameAndLevel> a_self) {
  co_await Seconds(a_self->m_levelUpDelay);
  if (!a_self) co_return;
  TownNameAndLevel& self = *a_self;
  self.m_townLeveledUp = false;
  if (self.m_TownNameAnimator && self.m_TownNameAnimator->Owner().Shown()) {
    UIUtils::SetTrigger(self.m_TownNameAnimator, "LevelUp");
    UIUtils::SetBool(self.m_TownNameAnimator, "CanLevel", CanLevel());
    if (self.m_NextLevelTextField) self.m_NextLevelTextField->SetText(std::to_string(self.m_nextLevelNum));
    self.m_isAnimated = true;
    // Animator_UpdateLevelComplete() stops this routine.
    co_await While([&a_self] { return a_self && a_self->m_isAnimated; });
    if (!a_self) co_return;
  }
  self.CompleteLevelUp();
  if (!self.m_newExperience) co_return;
  self.SetLevel(self.m_newExperience->Level());
  self.DirectUpdateXPBar(*self.m_newExperience, true);
}

void TownNameAndLevel::Animator_CenterNewTownLevelGraphics() {
  ScreenRect* flying = m_NextLevelMoveController ? m_NextLevelMoveController->Owner().Rect() : nullptr;
  if (flying) flying->SetAt(Vector2());
}
void TownNameAndLevel::Animator_MoveNewTownLevelGraphicsToCurrentTownLevel() {
  if (m_NextLevelMoveController) m_NextLevelMoveController->MoveToTarget();
}
void TownNameAndLevel::Animator_UpdateLevelText() {
  if (HasNextLevel()) DirectUpdateLevelNumber(m_nextLevelNum);
}

void TownNameAndLevel::Animator_UpdateLevelComplete() {
  m_levelUpCR.Stop();
  CompleteLevelUp();
}

void TownNameAndLevel::CompleteLevelUp() {
  m_clickBlock = {};
  MainUICanvas* canvas = HasNextLevel() ? MainUICanvas::Instance() : nullptr;
  m_levelupSummary = canvas ? canvas->LoadAndInstantiateTID<TownLevelUpDetailsUI>(m_TownLevelUpSummaryTID) : nullptr;
  if (m_levelupSummary) {
    m_levelupSummary->del_summaryClosed.Add(this, &TownNameAndLevel::OnLevelUpSummaryClosed);
  } else {
    m_heldBars = {};
  }
  m_townLevelUpBegun = false;
  del_levelingComplete.Raise(m_levelupSummary.Get());
}

void TownNameAndLevel::OnLevelUpSummaryClosed(TownLevelUpDetailsUI* a_summary) {
  if (a_summary) a_summary->del_summaryClosed.Remove(this, &TownNameAndLevel::OnLevelUpSummaryClosed);
  m_levelupSummary = nullptr;
  m_heldBars = {};
}

void TownNameAndLevel::CloseLevelUpSummary() {
  if (m_levelupSummary) m_levelupSummary->CloseUI();
}

bool TownNameAndLevel::HasNextLevel() const {
  const PlayerData* player = PlayerData::Current();
  return player && player->Town->XP->Level() >= m_nextLevelNum;
}

// Called when the game changes to another account.
void TownNameAndLevel::CancelLevelUp() {
  m_levelUpCR.Stop();
  m_clickBlock = {};
  m_townLeveledUp = m_townLevelUpBegun = false;
  ForgetLateCrates();
  CloseLevelUpSummary();
}

void TownNameAndLevel::OnPlayerReloaded() {
  ForgetLateCrates();
  if (!HasNextLevel()) CloseLevelUpSummary();
}

// Cancels only the display: the rewards are in the player's record.
void TownNameAndLevel::ForgetLateCrates() {
  m_waitingOnRewards.clear();
  m_heldBars = {};
  Runnable::Cancel(c_lateCrate);
}

// The server's response may arrive before or after the summary requests the rewards, or after the summary has closed.
// Responses arrive in the order of the level-ups.
void TownNameAndLevel::SetLevelupRewards(const Ref<LootTableRewards>& a_rewards) {
  if (m_waitingOnRewards.empty()) {
    m_levelUpRewards = a_rewards;
    if (m_townLevelUpBegun || m_levelupSummary) m_heldBars = BarHold(Enums::RTYPE::NONE);
    return;
  }
  const AwaitedCrate crate = m_waitingOnRewards.front();
  m_waitingOnRewards.erase(m_waitingOnRewards.begin());
  if (crate.summary) return OpenCrate(a_rewards, crate.safe);
  const auto open = [self = Ref(this), a_rewards, safe = crate.safe] {
    if (self) self->OpenCrate(a_rewards, safe);
  };
  Runnable::Run(Screens::ShowWhenTownIsFreeCR(open), c_lateCrate);
}

void TownNameAndLevel::DisplayLevelUpRewards() {
  const PlayerData* player = PlayerData::Current();
  const TownDataTemplate* level = player ? TownDataManager::Get().FindTownData(player->Town->XP->Level()) : nullptr;
  const Ref<SafeTemplate> safe = level ? SafeManager::Find(level->m_awardedSafeID) : nullptr;
  if (!safe) return;
  if (m_levelUpRewards) {
    OpenCrate(std::exchange(m_levelUpRewards, nullptr), safe);
    m_heldBars = {};  // the crate holds the bars itself
  } else {
    m_waitingOnRewards.push_back({safe, m_levelupSummary});
  }
}

void TownNameAndLevel::OpenCrate(const Ref<LootTableRewards>& a_rewards, const Ref<SafeTemplate>& a_safe) {
  if (!a_safe->IsMeteorSafe()) {
    const int32_t band = PlayerData::Current()->PvP->CurrentBandID();
    SafeOpenUI::OpenSafeOpen(a_rewards, a_safe, nullptr, a_safe->OpenSafePrefabType, band);
    return;
  }
  auto* meteor = OpenScreen<OpenMeteorUI>(&QorvUISettings::OpenMeteorTID);
  if (meteor) meteor->Show(a_rewards, a_safe, nullptr);
  CloseLevelUpSummary();
}

// Closes the summary while the safe covers it.
void TownNameAndLevel::RewardReady(bool a_show) {
  if (a_show) CloseLevelUpSummary();
}

void TownNameAndLevel::OpenTownRewards() {
  auto* rewards = OpenScreen<RankRewardsDetailsUI>(&QorvUISettings::RankRewardsDetailsUITID);
  if (rewards) rewards->SwitchTabs(RankRewardsDetailsUI::TabType::Town, true);
}

void TownNameAndLevel::OnCreated() {
  SafeOpenUI::OnFadeInOutPeak.AddWhileRunning(this, &TownNameAndLevel::RewardReady);
}
void TownNameAndLevel::OnEnabled() {
  Start(ShowLevelUpButtonCR());
}
void TownNameAndLevel::OnDisabled() {
  m_isAnimated = false;  // the animation has stopped without resetting it
}

Routine TownNameAndLevel::ShowLevelUpButtonCR() {
  co_await While([] {
    const TownClientManager* town = TownClientManager::Instance();
    return !LoadingScreen::IsHidden() || !QorvSimClient::Get().GameInitialized || (town && town->IsLoadingTown());
  });
  UpdateLevelUpButton();
}

QORV_DESCRIBE(TownNameAnimatorFunctions) {
  QORV_FIELDS(m_townNameAndLevelRef);
  QORV_METHODS(Animator_UpdateLevelText, Animator_UpdateLevelComplete, Animator_CenterNewTownLevelGraphics);
  type.Method("Animator_MoveNewTownLevelGraphicsToCurrentTownLevel",
              &Self::Animator_MoveNewTownLevelGraphicsToCurrentTownLevel);
}

void TownNameAnimatorFunctions::Animator_UpdateLevelText() {
  if (m_townNameAndLevelRef) m_townNameAndLevelRef->Animator_UpdateLevelText();
}
void TownNameAnimatorFunctions::Animator_UpdateLevelComplete() {
  if (m_townNameAndLevelRef) m_townNameAndLevelRef->Animator_UpdateLevelComplete();
}
void TownNameAnimatorFunctions::Animator_CenterNewTownLevelGraphics() {
  if (m_townNameAndLevelRef) m_townNameAndLevelRef->Animator_CenterNewTownLevelGraphics();
}
void TownNameAnimatorFunctions::Animator_MoveNewTownLevelGraphicsToCurrentTownLevel() {
  if (m_townNameAndLevelRef) m_townNameAndLevelRef->Animator_MoveNewTownLevelGraphicsToCurrentTownLevel();
}

}  // namespace qorv
