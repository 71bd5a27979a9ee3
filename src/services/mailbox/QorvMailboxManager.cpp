#include "services/mailbox/QorvMailboxManager.h"

#include <algorithm>

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"

namespace qorv {

QORV_DESCRIBE(QorvMailboxManager) {
  QORV_FIELDS(m_supportDefaultSpriteTID, m_msgTextDelayedBundle, m_pendingPurchaseSenderName,
              m_pendingPurchaseTitleText, m_pendingPurchaseBodyHeaderText, m_pendingPurchaseItemText,
              m_pendingPurchaseGoldText, m_pendingPurchaseTPText, m_pendingPurchaseDustText);
}

QorvMailboxManager::QorvMailboxManager() = default;
QorvMailboxManager::~QorvMailboxManager() = default;

QorvMailboxManager* QorvMailboxManager::InstanceAsQorvMailboxManager() {
  return As<QorvMailboxManager>(MailboxManager::Instance());
}

static PlayerInfoData* InfoOfPlayer() {
  const PlayerData* player = PlayerData::Current();
  return player ? player->Info.Get() : nullptr;
}

const std::vector<std::string>& QorvMailboxManager::ViewedMail() const {
  static const std::vector<std::string> none;
  const PlayerInfoData* info = InfoOfPlayer();
  return info ? info->ViewedMail : none;
}
void QorvMailboxManager::SetViewedMail(std::vector<std::string> a_keys) {
  if (PlayerInfoData* info = InfoOfPlayer()) info->ViewedMail = std::move(a_keys);
}
bool QorvMailboxManager::IsViewed(const MailFactory::MessageData& a_entry) const {
  return std::ranges::find(ViewedMail(), a_entry.Key()) != ViewedMail().end();
}
void QorvMailboxManager::MarkAsViewed(const MailFactory::MessageData& a_entry) {
  PlayerInfoData* info = InfoOfPlayer();
  if (info && !IsViewed(a_entry)) info->ViewedMail.push_back(a_entry.Key());
}
bool QorvMailboxManager::IsExpired(const MailFactory::MessageData* /*a_entry*/) const {
  return false;
}

void QorvMailboxManager::CollectMessage(Ref<MailFactory::MessageData> /*a_entry*/) {
  NotBuilt("QorvMailboxManager::CollectMessage");
}
std::string QorvMailboxManager::GetCollectingMessageKey() const {
  return m_collectingMessage ? m_collectingMessage->Key() : "";
}

void QorvMailboxManager::SendPendingPurchaseMessage(const Item& /*a_item*/, const LootBundle& /*a_bundle*/) {}
std::string QorvMailboxManager::GetPendingPurchaseItemText(const MadlibBlock& /*a_madlibs*/) const {
  return {};
}

void QorvMailboxManager::DisplayMessage(LocalizationText& /*a_text*/) {
  NotBuilt("QorvMailboxManager::DisplayMessage");
}

}  // namespace qorv
