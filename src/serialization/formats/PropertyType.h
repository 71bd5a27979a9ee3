// How the stored list forms treat a place that can hold a value: the declared type of a field, or the exact type of an
// item of a list.
#pragma once

#include <vector>

#include "foundation/types/TypeInfo.h"

namespace qorv {

enum class PropertyForm : uint8_t {
  Array,      // of a fixed length
  Transform,  // a part of the owner's tree, stored by its name
  Asset,      // any other scene object, component or asset, stored by its template id
  Text,
  Class,  // stored field by field
  Unsupported,
};

struct PropertyType {
  explicit PropertyType(const FieldInfo& a_field) : PropertyType(a_field.Stored(), a_field.IsByName()) {}
  PropertyType(const TypeInfo& a_stored, bool a_byName);

  PropertyForm Form() const;
  // A list, or a class that is one.
  bool IsList() const;
  // For the items of this list. What is said of the list by name holds for its items.
  PropertyType Item() const;
  PropertyType Of(const Value& a_item) const { return {a_item.Type(), byName}; }

  const TypeInfo* type;  // without what is around it: a reference, or an optional value that is no text
  bool byName;
};

// True for lists and for objects that are one; none is no list.
bool IsList(const Value& a_value);
std::vector<Value> ItemsOf(const Value& a_list);

// An empty value of the type: 0, false, an empty text or list, a structure as it is made.
Value MakeEmpty(const TypeInfo& a_type);

// Makes a list of a declared type item by item.
class ListMaker {
 public:
  // a_place: the list object to fill, when it is a member that cannot be replaced.
  ListMaker(const TypeInfo& a_type, Object* a_place);

  // Throws SerializerError when the item is of another class.
  void Add(const Value& a_item);
  const Value& List() const { return m_list; }
  Value Take() { return std::move(m_list); }

 private:
  Value m_list;
  size_t m_count = 0;
};

}  // namespace qorv
