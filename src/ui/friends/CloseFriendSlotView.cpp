#include "ui/friends/CloseFriendSlotView.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/text/MarkUp.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "net/TimeUtility.h"
#include "services/friends/QorvFriendManager.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/world/events/RewardProgressBarInstance.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/friends/CloseFriendsUI.h"
#include "ui/safes/SafeDetailsUI.h"

namespace qorv {

QORV_DESCRIBE(CloseFriendMedalEntry) {
  QORV_FIELDS(m_canvasGroup, m_medalImage);
}
QORV_DESCRIBE(CloseFriendSlotView) {
  QORV_FIELDS(m_animator, m_removeButton, m_expireText, m_inviteButton, m_playerIcon, m_playerNameText,
              m_currentProgressGO, m_currentProgressFill, m_currentProgressRewardIcon, m_medalEntryTID,
              m_medalEntryParent, m_standardMedalSprite, m_golddMedalSprite, m_confirmRemoveCloseFriendPromptLT,
              m_friendsListFullLT, m_collectButton, m_collectSafeImage, m_inviteStateGO, m_pendingStateGO,
              m_filledStateGO, m_collectStateGO);
  QORV_METHODS(OnInviteButtonClicked, OnCancelInviteClicked, OnInfoButtonClicked, OnViewBreakpointRewardClicked,
               OnCollectBreakpointRewardClicked, OnShowPlayerDetails, OnRemoveClicked, PlayRewardAvailableAnim,
               PlayGainMedalAnim, PlayGainLegendMedalAnim);
}

using State = Enums::CloseFriendSlotState;

CloseFriendMedalEntry::CloseFriendMedalEntry() = default;
CloseFriendMedalEntry::~CloseFriendMedalEntry() = default;
void CloseFriendMedalEntry::SetMedalImage(const Ref<Sprite>& a_picture) {
  if (m_medalImage) m_medalImage->SetSprite(a_picture);
}
void CloseFriendMedalEntry::SetAlpha(float a_alpha) {
  if (m_canvasGroup) m_canvasGroup->SetOpacity(a_alpha);
}

CloseFriendSlotView::CloseFriendSlotView() = default;
CloseFriendSlotView::~CloseFriendSlotView() = default;

// --- Content ---

void CloseFriendSlotView::UpdateView(Ref<SlotDisplayData> a_data, bool a_enabled) {
  m_breakpointIndexAwaitingCollection = -1;
  m_currentBreakpoint = -1;
  m_data = std::move(a_data);
  m_expiry.Stop();
  if (!m_data) {
    SetupState(State::Empty);
    UIUtils::SetInteractive(m_inviteButton, a_enabled);
    return;
  }
  if (m_data->m_state == State::Filled) ShowMedals();
  SetupState(m_data->m_state);
  GetIcon(m_data->m_handleID);
  if (Owner().Shown()) StartRoutines();
}

void CloseFriendSlotView::SetupState(State a_state) {
  const bool isReady = m_breakpointIndexAwaitingCollection >= 0;
  UIUtils::SetActive(m_inviteStateGO, a_state == State::Empty);
  UIUtils::SetActive(m_pendingStateGO, a_state == State::Pending);
  UIUtils::SetActive(m_filledStateGO, a_state == State::Filled || isReady);
  UIUtils::SetActive(m_collectStateGO, isReady);
  ShowRemove(m_parent && m_parent->IsInEditMode());
}
void CloseFriendSlotView::ShowRemove(bool a_show) {
  UIUtils::SetActive(m_removeButton, a_show && m_data && m_data->m_state != State::Empty);
}

// Creates one medal per breakpoint. Medals that are not earned yet are faded.
void CloseFriendSlotView::ShowMedals() {
  constexpr float c_pale = 0.3f;
  using BreakpointState = RewardProgressBarInstance::BreakpointState;
  const RewardProgressBarInstance* bar = m_data->m_rewardProgressBar.Get();
  const RewardProgressBarTemplate* authored = bar ? bar->Template() : nullptr;
  const Breakpoints breakpoints = authored ? authored->m_breakpoints : Breakpoints();
  AssetCacher& assets = AssetCacher::Get();
  while (m_medalEntryParent && m_medals.size() < breakpoints.size()) {
    auto* medal = assets.InstantiateComponent<CloseFriendMedalEntry>(m_medalEntryTID, m_medalEntryParent.Get());
    if (!medal) break;
    m_medals.push_back(medal);
  }
  for (size_t i = 0; i < m_medals.size(); ++i) UIUtils::SetActive(m_medals[i], i < breakpoints.size());

  const int32_t progress = bar ? bar->Progress() : 0;
  int32_t previous = 0;
  for (size_t i = 0; i < breakpoints.size(); ++i) {
    const auto index = static_cast<int32_t>(i);
    const int32_t value = breakpoints[i]->m_value;
    const bool isReached = progress >= value;
    if (i < m_medals.size()) {
      m_medals[i]->SetAlpha(isReached ? 1 : c_pale);
      m_medals[i]->SetMedalImage(i + 1 == breakpoints.size() ? m_golddMedalSprite : m_standardMedalSprite);
    }
    if (!isReached && m_currentBreakpoint < 0) {
      m_currentBreakpoint = index;
      if (m_currentProgressFill) {
        m_currentProgressFill->SetFillAmount(static_cast<float>(progress - previous) /
                                             static_cast<float>(value - previous));
      }
      const Ref<SafeTemplate> safe = RewardOf(index);
      UIUtils::SetActive(m_currentProgressRewardIcon, safe != nullptr);
      if (safe) SpriteDisplayData::UpdateImage(m_currentProgressRewardIcon, safe->GetSmallIcon());
    }
    const bool waits = isReached && bar->GetBreakpointState(index) == BreakpointState::Complete;
    if (waits && m_breakpointIndexAwaitingCollection < 0) {
      m_breakpointIndexAwaitingCollection = index;
      const Ref<SafeTemplate> safe = RewardOf(index);
      UIUtils::SetActive(m_collectSafeImage, safe != nullptr);
      if (safe) SpriteDisplayData::UpdateImage(m_collectSafeImage, safe->GetSmallIcon());
    }
    previous = value;
  }
  UIUtils::SetInteractive(m_collectButton, m_breakpointIndexAwaitingCollection >= 0);
  UIUtils::SetActive(m_currentProgressGO, m_currentBreakpoint >= 0);
  if (m_playerNameText) m_playerNameText->SetText(EscapeTags(m_data->m_townName));
}

Ref<SafeTemplate> CloseFriendSlotView::RewardOf(int32_t a_breakpoint) const {
  const RewardProgressBarInstance* bar = m_data ? m_data->m_rewardProgressBar.Get() : nullptr;
  const RewardProgressBarTemplate* authored = bar ? bar->Template() : nullptr;
  if (!authored || a_breakpoint < 0 || static_cast<size_t>(a_breakpoint) >= authored->m_breakpoints.size()) {
    return nullptr;
  }
  const auto& rewards = authored->m_breakpoints[static_cast<size_t>(a_breakpoint)]->m_rewardIDs;
  return rewards.empty() ? nullptr : SafeManager::Find(rewards.front());
}

void CloseFriendSlotView::GetIcon(const std::string& a_handleID) {
  if (!m_playerIcon || a_handleID == m_currentUserIconHandle) return;
  m_currentUserIconHandle = a_handleID;
  UIUtils::SetActive(m_playerIcon, false);
  QorvUserManager* users = QorvUserManager::Instance();
  if (a_handleID.empty() || !users) return;
  const auto show = [self = Ref(this), a_handleID](const Ref<Texture>& a_picture) {
    if (!self || !a_picture || self->m_currentUserIconHandle != a_handleID) return;
    self->m_playerIcon->SetSprite(SpriteHelpers::CreateSprite(a_picture));
    UIUtils::SetActive(self->m_playerIcon, true);
  };
  if (m_data && m_data->m_user) return users->LoadImage(*m_data->m_user, show);
  users->LoadUser(a_handleID, [show](IAuthUser& a_user) { QorvUserManager::Get().LoadImage(a_user, show); });
}

// --- Countdown and animations ---

void CloseFriendSlotView::OnEnabled() {
  if (m_data) StartRoutines();
}
void CloseFriendSlotView::StartRoutines() {
  m_expiry.Stop();
  if (m_data->m_state == State::Pending) m_expiry = Start(UpdateExpireTime());
  if (m_breakpointIndexAwaitingCollection >= 0) Start(RewardAvailableCR());
}

Routine CloseFriendSlotView::UpdateExpireTime() {
  const Ref<SlotDisplayData> invitation = m_data;
  const auto timeLeft = [&] { return invitation->m_inviteExpireTime.AsDateTime() - TimeUtility::Server(); };
  TimeSpan left = timeLeft();
  if (left <= TimeSpan()) co_return;
  while (left >= TimeSpan()) {
    LocSettings::Current().FormatWithTime(m_expireText, left);
    co_await RealSeconds(left.TotalSeconds() > 60 ? static_cast<float>(left.Seconds() + 1) : 1.0f);
    left = timeLeft();
  }
  if (m_parent) m_parent->UpdateView();
}

Routine CloseFriendSlotView::RewardAvailableCR() {
  constexpr float c_delay = 0.5f;
  co_await Seconds(c_delay);
  PlayRewardAvailableAnim();
}
void CloseFriendSlotView::PlayRewardAvailableAnim() {
  UIUtils::SetTrigger(m_animator, "tComplete");
}
void CloseFriendSlotView::PlayGainMedalAnim() {
  UIUtils::SetTrigger(m_animator, "tNormalMedal");
}
void CloseFriendSlotView::PlayGainLegendMedalAnim() {
  UIUtils::SetTrigger(m_animator, "tLegendaryMedal");
}

Routine CloseFriendSlotView::TriggerCR(const char* a_trigger) {
  if (!m_animator) co_return;
  UIUtils::SetEnabled(m_animator, true);
  co_await While([this] { return m_animator && !m_animator->Ready(); });
  UIUtils::SetTrigger(m_animator, a_trigger);
}
void CloseFriendSlotView::InitForAnimation() {
  if (Owner().Shown()) Start(TriggerCR("Init"));
}
void CloseFriendSlotView::TriggerIntroAnimation() {
  if (Owner().Shown()) Start(TriggerCR("Intro"));
}

// --- Buttons ---

void CloseFriendSlotView::OnInviteButtonClicked() {
  if (!QorvFriendManager::CanAddMoreFriends()) {
    QorvPlatformMessageBox::QorvOK(
        QorvFriendManager::IsFriendListLoaded() ? m_friendsListFullLT : New<LocalizationText>("Friends", "NotLoaded"));
  } else if (m_parent) {
    m_parent->OnInviteButtonClicked(slotIndex);
  }
}
void CloseFriendSlotView::OnCancelInviteClicked() {
  if (!m_data || !m_parent) return;
  m_expiry.Stop();
  UIUtils::SetActive(m_removeButton, false);
  m_parent->OnCancelPendingInviteButtonClicked(m_data->m_inviteID);
}
void CloseFriendSlotView::OnRemoveClicked() {
  if (!m_data) return;
  if (m_data->m_state == State::Pending) return OnCancelInviteClicked();
  if (m_data->m_state != State::Filled) return;
  const auto arguments = New<MadlibBlock>();
  arguments->AddArg("NAME", EscapeTags(m_data->m_townName));
  QorvPlatformMessageBox::ConfirmCancel(
      nullptr, m_confirmRemoveCloseFriendPromptLT,
      [screen = Ref(m_parent), handle = m_data->m_handleID] {
        if (screen) screen->OnRemoveClicked(handle);
      },
      nullptr, arguments);
}

void CloseFriendSlotView::OnInfoButtonClicked() {
  if (m_data && m_parent) m_parent->ShowSlotProgressDetails(*m_data);
}
void CloseFriendSlotView::OnShowPlayerDetails() {
  if (m_data && m_parent) m_parent->ShowPlayerDetails(m_data->m_user.Get());
}
void CloseFriendSlotView::OnViewBreakpointRewardClicked() {
  const Ref<SafeTemplate> safe = RewardOf(m_currentBreakpoint);
  SafeDetailsUI* details = safe ? SafeDetailsUI::Open(*safe, false) : nullptr;
  if (details) details->SetCollectButtonState(RewardProgressBarInstance::BreakpointState::NotComplete);
}
void CloseFriendSlotView::OnCollectBreakpointRewardClicked() {
  if (m_breakpointIndexAwaitingCollection < 0 || !m_parent) return;
  UIUtils::SetInteractive(m_collectButton, false);
  m_parent->Collect(slotIndex, m_breakpointIndexAwaitingCollection, RewardOf(m_breakpointIndexAwaitingCollection),
                    Owner().Position(), true, [self = Ref(this)] {
                      if (self) self->m_breakpointIndexAwaitingCollection = -1;
                    });
}

}  // namespace qorv
