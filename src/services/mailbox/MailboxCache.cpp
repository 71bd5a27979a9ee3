#include "services/mailbox/MailboxCache.h"

#include <algorithm>

#include "serialization/json/JsonCache.h"

namespace qorv::Mailbox {
using File = JsonCache<std::vector<std::string>>;  // one JSON text per message

static Ref<Message> Read(const std::string& a_text) {
  try {
    return Message::CreateMessageFromJson(Json::Parse(a_text));
  } catch (const JsonError&) {
    return nullptr;
  }
}

LocalCache::Messages& LocalCache::GetEntries(const std::string& a_cid) {
  if (m_isLoaded && m_internalCID == a_cid) return m_internal;
  m_internal.clear();
  m_internalCID = a_cid;
  m_isLoaded = true;
  const File::Record texts = File::GetFromCID(m_prefix, a_cid);
  for (const std::string& text : texts ? *texts : std::vector<std::string>()) {
    if (Ref<Message> message = Read(text)) m_internal.push_back(std::move(message));
  }
  return m_internal;
}

static auto Find(LocalCache::Messages& a_messages, const std::string& a_key) {
  return std::ranges::find(a_messages, a_key, [](const Ref<Message>& a_message) { return a_message->Key; });
}

Ref<Message> LocalCache::GetMessage(const std::string& a_cid, const std::string& a_key) {
  const auto found = Find(GetEntries(a_cid), a_key);
  return found == m_internal.end() ? nullptr : *found;
}

void LocalCache::Put(const std::string& a_cid, Ref<Message> a_message) {
  const auto found = Find(GetEntries(a_cid), a_message->Key);
  found == m_internal.end() ? m_internal.push_back(std::move(a_message)) : void(*found = std::move(a_message));
}

bool LocalCache::DeleteMessage(const std::string& a_cid, const std::string& a_key) {
  const auto found = Find(GetEntries(a_cid), a_key);
  if (found == m_internal.end()) return false;
  m_internal.erase(found);
  return SaveCurrentList();
}

bool LocalCache::SaveCurrentList() const {
  const auto texts = std::make_shared<std::vector<std::string>>();
  for (const Ref<Message>& message : m_internal) texts->push_back(message->GetFullJSON());
  return File::SaveToStorage(texts, m_prefix, m_internalCID);
}

}  // namespace qorv::Mailbox
