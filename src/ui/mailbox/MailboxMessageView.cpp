#include "ui/mailbox/MailboxMessageView.h"

#include <algorithm>
#include <cctype>

#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/text/MarkUp.h"
#include "engine/view/Texture.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "localisation/MadlibBlock.h"
#include "localisation/STKey.h"
#include "localisation/StringTable.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/friends/SocialGift.h"
#include "services/mailbox/QorvMailFactory.h"
#include "services/mailbox/QorvMailboxManager.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/player/PlayerRecords.h"
#include "store/purchases/Factory.h"
#include "store/shop/goods/IItemDisplayProvider.h"
#include "store/shop/goods/StoredPurchase.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/icons/ImageSwapper.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/hud/ResourceShowerSettings.h"
#include "ui/mailbox/MailboxPanel.h"

namespace qorv {

QORV_DESCRIBE(MailboxSocialGiftView) {
  QORV_FIELDS(m_icon, m_quantity);
}
QORV_DESCRIBE(MailboxMessageView) {
  QORV_FIELDS(m_background, m_UnreadIcon, m_Icon, m_SenderName, m_Subject, m_MessageBody, m_MessageBodyGO, m_bodyScroll,
              m_ExpiresOnGO, m_ExpiresOnValueText, m_openBtnText, m_GiftsGO, m_GiftsViews, m_CollectButton, m_giftIcon,
              m_binIcon, m_resourceShowerSettings, m_blockButton, m_deleteObject, m_deleteText, m_collectText,
              m_exipredMessageText, m_ConfirmBlockPlayer, m_BlockSuccessfulMsg, m_BlockErrorMsg);
  QORV_METHODS(OnOpenButtonClicked, OnCollectButtonClicked, OnDeleteButton, OnBlockButtonClicked);
}

using Mails = QorvMailFactory;

static Ref<LocalizationText> MailText(const char* a_key) {
  return New<LocalizationText>("Mail", a_key);
}
static std::string Filled(const Ref<LocalizationText>& a_text, const MadlibBlock& a_args) {
  return a_text ? a_text->GetStringWithFormat(a_args) : "";
}

// --- MailboxSocialGiftView ---

MailboxSocialGiftView::MailboxSocialGiftView() = default;
MailboxSocialGiftView::~MailboxSocialGiftView() = default;

IItemDisplayProvider* MailboxSocialGiftView::GetDisplayProvider(const std::string& a_sku) {
  return Factory::ItemFactory().GetCreator<IItemDisplayProvider>(a_sku);
}

// The icon of a safe that contains only tokens of one kind shows the unit or tower, so the number must count the
// tokens.
static int32_t TokensPerItem(const IItemDisplayProvider& a_provider, const std::optional<ItemDisplayData>& a_data) {
  if (!a_data || a_data->ItemCategory != ItemDisplayData::Category::SAFE) return 1;
  const SafeTemplate* safe = SafeManager::Find(a_provider.GetItemTemplateID());
  return safe && safe->LootTableIDs.size() == 1 ? std::max(1, safe->LootTableIDs.front()->m_overrideAmount) : 1;
}

void MailboxSocialGiftView::Init(const SocialGift& a_gift) {
  const IItemDisplayProvider* provider = GetDisplayProvider(a_gift.SKU());
  const std::optional<ItemDisplayData> data = provider ? provider->GetItemDisplayData() : std::nullopt;
  const LocSettings& texts = LocSettings::Current();
  const bool isCurrency = Exchange::GetCurrency(a_gift.SKU()) != nullptr;
  if (provider && !isCurrency) {
    texts.SetAsMultipleText(m_quantity, a_gift.Quantity() * TokensPerItem(*provider, data));
  } else {
    texts.SetAsNumberText(m_quantity, a_gift.Quantity(), provider != nullptr);
  }
  if (data) SpriteDisplayData::UpdateImage(m_icon, data->Image);
  UIUtils::SetActive(m_icon, data && data->Image != 0);
}

// --- MailboxMessageView ---

MailboxMessageView::MailboxMessageView() = default;
MailboxMessageView::~MailboxMessageView() = default;
ResourceShowerSettings* MailboxMessageView::ShowerSettings() const {
  return m_resourceShowerSettings.Get();
}

static bool IsPurchase(const MailFactory::MessageData& a_entry) {
  return dynamic_cast<const Mails::PendingPurchaseMessage*>(&a_entry) != nullptr;
}
static const std::vector<Ref<SocialGift>>& GiftsOf(const MailFactory::MessageData& a_entry) {
  static const std::vector<Ref<SocialGift>> none;
  const auto* notice = dynamic_cast<const MailFactory::CustomerSupportMessage*>(&a_entry);
  return notice ? notice->Gifts() : none;
}

IAuthUser* MailboxMessageView::SenderOf(const Entry& a_entry) const {
  const auto* loot = dynamic_cast<const Mails::CloseFriendLootBenefitMessage*>(&a_entry);
  if (loot && loot->LootSender) return loot->LootSender.Get();
  const MailboxManager* mailbox = MailboxManager::Instance();
  return mailbox ? mailbox->GetSender(a_entry.Sender()) : nullptr;
}

std::string MailboxMessageView::SenderName() const {
  const auto* mailbox = QorvMailboxManager::InstanceAsQorvMailboxManager();
  const auto* bundle = dynamic_cast<const Mails::DelayedBundle*>(m_message.Get());
  const bool isGift = bundle && bundle->BundleName().empty();  // was enclosed in a letter
  if (mailbox && (isGift || IsPurchase(*m_message))) {
    return mailbox->PendingPurchaseSenderName() ? mailbox->PendingPurchaseSenderName()->Text() : "";
  }
  if (mailbox && bundle) {
    MadlibBlock args;
    args.AddArg("Bundle", bundle->BundleName());
    return Filled(Ref<LocalizationText>(mailbox->MsgDelayedBundle()), args);
  }
  const IAuthUser* sender = SenderOf(*m_message);
  return sender ? EscapeTags(sender->userName()) : "";
}

// Escapes markup in texts that were written by players.
static std::string Plain(const std::string& a_text, const IAuthUser* a_sender) {
  return a_sender ? EscapeTags(a_text) : a_text;
}

// Escapes the characters that have a meaning in text templates.
static std::string Escaped(const std::string& a_text) {
  std::string escaped;
  for (const char character : a_text) {
    if (std::string_view("#$&{}%\\").find(character) != std::string_view::npos) escaped += '\\';
    escaped += character;
  }
  return escaped;
}

// Returns true if the subject is the key of a localised text. Players may also write subjects with underscores, so the
// key must exist.
static bool IsTextKey(const std::string& a_subject) {
  const bool isName = std::ranges::all_of(a_subject, [](char a_character) {
    return std::isalnum(static_cast<unsigned char>(a_character)) || a_character == '_';
  });
  bool isFound = false;
  if (isName && a_subject.find('_') != std::string::npos) StringTable::Get().GetString(STKey(a_subject), isFound);
  return isFound;
}

std::string MailboxMessageView::Subject() const {
  const MailboxPanel* panel = MailboxPanel::Instance();
  const IAuthUser* sender = SenderOf(*m_message);
  const std::string& subject = m_message->Subject();
  MadlibBlock args;
  if (const auto* reward = dynamic_cast<const Mails::QorvExternalMessageRewardMessage*>(m_message.Get())) {
    const bool isInviter = reward->ExternalMessageTemplate() && reward->ExternalMessageTemplate()->m_senderReward;
    return panel ? Filled(isInviter ? panel->ExternalMessageRewardInviterTitle()
                                    : panel->ExternalMessageRewardReceiverTitle(),
                          args)
                 : "";
  }
  const auto* loot = dynamic_cast<const Mails::CloseFriendLootBenefitMessage*>(m_message.Get());
  if (loot && panel && loot->Template() && sender) {
    args.AddArg("USER", EscapeTags(sender->userName()));
    args.AddArg("LOOT", loot->Template()->DisplayName ? loot->Template()->DisplayName->Text() : std::string());
    return Filled(panel->CloseFriendLootBenefitSubject(), args);
  }
  if (!IsTextKey(subject)) {
    const MailboxManager* mailbox = MailboxManager::Instance();
    args.AddArg("TEXT", Escaped(Plain(subject, sender)));
    return mailbox ? Filled(mailbox->MsgTextGeneric(), args) : subject;
  }
  args.AddArg("NAME", SenderName());
  return LocalizationText(std::string_view(subject)).GetStringWithFormat(args);
}

std::string MailboxMessageView::Body() const {
  if (const auto* reward = dynamic_cast<const Mails::QorvExternalMessageRewardMessage*>(m_message.Get())) {
    const MailboxPanel* panel = MailboxPanel::Instance();
    const bool isInviter = reward->ExternalMessageTemplate() && reward->ExternalMessageTemplate()->m_senderReward;
    return panel ? Filled(isInviter ? panel->ExternalMessageRewardInviterBody()
                                    : panel->ExternalMessageRewardReceiverBody(),
                          {})
                 : "";
  }
  const auto* online = dynamic_cast<const MailFactory::OnlineMessage*>(m_message.Get());
  return online ? Plain(online->Body(), IsPurchase(*m_message) ? nullptr : SenderOf(*m_message)) : "";
}

void MailboxMessageView::UpdateView(const Ref<Entry>& a_entry) {
  const bool isOther = m_message != a_entry;
  m_message = a_entry;
  if (!m_message) return;
  const auto* mailbox = QorvMailboxManager::InstanceAsQorvMailboxManager();
  UIUtils::SetActive(m_UnreadIcon, mailbox && !mailbox->IsViewed(*m_message));
  if (m_SenderName) m_SenderName->SetText(SenderName());
  if (m_Subject) m_Subject->SetText(Subject());
  const std::string body = m_MessageBody ? Body() : "";
  if (m_MessageBody) m_MessageBody->SetText(body);
  UIUtils::SetActive(m_MessageBodyGO, !body.empty());
  if (m_bodyScroll && isOther) m_bodyScroll->SetPositionY(1);
  RefreshExpirationTime();
  ShowGifts();
  ShowIcon();
  ShowButtons();
}

void MailboxMessageView::SetPicked(bool a_isPicked) {
  if (m_background) m_background->SetCurrentIndex(a_isPicked);
}

void MailboxMessageView::ShowIcon() {
  const auto* mailbox = QorvMailboxManager::InstanceAsQorvMailboxManager();
  if (!m_Icon || !mailbox) return;
  const auto* bundle = dynamic_cast<const Mails::DelayedBundle*>(m_message.Get());
  const int32_t icon = bundle && bundle->Stored() ? StoredPurchase::GetIcon(*bundle->Stored()) : 0;
  SpriteDisplayData::UpdateImage(m_Icon, icon > 0 ? icon : mailbox->SupportDefaultSpriteTID());
  const bool isNotice = IsPurchase(*m_message) || As<MailFactory::CustomerSupportMessage>(m_message);
  IAuthUser* sender = bundle || isNotice ? nullptr : SenderOf(*m_message);
  QorvUserManager* users = QorvUserManager::Instance();
  if (!sender || !sender->playerHandle() || !users) return;
  users->LoadImage(*sender, [self = Ref<MailboxMessageView>(this), entry = m_message](const Ref<Texture>& a_picture) {
    if (a_picture && self && self->m_message == entry) self->m_Icon->SetSprite(SpriteHelpers::CreateSprite(a_picture));
  });
}

void MailboxMessageView::RefreshExpirationTime() {
  const auto* online = dynamic_cast<const MailFactory::OnlineMessage*>(m_message.Get());
  const bool expires = online && online->Expires();
  UIUtils::SetActive(m_ExpiresOnGO, expires);
  if (!expires || !m_ExpiresOnValueText) return;
  const TimeSpan remaining = online->ExpirationTime() - Clock::Utc();
  if (remaining <= TimeSpan()) return UIUtils::SetText(m_ExpiresOnValueText, m_exipredMessageText);
  LocSettings::Current().FormatWithTimeSpanApproximation(m_ExpiresOnValueText, remaining, true);
}

// --- Gifts ---

void MailboxMessageView::ShowGifts() {
  const std::vector<Ref<SocialGift>>& gifts = GiftsOf(*m_message);
  UIUtils::SetActive(m_GiftsGO, !gifts.empty());
  for (size_t i = 0; i < m_GiftsViews.size(); ++i) {
    UIUtils::SetActive(m_GiftsViews[i], i < gifts.size());
    if (i < gifts.size()) m_GiftsViews[i]->Init(*gifts[i]);
  }
}

MailboxMessageView::GiftInfo MailboxMessageView::Gifts() const {
  using Category = ItemDisplayData::Category;
  const Vector3 place = m_CollectButton ? m_CollectButton->Position() : Owner().Position();
  GiftInfo info{.gold = place, .dust = place, .tp = place};
  const std::vector<Ref<SocialGift>>& gifts = GiftsOf(*m_message);
  for (size_t i = 0; i < std::min(gifts.size(), m_GiftsViews.size()); ++i) {
    const std::string& sku = gifts[i]->SKU();
    if (const Currency* currency = Exchange::GetCurrency(sku)) {
      const Vector3 from = m_GiftsViews[i]->Owner().Position();
      (currency->Tender() != TenderType::Basic ? info.tp : sku == "QV-QS-BASIC-1" ? info.gold : info.dust) = from;
      continue;
    }
    info.onlyResources = false;
    const IItemDisplayProvider* provider = MailboxSocialGiftView::GetDisplayProvider(sku);
    const std::optional<ItemDisplayData> data = provider ? provider->GetItemDisplayData() : std::nullopt;
    if (data && data->ItemCategory == Category::SAFE) info.crateID = provider->GetItemTemplateID();
    if (data && data->ItemCategory == Category::CRYSTAL) info.crystalType = SafePrefabType::METEOR_COMMON;
  }
  return info;
}

// --- Buttons ---

void MailboxMessageView::ShowButtons() {
  const bool isFromFriend = As<MailFactory::SocialGiftReceipt>(m_message) != nullptr;
  const bool hasGifts = isFromFriend || !GiftsOf(*m_message).empty();
  const bool isRequest = As<MailFactory::FriendRequest>(m_message) != nullptr;
  const bool isBundle = As<Mails::DelayedBundle>(m_message) != nullptr;
  const bool isReward = As<Mails::QorvExternalMessageRewardMessage>(m_message) != nullptr;
  UIUtils::SetActive(m_CollectButton, hasGifts || isRequest || isBundle || isReward);
  // Disabled while the message is being collected.
  const MailboxManager* mailbox = MailboxManager::Instance();
  const bool isHeld = mailbox && mailbox->Holds(m_message->Key());
  if (m_CollectButton) UIUtils::SetInteractive(Ref(m_CollectButton->Get<Button>()), isHeld);
  UIUtils::SetActive(m_deleteObject, !isReward && (isRequest || !hasGifts));
  UIUtils::SetActive(m_blockButton, isRequest);
  UIUtils::SetActive(m_giftIcon, !isRequest);
  UIUtils::SetActive(m_binIcon, !isRequest);
  UIUtils::SetText(m_collectText, MailText(isRequest ? "Accept" : "Collect"));
  UIUtils::SetText(m_deleteText, MailText(isRequest ? "Decline" : "Delete"));
  UIUtils::SetText(m_openBtnText, MailText(isBundle ? "Collect" : "Open"));
}

void MailboxMessageView::OnOpenButtonClicked() {
  if (del_OpenButtonClicked) del_OpenButtonClicked(*this);
}
void MailboxMessageView::OnCollectButtonClicked() {
  if (del_CollectButtonClicked) del_CollectButtonClicked(*this);
}
void MailboxMessageView::OnDeleteButton() {
  if (OnDeleteClicked) OnDeleteClicked(*this);
}

void MailboxMessageView::OnBlockButtonClicked() {
  if (!As<MailFactory::FriendRequest>(m_message)) return;
  const auto args = New<MadlibBlock>();
  args->AddArg("NAME", SenderName());
  QorvPlatformMessageBox::GreenRed(
      nullptr, m_ConfirmBlockPlayer, New<LocalizationText>("Buttons", "Block"),
      New<LocalizationText>("Buttons", "Cancel"),
      [self = Ref<MailboxMessageView>(this)] {
        if (self) self->OnBlockConfirmed();
      },
      nullptr, nullptr, args);
}
void MailboxMessageView::OnBlockConfirmed() {
  IAuthUser* sender = As<MailFactory::FriendRequest>(m_message) ? SenderOf(*m_message) : nullptr;
  LocalPlayerHandle* player = QorvUserManager::LocalPlayerHandle();
  if (!sender || !player) return;
  player->BlockUser(sender, [self = Ref<MailboxMessageView>(this), request = m_message,
                             error = m_BlockErrorMsg](PlayerHandleResult a_result) {
    if (a_result != PlayerHandleResult::Success) {
      QorvPlatformMessageBox::QorvOK(LocSettings::Current().Error(), error);
      return;
    }
    if (!self) return;
    QorvPlatformMessageBox::QorvOK(self->m_BlockSuccessfulMsg);
    if (self->del_OnBlockClicked) self->del_OnBlockClicked(request);
  });
}

}  // namespace qorv
