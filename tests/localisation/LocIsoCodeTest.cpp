#include "localisation/LocIsoCode.h"

#include <gmock/gmock.h>

#include "engine/device/Device.h"
#include "localisation/LocaleRegistry.h"
#include "localisation/QVLocale.h"

namespace qorv {
namespace {

using testing::ElementsAre;

TEST(LocIsoCode, ConvertsToAllForms) {
  std::string forms;
  for (const char* code : {"zh_CN", "zh_TW", " fr _FR"}) {
    const LocIsoCode locale(code);
    forms += locale.CultureCode() + " " + locale.GoogleIsoCode() + " " + locale.LanguageCode() + ";";
  }
  EXPECT_EQ(forms, "zh-HK zh-CN zh;zh-TW zh-TW zh;fr-FR fr fr;");
  EXPECT_EQ(LocIsoCode::FromSystemLanguage(SystemLanguage::Chinese), "zh_CN");
  EXPECT_EQ(LocIsoCode::FromSystemLanguage(SystemLanguage::English, LocIsoCode("de_DE")), "de_DE");
  EXPECT_EQ(LocIsoCode::FromSystemLanguage(SystemLanguage::Unknown), "en_US");
  for (const LocIsoCode& locale : LocIsoCode::SupportedLocales) EXPECT_TRUE(Culture::Find(locale.CultureCode()));
}

TEST(LocaleRegistry, ParsesPairsOfCodes) {
  const LocaleRegistry registry = LocaleRegistry::FromList(" en-US , zh-HK | zh_CN,fr-FR ");
  EXPECT_THAT(std::vector(registry.begin(), registry.end()),
              ElementsAre(LocIsoCode("en_US"), LocIsoCode("zh_CN"), LocIsoCode("fr_FR")));
  EXPECT_EQ(*registry.FindByCultureCode("zh-HK"), "zh_CN");
  EXPECT_FALSE(registry.FindByCultureCode("zh-CN"));
  EXPECT_EQ(LocaleRegistry::FromFile().DefaultEntry(), "en_US");
}

TEST(QVLocale, RaisesEventForEachSetLocale) {
  QVLocale& locale = QVLocale::Get();
  EXPECT_EQ(locale.Name(), "");
  std::string told;
  locale.OnLocaleChanged.Add(nullptr, [&](const Culture&, const std::string& a_code) { told += a_code + ";"; });
  EXPECT_FALSE(locale.SetLocale(LocIsoCode("xx_XX")));
  EXPECT_TRUE(locale.SetLocale(LocIsoCode("de_DE")));
  EXPECT_TRUE(locale.SetLocale(LocIsoCode("de_DE")));
  EXPECT_EQ(told, "de_DE;de_DE;");
  EXPECT_EQ(locale.GroupSeparator(), ".");
  EXPECT_EQ(Culture::Current().name, "de-DE");
}

}  // namespace
}  // namespace qorv
