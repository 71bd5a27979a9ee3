// The messages that only this client has, a file for each account. Whoever holds one of them sees what changes on it.
#pragma once

#include <string>
#include <vector>

#include "services/mailbox/MailMessage.h"

namespace qorv {
namespace Mailbox {

class LocalCache {
 public:
  static constexpr const char* PREFIX = "MailboxCache_";
  using Messages = std::vector<Ref<Message>>;

  // The live list; that of another account goes from memory.
  Messages& GetEntries(const std::string& a_cid);
  Ref<Message> GetMessage(const std::string& a_cid, const std::string& a_key);  // may be none
  // In place of one with the same key. SaveCurrentList keeps it.
  void Put(const std::string& a_cid, Ref<Message> a_message);
  // False when there is no such message, or when the file could not be written.
  bool DeleteMessage(const std::string& a_cid, const std::string& a_key);
  bool SaveCurrentList() const;

 private:
  Messages m_internal;
  std::string m_internalCID;
  bool m_isLoaded = false;
};

}  // namespace Mailbox

}  // namespace qorv
