#include "net/WWWForm_Extension.h"

#include "engine/net/Url.h"
#include "engine/net/WebForm.h"
#include "foundation/text/String_Extension.h"

namespace qorv {

std::string WWWForm_Extension::GetArgsString(const WebForm* a_formData) {
  return a_formData ? a_formData->Body() : "";
}

std::map<std::string, std::string> WWWForm_Extension::GetArgsTable(const WebForm* a_formData) {
  std::map<std::string, std::string> table;
  const std::string body = GetArgsString(a_formData);
  for (const std::string_view pair : String_Extension::Split(body, "&", SplitOptions::DropEmpty)) {
    const size_t sign = pair.find('=');
    const std::string_view value = sign == std::string_view::npos ? std::string_view() : pair.substr(sign + 1);
    table[UnescapeUrl(pair.substr(0, sign))] = UnescapeUrl(value);
  }
  return table;
}

Json WWWForm_Extension::GetArgsJSON(const WebForm* a_formData) {
  Json result = Json::Object();
  for (const auto& [name, value] : GetArgsTable(a_formData)) {
    Json json = value;
    if (value.starts_with("{")) {
      try {
        json = Json::Parse(value);
      } catch (const JsonError&) {  // not JSON, kept as text
      }
    }
    result.Set(name, std::move(json));
  }
  return result;
}

}  // namespace qorv
