#include "foundation/json/Json.h"

#include <rapidjson/prettywriter.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numeric>

#include "foundation/json/JsonTokens.h"
#include "foundation/text/Numbers.h"
#include "foundation/time/DateTime.h"

namespace qorv {
namespace {

const Json& Null() {
  static const Json null;
  return null;
}

double Shortest(float a_value) {
  char text[32];
  const auto end = std::to_chars(text, text + sizeof text, a_value).ptr;
  double result = a_value;
  std::from_chars(text, end, result);
  return result;
}

// The significant digits of a number, without sign, decimal point, exponent, and leading and trailing zeros.
std::string Significant(std::string_view a_number) {
  std::string digits;
  for (const char c : a_number.substr(0, a_number.find_first_of("eE"))) {
    if (c >= '0' && c <= '9' && (c != '0' || !digits.empty())) digits += c;
  }
  return digits.substr(0, digits.find_last_not_of('0') + 1);
}

// The shortest text that reads back as the same number. Finite numbers always have a decimal point or an exponent.
std::string ShortestText(double a_value) {
  char buffer[32];
  if (std::abs(a_value) >= 1e-6 && std::abs(a_value) < 1e15) {
    std::string text(buffer, std::to_chars(buffer, std::end(buffer), a_value, std::chars_format::fixed).ptr);
    if (text.find('.') == std::string::npos) text += ".0";
    return text;
  }
  const char* const end = std::to_chars(buffer, std::end(buffer), a_value, std::chars_format::scientific).ptr;
  const std::string_view written(buffer, end);
  if (!std::isfinite(a_value)) return std::string(written);
  const size_t mark = written.find('e');
  int point = 0;  // number of digits before the decimal point
  std::from_chars(buffer + mark + (written[mark + 1] == '+' ? 2 : 1), end, point);
  ++point;

  std::string digits;
  std::ranges::copy_if(written.substr(0, mark), std::back_inserter(digits),
                       [](char c) { return c >= '0' && c <= '9'; });
  const int count = static_cast<int>(digits.size());
  if (point > 21 || point <= -6) {
    if (count > 1) digits.insert(1, ".");
    digits += "e" + std::to_string(point - 1);
  } else if (point <= 0) {
    digits.insert(0, "0." + std::string(static_cast<size_t>(-point), '0'));
  } else if (point < count) {
    digits.insert(static_cast<size_t>(point), ".");
  } else {
    digits.append(static_cast<size_t>(point - count), '0').append(".0");
  }
  return std::signbit(a_value) ? "-" + digits : digits;
}

// Of several members with the same name, keeps the position of the first and the value of the last.
void MergeEqualNames(std::vector<JsonMember>& a_members) {
  std::vector<uint32_t> order(a_members.size());
  std::iota(order.begin(), order.end(), 0U);
  std::stable_sort(order.begin(), order.end(),
                   [&](uint32_t a, uint32_t b) { return a_members[a].name < a_members[b].name; });
  std::vector<bool> dropped(a_members.size());
  bool anyDropped = false;
  for (size_t i = 1, first = 0; i < order.size(); ++i) {
    if (a_members[order[i]].name != a_members[order[first]].name) {
      first = i;
      continue;
    }
    a_members[order[first]].value = std::move(a_members[order[i]].value);
    dropped[order[i]] = anyDropped = true;
  }
  if (!anyDropped) return;
  size_t kept = 0;
  for (size_t i = 0; i < a_members.size(); ++i) {
    if (dropped[i]) continue;
    if (kept != i) a_members[kept] = std::move(a_members[i]);
    ++kept;
  }
  a_members.resize(kept);
}

// Refuses to write what JsonTokens would refuse to read.
void CheckDepth(size_t a_depth) {
  if (a_depth == JsonTokens::c_maxDepth) throw JsonError("Nested too deeply");
}

template <class Writer>
void Write(const Json& a_json, Writer& a_writer, size_t a_depth = 0) {
  const auto writeText = [&](const std::string& a_text) {
    a_writer.String(a_text.data(), static_cast<rapidjson::SizeType>(a_text.size()));
  };
  const auto writeNumber = [&](const std::string& a_digits) {
    a_writer.RawValue(a_digits.data(), a_digits.size(), rapidjson::kNumberType);
  };
  if (a_json.HasManyDigits()) return writeNumber(*a_json.AsDigits());
  switch (a_json.GetKind()) {
    case Json::Kind::Null:
      a_writer.Null();
      break;
    case Json::Kind::Bool:
      a_writer.Bool(*a_json.AsBool());
      break;
    case Json::Kind::Integer:
      a_writer.Int64(*a_json.AsInt64());
      break;
    case Json::Kind::Double: {
      const double value = *a_json.AsNumber();
      // JSON has no NaN and no infinity. They are written as strings, which AsNumber reads.
      if (std::isfinite(value))
        writeNumber(ShortestText(value));
      else
        writeText(*a_json.AsText());
      break;
    }
    case Json::Kind::Text:
      writeText(*a_json.AsText());
      break;
    case Json::Kind::Array:
      CheckDepth(a_depth);
      a_writer.StartArray();
      for (const Json& item : a_json.Items()) Write(item, a_writer, a_depth + 1);
      a_writer.EndArray();
      break;
    case Json::Kind::Object:
      CheckDepth(a_depth);
      a_writer.StartObject();
      for (const auto& [name, value] : a_json.Members()) {
        a_writer.Key(name.data(), static_cast<rapidjson::SizeType>(name.size()));
        Write(value, a_writer, a_depth + 1);
      }
      a_writer.EndObject();
      break;
  }
}

}  // namespace

// Defined here because JsonMember, which holds a Json, is incomplete inside the class.
Json::Json(Kind a_kind, uint64_t a_bits, bool a_isSigned) {
  if (a_kind == Kind::Bool) {
    m_value = a_bits != 0;
  } else if (a_isSigned) {
    m_value = static_cast<int64_t>(a_bits);
  } else {
    m_value = Digits{std::to_string(a_bits)};
  }
}
Json::Json() = default;
Json::Json(std::nullptr_t) {}
Json::Json(double a_value) : m_value(a_value) {}
Json::Json(float a_value) : m_value(Shortest(a_value)) {}
Json::Json(std::string a_value) : m_value(std::move(a_value)) {}
Json::Json(std::string_view a_value) : m_value(std::string(a_value)) {}
Json::Json(const char* a_value) : m_value(std::string(a_value)) {}
Json::Json(const Json& a_other) = default;
Json::Json(Json&& a_other) noexcept = default;
Json& Json::operator=(const Json& a_other) = default;
Json& Json::operator=(Json&& a_other) noexcept = default;
Json::~Json() = default;

Json Json::Number(std::string_view a_text) {
  const char* const end = a_text.data() + a_text.size();
  Json json;
  if (a_text.find_first_of(".eE") == std::string_view::npos) {
    int64_t whole = 0;
    const bool isKept = std::from_chars(a_text.data(), end, whole).ec == std::errc();
    if (isKept) json.m_value = whole;
    if (!isKept) json.m_value = Digits{std::string(a_text)};
  } else {
    double fraction = 0;
    const bool isInRange = std::from_chars(a_text.data(), end, fraction).ec == std::errc();
    const bool isKept = !isInRange || Significant(a_text) == Significant(ShortestText(fraction));
    if (isKept) json.m_value = fraction;
    if (!isKept) json.m_value = Digits{std::string(a_text)};
  }
  return json;
}

Json Json::Array() {
  return Array(std::vector<Json>());
}
Json Json::Object() {
  return Object(std::vector<JsonMember>());
}

Json Json::Array(std::vector<Json> a_items) {
  Json json;
  json.m_value = std::move(a_items);
  return json;
}

Json Json::Object(std::vector<JsonMember> a_members) {
  MergeEqualNames(a_members);
  Json json;
  json.m_value = std::move(a_members);
  return json;
}

Json Json::Parse(std::string a_text) {
  JsonTokens tokens(std::move(a_text));
  if (!tokens.Next()) throw tokens.Fault("The text is empty");
  Json json = Read(tokens);
  tokens.Next();  // throws if more text follows
  return json;
}

Json Json::Read(JsonTokens& a_tokens) {
  switch (a_tokens.Kind()) {
    case JsonToken::Null:
      return nullptr;
    case JsonToken::Bool:
      return a_tokens.Bool();
    // 18 characters always fit an int64_t, and 16 (15 digits and a decimal point) a double.
    case JsonToken::Integer:
      return a_tokens.Number().size() <= 18 ? Json(a_tokens.Integer()) : Number(a_tokens.Number());
    case JsonToken::Double:
      return a_tokens.Number().size() <= 16 ? Json(a_tokens.Double()) : Number(a_tokens.Number());
    case JsonToken::Text:
      return a_tokens.Text();
    case JsonToken::Date:
      return a_tokens.DateText();
    case JsonToken::StartArray: {
      std::vector<Json> items;
      while (a_tokens.Next() && a_tokens.Kind() != JsonToken::EndArray) items.push_back(Read(a_tokens));
      return Array(std::move(items));
    }
    case JsonToken::StartObject: {
      std::vector<JsonMember> members;
      while (a_tokens.Next() && a_tokens.Kind() == JsonToken::Name) {
        std::string name = a_tokens.Name();
        a_tokens.Next();
        members.push_back({std::move(name), Read(a_tokens)});
      }
      return Object(std::move(members));
    }
    default:
      throw a_tokens.Fault("Expected a value");
  }
}

std::string Json::ToText(JsonLayout a_layout) const {
  rapidjson::StringBuffer buffer;
  if (a_layout == JsonLayout::Compact) {
    rapidjson::Writer writer(buffer);
    Write(*this, writer);
  } else {
    rapidjson::PrettyWriter writer(buffer);
    writer.SetIndent(' ', 2);
    Write(*this, writer);
  }
  return {buffer.GetString(), buffer.GetSize()};
}

std::optional<std::string> Json::AsText() const {
  switch (GetKind()) {
    case Kind::Null:
      return std::nullopt;
    case Kind::Bool:
      return std::get<bool>(m_value) ? "True" : "False";
    case Kind::Text:
      return std::get<std::string>(m_value);
    case Kind::Double:
      return qorv::ToText(*AsNumber());
    default:
      return ToText();
  }
}

std::optional<std::string> Json::AsDigits() const {
  if (const auto* digits = std::get_if<Digits>(&m_value)) return digits->text;
  if (const auto* fraction = std::get_if<double>(&m_value)) return ShortestText(*fraction);
  return AsText();
}

std::optional<int64_t> Json::AsInt64() const {
  if (const auto* whole = std::get_if<int64_t>(&m_value)) return *whole;
  if (const auto* flag = std::get_if<bool>(&m_value)) return *flag;
  if (const auto* text = std::get_if<std::string>(&m_value)) {
    int64_t value;
    return TryParse(*text, value) ? std::optional(value) : std::nullopt;
  }
  if (GetKind() == Kind::Double) {
    const double rounded = std::nearbyint(*AsNumber());
    if (rounded >= -0x1p63 && rounded < 0x1p63) return static_cast<int64_t>(rounded);
  }
  return std::nullopt;
}

std::optional<int32_t> Json::AsInt() const {
  const std::optional<int64_t> whole = AsInt64();
  if (!whole || !std::in_range<int32_t>(*whole)) return std::nullopt;
  return static_cast<int32_t>(*whole);
}

std::optional<double> Json::AsNumber() const {
  if (const auto* fraction = std::get_if<double>(&m_value)) return *fraction;
  if (const auto* whole = std::get_if<int64_t>(&m_value)) return static_cast<double>(*whole);
  const auto* digits = std::get_if<Digits>(&m_value);
  if (const auto* text = digits ? &digits->text : std::get_if<std::string>(&m_value)) {
    double value;
    return TryParse(*text, value) ? std::optional(value) : std::nullopt;
  }
  if (const auto* flag = std::get_if<bool>(&m_value)) return *flag ? 1.0 : 0.0;
  return std::nullopt;
}

std::optional<bool> Json::AsBool() const {
  if (const auto* flag = std::get_if<bool>(&m_value)) return *flag;
  if (const auto* whole = std::get_if<int64_t>(&m_value)) return *whole != 0;
  if (const std::optional<double> number = IsText() ? std::nullopt : AsNumber()) return *number != 0;
  if (const auto* text = std::get_if<std::string>(&m_value)) {
    bool value;
    if (TryParse(*text, value)) return value;
  }
  return std::nullopt;
}

std::optional<DateTime> Json::AsDate() const {
  const auto* text = std::get_if<std::string>(&m_value);
  if (!text) return std::nullopt;
  if (const std::optional<int64_t> ms = JsonTokens::ParseDate(*text)) return DateTime::FromUnixMilliseconds(*ms);
  DateTime date;
  return DateTime::TryParse(*text, date) ? std::optional(date) : std::nullopt;
}

std::span<const Json> Json::Items() const& {
  const auto* items = std::get_if<std::vector<Json>>(&m_value);
  return items ? std::span(*items) : std::span<const Json>();
}

std::span<const JsonMember> Json::Members() const& {
  const auto* members = std::get_if<std::vector<JsonMember>>(&m_value);
  return members ? std::span(*members) : std::span<const JsonMember>();
}

const Json& Json::operator[](size_t a_index) const& {
  const std::span<const Json> items = Items();
  return a_index < items.size() ? items[a_index] : Null();
}

const Json& Json::operator[](std::string_view a_name) const& {
  const Json* value = Find(a_name);
  return value ? *value : Null();
}

Json Json::operator[](std::string_view a_name) && {
  Json* value = Find(a_name);
  return value ? std::move(*value) : Json();
}

const Json* Json::Find(std::string_view a_name) const& {
  for (const auto& [name, value] : Members()) {
    if (name == a_name) return &value;
  }
  return nullptr;
}

Json* Json::Find(std::string_view a_name) & {
  return const_cast<Json*>(std::as_const(*this).Find(a_name));
}

Json& Json::Add(Json a_item) {
  if (IsNull()) m_value = std::vector<Json>();
  if (!IsArray()) throw JsonError("Cannot add an element: not an array");
  return std::get<std::vector<Json>>(m_value).emplace_back(std::move(a_item));
}

Json& Json::Set(std::string_view a_name, Json a_value) {
  if (IsNull()) m_value = std::vector<JsonMember>();
  if (!IsObject()) throw JsonError("Cannot set a member: not an object");
  if (Json* value = Find(a_name)) return *value = std::move(a_value);
  auto& members = std::get<std::vector<JsonMember>>(m_value);
  members.push_back({std::string(a_name), std::move(a_value)});
  return members.back().value;
}

bool Json::Remove(std::string_view a_name) {
  auto* members = std::get_if<std::vector<JsonMember>>(&m_value);
  return members && std::erase_if(*members, [&](const JsonMember& a_member) { return a_member.name == a_name; }) > 0;
}

bool Json::operator==(const Json& a_other) const {
  return m_value == a_other.m_value;
}
bool JsonMember::operator==(const JsonMember& a_other) const {
  return name == a_other.name && value == a_other.value;
}

}  // namespace qorv
