#include "foundation/time/TimeZone.h"

#include <ctime>
#include <mutex>

#include "foundation/time/DateTime.h"

namespace qorv {
namespace {

std::mutex s_lock;
TimeZone s_local;

}  // namespace

TimeZone TimeZone::Device() {
  return TimeZone();
}

TimeZone TimeZone::Fixed(TimeSpan a_fromUtc) {
  TimeZone zone;
  zone.m_isDevice = false;
  zone.m_fixed = a_fromUtc;
  return zone;
}

TimeZone TimeZone::Local() {
  std::lock_guard lock(s_lock);
  return s_local;
}

void TimeZone::SetLocal(TimeZone a_zone) {
  std::lock_guard lock(s_lock);
  s_local = a_zone;
}

TimeSpan TimeZone::OffsetAt(int64_t a_utcTicks) const {
  if (!m_isDevice) return m_fixed;
  int64_t sinceEpoch = a_utcTicks - DateTime::c_epochTicks;
  int64_t seconds = sinceEpoch / TimeSpan::c_ticksPerSecond - (sinceEpoch % TimeSpan::c_ticksPerSecond < 0);
  std::time_t time = static_cast<std::time_t>(seconds);
  std::tm parts{};
  tzset();  // localtime_r does not notice changes of the device's time zone
  if (!localtime_r(&time, &parts)) return {};
  return TimeSpan(parts.tm_gmtoff * TimeSpan::c_ticksPerSecond);
}

}  // namespace qorv
