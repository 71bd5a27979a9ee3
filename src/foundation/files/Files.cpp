#include "foundation/files/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <sys/statvfs.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <condition_variable>
#include <filesystem>
#include <mutex>
#include <set>
#include <system_error>
#include <utility>

#include "foundation/time/DateTime.h"

namespace qorv {
namespace {

FileError::Kind KindOf(int a_error) {
  switch (a_error) {
    case ENOENT:
    case ENOTDIR:
      return FileError::Missing;
    case EACCES:
    case EPERM:
    case EROFS:
    case EISDIR:
      return FileError::Refused;
    default:
      return FileError::InputOutput;
  }
}

[[noreturn]] void Fail(const char* a_action, const std::string& a_path, int a_error) {
  throw FileError(KindOf(a_error),
                  std::string("Cannot ") + a_action + " " + a_path + ": " + std::generic_category().message(a_error));
}

class Descriptor {
 public:
  Descriptor(const char* a_action, const std::string& a_path, int a_flags)
      : m_action(a_action), m_path(a_path), m_descriptor(::open(a_path.c_str(), a_flags | O_CLOEXEC, 0666)) {
    if (m_descriptor < 0) Fail(errno);
  }
  ~Descriptor() {
    if (m_descriptor >= 0) ::close(m_descriptor);
  }
  Descriptor(const Descriptor&) = delete;
  Descriptor& operator=(const Descriptor&) = delete;

  std::string ReadAll() {
    struct stat facts;
    if (::fstat(m_descriptor, &facts) != 0) Fail(errno);
    // One byte more than the size, so that the end of the file is detected without growing the buffer.
    std::string bytes(static_cast<size_t>(facts.st_size) + 1, '\0');
    size_t filled = 0;
    for (;;) {
      ssize_t count = ::read(m_descriptor, bytes.data() + filled, bytes.size() - filled);
      if (count == 0) break;
      if (count < 0 && errno == EINTR) continue;
      if (count < 0) Fail(errno);
      filled += static_cast<size_t>(count);
      if (filled == bytes.size()) bytes.resize(bytes.size() * 2);
    }
    bytes.resize(filled);
    return bytes;
  }

  void Write(std::string_view a_bytes) {
    while (!a_bytes.empty()) {
      ssize_t count = ::write(m_descriptor, a_bytes.data(), a_bytes.size());
      if (count < 0 && errno == EINTR) continue;
      if (count < 0) Fail(errno);
      a_bytes.remove_prefix(static_cast<size_t>(count));
    }
  }

  // Some file systems, such as those of cloud folders, do not support syncing.
  void Sync() {
    if (::fsync(m_descriptor) != 0 && errno != EINVAL && errno != ENOTSUP) Fail(errno);
  }

  void Close() {
    if (::close(std::exchange(m_descriptor, -1)) != 0) Fail(errno);
  }

 private:
  [[noreturn]] void Fail(int a_error) { qorv::Fail(m_action, m_path, a_error); }

  const char* m_action;
  const std::string& m_path;
  int m_descriptor;
};

// Threads that replace the same file must take turns, because they write to the same temporary file. Other files do not
// wait.
class Turn {
 public:
  explicit Turn(const std::string& a_path) : m_path(a_path) {
    std::unique_lock lock(The().mutex);
    The().ended.wait(lock, [this] { return The().paths.insert(m_path).second; });
  }
  ~Turn() {
    std::lock_guard lock(The().mutex);
    The().paths.erase(m_path);
    The().ended.notify_all();
  }
  Turn(const Turn&) = delete;
  Turn& operator=(const Turn&) = delete;

 private:
  struct State {
    std::mutex mutex;
    std::condition_variable ended;
    std::set<std::string> paths;  // files that are being replaced
  };
  static State& The() {
    static State& state = *new State;  // never freed: files may be replaced during static destruction
    return state;
  }

