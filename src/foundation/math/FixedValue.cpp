#include "foundation/math/FixedValue.h"

#include <fmt/format.h>

#include <stdexcept>

#include "foundation/math/FixedMath.h"

namespace qorv {

std::string FixedValue::ToString() const {
  return fmt::format("{:.7G}", ToFloat());
}

void FixedValue::Sqrt() {
  *this = FixedMath::Sqrt(*this);
}

void FixedValue::ThrowDivisionByZero() {
  throw std::domain_error("Attempted to divide by zero.");
}

}  // namespace qorv
