// Stores events that could not be sent until the logging service can be reached again.
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace qorv::Platform {

struct Event;

struct BackupFile {
  static constexpr const char* BACKUP_FILENAME = "BackupAnalytics";

  static std::string BackupFilePath();
  // Adds the events to the file, either all or none. Returns false if they do not fit or the file cannot be written.
  static bool Save(const std::vector<Event>& a_events);
  // Removes the events from the file and returns them. Returns nullopt if there is no file.
  static std::optional<std::vector<Event>> Load();
  static void Delete();
};

}  // namespace qorv::Platform
