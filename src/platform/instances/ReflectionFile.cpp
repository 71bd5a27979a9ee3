#include "platform/instances/ReflectionFile.h"

#include "engine/content/Asset.h"
#include "engine/content/Content.h"
#include "foundation/text/String_Extension.h"
#include "foundation/types/Types.h"

namespace qorv {

std::vector<const TypeInfo*> ReflectionFile::LoadTypes(std::string_view a_filename,
                                                       const std::function<bool(const TypeInfo&)>& /*a_typeFilter*/) {
  std::vector<const TypeInfo*> types;
  const Ref<TextResource> resource = Content::Load<TextResource>(GetInternalFilename(a_filename));
  if (!resource) return types;
  for (std::string_view line : String_Extension::SplitToLines(std::string(resource->Text()))) {
    if (const TypeInfo* type = Types::FindByFullName(line)) types.push_back(type);
  }
  return types;
}

}  // namespace qorv
