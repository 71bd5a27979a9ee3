#include "ui/options/LanguagePopupUI.h"

#include <gtest/gtest.h>

#include "engine/storage/Preferences.h"
#include "localisation/QVLocale.h"
#include "tests/support/TestScreens.h"

namespace qorv {
namespace {

TEST(LanguagePopup, SelectsLanguage) {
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
  EXPECT_EQ(QVLocale::Get().IsoCode(), "fr_FR");
  EXPECT_FALSE(popup);
}

TEST(LanguagePopup, SavesLanguageOfContent) {
  TestGame game;
  QVLocale::Get().SetLocale(LocIsoCode("fr_FR"));
  const TestScreen options = game.Open("OptionsView");
  game.Settle();
  options.Press("Language/Pick");
  game.Settle();
  options.Find("List/fr")->SetActive(true);
  game.Settle();
  Preferences::Delete("PreferredLocale");
  options.Press("List/en");
  TestClock::Frames(1);
  EXPECT_EQ(QVLocale::Get().IsoCode(), "en_US");
  EXPECT_EQ(Preferences::Get("PreferredLocale", ""), "en-US");
}

TEST(LanguagePopup, ClosesIfCurrentLanguageIsSelected) {
  TestGame game;
  const TestScreen options = game.Open("OptionsView");
  game.Settle();
  options.Press("Language/Pick");
  game.Settle();
  const Ref<LanguagePopupUI> popup = options.Get<LanguagePopupUI>();
  options.Press("List/en");
  TestClock::Frames(1);
  EXPECT_EQ(QVLocale::Get().IsoCode(), "en_US");
  EXPECT_FALSE(popup);
}

}  // namespace
}  // namespace qorv
