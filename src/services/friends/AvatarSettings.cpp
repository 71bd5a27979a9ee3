#include "services/friends/AvatarSettings.h"

#include "engine/content/Asset.h"
#include "engine/content/Content.h"
#include "foundation/text/String_Extension.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(AvatarSettings) {
  type.Implements<IAppSettings>();
  type.Static("Prefix", [] { return Value(Prefix()); });
}

void AvatarSettings::Load() {
  const Ref<TextResource> resource = Content::Load<TextResource>("AvatarSettings");
  if (!resource) return;
  m_sortingCategories.clear();
  for (const std::string_view line : String_Extension::SplitToLines(std::string(resource->Text()))) {
    if (!line.empty()) m_sortingCategories.emplace_back(line);
  }
}

void AvatarSettings::PopulateDictionary(std::map<std::string, std::string>& /*a_map*/) {}

}  // namespace qorv
