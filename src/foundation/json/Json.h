// A JSON document as a tree, for responses of services, stored records and authored files. Members keep their order.
// Integers and fractions are different kinds and stay so: 5 is written "5" and 5.0 "5.0".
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
  QORV_STRUCT(Json)  // a described field of type Json accepts any JSON value
  enum class Kind : uint8_t { Null, Bool, Integer, Double, Text, Array, Object };

  Json();
  Json(std::nullptr_t);
  Json(std::same_as<bool> auto a_value) : Json(Kind::Bool, a_value, true) {}
  template <std::integral T>
    requires(!std::same_as<T, bool>)
  Json(T a_value) : Json(Kind::Integer, static_cast<uint64_t>(a_value), std::in_range<int64_t>(a_value)) {}
  Json(double a_value);
  Json(float a_value);  // stores the shortest number that reads back as the same float: 0.1F becomes 0.1
  Json(std::string a_value);
  Json(std::string_view a_value);
  Json(const char* a_value);
  Json(const Json& a_other);
  Json(Json&& a_other) noexcept;
  Json& operator=(const Json& a_other);
  Json& operator=(Json&& a_other) noexcept;
  ~Json();
  // A number in JSON notation. All its digits are kept, even if a double cannot hold them.
  static Json Number(std::string_view a_text);
  static Json Array();
  static Json Array(std::vector<Json> a_items);
  static Json Object();
  // Of several members with the same name, the last value is kept.
  static Json Object(std::vector<JsonMember> a_members);

  // Throws JsonError if the text is invalid, nested too deeply, or has more than white space after its value.
  static Json Parse(std::string a_text);
  // Reads the value that starts at the current token. Afterwards the current token is the last one of that value.
  static Json Read(JsonTokens& a_tokens);

  std::string ToText(JsonLayout a_layout = JsonLayout::Compact) const;

  Kind GetKind() const {
    const auto* digits = std::get_if<Digits>(&m_value);
    if (!digits) return static_cast<Kind>(m_value.index());
    return digits->text.find_first_of(".eE") == std::string::npos ? Kind::Integer : Kind::Double;
  }
  bool IsNull() const { return GetKind() == Kind::Null; }
  // True for a number with more digits than an int64_t or a double can hold.
  bool HasManyDigits() const { return std::holds_alternative<Digits>(m_value); }
  bool IsText() const { return GetKind() == Kind::Text; }
  bool IsArray() const { return GetKind() == Kind::Array; }
  bool IsObject() const { return GetKind() == Kind::Object; }

  // Lenient conversions: the text "5" reads as the number 5, and 5 as the text "5". They return nullopt if the value is
  // null or cannot be converted.
  std::optional<std::string> AsText() const;  // true becomes "True"; arrays and objects become compact JSON
  std::optional<int64_t> AsInt64() const;     // fractions are rounded, halves to the even number
  std::optional<int32_t> AsInt() const;
  std::optional<double> AsNumber() const;
  std::optional<std::string> AsDigits() const;  // like AsText, but keeps all digits of a fraction
  std::optional<bool> AsBool() const;
  std::optional<DateTime> AsDate() const;  // from "/Date(milliseconds)/" and the formats of DateTime::TryParse

  // The elements or members. Empty if this is not an array or not an object.
  std::span<const Json> Items() const&;
  std::span<const JsonMember> Members() const&;
  // Returns a JSON null if there is no such element or member. The references point into this value; on a temporary the
  // operators return a copy instead.
  const Json& operator[](size_t a_index) const&;
  const Json& operator[](std::string_view a_name) const&;
  Json operator[](size_t a_index) && { return Json(std::as_const(*this)[a_index]); }
  Json operator[](std::string_view a_name) &&;
  // Returns null if the member is missing, unlike the index operator, which does not distinguish that from a member
  // that is null.
  const Json* Find(std::string_view a_name) const&;
  Json* Find(std::string_view a_name) &;

  // Deleted for temporaries: the results would point into a destroyed value.
  void Items() && = delete;
  void Members() && = delete;
  void Find(std::string_view) && = delete;

  // Add and Set throw JsonError if the value is of another kind; a JSON null becomes an empty array or object first.
  // Remove returns false if there is no such member.
  Json& Add(Json a_item);
  Json& Set(std::string_view a_name, Json a_value);  // replaces the member, or appends it
  bool Remove(std::string_view a_name);

  bool operator==(const Json& a_other) const;

 private:
  // A number that neither an int64_t nor a double can represent.
  struct Digits {
    std::string text;
    bool operator==(const Digits&) const = default;
  };

  Json(Kind a_kind, uint64_t a_bits, bool a_isSigned);  // a_isSigned: a_bits holds an int64_t

  std::variant<std::monostate, bool, int64_t, double, std::string, std::vector<Json>, std::vector<JsonMember>, Digits>
      m_value;
};

struct JsonMember {
  std::string name;
  Json value;
  bool operator==(const JsonMember& a_other) const;
};

}  // namespace qorv
