// The entries of the player's mailbox, and who makes them from the messages of the mail service. An entry knows what
// collecting and deleting it does.
#pragma once

#include <string>

#include "foundation/Ref.h"
#include "foundation/time/DateTime.h"

namespace qorv {

class MailFactory : public Object {
  QORV_TYPE(MailFactory, Object)
 public:
  class MessageData : public Object {
    QORV_TYPE(MessageData, Object)
   public:
    const std::string& Key() const { return m_key; }        // what tells it apart
    const std::string& Sender() const { return m_sender; }  // the handle id of a player
    const std::string& Subject() const { return m_subject; }

    virtual void Collect() = 0;                      // once it has left the mailbox
    virtual bool IsHidden() const { return false; }  // then the player does not see it
    virtual void OnDelete() {}                       // before it leaves the mailbox

   protected:
    std::string m_key;
    std::string m_sender;
    std::string m_subject;
  };

  // Known to this client only, never to the mail service.
  class OfflineMessage : public MessageData {
    QORV_TYPE(OfflineMessage, MessageData)
  };

  // Made from a message of the mail service.
  class OnlineMessage : public MessageData {
    QORV_TYPE(OnlineMessage, MessageData)
   public:
    DateTime ExpirationTime() const { return m_expirationTime; }  // the start of 1970: never
    const std::string& Body() const { return m_body; }

   protected:
    DateTime m_expirationTime;
    std::string m_body;
  };

  // Collected without the player.
  class AutomaticMessage : public OnlineMessage {
    QORV_TYPE(AutomaticMessage, OnlineMessage)
   public:
    bool IsHidden() const override { return true; }
  };
};

}  // namespace qorv
