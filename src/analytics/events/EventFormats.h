// What the logging service expects of each kind of event: its values by name and type, in their order. They are
// authored in XML, eight files beside the other resources:
//
//   <Configurations>
//     <Event event_type="SAFEOPEN">
//       <Field name="safe_id" data_type="INTEGER"/>
//
// An event without a format is never logged.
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
  using Fields = std::optional<std::vector<FieldDef>>;  // none: the event was written without any

  static const std::vector<std::string>& GetAllFormatFiles();
  // Throws std::invalid_argument for a type that there is not.
  static DataType GetType(const std::string& a_typename);

  void LoadAllFormats(const std::vector<std::string>& a_formatFiles);
  void LoadFormats(const std::string& a_formatFile);  // the first definition of an event counts

  bool EventExists(const std::string& a_type) const { return m_eventTypes.contains(a_type); }
  size_t Count() const { return m_eventTypes.size(); }
  const std::vector<FieldDef>* operator[](const std::string& a_eventType) const;  // may be none

  // The values as the fields of the event want them; none when they do not fit it.
  std::optional<std::vector<Json>> VerifyEvent(const std::string& a_type, const std::vector<Value>& a_params) const;
  // None when nothing of that type can be made of it.
  static std::optional<Json> Convert(const Value& a_value, DataType a_type);

 private:
  std::map<std::string, Fields> m_eventTypes;
  std::set<std::string> m_loaded;
};

}  // namespace qorv
