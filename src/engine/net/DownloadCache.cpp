#include "engine/net/DownloadCache.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <mutex>
#include <optional>
#include <utility>
#include <vector>

#include "engine/net/Transfers.h"
#include "engine/net/Url.h"
#include "engine/net/WebRequest.h"
#include "foundation/files/Cipher.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "foundation/time/DateTime.h"

namespace qorv {
namespace {

LogSubSystem& SubSys() {
  static LogSubSystem& channel = LogSubSystem::Create("DownloadCache", LogLevel::All);
  return channel;
}

using Key = std::pair<std::string, int32_t>;  // name, version

Key KeyOf(std::string_view a_name, int32_t a_version) {
  std::optional<Url> url = Url::Parse(a_name);
  return {url && url->IsWeb() ? url->FileName() : std::string(a_name.substr(a_name.rfind('/') + 1)), a_version};
}

bool HasChecksum(std::string_view a_bytes, uint32_t a_crc) {
  return a_crc == 0 || a_crc == Cipher::Crc32(a_bytes);
}

// The cached files and the index of them. Files are stored in one folder as "name@version", with the time of their last
// use as modification time, so that the index can be rebuilt at each start. Read by the main thread, changed by the
// disk thread.
class CachedFiles {
 public:
  CachedFiles() : m_folder(Folders::Cache() + "/Downloads") {
    try {
      Files::MakeFolders(m_folder);
      for (const std::string& file : Files::List(m_folder)) {
        Guarded(nullptr, "reading a cached file", [&] { AddExisting(file); });
      }
    } catch (const FileError& error) {
      log::Final(SubSys().Error() + "Downloads cannot be cached: " + error.what());
    }
  }

  bool Contains(const Key& a_key) {
    std::lock_guard lock(m_mutex);
    return m_entries.contains(a_key);
  }

  void SetLimits(std::optional<int64_t> a_size, std::optional<TimeSpan> a_expiry) {
    std::lock_guard lock(m_mutex);
    m_largestSize = a_size.value_or(m_largestSize);
    m_expiry = a_expiry.value_or(m_expiry);
  }

  std::optional<std::string> Read(const Key& a_key, uint32_t a_crc) {
    try {
      std::string bytes = Files::Read(PathOf(a_key));
      if (HasChecksum(bytes, a_crc)) return bytes;
    } catch (const FileError&) {
    }
    // The system may have cleared the cache folder, or the disk has an error.
    std::lock_guard lock(m_mutex);
    Remove(a_key);
    return std::nullopt;
  }

  void Store(const Key& a_key, std::string_view a_bytes, DateTime a_now) {
    try {
      Files::Replace(PathOf(a_key), a_bytes);
    } catch (const FileError& error) {
      log::Final(SubSys().Error() + "A download was not cached: " + error.what());
      return;
    }
    {
      std::lock_guard lock(m_mutex);
      m_entries[a_key] = {static_cast<int64_t>(a_bytes.size()), a_now};
    }
    Use(a_key, a_now);
    RemoveOld(a_now);
  }

  void Use(const Key& a_key, DateTime a_now) {
    std::lock_guard lock(m_mutex);
    auto entry = m_entries.find(a_key);
    if (entry == m_entries.end()) return;
    entry->second.used = a_now;
    try {
      Files::SetLastModified(PathOf(a_key), a_now);
    } catch (const FileError&) {
      Remove(a_key);
    }
  }

  // Removes expired files, then the least recently used ones until the cache fits its size limit.
  void RemoveOld(DateTime a_now) {
    std::lock_guard lock(m_mutex);
    std::vector<std::pair<DateTime, Key>> byUse;
    int64_t size = 0;
    for (const auto& [key, entry] : m_entries) {
      byUse.emplace_back(entry.used, key);
      size += entry.size;
    }
    std::sort(byUse.begin(), byUse.end());
    for (const auto& [used, key] : byUse) {
      if (size <= m_largestSize && a_now - used <= m_expiry) break;
      size -= m_entries[key].size;
      Remove(key);
    }
  }

 private:
  struct Entry {
    int64_t size = 0;
    DateTime used;
  };

