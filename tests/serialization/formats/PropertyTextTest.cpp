/*
 * Checks the conversion between single values and their text, which is done by
 * CastPropertyToString and CastPropertyToType. Values of many types are written, read and written
 * again, and then other accepted notations are read. The last test separates text that gives no
 * value from text that makes the reader throw.
 */
#include "serialization/formats/PropertyText.h"

#include <gtest/gtest.h>

#include "foundation/math/IntVector2.h"
#include "foundation/math/Vectors.h"
#include "foundation/time/DateTime.h"
#include "foundation/types/Describe.h"
#include "serialization/formats/SerializerError.h"

namespace qorv {
namespace {

// Both equals Left and Right combined, and 4 has no member. This lets the tests combine members,
// as in 9 = 1 + 8 for "Left, Far", and use a value without any member, 16, which is written as a
// number.
enum class Side { None = 0, Left = 1, Right = 2, Both = 3, Far = 8 };

}  // namespace

// Must be declared before the first use of TypeOf<Side>, or the general template would be
// instantiated instead.
template <>
const TypeInfo& TypeOf<Side>();
QORV_DESCRIBE_ENUM(Side) {
  type.Member("None", Side::None);
  type.Member("Left", Side::Left);
  type.Member("Right", Side::Right);
  type.Member("Both", Side::Both);
  type.Member("Far", Side::Far);
}

namespace {

TEST(PropertyText, WritesAndReadsValues) {
  const std::pair<Value, const char*> cases[] = {
      {Value(), ""},
      {-5, "-5"},
      {true, "True"},
      {0.1F, "0.1"},
      {1.0F / 3, "0.3333333"},
      {1e15, "1E+15"},
      {"text", "text"},
      {Side::Far, "Far"},
      {static_cast<Side>(9), "Left, Far"},
      {static_cast<Side>(16), "16"},
      {IntVector2(3, -4), "3, -4"},
      {Vector2(1, 0.26F), "1.0, 0.3"},
      {Vector3(1, -2, 3), "1.0, -2.0, 3.0"},
      {Vector4(1, 2, 3, 4), "1.0, 2.0, 3.0, 4.0"},
      {Quaternion(0, 0, 0, 1), "(0.0, 0.0, 0.0, 1.0)"},
      {Color(1, 0.5F, 0, 1), "RGBA(1.000, 0.500, 0.000, 1.000)"},
      {Rect(1, 2, 3, 4), "(x:1.00, y:2.00, width:3.00, height:4.00)"},
      {Bounds({1, 2, 3}, {2, 2, 2}), "1.0, 2.0, 3.0, 1.0, 1.0, 1.0"},
  };
  for (const auto& [value, text] : cases) {
    EXPECT_EQ(CastPropertyToString(value), text);
    // Compares texts, not values, because writing rounds: 0.26 becomes "0.3" and cannot come back.
    // Reading the text and writing it again must not change it further.
    EXPECT_EQ(CastPropertyToString(CastPropertyToType(value.Type(), text)), text);
  }
  Matrix4x4 matrix;
  matrix(0, 3) = 7;
  EXPECT_EQ(CastPropertyToType(TypeOf<Matrix4x4>(), CastPropertyToString(matrix)), Value(matrix));
}

template <class T>
T Parse(std::string_view a_text) {
  return CastPropertyToType(TypeOf<T>(), a_text).template To<T>();
}

TEST(PropertyText, ReadsOtherNotations) {
  // Case and surrounding spaces do not matter, and a number other than 0 is true. Other words such
  // as "yes" read as false without an error.
  EXPECT_TRUE(Parse<bool>(" TRUE "));
  EXPECT_TRUE(Parse<bool>("-2"));
  EXPECT_FALSE(Parse<bool>("0"));
  EXPECT_FALSE(Parse<bool>("yes"));
  EXPECT_EQ(Parse<uint64_t>("GID:18446744073709551615"), UINT64_MAX);
  EXPECT_EQ(Parse<Side>("Left, Far"), static_cast<Side>(9));
  // Missing components become 0, and surplus ones are ignored.
  EXPECT_EQ(Parse<Vector3>("(1.5)"), Vector3(1.5F, 0, 0));
  EXPECT_EQ(Parse<Vector2>("1, 2, 3"), Vector2(1, 2));
  EXPECT_EQ(Parse<std::optional<float>>("2.5"), 2.5F);
  EXPECT_EQ(Parse<TimeSpan>("1.02:03:04"), TimeSpan(1, 2, 3, 4));
}

TEST(PropertyText, DistinguishesUnknownFromInvalidText) {
  // Empty text, an unknown member name and bad text for an optional type give no value. Member
  // names are case-sensitive, so "left" is unknown.
  EXPECT_TRUE(CastPropertyToType(TypeOf<std::string>(), "").IsNone());
  EXPECT_TRUE(CastPropertyToType(TypeOf<Side>(), "left").IsNone());
  EXPECT_TRUE(CastPropertyToType(TypeOf<std::optional<int>>(), "x").IsNone());
  // 3000000000 exceeds the largest int, 2147483647. The prefix "GID:" is accepted for uint64_t but
  // not for int.
  const std::pair<const TypeInfo*, const char*> malformed[] = {
      {&TypeOf<int>(), "x"},          {&TypeOf<int>(), "3000000000"},      {&TypeOf<uint64_t>(), "-1"},
      {&TypeOf<int>(), "GID:5"},      {&TypeOf<float>(), "1.x"},           {&TypeOf<Vector2>(), "()"},
      {&TypeOf<DateTime>(), "later"}, {&TypeOf<Color>(), "RGBA(1, 2, 3)"},
  };
  for (const auto& [type, text] : malformed) EXPECT_THROW(CastPropertyToType(*type, text), SerializerError) << text;
}

}  // namespace
}  // namespace qorv
