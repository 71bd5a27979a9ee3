// Makes test runs reproducible: preloaded into each test program, it lets the system clock start at a fixed time and
// seeds std::random_device. Events, daily goods and letters depend on both. $HOURS starts the clock that many hours
// later and changes the seed. Child processes use the same time.
#include <sys/syscall.h>
#include <sys/time.h>
#include <unistd.h>

#include <cstdlib>
#include <ctime>
#include <random>
#include <string>

constexpr time_t c_start = 1772614800;  // 2026-03-04 09:00 UTC, a Wednesday

static timespec Device(clockid_t a_clock) {
  timespec now{};
  syscall(SYS_clock_gettime, a_clock, &now);
  return now;
}

static long Hours() {
  const char* hours = std::getenv("HOURS");
  return hours ? std::atol(hours) : 0;
}

static time_t Shift() {
  static const time_t shift = [] {
    if (const char* inherited = std::getenv("CLOCK_SHIFT")) return static_cast<time_t>(std::atol(inherited));
    const time_t ahead = c_start - Device(CLOCK_REALTIME).tv_sec + 3600 * Hours();
    setenv("CLOCK_SHIFT", std::to_string(ahead).c_str(), 1);
    return ahead;
  }();
  return shift;
}
[[gnu::constructor]] static void Begin() {
  Shift();
}

extern "C" int clock_gettime(clockid_t a_clock, timespec* a_time) noexcept {
  const int result = static_cast<int>(syscall(SYS_clock_gettime, a_clock, a_time));
  if (result == 0 && (a_clock == CLOCK_REALTIME || a_clock == CLOCK_REALTIME_COARSE)) a_time->tv_sec += Shift();
  return result;
}
extern "C" int gettimeofday(timeval* a_time, void*) noexcept {
  timespec now{};
  clock_gettime(CLOCK_REALTIME, &now);
  *a_time = {now.tv_sec, now.tv_nsec / 1000};
  return 0;
}
extern "C" time_t time(time_t* a_time) noexcept {
  timespec now{};
  clock_gettime(CLOCK_REALTIME, &now);
  if (a_time) *a_time = now.tv_sec;
  return now.tv_sec;
}

std::random_device::result_type std::random_device::_M_getval() {
  static std::mt19937 numbers{static_cast<result_type>(Hours())};
  return numbers();
}
