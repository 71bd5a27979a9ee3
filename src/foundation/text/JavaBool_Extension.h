// Boolean values in the format of the online services and plug-ins.
#pragma once

#include <string>
#include <string_view>

namespace qorv {

struct JavaBool_Extension {
  static std::string ToJavaBool(bool a_value) { return a_value ? "true" : "false"; }
  static bool TryParseJavaBool(std::string_view a_text);  // true only for "true", in any case
};

}  // namespace qorv
