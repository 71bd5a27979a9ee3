// Events that could not be sent, until the logging service can be reached again.
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace qorv::Platform {

struct Event;

struct BackupFile {
  static constexpr const char* BACKUP_FILENAME = "BackupAnalytics";

  static std::string BackupFilePath();
  // Adds them to what is there, all or none. False when they have no room or cannot be written.
  static bool Save(const std::vector<Event>& a_events);
  // Takes them out; none without a file.
  static std::optional<std::vector<Event>> Load();
  static void Delete();
};

}  // namespace qorv::Platform
