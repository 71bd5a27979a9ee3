// The fields of a form that is sent with a POST request, in the order of adding. Names may occur more than once.
#pragma once

#include <concepts>
#include <map>
#include <string>
#include <string_view>

namespace qorv {

class WebForm {
 public:
  void Add(std::string_view a_name, std::string_view a_value);
  template <std::integral Whole>
    requires(!std::same_as<Whole, bool>)
  void Add(std::string_view a_name, Whole a_value) {
    Add(a_name, std::string_view(std::to_string(a_value)));
  }

  // The fields as application/x-www-form-urlencoded.
  const std::string& Body() const { return m_body; }
  // Sent together with the body. Callers may add headers.
  std::map<std::string, std::string> headers = {{"Content-Type", "application/x-www-form-urlencoded"}};

 private:
  std::string m_body;
};

}  // namespace qorv
