#include "analytics/events/BackupFile.h"

#include <fmt/format.h>

#include <map>
#include <set>

#include "analytics/events/Event.h"
#include "foundation/files/Files.h"
#include "serialization/json/JsonCache.h"
#include "storage/BackupLines.h"

namespace qorv::Platform {

static std::string FileName(const std::string& a_account) {
  // The server's word becomes a name only if it is one.
  if (a_account.empty() || !JsonCacheFiles::IsFileName(a_account)) return BackupFile::BACKUP_FILENAME;
  return fmt::format("{}_{}", BackupFile::BACKUP_FILENAME, a_account);
}

std::string BackupFile::BackupFilePath(const std::string& a_account) {
  return BackupLines::Path(FileName(a_account));
}

bool BackupFile::Save(const std::vector<Event>& a_events) {
  std::map<std::string, std::string> texts;
  for (const Event& event : a_events) texts[FileName(event.m_account)] += event.ToString() + "\n";
  bool isSaved = true;
  for (const auto& [name, text] : texts) isSaved = BackupLines::Add(name, text) && isSaved;
  return isSaved;
}

std::optional<std::vector<Event>> BackupFile::Load(const std::string& a_account) {
  std::optional<std::vector<Event>> events;
  for (const std::string& name : std::set<std::string>{FileName(""), FileName(a_account)}) {
    const auto lines = BackupLines::Take(name);
    if (!lines) continue;
    if (!events) events.emplace();
    for (const std::string& line : *lines) {
      std::optional<Event> event = Event::FromString(line, Event::Source::BackupFile);
      if (!event) continue;
      event->m_account = a_account;
      events->push_back(std::move(*event));
    }
  }
  return events;
}

void BackupFile::Delete() {
  Files::Delete(BackupFilePath());
}

}  // namespace qorv::Platform
