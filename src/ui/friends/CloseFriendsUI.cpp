#include "ui/friends/CloseFriendsUI.h"

#include <algorithm>

#include "analytics/attribution/AppsFlyerManager.h"
#include "analytics/attribution/AppsFlyerMarketing.h"
#include "analytics/events/QorvAnalytics.h"
#include "assets/AssetCacher.h"
#include "client/start/QorvSimClient.h"
#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/text/MarkUp.h"
#include "foundation/ids/GUID.h"
#include "foundation/text/Fill.h"
#include "foundation/text/String_Extension.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "services/friends/CloseFriendsManager.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LoginClientFactory.h"
#include "services/login/LoginTypes.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/world/events/RewardProgressBarInstance.h"
#include "simulation/world/events/RewardProgressBarTemplate.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/events/EventRewards.h"
#include "ui/flow/OpenScreen.h"
#include "ui/friends/CloseFriendSlotView.h"
#include "ui/friends/CloseFriendsAchievementListView.h"
#include "ui/friends/CloseFriendsRewardProgressPanel.h"
#include "ui/friends/FriendsUI.h"
#include "ui/friends/PlayerProfileDetailsUI.h"
#include "ui/missions/CollectedRewards.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {

QORV_DESCRIBE(CloseFriendsUI) {
  QORV_FIELDS(m_mainContent, m_globalProgressText, m_closeFriendSlotEntryTID, m_entryParent, m_slotAchievementDetails,
              m_inviteChoicesGO, m_loadingSpinner, m_closeFriendsRewardProgressPanelTID,
              m_closeFriendsRewardProgressPanelParent, m_globalCollectButton, m_introAnimator);
  QORV_METHODS(OnInviteViaEmailClicked, OnInviteViaSMSClicked, OnInviteViaFacebookClicked, OnCloseInviteChoicesClicked,
               CollectGlobalRewardClicked);
}
QORV_DESCRIBE(CloseFriendsSectionAnimationHelper) {
  type.Method("Animator_InitSlotsForIntro", &Self::Animator_InitSlotsForIntro).With(New<AwaitedCall>());
  type.Method("Animator_TriggerCloseFriendSlotIntroAnimation", &Self::Animator_TriggerCloseFriendSlotIntroAnimation)
      .With(New<AwaitedCall>());
}

using State = Enums::CloseFriendSlotState;
using Bar = RewardProgressBarInstance;
constexpr size_t c_places = CloseFriendsDisplayData::MAX_ACTIVE_SLOTS;

CloseFriendsUI::CloseFriendsUI() = default;
CloseFriendsUI::~CloseFriendsUI() = default;

void CloseFriendsUI::OnCreated() {
  CloseFriendsManager::OnChanged.AddWhileRunning(this, &CloseFriendsUI::OnChanged);
}
void CloseFriendsUI::OnEnabled() {
  UIUtils::SetActive(m_loadingSpinner, !m_closeFriendsData);
}
void CloseFriendsUI::OnChanged() {
  if (m_closeFriendsData) UpdateView();
}
void CloseFriendsUI::OnDestroyed() {
  if (m_playerInfoDetails && UIManager::HasInstance()) m_playerInfoDetails->CloseUI(true);
}

// --- Data ---

void CloseFriendsUI::Init(Ref<CloseFriendsDisplayData> a_data, bool a_enabled) {
  m_closeFriendsEnabled = a_enabled;
  ShowData(std::move(a_data));
}
void CloseFriendsUI::UpdateView() {
  UIUtils::SetActive(m_loadingSpinner, true);
  const int32_t load = ++m_load;
  CloseFriendsManager::Get().GetCloseFriendsData(
      [self = Ref(this), load](const Ref<CloseFriendsDisplayData>& a_data) {
        if (self && self->m_load == load) self->ShowData(a_data);  // responses may arrive out of order
      },
      [self = Ref(this), load](const std::string&) {
        if (self && self->m_load == load) UIUtils::SetActive(self->m_loadingSpinner, false);
      });
}
void CloseFriendsUI::ShowData(Ref<CloseFriendsDisplayData> a_data) {
  const Ref<CloseFriendsDisplayData> before = std::exchange(m_closeFriendsData, std::move(a_data));
  UpdateGlobalProgress();
  UpdateSlotViews();
  UIUtils::SetActive(m_loadingSpinner, false);
  del_cfDataUpdated.Raise();
  if (before) ShowCompletedFriendships(*before);
}

