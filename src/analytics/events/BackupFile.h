// Events that could not be sent, until the logging service can be reached again: a file for each account.
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace qorv::Platform {

struct Event;

struct BackupFile {
  static constexpr const char* BACKUP_FILENAME = "BackupAnalytics";

  static std::string BackupFilePath(const std::string& a_account = "");
  // Adds them to what is there, all or none. False when they have no room or cannot be written.
  static bool Save(const std::vector<Event>& a_events);
  // Takes out those of the account, and those from before any login, which are his then; none without a file.
  static std::optional<std::vector<Event>> Load(const std::string& a_account);
  static void Delete();
};

}  // namespace qorv::Platform
