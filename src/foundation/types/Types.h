// Finds registered types by name. Names may come from outside the program: only registered types can be found.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "foundation/types/TypeInfo.h"

namespace qorv {

// The module of all classes of the game. It is part of type tags, which servers also read.
inline constexpr const char* c_gameModule = "QVClient";
// The module of basic types.
inline constexpr const char* c_languageModule = "Language";

class Types {
 public:
  // Returns all classes, structures, interfaces and enumerations, sorted by full name.
  static std::vector<const TypeInfo*> All();
  // Finds a type by "Name.Space.Class", "Name.Space.Class, Module", or by its short name if that is unique. Returns
  // null if there is no such type.
  static const TypeInfo* Find(std::string_view a_name);
  // Finds a type by its full name only, also lists, maps and optional values that the program uses:
  // "List`1[[Name.Space.Class, Module]]".
  static const TypeInfo* FindByFullName(std::string_view a_fullName);
  // Returns the derived or implementing classes without the type itself, sorted by full name.
  static std::vector<const TypeInfo*> Derived(const TypeInfo& a_type);

  // Runs all descriptions. Throws std::logic_error if two types share a full name. Called once at start-up.
  static void DescribeAll();
};

}  // namespace qorv
