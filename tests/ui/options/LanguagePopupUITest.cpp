#include "ui/options/LanguagePopupUI.h"

#include <gtest/gtest.h>

#include "engine/screen/Toggle.h"
#include "foundation/types/TypeInfo.h"
#include "localisation/ports/LocalePort.h"
#include "support/TestClock.h"

namespace qorv {
namespace {

struct Locales final : LocalePort {
  Locales() { Install(this); }
  ~Locales() override { Install(nullptr); }
  std::string CurrentCode() const override { return code; }
  bool SetLocalePreference(const std::string& a_code) override {
    code = a_code;
    return true;
  }
  std::string code = "en_US";
};

TEST(LanguagePopup, ThePlayerPicksTheLanguage) {
  Locales locales;
  SceneObject* object = SceneObject::New("Popup");
  auto* popup = object->Add<LanguagePopupUI>();
  auto* group = object->Add<ToggleSet>();
  const auto add = [&](const char* a_field) {
    auto* toggle = SceneObject::New(a_field, object)->Add<Toggle>();
    toggle->SetQuietly(false);
    toggle->SetGroup(group);
    LanguagePopupUI::StaticType().FindField(a_field)->Set(popup, Value(toggle));
    toggle->onChanged.Add(popup, &LanguagePopupUI::OnLanguageSelectionChanged);
    return toggle;
  };
  LanguagePopupUI::StaticType().FindField("m_langToggleGroup")->Set(popup, Value(group));
  Toggle* english = add("m_langToggle_en");
  Toggle* french = add("m_langToggle_fr");
  const Ref<SceneObject> shown = object;
  popup->Init(nullptr);
  TestClock::Frames(1);
  ASSERT_TRUE(shown);  // marking the present language is no choice
  EXPECT_TRUE(english->On());
  french->SetOn(true);
  EXPECT_EQ(locales.code, "fr_FR");
  TestClock::Frames(1);
  EXPECT_FALSE(shown);
}

}  // namespace
}  // namespace qorv
