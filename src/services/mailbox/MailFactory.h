// The entries of the player's mailbox, and who makes them from the messages of the mail service. An entry knows what
// collecting and deleting it does. Writes the messages of the player, too.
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
    const std::string& Key() const { return m_key; }        // what tells it apart
    const std::string& Sender() const { return m_sender; }  // the handle id of a player
    const std::string& Subject() const { return m_subject; }

    virtual void Collect() = 0;                      // once it has left the mailbox
    virtual bool IsHidden() const { return false; }  // then the player does not see it
    virtual bool OnDelete() { return true; }         // before it leaves the mailbox; false: it stays

   protected:
    MessageData() = default;
    MessageData(std::string a_key, std::string a_sender, std::string a_subject)
        : m_key(std::move(a_key)), m_sender(std::move(a_sender)), m_subject(std::move(a_subject)) {}

    std::string m_key;
    std::string m_sender;
    std::string m_subject;
  };

  // Known to this client only, never to the mail service.
  class OfflineMessage : public MessageData {
    QORV_TYPE(OfflineMessage, MessageData)
   protected:
    using MessageData::MessageData;
  };

  // From another player.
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
    void Collect() override;   // accepts
    bool OnDelete() override;  // declines
  };

  class SocialGiftReceipt final : public FriendMessage {
    QORV_TYPE(SocialGiftReceipt, FriendMessage)
   public:
    static constexpr const char* KEY_PREFIX = "SocialGift_";
    explicit SocialGiftReceipt(const IPlatformUserProfile& a_user);
    static std::string CreateKey(const IPlatformUserProfile& a_user);
    void Collect() override;
    bool OnDelete() override;
    Event<bool> OnGiftCollected;  // whether it was
  };

  // Made from a message of the mail service.
  class OnlineMessage : public MessageData {
    QORV_TYPE(OnlineMessage, MessageData)
   public:
    DateTime ExpirationTime() const { return m_expirationTime; }  // the start of 1970: never
    bool Expires() const;
    const std::string& Body() const { return m_body; }

   protected:
    OnlineMessage() = default;
    explicit OnlineMessage(const Message& a_message);  // throws for an expiry beyond the calendar

    DateTime m_expirationTime;
    std::string m_body;
  };

  // Collected without the player.
  class AutomaticMessage : public OnlineMessage {
    QORV_TYPE(AutomaticMessage, OnlineMessage)
   public:
    void Collect() override {}
    bool IsHidden() const override { return true; }

   protected:
    using OnlineMessage::OnlineMessage;
  };

  // Came only for the notification that it raised.
  class PNMessage final : public AutomaticMessage {
    QORV_TYPE(PNMessage, AutomaticMessage)
   public:
    explicit PNMessage(const Message& a_message) : AutomaticMessage(a_message) {}
  };

  // A notice, maybe with gifts.
  class CustomerSupportMessage final : public OnlineMessage {
    QORV_TYPE(CustomerSupportMessage, OnlineMessage)
   public:
    explicit CustomerSupportMessage(const Message& a_message);
    ~CustomerSupportMessage() override;
    const std::vector<Ref<SocialGift>>& Gifts() const { return m_gifts; }
    void Collect() override;
    bool IsHidden() const override;  // when this client can make none of its gifts

    std::function<void()> OnCollecting;  // before its gifts come

   private:
    void ReadGifts(const std::string& a_action, const Json& a_payload);
    std::vector<Ref<SocialGift>> m_gifts;
  };

  // None: it waits, and is asked for again after the next download.
  virtual Ref<MessageData> ExtractMessageData(const Message& a_message);

  // --- What the player sends; none before the first sign-in ---
  static Ref<Message> CreateMessage(const std::string& a_subject, const std::string& a_body,
                                    const std::string& a_action, const std::vector<JsonMember>& a_fields);
  static Ref<Message> CreatePendingPurcahseMessage(const std::string& a_subject, const std::string& a_body);
  static Ref<Message> CreatePNMessage(const std::string& a_contentName, const Replacements& a_replacements);
  static Ref<Message> CreateCustomerSupportNotice(std::string a_subject, const std::string& a_body,
                                                  const std::vector<Ref<SocialGift>>& a_gifts);

  static void CollectAutomaticMessages();
};

}  // namespace qorv
