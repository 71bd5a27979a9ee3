// Finds the classes that the game server's replies name. The server knows them under other modules, also inside the
// names of generic classes, and some under a name space of its own.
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
  // "List`1[[Name.Class, Elsewhere]]" with the modules of this program in place of others; unchanged when it names an
  // unknown class or is damaged.
  static std::string DecodeTypeName(std::string_view a_originalTypeName);
  // "[Name.Class, Module],[...]"; nothing when one of them cannot be found.
  static std::optional<std::vector<const TypeInfo*>> DecodeGenericTypeList(std::string_view a_genericArgs);
};

}  // namespace qorv
