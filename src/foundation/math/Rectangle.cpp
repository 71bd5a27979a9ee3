/*
 * Implements the sizes, corners and movement of Rectangle, and its JSON form. Changes go through
 * the Set methods, which put the bounds in order again. RectangleForm is attached in the type
 * description at the end; it writes a short text, and reads that text or an object with two
 * ranges.
 */
#include "foundation/math/Rectangle.h"

#include <fmt/format.h>

#include "foundation/Errors.h"
#include "foundation/json/JsonMarks.h"
#include "foundation/json/JsonRecords.h"
#include "foundation/text/Numbers.h"
#include "foundation/text/String_Extension.h"
#include "foundation/types/Describe.h"

namespace qorv {

namespace {

int32_t Sum(int32_t a, int32_t b) {
  return static_cast<int32_t>(int64_t{a} + b);
}

}  // namespace

// Multiplies in 64 bits, then wraps: 70000 by 70000 cells give 605032704.
int32_t Rectangle::Area() const {
  return static_cast<int32_t>(int64_t{Width()} * Height());
}

// The left edge stays in place unless the width is negative: with Left() at 2, a width of -3 gives
// columns -1 to 2.
void Rectangle::SetWidth(int32_t a_width) {
  m_rangeX.Set(Left(), Sum(Left(), a_width));
}
void Rectangle::SetHeight(int32_t a_height) {
  m_rangeY.Set(Top(), Sum(Top(), a_height));
}

IntVector2 Rectangle::operator[](int32_t a_index) const {
  switch (a_index) {
    case 0:
      return {Left(), Top()};
    case 1:
      return {Right(), Top()};
    case 2:
      return {Right(), Bottom()};
    case 3:
      return {Left(), Bottom()};
    default:
      throw IndexOutOfRange(ToText(a_index) + " used: Valid range is 0 - 3.");
  }
}

// Checks before subtracting, so that the message shows the number the caller passed.
IntVector2 Rectangle::Point(int32_t a_pointNum) const {
  if (a_pointNum < 1 || a_pointNum > 4) throw IndexOutOfRange(ToText(a_pointNum) + " used: Valid range is 1 - 4.");
  return (*this)[a_pointNum - 1];
}

// Two opposite corners define the rectangle. Both are calculated before Set replaces the ranges
// they are read from.
void Rectangle::Translate(IntVector2 a_movement) {
  const IntVector2 first = (*this)[0] + a_movement;
  const IntVector2 last = (*this)[2] + a_movement;
  Set(first, last);
}

namespace {

// Reads and writes "1,4,2,6": left, right, top, bottom.
class RectangleForm : public JsonConverter {
 public:
  bool WritesNone() const override { return true; }

  Json Write(const Value& a_value) const override {
    const Rectangle* zone = a_value.Get<Rectangle>();
    if (!zone) return "null";
    return fmt::format("{},{},{},{}", zone->Left(), zone->Right(), zone->Top(), zone->Bottom());
  }

  Value Read(const Json& a_json, const TypeInfo&) const override {
    if (!a_json.IsText()) return Rectangle(ReadRange(a_json.Find("m_rangeX")), ReadRange(a_json.Find("m_rangeY")));
    const std::string text = *a_json.AsText();
    const std::vector<std::string_view> parts = String_Extension::Split(text, ",");
    // Stays all zero unless the text has exactly four parts, so "null" gives the cell at the
    // origin.
    int32_t numbers[4] = {};
    if (parts.size() == 4) {
      for (size_t i = 0; i < 4; ++i) TryParse(parts[i], numbers[i]);
    }
    // IntRange orders each pair, so "4,1,2,6" gives columns 1 to 4.
    return Rectangle(IntRange(numbers[0], numbers[1]), IntRange(numbers[2], numbers[3]));
  }

 private:
  static IntRange ReadRange(const Json* a_json) {
    if (!a_json) throw JsonError("Expected a rectangle");
    // A null range becomes 0 to 0, while a missing one is an error.
    if (a_json->IsNull()) return {};
    if (!a_json->Find("m_min") || !a_json->Find("m_max")) throw JsonError("Expected a range with both its ends");
    return FromJson<IntRange>(*a_json);
  }
};

}  // namespace

QORV_DESCRIBE_STRUCT(Rectangle) {
  type.Namespace("Core.Math");
  QORV_FIELDS(m_rangeX, m_rangeY);
  type.With(New<RectangleForm>());
}

}  // namespace qorv
