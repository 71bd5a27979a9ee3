// Defines the entries of the player's mailbox and creates them from messages of the mail service. Each entry implements
// what happens when it is collected or deleted. Also creates the messages that the player sends.
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/events/Event.h"
#include "foundation/time/DateTime.h"
#include "services/mailbox/MailMessage.h"

namespace qorv {

class IPlatformUserProfile;
class SocialGift;

class MailFactory : public Object {
  QORV_TYPE(MailFactory, Object)
 public:
  using Message = Mailbox::Message;
  using Replacements = std::vector<std::pair<std::string, std::string>>;

  static constexpr const char* ACTION_GIFT = "Gift";
  static constexpr const char* ACTION_GIFT_CURRENCY = "currency";
  static constexpr const char* ACTION_GIFT_ITEMS = "items";
  static constexpr const char* ACTION_PN = "PNContent";

  class MessageData : public Object {
    QORV_TYPE(MessageData, Object)
   public:
    const std::string& Key() const { return m_key; }        // unique
    const std::string& Sender() const { return m_sender; }  // a player's handle id, or "Store"
    const std::string& Subject() const { return m_subject; }

    virtual void Collect() = 0;                      // called after the entry was removed from the mailbox
    virtual bool IsHidden() const { return false; }  // true if the player must not see it
    virtual bool OnDelete() { return true; }         // called before the entry is removed; false keeps it

    // Set by Collect if it waits for a response of the game server. It must then call MailboxManager::FinishCollecting.
    bool IsPending = false;

   protected:
    MessageData() = default;
    MessageData(std::string a_key, std::string a_sender, std::string a_subject)
        : m_key(std::move(a_key)), m_sender(std::move(a_sender)), m_subject(std::move(a_subject)) {}

    std::string m_key;
    std::string m_sender;
    std::string m_subject;
  };

  // An entry that exists only on this device, not at the mail service.
  class OfflineMessage : public MessageData {
    QORV_TYPE(OfflineMessage, MessageData)
   protected:
    using MessageData::MessageData;
  };

  // A friend request or a gift from a friend.
  class FriendMessage : public OfflineMessage {
    QORV_TYPE(FriendMessage, OfflineMessage)
   protected:
    using OfflineMessage::OfflineMessage;
  };

  class FriendRequest final : public FriendMessage {
    QORV_TYPE(FriendRequest, FriendMessage)
   public:
    static constexpr const char* KEY_PREFIX = "FriendRequest_";
    explicit FriendRequest(const IPlatformUserProfile& a_user);
    static std::string CreateKey(const IPlatformUserProfile& a_user);
    void Collect() override;   // accepts the request
    bool OnDelete() override;  // declines the request
  };

  class SocialGiftReceipt final : public FriendMessage {
    QORV_TYPE(SocialGiftReceipt, FriendMessage)
   public:
    static constexpr const char* KEY_PREFIX = "SocialGift_";
    explicit SocialGiftReceipt(const IPlatformUserProfile& a_user);
    static std::string CreateKey(const IPlatformUserProfile& a_user);
    void Collect() override;
    bool OnDelete() override;
    Event<bool> OnGiftCollected;  // true if the gift was collected
  };

  // An entry created from a message of the mail service.
  class OnlineMessage : public MessageData {
    QORV_TYPE(OnlineMessage, MessageData)
   public:
    DateTime ExpirationTime() const { return m_expirationTime; }  // start of 1970: never
    bool Expires() const;
    const std::string& Body() const { return m_body; }
    const Ref<Message>& Source() const { return m_source; }
    // True if the effect of Collect must not get lost. The message is then stored on the device while it is being
    // collected.
    virtual bool NeedsCopy() const { return true; }

   protected:
    OnlineMessage() = default;
    explicit OnlineMessage(const Message& a_message);  // throws if the expiration time is out of range

    Ref<Message> m_source;
    DateTime m_expirationTime;
    std::string m_body;
  };

  // An entry that is collected automatically.
  class AutomaticMessage : public OnlineMessage {
    QORV_TYPE(AutomaticMessage, OnlineMessage)
   public:
    void Collect() override {}
    bool IsHidden() const override { return true; }
    bool NeedsCopy() const override { return false; }  // by default, Collect does nothing

   protected:
    using OnlineMessage::OnlineMessage;
  };

  // A message that was only sent for its push notification.
  class PNMessage final : public AutomaticMessage {
    QORV_TYPE(PNMessage, AutomaticMessage)
   public:
    explicit PNMessage(const Message& a_message) : AutomaticMessage(a_message) {}
  };

  // A message from customer service, with or without gifts.
  class CustomerSupportMessage final : public OnlineMessage {
    QORV_TYPE(CustomerSupportMessage, OnlineMessage)
   public:
    explicit CustomerSupportMessage(const Message& a_message);
    ~CustomerSupportMessage() override;
    const std::vector<Ref<SocialGift>>& Gifts() const { return m_gifts; }
    void Collect() override;
    bool IsHidden() const override;                    // true if it has gifts, but none that this client knows
    bool NeedsCopy() const override { return false; }  // MailboxManager records its gifts as owed

    std::function<void()> OnCollecting;  // called before the gifts are granted

   private:
    void ReadGifts(const std::string& a_action, const Json& a_payload);
    void AddGift(const std::string& a_sku, int32_t a_quantity);
    std::vector<Ref<SocialGift>> m_gifts;
  };

  // Returns null if the message cannot be processed yet. It is then tried again after the next download.
  virtual Ref<MessageData> ExtractMessageData(const Message& a_message);

  // --- Sending messages. These functions return null before the first login ---
  static Ref<Message> CreateMessage(const std::string& a_subject, const std::string& a_body,
                                    const std::string& a_action, const std::vector<JsonMember>& a_fields);
  static Ref<Message> CreatePendingPurcahseMessage(const std::string& a_subject, const std::string& a_body);
  static Ref<Message> CreatePNMessage(const std::string& a_contentName, const Replacements& a_replacements);
  static Ref<Message> CreateCustomerSupportNotice(std::string a_subject, const std::string& a_body,
                                                  const std::vector<Ref<SocialGift>>& a_gifts);

  // Collects all AutomaticMessages in the mailbox. Does nothing while the player is being reloaded; the next mail check
  // then calls it again.
  static void CollectAutomaticMessages();
};

}  // namespace qorv
