#include "serialization/json/QSJsonReader.h"

#include <algorithm>
#include <cmath>

#include "foundation/json/QorvTime.h"

namespace qorv {

QSJsonReader::QSJsonReader(std::string a_text) : JsonTokens(std::move(a_text)) {
  Next();
}

void QSJsonReader::ProcessObject(const PropertyHandler& a_propertyHandler) {
  if (Kind() != JsonToken::StartObject) return;
  while (Next() && Kind() != JsonToken::EndObject) {
    if (Kind() == JsonToken::Name) {
      const std::string name = Name();
      Next();
      a_propertyHandler(*this, name);
    }
    Skip();  // what nobody read, also the rest of a list
  }
}

std::string QSJsonReader::ValueAsString() const {
  if (IsValueNull()) return "";
  return Kind() == JsonToken::Date ? DateText() : Text();  // a player may have typed it
}

int QSJsonReader::ValueAsInt() const {
  return static_cast<int>(static_cast<uint64_t>(Whole()));
}

DateTime QSJsonReader::ValueAsDateTime() const {
  if (Kind() == JsonToken::Date) return DateTime::FromUnixMilliseconds(DateMs());
  DateTime date;
  if (!DateTime::TryParse(Text(), date)) throw Fault("Not a date: " + Text());
  return date;
}

std::optional<QorvTime> QSJsonReader::ValueAsQorvTime() const {
  if (IsValueNull()) return std::nullopt;
  const double time = ValueAsDouble();
  if (std::isnan(time)) return QorvTime();
  return std::max(QorvTime(time), QorvTime(DateTime(0, DateTimeKind::Utc)));  // no date lies before that one
}

std::vector<int> QSJsonReader::ValueAsIntList() {
  std::vector<int> list;
  if (Kind() != JsonToken::StartArray) return list;
  while (Next() && Kind() != JsonToken::EndArray) list.push_back(ValueAsInt());
  return list;
}

std::optional<std::vector<int>> QSJsonReader::ValueAsIntArray() {
  if (IsValueNull()) return std::nullopt;
  return ValueAsIntList();
}

std::vector<std::string> QSJsonReader::ValueAsStringList() {
  std::vector<std::string> list;
  if (Kind() != JsonToken::StartArray) return list;
  while (Next() && Kind() != JsonToken::EndArray) list.push_back(ValueAsString());
  return list;
}

}  // namespace qorv
