// Calls components by the name of their object. Used by the plug-ins of the device.
#pragma once

#include <string>
#include <string_view>

namespace qorv {

class Messages {
 public:
  // Calls the method on every component of the object that has it. Finds shown objects only. Logs a warning if nothing
  // was called.
  static void Send(std::string_view a_objectName, std::string_view a_method, const std::string& a_text);
};

}  // namespace qorv
