#include "services/mailbox/QorvMailFactory.h"

#include "analytics/events/QorvAnalytics.h"
#include "foundation/types/Describe.h"
#include "net/Account.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/RewardActions.h"
#include "services/friends/CloseFriendsManager.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/QorvGuildManager.h"
#include "services/mailbox/ExternalMessageManager.h"
#include "services/mailbox/MailboxManager.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/world/PvPData.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/Item.h"
#include "store/offers/DMOfferManager.h"
#include "store/shop/goods/StoredPurchase.h"

namespace qorv {

QORV_DESCRIBE(QorvMailFactory) {}
#define QORV_MAIL(Name)                  \
  QORV_DESCRIBE(QorvMailFactory::Name) { \
    type.In<QorvMailFactory>();          \
  }
QORV_MAIL(TokenDonatedMessage)
QORV_MAIL(RemovedFromGuildMessage)
QORV_MAIL(QorvExternalMessageRewardMessage)
QORV_MAIL(CloseFriendRewardAvailableMessage)
QORV_MAIL(CloseFriendLootBenefitMessage)
QORV_MAIL(CloseFriendDMBenefitMessage)
QORV_MAIL(CloseFriendAcceptinInvitePNMessage)
QORV_MAIL(GuildSafeNextTierPN)
QORV_MAIL(GuildRequestAcceptedPN)
QORV_MAIL(GuildRequestReceivedPN)
QORV_MAIL(FriendRequestReceivedPN)
QORV_MAIL(CloseFriendInviteConfirmationMessage)
QORV_MAIL(GuildSafeAcquiredMessage)
QORV_MAIL(PendingPurchaseMessage)
QORV_MAIL(DelayedBundle)
#undef QORV_MAIL

using RTYPE = Enums::RTYPE;

// --- Reading the first object of a message's first action ---

static Json PayloadOf(const Mailbox::Message& a_message) {
  const auto& json = a_message.Attachments.front()->JSON;
  return json && !json->empty() ? json->front() : Json();
}
static std::string TextIn(const Json& a_payload, const char* a_name) {
  return a_payload[a_name].AsText().value_or("");
}
static int32_t NumberIn(const Json& a_payload, const char* a_name) {
  return a_payload[a_name].AsInt().value_or(0);
}

// --- Crates ---

// If the server does not open the crate, the mail returns to the mailbox. It also returns if the program ends before
// the response arrives, so in this rare case the crate can be opened twice.
template <class Mail>
static void OpenCrate(Mail& a_mail, CrateData& a_crate) {
  a_mail.IsPending = true;
  const auto onRewards = [self = Ref<Mail>(&a_mail), account = Account::Number()](LootTableRewards* a_rewards) {
    if (!Account::HasChangedSince(account)) MailboxManager::Get().FinishCollecting(self, a_rewards != nullptr);
    if (self->OnRewardsRetrieved) self->OnRewardsRetrieved(a_rewards);
  };
  a_crate.GetRewards(CrateStorageLocation::None, -1, onRewards);
}

// --- Guilds ---

QorvMailFactory::TokenDonatedMessage::TokenDonatedMessage(const Message& a_message) : AutomaticMessage(a_message) {
  const Json payload = PayloadOf(a_message);
  TokenResourceID = TextIn(payload, "TokenResourceID");
  Amount = NumberIn(payload, "Amount");
  GUID id;
  if (const std::string text = TextIn(payload, "DonationID"); !text.empty() && GUID::TryParse(text, id))
    DonationID = id;
}
void QorvMailFactory::TokenDonatedMessage::Collect() {
  const auto info = PurchaseInfo::Booked(LedgerReason::Reward);
  info->gameDetails = "TokenDonationRecieved";
  if (auto* currencies = QorvCurrencyManager::Instance()) {
    currencies->LedgerResourceTokenChange(TokenResourceID, Amount, *info);
  }
  if (!DonationID) return;
  const auto done = New<CompleteTokenDonationAction>();
  done->DonationID = *DonationID;
  ServerActionManager::SendAction(done);
  ServerActionManager::PushActionsToVTSImmediately();
}

void QorvMailFactory::RemovedFromGuildMessage::Collect() {
  if (auto* guilds = QorvGuildManager::Instance()) guilds->OnRemovalReported();
}

QorvMailFactory::GuildRequestAcceptedPN::GuildRequestAcceptedPN(const Message& a_message)
    : AutomaticMessage(a_message), m_guildID(TextIn(PayloadOf(a_message), "GuildRequestAccptedGuildiID")) {}
void QorvMailFactory::GuildRequestAcceptedPN::Collect() {
  QorvGuildManager* guilds = QorvGuildManager::Instance();
  if (guilds && !m_guildID.empty()) guilds->OnAcceptedIntoGuild(m_guildID);
}

QorvMailFactory::GuildSafeAcquiredMessage::GuildSafeAcquiredMessage(const Message& a_message)
    : AutomaticMessage(a_message) {
  const Json payload = PayloadOf(a_message);
  Tier = NumberIn(payload, "GuildSafeTier");
  Rank = NumberIn(payload, "GuildSafeRank");
  TemplateID = NumberIn(payload, "GuildSafeTemplateID");
}
void QorvMailFactory::GuildSafeAcquiredMessage::Collect() {
  QorvAnalytics::GuildSafeAcquired(Tier, Rank, TemplateID);
}

// --- Rewards for invitations ---

QorvMailFactory::QorvExternalMessageRewardMessage::QorvExternalMessageRewardMessage(const Message& a_message)
    : OnlineMessage(a_message) {
  const int32_t id = NumberIn(PayloadOf(a_message), "ExternalMessageRewardTemplate");
  m_externalMessageTemplate = ExternalMessageManager::Get().GetExternalMessageTemplate(id);
}
QorvMailFactory::QorvExternalMessageRewardMessage::~QorvExternalMessageRewardMessage() = default;
const ExternalMessageRewardTemplate* QorvMailFactory::QorvExternalMessageRewardMessage::ExternalMessageTemplate()
    const {
  return m_externalMessageTemplate.Get();
}

void QorvMailFactory::QorvExternalMessageRewardMessage::Collect() {
  using Reward = ExternalMessageRewardTemplate::RewardType;
  const PlayerData* player = PlayerData::Current();
  const ExternalMessageRewardTemplate* reward = m_externalMessageTemplate.Get();
  if (!reward || !player) return;
  const auto info = New<PurchaseInfo>(LedgerReason::Purchase);
  info->itemType = QorvCurrencyManager::ExternalMessageRewardType();
  info->templateId = static_cast<uint32_t>(reward->m_templateId);
  info->transactionType = "Reward";
  info->gameDetails = reward->m_senderReward ? "Player invited enough people for the next reward tier"
                                             : "Player downloaded the game from an invite";
  if (reward->m_rewardType == Reward::Gold || reward->m_rewardType == Reward::TP) {
    const RTYPE type = reward->m_rewardType == Reward::Gold ? RTYPE::GOLD : RTYPE::TP;
    player->Info->IncrementResource(type, reward->m_rewardAmount, info.Get());
  }
  const SafeTemplate* safe =
      reward->m_rewardType == Reward::Crate ? SafeManager::Find(reward->m_rewardTemplateId) : nullptr;
  if (safe) OpenCrate(*this, *New<CrateData>(*safe, player->PvP ? player->PvP->CurrentBandID() : 0));
}

// --- Close friends ---

QorvMailFactory::CloseFriendLootBenefitMessage::CloseFriendLootBenefitMessage(const Message& a_message)
    : OnlineMessage(a_message) {
  const Json payload = PayloadOf(a_message);
  m_lootBenefit = NumberIn(payload, "LootBenefits");
  m_benefitSender = TextIn(payload, "BenefitSender");
  if (const SafeTemplate* safe = SafeManager::Find(m_lootBenefit)) m_crateData = New<CrateData>(*safe, 1);
  QorvUserManager* users = QorvUserManager::Instance();
  if (!users || m_benefitSender.empty()) return;
  users->LoadUser(m_benefitSender, [self = Ref<CloseFriendLootBenefitMessage>(this)](IAuthUser& a_user) {
    if (auto* user = dynamic_cast<Object*>(&a_user)) self->LootSender = {user, &a_user};
  });
}
QorvMailFactory::CloseFriendLootBenefitMessage::~CloseFriendLootBenefitMessage() = default;
const SafeTemplate* QorvMailFactory::CloseFriendLootBenefitMessage::Template() const {
  return m_crateData ? m_crateData->Template.Get() : nullptr;
}
void QorvMailFactory::CloseFriendLootBenefitMessage::Collect() {
  if (m_crateData) OpenCrate(*this, *m_crateData);
}

QorvMailFactory::CloseFriendDMBenefitMessage::CloseFriendDMBenefitMessage(const Message& a_message)
    : AutomaticMessage(a_message) {
  // Either a list or the JSON text of a list.
  Json skus = PayloadOf(a_message)["DMBenefits"];
  if (skus.IsText()) skus = Json::Parse(*skus.AsText());
  for (const Json& sku : skus.Items()) m_dmBenefits.push_back(sku.AsText().value_or(""));
}
void QorvMailFactory::CloseFriendDMBenefitMessage::Collect() {
  DMOfferManager* offers = DMOfferManager::Instance();
  for (const std::string& sku : m_dmBenefits) {
    const Item* item = Catalog::Get().GetItem(sku);
    const bool isOffered = item && !item->publicRelId.empty() && item->availability() == Item::Availability::Available;
    if (isOffered && offers) offers->CreateAndDisplayOffer(*item, nullptr, false, true);
  }
}

QorvMailFactory::CloseFriendInviteConfirmationMessage::CloseFriendInviteConfirmationMessage(const Message& a_message)
    : AutomaticMessage(a_message) {
  const Json payload = PayloadOf(a_message);
  m_inviteTarget = TextIn(payload, "CloseFriendInviteTarget");
  m_inviteID = TextIn(payload, "CloseFriendInviteID");
}
// If there is no response, the mail is collected again at the next start of the program.
void QorvMailFactory::CloseFriendInviteConfirmationMessage::Collect() {
  IsPending = true;
  const auto onAnswered = [self = Ref<MessageData>(this)] { MailboxManager::Get().FinishCollecting(self, true); };
  const auto onConfirmed = [onAnswered, target = m_inviteTarget] {
    onAnswered();
    CloseFriendsManager::Get().SendCloseFriendAcceptInvitePN(target);
    CloseFriendsManager::AskToBeFriends(target);
  };
  CloseFriendsManager::Get().ConfirmCloseFriendInvite(m_inviteTarget, m_inviteID, onConfirmed,
                                                      [onAnswered](const std::string&) { onAnswered(); });
}

// --- Purchases ---

std::string QorvMailFactory::DelayedBundle::CreateKey(const std::string& a_bundleName, int32_t a_itemID) {
  return KEY_PREFIX + a_bundleName + std::to_string(a_itemID);
}
QorvMailFactory::DelayedBundle::DelayedBundle(Ref<StorageItem> a_item)
    : OfflineMessage(CreateKey(a_item->m_bundleName, a_item->m_itemID), "Store", StoredPurchase::GetName(*a_item)),
      m_bundleName(a_item->m_bundleName),
      m_item(std::move(a_item)) {}
QorvMailFactory::DelayedBundle::~DelayedBundle() = default;
StorageItem* QorvMailFactory::DelayedBundle::Stored() const {
  return m_item.Get();
}

void QorvMailFactory::DelayedBundle::Collect() {
  StoredPurchase::CollectItem(m_item, [self = Ref<DelayedBundle>(this)](LootTableRewards* a_rewards) {
    // If the purchase could not be collected, it returns to the mailbox.
    const PlayerData* player = a_rewards ? nullptr : PlayerData::Current();
    const bool waits = player && player->Info->PurchaseStorage->InStorage(self->m_item->m_itemID);
    if (waits) MailboxManager::Get().AddMessage(self, nullptr);
    if (self->m_del_rewardsRetrieved) self->m_del_rewardsRetrieved(a_rewards);
  });
}

// --- Creating entries ---

using Maker = Ref<MailFactory::MessageData> (*)(const Mailbox::Message&);

template <class T>
static Ref<MailFactory::MessageData> Make(const Mailbox::Message& a_message) {
  return New<T>(a_message);
}

Ref<MailFactory::MessageData> QorvMailFactory::ExtractMessageData(const Message& a_message) {
  static const std::map<std::string, Maker> kinds = {
      {"TokenDonation", &Make<TokenDonatedMessage>},
      {"RemovedFromGuild", &Make<RemovedFromGuildMessage>},
      {"ExternalMessageReward", &Make<QorvExternalMessageRewardMessage>},
      {"CloseFriendRewardAvailable", &Make<CloseFriendRewardAvailableMessage>},
      {"CloseFriendLootBenefit", &Make<CloseFriendLootBenefitMessage>},
      {"CloseFriendDMBenefit", &Make<CloseFriendDMBenefitMessage>},
      {"CloseFriendAcceptInvitePN", &Make<CloseFriendAcceptinInvitePNMessage>},
      {"GuildSafeNextTierPN", &Make<GuildSafeNextTierPN>},
      {"GuildRequestAcceptedPN", &Make<GuildRequestAcceptedPN>},
      {"GuildRequestReceivedPN", &Make<GuildRequestReceivedPN>},
      {"FriendRequestReceivedPN", &Make<FriendRequestReceivedPN>},
      {"CloseFriendInviteConfirmation", &Make<CloseFriendInviteConfirmationMessage>},
      {"GuildSafeAcquired", &Make<GuildSafeAcquiredMessage>},
      {"QorvPendingPurchase", &Make<PendingPurchaseMessage>}};
  const auto kind = a_message.Attachments.empty() ? kinds.end() : kinds.find(a_message.Attachments.front()->Action);
  return kind == kinds.end() ? Make<CustomerSupportMessage>(a_message) : kind->second(a_message);
}

}  // namespace qorv
