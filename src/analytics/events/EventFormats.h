// The formats of the analytics events: the names and types of their values, in order. They are defined by eight XML
// files in the resources:
//
//   <Configurations>
//     <Event event_type="SAFEOPEN">
//       <Field name="safe_id" data_type="INTEGER"/>
//
// Events without a format are never logged.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "foundation/json/Json.h"
#include "foundation/types/Value.h"

namespace qorv {

class EventFormats {
 public:
  enum class DataType : uint8_t { Text, Unsigned, Integer, BigUnsigned, Date, Float };
  struct FieldDef {
    std::string m_name;
    DataType m_type;
  };
  using Fields = std::optional<std::vector<FieldDef>>;  // nullopt: the XML element of the event is empty

  static const std::vector<std::string>& GetAllFormatFiles();
  // Throws std::invalid_argument if there is no such type.
  static DataType GetType(const std::string& a_typename);

  void LoadAllFormats(const std::vector<std::string>& a_formatFiles);
  void LoadFormats(const std::string& a_formatFile);  // if an event is defined twice, the first definition is used

  bool EventExists(const std::string& a_type) const { return m_eventTypes.contains(a_type); }
  size_t Count() const { return m_eventTypes.size(); }
  const std::vector<FieldDef>* operator[](const std::string& a_eventType) const;  // null if there are no fields

  // Returns the values, converted to the types of the event's fields. Returns nullopt if they do not match its format.
  std::optional<std::vector<Json>> VerifyEvent(const std::string& a_type, const std::vector<Value>& a_params) const;
  // Returns nullopt if the value cannot be converted to this type.
  static std::optional<Json> Convert(const Value& a_value, DataType a_type);

 private:
  std::map<std::string, Fields> m_eventTypes;
  std::set<std::string> m_loaded;
};

}  // namespace qorv
