/*
 * Runs the guild chat screen around the chat itself: opening and closing, the guild's data, the
 * offer to replace a missing master, and the screens reached from here. OnCreated subscribes to
 * guild, shop and chat events, and OnEnabled fills the screen from the data already held.
 * OnReceiveMembers is the main gate: it closes the screen for non-members and otherwise refreshes
 * the view and then the messages. The town's name plate is shown above this screen and lowered
 * whenever another screen needs the space. OnDestroyed hands the channel back to the background
 * poller.
 */
#include "ui/guild/GuildChatView.h"

#include <algorithm>
#include <utility>

#include "assets/AssetCacher.h"
#include "client/town/TownClientManager.h"
#include "client/world/WorldMapClientManager.h"
#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/TextInput.h"
#include "engine/screen/text/MarkUp.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "platform/tasks/Runnable.h"
#include "services/chat/GuildChatNotificationPoller.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/guild/QorvGuildManager.h"
#include "services/guild/QueuedGuildRequest.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/guild/GuildConfig.h"
#include "store/shop/purchases/RMTPurchasePrompt.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/chat/BlockedLines.h"
#include "ui/chat/ChatMessageEntry.h"
#include "ui/flow/OpenScreen.h"
#include "ui/friends/FriendsUI.h"
#include "ui/friends/PlayerProfileDetailsUI.h"
#include "ui/guild/GuildCreateEditUI.h"
#include "ui/guild/GuildInfoView.h"
#include "ui/guild/GuildMembersUI.h"
#include "ui/guild/GuildSafeView.h"
#include "ui/guild/GuildSearchUI.h"
#include "ui/guild/TokenRequestPickerUI.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceShowerSettings.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/mailbox/MailboxPanel.h"
#include "ui/safes/SafeOpenUI.h"
#include "ui/shop/QorvShopUI.h"
#include "ui/widgets/NumChildrenChanged.h"
#include "ui/widgets/QorvInputField.h"

