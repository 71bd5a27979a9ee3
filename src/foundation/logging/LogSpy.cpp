#include "foundation/logging/LogSpy.h"

#include "foundation/text/String_Extension.h"
#include "foundation/time/Clock.h"

namespace qorv {

void LogSpy::WritePerfTimerEntries(float a_sinceLast) {
  const double now = Clock::Game();
  if (sm_lastEntryListingTime + a_sinceLast > now) return;  // NaN at first, so the first call passes
  sm_lastEntryListingTime = now;
}

std::string LogSpy::FormatStack(std::string_view a_stack) {
  std::string text;
  for (std::string_view line : String_Extension::Split(a_stack, "\n", SplitOptions::DropEmpty)) {
    text.append("--> ").append(line).push_back('\0');
  }
  return text;
}

}  // namespace qorv
