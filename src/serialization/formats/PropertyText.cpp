/*
 * Converts single property values to text and back. CastPropertyToString() writes enumerations by
 * name, engine types through a table of forms and other values through their own ToText().
 * CastPropertyToType() chooses a parser by the kind of the target type, and CanCastToString()
 * tells which types count as text. Each engine type has a ToText() and a Parse() overload that
 * must agree on order and separators. Depending on the kind, unusable text gives an exception or
 * an empty Value, so callers have to handle both.
 */
#include "serialization/formats/PropertyText.h"

#include <algorithm>
#include <array>
#include <initializer_list>

#include "foundation/math/Vectors.h"
#include "foundation/text/Fill.h"
#include "foundation/text/Letters.h"
#include "foundation/text/Numbers.h"
#include "foundation/text/Utf16.h"
#include "foundation/types/Scratch.h"
#include "serialization/formats/SerializerError.h"

namespace qorv {
namespace {

using Separators = std::initializer_list<std::string_view>;

// Splits at any of the separators, tries them in the given order and drops empty pieces: with
// brackets, comma and space, "(1.0, 2.0)" gives "1.0" and "2.0". The pieces are views into a_text,
// which has to outlive them.
std::vector<std::string_view> Pieces(std::string_view a_text, Separators a_separators) {
  std::vector<std::string_view> pieces;
  size_t start = 0;
  // The loop runs once more at the end of the text, where rest is empty, to add the last piece.
  // Adding 1 to the position then ends it.
  for (size_t at = 0; at <= a_text.size();) {
    const std::string_view rest = a_text.substr(at);
    const auto separator = std::ranges::find_if(a_separators, [&](auto s) { return rest.starts_with(s); });
    if (separator == a_separators.end() && !rest.empty()) {
      ++at;
      continue;
    }
    if (at > start) pieces.push_back(a_text.substr(start, at - start));
    at += rest.empty() ? 1 : separator->size();
    start = at;
  }
  return pieces;
}

template <size_t N>
using Floats = std::array<float, N>;

float ParseFloat(std::string_view a_text) {
  float value;
  if (!TryParse(a_text, value)) throw SerializerError("Not a number: " + std::string(a_text));
  return value;
}

// Reads up to N numbers. Missing ones are 0, and further ones are ignored.
template <size_t N>
Floats<N> ReadFloats(std::string_view a_text) {
  const auto pieces = Pieces(a_text, {" ", ",", "(", ")"});
  if (pieces.empty()) throw SerializerError("No number in: " + std::string(a_text));
  // For example, "1, 2" read as three numbers gives 1, 2 and 0.
  Floats<N> values{};
  for (size_t i = 0; i < std::min(N, pieces.size()); ++i) values[i] = ParseFloat(pieces[i]);
  return values;
}

// Requires exactly N numbers.
template <size_t N>
Floats<N> ReadAllFloats(std::string_view a_text, Separators a_separators, const char* a_message) {
  const auto pieces = Pieces(a_text, a_separators);
  // The count is checked before any number is parsed, so three or five numbers for a color give
  // a_message.
  if (pieces.size() != N) throw SerializerError(a_message);
  Floats<N> values{};
  for (size_t i = 0; i < N; ++i) values[i] = ParseFloat(pieces[i]);
  return values;
}

// One decimal is kept, so the way back is approximate: 0.26 is written as 0.3.
std::string ToText(Vector2 v) {
  return Fill("{0:F1}, {1:F1}", v.x, v.y);
}
std::string ToText(Vector3 v) {
  return Fill("{0:F1}, {1:F1}, {2:F1}", v.x, v.y, v.z);
}
std::string ToText(Vector4 v) {
  return Fill("{0:F1}, {1:F1}, {2:F1}, {3:F1}", v.x, v.y, v.z, v.w);
}
// The brackets are separators in ReadFloats(), so Parse() accepts a quaternion with or without
// them.
std::string ToText(Quaternion q) {
  return Fill("({0:F1}, {1:F1}, {2:F1}, {3:F1})", q.x, q.y, q.z, q.w);
}
std::string ToText(Color c) {
  return Fill("RGBA({0:F3}, {1:F3}, {2:F3}, {3:F3})", c.r, c.g, c.b, c.a);
}
std::string ToText(Rect r) {
  return Fill("(x:{0:F2}, y:{1:F2}, width:{2:F2}, height:{3:F2})", r.x, r.y, r.width, r.height);
}
// Gives six numbers in a row, the center first. Parse() relies on this order.
std::string ToText(const Bounds& b) {
  return ToText(b.center) + ", " + ToText(b.extents);
}
std::string ToText(const Matrix4x4& m) {
  std::string text;
  for (int row = 0; row < 4; ++row) {
    text += Fill("{0:F5}\t{1:F5}\t{2:F5}\t{3:F5}\n", m(row, 0), m(row, 1), m(row, 2), m(row, 3));
  }
  return text;
}

void Parse(std::string_view a_text, Vector2& a_value) {
  const auto [x, y] = ReadFloats<2>(a_text);
  a_value = {x, y};
}
void Parse(std::string_view a_text, Vector3& a_value) {
  const auto [x, y, z] = ReadFloats<3>(a_text);
  a_value = {x, y, z};
}
void Parse(std::string_view a_text, Vector4& a_value) {
  const auto [x, y, z, w] = ReadFloats<4>(a_text);
  a_value = {x, y, z, w};
}
void Parse(std::string_view a_text, Quaternion& a_value) {
  const auto [x, y, z, w] = ReadFloats<4>(a_text);
  a_value = {x, y, z, w};
}
void Parse(std::string_view a_text, Color& a_value) {
  // "RGBA(" is removed as a whole, as its letters would otherwise become part of the first number.
  // A plain "1, 0.5, 0, 1" is accepted, too.
  const auto [r, g, b, a] = ReadAllFloats<4>(a_text, {"RGBA(", ",", " ", ")"}, "Color string missing parts.");
  a_value = {r, g, b, a};
}
void Parse(std::string_view a_text, Rect& a_value) {
  // The labels are separators, so "(x:1.00, y:2.00, width:3.00, height:4.00)" leaves four numbers.
  // They are assigned by position, and the labels themselves are not checked.
  const auto [x, y, width, height] =
      ReadAllFloats<4>(a_text, {"(x:", "y:", "width:", "height:", ",", " ", ")"}, "Rect string missing parts.");
  a_value = {x, y, width, height};
}
void Parse(std::string_view a_text, Bounds& a_value) {
  const auto v = ReadAllFloats<6>(a_text, {" ", ",", "(", ")"}, "Bounds string missing parts.");
  a_value.center = {v[0], v[1], v[2]};
  a_value.extents = {v[3], v[4], v[5]};
}
void Parse(std::string_view a_text, Matrix4x4& a_value) {
  const auto v = ReadAllFloats<16>(a_text, {"\t", "\n", ",", " "}, "Matrix4x4 string missing parts.");
  // The text is written row by row, so number 6, counted from 0, belongs to row 1 and column 2.
  for (int i = 0; i < 16; ++i) a_value(i / 4, i % 4) = v[i];
}

// The text form of an engine type such as Vector3.
struct EngineForm {
  const TypeInfo* type;
  std::string (*write)(const Value&);
  Value (*read)(std::string_view);
};
// Overload resolution picks ToText() and Parse() for T, so another engine type needs both
// overloads and an entry in FindEngineForm(). The write function dereferences Get<T>() without a
// test, so the value has to hold a T.
template <class T>
EngineForm FormOf() {
  return {&TypeOf<T>(), [](const Value& a_value) { return ToText(*a_value.Get<T>()); },
          [](std::string_view a_text) {
            T value;
            Parse(a_text, value);
            return Value(value);
          }};
}
const EngineForm* FindEngineForm(const TypeInfo& a_type) {
  static const std::array forms = {FormOf<Vector2>(), FormOf<Vector3>(), FormOf<Vector4>(), FormOf<Quaternion>(),
                                   FormOf<Color>(),   FormOf<Rect>(),    FormOf<Bounds>(),  FormOf<Matrix4x4>()};
  // Types are compared by address, which relies on a single TypeInfo object per type. The table is
  // static, so the returned pointer stays valid.
  const auto found = std::ranges::find(forms, &a_type, &EngineForm::type);
  return found == forms.end() ? nullptr : &*found;
}

int64_t ToNumber(const Value& a_enumeration) {
  int64_t number = 0;
  a_enumeration.StoreTo(TypeOf<int64_t>(), &number);
  return number;
}

// Returns the name of the member, or the names of several flags, or the number if there are no matching members.
std::string EnumerationText(const Value& a_value) {
  const TypeInfo& type = a_value.Type();
  const int64_t value = ToNumber(a_value);
  // An exact match comes first, so a member for 0 or for a combination of flags appears under its
  // own name.
  if (const EnumMember* member = type.FindMember(value)) return member->name;
  std::string names;
  int64_t rest = value;
  for (const EnumMember& member : type.Members()) {
    // A member of value 0 would match every number, so it is skipped, as are negative ones. With A
    // = 1, B = 2 and C = 4, the value 5 gives "A, C", but 9 leaves a rest of 8 and is written as
    // "9".
    if (member.value <= 0 || (rest & member.value) != member.value) continue;
    names += (names.empty() ? "" : ", ") + member.name;
    // Clearing the bits keeps a later member that overlaps them from being listed as well.
    rest &= ~member.value;
  }
  return rest == 0 && value != 0 ? names : qorv::ToText(value);
}

Value ParseEnumeration(const TypeInfo& a_type, std::string_view a_text) {
  int64_t value = 0;
  // A number is accepted without looking for a member of that value. Otherwise the named members
  // are combined, so that "A, C" with the values 1 and 4 gives 5, and one unknown name makes the
  // whole result empty.
  if (!TryParse(a_text, value)) {
    for (const std::string_view name : Pieces(a_text, {","})) {
      const EnumMember* member = a_type.FindMember(Trim(name));
      if (!member) return {};
      value |= member->value;
    }
  }
  Scratch scratch(a_type);
  return Value(value).StoreTo(a_type, scratch.Get()) ? Value(a_type, scratch.Get()) : Value();
}

bool ParseBool(std::string_view a_text) {
  bool value;
  if (TryParse(a_text, value)) return value;
  int32_t number;
  // A number other than 0 means true. Text that is neither a truth value nor a number gives false
  // instead of an exception.
  return TryParse(a_text, number) && number != 0;
}

Value ParseInteger(const TypeInfo& a_type, std::string_view a_text) {
  const bool isLarge = a_type.Kind() == TypeKind::ULong;
  // For this kind, "GID:12" and "12" both give 12.
  if (isLarge && a_text.starts_with("GID:")) a_text.remove_prefix(4);
  Value number;
  int64_t value;
  uint64_t large;
  // Unsigned 64-bit numbers need their own path, because their upper half does not fit into
  // int64_t. If parsing fails, number stays empty, and StoreTo() has to reject it for the
  // exception below.
  if (isLarge ? TryParse(a_text, large) : TryParse(a_text, value)) number = isLarge ? Value(large) : Value(value);
  Scratch scratch(a_type);
  if (!number.StoreTo(a_type, scratch.Get())) {
    throw SerializerError("Not a number of type " + a_type.FullName() + ": " + std::string(a_text));
  }
  return {a_type, scratch.Get()};
}

// Parses dates, decimals, and structures with a text form. An invalid text gives an empty Value for structures, and an
// exception for the other types.
Value ParseOwnForm(const TypeInfo& a_type, std::string_view a_text) {
  Scratch scratch(a_type);
  const bool isStructure = a_type.Kind() == TypeKind::Structure;
  try {
    if (a_type.Values().fromText(scratch.Get(), a_text)) return {a_type, scratch.Get()};
  } catch (const std::exception&) {
    // Dates and decimals pass on the original exception, with its own message.
    if (!isStructure) throw;
  }
  if (!isStructure) throw SerializerError("Not a " + a_type.FullName() + ": " + std::string(a_text));
  return {};
}

}  // namespace

bool CanCastToString(const TypeInfo& a_type) {
  switch (a_type.Kind()) {
    case TypeKind::Structure:
      // A structure without fields counts as text even if it has no parser; CastPropertyToType()
      // then returns an empty Value for it.
      return a_type.Values().fromText || a_type.Fields().empty() || FindEngineForm(a_type);
    case TypeKind::Optional:
      return CanCastToString(a_type.Element());
    default:
      // Depends on the order of TypeKind: the kinds after None up to Enumeration count as text, so
      // a kind inserted between them is included automatically.
      return a_type.Kind() > TypeKind::None && a_type.Kind() <= TypeKind::Enumeration;
  }
}

std::string CastPropertyToString(const Value& a_value) {
  if (a_value.Type().Kind() == TypeKind::Enumeration) return EnumerationText(a_value);
  const EngineForm* form = FindEngineForm(a_value.Type());
  return form ? form->write(a_value) : a_value.ToText();
}

Value CastPropertyToType(const TypeInfo& a_type, std::string_view a_text) {
  // This applies to strings as well: an empty text gives an empty Value and not an empty string.
  if (a_text.empty()) return {};
  switch (a_type.Kind()) {
    case TypeKind::None:
      return {};
    case TypeKind::Optional:
      // Text that makes the element type throw becomes an empty Value here: "abc" is an error for
      // a float, but not for an optional one.
      try {
        return CastPropertyToType(a_type.Element(), a_text);
      } catch (const std::exception&) {
        return {};
      }
    case TypeKind::Enumeration:
      return ParseEnumeration(a_type, a_text);
    case TypeKind::Bool:
      return ParseBool(a_text);
    case TypeKind::Text:
      return std::string(a_text);
    case TypeKind::Float:
      return ParseFloat(a_text);
    case TypeKind::Double: {
      double value;
      if (!TryParse(a_text, value)) throw SerializerError("Not a number: " + std::string(a_text));
      return value;
    }
    case TypeKind::Char: {
      const std::u16string units = ToUtf16(a_text);
      // Counts UTF-16 units and not bytes: a letter of two UTF-8 bytes can pass, while a character
      // above U+FFFF takes two units and is rejected.
      if (units.size() != 1) throw SerializerError("Not one character: " + std::string(a_text));
      return units[0];
    }
    default:
      break;
  }
  if (a_type.IsInteger()) return ParseInteger(a_type, a_text);
  // The engine forms come before the type's own fromText, so they win if a type has both. A type
  // with neither gives an empty Value.
  if (const EngineForm* form = FindEngineForm(a_type)) return form->read(a_text);
  return a_type.Values().fromText ? ParseOwnForm(a_type, a_text) : Value();
}

}  // namespace qorv
