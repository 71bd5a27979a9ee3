// What the tables of assets and of bundles have in common: their two forms, and reading the binary one. A damaged table
// throws a ManifestError.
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
  // How many items follow, each of at least so many bytes. What the rest cannot hold is refused before any memory is
  // taken for it.
  size_t Count(size_t a_smallestItem) {
    const int32_t count = Int();
    if (count < 0 || static_cast<size_t>(count) > rest.size() / a_smallestItem) {
      throw ManifestError("the file cannot hold " + std::to_string(count) + " items");
    }
    return static_cast<size_t>(count);
  }
};

}  // namespace qorv
