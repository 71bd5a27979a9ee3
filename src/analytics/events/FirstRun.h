// Tells the first start of the game on this device, and of each version.
#pragma once

#include <cstdint>
#include <string>

namespace qorv {

enum class LaunchType : int32_t { FirstLaunchAfterInstall, FirstLaunchAfterUpdate, NotFirstLaunch };

struct FirstRun {
  // Notes the version: the next question finds it.
  static LaunchType GetLaunchType(const std::string& a_appVersion);
};

}  // namespace qorv
