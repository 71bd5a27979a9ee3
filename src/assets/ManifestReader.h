// Reads the binary form of AssetManifest and BundleManifest. Throws ManifestError if the data is damaged.
#pragma once

#include <cstdint>
#include <stdexcept>

#include "foundation/text/ByteText.h"

namespace qorv {

enum class ManifestType : int32_t { BINARY, JSON };

struct ManifestError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct ManifestReader : ByteReader<ManifestError> {
  using ByteReader::ByteReader;

  int32_t Int() { return static_cast<int32_t>(Number()); }
  uint8_t Byte() { return static_cast<uint8_t>(Take(1)[0]); }
  // Reads the number of items that follow. Throws if the remaining data is too short for them, so that damaged data
  // cannot cause large allocations.
  size_t Count(size_t a_smallestItem) {
    const int32_t count = Int();
    if (count < 0 || static_cast<size_t>(count) > rest.size() / a_smallestItem) {
      throw ManifestError("the file cannot hold " + std::to_string(count) + " items");
    }
    return static_cast<size_t>(count);
  }
};

}  // namespace qorv
