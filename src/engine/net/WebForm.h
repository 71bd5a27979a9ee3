// The fields that a request posts, in the order in which they were added; a name may come more than once. A copy is a
// form of its own.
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
  requires(!std::same_as<Whole, bool>) void Add(std::string_view a_name, Whole a_value) {
    Add(a_name, std::string_view(std::to_string(a_value)));
  }

  // application/x-www-form-urlencoded.
  const std::string& Body() const { return m_body; }
  // To be sent with the body; the caller may add its own.
  std::map<std::string, std::string> headers = {{"Content-Type", "application/x-www-form-urlencoded"}};

 private:
  std::string m_body;
};

}  // namespace qorv
