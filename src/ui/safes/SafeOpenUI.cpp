#include "ui/safes/SafeOpenUI.h"

#include <algorithm>
#include <charconv>

#include "analytics/marketing/QSMarketingManager.h"
#include "assets/AssetCacher.h"
#include "client/input/InputManager.h"
#include "client/sound/AnimationEventSoundBehavior.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/game/SystemStatus.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIRenderTextureCamera.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/flow/FullScreenUI.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceShowerSettings.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/ranks/RankIconPanel.h"
#include "ui/safes/LootRewardInfo.h"
#include "ui/safes/OpenedSafe.h"
#include "ui/safes/SafeOpenRewardSummaryPanel.h"
#include "ui/safes/SafeOpenRewardsPanel.h"
#include "ui/widgets/UITween.h"

namespace qorv {

QORV_DESCRIBE(SafeOpenUI) {
  type.Implements<IQorvUIFocus>();
  QORV_FIELDS(m_animator, m_rewardView, m_numRewardBaseGO, m_numRewards, m_rewardValueAdded,
              m_rewardValueAddedCanvasGroup, m_rewardValueAddedStartPos, m_resourceShowerSettings,
              m_tapToContinueAnimator, m_collectRewardsPanel, m_collectRewardsPanelCG, m_summaryPanelTID,
              m_summaryPanelAnchor, m_rewardCountPanelTrans, m_positionScaleRatio, m_animationSound, m_crateNumberImage,
              m_crateNumberText, m_crateLevelGO, m_crateLevelValueText, m_cratePvPRankIcon, m_safeName,
              m_unitRenderTexture, m_safeModelData, m_scaleableSafeNode, m_safeShadow, m_safeNode, m_doorNode,
              m_lockNode, m_remainingRewardsAnimator, m_dmBages, m_dmBadgesAnchor);
  QORV_METHODS(Animator_UpdateCrateAssets, Animator_SetupNextReward, Animator_SwapCrates, Animator_OnFadeInPeak,
               Animator_OnFadeOutPeak, Animator_OnFadeOutBegin, Animator_DecrementRewardCounter,
               Animator_TriggerRewardIncrease, Animator_ClearTapForNextStepTrigger, Animator_ShowTapToContinue,
               Animator_HideTapToContinue, Animator_AllowTapToExit, Animator_DisallowTapToExit, Animator_CreateDMBadge,
               Animator_OnClick, Animator_OnExit, Animator_SwapTokenBackIcon, Animator_DMBoosterAnimComplete,
               Animator_TriggerSafeVolumeLightFX, Animator_ClearVolumeLight, Animator_ShowShadow, Animator_HideShadow,
               Animator_CreateSummaryPanel, Animator_HideSummaryPanel, Animator_TriggerSafeRevealSound,
               Animator_TriggerSafeDoorOpenSound, Animator_TriggerSafeExitSound);
}

LogSubSystem& SafeOpenUI::SubSys = LogSubSystem::Create("SafeOpenUI", LogLevel::All);

Event<bool> SafeOpenUI::OnOpened;
Event<bool> SafeOpenUI::OnFadeInOutPeak;
Event<bool> SafeOpenUI::OnFadeOutBegin;
Event<int32_t> SafeOpenUI::OnUnitDisplayed;

SafeOpenUI::SafeOpenUI() : m_safe(New<OpenedSafe>()) {}
SafeOpenUI::~SafeOpenUI() = default;

// --- Opening ---

SafeOpenUI* SafeOpenUI::Open() {
  UIManager* screens = UIManager::Instance();
  return screens ? screens->OpenUI<SafeOpenUI>(GameSettings::Screens().SafeOpenUITID()) : nullptr;
}

void SafeOpenUI::OpenSafeOpen(Ref<LootTableRewards> a_rewards, Ref<SafeTemplate> a_crate,
                              std::function<void()> a_closedCallback, PrefabType a_type, int32_t a_forcedPvPBand) {
  OpenSafeOpen(New<LootRewardInfo>(std::move(a_rewards), std::move(a_crate)), std::move(a_closedCallback), false,
               a_type, a_forcedPvPBand);
}

void SafeOpenUI::OpenSafeOpen(Ref<LootRewardInfo> a_reward, std::function<void()> a_closedCallback,
                              bool a_triggerCallbackEarly, PrefabType a_type, int32_t a_forcedPvPBand) {
  OpenSafeOpen(Rewards{std::move(a_reward)}, std::move(a_closedCallback), a_triggerCallbackEarly, a_type, false,
               a_forcedPvPBand, false, false);
}

void SafeOpenUI::OpenSafeOpen(Rewards a_rewardInfos, std::function<void()> a_closedCallback,
                              bool a_triggerCallbackEarly, PrefabType a_type, bool a_isPvE, int32_t a_forcedPvPBand,
                              bool a_noGold, bool a_skipClose) {
  // The closed callback of the current screen may open the next one, which then has to be closed as well.
  const auto isAwaited = [] {
    const auto* open = IsOpen() ? UIManager::Get().GetUI<SafeOpenUI>() : nullptr;
    return open && open->m_closedCallback;
  };
  while (isAwaited()) CloseSafeOpen();
  SafeOpenUI* screen = Open();
  if (!screen) return;
  screen->Show(std::move(a_rewardInfos), std::move(a_closedCallback), a_triggerCallbackEarly, a_type, a_isPvE,
               a_forcedPvPBand, a_noGold, a_skipClose);
}

void SafeOpenUI::OpenSafePreview(PrefabType a_type) {
  SafeOpenUI* screen = a_type == PrefabType::NONE ? nullptr : Open();
  if (!screen) return;
  screen->Owner().MoveLast();  // UIManager places it below screens of higher priority
  screen->SetupSafeView(a_type, true);
}

bool SafeOpenUI::IsPreviewOpen() {
  const SafeOpenUI* screen = IsOpen() ? UIManager::Get().GetUI<SafeOpenUI>() : nullptr;
  return screen && !screen->m_canAdvance;
}

void SafeOpenUI::CloseSafeOpen() {
  if (!UIManager::HasInstance()) return;
  const Ref<SafeOpenUI> screen = UIManager::Instance()->GetUI<SafeOpenUI>();
  // The screen is destroyed at the end of the frame. Release the resource bars now, since a shower may start before
  // that. Remove the model and raise the fade-out event now, too, since the next reveal may begin before that.
  if (screen) screen->m_heldBars = {};
  if (screen) screen->RemoveModel();
  if (screen && screen->m_isFadedIn) screen->Animator_OnFadeOutPeak();
  UIManager::Instance()->CloseUI(GameSettings::Screens().SafeOpenUITID());
  if (screen) screen->RunClosedCallback();
}

bool SafeOpenUI::IsOpen() {
  return UIManager::HasInstance() && UIManager::Instance()->IsOpen(GameSettings::Screens().SafeOpenUITID());
}

SafePrefabType SafeOpenUI::CrateFor(const LootTableRewards& a_rewards) {
  using enum Enums::RARITY;
  Enums::RARITY highest = NONE;
  for (const Ref<LootTableReward>& reward : a_rewards.Rewards) {
    if (const auto* tokens = As<UnitTokenReward>(reward.Get())) highest = std::max(highest, tokens->m_rarity);
  }
  switch (highest) {
    case COMMON:
      return PrefabType::IRON;
    case RARE:
      return PrefabType::STEEL;
    case EPIC:
      return PrefabType::BATTLE;
    case LEGENDARY:
      return PrefabType::LEGENDARY;
    default:
      return PrefabType::WOODEN;
  }
}

void SafeOpenUI::Show(Rewards a_rewardInfos, std::function<void()> a_closedCallback, bool a_triggerCallbackEarly,
                      PrefabType a_type, bool a_isPvE, int32_t a_forcedPvPBand, bool a_noGold, bool a_skipClose) {
  m_isPvE = a_isPvE;
  m_forcedPvPBand = a_forcedPvPBand;
  m_noGold = a_noGold;
  m_skipClose = a_skipClose;
  m_canAdvance = false;
  m_closedCallback = std::move(a_closedCallback);
  m_triggerCallbackEarly = a_triggerCallbackEarly;

  UIUtils::SetActive(m_remainingRewardsAnimator, true);
  Animator_HideShadow();
  UIUtils::SetActive(m_safeNode, true);
  if (m_numRewardBaseGO) m_numRewardBaseGO->SetLocalScale({1, 1, 0});
  m_reward.RemoveBadges();
  m_rewardView->ResetToOriginalState();
  UIUtils::SetActive(m_rewardView, true);
  UIUtils::SetActive(m_collectRewardsPanel, true);
  if (!m_previewed) {
    UIUtils::SetOpacity(m_collectRewardsPanelCG, 0);
    if (m_scaleableSafeNode) m_scaleableSafeNode->SetLocalScale(Vector3::Zero);
  }
  Owner().SetActive(true);
  const Ref<SceneObject> counter = m_numRewards->Owner().Parent();
  UIUtils::SetActive(counter, false);
  UIUtils::SetActive(m_crateNumberImage, false);
  UIUtils::SetActive(m_crateNumberText, false);
  UIUtils::SetActive(m_crateLevelGO, false);
  UIUtils::SetActive(m_safeName, false);
  Owner().MoveLast();
  if (!m_previewed) {
    if (a_type != PrefabType::NONE) SetupSafeView(a_type, false);
    UIUtils::SetTrigger(m_animator, "ShowRewards");
  }
  UIUtils::SetActive(m_cratePvPRankIcon, m_forcedPvPBand >= 1);
  if (m_cratePvPRankIcon && m_forcedPvPBand >= 1) {
    m_cratePvPRankIcon->Init(m_forcedPvPBand, Enums::SURVIVALREWARDBAND::NONE, -1);
  }

  if (a_rewardInfos.empty()) {
    CloseSafeOpen();
    return;
  }
  m_canAdvance = true;
  m_totalRewards = std::move(a_rewardInfos);
  m_currentRewardIndex = 0;
  UIUtils::SetActive(counter, true);
  UIUtils::SetActive(m_crateNumberImage, true);
  UIUtils::SetActive(m_crateNumberText, true);
  m_currentReward = GetNextCrate();
  Animator_UpdateCrateAssets();
}

// --- Current safe ---

void SafeOpenUI::SetupSafeView(PrefabType a_type, bool a_preview) {
  if (a_type != m_safe->Kind()) {
    m_safe->Show(a_type, m_safeModelData.Get(), {m_safeNode, m_doorNode, m_lockNode});
    if (!m_safe->Display()) return;
    if (a_preview) {
      m_rewardView->ResetToOriginalState();
      if (m_animator) m_animator->Advance(0);
      UIUtils::SetOpacity(m_collectRewardsPanelCG, 0);
      UIUtils::SetActive(m_remainingRewardsAnimator, false);
      UIUtils::SetActive(m_safeName, false);
      Animator_HideShadow();
      UIUtils::SetTrigger(m_animator, "ShowRewards");
    }
    m_previewed = true;
  }
  ShowSafeLevel();
}

void SafeOpenUI::ShowSafeLevel() {
  const SafeTemplate* crate = m_currentReward ? m_currentReward->CrateTemplate() : nullptr;
  const Ref<CrateData> data = crate ? New<CrateData>(*crate, 1) : nullptr;
  const LootAmountsTemplate* amounts = data ? data->AmountsTemplate() : nullptr;
  const bool isShown = m_isPvE && amounts && amounts->m_level != 0 && m_crateLevelValueText;
  UIUtils::SetActive(m_crateLevelGO, isShown);
  if (isShown) m_crateLevelValueText->SetText(std::to_string(amounts->m_level));
}

Ref<LootRewardInfo> SafeOpenUI::GetNextCrate() {
  if (m_totalRewards.empty()) return nullptr;
  Ref<LootRewardInfo> next = m_totalRewards.front();
  m_totalRewards.erase(m_totalRewards.begin());
  const PlayerData* player = PlayerData::Current();
  const bool hasOffers = player && player->SystemStatus && player->SystemStatus->m_dmOffersEnabled;
  if (!hasOffers && next && next->LootRewards()) {
    std::erase_if(next->LootRewards()->Rewards,
                  [](const Ref<LootTableReward>& a_reward) { return As<BoosterReward>(a_reward.Get()) != nullptr; });
  }
  return next;
}

void SafeOpenUI::SpawnNextCrate() {
  m_currentReward = GetNextCrate();
  if (m_currentReward) {
    UIUtils::SetTrigger(m_animator, "HasAnotherSafe");  // its clip calls Animator_UpdateCrateAssets
  } else {
    ExitAnimationSequence();
  }
}

void SafeOpenUI::Animator_UpdateCrateAssets() {
  m_currentRewardIndex = 0;
  const SafeTemplate* crate = m_currentReward ? m_currentReward->CrateTemplate() : nullptr;
  if (crate) SetupSafeView(crate->OpenSafePrefabType, false);
  UIUtils::SetActive(m_safeName, crate != nullptr);  // rewards from the mailbox have no safe
  if (crate) UIUtils::SetText(m_safeName, crate->DisplayName);
  if (m_crateNumberText) {
    UIUtils::SetActive(m_crateNumberImage, !m_totalRewards.empty());
    UIUtils::SetActive(m_crateNumberText, !m_totalRewards.empty());
    m_crateNumberText->SetText(std::to_string(m_totalRewards.size()));
  }
  if (crate && !m_totalRewards.empty()) SpriteDisplayData::UpdateImage(m_crateNumberImage, crate->GetSmallIcon());
  Animator_SetupNextReward();
  UIUtils::ResetTrigger(m_animator, "HasAnotherReward");  // the first reward of a safe appears without it
}

void SafeOpenUI::Animator_SwapCrates() {}

void SafeOpenUI::Animator_TriggerSafeVolumeLightFX() {
  m_safe->Pulse();
}
void SafeOpenUI::Animator_ClearVolumeLight() {
  m_safe->Clear();
}
void SafeOpenUI::Animator_ShowShadow() {
  UIUtils::SetActive(m_safeShadow, true);
}
void SafeOpenUI::Animator_HideShadow() {
  UIUtils::SetActive(m_safeShadow, false);
}

void SafeOpenUI::Animator_TriggerSafeRevealSound() {
  m_safe->Play(&SafeModelSettings::OpenSafeSounds::safeRevealed, m_animationSound.Get());
}
void SafeOpenUI::Animator_TriggerSafeDoorOpenSound() {
  m_safe->Play(&SafeModelSettings::OpenSafeSounds::safeDoorOpened, m_animationSound.Get());
}
void SafeOpenUI::Animator_TriggerSafeExitSound() {
  m_safe->Play(&SafeModelSettings::OpenSafeSounds::safeExit, m_animationSound.Get());
}

// --- Rewards ---

bool SafeOpenUI::IsSkipped(LootTableReward* a_reward) const {
  const auto* resource = As<ResourceReward>(a_reward);
  return m_noGold && resource && resource->ResourceType() == Enums::RTYPE::GOLD;
}

LootTableReward* SafeOpenUI::FindNextReward() {
  const LootTableRewards& rewards = *m_currentReward->LootRewards();
  while (IsSkipped(rewards.At(m_currentRewardIndex))) ++m_currentRewardIndex;
  return rewards.At(m_currentRewardIndex);
}

std::vector<Ref<LootTableReward>> SafeOpenUI::CoveredRewards() const {
  std::vector<Ref<LootTableReward>> covered;
  const auto add = [&](const LootTableRewards* a_rewards, int32_t a_first) {
    for (int32_t i = a_first; a_rewards && i < a_rewards->Count(); ++i) {
      if (!IsSkipped(a_rewards->At(i))) covered.emplace_back(a_rewards->At(i));
    }
  };
  add(m_currentReward->LootRewards(), m_currentRewardIndex + 1);
  for (const Ref<LootRewardInfo>& safe : m_totalRewards) add(safe ? safe->LootRewards() : nullptr, 0);
  return covered;
}

void SafeOpenUI::Animator_SetupNextReward() {
  if (!m_currentReward) return;
  if (!m_currentReward->LootRewards()) {
    SpawnNextCrate();
    return;
  }
  if (m_rewardValueAdded) {
    SceneObject& text = m_rewardValueAdded->Owner();
    UITween::Kill(&text);
    if (m_rewardValueAddedStartPos) text.SetPosition(m_rewardValueAddedStartPos->Position());
    UIUtils::SetOpacity(m_rewardValueAddedCanvasGroup, 1);
  }
  m_counterDecremented = false;
  m_rewardIncreased = false;
  m_isCardOut = false;
  UIUtils::ResetTrigger(m_animator, "TapForNextStep");

  const Ref<LootTableReward> reward = FindNextReward();
  m_numRewards->SetText(std::to_string(m_currentReward->LootRewards()->Count() - m_currentRewardIndex));
  if (!reward) {
    SpawnNextCrate();
    return;
  }
  m_reward.RemoveBadges();
  m_rewardsToAddToSummary.push_back(reward);
  if (!ShowReward(*reward)) {
    ++m_currentRewardIndex;
    Animator_SetupNextReward();
    return;
  }
  static constexpr const char* c_triggers[] = {"Starter", "Common", "Rare", "Epic", "Legendary"};
  const auto rarity = static_cast<size_t>(m_rewardView->GetRarity());
  // The animation waits for one of these triggers, so an unknown rarity must set one, too.
  UIUtils::SetTrigger(m_animator, rarity < std::size(c_triggers) ? c_triggers[rarity] : "Common");
  UIUtils::SetTrigger(m_animator, "HasAnotherReward");
  ++m_currentRewardIndex;
}

// Returns false if the reward cannot be shown.
bool SafeOpenUI::ShowReward(LootTableReward& a_reward) {
  try {
    m_reward.Show(a_reward, CoveredRewards(), *m_rewardView);
  } catch (const std::exception& error) {
    log::Final(SubSys.Error() + "A reward cannot be shown: " + LogText(error));
    return false;
  }
  if (m_rewardView->GetResourceType() == Enums::RTYPE::NONE) {
    const auto* tokens = As<UnitTokenReward>(&a_reward);
    LocSettings::Current().SetAsMultipleText(m_rewardValueAdded, tokens ? tokens->TokensSeen() : a_reward.Amount);
  } else {
    LocSettings::Current().SetAsNumberText(m_rewardValueAdded, a_reward.Amount, true);
  }
  if (As<BoosterReward>(&a_reward)) {
    m_dmBoosterAnimComplete = false;
    m_dmBoosterShown = true;
  }
  m_reward.ShowModel(m_unitRenderTexture);
  if (const auto* citizen = As<CitizenTokenReward>(&a_reward)) {
    OnUnitDisplayed.Raise(citizen->CitizenTemplateId());
  } else if (const auto* tower = As<DefenseTowerTokenReward>(&a_reward)) {
    OnUnitDisplayed.Raise(tower->TowerDataTemplateId);
  }
  UIUtils::SetBool(m_animator, "DM", m_reward.IsBooster());
  UIUtils::SetBool(m_animator, "NewUnit", m_reward.IsNewUnit());
  return true;
}

// A tap may call this and Animator_TriggerRewardIncrease before the animation does.
void SafeOpenUI::Animator_DecrementRewardCounter() {
  if (std::exchange(m_counterDecremented, true)) return;
  int32_t left = 0;
  const std::string& text = m_numRewards->Text();
  std::from_chars(text.data(), text.data() + text.size(), left);
  m_numRewards->SetText(std::to_string(std::max(0, left - 1)));
  SetNextTokenRarity();
}

// The counter of the remaining rewards shows the rarity of the next one.
void SafeOpenUI::SetNextTokenRarity() {
  const LootTableRewards* rewards = m_currentReward ? m_currentReward->LootRewards() : nullptr;
  const auto* tokens = rewards ? As<UnitTokenReward>(rewards->At(m_currentRewardIndex)) : nullptr;
  if (!tokens) return;
  UIUtils::SetInteger(m_remainingRewardsAnimator, REMAINING_REWARDS_NEXT_TOKEN_RARITY_INT_NAME,
                      static_cast<int32_t>(tokens->m_rarity));
  UIUtils::SetTrigger(m_remainingRewardsAnimator, REMAINING_REWARDS_NEXT_TOKEN_TRIGGER_NAME);
}

void SafeOpenUI::Animator_TriggerRewardIncrease() {
  if (std::exchange(m_rewardIncreased, true)) return;
  if (Owner().Shown()) Start(TriggerRewardIncreaseWhenReady());
}

Routine SafeOpenUI::TriggerRewardIncreaseWhenReady() {
  co_await While([this] { return !m_rewardView->Owner().Shown(); });
  m_reward.Count(m_resourceShowerSettings.Get());
}

void SafeOpenUI::Animator_SwapTokenBackIcon() {
  if (m_rewardView) m_rewardView->Animator_SwapTokenBackIcon();
}

void SafeOpenUI::Animator_DMBoosterAnimComplete() {
  m_dmBoosterAnimComplete = true;
}

void SafeOpenUI::Animator_CreateDMBadge(int32_t a_index) {
  m_reward.AddBadge(static_cast<size_t>(a_index), m_dmBages, m_dmBadgesAnchor.Get());
}

// --- Taps ---

void SafeOpenUI::CloseUI(bool /*a_force*/) {
  Animator_OnClick();
}

void SafeOpenUI::Animator_OnClick() {
  if (m_isExitingReward && m_currentReward) {
    m_rewardView->AnimateAway();
    m_isExitingReward = false;
    Animator_SetupNextReward();
    return;
  }
  if (!m_canAdvance || (m_summaryShown && !m_isCardOut)) return;
  const Ref<SafeOpenUI> self = this;
  const LootTableRewards* rewards = m_currentReward ? m_currentReward->LootRewards() : nullptr;
  const bool hasMore = rewards && m_currentRewardIndex != rewards->Count();
  if (m_skipClose && m_summaryShown) {
    HandleSkipClose();
  } else if (m_dmBoosterShown && !hasMore && m_dmBoosterAnimComplete) {
    Animator_OnFadeOutBegin();
    m_skipClose ? HandleSkipClose() : Animator_OnExit();
  } else {
    UIUtils::SetTrigger(m_animator, "TapForNextStep");
  }
  if (!self || !m_isCardOut) return;  // closed by a callback, or no reward is visible yet

  Animator_DecrementRewardCounter();
  Animator_TriggerRewardIncrease();
  WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  if (bar) bar->CancelAllShowers();
  if (m_summaryShown) FullScreenUI::SetBackgroundVisible(true, true);
  Animator_SwapTokenBackIcon();
  const Enums::RTYPE type = m_rewardView->GetResourceType();
  if (type == Enums::RTYPE::NONE) return;
  if (ResourceBarPanel* own = m_rewardView->CurrentResourceBar()) {
    own->LockChanges(false);
    own->UpdateToBeCurrent(false);
  }
  if (bar) bar->UpdateResourceBarToBeCurrent(type, false);
}

// Called when a reward or the summary has appeared. Earlier taps were meant for the previous reward.
void SafeOpenUI::Animator_ClearTapForNextStepTrigger() {
  m_isCardOut = true;
  UIUtils::ResetTrigger(m_animator, "TapForNextStep");
}
void SafeOpenUI::Animator_ShowTapToContinue() {
  UIUtils::SetEnabled(m_tapToContinueAnimator, true);
  UIUtils::SetBool(m_tapToContinueAnimator, "Exit", false);
  UIUtils::SetTrigger(m_tapToContinueAnimator, "Start");
}
void SafeOpenUI::Animator_HideTapToContinue() {
  UIUtils::SetBool(m_tapToContinueAnimator, "Exit", true);
}
void SafeOpenUI::Animator_AllowTapToExit() {
  m_isExitingReward = true;
}
void SafeOpenUI::Animator_DisallowTapToExit() {
  m_isExitingReward = false;
}

// --- Exit ---

void SafeOpenUI::RunClosedCallback() {
  if (const std::function<void()> callback = std::exchange(m_closedCallback, nullptr)) callback();
}

void SafeOpenUI::ExitAnimationSequence() {
  m_summaryShown = true;
  UIUtils::SetTrigger(m_animator, "ExitRewardScreen");
  if (m_triggerCallbackEarly) RunClosedCallback();
}

static void AskForRating() {
  QorvSimClient::Get().RateTheGame(1);
}

void SafeOpenUI::HandleSkipClose() {
  const PrefabType type = m_safe->Kind();
  const Ref<SafeOpenUI> self = this;
  UIUtils::SetEnabled(m_animator, false);
  Animator_OnFadeOutBegin();
  if (self) Animator_OnFadeOutPeak();
  if (self) RunClosedCallback();
  if (type == PrefabType::QUEST) AskForRating();
}

void SafeOpenUI::Animator_OnExit() {
  const PrefabType type = m_safe->Kind();
  const Ref<SafeOpenUI> self = this;
  RunClosedCallback();
  if (self) {
    UIUtils::SetActive(m_crateNumberImage, false);
    UIUtils::SetActive(m_crateNumberText, false);
    const TownClientManager* town = TownClientManager::HasInstance() ? TownClientManager::Instance() : nullptr;
    if (m_summaryPanel && town && town->TownMode() == TownMode::Home) m_summaryPanel->OnExit();
  }
  if (type != PrefabType::IRON && type != PrefabType::WOODEN) AskForRating();
  if (self && !m_skipClose) Owner().SetActive(false);  // UIManager then destroys the screen
}

void SafeOpenUI::Animator_OnFadeInPeak() {
  m_isFadedIn = true;
  OnFadeInOutPeak.Raise(true);
  UIUtils::SetOpacity(m_collectRewardsPanelCG, 1);
  if (!m_safe->Display()) return;
  const float scale = m_safe->Display()->m_scale;
  if (m_scaleableSafeNode) m_scaleableSafeNode->SetLocalScale(Vector3::One * scale);
  if (m_rewardCountPanelTrans) {
    const Vector2 at = m_positionScaleRatio * ((scale - 1) * 100);
    m_rewardCountPanelTrans->SetLocalPosition({at.x, at.y, 0});
  }
}

void SafeOpenUI::Animator_OnFadeOutPeak() {
  m_isFadedIn = false;
  OnFadeInOutPeak.Raise(false);
}
void SafeOpenUI::Animator_OnFadeOutBegin() {
  if (m_summaryPanel) m_summaryPanel->FadeItemsOut();
  OnFadeOutBegin.Raise(false);
}

void SafeOpenUI::Animator_CreateSummaryPanel() {
  DestroySummaryPanel();
  if (m_rewardView) m_rewardView->StopCounting();
  m_summaryPanel = AssetCacher::Get().InstantiateComponent<SafeOpenRewardSummaryPanel>(m_summaryPanelTID,
                                                                                       m_summaryPanelAnchor.Get());
  if (m_summaryPanel) m_summaryPanel->Init(this, m_rewardsToAddToSummary);
}

void SafeOpenUI::Animator_HideSummaryPanel() {
  if (m_summaryPanel) m_summaryPanel->ExitSummary();
  Animator_HideTapToContinue();
}

void SafeOpenUI::DestroySummaryPanel() {
  if (m_summaryPanel) Destroy(&m_summaryPanel->Owner());
  m_summaryPanel = nullptr;
}

// --- Lifecycle ---

static UIRenderTextureCamera* View() {
  return UIRenderTextureCamera::HasInstance() ? UIRenderTextureCamera::Instance() : nullptr;
}

void SafeOpenUI::OnEnabled() {
  m_heldBars = BarHold(Enums::RTYPE::NONE);
  if (UIRenderTextureCamera* view = View()) view->ShowDidi(false, 0, false, false);
  if (InputManager* input = InputManager::Instance()) input->GiveFocus(this);
  OnOpened.Raise(true);
}

void SafeOpenUI::RemoveModel() {
  UIRenderTextureCamera* view = std::exchange(m_hasModel, false) ? View() : nullptr;
  if (view) view->CleanUp();
}

void SafeOpenUI::OnDisabled() {
  if (m_isFadedIn) Animator_OnFadeOutPeak();  // closed without the fade-out animation
  m_heldBars = {};
  if (InputManager* input = InputManager::Instance()) input->UIClosed(this);
  m_safe->Remove();
  m_reward.RemoveBadges();
  RemoveModel();
  const bool wasBoosterShown = m_dmBoosterShown;
  m_canAdvance = false;
  m_dmBoosterAnimComplete = false;
  m_isExitingReward = false;
  m_summaryShown = false;
  m_skipClose = false;
  m_noGold = false;
  m_dmBoosterShown = false;
  UIUtils::ResetTrigger(m_animator, "ExitRewardScreen");
  DestroySummaryPanel();
  QSMarketingManager* marketing = wasBoosterShown ? QSMarketingManager::Instance() : nullptr;
  if (marketing) marketing->CheckForDMOffers();
  OnOpened.Raise(false);
}

}  // namespace qorv
