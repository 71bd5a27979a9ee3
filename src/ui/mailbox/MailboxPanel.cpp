#include "ui/mailbox/MailboxPanel.h"

#include <algorithm>

#include "analytics/events/QorvAnalytics.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Visual.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/Account.h"
#include "platform/tasks/Runnable.h"
#include "services/friends/QorvFriendManager.h"
#include "services/friends/QorvUserManager.h"
#include "services/friends/SocialGift.h"
#include "services/guild/QorvGuildManager.h"
#include "services/mailbox/QorvMailFactory.h"
#include "services/mailbox/QorvMailboxManager.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/ports/ClientPort.h"
#include "store/purchases/Creator.h"
#include "store/shop/QorvStoreManager.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/flow/OpenScreen.h"
#include "ui/friends/FriendsUI.h"
#include "ui/guild/GuildInfoView.h"
#include "ui/hud/BlockWorldInteractionBehavior.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/ResourceShowerSettings.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/mailbox/MailboxMessageView.h"
#include "ui/safes/LootRewardInfo.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/safes/SafeOpenUI.h"
#include "ui/widgets/RowList.h"

namespace qorv {

QORV_DESCRIBE(MailboxPanel) {
  QORV_FIELDS(m_baseCanvasGroup, m_list, m_noRows, m_noUnreadMessagesPrompt, m_pickPrompt, m_GuildTabGO, m_friendsNotif,
              m_messageDetails, m_expiredMessageText, m_externalMessageRewardInviterTitle,
              m_externalMessageRewardInviterBody, m_externalMessageRewardReceiverTitle,
              m_externalMessageRewardReceiverBody, m_cfLootBenefitSubject, m_expiredDisplaySeconds, m_refreshTime);
  QORV_METHODS(GuildTabClicked, OnFriendsPanelButton, CloseButtonClicked);
}

using Mails = QorvMailFactory;
using RTYPE = Enums::RTYPE;
using RARITY = Enums::RARITY;
using Reveal = SafePrefabType;

LogSubSystem& MailboxPanel::SubSys = LogSubSystem::Create("MailboxPanel", LogLevel::All);

static Ref<MailboxPanel> s_instance;

MailboxPanel::MailboxPanel() = default;
MailboxPanel::~MailboxPanel() = default;
MailboxPanel* MailboxPanel::Instance() {
  return s_instance.Get();
}

static QorvMailboxManager* TheMailbox() {
  return MailboxManager::HasInstance() ? QorvMailboxManager::InstanceAsQorvMailboxManager() : nullptr;
}

bool MailboxPanel::HasActions() {
  const QorvMailboxManager* mailbox = TheMailbox();
  return mailbox && std::ranges::any_of(mailbox->Mail(), [&](const Ref<Entry>& a_entry) {
           return !a_entry->IsHidden() && !mailbox->IsExpired(a_entry.Get()) && !mailbox->IsViewed(*a_entry);
         });
}

// --- Opening and closing ---

void MailboxPanel::OnCreated() {
  SafeOpenUI::OnFadeInOutPeak.AddWhileRunning(this, &MailboxPanel::OnOpenSafeShown);
  s_instance = this;
  ResourceBarPanel::OnResourceClicked.Add(this, &MailboxPanel::CloseButtonClicked);
  if (auto* blocker = Owner().Get<BlockWorldInteractionBehavior>()) {
    blocker->OnHideCallback = [this] { CloseButtonClicked(); };
  }
  if (m_list) m_list->onMade.Add(this, &MailboxPanel::OnRowCreated);
}

void MailboxPanel::OnStarted() {
  if (m_messageDetails) {
    m_messageDetails->del_CollectButtonClicked = [this](MailboxMessageView& a_view) { OnCollectButtonClicked(a_view); };
    m_messageDetails->OnDeleteClicked = [this](MailboxMessageView& a_view) { DeleteMessage(a_view.Shown()); };
    m_messageDetails->del_OnBlockClicked = [this](const Ref<Entry>& a_request) { DeleteMessage(a_request); };
  }
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  UIUtils::SetActive(m_GuildTabGO,
                     guilds && guilds->GuildServiceEnabled() &&
                         GuildInfoView::TownLevel() >= guilds->GetGuildConfig().JoinGuildMinPlayerLevel());
  UIUtils::SetActive(m_friendsNotif, FriendsUI::HasActions());
  SetupPanel();
}

void MailboxPanel::OnEnabled() {
  QorvBaseUI::OnEnabled();
  if (QorvMailboxManager* mailbox = TheMailbox()) {
    mailbox->OnMailRetrieved.Add(this, &MailboxPanel::OnMailRetrieved);
    mailbox->OnNotCollected.Add(this, &MailboxPanel::OnNotCollected);
  }
  Start(UpdateCR());
}
void MailboxPanel::OnDisabled() {
  QorvBaseUI::OnDisabled();
  OpenMeteorUI::OnShow.Remove(this, &MailboxPanel::OnOpenSafeShown);
  if (QorvMailboxManager* mailbox = TheMailbox()) {
    mailbox->OnMailRetrieved.Remove(this, &MailboxPanel::OnMailRetrieved);
    mailbox->OnNotCollected.Remove(this, &MailboxPanel::OnNotCollected);
  }
}

void MailboxPanel::OnDestroyed() {
  m_heldBars = {};
  if (s_instance == this) s_instance = nullptr;
  if (TownHUDUI* town = Screens::TownHUD()) town->ShowDefenseNotification();
}

void MailboxPanel::GuildTabClicked() {
  if (TownHUDUI* town = Screens::TownHUD()) town->OpenGuilds(false);
  BaseClose(false);
}
void MailboxPanel::OnFriendsPanelButton() {
  if (OpenScreen(&QorvUISettings::FriendsUITID)) BaseClose(false);
}
void MailboxPanel::CloseButtonClicked() {
  if (TownHUDUI* town = Screens::TownHUD()) town->ShowSocialNotification();
  BaseClose(true);
}

// --- List ---

static const MailFactory::OnlineMessage* Expiring(const MailFactory::MessageData& a_entry) {
  const auto* online = dynamic_cast<const MailFactory::OnlineMessage*>(&a_entry);
  return online && online->Expires() ? online : nullptr;
}
static bool IsListable(const MailFactory::MessageData& a_entry) {
  const auto* online = Expiring(a_entry);
  return !a_entry.IsHidden() && !(online && online->ExpirationTime() < Clock::Utc());
}
static bool IsMessageExpired(const Ref<MailFactory::MessageData>& a_entry) {
  const auto* online = a_entry ? Expiring(*a_entry) : nullptr;
  return online && online->ExpirationTime() <= Clock::Utc();
}

// Lists the current messages and marks all of them as seen.
void MailboxPanel::SetupPanel() {
  QorvMailboxManager* mailbox = TheMailbox();
  m_mailboxMessages.clear();
  const MailboxManager::Entries mail = mailbox ? mailbox->Mail() : MailboxManager::Entries();
  std::ranges::copy_if(mail, std::back_inserter(m_mailboxMessages),
                       [](const Ref<Entry>& a_entry) { return IsListable(*a_entry); });
  for (const Ref<Entry>& entry : mail) mailbox->MarkAsViewed(*entry);
  if (TownHUDUI* town = Screens::TownHUD()) town->ShowSocialNotification();
  ShowRows();
  if (m_list) m_list->ScrollTo(0);
}

void MailboxPanel::OnRowCreated(SceneObject* a_row) {
  auto* view = a_row->Get<MailboxMessageView>();
  if (view) view->del_OpenButtonClicked = [this](MailboxMessageView& a_view) { OnRowClicked(a_view); };
}

static bool HasUnknownSenders(const std::vector<Ref<MailFactory::MessageData>>& a_entries) {
  const QorvMailboxManager* mailbox = TheMailbox();
  return mailbox && std::ranges::any_of(a_entries, [&](const Ref<MailFactory::MessageData>& a_entry) {
           return !a_entry->Sender().empty() && !mailbox->GetSender(a_entry->Sender());
         });
}

// An empty list may only mean that the mail could not be loaded.
void MailboxPanel::ShowWhyEmpty() {
  const bool isReachable = TheMailbox() && TheMailbox()->IsReachable();
  if (m_noRows) m_noRows->SetEnabled(isReachable);
  if (!m_noUnreadMessagesPrompt) return;
  const char* why = isReachable ? "Nobody" : "NetworkUnavailable";
  UIUtils::SetText(m_noUnreadMessagesPrompt->Get<Visual>(), New<LocalizationText>("Mail", why));
}

void MailboxPanel::ShowRows() {
  m_hasUnknownSenders = HasUnknownSenders(m_mailboxMessages);
  ShowWhyEmpty();
  UIUtils::SetActive(m_noUnreadMessagesPrompt, m_mailboxMessages.empty());
  UIUtils::SetActive(m_pickPrompt, !m_mailboxMessages.empty());
  if (!m_list) return;
  m_list->Fill(m_mailboxMessages.size(), [this](SceneObject& a_row, int a_index) {
    auto* view = a_row.Get<MailboxMessageView>();
    if (!view) return;
    const Ref<Entry>& entry = m_mailboxMessages[static_cast<size_t>(a_index)];
    view->UpdateView(entry);
    // Compares the keys, because a download may have replaced the entry.
    const Ref<Entry> open =
        m_messageDetails && m_messageDetails->Owner().Active() ? m_messageDetails->Shown() : nullptr;
    view->SetPicked(open && open->Key() == entry->Key());
  });
}

void MailboxPanel::FinishCollecting(const std::string& a_key) {
  m_collected.erase(a_key);
  if (m_collected.empty()) m_heldBars = {};
}
void MailboxPanel::HideMessageAndDestroy(const std::string& a_key) {
  FinishCollecting(a_key);
  if (m_messageDetails && m_messageDetails->Shown() && m_messageDetails->Shown()->Key() == a_key) {
    UIUtils::SetActive(m_messageDetails, false);
  }
  const auto row =
      std::ranges::find(m_mailboxMessages, a_key, [](const Ref<Entry>& a_entry) { return a_entry->Key(); });
  if (row == m_mailboxMessages.end()) return;
  m_mailboxMessages.erase(row);
  ShowRows();
}

Routine MailboxPanel::UpdateCR() {
  co_await NextFrame();
  while (true) {
    UpdateUI();
    co_await Seconds(m_refreshTime);
  }
}

void MailboxPanel::UpdateUI() {
  const DateTime gone = Clock::Utc() - TimeSpan::FromSeconds(m_expiredDisplaySeconds);
  const size_t over = std::erase_if(m_mailboxMessages, [&](const Ref<Entry>& a_entry) {
    const auto* online = Expiring(*a_entry);
    return online && online->ExpirationTime() < gone;
  });
  if (over > 0) ShowRows();
  for (int i = 0; m_list && i < m_list->Count(); ++i) {
    const SceneObject* row = m_list->Row(i);
    if (auto* view = row ? row->Get<MailboxMessageView>() : nullptr) view->RefreshExpirationTime();
  }
  if (m_messageDetails && m_messageDetails->Owner().Active()) m_messageDetails->RefreshExpirationTime();
  FollowMailbox();
}

// Updates the list, because messages can also disappear without the player's action, for example if a request is
// cancelled or the account changes.
void MailboxPanel::FollowMailbox() {
  const QorvMailboxManager* mailbox = TheMailbox();
  const MailboxManager::Entries mail = mailbox ? mailbox->Mail() : MailboxManager::Entries();
  const auto keysOf = [](const std::vector<Ref<Entry>>& a_entries) {
    std::set<std::string_view> keys;
    for (const Ref<Entry>& entry : a_entries) keys.insert(entry->Key());
    return keys;
  };
  const std::set<std::string_view> held = keysOf(mail);
  const auto isGone = [&](const Ref<Entry>& a_entry) {
    return !held.contains(a_entry->Key()) && !m_collected.contains(a_entry->Key());
  };
  const Ref<Entry> open = m_messageDetails ? m_messageDetails->Shown() : nullptr;
  if (open && isGone(open)) UIUtils::SetActive(m_messageDetails, false);
  if (std::erase_if(m_mailboxMessages, isGone) > 0) ShowRows();
  const std::set<std::string_view> listed = keysOf(m_mailboxMessages);
  const bool hasNews = std::ranges::any_of(
      mail, [&](const Ref<Entry>& a_entry) { return IsListable(*a_entry) && !listed.contains(a_entry->Key()); });
  if (hasNews) SetupPanel();
}

// New messages are listed before their sender is known, so refresh their rows later.
void MailboxPanel::OnMailRetrieved() {
  FollowMailbox();
  ShowWhyEmpty();
  if (!m_hasUnknownSenders) return;
  m_hasUnknownSenders = HasUnknownSenders(m_mailboxMessages);
  if (m_list) m_list->Refresh();
  RefreshDetails();
}
void MailboxPanel::RefreshDetails() {
  if (m_messageDetails && m_messageDetails->Owner().Active()) m_messageDetails->UpdateView(m_messageDetails->Shown());
}

// --- Single messages ---

// Returns true for messages without a text to read. Tapping their row collects the rewards immediately.
static bool AutoCollectMailContents(const MailFactory::MessageData& a_entry) {
  const auto* bundle = dynamic_cast<const Mails::DelayedBundle*>(&a_entry);
  const auto* reward = dynamic_cast<const Mails::QorvExternalMessageRewardMessage*>(&a_entry);
  return (bundle && bundle->Stored()) || (reward && reward->ExternalMessageTemplate()) ||
         dynamic_cast<const Mails::CloseFriendLootBenefitMessage*>(&a_entry);
}

void MailboxPanel::OnRowClicked(MailboxMessageView& a_row) {
  if (!a_row.Shown()) return;
  AutoCollectMailContents(*a_row.Shown()) ? OnCollectButtonClicked(a_row) : OnOpenButtonClicked(a_row);
}

void MailboxPanel::OnOpenButtonClicked(MailboxMessageView& a_row) {
  const Ref<Entry> entry = a_row.Shown();
  if (!m_messageDetails || IsMessageExpired(entry)) return;
  UIUtils::SetActive(m_messageDetails, true);
  m_messageDetails->UpdateView(entry);
  a_row.UpdateView(entry);
  if (m_list) m_list->Refresh();
}

void MailboxPanel::DeleteMessage(const Ref<Entry>& a_entry) {
  QorvMailboxManager* mailbox = TheMailbox();
  if (!a_entry || !mailbox) return;
  if (As<MailFactory::FriendMessage>(a_entry)) {
    QorvAnalytics::CloseFriendResponse(a_entry->Sender(), QorvUserManager::LocalPlayerHandleID(), false, false);
  }
  if (mailbox->DeleteMessage(a_entry->Key())) HideMessageAndDestroy(a_entry->Key());
}

void MailboxPanel::OpenFriendRequest(const std::string& a_playerHandleID) {
  for (const Ref<Entry>& entry : std::vector(m_mailboxMessages)) {
    if (!As<MailFactory::FriendRequest>(entry) || entry->Sender() != a_playerHandleID || !m_messageDetails) continue;
    m_messageDetails->UpdateView(entry);
    OnOpenButtonClicked(*m_messageDetails);
  }
}
void MailboxPanel::OpenGuildRequest(const std::string& a_playerHandleID) {
  for (const Ref<Entry>& entry : std::vector(m_mailboxMessages)) {
    if (entry->Sender() != a_playerHandleID || !m_messageDetails) continue;
    m_messageDetails->UpdateView(entry);
    OnRowClicked(*m_messageDetails);
  }
}

// --- Collecting ---

// Returns false if the letter contains a booster that no event can use now. The player would lose it by collecting.
static bool CanUseGifts(const Ref<MailFactory::MessageData>& a_entry) {
  const auto letter = As<MailFactory::CustomerSupportMessage>(a_entry);
  return !letter || std::ranges::all_of(letter->Gifts(), &Creator::CanCreateProduct, &SocialGift::SKU);
}

void MailboxPanel::OnCollectButtonClicked(MailboxMessageView& a_row) {
  const Ref<Entry> entry = a_row.Shown();
  QorvMailboxManager* mailbox = TheMailbox();
  if (!entry || !mailbox) return;
  if (!mailbox->Holds(entry->Key())) return FollowMailbox();  // already being collected, or deleted
  a_row.UpdateView(entry);
  if (IsMessageExpired(entry)) {
    QorvPlatformMessageBox::QorvOK(m_expiredMessageText);
    return;
  }
  if (!CanUseGifts(entry)) {
    QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Mail", "NotNow"));
    return;
  }
  // Must be called before CollectMessage, which delivers the rewards of local messages immediately.
  const bool staysForLoot = PrepareLoot(a_row, entry);
  if (staysForLoot) {
    m_collected.insert(entry->Key());
    m_heldBars = BarHold(RTYPE::NONE);
  }
  mailbox->CollectMessage(entry);
  if (!staysForLoot && !mailbox->Holds(entry->Key())) HideMessageAndDestroy(entry->Key());
  RefreshDetails();
}

void MailboxPanel::OnNotCollected(const std::string& a_key) {
  FinishCollecting(a_key);
  FollowMailbox();
  RefreshDetails();
}

static Reveal RevealOf(const SafeTemplate* a_safe) {
  return a_safe ? a_safe->OpenSafePrefabType : Reveal::NONE;
}

// The letter does not know the amount, so the counter shows it.
static void OnFriendGiftCollected(bool a_isCollected) {
  constexpr float c_secondsInSight = 2;
  if (!a_isCollected || !s_instance || !Screens::Bars()) return;
  Screens::Bars()->OverlayResourceForSecs(RTYPE::GOLD, true, true, c_secondsInSight, false);
}

static bool HasOnlyResources(const LootTableRewards& a_rewards) {
  return std::ranges::all_of(
      a_rewards.Rewards, [](const Ref<LootTableReward>& a_reward) { return As<ResourceReward>(a_reward) != nullptr; });
}

static RARITY HighestCrystal(const LootTableRewards& a_rewards) {
  RARITY highest = RARITY::COMMON;
  for (const Ref<LootTableReward>& reward : a_rewards.Rewards) {
    const auto* crystal = dynamic_cast<const CrystalAttributeDataReward*>(reward.Get());
    if (crystal && crystal->AttributeData()) highest = std::max(highest, crystal->AttributeData()->Rarity);
  }
  return highest;
}

// Replaces a general type by the one that suits the rewards.
static Reveal ChooseReveal(const LootTableRewards& a_rewards, Reveal a_type) {
  if (a_type == Reveal::NONE) return SafeOpenUI::CrateFor(a_rewards);
  if (a_type != Reveal::METEOR_STARTER) return a_type;
  const std::map<RARITY, Reveal> kinds = {{RARITY::RARE, Reveal::METEOR_RARE},
                                          {RARITY::EPIC, Reveal::METEOR_EPIC},
                                          {RARITY::LEGENDARY, Reveal::METEOR_LEGENDARY}};
  const auto kind = kinds.find(HighestCrystal(a_rewards));
  return kind != kinds.end() ? kind->second : a_type;
}

// Displays rewards that arrive after the mailbox was closed. The resource bars already show resources.
static void ShowLateLoot(const Ref<LootTableRewards>& a_rewards, Reveal a_type, bool a_isMeteor) {
  if (a_rewards && HasOnlyResources(*a_rewards)) return;
  if (!a_rewards) {
    QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Mail", "Refused"));
  } else if (a_isMeteor) {
    auto* meteor = OpenScreen<OpenMeteorUI>(&QorvUISettings::OpenMeteorTID);
    if (meteor) meteor->Show(a_rewards, nullptr, nullptr);
  } else {
    SafeOpenUI::OpenSafeOpen(a_rewards, nullptr, nullptr, ChooseReveal(*a_rewards, a_type), -1);
  }
}

bool MailboxPanel::PrepareLoot(MailboxMessageView& a_row, const Ref<Entry>& a_entry) {
  if (const Ref<MailFactory::SocialGiftReceipt> gift = As<MailFactory::SocialGiftReceipt>(a_entry)) {
    gift->OnGiftCollected.Add(&OnFriendGiftCollected);
    return false;
  }
  const MailboxMessageView::GiftInfo gifts = a_row.Gifts();
  Source source{gifts.gold, gifts.dust, gifts.tp, a_row.ShowerSettings()};
  // Stored in the message, so the callback must not hold a reference to this screen.
  const auto display = [key = a_entry->Key()](Source a_source) {
    return [key, a_source, account = Account::Number()](const Ref<LootTableRewards>& a_rewards) {
      // As in DisplayLoot, no box for missing rewards is shown during a reconnection.
      if (s_instance) {
        s_instance->Start(s_instance->DisplayLoot(a_rewards, key, a_source));
      } else if (!Account::HasChangedSince(account) && (a_rewards || !ClientPort::Get().ReconnectingPlayer())) {
        const auto show = [a_rewards, a_source] { ShowLateLoot(a_rewards, a_source.reveal, a_source.isMeteor); };
        Runnable::Run(Screens::ShowWhenTownIsFreeCR(show), "ShowLateLoot");
      }
    };
  };
  if (const Ref<Mails::DelayedBundle> bundle = As<Mails::DelayedBundle>(a_entry); bundle && bundle->Stored()) {
    if (const auto* safe = dynamic_cast<const StorageSafe*>(bundle->Stored())) {
      source.reveal = RevealOf(SafeManager::Find(safe->m_safeID));
    } else {
      source.reveal = Reveal::METEOR_STARTER;
      source.isMeteor = true;
    }
    bundle->m_del_rewardsRetrieved = display(source);
    return true;
  }
  if (const Ref<Mails::CloseFriendLootBenefitMessage> loot = As<Mails::CloseFriendLootBenefitMessage>(a_entry)) {
    source.reveal = RevealOf(loot->Template());
    loot->OnRewardsRetrieved = display(source);
    return loot->Template() != nullptr;
  }
  if (const Ref<Mails::QorvExternalMessageRewardMessage> invitation =
          As<Mails::QorvExternalMessageRewardMessage>(a_entry)) {
    const ExternalMessageRewardTemplate* reward = invitation->ExternalMessageTemplate();
    const bool isCrate = reward && reward->m_rewardType == ExternalMessageRewardTemplate::RewardType::Crate;
    const SafeTemplate* safe = isCrate ? SafeManager::Find(reward->m_rewardTemplateId) : nullptr;
    if (!safe) return false;
    source.reveal = RevealOf(safe);
    invitation->OnRewardsRetrieved = display(source);
    return true;
  }
  const Ref<MailFactory::CustomerSupportMessage> notice = As<MailFactory::CustomerSupportMessage>(a_entry);
  if (!notice || notice->Gifts().empty() || !QorvFriendManager::Instance()) return false;
  if (!gifts.onlyResources) {
    source.reveal = gifts.crateID < 1 ? gifts.crystalType : RevealOf(SafeManager::Find(gifts.crateID));
  }
  // GiftsReceived holds only one callback, so set it when these gifts are requested, not earlier.
  notice->OnCollecting = [show = display(source)] {
    QorvFriendManager::Instance()->GiftsReceived = [show] {
      QorvStoreManager::Get().RegisterPurchaseCallback(
          [show](LootBundle& a_bundle) { show(a_bundle.HasGoods() ? a_bundle.GetAllRewards() : nullptr); });
    };
  };
  return true;
}

// --- Displaying rewards ---

Routine MailboxPanel::DisplayLoot(Ref<LootTableRewards> a_rewards, std::string a_key, Source a_source) {
  if (!a_rewards) {
    // During a reconnection, another box already explains what has happened.
    if (!ClientPort::Get().ReconnectingPlayer()) {
      QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Mail", "Refused"));
    }
    HideMessageAndDestroy(a_key);
    co_return;
  }
  // The player may have collected several messages before the first rewards arrived.
  co_await While([this] { return m_openMeteorUI || SafeOpenUI::IsOpen(); });
  const bool isResources = HasOnlyResources(*a_rewards);
  // Opens OpenMeteorUI only now, because it covers the whole screen.
  if (!isResources && a_source.isMeteor) m_openMeteorUI = OpenScreen<OpenMeteorUI>(&QorvUISettings::OpenMeteorTID);
  isResources ? ShowShowers(*a_rewards, a_source) : ShowReveal(a_rewards, a_source.reveal);
  co_await While([] {
    const WorldRegionTownNameHUDUI* top = Screens::TopBar();
    return top && top->HasActiveResourceShowers();
  });
  HideMessageAndDestroy(a_key);
}

void MailboxPanel::ShowShowers(const LootTableRewards& a_rewards, const Source& a_source) {
  WorldRegionTownNameHUDUI* top = Screens::TopBar();
  const PlayerData* player = PlayerData::Current();
  for (const Ref<LootTableReward>& reward : a_rewards.Rewards) {
    const RTYPE type = As<ResourceReward>(reward)->ResourceType();
    const Vector3 from = type == RTYPE::GOLD ? a_source.gold : type == RTYPE::DUST ? a_source.dust : a_source.tp;
    if (!top || !player) continue;
    top->GenerateResourceShower(from, type, reward->Amount, player->Info->GetResourceBalance(type),
                                a_source.shower.Get());
  }
}

void MailboxPanel::ShowReveal(const Ref<LootTableRewards>& a_rewards, Reveal a_type) {
  const auto loot = New<LootRewardInfo>(a_rewards, nullptr);
  const auto onClosed = [self = Ref<MailboxPanel>(this)] {
    if (self) self->ClosedCrateRewardsCallback();
  };
  if (m_openMeteorUI) {
    m_openMeteorUI->Show(loot, onClosed);
    OpenMeteorUI::OnShow.Add(this, &MailboxPanel::OnOpenSafeShown);
    OnOpenSafeShown(true);
  } else {
    SafeOpenUI::OpenSafeOpen(loot, onClosed, true, ChooseReveal(*a_rewards, a_type), -1);
  }
}

void MailboxPanel::OnOpenSafeShown(bool a_shown) {
  if (!a_shown) OpenMeteorUI::OnShow.Remove(this, &MailboxPanel::OnOpenSafeShown);
  if (!m_baseCanvasGroup) return;
  m_baseCanvasGroup->SetOpacity(a_shown ? 0 : 1);
  m_baseCanvasGroup->SetInteractive(!a_shown);
  m_baseCanvasGroup->SetBlocksHits(!a_shown);
}

// SafeOpenUI fades out by itself and then shows this screen again.
void MailboxPanel::ClosedCrateRewardsCallback() {
  if (WorldRegionTownNameHUDUI* top = Screens::TopBar()) top->UpdateSAFEIndicators(false, false);
  DropMeteorUI();
}
void MailboxPanel::DropMeteorUI() {
  if (m_openMeteorUI) Destroy(&m_openMeteorUI->Owner());
  m_openMeteorUI = nullptr;
}

}  // namespace qorv
