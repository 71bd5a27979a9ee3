/*
 * Reads a text resource with one type name per line and returns the types that Types::FindFull
 * knows, in the order of the lines; a missing resource gives an empty list.
 */
#include "foundation/runtime/ReflectionFile.h"

#include <algorithm>

#include "engine/content/Asset.h"
#include "engine/content/Content.h"
#include "engine/types/Types.h"

namespace qorv {

std::vector<const TypeInfo*> ReflectionFile::LoadTypes(std::string_view a_filename,
                                                       const std::function<bool(const TypeInfo&)>& /*a_typeFilter*/) {
  std::vector<const TypeInfo*> types;
  const Ref<TextResource> resource = Content::Load<TextResource>(GetInternalFilename(a_filename));
  std::string_view text = resource ? resource->Text() : "";
  while (!text.empty()) {
    const size_t end = std::min(text.find_first_of("\r\n"), text.size());
    if (const TypeInfo* type = end > 0 ? Types::FindFull(text.substr(0, end)) : nullptr) types.push_back(type);
    // After "\r\n" the "\n" leaves an empty line, which is skipped.
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return types;
}

}  // namespace qorv
