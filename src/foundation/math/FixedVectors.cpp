#include "foundation/math/FixedVectors.h"

#include "foundation/json/JsonMarks.h"
#include "foundation/json/JsonRecords.h"
#include "foundation/math/FixedMath.h"
#include "foundation/text/String_Extension.h"
#include "foundation/types/Describe.h"

namespace qorv {

namespace {

bool IsBelowUnderFlow(FixedValue a_component) {
  return FixedMath::Abs(a_component) < FixedValue::MagnitudeUnderFlow;
}

uint64_t Square(FixedValue a_component) {
  return static_cast<uint64_t>(int64_t{a_component.m_rawValue} * a_component.m_rawValue) >> FixedValue::c_fractionBits;
}

FixedValue SqrLength(FixedValue x, FixedValue y, FixedValue z) {
  if ((x.m_rawValue | y.m_rawValue | z.m_rawValue) == 0) return FixedValue::ZERO;
  if (IsBelowUnderFlow(x) && IsBelowUnderFlow(y) && IsBelowUnderFlow(z)) return FixedValue::Epsilon;
  const uint64_t sum = Square(x) + Square(y) + Square(z);
  return sum <= INT32_MAX ? FixedValue::FromRaw(static_cast<int32_t>(sum)) : FixedValue::MaxValue;
}

FixedValue Length(FixedValue x, FixedValue y, FixedValue z) {
  if ((x.m_rawValue | y.m_rawValue | z.m_rawValue) == 0) return FixedValue::ZERO;
  if (IsBelowUnderFlow(x) && IsBelowUnderFlow(y) && IsBelowUnderFlow(z)) return FixedValue::Epsilon;
  const uint64_t sum = Square(x) + Square(y) + Square(z);
  if (sum >> 39) return FixedValue::MaxValue;
  if (sum <= INT32_MAX) return FixedMath::Sqrt(FixedValue::FromRaw(static_cast<int32_t>(sum)));
  return FixedMath::Sqrt(FixedValue::FromRaw(static_cast<int32_t>(sum >> 8))) * FixedValue::SIXTEEN;
}

}  // namespace

FixedVector2 FixedVector2::Forward(int32_t a_angle) {
  return {FixedMath::Sin(a_angle), FixedMath::Cos(a_angle)};
}

std::string FixedVector2::ToString() const {
  return "(" + x.ToString() + ", " + y.ToString() + ")";
}
std::string FixedVector3::ToString() const {
  return "(" + x.ToString() + ", " + y.ToString() + ", " + z.ToString() + ")";
}

FixedValue FixedVector2::ComputeSqrMagnitude(FixedValue x, FixedValue y) {
  return SqrLength(x, y, FixedValue::ZERO);
}
FixedValue FixedVector2::ComputeMagnitude(FixedValue a_x, FixedValue a_y) {
  return Length(a_x, a_y, FixedValue::ZERO);
}
FixedValue FixedVector3::SqrMagnitude() const {
  return SqrLength(x, y, z);
}
FixedValue FixedVector3::Magnitude() const {
  return Length(x, y, z);
}

FixedValue FixedVector2::SqrDistance(FixedVector2 a_v1, FixedVector2 a_v2) {
  return (a_v2 - a_v1).SqrMagnitude();
}
FixedValue FixedVector2::Distance(FixedVector2 a_v1, FixedVector2 a_v2) {
  return (a_v2 - a_v1).Magnitude();
}
FixedValue FixedVector3::SqrDistance(FixedVector3 a_v1, FixedVector3 a_v2) {
  return (a_v2 - a_v1).SqrMagnitude();
}
FixedValue FixedVector3::Distance(FixedVector3 a_v1, FixedVector3 a_v2) {
  return (a_v2 - a_v1).Magnitude();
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

// One component of "4000,ffffc000,0", or of an object with a member for each.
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
  type.Add("x", &Self::x);
  type.Add("y", &Self::y);
  type.With(JsonForm<FixedVector2>(
      [](const FixedVector2& a_v) -> Json { return a_v.x.ToHex() + "," + a_v.y.ToHex(); },
      [](const Json& a_json) { return FixedVector2(ReadComponent(a_json, 0), ReadComponent(a_json, 1)); }));
}
QORV_DESCRIBE_STRUCT(FixedVector3) {
  type.Add("x", &Self::x);
  type.Add("y", &Self::y);
  type.Add("z", &Self::z);
  type.With(JsonForm<FixedVector3>(
      [](const FixedVector3& a_v) -> Json { return a_v.x.ToHex() + "," + a_v.y.ToHex() + "," + a_v.z.ToHex(); },
      [](const Json& a_json) {
        return FixedVector3(ReadComponent(a_json, 0), ReadComponent(a_json, 1), ReadComponent(a_json, 2));
      }));
}

}  // namespace qorv
