/*
 * Appends text to files in the stable files directory and later hands back their lines in one go.
 * Add and Take log exceptions and turn them into a plain failure result, so callers need no
 * handler.
 */
#include "storage/BackupLines.h"

#include "foundation/files/Files.h"
#include "foundation/logging/Log.h"
#include "platform/device/OS.h"

namespace qorv {

static LogSubSystem& BackupLog() {
  static LogSubSystem& channel = LogSubSystem::Create("BackupLines", LogLevel::All);
  return channel;
}

std::string BackupLines::Path(const std::string& a_name) {
  return Files::Join(OS::GetStableFilesDirectory(), a_name);
}

bool BackupLines::Add(const std::string& a_name, const std::string& a_lines) {
  try {
    const std::string path = Path(a_name);
    const int64_t size = Files::Exists(path) ? Files::Size(path) : 0;
    // Checks the size that the file would have afterwards. A file of 1048000 bytes can take 575
    // more, but not 576.
    if (!ValidateSize(size + static_cast<int64_t>(a_lines.size()))) return false;
    Files::Append(path, a_lines);
    return true;
  } catch (const std::exception& error) {
    log::Final(BackupLog().Error() + a_name + " could not be written: " + error.what());
    return false;
  }
}

std::optional<std::vector<std::string>> BackupLines::Take(const std::string& a_name) {
  try {
    const std::string path = Path(a_name);
    if (!Files::Exists(path)) return std::nullopt;
    std::vector<std::string> lines = Files::ReadLines(path);
    // Deleted before the lines are returned. If this throws, the caller gets nothing and the file
    // stays, so no entry is handed out while it is still stored.
    Files::Delete(path);
    return lines;
  } catch (const std::exception& error) {
    log::Final(BackupLog().Error() + a_name + " could not be read: " + error.what());
    return std::nullopt;
  }
}

}  // namespace qorv
