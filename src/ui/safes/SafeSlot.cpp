#include "ui/safes/SafeSlot.h"

#include <cmath>
#include <string>

#include "client/start/QorvSimClient.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/Layout.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizedText.h"
#include "net/TimeUtility.h"
#include "simulation/economy/rewards/LootManager.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/game/SyncedTimer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/world/SurvivalRewardManager.h"
#include "store/shop/purchases/RMTPurchasePrompt.h"
#include "ui/army/RarityViews.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIRenderTextureCamera.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/hud/ResourceSettings.h"
#include "ui/missions/DailyArtifactsPanel.h"
#include "ui/offers/DMDisplayEntry.h"
#include "ui/ranks/RankIconPanel.h"
#include "ui/ranks/RankSettings.h"
#include "ui/safes/RewardToken.h"
#include "ui/safes/SafeContents.h"

namespace qorv {

QORV_DESCRIBE(SafeSlot) {
  QORV_FIELDS(m_EmptyState, m_LockedState, m_UnlockingState, m_UnlockedState, m_commonObject, m_lockedActionButton,
              m_lockedActionButtonInactiveTooltip, m_lockedButtonAnimator, m_lockedTime, m_lockedSafeIcon,
              m_lockedSelected, m_unlockPromptGO, m_unlockingButtonAnimator, m_unlockingActionButton, m_unlockingTime,
              m_unlockingSafeIcon, m_unlockingCostText, m_unlockingFillImg, m_unlockingSelected,
              m_unlockedButtonAnimator, m_unlockedActionButton, m_unlockedSafeIcon, m_SafeInfoPanel, m_safeName,
              m_safeDescription, m_safeRarity, m_infoPanelSafeIcon, m_levelGO, m_levelText, m_animator, m_commonSafeGOs,
              m_rareSafeGOs, m_epicSafeGOs, m_legendarySafeGOs, m_goldRangeText, m_dustRangeText, m_tpRangeText,
              m_numTokensText, m_extraTokensGO, m_numRareTokensText, m_numEpicTokensText, m_numLegendaryTokensText,
              m_chanceAtTokensGO, m_numRareTokensChanceAtText, m_numEpicTokensChanceAtText,
              m_numLegendaryTokensChanceAtText, m_guaranteedTokenTitleText, m_guaranteeLabel, m_detailRankIconView,
              m_dailyArtifactsPanel, m_rebuildRect, m_tokenRewardEntryTID, m_blockTokenRewardEntryTID, m_tokenParent,
              m_characterAnimator, m_purchaseIcon, m_purchaseCostText, m_rankIcons, m_rewardBandImage, m_safeLevelText,
              m_safeLevelPanel, m_glowFXObject, m_instantLT);
  QORV_FIELDS(m_guaranteedTokenIcon, m_tokensIcon, m_crystalsIcon);
  QORV_METHODS(OnContinueButton, OnCancelButton, ShowExpandedSafeInfo, StartButtonClicked, DisabledStartButtonClicked);
  type.Method("UnlockingButtonClicked", static_cast<void (Self::*)()>(&Self::UnlockingButtonClicked));
  QORV_METHODS(UnlockedButtonClicked);
}

constexpr float c_hideSeconds = 0.4f;
constexpr float c_refreshSeconds = 0.15f;

SafeSlot::SafeSlot() = default;
SafeSlot::~SafeSlot() = default;

// --- Safe data ---

qorv::SafeData* SafeSlot::SafeData() const {
  return m_data.Get();
}
LootAmountsTemplate* SafeSlot::Amounts() const {
  return m_data ? m_data->AmountsTemplate() : nullptr;
}
int32_t SafeSlot::CurrentUnlockEarlyCost() const {
  return m_data ? m_data->GetRemainingCost(TimeUtility::Server()) : 0;
}
Enums::RARITY SafeSlot::GetRarity() const {
  return m_data && m_data->Template ? m_data->Template->Rarity : Enums::RARITY::STARTER;
}
SafePrefabType SafeSlot::GetPrefabType() const {
  return m_data && m_data->Template ? m_data->Template->OpenSafePrefabType : SafePrefabType::NONE;
}

void SafeSlot::SetupSlot(int32_t a_slotNum, Ref<qorv::SafeData> a_data, SlotStatus a_status, bool a_forceShowRMT,
                         bool a_forceRefresh) {
  const bool isOther =
      m_data && a_data && (m_data->TemplateID != a_data->TemplateID || m_data->AmountID != a_data->AmountID);
  m_data = std::move(a_data);
  m_slotNum = a_slotNum;
  if (!m_data || !m_data->Template) {
    Clear(a_forceRefresh);
    return;
  }
  m_forceShowRMT = a_forceShowRMT;
  SetState(a_status, a_forceRefresh || isOther);

  SafeTemplate& kind = *m_data->Template;
  const TokenSettings& looks = GameSettings::Tokens();
  const Color tint = looks.GetRarityColorTint(kind.Rarity);
  UIUtils::SetText(m_safeDescription, kind.Description);
  if (m_safeLevelPanel) m_safeLevelPanel->SetColor(tint);
  UIUtils::SetText(m_safeRarity, looks.GetTextForRarity(kind.Rarity));
  if (m_safeRarity) m_safeRarity->SetColor(tint);
  LootAmountsTemplate* amounts = Amounts();
  const bool hasRank = amounts && (kind.IsPvPSafe() || m_slotNum >= 0);
  for (const Ref<RankIconPanel>& icon : m_rankIcons) {
    UIUtils::SetActive(icon, hasRank);
    if (hasRank && icon) icon->Init(amounts->m_level, Enums::SURVIVALREWARDBAND::NONE, -1);
  }
  ShowRarityObjects(kind.Rarity);
  if (amounts) SetupInfoPanel(kind, *amounts, false);
}

void SafeSlot::SetupSlot(Ref<CrateData> a_data, bool a_forceRefresh) {
  if (!a_data || !a_data->Template) {
    SetupSlot(c_noSlot, nullptr, SlotStatus::Empty, false, a_forceRefresh);
    return;
  }
  const LootAmountsTemplate* amounts = a_data->AmountsTemplate();
  const int32_t rank = amounts ? amounts->m_level : 1;
  for (const Ref<RankIconPanel>& icon : m_rankIcons) {
    if (icon) icon->Init(rank, Enums::SURVIVALREWARDBAND::NONE, -1);
  }
  const auto* survival = As<SurvivalCrateData>(a_data.Get());
  UIUtils::SetActive(m_rewardBandImage, survival != nullptr);
  if (m_rewardBandImage && survival) {
    m_rewardBandImage->SetColor(Color(GameSettings::Ranks().GetColorForBand(survival->RewardBand())));
  }
  SetupSlot(c_noSlot, New<qorv::SafeData>(*a_data->Template, rank), SlotStatus::Unlocked, false, a_forceRefresh);
}

void SafeSlot::Clear(bool a_forceRefresh) {
  SetState(SlotStatus::Empty, a_forceRefresh);
  m_data = nullptr;
}

// --- Slot state ---

void SafeSlot::SetState(SlotStatus a_status, bool a_forceRefresh) {
  if (a_status != m_status || a_forceRefresh) {
    const SlotStatus previous = m_status;
    switch (a_status) {
      case SlotStatus::Empty:
        m_status = a_status;
        ShowState(m_EmptyState);
        UIUtils::SetActive(m_lockedSelected, false);
        UIUtils::SetActive(m_unlockingSelected, false);
        break;
      case SlotStatus::Locked:
        if (previous == SlotStatus::Empty && m_initialStatusStateSet) AnimateAsNewSafe();
        m_status = a_status;
        ShowLocked();
        break;
      case SlotStatus::Unlocking:
        m_status = a_status;
        ShowUnlocking();
        if (!m_activeState) m_activeState = m_LockedState;
        ShowState(m_UnlockingState);
        break;
      case SlotStatus::Unlocked:
        if (previous == SlotStatus::Unlocking) OnUnlockingFinished.Raise(m_slotNum);
        m_status = a_status;
        ShowUnlocked();
        break;
      case SlotStatus::None:
        break;
    }
    if (const LootAmountsTemplate* amounts = Amounts()) SetLevelText(amounts->m_level);
  }
  m_initialStatusStateSet = true;
}

void SafeSlot::ShowState(const Ref<SceneObject>& a_state) {
  if (!a_state) return;
  for (const Ref<SceneObject>& state : {m_EmptyState, m_LockedState, m_UnlockingState, m_UnlockedState}) {
    UIUtils::SetActive(state, state == a_state);
  }
  m_activeState = a_state;
  if (m_commonObject) m_commonObject->SetParent(a_state.Get(), Keep::Local);
}

void SafeSlot::ShowIcon(const Ref<Picture>& a_image) const {
  if (!a_image || !m_data || !m_data->Template) return;
  SpriteDisplayData::UpdateImage(a_image, m_data->Template->GetIcon());
  a_image->Owner().SetLocalScale(Vector3::One);
}

static const Locksmith* PlayerLocksmith() {
  const PlayerData* player = PlayerData::Current();
  return player && player->Info ? player->Info->Locksmith.Get() : nullptr;
}
static bool CanUnlockSafe() {
  const Locksmith* locksmith = PlayerLocksmith();
  return locksmith && locksmith->CanUnlockSafe();
}

void SafeSlot::ShowLocked() {
  if (m_lockedTime) ShowTime(m_lockedTime, true);
  ShowIcon(m_lockedSafeIcon);
  ShowState(m_LockedState);
  UIUtils::SetInteractive(m_lockedActionButton, true);
  UIUtils::SetActive(m_lockedActionButtonInactiveTooltip, false);
  if (!m_forceShowRMT) return;
  ShowUnlocking();
  UIUtils::SetActive(m_UnlockingState, true);
  // While another safe is being unlocked, the start button only offers to finish that one, for a price.
  const LootAmountsTemplate* amounts = Amounts();
  const bool isInstant = amounts && amounts->m_unlockTime < 1;
  if (isInstant && PlayerLocksmith() && !CanUnlockSafe()) UIUtils::SetActive(m_LockedState, false);
}

void SafeSlot::ShowUnlocking() {
  ShowIcon(m_unlockingSafeIcon);
  if (!m_data) return;
  UpdateTimer();
  UpdateCost();
}

void SafeSlot::ShowUnlocked() {
  ShowIcon(m_unlockedSafeIcon);
  UIUtils::SetActive(m_UnlockingState, false);
  ShowState(m_UnlockedState);
  if (IsSelected()) Unselect();
}

// --- Time and price ---

void SafeSlot::ShowTime(const Ref<Label>& a_label, bool a_zeroEqualsInstant) {
  const LootAmountsTemplate* amounts = Amounts();
  TimeSpan left = TimeSpan::FromSeconds(amounts ? amounts->m_unlockTime : 0);
  if (m_data && m_data->UnlockTimer) left = m_data->UnlockTimer->GetRemainingTime();
  m_refreshAt = Clock::Real();
  // From one hour on, the text has no seconds. In the last minute, it is refreshed in every frame.
  if (left.TotalMinutes() >= 1) m_refreshAt += std::fmod(left.TotalSeconds(), left.TotalHours() >= 1 ? 60 : 1);
  if (a_zeroEqualsInstant && left.TotalSeconds() < 1) return UIUtils::SetText(a_label, m_instantLT);
  LocSettings::Current().FormatWithTime(a_label, left);
}

void SafeSlot::UpdateTimer() {
  const SyncedTimer* timer = m_data ? m_data->UnlockTimer.Get() : nullptr;
  if (timer && timer->IsComplete()) {
    if (IsSelected()) Unselect();
    SetState(SlotStatus::Unlocked, false);
    return;
  }
  if (m_unlockingTime) ShowTime(m_unlockingTime, false);
  if (m_unlockingFillImg && timer) m_unlockingFillImg->SetFillAmount(timer->GetRemainingPercentage());
}

void SafeSlot::UpdateCost() {
  if (m_unlockingCostText && m_data) m_unlockingCostText->SetText(std::to_string(CurrentUnlockEarlyCost()));
}

void SafeSlot::OnEnabled() {
  SetSelected(false);
  if (m_status == SlotStatus::Unlocking) {
    UpdateTimer();
    UpdateCost();
  } else if (m_animateAsNewWhenEnabled) {
    AnimateAsNewSafe();
  }
}

void SafeSlot::OnFrame() {
  if (m_status != SlotStatus::Unlocking || Clock::Real() < m_refreshAt) return;
  UpdateTimer();
  UpdateCost();
}

void SafeSlot::AnimateAsNewSafe() {
  if (m_lockedButtonAnimator && Owner().Shown()) {
    Start(AnimateAsNewSafeCR());
  } else {
    m_animateAsNewWhenEnabled = true;
  }
}

Routine SafeSlot::AnimateAsNewSafeCR() {
  // Stays set until the animation has started. If the slot is disabled before that, OnEnabled starts it again.
  m_animateAsNewWhenEnabled = true;
  UIUtils::SetActive(m_lockedButtonAnimator, true);
  co_await While([this] { return !m_lockedButtonAnimator->Running(); });
  UIUtils::SetActive(m_lockedButtonAnimator, false);
  if (!QorvSimClient::Get().ReadyToShow) co_await NextFrame();
  co_await While([] { return !LoadingScreen::IsHidden(); });
  UIUtils::SetActive(m_lockedButtonAnimator, true);
  UIUtils::SetTrigger(m_lockedButtonAnimator, "NewSafe");
  m_animateAsNewWhenEnabled = false;
}

// --- Possible contents ---

void SafeSlot::ShowRarityObjects(Enums::RARITY a_rarity) {
  using enum Enums::RARITY;
  const std::pair<Enums::RARITY, const std::vector<Ref<SceneObject>>*> all[] = {
      {COMMON, &m_commonSafeGOs}, {RARE, &m_rareSafeGOs}, {EPIC, &m_epicSafeGOs}, {LEGENDARY, &m_legendarySafeGOs}};
  for (const auto& [rarity, objects] : all) {
    for (const Ref<SceneObject>& object : *objects) UIUtils::SetActive(object, rarity == a_rarity);
  }
}

void SafeSlot::SetupInfoPanel(SafeTemplate& a_safeTemplate, LootAmountsTemplate& a_amounts, bool a_useSafeLevel) {
  const bool isMeteor = a_amounts.m_crystals > 0;
  if (m_safeName) {
    UIUtils::SetMadlibArgs(m_safeName, LocSettings::GENERIC_MESSAGE_MADLIB, a_safeTemplate.DisplayName, true);
    m_safeName->SetColor(GameSettings::Tokens().GetRarityColorTint(a_safeTemplate.Rarity));
  }
  SpriteDisplayData::UpdateImage(m_infoPanelSafeIcon, a_safeTemplate.GetIcon());
  UIUtils::SetActive(m_levelGO, isMeteor);
  UIUtils::SetMadlibArgs(m_levelText, LocSettings::GENERIC_NUMBER_MADLIB, a_safeTemplate.Level, true);

  bool hasTokenRows = false;
  for (const Ref<SafeTemplate::LootEntry>& entry : a_safeTemplate.LootTableIDs) {
    if (!entry || !AddTokenRow(a_safeTemplate, *entry)) continue;
    UIUtils::SetActive(m_infoPanelSafeIcon, false);
    hasTokenRows = true;
  }
  const SafeContents contents(a_safeTemplate, a_amounts);
  const QorvUISettings& texts = GameSettings::Screens();
  SafeContents::ShowUnit(m_guaranteedTokenTitleText, isMeteor, contents.total);
  if (m_guaranteedTokenIcon) m_guaranteedTokenIcon->SetSprite(isMeteor ? m_crystalsIcon : m_tokensIcon);
  UIUtils::SetText(m_guaranteeLabel, isMeteor ? texts.MeteorDetailsSafeLabel() : texts.SafeDetailsSafeLabel());
  const bool hasRank = !isMeteor && contents.total >= 1 && !hasTokenRows;
  UIUtils::SetActive(m_detailRankIconView, hasRank);
  if (hasRank && a_useSafeLevel && m_detailRankIconView) m_detailRankIconView->SetLevel(a_safeTemplate.Level);

  SafeContents::ShowRange(m_goldRangeText, a_amounts, Enums::RTYPE::GOLD, contents.gold);
  SafeContents::ShowRange(m_tpRangeText, a_amounts, Enums::RTYPE::TP, contents.tp);
  SafeContents::ShowRange(m_dustRangeText, a_amounts, Enums::RTYPE::DUST, contents.dust);
  SafeContents::ShowCount(m_numTokensText, contents.total);
  SafeContents::ShowCount(m_numRareTokensText, contents.rare);
  SafeContents::ShowCount(m_numEpicTokensText, contents.epic);
  SafeContents::ShowCount(m_numLegendaryTokensText, contents.legendary);
  UIUtils::SetActive(m_extraTokensGO, contents.rare > 0 || contents.epic > 0 || contents.legendary > 0);

  const bool hasLegendary = a_amounts.m_legendaryTokens != 0;
  const bool hasEpic = a_amounts.m_epicTokens != 0;
  SafeContents::ShowCount(m_numRareTokensChanceAtText, a_amounts.m_rareTokens, !hasEpic && !hasLegendary);
  SafeContents::ShowCount(m_numEpicTokensChanceAtText, a_amounts.m_epicTokens, !hasLegendary);
  SafeContents::ShowCount(m_numLegendaryTokensChanceAtText, a_amounts.m_legendaryTokens);
  UIUtils::SetActive(m_chanceAtTokensGO, SafeContents::IsLineShown(m_numRareTokensChanceAtText) ||
                                             SafeContents::IsLineShown(m_numEpicTokensChanceAtText) ||
                                             SafeContents::IsLineShown(m_numLegendaryTokensChanceAtText));

  const bool isOfTheDay = SafeContents::ContainsDOTWCrystals(a_safeTemplate, a_amounts);
  if (isOfTheDay && m_dailyArtifactsPanel) m_dailyArtifactsPanel->Init();
  UIUtils::SetActive(m_dailyArtifactsPanel, isOfTheDay);
  if (m_rebuildRect) Start(RebuildCR());
}

bool SafeSlot::AddTokenRow(const SafeTemplate& a_safe, const SafeTemplate::LootEntry& a_entry) {
  if (!m_tokenParent) return false;  // keeps the safe's own icon
  if (const RewardToken token(a_safe, a_entry); token) {
    if (auto* row = token.AddRow(m_tokenRewardEntryTID, m_tokenParent.Get())) row->SetItemNameActive(false);
    return true;
  }
  if (!RewardToken::IsBlock(a_entry)) return false;
  auto* block = RewardToken::AddBlock(a_entry, m_blockTokenRewardEntryTID, m_tokenParent.Get(), TokenSize::Medium);
  if (block) block->SetItemNameActive(false);
  return block;
}

Routine SafeSlot::RebuildCR() {
  co_await NextFrame();
  co_await NextFrame();
  Layout::RebuildNow(m_rebuildRect->MakeRect());
}

void SafeSlot::SetBand(Enums::SURVIVALREWARDBAND a_band) {
  for (const Ref<RankIconPanel>& icon : m_rankIcons) icon->SetBand(a_band);
}
void SafeSlot::AdoptPlayerBand() {
  for (const Ref<RankIconPanel>& icon : m_rankIcons) icon->AdoptPlayerBand();
}
void SafeSlot::SetLevelText(int32_t a_level) {
  for (const Ref<RankIconPanel>& icon : m_rankIcons) icon->Init(a_level, Enums::SURVIVALREWARDBAND::NONE, -1);
  if (m_safeLevelText) m_safeLevelText->SetText(std::to_string(a_level));
}
void SafeSlot::SetInteractable(bool a_interactable) {
  if (m_UnlockedState) UIUtils::SetInteractive(m_UnlockedState->GetInChildren<Button>(true), a_interactable);
}
void SafeSlot::ShowGlowFX(bool a_show) {
  UIUtils::SetActive(m_glowFXObject, a_show);
}
void SafeSlot::UpdatePurchaseButtonImage(Enums::RTYPE a_type) {
  if (a_type != Enums::RTYPE::NONE) {
    UpdatePurchaseButtonImage(GameSettings::Resources().GetResourceIcon(a_type, true));
  }
}
void SafeSlot::UpdatePurchaseButtonImage(int32_t a_spriteTID) {
  SpriteDisplayData::UpdateImage(m_purchaseIcon, a_spriteTID);
}
void SafeSlot::UpdatePurchaseButtonText(int32_t a_cost) {
  UIUtils::SetMadlibArgs(m_purchaseCostText, LocSettings::GENERIC_NUMBER_MADLIB, a_cost, true);
}

void SafeSlot::SetButtonCallbackActions(std::function<void()> a_onContinue, std::function<void()> a_onCancel) {
  m_onContinueButton = std::move(a_onContinue);
  m_onCancelButton = std::move(a_onCancel);
}
void SafeSlot::OnContinueButton() {
  if (m_onContinueButton) m_onContinueButton();
}
void SafeSlot::OnCancelButton() {
  if (m_onCancelButton) m_onCancelButton();
}

// --- Selection and info panel ---

void SafeSlot::SetSelected(bool a_selected) {
  if (m_status != SlotStatus::Unlocking && m_status != SlotStatus::Locked) return;
  UIUtils::SetActive(m_lockedSelected, a_selected);
  UIUtils::SetActive(m_unlockingSelected, a_selected);
  if (m_status == SlotStatus::Locked) ShowUnlockPrompt(!a_selected);
}

void SafeSlot::ShowUnlockPrompt(bool a_show) {
  if (m_status == SlotStatus::Locked) UIUtils::SetActive(m_unlockPromptGO, a_show && CanUnlockSafe());
}

bool SafeSlot::IsSelected() const {
  const auto isSeen = [](const Ref<SceneObject>& a_marker) { return a_marker && a_marker->Shown(); };
  return isSeen(m_lockedSelected) || isSeen(m_unlockingSelected);
}

static void ShowMascot(bool a_show, float a_delay) {
  if (!UIRenderTextureCamera::HasInstance()) return;
  UIRenderTextureCamera::Instance()->ShowDidi(a_show, a_delay, false, false);
}

void SafeSlot::Unselect() {
  if (m_SafeInfoPanel) {
    m_SafeInfoPanel->Hide();
    ShowMascot(false, 1);
  }
  OnSafeSelected.Raise(-1);
}

void SafeSlot::Hide() {
  SetSelected(false);
  UIUtils::SetBool(m_animator, "Show", false);
  if (Owner().Shown()) m_disabledPanelCR = Start(DisableCR());
}

Routine SafeSlot::DisableCR() {
  co_await Seconds(c_hideSeconds);
  m_disabledPanelCR = {};
  Owner().SetActive(false);
}

void SafeSlot::ShowExpandedSafeInfo() {
  const Ref<Animator>& animator = m_status == SlotStatus::Unlocked    ? m_unlockedButtonAnimator
                                  : m_status == SlotStatus::Unlocking ? m_unlockingButtonAnimator
                                                                      : m_lockedButtonAnimator;
  UIUtils::SetTrigger(animator, "Bounce");
  if (!m_SafeInfoPanel || IsSelected()) return;
  if (m_status == SlotStatus::Empty) {
    Unselect();
    return;
  }
  SafeSlot& panel = *m_SafeInfoPanel;
  if (panel.m_disabledPanelCR.Running()) panel.Owner().SetActive(false);  // Hide has not finished yet
  panel.OnBtnClicked = OnBtnClicked;
  panel.OnDisabledBtnClicked = OnDisabledBtnClicked;
  if (!panel.Owner().Active()) {
    ShowPanel();
    if (panel.m_characterAnimator) Start(PlayCharacterCR(panel.m_characterAnimator));
    ShowMascot(true, 0);
    UpdateInfoSafeView();
  } else if (panel.m_slotNum != m_slotNum) {
    UIUtils::SetTrigger(panel.m_animator, "Refresh");
    Start(RefreshPanelCR());
  }
  OnSafeSelected.Raise(m_slotNum);
  ShowUnlockPrompt(false);
}

void SafeSlot::ShowPanel() {
  m_SafeInfoPanel->m_disabledPanelCR.Stop();
  UIUtils::SetActive(m_SafeInfoPanel, true);
  UIUtils::SetBool(m_SafeInfoPanel->m_animator, "Show", true);
}

Routine SafeSlot::PlayCharacterCR(Ref<Animator> a_character) {
  co_await While([&] { return !a_character->Running(); });
  UIUtils::Play(a_character, "InspectIdle");
}

Routine SafeSlot::RefreshPanelCR() {
  co_await Seconds(c_refreshSeconds);
  if (IsSelected()) UpdateInfoSafeView();  // the player may have tapped another safe in the meantime
}

void SafeSlot::UpdateInfoSafeView() {
  if (!m_SafeInfoPanel) return;
  m_SafeInfoPanel->Clear(false);
  m_SafeInfoPanel->SetupSlot(m_slotNum, m_data, m_status, true, false);
}

void SafeSlot::RefreshExpandedSafeInfo() {
  if (!m_SafeInfoPanel || !m_SafeInfoPanel->Owner().Shown()) return;
  UpdateInfoSafeView();
  m_SafeInfoPanel->OnBtnClicked = OnBtnClicked;
  m_SafeInfoPanel->OnDisabledBtnClicked = OnDisabledBtnClicked;
  ShowPanel();
}

// --- Buttons ---

void SafeSlot::StartButtonClicked() {
  if (m_slotNum == c_noSlot || m_status == SlotStatus::Unlocking) return;
  CanUnlockSafe() ? OnBtnClicked.Raise(m_slotNum) : OnDisabledBtnClicked.Raise(m_slotNum);
}

void SafeSlot::DisabledStartButtonClicked() {
  OnDisabledBtnClicked.Raise(m_slotNum);
}

void SafeSlot::UnlockingButtonClicked(bool a_bypassAutoUnlock) {
  if (m_slotNum == c_noSlot || !OnBtnClicked.Has()) return;
  const LootAmountsTemplate* amounts = Amounts();
  const bool isInstant = amounts && amounts->m_unlockTime < 1;
  if (m_status == SlotStatus::Locked && !isInstant && !CanUnlockSafe()) return OnDisabledBtnClicked.Raise(m_slotNum);
  // Without enough TP, only opens the shop. Unlocking cannot be undone and would keep other safes waiting.
  if (m_status == SlotStatus::Locked && CanUnlockSafe()) {
    const int32_t price = CurrentUnlockEarlyCost();
    if (PlayerData::Current()->Info->GetResourceBalance(Enums::RTYPE::TP) < price) {
      return RMTPurchasePrompt::QueryPurchaseNormal(Enums::RTYPE::TP, price, "UnlockSafe", nullptr, nullptr);
    }
  }
  OnBtnClicked.Raise(m_slotNum);
  // LocksmithPanel has already updated m_status of the slot in the row, but not that of the info panel.
  const bool hasSafe = m_status != SlotStatus::Empty && m_status != SlotStatus::None;
  if (m_status == SlotStatus::Locked) OnBtnClicked.Raise(m_slotNum);
  if (hasSafe && !a_bypassAutoUnlock) OnBtnClicked.Raise(m_slotNum);
}

void SafeSlot::UnlockedButtonClicked() {
  if (m_slotNum == c_noSlot) return;
  if (IsSelected()) Unselect();
  OnBtnClicked.Raise(m_slotNum);
}

}  // namespace qorv
