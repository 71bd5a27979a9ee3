// A JSON document as a tree of plain values, for service replies, stored records and authored files. Members keep
// their order. Whole numbers and fractions are different kinds and stay so: 5 is written "5" and 5.0 "5.0".
//
//   const Json reply = Json::Parse(text);
//   const int status = reply["status"].AsInt().value_or(0);
//   for (const Json& score : reply["result"].Items()) ...
//   const std::string text = Json::Object({{"id", 7}, {"tags", Json::Array({"a", "b"})}}).ToText();
#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "foundation/Object.h"
#include "foundation/json/JsonError.h"

namespace qorv {

class DateTime;
class JsonTokens;
struct JsonMember;

enum class JsonLayout : uint8_t { Compact, Indented };

class Json {
  QORV_STRUCT(Json)  // a field of this type takes any value as it stands
  enum class Kind : uint8_t { Null, Bool, Whole, Fraction, Text, Array, Object };

  Json();
  Json(std::nullptr_t);
  Json(std::same_as<bool> auto a_value) : Json(Kind::Bool, a_value, true) {}
  template <std::integral T>
  requires(!std::same_as<T, bool>) Json(T a_value)
      : Json(Kind::Whole, static_cast<uint64_t>(a_value), std::in_range<int64_t>(a_value)) {}
  Json(double a_value);
  Json(float a_value);  // the shortest number that gives this float again: 0.1F is 0.1
  Json(std::string a_value);
  Json(std::string_view a_value);
  Json(const char* a_value);
  Json(const Json& a_other);
  Json(Json&& a_other) noexcept;
  Json& operator=(const Json& a_other);
  Json& operator=(Json&& a_other) noexcept;
  ~Json();
  // A number as JSON writes it, with all its digits, which may be more than a double keeps.
  static Json Number(std::string_view a_text);
  static Json Array();
  static Json Array(std::vector<Json> a_items);
  static Json Object();
  static Json Object(std::vector<JsonMember> a_members);  // of several equal names the last value counts

  // Throw `JsonError` when the text is damaged, nested too deeply or holds anything behind its value.
  static Json Parse(std::string a_text);
  // The value that `a_tokens` stands on; leaves them on its last token.
  static Json Read(JsonTokens& a_tokens);

  std::string ToText(JsonLayout a_layout = JsonLayout::Compact) const;

  Kind GetKind() const {
    const auto* digits = std::get_if<Digits>(&m_value);
    if (!digits) return static_cast<Kind>(m_value.index());
    return digits->text.find_first_of(".eE") == std::string::npos ? Kind::Whole : Kind::Fraction;
  }
  bool IsNull() const { return GetKind() == Kind::Null; }
  bool HasManyDigits() const { return std::holds_alternative<Digits>(m_value); }  // more than int64_t or double hold
  bool IsText() const { return GetKind() == Kind::Text; }
  bool IsArray() const { return GetKind() == Kind::Array; }
  bool IsObject() const { return GetKind() == Kind::Object; }

  // Lenient reads: the value as the asked kind where it can be read so (the text "5" is the number 5, and 5 the
  // text "5"), none where it is null, missing or does not fit.
  std::optional<std::string> AsText() const;  // true is "True"; arrays and objects as compact JSON
  std::optional<int64_t> AsWhole() const;     // fractions are rounded, halves to even
  std::optional<int32_t> AsInt() const;
  std::optional<double> AsNumber() const;
  std::optional<std::string> AsDigits() const;  // like AsText, but a fraction with all its digits
  std::optional<bool> AsBool() const;
  std::optional<DateTime> AsDate() const;  // from "/Date(milliseconds)/" and from ISO 8601

  // The elements and members; none when this is not an array or not an object.
  std::span<const Json> Items() const&;
  std::span<const JsonMember> Members() const&;
  // An element or member; null when there is none. They lie in this value: one without a name gives them away.
  const Json& operator[](size_t a_index) const&;
  const Json& operator[](std::string_view a_name) const&;
  Json operator[](size_t a_index) && { return Json(std::as_const(*this)[a_index]); }
  Json operator[](std::string_view a_name) &&;
  // Tells a missing member from one that is null.
  const Json* Find(std::string_view a_name) const&;
  Json* Find(std::string_view a_name) &;

  // Would point into what is gone.
  void Items() && = delete;
  void Members() && = delete;
  void Find(std::string_view) && = delete;

  // Changes; the value must be of that kind, or null, which becomes an empty array or object first.
  Json& Add(Json a_item);
  Json& Set(std::string_view a_name, Json a_value);  // replaces in place, else adds at the end
  bool Remove(std::string_view a_name);

  bool operator==(const Json& a_other) const;

 private:
  // A number that neither an int64_t nor a double gives back.
  struct Digits {
    std::string text;
    bool operator==(const Digits&) const = default;
  };

  Json(Kind a_kind, uint64_t a_bits, bool a_isSigned);  // a_isSigned: the bits are those of an int64_t

  std::variant<std::monostate, bool, int64_t, double, std::string, std::vector<Json>, std::vector<JsonMember>, Digits>
      m_value;
};

struct JsonMember {
  std::string name;
  Json value;
  bool operator==(const JsonMember& a_other) const;
};

}  // namespace qorv
