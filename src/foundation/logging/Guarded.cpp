#include "foundation/logging/Guarded.h"

#include <atomic>

#include "foundation/Errors.h"
#include "foundation/logging/Log.h"

namespace qorv {

static std::atomic<uint32_t> s_reportedErrors;

uint32_t ReportedErrors() {
  return s_reportedErrors;
}

std::string LogText(const std::exception& a_error) {
  const auto* traced = dynamic_cast<const Traced*>(&a_error);
  return traced ? a_error.what() + (" [" + traced->calls.ToText() + "]") : a_error.what();
}

void ReportError(const Object* a_object, const char* a_what) {
  static LogSubSystem& SubSys = LogSubSystem::Create("Engine", LogLevel::All);
  ++s_reportedErrors;
  const std::string who = a_object ? a_object->ToText() + ": " : "";
  try {
    throw;
  } catch (const std::exception& error) {
    log::Final(SubSys.Error() + who + a_what + ": " + LogText(error));
  } catch (...) {
    log::Final(SubSys.Error() + who + a_what + ": unknown error");
  }
}

}  // namespace qorv
