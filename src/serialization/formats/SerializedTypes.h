// The names under which the stored list forms know the program's types, both ways: "class Space.Name::Class" for
// classes, the simple name for structures, "int", "float" and the like for basic values. For the main thread.
#pragma once

#include <string>
#include <string_view>

namespace qorv {

class TypeInfo;

class SerializedTypes {
 public:
  // Fills the table. Called while the program starts, else at the first look-up.
  static void InitializeTypes();
  // Replaces what stood under the name or for the type.
  static void RegisterType(std::string a_name, const TypeInfo& a_type);
  static const TypeInfo* GetTypeFromName(std::string_view a_name);
  // a_nested: as the beginning of another class's name.
  static std::string GetSerializedName(const TypeInfo& a_type, bool a_nested = false);
};

}  // namespace qorv