namespace qorv {

QORV_DESCRIBE(GuildChatView) {
  QORV_FIELDS(m_titleText, m_guildsTabTitleText, m_closeFriendsTabTitleText, m_friendsTabTitleText,
              m_mailboxTabTitleText, m_GuildInfoView, m_AwaitingCountGO, m_AwaitingCountText, m_GuildSafeView,
              m_GuildSafeInfoPanelTID, m_RequestTokensButton, m_RequestTokensNotif, m_EditGuildButton,
              m_GuildMemberListButton, m_TimerGO, m_TimerText, m_TimerProgressFillImage, m_CannotRequestTokens_TooNewGO,
              m_CannotRequestTokens_OutstandingRequestGO, m_chatMessageTID, m_resourceShowerSettings,
              m_guildSearchUITID, m_guildCreateEditUITID, m_GuildMembersViewTID, m_closeFriendsPanelTID,
              m_friendsPanelTID, m_mailboxPanelTID, m_MailboxNotification, m_friendsNotif, m_jumpToFirstActiveTokenGO,
              m_jumpToActiveTokenCountText, m_titleLT);
  QORV_METHODS(OnCloseClicked, OnShowMembersButtonClicked, OnGuildSafeInfoButtonClicked, ShowGuildSearchView,
               ShowEditGuildView, OnFriendsPanelButton, OnCloseFriendsPanelButton, OnMailboxPanelButton,
               OnRequestTokensButtonClicked, ScrollToFirstActive);
}

QORV_DESCRIBE(GuildChatView::ChatCullNodeData) {
  type.In<GuildChatView>();
}

LogSubSystem& GuildChatView::SubSys = LogSubSystem::Create("GuildChatView", LogLevel::All);
Event<bool> GuildChatView::OnOpened;
DateTime GuildChatView::LastOpenTime;
bool GuildChatView::Preloading = false;
int32_t GuildChatView::numDonationNotifications = 0;

// The latest screen to be created. A new one can replace it before the old one is destroyed, so
// OnDestroyed compares before clearing it.
static GuildChatView* s_instance = nullptr;

GuildChatView::GuildChatView()
    : m_guildsTabTitleLT(New<LocalizationText>("Guild", "GuildsTitle")),
      m_closeFriendsTabTitleLT(New<LocalizationText>("CloseFriends", "CloseFriendsTitle")),
      m_friendsTabTitleLT(New<LocalizationText>("PlayerInfo", "Friends")),
      m_mailboxTabTitleLT(New<LocalizationText>("PlayerInfo", "Inbox")),
      m_ReplaceEmptyGuildMasterRoleMessageLT(New<LocalizationText>("Guild", "ReplaceEmptyGuildMasterRole")),
      m_UsurpGuildMasterErrorT(New<LocalizationText>("GuildError", "UsurpGuildMasterErrorTitle")) {}
GuildChatView::~GuildChatView() = default;

GuildChatView* GuildChatView::Instance() {
  return s_instance;
}

static Ref<QorvGuildInfo> LocalGuild() {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  return guilds ? guilds->LocalGuildInfo() : nullptr;
}
// Returns null if there is no guild manager or no guild.
GuildInfo* GuildChatView::Guild() const {
  return LocalGuild().Get();
}

static void OverlayNameplate(bool a_show, bool a_fade, bool a_overrideTutorial = false) {
  if (WorldRegionTownNameHUDUI* top = Screens::TopBar()) {
    top->OverlayTownNameplate(a_show, a_fade, a_overrideTutorial);
  }
}

// --- Opening ---

void GuildChatView::OnCreated() {
  ChatScreen::OnCreated();
  // Lines already on display are dropped too when the block list changes, not just later ones.
  LocalPlayerHandle::OnBlockListUpdated.Add(this, [this] { BlockedLines::Drop(m_chatMessages, m_entryList.Get()); });
  QorvShopUI::OnStoreOpen.AddWhileRunning(this, &GuildChatView::OnStoreOpen);
  QorvShopUI::OnStoreClose.AddWhileRunning(this, &GuildChatView::OnStoreClose);
  QorvGuildManager::OnGuildInfoUpdated.AddWhileRunning(this, &GuildChatView::OnGuildInfoUpdated);
  QorvGuildManager::OnGuildInfoRetrieved.AddWhileRunning(this, &GuildChatView::OnGuildInfoRetrieved);
  QorvGuildManager::OnGuildInfoError.AddWhileRunning(this, &GuildChatView::CheckGifts);
  QorvGuildManager::OnPlayerGuildMembersUpdated.AddWhileRunning(this, &GuildChatView::OnPlayerGuildMembersUpdated);
  m_chatEntryPool = New<CullGameObjectPool>(AssetCacher::Get().CacheAsset(m_chatMessageTID), &Owner());
  UpdateBulletinMessage();
  s_instance = this;
  ChatMessageEntry::OnTokenRequestUpdated.Add(this, &GuildChatView::OnTokenRequestUpdated);
  ChatMessageEntry::OnDeleteMessage.Add(this, &GuildChatView::OnDeleteChatMessage);
  QorvGuildManager::RemovedFromGuildEvent.Add(this, &GuildChatView::OnMembershipRevoked);
  QorvGuildManager::LeaveGuildEvent.Add(this, &GuildChatView::OnRemovedFromGuild);
  // A second subscription to the same event, besides OnGuildInfoRetrieved above: this one
  // refreshes the bulletin message.
  QorvGuildManager::OnGuildInfoRetrieved.Add(this, &GuildChatView::UpdateBulletinMessage);
  ResourceBarPanel::OnResourceClicked.Add(this, &GuildChatView::OnResourceBarClicked);
  if (m_composeMessageInputField) m_composeMessageInputField->AddValidator(InputFieldValidator::Get());
  if (m_chatMessagesScrollRect) m_chatMessagesScrollRect->onMoved.Add(this, &GuildChatView::OnScroll);
  // Screens opened later are siblings of this one, so the parent's child count is what shows that
  // one has opened or closed.
  if (SceneObject* screens = Owner().Parent()) {
    screens->GetOrAdd<NumChildrenChanged>()->OnChildrenChanged.Add(this, &GuildChatView::LowerNameplateIfInTheWay);
  }
}

void GuildChatView::OnEnabled() {
  ChatScreen::OnEnabled();
  // Called directly, without waiting for an event, so that the screen shows the data the manager
  // already has.
  OnGuildInfoUpdated();
  OnReceiveMembers();
  VerifyDonationAmount();
}

void GuildChatView::OnStarted() {
  UIUtils::SetText(m_guildsTabTitleText, m_guildsTabTitleLT);
  UIUtils::SetText(m_closeFriendsTabTitleText, m_closeFriendsTabTitleLT);
  UIUtils::SetText(m_friendsTabTitleText, m_friendsTabTitleLT);
  UIUtils::SetText(m_mailboxTabTitleText, m_mailboxTabTitleLT);
  UIUtils::SetActive(m_MailboxNotification, MailboxPanel::HasActions());
  UIUtils::SetActive(m_friendsNotif, FriendsUI::HasActions());
  UIUtils::SetInteractive(m_composeMessageInputField, QorvChat::Initialized());
  // A screen that covers the plate may already be open by now. LowerNameplateIfInTheWay then
  // raises the plate when that screen closes.
  if (!m_isNameplateInTheWay) OverlayNameplate(true, false);
  QorvGuildManager* guilds = QorvGuildManager::Instance();
  // Skips the request if the data is recent, so that reopening the screen quickly does not ask the
  // server each time.
  if (guilds && !guilds->UpdatedGuildRecently()) guilds->ForceGuildInfoUpdate();
  // OnDestroyed raises the matching false.
  OnOpened.Raise(true);
}

// Returns true for screens that open above this one and whose content the town's name plate would cover.
static bool IsCoveredByNameplate(const SceneObject& a_screen) {
  // A hidden screen does not count, even though it is still a child.
  return a_screen.Shown() && (a_screen.Get<GuildMembersUI>() || a_screen.Get<GuildSearchUI>() ||
                              a_screen.Get<GuildCreateEditUI>() || a_screen.Get<PlayerProfileDetailsUI>());
}
void GuildChatView::LowerNameplateIfInTheWay(NumChildrenChanged* a_screens) {
  // While closing, FinishClose takes the plate away, and a change among the screens must not bring
  // it back.
  if (IsClosing()) return;
  const SceneObject& screens = a_screens->Owner();
  bool isInTheWay = false;
  for (int i = 0; i < screens.ChildCount(); ++i) isInTheWay |= IsCoveredByNameplate(*screens.Child(i));
  // Acts only when the answer changes. Opening the member list turns false into true and lowers
  // the plate, opening a profile on top of it changes nothing, and the plate returns once both are
  // closed.
  if (std::exchange(m_isNameplateInTheWay, isInTheWay) != isInTheWay) OverlayNameplate(!isInTheWay, true);
}

void GuildChatView::PlayRevealAnim(bool a_playerShowAnim) {
  if (a_playerShowAnim) UIUtils::SetTrigger(m_baseAnimator, "tShow");
}

// --- Closing ---

void GuildChatView::CloseButtonClicked(bool a_playExitAnim) {
  if (TownHUDUI* town = Screens::TownHUD()) town->ShowSocialNotification();
  BaseClose(a_playExitAnim);
}

void GuildChatView::CloseWithPanels(bool a_playExitAnim) {
  // Panels opened from here are closed first, so that they do not remain without the screen they
  // belong to.
  ClosePlayerDetails();
  if (m_requestPicker) m_requestPicker->OnCloseButtonClicked();
  if (m_safePopup) m_safePopup->OnCloseGuildSafeInfoPopupClicked();
  CloseButtonClicked(a_playExitAnim);
}
// QorvGuildManager has already informed the player.
void GuildChatView::OnRemovedFromGuild() {
  CloseWithPanels(true);
}
// Waits one frame, because RemovedFromGuildEvent is raised while the guild data still exists, and until the rewards of
// the guild's safe are revealed, because the search would cover them. Does nothing if the player was editing the guild:
// GuildCreateEditUI stays open and lets him found another one.
static Routine OpenGuildsCR() {
  co_await NextFrame();
  co_await While([] { return SafeOpenUI::IsOpen(); });
  const MainUICanvas* canvas = MainUICanvas::Instance();
  // An open search counts as well, so that a second one is not opened over it.
  const bool isLooking =
      canvas && (canvas->Owner().GetInChildren<GuildSearchUI>() || canvas->Owner().GetInChildren<GuildCreateEditUI>());
  if (TownHUDUI* town = Screens::TownHUD(); town && !isLooking) town->OpenGuilds(false);
}
void GuildChatView::OnMembershipRevoked() {
  CloseWithPanels(false);
  // Started through Runnable and not tied to this screen, because the screen is closing and the
  // routine has to go on after it.
  Runnable::Run(OpenGuildsCR(), "OpenGuilds");
}

void GuildChatView::FinishClose() {
  // No fade here, since the screen is destroyed at the end of this method.
  OverlayNameplate(false, false);
  const TownClientManager* town = TownClientManager::Instance();
  const WorldMapClientManager* map = WorldMapClientManager::Instance();
  const bool isHome = town && town->TownMode() == TownMode::Home;
  // The plate's content is refreshed only when the player is back in the home town with the world
  // map closed.
  if (isHome && map && map->WorldMapState() == WORLDMAP_STATE::CLOSED) {
    const WorldRegionTownNameHUDUI* top = Screens::TopBar();
    if (top && top->TownNameplate()) top->TownNameplate()->UpdatePanel();
  }
  DestroySelf();
}

void GuildChatView::OnDestroyed() {
  if (s_instance == this) {
    s_instance = nullptr;  // StartPolling below does nothing if there is an instance
  } else {
    m_polling = false;  // the next instance already polls the channel
  }
  const DateTime now = TimeUtility::Server();
  // Despite its name, this holds the time at which the screen was last closed. It is left alone
  // while the server time is not yet known, and for a preloaded screen.
  if (now > TimeUtility::EPOCH_START && !Preloading) LastOpenTime = now;
  m_requestButtonUpdateCR.Stop();
  // The screen leaves the channel before the poller below takes over.
  LeaveChannel();
  if (GuildChatNotificationPoller::HasInstance()) GuildChatNotificationPoller::Instance()->StartPolling(true);
  if (TownHUDUI* town = Screens::TownHUD()) town->DisplayAchievementNotifications(0);
  m_gifts.clear();
  ChatScreen::OnDestroyed();
  OnOpened.Raise(false);
  // Reset last, because the check above and anything that reacts to the closing may still need it.
  Preloading = false;
}

// --- Guild data ---

// LocalGuildInfo() may still return the previous guild during this event, so RequestButtonCR waits one frame.
void GuildChatView::OnGuildInfoUpdated() {
  ForceRefreshRequestButton();
  // The guild can be edited only once its data is there.
  UIUtils::SetInteractive(m_EditGuildButton, LocalGuild() != nullptr);
}

void GuildChatView::OnReceiveMembers() {
  QorvGuildManager* guilds = QorvGuildManager::Instance();
  if (!guilds) return;
  // The player may have lost membership before the screen was enabled, so this is checked before
  // anything is shown.
  if (!guilds->LocalPlayerIsGuildMember()) {
    LeaveChannel();
    return OnRemovedFromGuild();
  }
  // Comes before InitChatMessages because it calls FollowChannel.
  UpdateView();
  InitChatMessages();
  UIUtils::SetInteractive(m_GuildMemberListButton, true);
  const GuildManager::Members* members = guilds->PlayerGuildMembers();
  // A missing list counts as a guild with a master, so the role is not offered before the members
  // are known. Null entries are skipped.
  const bool isLed = !members || std::ranges::any_of(*members, [](const Ref<QorvGuildMemberInfo>& a_member) {
    return a_member && a_member->Role == GuildMemberRole::MASTER;
  });
  // The flag is set only when a master really is missing. Later member updates then find it true
  // and do not repeat the offer.
  if (!isLed && !std::exchange(m_replaceGuildMasterPopupSeen, true)) OfferMasterRole();
}

void GuildChatView::UpdateView() {
  FollowChannel();
  const Ref<QorvGuildInfo> guild = LocalGuild();
  UIUtils::SetText(m_titleText, m_titleLT);
  // The name is chosen by players, so its tags are escaped and any markup in it appears as plain
  // text.
  if (guild) UIUtils::SetMadlibArgs(m_titleText, "NAME", Value(EscapeTags(guild->Name)), true);
  if (guild && m_GuildInfoView) m_GuildInfoView->UpdateView(guild);
  UpdateMembershipRequestsCount();
  ShowEmptyPrompt();
}

void GuildChatView::UpdateMembershipRequestsCount() {
  QorvGuildManager* guilds = QorvGuildManager::Instance();
  // Members who may not see join requests send no query, and the counter stays as it is.
  if (!guilds || !guilds->CanViewPendingGuildJoinRequests()) return;
  const auto show = [self = Ref(this)](const GuildManager::PendingJoins& a_requests) {
    if (!self) return;
    // With no requests the whole badge is hidden, so the 0 written to the label below is not seen.
    UIUtils::SetActive(self->m_AwaitingCountGO, !a_requests.empty());
    if (self->m_AwaitingCountText) self->m_AwaitingCountText->SetText(std::to_string(a_requests.size()));
  };
  guilds->GetGuildMembershipRequests(guilds->LocalPlayerGuildID(), show, nullptr);
}

// --- Guild without a master ---

void GuildChatView::OfferMasterRole() {
  const ResourceData& cost = QorvGuildManager::Instance()->GetGuildConfig().UsurpGuildMasterResourceCost();
  // Accepting does not pay yet. It starts AttemptReplaceMasterPayment, which settles how to pay,
  // and ReplaceMaster then sends the request. Declining has no callback.
  const auto replace = [self = Ref(this)] {
    if (self) self->AttemptReplaceMasterPayment();
  };
  QorvPlatformMessageBox* box = QorvPlatformMessageBox::GreenRed(nullptr, m_ReplaceEmptyGuildMasterRoleMessageLT,
                                                                 New<LocalizationText>("Buttons", "Replace"),
                                                                 New<LocalizationText>("Buttons", "Decline"), replace);
  if (box) box->SetGreenButtonCurrency(cost);
}

void GuildChatView::AttemptReplaceMasterPayment() {
  const ResourceData& cost = QorvGuildManager::Instance()->GetGuildConfig().UsurpGuildMasterResourceCost();
  // Used when the price is divided between two amounts. For a price of 500, a division into 300
  // and 200 calls ReplaceMaster(300, 200), while the single payment below calls ReplaceMaster(500,
  // 0).
  const auto split = [self = Ref(this)](PayThroughTemplate&, int32_t a_primary, int32_t a_secondary) {
    if (self) self->ReplaceMaster(a_primary, a_secondary);
  };
  const auto pay = [self = Ref(this)](Enums::RTYPE, int32_t a_cost) {
    if (self) self->ReplaceMaster(a_cost, 0);
  };
  RMTPurchasePrompt::QueryPurchasePayThrough(cost.ResourceType(), cost.Amount(), true, "ReplaceGuildMaster", split, pay,
                                             nullptr);
}

void GuildChatView::ReplaceMaster(int32_t a_primaryCost, int32_t a_secondaryCost) {
  // Neither callback refers to the screen, so the result is handled even if the player has closed
  // it meanwhile. After a success the new role is not set here but comes with the guild data that
  // is requested.
  const auto onDone = [] {
    if (QorvGuildManager* guilds = QorvGuildManager::Instance()) guilds->ForceGuildInfoUpdate();
  };
  const auto onError = [title = m_UsurpGuildMasterErrorT](const Ref<LocalizationText>& a_why) {
    QorvPlatformMessageBox::QorvOK(title, a_why);
  };
  ServerActionManager::Get().EnqueueVTSRequest(New<UsurpGuildMasterQueuedRequest>(
      QorvGuildManager::Instance()->LocalPlayerGuildID(), a_primaryCost, a_secondaryCost, onDone, onError));
}

// --- Shop opened above this screen ---

void GuildChatView::OnStoreOpen() {
  OverlayNameplate(false, true);
}
void GuildChatView::OnStoreClose() {
  // The plate stays down if another screen still covers its place. LowerNameplateIfInTheWay raises
  // it later.
  if (!m_isNameplateInTheWay) OverlayNameplate(true, true, true);
}

// --- Other screens ---

template <class T = SceneObject>
static T* OpenPanel(int32_t a_tid) {
  MainUICanvas* canvas = MainUICanvas::Instance();
  // An id of 0 means that no panel is set. Callers get null in both cases and have to check for
  // it.
  if (!canvas || a_tid == 0) return nullptr;
  // A plain SceneObject is the loaded object itself, while any other type is requested as a
  // component of it.
  if constexpr (std::same_as<T, SceneObject>) {
    return canvas->LoadAndInstantiateTID(a_tid);
  } else {
    return canvas->LoadAndInstantiateTID<T>(a_tid);
  }
}

void GuildChatView::OnShowMembersButtonClicked() {
  // Requested before the list opens, so that fresh member data is already on its way.
  // ShowGuildMembersView alone shows what is held.
  QorvGuildManager::Instance()->ForceGuildInfoUpdate();
  ShowGuildMembersView();
}
void GuildChatView::ShowGuildMembersView() {
  if (auto* members = OpenPanel<GuildMembersUI>(m_GuildMembersViewTID)) members->SetGuildInfoView(m_GuildInfoView);
}
void GuildChatView::OnGuildSafeInfoButtonClicked() {
  // Kept so that CloseWithPanels can close the popup together with this screen.
  m_safePopup = GuildSafeView::Open(m_GuildSafeInfoPanelTID);
}
void GuildChatView::ShowGuildSearchView() {
  OpenPanel<GuildSearchUI>(m_guildSearchUITID);
}
void GuildChatView::ShowEditGuildView() {
  auto* edit = OpenPanel<GuildCreateEditUI>(m_guildCreateEditUITID);
  if (!edit) return;
  edit->del_OnGuildLeft = [self = Ref(this)] {
    // Runs even if this screen is already gone, so a player who leaves the guild from the edit
    // screen still gets to the guild search.
    if (TownHUDUI* town = Screens::TownHUD()) town->OpenGuilds(false);
    if (self) self->CloseUI(false);
  };
}

// These screens replace this one, like tabs.
void GuildChatView::OnFriendsPanelButton() {
  // Closes this screen only if the other one really opened. Otherwise the player would be left
  // with neither.
  if (OpenPanel(m_friendsPanelTID)) CloseButtonClicked(false);
}
void GuildChatView::OnCloseFriendsPanelButton() {
  if (OpenPanel(m_closeFriendsPanelTID)) CloseButtonClicked(false);
}
void GuildChatView::OnMailboxPanelButton() {
  if (OpenPanel(m_mailboxPanelTID)) CloseButtonClicked(false);
}

}  // namespace qorv
