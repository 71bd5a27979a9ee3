// Creates the mailbox entries of this game. Most of them are hidden and processed automatically. The player collects
// rewards for invitations, loot shared by close friends, and purchases.
#pragma once

#include <functional>

#include "foundation/ids/GUID.h"
#include "services/mailbox/MailFactory.h"

namespace qorv {

class CrateData;
class ExternalMessageRewardTemplate;
class IAuthUser;
class LootTableRewards;
class SafeTemplate;
class StorageItem;

class QorvMailFactory final : public MailFactory {
  QORV_TYPE(QorvMailFactory, MailFactory)
 public:
  using RewardsRetrieved = std::function<void(const Ref<LootTableRewards>&)>;  // null if nothing was granted

  class TokenDonatedMessage final : public AutomaticMessage {
    QORV_TYPE(TokenDonatedMessage, AutomaticMessage)
   public:
    explicit TokenDonatedMessage(const Message& a_message);
    void Collect() override;
    bool NeedsCopy() const override { return true; }

    std::string TokenResourceID;
    int32_t Amount = 0;
    std::optional<GUID> DonationID;  // reported to the game server when the tokens have been received
  };

  // Any player can send this message, so it only starts an update of the guild.
  class RemovedFromGuildMessage final : public AutomaticMessage {
    QORV_TYPE(RemovedFromGuildMessage, AutomaticMessage)
   public:
    explicit RemovedFromGuildMessage(const Message& a_message) : AutomaticMessage(a_message) {}
    void Collect() override;
  };

  // The reward for an invited player, or for the player who has sent invitations.
  class QorvExternalMessageRewardMessage final : public OnlineMessage {
    QORV_TYPE(QorvExternalMessageRewardMessage, OnlineMessage)
   public:
    explicit QorvExternalMessageRewardMessage(const Message& a_message);
    ~QorvExternalMessageRewardMessage() override;
    const ExternalMessageRewardTemplate* ExternalMessageTemplate() const;  // may be null
    void Collect() override;
    RewardsRetrieved OnRewardsRetrieved;  // only called for crates, with their content

   private:
    Ref<ExternalMessageRewardTemplate> m_externalMessageTemplate;
  };

  // Loot that a close friend has shared.
  class CloseFriendLootBenefitMessage final : public OnlineMessage {
    QORV_TYPE(CloseFriendLootBenefitMessage, OnlineMessage)
   public:
    explicit CloseFriendLootBenefitMessage(const Message& a_message);
    ~CloseFriendLootBenefitMessage() override;
    const SafeTemplate* Template() const;  // may be null
    void Collect() override;

    RewardsRetrieved OnRewardsRetrieved;
    InterfaceRef<IAuthUser> LootSender;  // null until loaded

   private:
    int32_t m_lootBenefit = 0;
    std::string m_benefitSender;
    Ref<CrateData> m_crateData;
  };

  // Offers that a close friend has unlocked.
  class CloseFriendDMBenefitMessage final : public AutomaticMessage {
    QORV_TYPE(CloseFriendDMBenefitMessage, AutomaticMessage)
   public:
    explicit CloseFriendDMBenefitMessage(const Message& a_message);
    void Collect() override;
    bool NeedsCopy() const override { return true; }

   private:
    std::vector<std::string> m_dmBenefits;
  };

  class CloseFriendInviteConfirmationMessage final : public AutomaticMessage {
    QORV_TYPE(CloseFriendInviteConfirmationMessage, AutomaticMessage)
   public:
    explicit CloseFriendInviteConfirmationMessage(const Message& a_message);
    void Collect() override;
    bool NeedsCopy() const override { return true; }

   private:
    std::string m_inviteTarget;
    std::string m_inviteID;
  };

  class GuildRequestAcceptedPN final : public AutomaticMessage {
    QORV_TYPE(GuildRequestAcceptedPN, AutomaticMessage)
   public:
    explicit GuildRequestAcceptedPN(const Message& a_message);
    void Collect() override;
    bool NeedsCopy() const override { return true; }

   private:
    std::string m_guildID;
  };

  class GuildSafeAcquiredMessage final : public AutomaticMessage {
    QORV_TYPE(GuildSafeAcquiredMessage, AutomaticMessage)
   public:
    explicit GuildSafeAcquiredMessage(const Message& a_message);
    void Collect() override;

    int32_t Tier = 0;
    int32_t Rank = 0;
    int32_t TemplateID = 0;
  };

  // --- Messages that are only sent for their push notifications ---
  class CloseFriendRewardAvailableMessage final : public AutomaticMessage {
    QORV_TYPE(CloseFriendRewardAvailableMessage, AutomaticMessage)
   public:
    explicit CloseFriendRewardAvailableMessage(const Message& a_message) : AutomaticMessage(a_message) {}
  };
  class CloseFriendAcceptinInvitePNMessage final : public AutomaticMessage {
    QORV_TYPE(CloseFriendAcceptinInvitePNMessage, AutomaticMessage)
   public:
    explicit CloseFriendAcceptinInvitePNMessage(const Message& a_message) : AutomaticMessage(a_message) {}
  };
  class GuildSafeNextTierPN final : public AutomaticMessage {
    QORV_TYPE(GuildSafeNextTierPN, AutomaticMessage)
   public:
    explicit GuildSafeNextTierPN(const Message& a_message) : AutomaticMessage(a_message) {}
  };
  class GuildRequestReceivedPN final : public AutomaticMessage {
    QORV_TYPE(GuildRequestReceivedPN, AutomaticMessage)
   public:
    explicit GuildRequestReceivedPN(const Message& a_message) : AutomaticMessage(a_message) {}
  };
  class FriendRequestReceivedPN final : public AutomaticMessage {
    QORV_TYPE(FriendRequestReceivedPN, AutomaticMessage)
   public:
    explicit FriendRequestReceivedPN(const Message& a_message) : AutomaticMessage(a_message) {}
  };

  // Informs the player about a pending purchase that has been completed. Its goods have already been granted.
  class PendingPurchaseMessage final : public OnlineMessage {
    QORV_TYPE(PendingPurchaseMessage, OnlineMessage)
   public:
    explicit PendingPurchaseMessage(const Message& a_message) : OnlineMessage(a_message) {}
    void Collect() override {}
  };

  // A purchase that the player can collect.
  class DelayedBundle final : public OfflineMessage {
    QORV_TYPE(DelayedBundle, OfflineMessage)
   public:
    static constexpr const char* KEY_PREFIX = "DelayedBundle_";
    explicit DelayedBundle(Ref<StorageItem> a_item);
    ~DelayedBundle() override;
    static std::string CreateKey(const std::string& a_bundleName, int32_t a_itemID);
    const std::string& BundleName() const { return m_bundleName; }
    StorageItem* Stored() const;
    void Collect() override;
    RewardsRetrieved m_del_rewardsRetrieved;

   private:
    std::string m_bundleName;
    Ref<StorageItem> m_item;
  };

  Ref<MessageData> ExtractMessageData(const Message& a_message) override;
};

}  // namespace qorv
