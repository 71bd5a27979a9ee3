#include "analytics/events/FirstRun.h"

#include "engine/storage/Preferences.h"

namespace qorv {

LaunchType FirstRun::GetLaunchType(const std::string& a_appVersion) {
  const std::string before = Preferences::Get("FirstRun", "");
  Preferences::Set("FirstRun", a_appVersion);
  if (before.empty()) return LaunchType::FirstLaunchAfterInstall;
  return before == a_appVersion ? LaunchType::NotFirstLaunch : LaunchType::FirstLaunchAfterUpdate;
}

}  // namespace qorv