// The server frees the slot of a friend once all his rewards are collected.
void CloseFriendsUI::ShowCompletedFriendships(const CloseFriendsDisplayData& a_before) {
  const auto count = [](const CloseFriendsDisplayData& a_data, const std::string& a_handle) {
    return std::ranges::count(a_data.m_completedCloseFriends, a_handle);
  };
  for (const Ref<SlotDisplayData>& slot : a_before.m_slots) {
    const std::string& handle = slot->m_handleID;
    if (count(*m_closeFriendsData, handle) > count(a_before, handle)) Start(ShowCompletedCR(slot->m_townName));
  }
}
Routine CloseFriendsUI::ShowCompletedCR(std::string a_name) {
  co_await While([] { return SafeOpenUI::IsOpen(); });
  const auto arguments = New<MadlibBlock>();
  arguments->AddArg("NAME", EscapeTags(a_name));
  QorvPlatformMessageBox::QorvOK(New<LocalizationText>("CloseFriends", "Completed"), nullptr, arguments);
}

template <class View>
static void MakeFour(std::vector<Ref<View>>& a_views, int32_t a_tid, const Ref<SceneObject>& a_parent,
                     CloseFriendsUI* a_screen) {
  AssetCacher& assets = AssetCacher::Get();
  while (a_parent && a_views.size() < c_places) {
    View* view = assets.InstantiateComponent<View>(a_tid, a_parent.Get());
    if (!view) return;
    view->Init(a_screen);
    a_views.push_back(view);
  }
}

// --- Shared progress bar: four breakpoints are visible at a time ---

static size_t FirstShown(const Bar& a_bar, const RewardProgressBarTemplate& a_template) {
  const size_t count = a_template.m_breakpoints.size();
  for (size_t i = 0; i < count; ++i) {
    const bool waits = a_bar.GetBreakpointState(static_cast<int32_t>(i)) != Bar::BreakpointState::Collected;
    if (waits && !a_template.m_breakpoints[i]->m_rewardIDs.empty()) return i - i % c_places;
  }
  return count < c_places ? 0 : count - c_places;
}

void CloseFriendsUI::UpdateGlobalProgress() {
  using enum Bar::BreakpointState;
  auto& panels = m_closeFriendsRewardProgressPanels;
  MakeFour(panels, m_closeFriendsRewardProgressPanelTID, m_closeFriendsRewardProgressPanelParent, this);
  const Bar* bar = m_closeFriendsData->m_globalProgressBar.Get();
  const RewardProgressBarTemplate* authored = bar ? bar->Template() : nullptr;
  const size_t first = authored ? FirstShown(*bar, *authored) : 0;
  int32_t reached = 0;
  Bar::BreakpointState last = NotComplete;
  for (size_t k = 0; k < panels.size(); ++k) {
    const size_t breakpoint = first + k;
    const bool isThere = authored && breakpoint < authored->m_breakpoints.size();
    UIUtils::SetActive(panels[k], isThere);
    if (!isThere) continue;
    const auto index = static_cast<int32_t>(breakpoint);
    last = bar->GetBreakpointState(index);
    const auto shown = last == NotComplete && bar->Progress() > index ? Collected : last;
    if (shown != NotComplete) ++reached;
    panels[k]->index = index;
    panels[k]->UpdateView(shown, *authored->m_breakpoints[breakpoint]);
  }
  const auto count = static_cast<int32_t>(panels.size());
  if (m_globalProgressText) m_globalProgressText->SetText(Fill("{0}/{1}", reached, count));
  UIUtils::SetActive(m_globalCollectButton, count > 0 && reached == count && last == Complete);
}

