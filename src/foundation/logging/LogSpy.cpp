#include "foundation/logging/LogSpy.h"

#include <algorithm>

#include "engine/frame/Clock.h"

namespace qorv {

void LogSpy::WritePerfTimerEntries(float a_sinceLast) {
  const float now = Clock::Game();
  if (sm_lastEntryListingTime + a_sinceLast > now) return;  // never true before the first listing
  sm_lastEntryListingTime = now;
}

std::string LogSpy::FormatStack(std::string_view a_stack) {
  std::string text;
  while (!a_stack.empty()) {
    const size_t end = std::min(a_stack.find('\n'), a_stack.size());
    if (end > 0) {
      text += "--> ";
      text += a_stack.substr(0, end);
      text += '\0';
    }
    a_stack.remove_prefix(std::min(end + 1, a_stack.size()));
  }
  return text;
}

}  // namespace qorv
