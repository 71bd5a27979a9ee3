// Reads the player's data as the server sends it: a large JSON document that is read in a single pass. A record is read
// by its description:
//
//   QORV_DESCRIBE(Experience) { QORV_FIELDS(m_points, m_level); }
//   Experience::Experience(QSJsonReader& a_reader) { a_reader.ReadRecord(*this); }
//
// Integers and fractions are distinguished, as the server does. A value of the wrong kind throws JsonError, which
// aborts reading the whole document.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/json/JsonTokens.h"

namespace qorv {

class DateTime;
class QorvTime;
class TypeInfo;
struct JsonContract;

class QSJsonReader : public JsonTokens {
 public:
  using PropertyHandler = std::function<void(QSJsonReader&, const std::string& a_name)>;

  // The current token is the first one.
  explicit QSJsonReader(std::string a_text);

  // Calls the handler for each member of the object that starts at the current token. During the call, the current
  // token is the member's value. If the handler does not read it, it is skipped. Afterwards the current token is the
  // end of the object. Does nothing if the current token does not start an object.
  void ProcessObject(const PropertyHandler& a_propertyHandler);

  // Reads the object at the current token into the described fields of the record. If a field refers to another record,
  // any value that is not an object gives an empty one; RecordMarks.h has marks that change this. Former names of
  // fields (AlsoRead) are ignored.
  void ReadRecord(Object& a_record);
  // For use in a handler of ProcessObject: reads the current value into the member of that name. Returns false if the
  // record has no such member.
  bool ReadMember(Object& a_record, const std::string& a_name);

  bool IsValueNull() const { return Kind() == JsonToken::Null; }
  std::string ValueAsString() const;  // empty for null; dates are returned as written
  int ValueAsInt() const;             // the low 32 bits
  double ValueAsDouble() const { return Double(); }
  float ValueAsFloat() const { return static_cast<float>(Double()); }
  bool ValueAsBool() const { return Bool(); }
  DateTime ValueAsDateTime() const;
  std::optional<QorvTime> ValueAsQorvTime() const;  // nullopt for null

  // Read the array at the current token, and move to its end. For any other value they return an empty result and do
  // not move.
  std::vector<int> ValueAsIntList();
  std::optional<std::vector<int>> ValueAsIntArray();  // nullopt for null
  std::vector<std::string> ValueAsStringList();
  std::vector<std::string> ValueAsStringArray() { return ValueAsStringList(); }
  // Reads an array of records whose constructor takes a QSJsonReader.
  template <class T>
  std::vector<Ref<T>> ReadList() {
    std::vector<Ref<T>> list;
    if (Kind() != JsonToken::StartArray) return list;
    while (Next() && Kind() != JsonToken::EndArray) list.push_back(New<T>(*this));
    return list;
  }

 private:
  void ReadMembers(const JsonContract& a_contract, void* a_record);
  bool ReadMember(const JsonContract& a_contract, void* a_record, const std::string& a_name);
  void ReadValue(const TypeInfo& a_type, void* a_address, bool a_mayBeNone);
  void ReadItems(const TypeInfo& a_type, void* a_list, bool a_mayBeNone);
  void ReadEntries(const TypeInfo& a_type, void* a_map, bool a_mayBeNone);
  Ref<Object> MakeRecord(const TypeInfo& a_type, bool a_mayBeNone);
};

}  // namespace qorv