void CloseFriendsUI::CollectGlobalRewardClicked() {
  const auto waits = [](const auto& a_panel) { return a_panel && a_panel->state() == Bar::BreakpointState::Complete; };
  const auto panel = std::ranges::find_if(m_closeFriendsRewardProgressPanels, waits);
  if (panel != m_closeFriendsRewardProgressPanels.end()) (*panel)->CollectSafeReward();
}

// --- Slots ---

// Occupied slots keep their position. Empty slots fill the remaining positions in ascending order.
void CloseFriendsUI::UpdateSlotViews() {
  MakeFour(m_friendSlots, m_closeFriendSlotEntryTID, m_entryParent, this);
  std::vector<Ref<SlotDisplayData>> held(m_friendSlots.size());
  for (const Ref<SlotDisplayData>& slot : m_closeFriendsData->m_slots) {
    const bool isHeld = slot->m_state == State::Pending || slot->m_state == State::Filled;
    const auto index = static_cast<size_t>(slot->m_slotIndex);
    if (isHeld && slot->m_slotIndex >= 0 && index < held.size()) held[index] = slot;
  }
  std::vector<int32_t> free = m_closeFriendsData->m_emptySlotIndices;
  std::ranges::sort(free);
  auto nextFree = free.begin();
  for (size_t i = 0; i < held.size(); ++i) {
    const bool isShown = held[i] || nextFree != free.end();
    if (isShown) {
      m_friendSlots[i]->slotIndex = held[i] ? static_cast<int32_t>(i) : *nextFree++;
      m_friendSlots[i]->UpdateView(held[i], held[i] || m_closeFriendsEnabled);
    }
    UIUtils::SetActive(m_friendSlots[i], isShown);
  }
}

void CloseFriendsUI::EnableEditMode(bool a_isEditing) {
  m_isInEditMode = a_isEditing;
  for (const auto& slot : m_friendSlots) slot->ShowRemove(a_isEditing);
}
void CloseFriendsUI::ShowSlotProgressDetails(const SlotDisplayData& a_slot) {
  if (!m_slotAchievementDetails) return;
  UIUtils::SetActive(m_slotAchievementDetails, true);
  m_slotAchievementDetails->UpdateView(a_slot);
}

// --- Invitations by link ---

static constexpr const char* TYPE_EMAIL = "email";
static constexpr const char* TYPE_SMS = "SMS";
static constexpr const char* TYPE_FACEBOOK = "FB";

// The channel of the invitation that is waiting for its link. A new invitation replaces it.
static const char* s_channel = "";

static void OnTrackingLink(const std::string& a_link) {
  AppsFlyerTrackerCallbacks::GeneratedTrackingLink.Remove(&OnTrackingLink);
  const std::string channel = s_channel;
  QorvSimClient* client = QorvSimClient::Instance();  // null if the link arrives while the program quits
  if (!client) return;
  const PlayerData* player = PlayerData::Current();
  MadlibBlock arguments;
  arguments.AddArg("LINK", a_link);
  arguments.AddArg("NAME", player && player->Town ? EscapeTags(player->Town->TownName) : std::string());
  const auto text = [&arguments](const char* a_key) {
    const std::string filled = New<LocalizationText>("CloseFriends", a_key)->GetStringWithFormat(arguments);
    std::string sent;  // without the invisible characters that EscapeTags inserts
    for (const std::string_view part : String_Extension::Split(filled, "\ufeff")) sent += part;
    return sent;
  };
  if (channel == TYPE_SMS) {
    client->SendSMS("", text("ExternalMessageSMS"));
  } else if (channel == TYPE_EMAIL) {
    client->SendEmail("", text("ExternalMessageTitle"), text("ExternalMessage"));
  } else {
    client->SendFBAppRequest(text("ExternalMessage"), text("ExternalMessageTitle"), InviteFilter::NonUsers);
  }
  QorvAnalytics::ExternalMessage(channel, a_link);
}