  const std::string& m_path;
};

void WriteAndRename(const std::string& a_path, std::string_view a_bytes, bool a_syncs) {
  const Turn turn(a_path);
  std::string beside = a_path + ".part";
  try {
    Descriptor file("write", beside, O_WRONLY | O_CREAT | O_TRUNC);
    file.Write(a_bytes);
    if (a_syncs) file.Sync();
    file.Close();
    if (::rename(beside.c_str(), a_path.c_str()) != 0) Fail("replace", a_path, errno);
  } catch (...) {
    ::unlink(beside.c_str());
    throw;
  }
}

}  // namespace

std::string Files::Read(const std::string& a_path) {
  return Descriptor("read", a_path, O_RDONLY).ReadAll();
}

std::vector<std::string> Files::ReadLines(const std::string& a_path) {
  std::string bytes = Read(a_path);
  std::string_view rest = bytes;
  if (rest.starts_with("\xEF\xBB\xBF")) rest.remove_prefix(3);
  std::vector<std::string> lines;
  while (!rest.empty()) {
    size_t end = std::min(rest.find_first_of("\r\n"), rest.size());
    lines.emplace_back(rest.substr(0, end));
    rest.remove_prefix(end);
    rest.remove_prefix(rest.starts_with("\r\n") ? 2 : std::min<size_t>(1, rest.size()));
  }
  return lines;
}

void Files::Replace(const std::string& a_path, std::string_view a_bytes) {
  WriteAndRename(a_path, a_bytes, true);
  // The new content is in place. If syncing the folder fails, a power failure may at worst restore the old content.
  std::string folder = std::filesystem::path(a_path).parent_path();
  int descriptor = ::open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (descriptor >= 0) {
    ::fsync(descriptor);
    ::close(descriptor);
  }
}

void Files::ReplaceUnsynced(const std::string& a_path, std::string_view a_bytes) {
  WriteAndRename(a_path, a_bytes, false);
}

void Files::Sync(const std::string& a_path) {
  Descriptor("sync", a_path, O_RDONLY).Sync();
}

void Files::Append(const std::string& a_path, std::string_view a_bytes) {
  Descriptor file("write", a_path, O_WRONLY | O_CREAT | O_APPEND);
  file.Write(a_bytes);
  file.Close();
}

bool Files::Exists(const std::string& a_path) {
  return ::access(a_path.c_str(), F_OK) == 0;
}

int64_t Files::Size(const std::string& a_path) {
  struct stat facts;
  if (::stat(a_path.c_str(), &facts) != 0) Fail("measure", a_path, errno);
  return facts.st_size;
}

DateTime Files::LastModified(const std::string& a_path) {
  struct stat facts;
  if (::stat(a_path.c_str(), &facts) != 0) Fail("date", a_path, errno);
  int64_t ticks = facts.st_mtim.tv_sec * TimeSpan::c_ticksPerSecond + facts.st_mtim.tv_nsec / 100;
  return DateTime(DateTime::c_epochTicks + ticks, DateTimeKind::Utc);
}

void Files::SetLastModified(const std::string& a_path, const DateTime& a_moment) {
  int64_t ticks = a_moment.ToUtc().Ticks() - DateTime::c_epochTicks;
  timespec times[2];
  times[0].tv_sec = ticks / TimeSpan::c_ticksPerSecond;
  times[0].tv_nsec = ticks % TimeSpan::c_ticksPerSecond * 100;
  times[1] = times[0];
  if (::utimensat(AT_FDCWD, a_path.c_str(), times, 0) != 0) Fail("date", a_path, errno);
}

bool Files::Delete(const std::string& a_path) {
  if (::unlink(a_path.c_str()) == 0) return true;
  if (errno != ENOENT) Fail("delete", a_path, errno);
  return false;
}

std::vector<std::string> Files::List(const std::string& a_folder) {
  std::error_code error;
  std::vector<std::string> names;
  std::filesystem::directory_iterator entry(a_folder, error);
  for (; !error && entry != std::filesystem::directory_iterator(); entry.increment(error)) {
    names.push_back(entry->path().filename());
  }
  if (error) Fail("list", a_folder, error.value());
  std::sort(names.begin(), names.end());
  return names;
}

void Files::MakeFolders(const std::string& a_folder) {
  std::error_code error;
  std::filesystem::create_directories(a_folder, error);
  if (error) Fail("make the folder", a_folder, error.value());
}

void Files::DeleteFolder(const std::string& a_folder) {
  std::error_code error;
  std::filesystem::remove_all(a_folder, error);
  if (error) Fail("delete", a_folder, error.value());
}

int64_t Files::FreeBytes(const std::string& a_folder) {
  struct statvfs facts;
  if (::statvfs(a_folder.c_str(), &facts) != 0) Fail("measure", a_folder, errno);
  return static_cast<int64_t>(facts.f_bavail) * static_cast<int64_t>(facts.f_frsize);
}

std::string Files::Join(const std::string& a_folder, std::string_view a_name) {
  std::filesystem::path name = std::filesystem::path(a_name).lexically_normal();
  if (!name.has_filename()) name = name.parent_path();
  bool outside = name.empty() || name == "." || name.is_absolute() || *name.begin() == "..";
  if (outside || a_name.find('\0') != std::string_view::npos) {
    throw FileError(FileError::Refused, "Not a name inside " + a_folder + ": \"" + std::string(a_name) + "\"");
  }
  return a_folder + "/" + name.string();
}

}  // namespace qorv
