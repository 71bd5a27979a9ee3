#include "foundation/math/IntVector2.h"

#include "foundation/json/JsonMarks.h"
#include "foundation/text/Numbers.h"
#include "foundation/text/String_Extension.h"
#include "foundation/types/Describe.h"

namespace qorv {

IntVector2::IntVector2(std::string_view a_str) {
  const std::vector<std::string_view> parts = String_Extension::Split(a_str, ",");
  if (parts.size() != 2) return;
  TryParse(parts[0], X);
  TryParse(parts[1], Y);
}

std::string IntVector2::ToString() const {
  return ToText(X) + ", " + ToText(Y);
}

namespace {

// Unlike the constructor for texts, ignores everything after the second number, and throws JsonError if there are fewer
// than two.
IntVector2 ReadIntVector2(const Json& a_json) {
  if (a_json.IsText()) {
    const std::string text = *a_json.AsText();
    const std::vector<std::string_view> parts = String_Extension::Split(text, ",");
    if (parts.size() < 2) throw JsonError("Too few components in " + text);
    IntVector2 result;
    TryParse(parts[0], result.X);
    TryParse(parts[1], result.Y);
    return result;
  }
  const std::optional<int32_t> x = a_json["X"].AsInt(), y = a_json["Y"].AsInt();
  if (!x || !y) throw JsonError("Expected a pair of whole numbers");
  return {*x, *y};
}

}  // namespace

QORV_DESCRIBE_STRUCT(IntVector2) {
  QORV_FIELDS(X, Y);
  type.With(JsonForm<IntVector2>([](const IntVector2& a_v) -> Json { return ToText(a_v.X) + "," + ToText(a_v.Y); },
                                 &ReadIntVector2));
}

}  // namespace qorv
