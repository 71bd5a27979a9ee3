// Reads the fields of a form that is about to be posted.
#pragma once

#include <map>
#include <string>

#include "foundation/json/Json.h"

namespace qorv {

class WebForm;

struct WWWForm_Extension {
  static std::string GetArgsString(const WebForm* a_formData);                        // as it is sent
  static std::map<std::string, std::string> GetArgsTable(const WebForm* a_formData);  // of equal names the last counts
  static Json GetArgsJSON(const WebForm* a_formData);  // fields that hold an object become one
};

}  // namespace qorv
