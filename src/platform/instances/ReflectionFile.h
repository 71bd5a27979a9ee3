// Reads lists of classes from built-in text resources, with one full class name per line.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace qorv {

class TypeInfo;

class ReflectionFile {
 public:
  // Returns the types in the order of the file. Unknown names are skipped, and a missing file gives an empty list.
  // a_typeFilter documents which types the list is meant for; it is not applied.
  static std::vector<const TypeInfo*> LoadTypes(std::string_view a_filename,
                                                const std::function<bool(const TypeInfo&)>& a_typeFilter);
  static std::string GetInternalFilename(std::string_view a_filename) {
    return "ReflectionFiles/" + std::string(a_filename);
  }
};

}  // namespace qorv
