#include <gtest/gtest.h>

#include <map>

#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "platform/ports/LocalizedTextPort.h"
#include "platform/scene/GameObject_Extension.h"
#include "platform/scene/MaskableGraphic_Extension.h"

namespace qorv {

// Minimal replacements for the classes of the localisation.
class LocalizationText final : public Object {
 public:
  explicit LocalizationText(std::string a_text) : text(std::move(a_text)) {}
  std::string text;
};
class MadlibBlock final : public Object {
 public:
  // Sorted by token, so the formatted text has a fixed order: NUM comes before TEXT whichever was
  // added first.
  std::map<std::string, std::string> args;
};

class LocalizedLabel final : public Label, public ILocalizedText {
  QORV_TYPE(LocalizedLabel, Label)
 public:
  LocalizationText* GetLocalizationText() const override { return m_caption.Get(); }
  void SetLocalizationText(LocalizationText* a_text) override { m_caption = a_text; }
  MadlibBlock* MadLibs() const override { return m_madLibs.Get(); }
  void SetMadLibs(MadlibBlock* a_madLibs) override { m_madLibs = a_madLibs; }
  bool ForceUpper() const override { return false; }
  void SetForceUpper(bool) override {}
  bool ForceLower() const override { return false; }
  void SetForceLower(bool) override {}
  // Needs an installed port and a caption, because both the port and m_caption are used without a
  // check. Set the caption before refreshing.
  void RefreshText() override { SetText(LocalizedTextPort::Get().GetStringWithFormat(*m_caption, *m_madLibs)); }

 private:
  Ref<LocalizationText> m_caption;
  // Starts as an empty block and not as null, so that text can be formatted before any arguments
  // are set.
  Ref<MadlibBlock> m_madLibs = New<MadlibBlock>();
};
QORV_DESCRIBE(LocalizedLabel) {}

namespace {

class Localisation final : public LocalizedTextPort {
 public:
  std::string Text(LocalizationText& a_text) override { return a_text.text; }
  std::string GetStringWithFormat(LocalizationText& a_text, MadlibBlock& a_args) override {
    std::string text = a_text.text;
    // With the caption Gold and NUM set to 5 this gives "Gold NUM=5"; without arguments the
    // caption stays as it is.
    for (const auto& [token, value] : a_args.args) text += " " + token + "=" + value;
    return text;
  }
  bool Empty(const MadlibBlock& a_args) override { return a_args.args.empty(); }
  void AddArg(MadlibBlock& a_args, const std::string& a_token, const Value& a_value) override {
    // Replaces an earlier value of the same token and stores the text form, so 2.5f becomes "2.5".
    a_args.args[a_token] = a_value.ToText();
  }
};

struct LocalizedTexts : testing::Test {
  // The fixture does not install it; a test that needs the port does so at the moment it chooses.
  Localisation localisation;
  Ref<LocalizationText> caption = New<LocalizationText>("Gold");
  Ref<MadlibBlock> args = New<MadlibBlock>();
  SceneObject* screen = SceneObject::New("screen");
};

TEST_F(LocalizedTexts, SetsTextOfPlainLabels) {
  auto* label = screen->Add<Label>();
  label->SetText("before");
  MaskableGraphic_Extension::SetText(label, caption.Get());
  EXPECT_EQ(label->Text(), "before");  // no localisation is installed yet
  const LocalizedTextPort::Installation installed(localisation);
  MaskableGraphic_Extension::SetText(label, caption.Get(), args.Get());
  EXPECT_EQ(label->Text(), "Gold");
  args->args["NUM"] = "5";
  MaskableGraphic_Extension::SetText(label, caption.Get(), args.Get());
  EXPECT_EQ(label->Text(), "Gold NUM=5");
  // A plain label keeps no caption or arguments to format again, so this has no effect, even with
  // a refresh requested.
  MaskableGraphic_Extension::SetMadlibArgs(label, "NUM", 6, true);
  EXPECT_EQ(label->Text(), "Gold NUM=5");
  // A null caption clears the label instead of leaving the old text.
  MaskableGraphic_Extension::SetText(label, nullptr);
  EXPECT_EQ(label->Text(), "");
  // A null widget and a widget without text are both accepted; the test only requires that these
  // calls return.
  MaskableGraphic_Extension::SetText(nullptr, caption.Get());
  MaskableGraphic_Extension::SetText(SceneObject::New("picture")->Add<Picture>(), caption.Get());
}

TEST_F(LocalizedTexts, KeepsArgumentsOfLocalisedWidgets) {
  const LocalizedTextPort::Installation installed(localisation);
  auto* label = screen->Add<LocalizedLabel>();
  args->args["NUM"] = "5";
  MaskableGraphic_Extension::SetText(label, caption.Get(), args.Get());
  EXPECT_EQ(label->Text(), "Gold NUM=5");
  // Without an argument block the widget keeps the one it has, so NUM=5 carries over to the new
  // caption.
  MaskableGraphic_Extension::SetText(label, New<LocalizationText>("Food").Get());
  EXPECT_EQ(label->Text(), "Food NUM=5");
  // The last parameter decides about the refresh. With false the new value is stored but not
  // shown; the next call refreshes and reveals both changes.
  MaskableGraphic_Extension::SetMadlibArgs(label, "NUM", 2.5f, false);
  EXPECT_EQ(label->Text(), "Food NUM=5");
  MaskableGraphic_Extension::SetMadlibArgs(label, "TEXT", "Bob", true);
  EXPECT_EQ(label->Text(), "Food NUM=2.5 TEXT=Bob");
}

TEST_F(LocalizedTexts, SetsLabelsAndPicturesByName) {
  SceneObject* child = SceneObject::New("Title", screen);
  // Lookup by name has to find inactive children as well.
  child->SetActive(false);
  auto* label = child->Add<Label>();
  GameObject_Extension::SetLabelText(screen, "Title", "Hello");
  EXPECT_EQ(label->Text(), "Hello");
  auto* picture = SceneObject::New("Icon", screen)->Add<Picture>();
  picture->SetSprite(New<Sprite>());
  // Passing null removes the current picture, which is why one is set first.
  GameObject_Extension::SetImage(screen, "Icon", nullptr);
  EXPECT_FALSE(picture->GetSprite());
}

}  // namespace
}  // namespace qorv
