// Downloads that are kept on the device under their name and version, so that a release is fetched once. The name is
// the last part of the address: the folders in front of it change with each release. Wherever a name is asked for, the
// whole address will do.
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
  // From memory. Version 0 is never kept.
  static bool Holds(std::string_view a_name, int32_t a_version);
  // Counts as a use.
  static void Touch(std::string_view a_name, int32_t a_version);

  // Served from the device where it holds the version, otherwise downloaded and kept, if the CRC-32 is right (0 is not
  // checked). A wrong one gives the error "CRC Mismatch".
  static Ref<WebRequest> Fetch(const std::string& a_url, int32_t a_version, uint32_t a_crc);

  // What was not used for the longest time goes first.
  static void SetLargestSize(int64_t a_bytes);
  // What was not used for so long goes.
  static void SetExpiry(int64_t a_seconds);
};

}  // namespace qorv
