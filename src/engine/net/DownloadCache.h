// A cache of downloaded files on the device, by name and version. The name is the last part of the URL, since the
// folders before it change with each release. Functions accept either the name or the whole URL.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "foundation/Ref.h"

namespace qorv {

class WebRequest;

class DownloadCache {
 public:
  static constexpr int64_t c_longestExpiry = 12'960'000;  // 150 days

  static bool Ready();
  // Answers from the index in memory, without disk access. Always false for version 0, which is not cached.
  static bool Contains(std::string_view a_name, int32_t a_version);
  // Marks the file as used, which delays its removal.
  static void Touch(std::string_view a_name, int32_t a_version);

  // Returns the cached file or downloads it. A download is cached unless its CRC-32 differs from a_crc, in which case
  // the request fails with "CRC Mismatch". 0 skips the check.
  static Ref<WebRequest> Fetch(const std::string& a_url, int32_t a_version, uint32_t a_crc);

  // The least recently used files are removed first.
  static void SetLargestSize(int64_t a_bytes);
  // Files that were not used for this time are removed.
  static void SetExpiry(int64_t a_seconds);
};

}  // namespace qorv
