#include "foundation/math/IntVector2.h"

#include <algorithm>

#include "foundation/text/Numbers.h"

namespace qorv {

IntVector2::IntVector2(std::string_view a_str) {
  const size_t comma = a_str.find(',');
  if (comma == std::string_view::npos || a_str.find(',', comma + 1) != std::string_view::npos) return;
  TryParse(a_str.substr(0, comma), X);
  TryParse(a_str.substr(comma + 1), Y);
}

std::string IntVector2::ToString() const {
  return ToText(X) + ", " + ToText(Y);
}

}  // namespace qorv
