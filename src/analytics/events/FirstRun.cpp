/*
 * Compares the stored version with the current one and then stores the current one.
 */
#include "analytics/events/FirstRun.h"

#include "engine/storage/Preferences.h"

namespace qorv {

FirstRun::FirstRunType FirstRun::GetLaunchType(const std::string& a_appVersion) {
  // Read once, before the first Set overwrites it.
  static const std::string before = Preferences::Get(FIRST_RUN, "");
  Preferences::Set(FIRST_RUN, a_appVersion);
  if (before.empty()) return FirstRunType::FirstLaunchAfterInstall;
  return before == a_appVersion ? FirstRunType::NotFirstLaunch : FirstRunType::FirstLaunchAfterUpdate;
}

}  // namespace qorv
