#include "foundation/math/FixedVectors.h"

#include "foundation/json/JsonMarks.h"
#include "foundation/json/JsonRecords.h"
#include "foundation/text/String_Extension.h"
#include "foundation/types/Describe.h"

namespace qorv {

std::string FixedVector2::ToString() const {
  return "(" + x.ToString() + ", " + y.ToString() + ")";
}
std::string FixedVector3::ToString() const {
  return "(" + x.ToString() + ", " + y.ToString() + ", " + z.ToString() + ")";
}

bool FixedVector2::Normalize(FixedVector2& a_outVector) const {
  const FixedValue length = Magnitude();
  if (length <= FixedValue::Epsilon) return false;
  a_outVector = {FixedMath::SafeNormalComponent(x, length), FixedMath::SafeNormalComponent(y, length)};
  return true;
}

bool FixedVector3::Normalize(FixedVector3& a_outVector) const {
  const FixedValue length = Magnitude();
  if (length <= FixedValue::Epsilon) return false;
  a_outVector = {FixedMath::SafeNormalComponent(x, length), FixedMath::SafeNormalComponent(y, length),
                 FixedMath::SafeNormalComponent(z, length)};
  return true;
}

int32_t FixedVector2::GetHashCode() const {
  return FixedValue::Wrap(int64_t{x.ToInt()} * 23 + int64_t{y.ToInt()} * 37);
}

int32_t FixedVector3::GetHashCode() const {
  return FixedValue::Wrap((int64_t{x.m_rawValue} * 31 + y.m_rawValue) * 31 + z.m_rawValue);
}

namespace {

// Reads one component of "4000,ffffc000,0", or of an object with the members x, y and z.
FixedValue ReadComponent(const Json& a_json, size_t a_index) {
  static constexpr const char* c_names[] = {"x", "y", "z"};
  if (!a_json.IsText()) return FromJson<FixedValue>(a_json[c_names[a_index]]);
  const std::string text = *a_json.AsText();
  const std::vector<std::string_view> parts = String_Extension::Split(text, ",");
  if (a_index >= parts.size()) throw JsonError("Too few components in " + text);
  return FixedValue::FromHex(parts[a_index]);
}

}  // namespace

QORV_DESCRIBE_STRUCT(FixedVector2) {
  QORV_FIELDS(x, y);
  type.With(JsonForm<FixedVector2>(
      [](const FixedVector2& a_v) -> Json { return a_v.x.ToHex() + "," + a_v.y.ToHex(); },
      [](const Json& a_json) { return FixedVector2(ReadComponent(a_json, 0), ReadComponent(a_json, 1)); }));
}
QORV_DESCRIBE_STRUCT(FixedVector3) {
  QORV_FIELDS(x, y, z);
  type.With(JsonForm<FixedVector3>(
      [](const FixedVector3& a_v) -> Json { return a_v.x.ToHex() + "," + a_v.y.ToHex() + "," + a_v.z.ToHex(); },
      [](const Json& a_json) {
        return FixedVector3(ReadComponent(a_json, 0), ReadComponent(a_json, 1), ReadComponent(a_json, 2));
      }));
}

}  // namespace qorv
