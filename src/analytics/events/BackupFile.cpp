#include "analytics/events/BackupFile.h"

#include "analytics/events/Event.h"
#include "foundation/files/Files.h"
#include "storage/BackupLines.h"

namespace qorv::Platform {

std::string BackupFile::BackupFilePath() {
  return BackupLines::Path(BACKUP_FILENAME);
}

bool BackupFile::Save(const std::vector<Event>& a_events) {
  std::string text;
  for (const Event& event : a_events) text += event.ToString() + "\n";
  return BackupLines::Add(BACKUP_FILENAME, text);
}

std::optional<std::vector<Event>> BackupFile::Load() {
  const auto lines = BackupLines::Take(BACKUP_FILENAME);
  if (!lines) return std::nullopt;
  std::vector<Event> events;
  for (const std::string& line : *lines) {
    if (std::optional<Event> event = Event::FromString(line, Event::Source::BackupFile)) {
      events.push_back(std::move(*event));
    }
  }
  return events;
}

void BackupFile::Delete() {
  Files::Delete(BackupFilePath());
}

}  // namespace qorv::Platform
