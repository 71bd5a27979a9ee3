// Messages by name: how the device's plug-ins reach components.
#pragma once

#include <string>
#include <string_view>

namespace qorv {

class Messages {
 public:
  // Calls the method on every component of the shown object that has it. Nobody: logged.
  static void Send(std::string_view a_objectName, std::string_view a_method, const std::string& a_text);
};

}  // namespace qorv
