// Finds the classes that are named in responses of the game server. The server uses other module names, also within the
// names of generic types, and the additional namespace "ClientMeta" for some classes.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace qorv {

class LogSubSystem;
class TypeInfo;

class JsonTypeAbstractorClient {
 public:
  static LogSubSystem& SubSys;

  static const TypeInfo* BindToType(std::string_view a_assemblyName, std::string_view a_typeName);
  // Replaces the modules in names such as "List`1[[Name.Class, Elsewhere]]" by those of this program. Returns the name
  // unchanged if it is invalid or contains an unknown class.
  static std::string DecodeTypeName(std::string_view a_originalTypeName);
  // Parses "[Name.Class, Module],[...]". Returns nullopt if one of the types cannot be found.
  static std::optional<std::vector<const TypeInfo*>> DecodeGenericTypeList(std::string_view a_genericArgs);
};

}  // namespace qorv
