#include "engine/device/DeviceLog.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdio>
#include <mutex>

#include "foundation/time/Clock.h"
#include "foundation/time/DateTime.h"

namespace qorv {

namespace {

struct LogFile {
  std::mutex lock;
  std::string path;
  int64_t largest = 0;
  int64_t size = 0;
  int file = -1;

  void Open() {
    // readable by the user only
    file = ::open(path.c_str(), O_CREAT | O_APPEND | O_WRONLY | O_CLOEXEC, 0600);
    struct stat facts = {};
    size = file >= 0 && ::fstat(file, &facts) == 0 ? facts.st_size : 0;
  }
  void Close() {
    if (file >= 0) ::close(file);
    file = -1;
  }
  void Write(std::string_view a_line) {
    if (size > 0 && size + static_cast<int64_t>(a_line.size()) > largest) {
      Close();
      std::rename(path.c_str(), (path + ".old").c_str());
      Open();
    }
    // Unbuffered, so that the last line before a crash is written. If the disk is full, lines are lost.
    if (file >= 0 && ::write(file, a_line.data(), a_line.size()) > 0) size += static_cast<int64_t>(a_line.size());
  }
};

// Never freed: lines may be written until the process ends.
LogFile& File() {
  static LogFile& file = *new LogFile;
  return file;
}

}  // namespace

void DeviceLog::Open(const std::string& a_path, int64_t a_largest) {
  LogFile& log = File();
  const std::lock_guard guard(log.lock);
  log.Close();
  log.path = a_path;
  log.largest = a_largest;
  log.Open();
}

void DeviceLog::Close() {
  LogFile& log = File();
  const std::lock_guard guard(log.lock);
  log.Close();
}

void DeviceLog::Write(std::string_view a_tag, std::string_view a_message) {
  std::fprintf(stderr, "%.*s: %.*s\n", static_cast<int>(a_tag.size()), a_tag.data(), static_cast<int>(a_message.size()),
               a_message.data());
  LogFile& log = File();
  const std::lock_guard guard(log.lock);
  if (log.file < 0) return;
  log.Write(fmt::format("{} {} {}\n", Clock::Utc().ToText("yyyy-MM-dd HH:mm:ss.fffK"), ::gettid(), a_message));
}

}  // namespace qorv
