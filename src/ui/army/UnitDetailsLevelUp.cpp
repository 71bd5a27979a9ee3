// Part of UnitDetailsUI: levelling up a unit or tower.
#include <algorithm>
#include <cmath>

#include "assets/AssetCacher.h"
#include "client/sound/SoundGroup.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Button.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/logging/Guarded.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "localisation/MadlibBlock.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/TownActions.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/economy/progression/LevelInfoManager.h"
#include "simulation/economy/safes/DMBoosterManager.h"
#include "simulation/economy/safes/PayThroughManager.h"
#include "simulation/game/Current.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/town/LevelPayment.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "store/shop/purchases/RMTPurchasePrompt.h"
#include "ui/army/ArmyToken.h"
#include "ui/army/ArsenalUI.h"
#include "ui/army/InspectionUpgradeUI.h"
#include "ui/army/StatFigures.h"
#include "ui/army/UnitDetailsStatEntryList.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/army/XPViewUI.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIRenderTextureCamera.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/hud/OverlayResourceBars.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/ResourceSettings.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

// --- Token bar ---

// Displays the number of tokens out of those that the next level requires or, at the last level, out of the largest
// number that can be held (STARTER has no such limit). Updates the bar of InspectionUpgradeUI, too.
void UnitDetailsUI::ShowTokenCount(int32_t a_held, int32_t a_needed) {
  int32_t maximum = a_needed > 0 ? a_needed : a_held;
  if (a_needed < 1 && m_currentRarity <= Enums::RARITY::STARTER) {
    LocSettings::Current().SetAsNumberText(m_tokensProgressBarText, a_held, false);
  } else {
    const RarityInfoTemplate* info = a_needed < 1 ? LevelInfoManager::Get().GetInfoForRarity(m_currentRarity) : nullptr;
    if (info) maximum = info->m_overflowAmount;
    LocSettings::Current().SetAsNumberOutOfNumber(m_tokensProgressBarText, a_held, maximum);
  }
  if (!m_inspectionUpgradeUI) return;
  m_inspectionUpgradeUI->SetBarData(a_held, maximum, m_tokensProgressBarFill->FillAmount(),
                                    m_tokensProgressBarFill->GetColor());
}

void UnitDetailsUI::StartTokenBar(float a_duration, bool a_updateButton, float a_delay) {
  if (!m_tokensProgressBarText) return;
  const ArmyToken shown = Displayed();
  Start(UpdateUpgradeStatus(shown.Held(), shown.Needed(), a_duration, a_updateButton, a_delay));
}

Routine UnitDetailsUI::UpdateUpgradeStatus(int32_t a_currentTokens, int32_t a_tokensNeededForNextLevel,
                                           float a_duration, bool a_updateButton, float a_delay) {
  const QorvUISettings& settings = GameSettings::Screens();
  ShowTokenCount(a_currentTokens, a_tokensNeededForNextLevel);
  if (a_delay > 0) co_await Seconds(a_delay);
  if (a_updateButton) UpdateUpgradeButton(a_currentTokens, a_tokensNeededForNextLevel);

  const bool isLast = a_tokensNeededForNextLevel < 1;
  const double begin = Clock::Game();
  const float startFill = m_tokensProgressBarFill->FillAmount();
  const float endFill =
      isLast ? 1 : static_cast<float>(a_currentTokens) / static_cast<float>(a_tokensNeededForNextLevel);
  for (float progress = 0; progress < 1;) {
    const bool jumps = xpNeedsInitialSet || a_duration <= 0;
    progress = jumps ? 1 : std::min(1.0f, static_cast<float>(Clock::Game() - begin) / a_duration);
    const float fill = isLast ? 1 : startFill + (endFill - startFill) * progress;
    m_tokensProgressBarFill->SetFillAmount(fill);
    m_tokensProgressBarFill->SetColor(Color(isLast     ? settings.XPBarMaxedColor()
                                            : fill < 1 ? settings.XPBarNormalColor()
                                                       : settings.XPBarFullColor()));
    ShowTokenCount(a_currentTokens, a_tokensNeededForNextLevel);
    co_await NextFrame();
  }
  xpNeedsInitialSet = false;
}

// --- Level-up button ---

