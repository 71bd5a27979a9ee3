#include "localisation/LocaleRegistry.h"

#include <algorithm>

#include "engine/content/Asset.h"
#include "engine/content/Content.h"
#include "foundation/text/Letters.h"

namespace qorv {

LocaleRegistry LocaleRegistry::FromFile() {
  const Ref<TextResource> resource = Content::Load<TextResource>("LocaleRegistry");
  const std::string_view text = resource ? Trim(resource->Text()) : std::string_view();
  return text.empty() ? LocaleRegistry() : FromList(text);
}

LocaleRegistry LocaleRegistry::FromList(std::string_view a_cultureCodes) {
  return FromList(LocIsoCode::FromCultureCodeList(a_cultureCodes));
}

LocaleRegistry LocaleRegistry::FromList(std::vector<LocIsoCode> a_list) {
  LocaleRegistry registry;
  if (!a_list.empty()) registry.m_list = std::move(a_list);
  return registry;
}

const LocIsoCode* LocaleRegistry::FindByCultureCode(std::string_view a_code) const {
  const auto found = std::ranges::find(m_list, a_code, &LocIsoCode::CultureCode);
  return found == m_list.end() ? nullptr : &*found;
}

const LocIsoCode* LocaleRegistry::FindByIsoCode(std::string_view a_code) const {
  const auto found = std::ranges::find(m_list, a_code, &LocIsoCode::QVIsoCode);
  return found == m_list.end() ? nullptr : &*found;
}

}  // namespace qorv
