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

// Keeps the place of the first and the value of the last of several equal names.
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

template <class Writer>
void Write(const Json& a_json, Writer& a_writer) {
  const auto writeText = [&](const std::string& a_text) {
    a_writer.String(a_text.data(), static_cast<rapidjson::SizeType>(a_text.size()));
  };
  switch (a_json.GetKind()) {
    case Json::Kind::Null:
      a_writer.Null();
      break;
    case Json::Kind::Bool:
      a_writer.Bool(*a_json.AsBool());
      break;
    case Json::Kind::Whole:
      a_writer.Int64(*a_json.AsWhole());
      break;
    case Json::Kind::Fraction: {
      const double value = *a_json.AsNumber();
      // JSON has no such numbers: they go as texts, which read back as numbers.
      if (std::isfinite(value))
        a_writer.Double(value);
      else
        writeText(*a_json.AsText());
      break;
    }
    case Json::Kind::Text:
      writeText(*a_json.AsText());
      break;
    case Json::Kind::Array:
      a_writer.StartArray();
      for (const Json& item : a_json.Items()) Write(item, a_writer);
      a_writer.EndArray();
      break;
    case Json::Kind::Object:
      a_writer.StartObject();
      for (const auto& [name, value] : a_json.Members()) {
        a_writer.Key(name.data(), static_cast<rapidjson::SizeType>(name.size()));
        Write(value, a_writer);
      }
      a_writer.EndObject();
      break;
  }
}

}  // namespace

// A member holds a value, which is why these are not in the header.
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
  tokens.Next();  // throws when more text follows
  return json;
}

Json Json::Read(JsonTokens& a_tokens) {
  switch (a_tokens.Kind()) {
    case JsonToken::Null:
      return nullptr;
    case JsonToken::Bool:
      return a_tokens.Bool();
    case JsonToken::Whole:
      return a_tokens.Whole();
    case JsonToken::Fraction:
      return a_tokens.Fraction();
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
    case Kind::Fraction:
      return qorv::ToText(std::get<double>(m_value));
    default:
      return ToText();
  }
}

std::optional<int64_t> Json::AsWhole() const {
  if (const auto* whole = std::get_if<int64_t>(&m_value)) return *whole;
  if (const auto* flag = std::get_if<bool>(&m_value)) return *flag;
  if (const auto* text = std::get_if<std::string>(&m_value)) {
    int64_t value;
    return TryParse(*text, value) ? std::optional(value) : std::nullopt;
  }
  if (const auto* fraction = std::get_if<double>(&m_value)) {
    const double rounded = std::nearbyint(*fraction);
    if (rounded >= -0x1p63 && rounded < 0x1p63) return static_cast<int64_t>(rounded);
  }
  return std::nullopt;
}

std::optional<int32_t> Json::AsInt() const {
  const std::optional<int64_t> whole = AsWhole();
  if (!whole || !std::in_range<int32_t>(*whole)) return std::nullopt;
  return static_cast<int32_t>(*whole);
}

std::optional<double> Json::AsNumber() const {
  if (const auto* fraction = std::get_if<double>(&m_value)) return *fraction;
  if (const auto* whole = std::get_if<int64_t>(&m_value)) return static_cast<double>(*whole);
  if (const auto* text = std::get_if<std::string>(&m_value)) {
    double value;
    return TryParse(*text, value) ? std::optional(value) : std::nullopt;
  }
  if (const auto* flag = std::get_if<bool>(&m_value)) return *flag ? 1.0 : 0.0;
  return std::nullopt;
}

std::optional<bool> Json::AsBool() const {
  if (const auto* flag = std::get_if<bool>(&m_value)) return *flag;
  if (const auto* whole = std::get_if<int64_t>(&m_value)) return *whole != 0;
  if (const auto* fraction = std::get_if<double>(&m_value)) return *fraction != 0;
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
  if (!IsArray()) throw JsonError("An element is added to a value that is no array");
  return std::get<std::vector<Json>>(m_value).emplace_back(std::move(a_item));
}

Json& Json::Set(std::string_view a_name, Json a_value) {
  if (IsNull()) m_value = std::vector<JsonMember>();
  if (!IsObject()) throw JsonError("A member is set on a value that is no object");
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
