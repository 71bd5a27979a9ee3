// Lists of class names among the built-in text resources, one full name a line.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace qorv {

class TypeInfo;

class ReflectionFile {
 public:
  // In the order of the file; lines that name no type are passed over, and a missing file is an empty list.
  // The filter says what the list was made to hold; the list is taken as written.
  static std::vector<const TypeInfo*> LoadTypes(std::string_view a_filename,
                                                const std::function<bool(const TypeInfo&)>& a_typeFilter);
  static std::string GetInternalFilename(std::string_view a_filename) {
    return "ReflectionFiles/" + std::string(a_filename);
  }
};

}  // namespace qorv
