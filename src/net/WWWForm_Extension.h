// Reads the fields of a form that is about to be posted.
#pragma once

#include <map>
#include <string>

#include "foundation/json/Json.h"

namespace qorv {

class WebForm;

struct WWWForm_Extension {
  static std::string GetArgsString(const WebForm* a_formData);                        // URL-encoded
  static std::map<std::string, std::string> GetArgsTable(const WebForm* a_formData);  // last value of repeated names
  static Json GetArgsJSON(const WebForm* a_formData);  // values that contain a JSON object are parsed
};

}  // namespace qorv
