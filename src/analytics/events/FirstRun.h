// Tells the first start of the game on this device, and of each version.
#pragma once

#include <cstdint>
#include <string>

namespace qorv {

struct FirstRun {
  enum class FirstRunType : int32_t { FirstLaunchAfterInstall, FirstLaunchAfterUpdate, NotFirstLaunch };
  static constexpr const char* FIRST_RUN = "FirstRun";

  // Notes the version; whoever asks in this run gets the same answer.
  static FirstRunType GetLaunchType(const std::string& a_appVersion);
};

}  // namespace qorv
