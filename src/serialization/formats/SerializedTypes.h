// Maps types to their names in the list formats (see Serializer.h) and back: "class Space.Name::Class" for classes, the
// short name for structures, and names such as "int" and "float" for basic types. Main thread only.
#pragma once

#include <string>
#include <string_view>

namespace qorv {

class TypeInfo;

class SerializedTypes {
 public:
  // Fills the table. The lookups below call it if necessary.
  static void InitializeTypes();
  // Replaces earlier entries for that name and that type.
  static void RegisterType(std::string a_name, const TypeInfo& a_type);
  static const TypeInfo* GetTypeFromName(std::string_view a_name);
  // a_nested: the name is used as the prefix of a nested class, so "class " is omitted.
  static std::string GetSerializedName(const TypeInfo& a_type, bool a_nested = false);
};

}  // namespace qorv
