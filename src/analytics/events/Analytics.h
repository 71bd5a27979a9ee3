// Where all events end that the logging service hears of.
//
//   Analytics::Instance()->LogEvent("SAFEOPEN", {Value(templateID), Value(seconds)});
#pragma once

#include <string>
#include <vector>

#include "foundation/types/Value.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class Analytics final : public Singleton<Analytics> {
  QORV_TYPE(Analytics, Singleton<Analytics>)
 public:
  // For the account that is signed in.
  void Init();
  // The values in the order of the type's format.
  void LogEvent(const std::string& a_type, const std::vector<Value>& a_params);
};

}  // namespace qorv
