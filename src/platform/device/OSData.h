// What is known of the platform of a device. Each platform has a kind of its own.
#pragma once

#include <cstdint>

namespace qorv {

class OSData {
 public:
  enum class OSType : int32_t { iOS, Android };

  explicit OSData(OSType a_platform) : Platform(a_platform) {}
  virtual ~OSData() = default;
  virtual void Check() = 0;

  const OSType Platform;
  bool IsValid = false;
};

}  // namespace qorv
