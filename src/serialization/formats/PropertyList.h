// The fields of one class that the stored list forms write, worked out once. They go out in the order of their names.
//
// A class or a field says with PropertyFlagsAttribute whether it is saved. What a class says holds for its fields and
// for derived classes; what a field says comes first.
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

  const std::string& Name() const { return m_name; }  // the serialized name of the class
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
