#include "services/mailbox/QorvMailboxManager.h"

#include <algorithm>
#include <utility>

#include "analytics/events/QorvAnalytics.h"
#include "engine/content/Content.h"
#include "engine/scene/SceneObject.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "net/ports/MessageBoxPort.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/ClientUser.h"
#include "services/mailbox/MailFactory.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "store/catalog/Item.h"
#include "store/shop/goods/LootBundle.h"

namespace qorv {

QORV_DESCRIBE(QorvMailboxManager) {
  QORV_FIELDS(m_supportDefaultSpriteTID, m_msgTextDelayedBundle, m_pendingPurchaseSenderName,
              m_pendingPurchaseTitleText, m_pendingPurchaseBodyHeaderText, m_pendingPurchaseItemText,
              m_pendingPurchaseGoldText, m_pendingPurchaseTPText, m_pendingPurchaseDustText);
  QORV_METHODS(CreateSingleton);
}

QorvMailboxManager::QorvMailboxManager() = default;
QorvMailboxManager::~QorvMailboxManager() = default;

// Created from content, which sets its texts.
Ref<QorvMailboxManager> QorvMailboxManager::CreateSingleton() {
  const Ref<SceneObject> authored = Content::Load<SceneObject>("Game/Mailbox");
  return authored ? SceneObject::Clone(*authored)->Get<QorvMailboxManager>() : nullptr;
}
QorvMailboxManager* QorvMailboxManager::InstanceAsQorvMailboxManager() {
  return As<QorvMailboxManager>(MailboxManager::Instance());
}

// --- Viewed mail ---

const std::vector<std::string>& QorvMailboxManager::ViewedMail() const {
  static const std::vector<std::string> none;
  const PlayerInfoData* info = Current::Info();
  return info ? info->ViewedMail : none;
}
void QorvMailboxManager::SetViewedMail(std::vector<std::string> a_keys) {
  if (PlayerInfoData* info = Current::Info()) info->ViewedMail = std::move(a_keys);
}
bool QorvMailboxManager::IsViewed(const MailFactory::MessageData& a_entry) const {
  return std::ranges::find(ViewedMail(), a_entry.Key()) != ViewedMail().end();
}
void QorvMailboxManager::MarkAsViewed(const MailFactory::MessageData& a_entry) {
  PlayerInfoData* info = Current::Info();
  if (info && !IsViewed(a_entry)) info->ViewedMail.push_back(a_entry.Key());
}

bool QorvMailboxManager::IsExpired(const MailFactory::MessageData* a_entry) const {
  const auto* online = dynamic_cast<const MailFactory::OnlineMessage*>(a_entry);
  return online && online->Expires() && Clock::Utc() > online->ExpirationTime();
}

// --- Collecting ---

void QorvMailboxManager::CollectMessage(Ref<MailFactory::MessageData> a_entry) {
  if (!a_entry || !Holds(a_entry->Key())) return;
  m_collectingMessage = a_entry;
  if (As<MailFactory::FriendMessage>(a_entry)) {
    QorvAnalytics::CloseFriendResponse(a_entry->Sender(), QorvUserManager::LocalPlayerHandleID(), true, false);
  }
  // If another message is being collected meanwhile, the goods must still refer to this one.
  ClaimMessage(a_entry, [self = Ref<QorvMailboxManager>(this), a_entry](bool a_isClaimed) {
    const Ref<MailFactory::MessageData> last = std::exchange(self->m_collectingMessage, a_entry);
    if (a_isClaimed) a_entry->Collect();
    self->m_collectingMessage = last == a_entry ? nullptr : last;
    if (!a_isClaimed) self->TellNotCollected(*a_entry);
  });
}
std::string QorvMailboxManager::GetCollectingMessageKey() const {
  return m_collectingMessage ? m_collectingMessage->Key() : "";
}

void QorvMailboxManager::DisplayMessage(LocalizationText& a_text) {
  MessageBoxPort::Get().ShowMessage(Ref<LocalizationText>(&a_text));
}

// --- Pending purchases ---

static std::string Fill(const Ref<LocalizationText>& a_text, const MadlibBlock& a_madlibs) {
  return a_text ? a_text->GetStringWithFormat(a_madlibs) : "";
}
static std::string TextOf(LocalizationText* a_text) {
  return a_text ? a_text->Text() : "";
}

std::string QorvMailboxManager::GetPendingPurchaseItemText(const MadlibBlock& a_madlibs) const {
  return "\n    " + Fill(m_pendingPurchaseItemText, a_madlibs);
}

// Returns the name and the quantity of a reward, or nullopt if the mail does not list it.
std::optional<std::pair<std::string, int32_t>> QorvMailboxManager::Tell(const LootTableReward& a_reward) const {
  if (const auto* tokens = dynamic_cast<const CitizenTokenReward*>(&a_reward)) {
    const int32_t count = tokens->Amount + tokens->m_convertedTokenAmount;
    const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit(tokens->CitizenTemplateId());
    if (count > 0 && unit) return std::pair(TextOf(unit->DisplayName()), count);
  } else if (const auto* towers = dynamic_cast<const DefenseTowerTokenReward*>(&a_reward)) {
    const int32_t count = towers->Amount + towers->m_convertedTokenAmount;
    const Ref<TowerDataTemplate> tower = BuildingManager::Get().FindTowerData(towers->TowerDataTemplateId);
    if (count > 0 && tower) return std::pair(TextOf(tower->DisplayName.Get()), count);
  } else if (const auto* resource = dynamic_cast<const ResourceReward*>(&a_reward)) {
    const std::map<Enums::RTYPE, const Ref<LocalizationText>*> names = {
        {Enums::RTYPE::GOLD, &m_pendingPurchaseGoldText},
        {Enums::RTYPE::TP, &m_pendingPurchaseTPText},
        {Enums::RTYPE::DUST, &m_pendingPurchaseDustText}};
    const auto name = names.find(resource->ResourceType());
    return std::pair(name == names.end() ? "" : TextOf(name->second->Get()), resource->Amount);
  }
  return std::nullopt;
}

void QorvMailboxManager::SendPendingPurchaseMessage(const Item& a_item, const LootBundle& a_bundle) {
  MadlibBlock item;
  item.AddArg("Item", a_item.title);
  std::string body = Fill(m_pendingPurchaseBodyHeaderText, item);
  const Ref<LootTableRewards> rewards = a_bundle.GetAllRewards();
  for (const Ref<LootTableReward>& reward : rewards ? rewards->Rewards : std::vector<Ref<LootTableReward>>()) {
    const auto line = Tell(*reward);
    if (!line) continue;
    MadlibBlock args;
    args.AddArg("Item", line->first);
    args.AddArg("Count", line->second);
    body += GetPendingPurchaseItemText(args);
  }
  if (a_bundle.IsStored()) body += "\n" + LocalizationText("Mail", "PendingPurchaseStored").Text();
  const Ref<Mailbox::Message> message =
      MailFactory::CreatePendingPurcahseMessage(Fill(m_pendingPurchaseTitleText, item), body);
  if (LocalPlayerHandle* player = QorvUserManager::LocalPlayerHandle()) {
    SendMessage(message, ClientUser::Of(player).Get(), nullptr);
  }
}

}  // namespace qorv
