// The mailbox manager of this game. Stores which mail the player has viewed, checks whether mail has expired, and
// informs the player by mail about completed purchases that were pending.
#pragma once

#include <optional>

#include "services/mailbox/MailboxManager.h"

namespace qorv {

class Item;
class LootBundle;
class LootTableReward;
class MadlibBlock;

class QorvMailboxManager final : public MailboxManager {
  QORV_TYPE(QorvMailboxManager, MailboxManager)
 public:
  QorvMailboxManager();
  ~QorvMailboxManager() override;
  static Ref<QorvMailboxManager> CreateSingleton();
  static QorvMailboxManager* InstanceAsQorvMailboxManager();  // null if the mailbox manager has another class

  int32_t SupportDefaultSpriteTID() const { return m_supportDefaultSpriteTID; }
  LocalizationText* MsgDelayedBundle() const { return m_msgTextDelayedBundle.Get(); }
  LocalizationText* PendingPurchaseSenderName() const { return m_pendingPurchaseSenderName.Get(); }

  const std::vector<std::string>& ViewedMail() const override;
  void SetViewedMail(std::vector<std::string> a_keys) override;
  bool IsViewed(const MailFactory::MessageData& a_entry) const;
  void MarkAsViewed(const MailFactory::MessageData& a_entry);
  bool IsExpired(const MailFactory::MessageData* a_entry) const;

  using MailboxManager::CollectMessage;
  void CollectMessage(Ref<MailFactory::MessageData> a_entry);
  // Returns the key of the message that is being collected, or an empty string.
  std::string GetCollectingMessageKey() const;

  // Sends a message to the player himself when a pending purchase has been completed.
  void SendPendingPurchaseMessage(const Item& a_item, const LootBundle& a_bundle);
  std::string GetPendingPurchaseItemText(const MadlibBlock& a_madlibs) const;

  void DisplayMessage(LocalizationText& a_text) override;

 private:
  std::optional<std::pair<std::string, int32_t>> Tell(const LootTableReward& a_reward) const;

  int32_t m_supportDefaultSpriteTID = 0;
  Ref<LocalizationText> m_msgTextDelayedBundle;
  Ref<LocalizationText> m_pendingPurchaseSenderName;
  Ref<LocalizationText> m_pendingPurchaseTitleText;
  Ref<LocalizationText> m_pendingPurchaseBodyHeaderText;
  Ref<LocalizationText> m_pendingPurchaseItemText;
  Ref<LocalizationText> m_pendingPurchaseGoldText;
  Ref<LocalizationText> m_pendingPurchaseTPText;
  Ref<LocalizationText> m_pendingPurchaseDustText;
  Ref<MailFactory::MessageData> m_collectingMessage;
};

}  // namespace qorv
