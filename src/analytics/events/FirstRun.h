// Detects the first launch of the game on this device, and of each version.
#pragma once

#include <cstdint>
#include <string>

namespace qorv {

struct FirstRun {
  enum class FirstRunType : int32_t { FirstLaunchAfterInstall, FirstLaunchAfterUpdate, NotFirstLaunch };
  static constexpr const char* FIRST_RUN = "FirstRun";

  // Stores the version. All calls until the end of the program return the same type.
  static FirstRunType GetLaunchType(const std::string& a_appVersion);
};

}  // namespace qorv
