/*
 * Builds the different forms of a language code from the one with an underscore, and converts
 * lists, culture codes and system languages to such codes. The constructor derives every form at
 * once, and all the conversions end there, so the special cases for Chinese are in one place.
 */
#include "localisation/LocIsoCode.h"

#include <algorithm>

#include "engine/device/Device.h"
#include "foundation/text/String_Extension.h"

namespace qorv {
namespace {

std::string WithoutBlanks(std::string_view a_text) {
  std::string text(a_text);
  std::erase(text, ' ');
  return text;
}

std::string Replace(std::string a_text, char a_from, char a_to) {
  std::ranges::replace(a_text, a_from, a_to);
  return a_text;
}

}  // namespace

const LocIsoCode LocIsoCode::English("en_US");
const std::vector<LocIsoCode> LocIsoCode::SupportedLocales =
    FromQVIsoCodeList("en_US,es_ES,pt_BR,zh_CN,zh_TW,de_DE,fr_FR,ja_JP,ko_KR,ru_RU,it_IT");

// "pt_BR" gives the language "pt", the culture "pt-BR" and the Google code "pt". A code without an
// underscore is its own language code. The two Chinese codes keep their region in the Google code,
// as "zh" alone would not tell them apart.
LocIsoCode::LocIsoCode(std::string_view a_isoCode)
    : m_qvIsoCode(WithoutBlanks(a_isoCode)), m_languageCode(m_qvIsoCode.substr(0, m_qvIsoCode.find('_'))) {
  const std::string culture = Replace(m_qvIsoCode, '_', '-');
  m_cultureCode = m_qvIsoCode == "zh_CN" ? "zh-HK" : culture;
  m_googleIsoCode = m_qvIsoCode == "zh_CN" || m_qvIsoCode == "zh_TW" ? culture : m_languageCode;
}

std::vector<LocIsoCode> LocIsoCode::FromQVIsoCodeList(std::string_view a_list) {
  std::vector<LocIsoCode> codes;
  for (const std::string_view code : String_Extension::Split(a_list, ISO_LIST_DELIM)) codes.emplace_back(code);
  return codes;
}

std::vector<LocIsoCode> LocIsoCode::FromQVIsoCodeList(const std::vector<std::string>& a_codes) {
  std::vector<LocIsoCode> codes;
  for (const std::string& code : a_codes) codes.emplace_back(code);
  return codes;
}

LocIsoCode LocIsoCode::FromCultureCode(std::string_view a_code) {
  const std::string code = WithoutBlanks(a_code);
  // The parts are views into the local string, which must live until the result is built.
  const std::vector<std::string_view> parts = String_Extension::Split(std::string_view(code), ALT_ISO_CODE_DELIM);
  // The part behind the bar is used unchanged. A lone "zh-HK" becomes "zh_HK" and not "zh_CN", so
  // a culture code made from "zh_CN" only leads back to it with the bar.
  return LocIsoCode(parts.size() > 1 ? std::string(parts[1]) : Replace(code, '-', '_'));
}

std::vector<LocIsoCode> LocIsoCode::FromCultureCodeList(std::string_view a_list) {
  std::vector<LocIsoCode> codes;
  for (const std::string_view code : String_Extension::Split(a_list, ISO_LIST_DELIM)) {
    codes.push_back(FromCultureCode(code));
  }
  return codes;
}

LocIsoCode LocIsoCode::FromSystemLanguage(SystemLanguage a_language, const LocIsoCode& a_default) {
  switch (a_language) {
    // The system value does not tell the scripts apart here, so it always selects "zh_CN".
    case SystemLanguage::Chinese:
      return FromCultureCode("zh-CN");
    case SystemLanguage::French:
      return FromCultureCode("fr-FR");
    case SystemLanguage::German:
      return FromCultureCode("de-DE");
    case SystemLanguage::Italian:
      return FromCultureCode("it-IT");
    case SystemLanguage::Japanese:
      return FromCultureCode("ja-JP");
    case SystemLanguage::Korean:
      return FromCultureCode("ko-KR");
    case SystemLanguage::Portuguese:
      return FromCultureCode("pt-BR");
    case SystemLanguage::Russian:
      return FromCultureCode("ru-RU");
    case SystemLanguage::Spanish:
      return FromCultureCode("es-ES");
    default:
      return a_default;
  }
}

}  // namespace qorv
