#include "foundation/logging/Guarded.h"

#include <exception>

#include "foundation/logging/Log.h"

namespace qorv {

void ReportError(const Object* a_object, const char* a_what) {
  static LogSubSystem& SubSys = LogSubSystem::Create("Engine", LogLevel::All);
  const std::string who = a_object ? a_object->ToText() + ": " : "";
  try {
    throw;
  } catch (const std::exception& error) {
    log::Final(SubSys.Error() + who + a_what + ": " + error.what());
  } catch (...) {
    log::Final(SubSys.Error() + who + a_what + ": unknown error");
  }
}

}  // namespace qorv