void UnitDetailsUI::UpdateUpgradeButton(int32_t a_held, int32_t a_needed) {
  if (!m_upgradeBtn) return;
  const ArmyToken shown = Displayed();
  const bool hasNextLevel = a_needed != 0;
  int32_t cost = -1;
  if (hasNextLevel) {
    cost = shown.IsOwned() ? shown.Price() : 999999;
    UIUtils::SetMadlibArgs(m_upgradeCostText, LocSettings::GENERIC_NUMBER_MADLIB, cost, true);
  }
  const bool canRise = cost >= 0;
  m_upgradeButtonInteractive = canRise && a_held / a_needed >= 1;
  UIUtils::SetActive(m_upgradeCostText, canRise);
  UIUtils::SetActive(m_currencyGO, canRise);
  UIUtils::SetActive(m_maxLevelPanel, !canRise);
  UIUtils::SetActive(m_upgradePanel, canRise);
  UIUtils::SetInteractive(m_xpIncreaseTooltip, canRise);
  if (m_xpView) m_xpView->SetEnabled(canRise);
  if (hasNextLevel) {
    UIUtils::SetActive(m_upgradeBtnText, canRise);
    UIUtils::SetActive(m_nextLevelPreviewToggle, canRise);
  }

  UIUtils::SetActive(m_upgradeBtn, true);
  if (m_allowTownXPUpdate && m_xpView && shown.IsOwned()) {
    m_xpView->SetEnabled((shown.IsUnit() ? shown.Price() : shown.Needed()) > 0);
  }
  SpriteDisplayData::UpdateImage(m_upgradeImage, GameSettings::Resources().GetResourceIcon(RTYPE::GOLD, true));
  BuildStats();
  // Uses the state of the button before it is updated below.
  UIUtils::SetActive(m_cannotUpgradeTooltipGO, m_upgradeBtn->Owner().Active() && !m_upgradeBtn->Interactive());
  UIUtils::SetInteractive(m_showUpgradeInfoBtn, true);
  UIUtils::SetInteractive(m_hideUpgradeInfoBtn, true);
  if (!m_processingUpgrade) UIUtils::SetInteractive(m_upgradeBtn, m_upgradeButtonInteractive);
}

void UnitDetailsUI::ClickedDisabledLevelUpButton() {
  if (m_processingUpgrade) return;
  HUDFloatyTxt::EmitFloatyTextFromObject(m_needMoreTokensTooltip, &m_upgradeBtn->Owner(), {}, 2,
                                         HUDFloatyTxt::MsgType::GENERIC_LIMITER);
}

// --- Requesting a level-up ---

void UnitDetailsUI::ClickedLevelupAccept() {
  if (!m_inspectionUpgradeUI && m_inspectionUpgradeTID != 0) {
    m_inspectionUpgradeUI =
        AssetCacher::Get().InstantiateComponent<InspectionUpgradeUI>(m_inspectionUpgradeTID, &Owner());
    UIUtils::SetActive(m_inspectionUpgradeUI, false);
  }
  if (m_inspectionUpgradeUI && m_tokensProgressBarText && m_tokensProgressBarFill) {
    ShowTokenCount(Displayed().Held(), Displayed().Needed());
  }
  if (m_processingUpgrade) return;
  if (m_inspectionUpgradeUI) m_inspectionUpgradeUI->SetUpgradeXp(m_xpProvidedValue);
  ClickedHideUpgradInfoButton();
  m_processingUpgrade = true;
  m_allowTownXPUpdate = false;
  UIUtils::SetInteractive(m_upgradeBtn, false);

  const ArmyToken shown = Displayed();
  if (shown.IsOwned()) {
    m_xpEarned = shown.Experience();
    // The server may already have removed the tokens that the player is donating.
    const int32_t donated = QorvGuildManager::Instance()->UnconfirmedDonationsOf(shown.TokenResourceID());
    RequestUpgrade(shown.TokensLeftAfterLevelUp() - donated, shown.Price(),
                   shown.IsUnit() ? "UnitUpgrade" : "TowerUpgrade");
  } else {
    m_processingUpgrade = false;
    LoadEquippedCrystals();
  }
}

void UnitDetailsUI::RequestUpgrade(int32_t a_tokensLeft, int32_t a_cost, const char* a_accessPoint) {
  if (m_overlayResourceBars) m_overlayResourceBars->SetAllowAdoption(false);
  if (a_tokensLeft < 0) {
    CancelUpgradeRequest();
    ClickedDisabledLevelUpButton();
    return;
  }
  const Ref<UnitDetailsUI> self = this;
  RMTPurchasePrompt::QueryPurchasePayThrough(
      RTYPE::GOLD, a_cost, true, a_accessPoint,
      [self](PayThroughTemplate& a_template, int32_t a_primary, int32_t a_secondary) {
        if (self) self->CompleteUpgrade({a_template.m_primaryResourceType, a_primary, a_secondary, &a_template});
      },
      [self](RTYPE a_type, int32_t a_paid) {
        if (self) self->CompleteUpgrade({a_type, a_paid});
      },
      [self] {
        if (self) self->CancelUpgradeRequest();
      });
}