void CloseFriendsUI::OnInviteButtonClicked(int32_t a_slotIndex) {
  if (auto* screen = Owner().Get<FriendsUI>()) screen->ShowSearchButtonToggled(false);
  m_slotNum = a_slotIndex;
  UIUtils::SetActive(m_inviteChoicesGO, true);
}
void CloseFriendsUI::OnCloseInviteChoicesClicked() {
  UIUtils::SetActive(m_inviteChoicesGO, false);
}
void CloseFriendsUI::OnInviteViaEmailClicked() {
  Invite(TYPE_EMAIL);
}
void CloseFriendsUI::OnInviteViaSMSClicked() {
  Invite(TYPE_SMS);
}
void CloseFriendsUI::OnInviteViaFacebookClicked() {
  const ILoginClient* login = LoginClientFactory::LoginClient();
  if (login && login->IsLoggedIn(AuthenProvider::AP_FACEBOOK)) return Invite(TYPE_FACEBOOK);
  OnCloseInviteChoicesClicked();
  QorvPlatformMessageBox::QorvOK(LocSettings::Current().CloseFriendsLoginToFacebookForInvite());
}

void CloseFriendsUI::Invite(const char* a_channel) {
  OnCloseInviteChoicesClicked();
  const auto onInvited = [self = Ref(this), a_channel](const GUID& a_invitation) {
    s_channel = a_channel;
    AppsFlyerTrackerCallbacks::GeneratedTrackingLink.Remove(&OnTrackingLink);
    AppsFlyerTrackerCallbacks::GeneratedTrackingLink.Add(&OnTrackingLink);
    AppsFlyerManager::GenerateTrackingLink("Close Friend External Invite", a_channel, "",
                                           QorvUserManager::LocalPlayerHandleID(), a_invitation.ID(), "", "", "");
    if (self) self->UpdateView();  // don't wait for the link, which may never arrive
  };
  const auto onError = [self = Ref(this)] {
    QorvPlatformMessageBox::QorvOK(LocSettings::Current().Error(),
                                   New<LocalizationText>("CloseFriends", "SendInviteError"));
    if (self) self->UpdateView();  // the server may have created the invitation anyway
  };
  CloseFriendsManager::Get().InviteCloseFriend("", m_slotNum, true, onInvited, onError);
}

void CloseFriendsUI::OnCancelPendingInviteButtonClicked(const std::string& a_inviteID) {
  const auto update = [self = Ref(this)] {
    if (self) self->UpdateView();
  };
  // If the server refuses, the invitation has changed in the meantime, so reload in both cases.
  CloseFriendsManager::Get().CancelCloseFriendInvite(a_inviteID, update, [update](const std::string&) { update(); });
}

// --- Profile and removal ---

void CloseFriendsUI::ShowPlayerDetails(IAuthUser* a_user) {
  if (!a_user) return;
  m_viewedUser = a_user->id();
  if (!m_playerInfoDetails) {
    m_playerInfoDetails = OpenScreen<PlayerProfileDetailsUI>(&QorvUISettings::PlayerProfileDetailsTID);
    if (!m_playerInfoDetails) return;
    m_playerInfoDetails->del_OnRemoveClicked.Add(this, &CloseFriendsUI::OnRemoveViewed);
    if (auto* screen = Owner().Get<FriendsUI>()) {
      m_playerInfoDetails->del_OnTownVisited.Add(screen, &FriendsUI::OnVisitTown);
    }
  }
  m_playerInfoDetails->UpdateView(nullptr, *a_user, true);  // loads the missing data itself
  m_playerInfoDetails->ShowRemoveCloseFriendButton();
}
void CloseFriendsUI::OnRemoveViewed() {
  OnRemoveClicked(m_viewedUser);
}
void CloseFriendsUI::OnRemoveClicked(const std::string& a_handleID) {
  const auto onDone = [self = Ref(this)] {
    if (!self) return;
    if (self->m_playerInfoDetails) self->m_playerInfoDetails->CloseUI(false);
    self->UpdateView();
  };
  const auto onError = [self = Ref(this)](const std::string&) {
    if (self) self->UpdateView();  // the other player may already have ended the friendship
  };
  CloseFriendsManager::Get().RemoveCloseFriend(a_handleID, onDone, onError);
}

