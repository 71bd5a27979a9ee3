#include "engine/device/DeviceLog.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/stat.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <cstdio>
#include <mutex>

#include "foundation/time/Clock.h"
#include "foundation/time/DateTime.h"

namespace qorv {

namespace {

constinit std::atomic<int> s_file{-1};  // -1: no file is open

struct LogFile {
  std::mutex lock;
  std::string path;
  int64_t largest = 0;
  int64_t size = 0;

  void Open() {
    // readable by the user only
    const int opened = ::open(path.c_str(), O_CREAT | O_APPEND | O_WRONLY | O_CLOEXEC, 0600);
    if (opened >= 0 && s_file >= 0) {
      // Keeps the file descriptor. WriteCrash does not wait for the lock, and must not write into another file that was
      // given the same descriptor.
      ::dup3(opened, s_file, O_CLOEXEC);
      ::close(opened);
    } else {
      Close();
      s_file = opened;
    }
    struct stat facts = {};
    size = s_file >= 0 && ::fstat(s_file, &facts) == 0 ? facts.st_size : 0;
  }
  void Close() {
    if (const int file = s_file.exchange(-1); file >= 0) ::close(file);
  }
  void Write(std::string_view a_line) {
    if (size > 0 && size + static_cast<int64_t>(a_line.size()) > largest) {
      std::rename(path.c_str(), (path + ".old").c_str());
      Open();
    }
    // Unbuffered, so that the last line before a crash is written. If the disk is full, lines are lost.
    if (s_file >= 0 && ::write(s_file, a_line.data(), a_line.size()) > 0) size += static_cast<int64_t>(a_line.size());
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
  if (s_file < 0) return;
  log.Write(fmt::format("{} {} {}\n", Clock::Utc().ToText("yyyy-MM-dd HH:mm:ss.fffK"), ::gettid(), a_message));
}

void DeviceLog::WriteCrash(std::string_view a_message) {
  const DateTime now = Clock::Utc();
  const auto [year, month, day] = now.ToCalendar();
  std::array<char, 1100> line;
  char* end =
      fmt::format_to_n(line.data(), line.size() - 1, "{:04}-{:02}-{:02} {:02}:{:02}:{:02}.{:03}Z {} [CRIT] Crash: {}",
                       year, month, day, now.Hour(), now.Minute(), now.Second(),
                       now.Ticks() / TimeSpan::c_ticksPerMillisecond % 1000, ::gettid(), a_message)
          .out;
  *end++ = '\n';
  for (const int file : {s_file.load(), STDERR_FILENO}) {
    [[maybe_unused]] const ssize_t written = ::write(file, line.data(), static_cast<size_t>(end - line.data()));
  }
}

}  // namespace qorv
