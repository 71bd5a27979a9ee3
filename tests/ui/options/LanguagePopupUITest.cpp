#include "ui/options/LanguagePopupUI.h"

#include <gtest/gtest.h>

#include "localisation/ports/LocalePort.h"
#include "tests/support/TestScreens.h"

namespace qorv {
namespace {

struct Locales final : LocalePort {
  const Installation installed{*this};
  std::string CurrentCode() const override { return code; }
  bool SetLocalePreference(const std::string& a_code) override {
    code = a_code;
    return true;
  }
  std::string code = "en_US";
};

TEST(LanguagePopup, SelectsLanguage) {
  Locales locales;
  TestGame game;
  const TestScreen options = game.Open("OptionsView");
  game.Settle();
  options.Press("Language/Pick");
  game.Settle();
  const Ref<LanguagePopupUI> popup = options.Get<LanguagePopupUI>();
  ASSERT_TRUE(popup);                        // showing the current language must not close the popup
  options.Find("List/fr")->SetActive(true);  // hidden unless the content has texts for this language
  game.Settle();
  options.Press("List/fr");
  TestClock::Frames(1);
  EXPECT_EQ(locales.code, "fr_FR");
  EXPECT_FALSE(popup);
}

TEST(LanguagePopup, ClosesIfCurrentLanguageIsSelected) {
  Locales locales;
  TestGame game;
  const TestScreen options = game.Open("OptionsView");
  game.Settle();
  options.Press("Language/Pick");
  game.Settle();
  const Ref<LanguagePopupUI> popup = options.Get<LanguagePopupUI>();
  options.Press("List/en");
  TestClock::Frames(1);
  EXPECT_EQ(locales.code, "en_US");
  EXPECT_FALSE(popup);
}

}  // namespace
}  // namespace qorv
