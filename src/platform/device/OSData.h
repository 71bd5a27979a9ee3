// The base class for information about a device's platform, with one derived class per platform.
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