void UnitDetailsUI::CancelUpgradeRequest() {
  if (m_overlayResourceBars) m_overlayResourceBars->SetAllowAdoption(true);
  UIUtils::SetInteractive(m_upgradeBtn, true);
  m_processingUpgrade = false;
}

// --- Applying a level-up ---

void UnitDetailsUI::CompleteUpgrade(const LevelPayment& a_payment) {
  const bool isShown = Guarded(this, "levelling up", [&] {
    if (m_citizenData) {
      CompleteUnitUpgrade(a_payment);
    } else if (m_displayingTower) {
      CompleteTowerUpgrade(a_payment);
    }
  });
  if (!isShown) CancelUpgradeRequest();  // the screen cannot be closed during a level-up
}

template <class Action>
static void SendAtOnce(const Ref<Action>& a_action, const LevelPayment& a_payment) {
  a_action->m_primaryType = a_payment.type;
  a_action->m_primarySpent = a_payment.primary;
  a_action->m_secondarySpent = a_payment.secondary;
  a_action->m_handleID = QorvUserManager::LocalPlayerHandleID();
  ServerActionManager::SendAction(a_action);
  ServerActionManager::PushActionsToVTSImmediately();
}

void UnitDetailsUI::CompleteUnitUpgrade(const LevelPayment& a_payment) {
  TownInstance* town = Current::PlayerTown();
  const CitizenData& unit = *m_citizenData;
  if (!town || !town->LevelUpCitizen(unit.TemplateID(), a_payment)) return CancelUpgradeRequest();
  const auto action = New<UpgradeCitizenAction>();
  action->m_citizenTemplateID = unit.TemplateID();
  SendAtOnce(action, a_payment);

  ShowHealthGain();
  StartTokenBar(0.5f, false, 1);
  if (UIRenderTextureCamera::HasInstance()) {
    UIRenderTextureCamera::Instance()->TriggerUnitAnimation("Celebrate", false, 0.25f);
  }
  ShowLevelUp();
}

void UnitDetailsUI::CompleteTowerUpgrade(const LevelPayment& a_payment) {
  TownInstance* town = Current::PlayerTown();
  const DefenseTowerUnitData& tower = *m_displayingTower;
  const int32_t id = tower.TowerDataTemplateID;
  if (!town || !town->LevelUpTower(id, a_payment)) return CancelUpgradeRequest();
  const auto action = New<UpgradeTowerAction>();
  action->m_towerTemplateID = id;
  SendAtOnce(action, a_payment);

  ShowHealthGain();
  if (ArsenalUI* arsenal = ArsenalUI::Instance()) {
    arsenal->AllowedToShowDMOffer(false);
    if (DMBoosterManager::Get().ContainsTokenId(id)) arsenal->StartCheckingForDMOffers();
  }
  if (UIRenderTextureCamera::HasInstance()) {
    UIRenderTextureCamera::Instance()->TriggerUnitAnimation("Celebrate", true, 0.25f);
  }
  ShowLevelUp();
  StartTokenBar(0.5f, false, 1);
}

// In percent, rounded half to even.
void UnitDetailsUI::ShowHealthGain() {
  const ArmyToken shown = Displayed();
  const auto before = static_cast<float>(shown.HealthAt(shown.Level() - 1));
  if (!m_inspectionUpgradeUI || before == 0) return;
  const float gain = (static_cast<float>(shown.HealthAt(shown.Level())) - before) / before * 100;
  const auto words = New<MadlibBlock>();
  words->AddArg(LocSettings::GENERIC_NUMBER_MADLIB, static_cast<int32_t>(std::nearbyint(gain)));
  m_inspectionUpgradeUI->SetUpgradePercentText(m_upgradePercentLT->GetStringWithFormat(*words));
}

// --- Animation ---

