// A language code in all forms in use: "zh_TW" in the game, "zh-TW" for number formats and files, and shorter forms for
// some services.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace qorv {

enum class SystemLanguage;

class LocIsoCode {
 public:
  static constexpr const char* ISO_LIST_DELIM = ",";
  static constexpr const char* ALT_ISO_CODE_DELIM = "|";
  static constexpr const char* QV_LANG_CODE_DELIM = "_";
  static constexpr const char* CULTURE_LANG_CODE_DELIM = "-";

  static const LocIsoCode English;
  static const std::vector<LocIsoCode> SupportedLocales;

  explicit LocIsoCode(std::string_view a_isoCode);  // spaces are removed

  const std::string& QVIsoCode() const { return m_qvIsoCode; }
  const std::string& CultureCode() const { return m_cultureCode; }  // "zh-HK" for "zh_CN", else the code with a hyphen
  const std::string& GoogleIsoCode() const { return m_googleIsoCode; }
  const std::string& LanguageCode() const { return m_languageCode; }
  const std::string& ToString() const { return m_qvIsoCode; }

  static LocIsoCode FromQVIsoCode(std::string_view a_code) { return LocIsoCode(a_code); }
  static std::vector<LocIsoCode> FromQVIsoCodeList(std::string_view a_list);  // comma-separated
  static std::vector<LocIsoCode> FromQVIsoCodeList(const std::vector<std::string>& a_codes);
  // Accepts "fr-FR", or "zh-HK|zh_CN" if the code of the game differs.
  static LocIsoCode FromCultureCode(std::string_view a_code);
  static std::vector<LocIsoCode> FromCultureCodeList(std::string_view a_list);
  // Returns a_default for English and for unsupported languages.
  static LocIsoCode FromSystemLanguage(SystemLanguage a_language, const LocIsoCode& a_default = English);

  bool operator==(const LocIsoCode& a_other) const { return m_qvIsoCode == a_other.m_qvIsoCode; }
  bool operator==(std::string_view a_qvIsoCode) const { return m_qvIsoCode == a_qvIsoCode; }

 private:
  std::string m_qvIsoCode;
  std::string m_cultureCode;
  std::string m_googleIsoCode;
  std::string m_languageCode;
};

}  // namespace qorv

template <>
struct std::hash<qorv::LocIsoCode> {
  size_t operator()(const qorv::LocIsoCode& a_code) const noexcept {
    return std::hash<std::string>()(a_code.QVIsoCode());
  }
};
