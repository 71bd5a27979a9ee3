// Finds registered types by name. Text from outside can name registered types only.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "foundation/types/TypeInfo.h"

namespace qorv {

// The module that all classes of the program belong to; stands in type tags that peers read too.
inline constexpr const char* c_gameModule = "QVClient";
// The module of the basic types.
inline constexpr const char* c_languageModule = "Language";

class Types {
 public:
  // Classes, structures, interfaces and enumerations, sorted by full name.
  static std::vector<const TypeInfo*> All();
  // "Name.Space.Class", "Name.Space.Class, Module", or the short name when only one type has it. None: no such type.
  static const TypeInfo* Find(std::string_view a_name);
  // Also lists, maps and optional values that the program uses: "List`1[[Name.Space.Class, Module]]".
  static const TypeInfo* FindFull(std::string_view a_fullName);
  // Strict subclasses and implementing classes, sorted by full name.
  static std::vector<const TypeInfo*> Derived(const TypeInfo& a_type);

  // Describes everything now. Throws when two types share a full name. Called once at start-up.
  static void Close();
};

}  // namespace qorv
