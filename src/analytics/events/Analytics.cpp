#include "analytics/events/Analytics.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(Analytics) {
  type.Namespace("Platform.Analytics");
}

void Analytics::Init() {}

void Analytics::LogEvent(const std::string& /*a_type*/, const std::vector<Value>& /*a_params*/) {}

}  // namespace qorv
