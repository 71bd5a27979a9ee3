// Determines how the list formats (see Serializer.h) store a field or a list item, based on its type.
#pragma once

#include <vector>

#include "foundation/types/TypeInfo.h"

namespace qorv {

enum class PropertyForm : uint8_t {
  Array,      // of fixed length
  Transform,  // a scene object or component in the owner's tree, stored by name
  Asset,      // any other scene object, component or asset, stored by template id
  Text,
  Class,  // stored field by field
  Unsupported,
};

struct PropertyType {
  explicit PropertyType(const FieldInfo& a_field) : PropertyType(a_field.Stored(), a_field.IsByName()) {}
  PropertyType(const TypeInfo& a_stored, bool a_byName);

  PropertyForm Form() const;
  // True for lists, and for classes that implement ObjectList.
  bool IsList() const;
  // The type of this list's items. They are stored by name if the list is.
  PropertyType Item() const;
  PropertyType Of(const Value& a_item) const { return {a_item.Type(), byName}; }

  const TypeInfo* type;  // for a reference or an optional value without a text form, the type it contains
  bool byName;
};

// True for lists, and for objects that implement ObjectList. False for an empty Value.
bool IsList(const Value& a_value);
std::vector<Value> ItemsOf(const Value& a_list);

// Returns the default value of the type: 0, false, an empty text or list, a default-constructed structure.
Value MakeEmpty(const TypeInfo& a_type);

// Builds a list of a given type item by item.
class ListMaker {
 public:
  // a_place is the list object to fill, if it is a member and cannot be replaced; else null.
  ListMaker(const TypeInfo& a_type, Object* a_place);

  // Throws SerializerError if the item is of the wrong type.
  void Add(const Value& a_item);
  const Value& List() const { return m_list; }
  Value Take() { return std::move(m_list); }

 private:
  Value m_list;
  size_t m_count = 0;
};

}  // namespace qorv
