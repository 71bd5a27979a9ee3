/*
 * Fills a map from event type to its list of typed fields out of XML resources, then checks the
 * values of an event against that list by position. LoadFormats reads a file, and GetType turns
 * its type names into DataType. VerifyEvent looks the event up and passes its values through
 * Convert, which makes plain JSON first and then narrows it to the type of the field. Formats must
 * be loaded first: until then VerifyEvent knows no event and returns nullopt.
 */
#include "analytics/events/EventFormats.h"

#include <cmath>
#include <stdexcept>

#include "engine/content/Asset.h"
#include "engine/content/Content.h"
#include "foundation/files/Xml.h"
#include "foundation/json/JsonRecords.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Decimal.h"
#include "foundation/text/Numbers.h"
#include "foundation/text/String_Extension.h"
#include "foundation/time/DateTime.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

static LogSubSystem& SubSys() {
  static LogSubSystem& channel = LogSubSystem::Create("EventFormats", LogLevel::All);
  return channel;
}

const std::vector<std::string>& EventFormats::GetAllFormatFiles() {
  static const std::vector<std::string> files = {
      "AccountingAnalyticsFormats.xml", "FacebookAnalyticsFormats.xml",      "AnalyticsFormats.xml",
      "AppsFlyerAnalyticsFormats.xml",  "PersistClientAnalyticsFormats.xml", "LoginAnalyticsFormats.xml",
      "StoreKitAnalyticsFormats.xml",   "QorvAnalyticsFormats.xml"};
  return files;
}

// Returns true for "VARCHAR(32)", for example. Only the service uses the length.
static bool IsTextWithLength(std::string_view a_name) {
  // 8 is the length of "VARCHAR(". In "VARCHAR(32)" the digits start at 8 and the closing bracket
  // is found at 10. "VARCHAR()" fails because end equals at, and the search goes on behind it.
  for (size_t at = 0; (at = a_name.find("VARCHAR(", at)) != std::string_view::npos;) {
    at += 8;
    const size_t end = a_name.find_first_not_of("0123456789", at);
    if (end != std::string_view::npos && end > at && a_name[end] == ')') return true;
  }
  return false;
}

EventFormats::DataType EventFormats::GetType(const std::string& a_typename) {
  // BIGINT means an unsigned 64-bit number here, while INTEGER is signed. DATE and DATETIME share
  // one type, so both are written in the same format.
  static const std::map<std::string, DataType> types = {
      {"VARCHAR", DataType::Text},       {"UNSIGNED", DataType::Unsigned}, {"INTEGER", DataType::Integer},
      {"BIGINT", DataType::BigUnsigned}, {"DATE", DataType::Date},         {"DATETIME", DataType::Date},
      {"FLOAT", DataType::Float}};
  std::string name = a_typename;
  for (char& letter : name) {
    if (letter >= 'a' && letter <= 'z') letter -= 'a' - 'A';
  }
  const auto found = types.find(name);
  if (found != types.end()) return found->second;
  if (IsTextWithLength(name)) return DataType::Text;
  throw std::invalid_argument("Unknown data_type: " + name);
}

void EventFormats::LoadAllFormats(const std::vector<std::string>& a_formatFiles) {
  for (const std::string& file : a_formatFiles) LoadFormats(file);
}

static std::vector<EventFormats::FieldDef> ReadFields(const XmlNode& a_event) {
  std::vector<EventFormats::FieldDef> fields;
  for (const XmlNode& field : a_event) {
    const auto name = field.Attribute("name");
    const auto type = field.Attribute("data_type");
    // A field without a name or type is left out and takes no position, so the later ones move up
    // in the list that VerifyEvent compares by index.
    if (name && type) fields.push_back({std::string(*name), EventFormats::GetType(std::string(*type))});
  }
  return fields;
}

