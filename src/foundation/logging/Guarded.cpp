#include "foundation/logging/Guarded.h"

#include "foundation/Errors.h"
#include "foundation/logging/Log.h"

namespace qorv {

std::string LogText(const std::exception& a_error) {
  const auto* traced = dynamic_cast<const Traced*>(&a_error);
  return traced ? a_error.what() + (" [" + traced->calls.ToText() + "]") : a_error.what();
}

void ReportError(const Object* a_object, const char* a_what) {
  static LogSubSystem& SubSys = LogSubSystem::Create("Engine", LogLevel::All);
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