void UnitDetailsUI::ShowLevelUp() {
  UIUtils::ResetTrigger(m_baseAnimator, "TapToFinish");
  needsUnitUpdate = true;
  if (m_inspectionUpgradeUI) {
    InspectionUpgradeUI& panel = *m_inspectionUpgradeUI;
    panel.ResetTouchTrigger();
    const int32_t level = Displayed().Level();
    panel.SetAnimatorNames(Displayed().Name(), std::to_string(level - 1), std::to_string(level));
  }
  UIUtils::SetTrigger(m_baseAnimator, "LevelUp");
  if (m_inspectionUpgradeUI) {
    InspectionUpgradeUI& panel = *m_inspectionUpgradeUI;
    panel.SetRarity(m_currentRarity);
    panel.TintRarityGraphics(static_cast<int32_t>(m_currentRarity));
    panel.Owner().SetActive(true);
    panel.StartLevelUp();
  }
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->OverlayTownNameplate(false, true, false);
  if (ResourceHUD::HasInstance()) ResourceHUD::Instance()->OverlayAll(false, true, false);
  OnShowUpgrade.Raise(true);
}

static void MoveLast(const Ref<ScreenRect>& a_rect) {
  if (a_rect) a_rect->Owner().MoveLast();
}

void UnitDetailsUI::Animator_ShowOnlyUpgradeableStats() {
  m_onlyShowingUpgradeable = true;
  if (!m_inspectionUpgradeUI) return;
  m_statsList->EnableOnlyUpgradable(m_inspectionUpgradeUI->UpgradeStatsGridLayoutGroup().Get());
  MoveLast(m_inspectionUpgradeUI->UpgradeXpProvidedTrans());
}

void UnitDetailsUI::Animator_UpdateStatValues() {
  m_statsList->AnimateUpgrade(m_statIncreaseSounds);
}

void UnitDetailsUI::Animator_UpdateTownXP() {
  if (m_xpEarned < 1 || !m_inspectionUpgradeUI || !m_inspectionUpgradeUI->UpgradeXpProvidedText()) return;
  SceneObject& figure = m_inspectionUpgradeUI->UpgradeXpProvidedText()->Owner();
  const auto words = New<MadlibBlock>();
  words->AddArg("XP", m_xpEarned);
  HUDFloatyTxt::EmitFloatyTextFromObject(LocSettings::Current().TownXP(), &figure, {}, 1,
                                         HUDFloatyTxt::MsgType::DONT_LIMIT, words);
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) {
    bar->GenerateResourceShower(figure.Position(), RTYPE::NONE, m_xpEarned, -1, nullptr, nullptr, true);
  }
}

void UnitDetailsUI::ResetTownXPLocation() {
  m_allowTownXPUpdate = true;
  if (!m_inspectionUpgradeUI) return;
  m_inspectionUpgradeUI->ResetTownXPLocation(m_xpProvided ? m_xpProvided->Owner().Rect() : nullptr);
}

void UnitDetailsUI::Animator_TapToFinish() {
  OnShowUpgrade.Raise(false);
  UIUtils::SetTrigger(m_baseAnimator, "TapToFinish");
  if (m_inspectionUpgradeUI) m_inspectionUpgradeUI->FinishLevelUp();
  if (needsUnitUpdate) Animator_UpdateDisplay();
  if (m_inspectionUpgradeUI) MoveLast(m_inspectionUpgradeUI->UpgradeXpProvidedTrans());
}

void UnitDetailsUI::Animator_UpdateDisplay() {
  needsUnitUpdate = false;
  UpdateDisplayed();
}

void UnitDetailsUI::Animator_ShowAllStats() {
  m_onlyShowingUpgradeable = false;
  m_statsList->EnableOnlyFromSameSource(m_statsGridLayoutGroup.Get());
  m_statsList->Sort();
}

void UnitDetailsUI::Animator_LevelUpComplete() {
  LoadEquippedCrystals();
}

void UnitDetailsUI::OnUpgradeScreenComplete() {
  if (m_overlayResourceBars) {
    m_overlayResourceBars->SetAllowAdoption(true);
    m_overlayResourceBars->UpdateView();
  }
  UIUtils::SetActive(m_inspectionUpgradeUI, false);
  if (Owner().Shown()) Start(EndLevelUpCR());
  if (ArsenalUI* arsenal = ArsenalUI::Instance()) arsenal->AllowedToShowDMOffer(true);
}
Routine UnitDetailsUI::EndLevelUpCR() {
  co_await NextFrame();
  m_processingUpgrade = false;
  UIUtils::SetInteractive(m_upgradeBtn, m_upgradeButtonInteractive);
}

}  // namespace qorv
