// Loaded before a program: its wall clock is $CLOCK_SHIFT seconds ahead. Others run on.
#include <sys/syscall.h>
#include <sys/time.h>
#include <unistd.h>

#include <cstdlib>
#include <ctime>

static time_t Shift() {
  static const time_t shift = [] {
    const char* seconds = std::getenv("CLOCK_SHIFT");
    return seconds ? std::atol(seconds) : 0;
  }();
  return shift;
}

extern "C" int clock_gettime(clockid_t a_clock, timespec* a_time) noexcept {
  const int result = static_cast<int>(syscall(SYS_clock_gettime, a_clock, a_time));
  if (result == 0 && (a_clock == CLOCK_REALTIME || a_clock == CLOCK_REALTIME_COARSE)) a_time->tv_sec += Shift();
  return result;
}
extern "C" int gettimeofday(timeval* a_time, void*) noexcept {
  timespec now{};
  const int result = clock_gettime(CLOCK_REALTIME, &now);
  *a_time = {now.tv_sec, now.tv_nsec / 1000};
  return result;
}
extern "C" time_t time(time_t* a_time) noexcept {
  timespec now{};
  clock_gettime(CLOCK_REALTIME, &now);
  if (a_time) *a_time = now.tv_sec;
  return now.tv_sec;
}
