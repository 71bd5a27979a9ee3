// Stores messages on the device, in one file for each account. Callers share the message objects and see each other's
// changes.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "services/mailbox/MailMessage.h"

namespace qorv {
namespace Mailbox {

class LocalCache {
 public:
  static constexpr const char* PREFIX = "MailboxCache_";
  using Messages = std::vector<Ref<Message>>;

  // The file names begin with a_prefix.
  explicit LocalCache(std::string a_prefix = PREFIX) : m_prefix(std::move(a_prefix)) {}

  // Returns the list itself, not a copy. Loading another account replaces the list.
  Messages& GetEntries(const std::string& a_cid);
  Ref<Message> GetMessage(const std::string& a_cid, const std::string& a_key);  // may be null
  // Replaces a message with the same key. Call SaveCurrentList to write the file.
  void Put(const std::string& a_cid, Ref<Message> a_message);
  // Returns false if there is no such message or the file cannot be written.
  bool DeleteMessage(const std::string& a_cid, const std::string& a_key);
  bool SaveCurrentList() const;

 private:
  std::string m_prefix;
  Messages m_internal;
  std::string m_internalCID;
  bool m_isLoaded = false;
};

}  // namespace Mailbox

}  // namespace qorv
