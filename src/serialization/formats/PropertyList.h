// The fields of a class that the list formats (see Serializer.h) write, sorted by name. Computed once per class.
//
// PropertyFlagsAttribute on a class or field determines whether it is saved. On a class, it applies to all its fields
// and to derived classes; on a field, it takes precedence.
#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "foundation/types/FieldAttributes.h"

namespace qorv {

class PropertyList {
 public:
  static const PropertyList& GetOrCreate(const TypeInfo& a_type);

  const std::string& Name() const { return m_name; }  // the name of the class in the list formats
  const std::vector<const FieldInfo*>& Fields() const { return m_fieldInfo; }
  const FieldInfo* GetFieldInfo(std::string_view a_name) const;

  static PropertyFlags GetPropertyFlags(const TypeInfo& a_type);
  static PropertyFlags GetPropertyFlags(const FieldInfo& a_member);

 private:
  explicit PropertyList(const TypeInfo& a_type);

  std::string m_name;
  std::vector<const FieldInfo*> m_fieldInfo;
  std::unordered_map<std::string_view, const FieldInfo*> m_nameToFieldInfo;
};

}  // namespace qorv