  std::string PathOf(const Key& a_key) const {
    return m_folder + "/" + EscapeUrl(a_key.first) + "@" + std::to_string(a_key.second);
  }

  void AddExisting(const std::string& a_file) {
    std::string path = m_folder + "/" + a_file;
    size_t version = a_file.rfind('@') + 1;
    Key key(UnescapeUrl(a_file.substr(0, version - 1)), 0);
    std::from_chars(a_file.data() + version, a_file.data() + a_file.size(), key.second);
    if (PathOf(key) == path) {
      m_entries[key] = {Files::Size(path), Files::LastModified(path)};
    } else {
      Files::Delete(path);  // remove partially written files of a crash
    }
  }

  void Remove(const Key& a_key) {
    m_entries.erase(a_key);
    try {
      Files::Delete(PathOf(a_key));
    } catch (const FileError& error) {
      log::Final(SubSys().Error() + error.what());
    }
  }

  const std::string m_folder;
  std::mutex m_mutex;
  std::map<Key, Entry> m_entries;
  int64_t m_largestSize = 4ll << 30;
  TimeSpan m_expiry = TimeSpan::FromSeconds(DownloadCache::c_longestExpiry);
};

CachedFiles& TheCachedFiles() {
  static CachedFiles& files = *new CachedFiles;  // never freed: the disk thread may use it until the process ends
  return files;
}

// Validates a completed download. Runs on the disk thread.
void Check(Transfer& a_transfer, uint32_t a_crc) {
  const std::string& status = a_transfer.responseHeaders["STATUS"];
  if (!status.starts_with("HTTP/1.1 200")) {
    a_transfer.error = "FileNotFoundException: the server answered " + status;
  } else if (!HasChecksum(a_transfer.bytes, a_crc)) {
    a_transfer.error = "CRC Mismatch";
  }
  a_transfer.responseHeaders.clear();
  if (!a_transfer.error.empty()) a_transfer.bytes.clear();
}

}  // namespace

bool DownloadCache::Ready() {
  TheCachedFiles();
  return true;
}

bool DownloadCache::Contains(std::string_view a_name, int32_t a_version) {
  return a_version != 0 && TheCachedFiles().Contains(KeyOf(a_name, a_version));
}

void DownloadCache::Touch(std::string_view a_name, int32_t a_version) {
  Transfers::RunOnDiskThread([key = KeyOf(a_name, a_version), now = Clock::Utc()] { TheCachedFiles().Use(key, now); });
}

Ref<WebRequest> DownloadCache::Fetch(const std::string& a_url, int32_t a_version, uint32_t a_crc) {
  auto transfer = std::make_shared<Transfer>();
  Key key = KeyOf(a_url, a_version);
  DateTime now = Clock::Utc();
  transfer->url = a_url;
  transfer->onReceived = [=](Transfer& a_transfer) {
    Check(a_transfer, a_crc);
    if (a_transfer.error.empty() && a_version != 0) TheCachedFiles().Store(key, a_transfer.bytes, now);
  };
  Ref<WebRequest> request = New<WebRequest>(transfer);
  if (!Contains(a_url, a_version)) {
    Transfers::Start(transfer);
    return request;
  }
  Transfers::RunOnDiskThread([=] {
    if (std::optional<std::string> bytes = TheCachedFiles().Read(key, a_crc)) {
      TheCachedFiles().Use(key, now);
      transfer->received = static_cast<int64_t>(bytes->size());
      transfer->bytes = std::move(*bytes);
      transfer->Finish();
    } else {
      Transfers::Start(transfer);
    }
  });
  return request;
}

void DownloadCache::SetLargestSize(int64_t a_bytes) {
  TheCachedFiles().SetLimits(a_bytes, std::nullopt);
  Transfers::RunOnDiskThread([now = Clock::Utc()] { TheCachedFiles().RemoveOld(now); });
}

void DownloadCache::SetExpiry(int64_t a_seconds) {
  TheCachedFiles().SetLimits(std::nullopt, TimeSpan::FromSeconds(std::min(a_seconds, c_longestExpiry)));
  Transfers::RunOnDiskThread([now = Clock::Utc()] { TheCachedFiles().RemoveOld(now); });
}

}  // namespace qorv
