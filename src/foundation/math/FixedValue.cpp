#include "foundation/math/FixedValue.h"

#include <stdexcept>

#include "foundation/math/FixedMath.h"
#include "foundation/text/Numbers.h"

namespace qorv {

std::string FixedValue::ToString() const {
  return ToText(ToFloat());
}

void FixedValue::Sqrt() {
  *this = FixedMath::Sqrt(*this);
}

void FixedValue::ThrowDivisionByZero() {
  throw std::domain_error("Attempted to divide by zero.");
}

}  // namespace qorv
