#include "ui/events/ActiveEventEntry.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/TimeUtility.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/events/QorvEventBoosterManager.h"
#include "simulation/world/events/QorvEventComponentTemplate.h"
#include "simulation/world/events/QorvEventMarketComponentTemplate.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/events/EventMarketItemEntry.h"
#include "ui/events/LiveEvents.h"
#include "ui/events/ProgressNotificationManager.h"
#include "ui/flow/OpenScreen.h"
#include "ui/safes/RewardToken.h"
#include "ui/shop/AcceleratorPopupUI.h"

namespace qorv {

QORV_DESCRIBE(ActiveEventEntry) {
  QORV_FIELDS(m_animator, m_portrait, m_newGO, m_rewardBadge, m_baseCanvasGroup, m_showEventCurrency, m_isMainMenuView,
              m_unitTokenAttach, m_titleText, m_description, m_timeLeftText, m_detailsButton, m_bestRewardGO,
              m_BestRewardIcon, m_tokenRewardEntryTID, m_blockTokenRewardEntryTID, m_tokenRewardEntryScale,
              m_acceleratorButton, m_accelatorActivatedGO, m_shopButtonGO, m_shopButtonIcon, m_shopButtonPanelImage,
              m_shopButtonTextOutline, m_overText);
  type.Method("RevealDetails", static_cast<void (Self::*)()>(&Self::RevealDetails));
  QORV_METHODS(OnShopButtonClicked, OnArsenalButtonClicked, OnAcceleratorButtonClicked, FinishedRevealAnimation);
}

using ComponentType = QorvEventComponentData::ComponentType;

ActiveEventEntry::ActiveEventEntry() = default;
ActiveEventEntry::~ActiveEventEntry() = default;

QorvEventInstance* ActiveEventEntry::EventInstance() const {
  return m_eventInstance.Get();
}
const QorvEventTemplate* ActiveEventEntry::Content() const {
  return m_eventInstance ? m_eventInstance->Template() : nullptr;
}
static bool IsComingSoon(const QorvEventTemplate* a_content) {
  return !a_content || a_content->m_timerDisplayMode == QorvEventTemplate::TimerDisplayMode::ComingSoon;
}

QorvEventMarketComponentInstance* ActiveEventEntry::MarketComponentInstance() const {
  const QorvEventTemplate* content = Content();
  if (!content) return nullptr;
  for (const Ref<QorvEventComponentData>& part : content->m_components) {
    auto* market = LiveEvents::Find(&QorvEventData::m_activeMarketContainer, *m_eventInstance, part->m_componentID);
    if (market) return market;
  }
  return nullptr;
}
bool ActiveEventEntry::CanBuyInMarket() const {
  const QorvEventMarketComponentInstance* market = MarketComponentInstance();
  return market && market->Template() && std::ranges::any_of(market->Template()->Items, [&](const auto& a_item) {
           return EventMarketItemEntry::CanBuy(*market, *a_item);
         });
}
bool ActiveEventEntry::EventHasUnclaimedRewards() const {
  return m_eventInstance && ActiveEventsUI::EventHasUnclaimedRewards(*m_eventInstance);
}
FixedValue ActiveEventEntry::ActivityMultiplier() const {
  return m_booster && m_eventInstance && m_eventInstance->Boosted() ? m_booster->m_multiplier : FixedValue(1);
}

// --- Content ---

void ActiveEventEntry::Init(Ref<QorvEventInstance> a_instance, ActiveEventsUI* a_parentUI) {
  m_activeEventsUI = a_parentUI;
  m_eventInstance = std::move(a_instance);
  UpdateShopButtonStyle();
  RefreshView();
  RefreshBestRewardView();
}

void ActiveEventEntry::Clear() {
  m_eventInstance = nullptr;
  UIUtils::SetActive(m_shopButtonGO, false);
}

void ActiveEventEntry::RefreshView() {
  const QorvEventTemplate* content = Content();
  if (!content) return Clear();
  m_booster = QorvEventBoosterManager::Get().GetQorvEventBoosterTemplate(content->m_boosterID);
  UIUtils::SetText(m_titleText, content->TitleText);
  UIUtils::SetText(m_description, content->DescriptionText);
  SpriteDisplayData::UpdateImage(m_portrait, content->m_thumbnailTID);
  UIUtils::SetActive(m_shopButtonGO, MarketComponentInstance());
  UIUtils::SetInteractive(m_detailsButton, !IsComingSoon(content));
  UIUtils::SetActive(m_description, !IsComingSoon(content));
  UpdateTime();
  UpdateAcceleratorButton();
  if (m_showEventCurrency && m_activeEventsUI) m_activeEventsUI->Load3DModel(m_eventInstance);
}

// A booster increases the points for progress bars and the currency of markets, and opens the closed places of the
// event's map.
static bool CanGainFromBooster(const QorvEventInstance& a_event) {
  const QorvEventData* record = LiveEvents::Record();
  if (!record) return false;
  const auto isUnfinished = [](const Ref<QorvEventThermometerComponentInstance>& a_bar) {
    for (int32_t index = 0; index < a_bar->BreakpointCount(); ++index) {
      if (a_bar->GetBreakpointState(index) == RewardProgressBarInstance::BreakpointState::NotComplete) return true;
    }
    return false;
  };
  const auto hasClosedPlace = [](const Ref<QorvEventMapComponentInstance>& a_map) {
    return std::ranges::any_of(a_map->POIs(), [](const Ref<MapPOIData>& a_point) {
      return a_point->UnlockTime() && TimeUtility::Server() < a_point->UnlockTime()->AsDateTime();
    });
  };
  return std::ranges::any_of(record->m_activeThermometerContainer.FindAll(a_event), isUnfinished) ||
         std::ranges::any_of(record->m_activeMapContainer.FindAll(a_event), hasClosedPlace) ||
         !record->m_activeMarketContainer.FindAll(a_event).empty();
}

void ActiveEventEntry::UpdateAcceleratorButton() {
  const bool isBoosted = m_eventInstance && m_eventInstance->Boosted();
  const bool isRunning = m_eventInstance && !m_eventInstance->HasEventEnded();
  UIUtils::SetActive(m_accelatorActivatedGO, isBoosted);
  const bool isUseful = m_booster && !isBoosted && CanGainFromBooster(*m_eventInstance);
  UIUtils::SetActive(m_acceleratorButton, isUseful);
  UIUtils::SetInteractive(m_acceleratorButton, isRunning);
  // The popup may have been open for a while.
  if (m_acceleratorPopupUI) m_acceleratorPopupUI->SetPurchaseButtonInteractable(isRunning && isUseful);
}

void ActiveEventEntry::UpdateShopButtonStyle() {
  QorvEventMarketComponentInstance* market = m_activeEventsUI ? MarketComponentInstance() : nullptr;
  if (!market) return;
  if (m_shopButtonGO) {
    const Enums::FACTION faction = ActiveEventsUI::GetFactionFromMarketComponent(market);
    SpriteDisplayData::UpdateImage(m_shopButtonPanelImage, ActiveEventsUI::GetPanelImage(faction, false));
    SpriteDisplayData::UpdateImage(m_shopButtonIcon, ActiveEventsUI::GetCurrencyImage(faction, false));
    if (m_shopButtonTextOutline) m_shopButtonTextOutline->SetColor(ActiveEventsUI::GetOutlineColor(faction, false));
  }
  if (m_showEventCurrency) m_activeEventsUI->UpdateShopResourceBar(market, true);
}

// --- Remaining time ---

// The animator loses its parameters while it is inactive.
void ActiveEventEntry::OnEnabled() {
  UIUtils::SetBool(m_animator, IS_GRACE_PERIOD_PARAM, m_isInGracePeriod);
  UIUtils::SetBool(m_animator, IS_COMING_SOON_PARAM, !m_isInGracePeriod && IsComingSoon(Content()));
  UIUtils::SetBool(m_animator, HAS_REWARD_PARAM, m_isInGracePeriod && EventHasUnclaimedRewards());
}
void ActiveEventEntry::OnFrame() {
  UpdateTime();
}

void ActiveEventEntry::UpdateTime() {
  const QorvEventTemplate* content = Content();
  if (!content) return;
  const bool isComingSoon = IsComingSoon(content);
  UIUtils::SetBool(m_animator, IS_COMING_SOON_PARAM, isComingSoon);
  if (content->m_components.empty() && !isComingSoon) {
    LeaveGracePeriod();
    UIUtils::SetText(m_timeLeftText, LocSettings::Current().Nothing());
  } else {
    const QorvEventState state = m_eventInstance->GetEventState(TimeUtility::Server());
    if (state == QorvEventState::Inactive) {
      if (m_isMainMenuView && m_activeEventsUI) m_activeEventsUI->RemoveEvent(this);
      return;
    }
    m_timer += Clock::Step();
    if (m_timer >= 1) {
      m_timer -= std::floor(m_timer);  // updates only once after a long frame
      UpdateTimeOnceASecond(state == QorvEventState::Active);
    }
  }
  if (m_baseCanvasGroup) m_baseCanvasGroup->SetInteractive(true);
}

void ActiveEventEntry::UpdateTimeOnceASecond(bool a_isActive) {
  m_eventInstance = LiveEvents::Newest(m_eventInstance);
  UIUtils::SetActive(m_rewardBadge, EventHasUnclaimedRewards());
  if (a_isActive) {
    LeaveGracePeriod();
  } else {
    if (!std::exchange(m_isInGracePeriod, true)) RefreshView();
    UIUtils::SetBool(m_animator, HAS_REWARD_PARAM, EventHasUnclaimedRewards());  // until the player collects them
    UIUtils::SetBool(m_animator, IS_GRACE_PERIOD_PARAM, true);
    ShowWhatIsLeft();
  }
  const auto& end = a_isActive ? m_eventInstance->GMTActiveEndTime : m_eventInstance->GMTGracePeriodEndTime;
  if (end) LocSettings::Current().FormatWithTime(m_timeLeftText, end->AsDateTime() - TimeUtility::Server());
  UpdateAcceleratorButton();
}

// Rows of the list have another text for uncollected rewards, which hides this one.
void ActiveEventEntry::ShowWhatIsLeft() {
  const char* key = EventHasUnclaimedRewards() ? "OverCollect" : CanBuyInMarket() ? "OverSpend" : "OverLeaving";
  UIUtils::SetText(m_overText, New<LocalizationText>("Events", key));
}

void ActiveEventEntry::LeaveGracePeriod() {
  m_isInGracePeriod = false;
  UIUtils::SetBool(m_animator, IS_GRACE_PERIOD_PARAM, false);
  UIUtils::SetBool(m_animator, HAS_REWARD_PARAM, false);
}
void ActiveEventEntry::RemoveRewardsAvailableBanner() {
  UIUtils::SetBool(m_animator, HAS_REWARD_PARAM, false);
}

// --- Best reward ---

void ActiveEventEntry::RefreshBestRewardView() {
  if (!m_bestRewardGO || !m_BestRewardIcon || !Content() || Content()->m_components.empty()) return;
  const Ref<SafeTemplate> best = FindBestReward();
  UIUtils::SetActive(m_bestRewardGO, best != nullptr);
  if (best) SetBestReward(*best);
}

static Ref<SafeTemplate> BestOf(const QorvEventLeaderboardComponentInstance* a_board) {
  const QorvEventLeaderboardComponentTemplate* content = a_board ? a_board->Template() : nullptr;
  if (!content || content->m_rankBreakpoints.empty()) return nullptr;
  const std::vector<int32_t>& rewards = content->m_rankBreakpoints.front()->m_rewardIDs;
  return rewards.empty() ? nullptr : SafeManager::Find(rewards.back());
}
// Returns the reward of the next breakpoint that the bar emphasizes.
static Ref<SafeTemplate> BestOf(const QorvEventThermometerComponentInstance* a_thermometer) {
  const RewardProgressBarInstance* bar = a_thermometer ? a_thermometer->m_progressBarInstance.Get() : nullptr;
  const RewardProgressBarTemplate* content = bar ? bar->Template() : nullptr;
  if (!content) return nullptr;
  for (int32_t index = 0; index < int32_t(content->m_breakpoints.size()); ++index) {
    const RewardProgressBarTemplate::RewardBreakpointDisplay* display = content->GetBreakpointDisplay(index);
    const std::vector<int32_t>& rewards = content->m_breakpoints[index]->m_rewardIDs;
    if (display && display->m_displayState == RewardProgressBarTemplate::DisplayState::Big && !rewards.empty() &&
        bar->GetBreakpointState(index) == RewardProgressBarInstance::BreakpointState::NotComplete) {
      return SafeManager::Find(rewards.front());
    }
  }
  return nullptr;
}

Ref<SafeTemplate> ActiveEventEntry::FindBestReward() const {
  const QorvEventComponentData& first = *Content()->m_components.front();
  if (first.m_componentType == ComponentType::Leaderboard) {
    return BestOf(
        LiveEvents::Find(&QorvEventData::m_activeLeaderboardContainer, *m_eventInstance, first.m_componentID));
  }
  if (first.m_componentType == ComponentType::Thermometer) {
    return BestOf(
        LiveEvents::Find(&QorvEventData::m_activeThermometerContainer, *m_eventInstance, first.m_componentID));
  }
  return nullptr;
}

void ActiveEventEntry::SetBestReward(const SafeTemplate& a_safe) {
  const bool hasToken = AddBestToken(a_safe);
  UIUtils::SetActive(m_BestRewardIcon, !hasToken);
  if (!hasToken) SpriteDisplayData::UpdateImage(m_BestRewardIcon, a_safe.GetIcon());
}

bool ActiveEventEntry::AddBestToken(const SafeTemplate& a_safe) {
  if (!m_unitTokenAttach) return false;
  for (int index = 0; index < m_unitTokenAttach->ChildCount(); ++index) Destroy(m_unitTokenAttach->Child(index));
  return RewardToken::AddFirst(a_safe, {m_tokenRewardEntryTID, m_blockTokenRewardEntryTID, m_unitTokenAttach.Get(),
                                        TokenSize::Large, m_tokenRewardEntryScale});
}

// --- Buttons ---

void ActiveEventEntry::RevealDetails() {
  if (m_eventInstance && ProgressNotificationManager::HasInstance()) {
    ProgressNotificationManager::Instance()->ClearQueuedEventsNotifs(m_eventInstance->m_templateId);
  }
  RevealDetails(false);
}
void ActiveEventEntry::RevealDetails(bool /*a_loadMap*/) {
  if (m_eventInstance && !IsComingSoon(Content())) del_OnDetailsShown.Raise(this);
}
void ActiveEventEntry::OnShopButtonClicked() {
  if (m_activeEventsUI) m_activeEventsUI->OnShopButtonClicked(this);
}
void ActiveEventEntry::OnArsenalButtonClicked() {
  if (m_activeEventsUI) m_activeEventsUI->OpenArtifactArsenal();
}
void ActiveEventEntry::OnAcceleratorButtonClicked() {
  m_acceleratorPopupUI = OpenScreen<AcceleratorPopupUI>(&QorvUISettings::EventAcceleratorPopupUITID);
  if (!m_acceleratorPopupUI) return;
  m_acceleratorPopupUI->Init(m_booster, [self = Ref(this)] {
    if (self) self->RefreshView();
  });
}

}  // namespace qorv
