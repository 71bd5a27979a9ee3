#include "serialization/json/QSJsonReader.h"

#include <algorithm>
#include <cmath>

#include "foundation/json/JsonContract.h"
#include "foundation/json/JsonRecords.h"
#include "foundation/json/QorvTime.h"
#include "foundation/text/Numbers.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Scratch.h"
#include "serialization/json/RecordMarks.h"

namespace qorv {

QORV_DESCRIBE(MayBeNone) {}
QORV_DESCRIBE(NotInRecord) {}
QORV_DESCRIBE(RecordForm) {}
QORV_DESCRIBE(RecordMaker) {}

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
    Skip();  // skip what the handler did not read, including the rest of a list
  }
}

std::string QSJsonReader::ValueAsString() const {
  if (IsValueNull()) return "";
  return Kind() == JsonToken::Date ? DateText() : Text();  // texts entered by players can look like a date
}

int QSJsonReader::ValueAsInt() const {
  return static_cast<int>(static_cast<uint64_t>(Integer()));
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
  return std::max(QorvTime(time), QorvTime(DateTime(0, DateTimeKind::Utc)));  // limited to the earliest possible date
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

void QSJsonReader::ReadRecord(Object& a_record) {
  const JsonContract& contract = JsonContract::Of(a_record.Type());
  ReadMembers(contract, &a_record);
  for (const MethodInfo* hook : contract.afterRead) {
    if (!hook->FindMark<NotInRecord>()) hook->Call(&a_record);
  }
}

bool QSJsonReader::ReadMember(Object& a_record, const std::string& a_name) {
  return ReadMember(JsonContract::Of(a_record.Type()), &a_record, a_name);
}

void QSJsonReader::ReadMembers(const JsonContract& a_contract, void* a_record) {
  ProcessObject([&](QSJsonReader&, const std::string& a_name) { ReadMember(a_contract, a_record, a_name); });
}

bool QSJsonReader::ReadMember(const JsonContract& a_contract, void* a_record, const std::string& a_name) {
  const auto found = a_contract.read.find(a_name);
  if (found == a_contract.read.end()) return false;
  const FieldInfo& field = *found->second.field;
  if (!field.IsJsonWritten() || field.JsonName() != a_name || field.FindMark<NotInRecord>()) return false;
  const bool mayBeNone = field.FindMark<MayBeNone>();
  if (const auto* form = field.FindMark<RecordForm>()) {
    form->Read(a_record, *this);
  } else if (void* value = field.Address(a_record)) {
    ReadValue(field.Stored(), value, mayBeNone);
    field.NotifyWritten(a_record);
  } else {
    Scratch read(field.Stored());
    ReadValue(field.Stored(), read.Get(), mayBeNone);
    field.Set(a_record, Value(field.Stored(), read.Get()));
  }
  return true;
}

void QSJsonReader::ReadValue(const TypeInfo& a_type, void* a_address, bool a_mayBeNone) {
  switch (a_type.Kind()) {
    case TypeKind::Bool:
      *static_cast<bool*>(a_address) = ValueAsBool();
      return;
    case TypeKind::Int:
      *static_cast<int32_t*>(a_address) = ValueAsInt();
      return;
    case TypeKind::Float:
      *static_cast<float*>(a_address) = ValueAsFloat();
      return;
    case TypeKind::Double:
      *static_cast<double*>(a_address) = ValueAsDouble();
      return;
    case TypeKind::Text:
      *static_cast<std::string*>(a_address) = ValueAsString();
      return;
    case TypeKind::Span:
      if (!a_type.Values().fromText(a_address, ValueAsString())) throw Fault("Not a duration");
      return;
    case TypeKind::Enumeration:
      return ReadValue(a_type.Underlying(), a_address, a_mayBeNone);
    case TypeKind::Optional:
      if (IsValueNull()) return a_type.Optional().reset(a_address);
      return ReadValue(a_type.Element(), a_type.Optional().emplace(a_address), a_mayBeNone);
    case TypeKind::List:
      return ReadItems(a_type, a_address, a_mayBeNone);
    case TypeKind::Map:
      return ReadEntries(a_type, a_address, a_mayBeNone);
    case TypeKind::Reference:
      a_type.Reference().set(a_address, MakeRecord(a_type.Element(), a_mayBeNone).Get());
      return;
    default:
      break;
  }
  if (&a_type == &TypeOf<QorvTime>()) {
    *static_cast<QorvTime*>(a_address) = ValueAsQorvTime().value_or(QorvTime());
    return;
  }
  const JsonContract& contract = JsonContract::Of(a_type);
  if (a_type.Kind() == TypeKind::Structure && !contract.converter) return ReadMembers(contract, a_address);
  JsonRecords::Read(Json::Read(*this), a_type, a_address, {});
}

void QSJsonReader::ReadItems(const TypeInfo& a_type, void* a_list, bool a_mayBeNone) {
  const ListOperations& list = a_type.List();
  const TypeInfo& kind = a_type.Element();
  if (!list.append) return JsonRecords::Read(Json::Read(*this), a_type, a_list, {});
  list.clear(a_list);
  if (Kind() != JsonToken::StartArray) return;
  while (Next() && Kind() != JsonToken::EndArray) {
    if (kind.Kind() != TypeKind::Reference) {
      ReadValue(kind, list.append(a_list), a_mayBeNone);
    } else if (const Ref<Object> record = MakeRecord(kind.Element(), a_mayBeNone); record || a_mayBeNone) {
      kind.Reference().set(list.append(a_list), record.Get());
    }
    Skip();
  }
}

// Reads a map. If the keys are integers, negative ones are ignored.
void QSJsonReader::ReadEntries(const TypeInfo& a_type, void* a_map, bool a_mayBeNone) {
  a_type.Map().clear(a_map);
  ProcessObject([&](QSJsonReader&, const std::string& a_name) {
    Scratch key(a_type.Key());
    if (a_type.Key().Kind() == TypeKind::Int) {
      auto& number = *static_cast<int32_t*>(key.Get());
      if (!TryParse(a_name, number)) throw Fault("Not a number: " + a_name);
      if (number < 0) return;
    } else {
      JsonRecords::Read(Json(a_name), a_type.Key(), key.Get(), {});
    }
    ReadValue(a_type.Element(), a_type.Map().at(a_map, key.Get()), a_mayBeNone);
  });
}

Ref<Object> QSJsonReader::MakeRecord(const TypeInfo& a_type, bool a_mayBeNone) {
  if (a_mayBeNone && IsValueNull()) return nullptr;
  if (const auto* maker = a_type.FindMark<RecordMaker>()) return maker->Make(*this);
  Ref<Object> record = a_type.Create();
  if (!record) throw Fault("Cannot be created from a record: " + a_type.FullName());
  ReadRecord(*record);
  return record;
}

}  // namespace qorv