// --- Rewards ---

void CloseFriendsUI::Collect(int32_t a_slotIndex, int32_t a_breakpointIndex, const Ref<SafeTemplate>& a_safe,
                             Vector3 a_from, bool a_showsPreview, const std::function<void()>& a_onCollected) {
  if (std::exchange(m_isCollecting, true)) return;
  const bool hasPreview = a_showsPreview && a_safe && !a_safe->IsMeteorSafe();
  if (hasPreview) SafeOpenUI::OpenSafePreview(CollectedRewards::KindOf(a_safe));
  const auto onDone = [=, self = Ref(this)](const CloseFriendsManager::Rewards& a_rewards) {
    const Ref<LootTableRewards> rewards = EventRewards::Merge(&a_rewards);
    const bool isResource = rewards && rewards->Count() == 1 && As<ResourceReward>(rewards->At(0));
    const bool isRevealed = rewards && rewards->Count() > 0 && !isResource;
    if (hasPreview && !isRevealed) SafeOpenUI::CloseSafeOpen();
    EventRewards::Show(rewards, a_safe, a_from, self ? &self->Owner() : nullptr);
    if (!self) return;
    self->m_isCollecting = false;
    a_onCollected();  // before reloading, which may fail
    self->UpdateView();
  };
  const auto onError = [self = Ref(this), hasPreview](const Ref<LocalizationText>& a_error) {
    if (hasPreview) SafeOpenUI::CloseSafeOpen();
    QorvPlatformMessageBox::QorvOK(a_error);
    if (!self) return;
    self->m_isCollecting = false;
    self->UpdateSlotViews();  // enables the button again, even if the data cannot be reloaded
    self->UpdateView();
  };
  CloseFriendsManager::Get().CollectReward(a_slotIndex, a_breakpointIndex, onDone, onError);
}

// --- Tutorial: animates the slots one by one ---

void CloseFriendsUI::TriggerIntroAnimation() {
  if (Owner().Shown() && TutorialManager::ActiveTutorial()) UIUtils::SetEnabled(m_introAnimator, true);
}
void CloseFriendsUI::InitSlotsForIntro() {
  for (const auto& slot : m_friendSlots) slot->InitForAnimation();
}
void CloseFriendsUI::TriggerCloseFriendSlotIntroAnimation(int32_t a_slotIndex) {
  if (a_slotIndex < 0 || static_cast<size_t>(a_slotIndex) >= m_friendSlots.size()) return;
  m_friendSlots[static_cast<size_t>(a_slotIndex)]->TriggerIntroAnimation();
}
void CloseFriendsSectionAnimationHelper::Animator_InitSlotsForIntro() {
  if (auto* screen = Owner().GetInParents<CloseFriendsUI>()) screen->InitSlotsForIntro();
}
void CloseFriendsSectionAnimationHelper::Animator_TriggerCloseFriendSlotIntroAnimation(int32_t a_slotIndex) {
  if (auto* screen = Owner().GetInParents<CloseFriendsUI>()) screen->TriggerCloseFriendSlotIntroAnimation(a_slotIndex);
}

}  // namespace qorv
