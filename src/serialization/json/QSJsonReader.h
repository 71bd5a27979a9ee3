// Reads the player's data as the server sends it: one large document, passed over once. A record is read by its
// description:
//
//   QORV_DESCRIBE(Experience) { QORV_FIELDS(m_points, m_level); }
//   Experience::Experience(QSJsonReader& a_reader) { a_reader.ReadRecord(*this); }
//
// The server writes whole numbers and fractions as different things, and so they are read: a value of another kind
// throws JsonError, which ends the reading of the whole document.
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

  // Stands on the first token.
  explicit QSJsonReader(std::string a_text);

  // Calls the handler for each member of the object that starts here, standing on its value, and ends on the end of
  // the object. A nested value that the handler leaves alone is passed over. Elsewhere than at the start of an object
  // nothing happens.
  void ProcessObject(const PropertyHandler& a_propertyHandler);

  // Reads the object that starts here into the members of those names. Where a record belongs that holds another one,
  // anything but an object makes an empty one; RecordMarks.h has what a class can say of that. Names that a field had
  // before do not count.
  void ReadRecord(Object& a_record);
  // For whoever walks over the object himself: the member whose value starts here; false when the record has none.
  bool ReadMember(Object& a_record, const std::string& a_name);

  bool IsValueNull() const { return Kind() == JsonToken::Null; }
  std::string ValueAsString() const;  // empty for null; a date as it is written
  int ValueAsInt() const;             // the low 32 bits
  double ValueAsDouble() const { return Fraction(); }
  float ValueAsFloat() const { return static_cast<float>(Fraction()); }
  bool ValueAsBool() const { return Bool(); }
  DateTime ValueAsDateTime() const;
  std::optional<QorvTime> ValueAsQorvTime() const;  // none for null

  // Read the array that starts here and end on its end; for any other value they give nothing and stay on it.
  std::vector<int> ValueAsIntList();
  std::optional<std::vector<int>> ValueAsIntArray();  // none for null
  std::vector<std::string> ValueAsStringList();
  std::vector<std::string> ValueAsStringArray() { return ValueAsStringList(); }
  // Records that read themselves.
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