void EventFormats::LoadFormats(const std::string& a_formatFile) {
  if (m_loaded.contains(a_formatFile)) return;
  // Resources are named without the extension: "AnalyticsFormats.xml" loads "AnalyticsFormats".
  // Without a dot, rfind gives npos and the whole name is used.
  const Ref<TextResource> resource = Content::Load<TextResource>(a_formatFile.substr(0, a_formatFile.rfind('.')));
  // The file is not put into m_loaded here, so a later call tries it again.
  if (!resource) return;
  XmlDocument document;
  const std::string fault = document.Read(resource->Text());
  if (!fault.empty()) log::Final(SubSys().Error() + a_formatFile + ": " + fault);
  const XmlNode configurations = document.Root().Child("Configurations");
  if (!configurations) return;
  for (const XmlNode& event : configurations) {
    const auto type = event.Attribute("event_type");
    // Applies across files as well, so the order of the files decides which definition counts.
    if (!type || EventExists(std::string(*type))) continue;
    // An event without child elements is stored as nullopt: it exists and takes no values. The
    // right side is evaluated first, so if GetType throws, the event gets no entry and the file is
    // not marked as loaded.
    m_eventTypes[std::string(*type)] = event.FirstChild() ? Fields(ReadFields(event)) : std::nullopt;
  }
  m_loaded.insert(a_formatFile);
}

const std::vector<EventFormats::FieldDef>* EventFormats::operator[](const std::string& a_eventType) const {
  const auto found = m_eventTypes.find(a_eventType);
  return found == m_eventTypes.end() || !found->second ? nullptr : &*found->second;
}

template <class T>
static std::optional<Json> ToInteger(const Json& a_value) {
  if (a_value.HasManyDigits()) {  // a number outside of the range of int64_t
    T value;
    return TryParse(*a_value.AsDigits(), value) ? std::optional<Json>(value) : std::nullopt;
  }
  const std::optional<int64_t> whole = a_value.AsInt64();
  // Checked before the cast, which would wrap: -1 for uint32_t gives nullopt and not 4294967295.
  if (!whole || !std::in_range<T>(*whole)) return std::nullopt;
  return Json(static_cast<T>(*whole));
}

// Converts a value to JSON. Enum values become their number, or their name if a_wantsText is true.
static Json Plain(const Value& a_value, bool a_wantsText) {
  if (a_value.IsNone()) return {};
  if (a_value.Type().Kind() == TypeKind::Enumeration) {
    return a_wantsText ? Json(a_value.ToText()) : Json(a_value.To<int64_t>());
  }
  if (const auto* number = a_value.Get<Decimal>()) return Json::Number(number->ToText());
  if (const auto* date = a_value.Get<DateTime>()) return date->ToText(DateTime::c_iso8601);
  return JsonRecords::Write(a_value.Type(), a_value.Data(), {});
}

std::optional<Json> EventFormats::Convert(const Value& a_value, DataType a_type) {
  const Json plain = Plain(a_value, a_type == DataType::Text);
  // Text never fails: null stays null, and a value for which AsDigits gives nothing becomes an
  // empty string.
  if (a_type == DataType::Text) return plain.IsNull() ? Json() : Json(plain.AsDigits().value_or(""));
  // A null in a field of another type fails, and with it the whole event.
  if (plain.IsNull() || plain.IsArray() || plain.IsObject()) return std::nullopt;
  switch (a_type) {
    case DataType::Unsigned:
      return ToInteger<uint32_t>(plain);
    case DataType::Integer:
      return ToInteger<int32_t>(plain);
    case DataType::BigUnsigned:
      return ToInteger<uint64_t>(plain);
    case DataType::Float: {
      const std::optional<double> number = plain.AsNumber();
      return number ? std::optional<Json>(static_cast<float>(*number)) : std::nullopt;
    }
    // Only Date gets here, as Text has returned above.
    default: {
      const std::optional<DateTime> date = plain.AsDate();
      return date ? std::optional<Json>(date->ToText(DateTime::c_iso8601)) : std::nullopt;
    }
  }
}

std::optional<std::vector<Json>> EventFormats::VerifyEvent(const std::string& a_type,
                                                           const std::vector<Value>& a_params) const {
  const auto found = m_eventTypes.find(a_type);
  if (found == m_eventTypes.end()) return std::nullopt;
  const Fields& fields = found->second;
  // An event stored as nullopt expects no values, so the loop below never reads fields that are
  // not there.
  if (a_params.size() != (fields ? fields->size() : 0)) return std::nullopt;
  std::vector<Json> values;
  values.reserve(a_params.size());
  for (size_t i = 0; i < a_params.size(); ++i) {
    std::optional<Json> value = Convert(a_params[i], (*fields)[i].m_type);
    if (!value) return std::nullopt;
    values.push_back(std::move(*value));
  }
  return values;
}

}  // namespace qorv
