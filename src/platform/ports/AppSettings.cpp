/*
 * Reads text resources through Content and splits them into a list of lines or a map of settings.
 * ReadLines keeps a missing resource apart from an empty one; ReadSettingLines returns an empty
 * map for both.
 */
#include "platform/ports/AppSettings.h"

#include "engine/content/Asset.h"
#include "engine/content/Content.h"
#include "foundation/text/Letters.h"
#include "foundation/text/String_Extension.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_INTERFACE(IAppSettings) {}
QORV_DESCRIBE_INTERFACE(IMutableAppSettings) {}

std::optional<std::vector<std::string>> ReadLines(const char* a_resource) {
  const Ref<TextResource> resource = Content::Load<TextResource>(a_resource);
  if (!resource) return std::nullopt;
  std::vector<std::string> lines;
  for (const std::string_view line : String_Extension::SplitToLines(std::string(resource->Text()))) {
    lines.emplace_back(line);
  }
  return lines;
}

std::map<std::string, std::string> ReadSettingLines(const char* a_resource, std::string_view a_prefix) {
  std::map<std::string, std::string> settings;
  const Ref<TextResource> resource = Content::Load<TextResource>(a_resource);
  if (!resource) return settings;
  for (const std::string_view line : String_Extension::SplitToLines(std::string(resource->Text()))) {
    if (line.empty()) continue;
    // Splits at the first '=', so a value may contain more of them. With prefix "proj",
    // "proj.Query = a=b" gives "Query" and "a=b". A line without '=' becomes a name with an empty
    // value.
    const size_t split = std::min(line.find('='), line.size());
    std::string_view name = line.substr(0, split);
    // Also removes the dot after the prefix.
    if (name.size() > a_prefix.size() && name.starts_with(a_prefix)) name.remove_prefix(a_prefix.size() + 1);
    // If a name occurs twice, the later line wins.
    settings[std::string(Trim(name))] = split == line.size() ? "" : std::string(Trim(line.substr(split + 1)));
  }
  return settings;
}

}  // namespace qorv
