#include "foundation/math/FixedValue.h"

#include <fmt/format.h>

#include <stdexcept>

#include "foundation/json/JsonMarks.h"
#include "foundation/math/FixedMath.h"
#include "foundation/text/Numbers.h"
#include "foundation/types/Describe.h"

namespace qorv {

std::string FixedValue::ToString() const {
  return ToText(ToFloat());
}

std::string FixedValue::ToHex() const {
  return fmt::format("{:x}", static_cast<uint32_t>(m_rawValue));
}

FixedValue FixedValue::FromHex(std::string_view a_text) {
  uint32_t raw = 0;
  TryParseHex(a_text, raw);
  return FromRaw(static_cast<int32_t>(raw));
}

void FixedValue::Sqrt() {
  *this = FixedMath::Sqrt(*this);
}

void FixedValue::ThrowDivisionByZero() {
  throw std::domain_error("Attempted to divide by zero.");
}

QORV_DESCRIBE_STRUCT(FixedValue) {
  QORV_FIELDS(m_rawValue);
  type.With(JsonForm<FixedValue>([](const FixedValue& a_value) -> Json { return a_value.ToHex(); },
                                 [](const Json& a_json) {
                                   if (a_json.IsText()) return FixedValue::FromHex(*a_json.AsText());
                                   const std::optional<int32_t> raw = a_json["m_rawValue"].AsInt();
                                   if (!raw) throw JsonError("Expected a fixed-point value");
                                   return FixedValue::FromRaw(*raw);
                                 }));
}

}  // namespace qorv
