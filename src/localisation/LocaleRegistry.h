// The languages of this build, from the text resource "LocaleRegistry.txt": "en-US,fr-FR,zh-HK|zh_CN". Never empty; the
// first language is the default.
#pragma once

#include <string_view>
#include <vector>

#include "localisation/LocIsoCode.h"

namespace qorv {

class LocaleRegistry {
 public:
  static constexpr const char* LOCALE_REGISTRY_FILE = "LocaleRegistry.txt";
  static constexpr const char* LOCALE_REGISTRY_PATH = "Assets/Resources/LocaleRegistry.txt";
  static constexpr const char* LOCALE_REGISTRY_FILE_SEP = ",";

  LocaleRegistry() : m_list{LocIsoCode::English} {}
  static LocaleRegistry FromFile();
  static LocaleRegistry FromList(std::string_view a_cultureCodes);
  static LocaleRegistry FromList(std::vector<LocIsoCode> a_list);

  const LocIsoCode& DefaultEntry() const { return m_list.front(); }
  // Return null if there is no such language.
  const LocIsoCode* FindByCultureCode(std::string_view a_code) const;
  const LocIsoCode* FindByIsoCode(std::string_view a_code) const;
  auto begin() const { return m_list.begin(); }
  auto end() const { return m_list.end(); }

 private:
  std::vector<LocIsoCode> m_list;
};

}  // namespace qorv
