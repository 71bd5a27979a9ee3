#include "foundation/runtime/ReflectionFile.h"

#include <algorithm>

#include "engine/types/Types.h"

namespace qorv {

std::function<std::optional<std::string>(const std::string&)> ReflectionFile::ReadResource;

std::vector<const TypeInfo*> ReflectionFile::LoadTypes(std::string_view a_filename,
                                                       const std::function<bool(const TypeInfo&)>& /*a_typeFilter*/) {
  std::vector<const TypeInfo*> types;
  const std::optional<std::string> resource = ReadResource ? ReadResource(GetInternalFilename(a_filename)) : std::nullopt;
  std::string_view text = resource ? *resource : std::string_view();
  while (!text.empty()) {
    const size_t end = std::min(text.find_first_of("\r\n"), text.size());
    if (const TypeInfo* type = end > 0 ? Types::FindFull(text.substr(0, end)) : nullptr) types.push_back(type);
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return types;
}

}  // namespace qorv
