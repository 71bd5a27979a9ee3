#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "engine/device/Device.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Display.h"
#include "engine/screen/Picture.h"
#include "engine/screen/PointerEvents.h"
#include "engine/screen/text/MarkUp.h"
#include "foundation/text/Culture.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedHyperlinkText.h"
#include "localisation/MadlibBlock.h"
#include "localisation/MaskableGraphic_Extension.h"
#include "localisation/QVLocale.h"
#include "localisation/STKey.h"
#include "localisation/StringTable.h"
#include "localisation/TemplateParser.h"
#include "serialization/ports/AssetPort.h"

namespace qorv {
namespace {

struct Texts : testing::Test, AssetPort {
  Texts() { SetLanguage("en-US"); }
  ~Texts() override { SetLanguage(""); }
  static void SetLanguage(std::string_view a_name) {
    Culture::SetCurrent(*Culture::Find(a_name));
    QVLocale::OnTextsChanged.Raise();
    StringTable::Get().Clear();
  }
  int GetTIDFromObject(const EngineObject&) override { return 0; }
  int FindIDByObjectName(const std::string&) override { return 0; }
  Ref<EngineObject> LoadAsset(int) override { return nullptr; }
  std::optional<std::string> LoadText(const std::string& a_path) override {
    ++reads;
    const auto found = files.find(a_path);
    return found == files.end() ? std::nullopt : std::optional(found->second);
  }
  bool BundlesEnabled() override { return false; }

  template <class T>
  std::string With(const std::string& a_text, const T& a_n, const std::string& a_name = "Ann[f]") {
    MadlibBlock block;
    block.AddArg("N", a_n);
    block.AddArg("NAME", a_name);
    return StringTable::Get().FormatString(a_text, block);
  }

  std::map<std::string, std::string> files;
  int reads = 0;
  TestClock clock;
  const AssetPort::Installation assetPort{*this};
};

TEST_F(Texts, ChoosesOptionsByNumberAndGender) {
  const std::string text = "$NAME$ opened %t$N$ {safe[1]|safes} with {his[m]|her[f]|their} key";
  EXPECT_EQ(With(text, 1200), "Ann opened 1,200 safes with her key");
  EXPECT_EQ(With(text, 1), "Ann opened 1 safe with their key");  // the last argument determines the options
  EXPECT_EQ(With("#2:$NAME$ opened %t$N$ {safe[1]|safes} with #2:{his[m]|her[f]|their} key", 1),
            "Ann opened 1 safe with her key");
  SetLanguage("de-DE");
  EXPECT_EQ(With(text, 1200), "Ann opened 1.200 safes with her key");
}

TEST_F(Texts, LimitsLengthOfRecursiveNames) {
  for (const std::string part : {"$NAME$", "\\$0\\$", "{$NAME$}"}) {
    std::string name;
    while (name.size() < 1000) name += part;
    EXPECT_LT(With("{x}$NAME$", 1, name).size(), 100'000u) << part;
  }
  EXPECT_EQ(With("$NAME$", 1, std::string(50'000, 'x')).size(), 50'000u);
}

// Otherwise a player could imitate another player's name in texts that mention him.
TEST_F(Texts, ShowsPlayerNamesUnchanged) {
  for (const std::string name :
       {"Ann[f]", "Ann{x[f]|}", "$N$", "#2:$N$", "50%t$N$", "A\\nB\\", "\\$0\\$", "{a|b} & {c}"}) {
    std::string shown = With("Block $NAME$? {Sir[m]|Madam[f]|Fox}", 7, EscapeTags(name));
    for (size_t at; (at = shown.find("\ufeff")) != shown.npos;) shown.erase(at, 3);
    EXPECT_EQ(shown, "Block " + name + "? Fox");
  }
}

TEST_F(Texts, EvaluatesMarkUp) {
  const struct {
    const char* text;
    Value n;
    const char* shown;
  } cases[] = {
      {"Hello $WHO$!", 0, "Hello WHO!"},
      {"$N$ {a[1-]|b[-]|c}", -1, "-1 a"},
      {"$N$ {a[1-]|b[-]|c}", -4, "-4 b"},
      {"$N$ {a[1]|b[!1]|c}", 5, "5 b"},
      {"$N$ {a[1]|b[1]}", 1, "1 b"},
      {"$N$ {a[m1]|b}", 1, "1 b"},
      {"A {x[1]} B", 5, "A B"},
      {"\\$NUM\\$ is $N$", 2, "$NUM$ is 2"},
      {"Gain: $N$ {point[1]|points} {(lost)[-]|}", 3, "Gain: 3 points"},
      {"Gain: $N$ {point[1]|points} {(lost)[-]|}", -1, "Gain: -1 point (lost)"},
      {"a\\x b", 0, "a"},
      {"%t abc", 0, "abc"},
      {"$N$ says hi", "{Sir[m]|Madam[f]} $NAME$", "Madam Ann says hi"},
      {"#2:$N$ {a[1]|b} #2:{c[1]|d}", "$NAME$!", "Ann! b d"},
      {"\u3000$N$\u00A0", "50% off", "50% off"},
      {"%t$N$", int64_t{1234567}, "1,234,567"},
      {"%+t$N$", 1234567, "+1234567"},
      {"{+[!-]|}%tz$N$", 1200, "+1,200"},
      {"{+[!-]|}%tz$N$", 1, "+1"},
      {"{+[!-]|}%tz$N$", -0.5f, "-0.5"},
      {"%05$N$", 42, "00042"},
      {"%05$N$", -42, "00-42"},
      {"%-05$N$", 42, "42"},
      {"%a$N$", -5, "5"},
      {"$N$", 3.14159, "3.14"},
      {"%+.2$N$", 1.5, "+1.50"},
      {"%z$N$", 2.5f, "2.5"},
      {"%z$N$", 2.0, "2"},
      {"%z.0$N$", 100.0, "100"},
      {"$N$", "a[x][y]", "a[x]"},
  };
  for (const auto& [text, n, shown] : cases) EXPECT_EQ(With(text, n), shown) << text;
  EXPECT_LE(With("$N$", "%0999999999$NAME$ %0999999999.99999999999$WIDE$").size(), 300u);
  EXPECT_EQ(With("%0999999999$N$", 7).size(), 255u);
  EXPECT_EQ(With("#99999999999:$N$ #99999999999:{a[1]|b}", 1), "1 a");
}

TEST_F(Texts, ReportsSyntaxErrors) {
  const struct {
    const char* text;
    const char* message;
    int line, col, pos;
  } cases[] = {
      {"", "Unexpected token 'EOF' found.", 1, 0, 0},
      {"a\nb\\x", "Unexpected token 'x' found. Expected TAGS", 2, 3, 4},
      {"{a", "Unexpected token 'EOF' found. Expected OPTION_BLOCK_END", 1, 0, 2},
      {"#1:text", "Unexpected token 't' found.", 1, 4, 3},
      {"{a {b[1]|c}[1]|d}", "Unexpected token '{' found. Expected OPTION_BLOCK_END", 1, 4, 3},
      {"a\\\nb", "Unexpected token '' found. Expected TAGS", 1, 0, 2},
  };
  for (const auto& [text, message, line, col, pos] : cases) {
    const TemplateParsing::ParseTree tree = TemplateParsing::Parser().Parse(text);
    ASSERT_FALSE(tree.Errors.empty()) << text;
    EXPECT_EQ(tree.Errors[0].message, message);
    EXPECT_EQ(tree.Errors[0].line, line);
    EXPECT_EQ(tree.Errors[0].col, col);
    EXPECT_EQ(tree.Errors[0].pos, pos);
  }
  EXPECT_EQ(TemplateParsing::Parser().Parse("ab").PrintTree(),
            "ParseTree\n  Start\n    Top\n      BasicText\n        NOT_TAGS 'ab'\n    EOF ''\n");
}

TEST_F(Texts, ReusesArgumentsOfSameType) {
  MadlibBlock block;
  block.AddArg("N", 1);
  const Ref<MadlibArg> first = block.ArgumentList()[0];
  block.AddArg("N", 2);
  EXPECT_EQ(block.ArgumentList()[0], first);
  EXPECT_EQ(first->Format("", -1, 2), "2");
  block.AddArg("N", int64_t{2});
  EXPECT_NE(block.ArgumentList()[0], first);
  EXPECT_EQ(block.ArgumentList().size(), 1u);
}

TEST_F(Texts, UpdatesTextWhenLanguageChanges) {
  LocalizationText title("Global_Title");
  EXPECT_EQ(title.Text(), "**Global_Title");
  EXPECT_EQ(title.Text(), "**Global_Title");
  EXPECT_EQ(reads, 1);
  files["Strings/Global.txt"] = "Title\r\nHello\\nthere\r\nTitle\r\nagain\r\n";
  StringTable::Get().Clear();
  EXPECT_EQ(title.Text(), "Hello\nthere");
  EXPECT_EQ(LocalizationText("Global", "None").Text(), "*Global_None");
  EXPECT_EQ(LocalizationText().Text(), "??NO_LOCALIZATION_KEY??");
  files["Strings/Global.txt"] = "Title\nBonjour";
  SetLanguage("fr-FR");
  EXPECT_EQ(title.Text(), "Bonjour");
}

TEST_F(Texts, KeepsSectionsUntilReleased) {
  StringTable& table = StringTable::Get();
  files["Strings/Shop.txt"] = "Title\nShop";
  std::string calls;
  const auto note = [&](const std::string& a_name, bool a_isLoaded) { calls += a_name + (a_isLoaded ? "+" : "-"); };
  table.LoadStringSection("Shop", note);
  table.LoadStringSection("Shop");
  table.LoadStringSection("None", note);
  EXPECT_EQ(calls, "");
  TestClock::Frames(3);
  EXPECT_EQ(calls, "Shop+None-");
  EXPECT_EQ(reads, 2);
  table.LoadStringSection("Shop", note);
  EXPECT_EQ(calls, "Shop+None-Shop+");
  EXPECT_EQ(table.GetSection("Shop")->Count(), 3);
  for (int i = 0; i < 3; ++i) EXPECT_TRUE(table.ReleaseStringSection("Shop"));
  EXPECT_FALSE(table.ReleaseStringSection("Shop"));
}

TEST_F(Texts, SplitsKeysAtFirstUnderscore) {
  EXPECT_EQ(STKey("Global_Title_Long").Key(), "Title_Long");
  EXPECT_EQ(STKey("Title").Section(), "");
  EXPECT_EQ(STKey("", "Title").Name(), "_");
  EXPECT_TRUE(STKey("A_b").Equals(STKey("A", "b")));
}

TEST_F(Texts, UpdatesLabelsWhenLanguageChanges) {
  files["Strings/Global.txt"] = "Title\nHello\\nthere";
  auto* label = SceneObject::New("Label")->Add<LocalizedText>();
  label->SetLocalizationText(New<LocalizationText>("Global_Title").Get());
  label->SetForceUpper(true);
  label->SetForceLower(true);
  auto* name = SceneObject::New("Name")->Add<LocalizedText>();
  name->SetText("Bob");
  TestClock::Frames(1);
  EXPECT_EQ(label->Text(), "HELLO\nTHERE");
  files["Strings/Global.txt"] = "Title\nDéjà";
  SetLanguage("fr-FR");
  EXPECT_EQ(label->Text(), "DÉJÀ");
  EXPECT_EQ(name->Text(), "Bob");  // has no localised text
  DestroyNow(&name->Owner());
  DestroyNow(&label->Owner());
}

TEST_F(Texts, SetsTextOfPlainLabels) {
  files["Strings/Global.txt"] = "Gold\n$NUM$ gold";
  const auto caption = New<LocalizationText>("Global_Gold");
  const auto args = New<MadlibBlock>();
  auto* label = SceneObject::New("Label")->Add<Label>();
  MaskableGraphic_Extension::SetText(label, caption.Get(), args.Get());
  EXPECT_EQ(label->Text(), "$NUM$ gold");
  args->AddArg("NUM", 5);
  MaskableGraphic_Extension::SetText(label, caption.Get(), args.Get());
  EXPECT_EQ(label->Text(), "5 gold");
  MaskableGraphic_Extension::SetMadlibArgs(label, "NUM", 6, true);
  EXPECT_EQ(label->Text(), "5 gold");
  MaskableGraphic_Extension::SetText(label, nullptr);
  EXPECT_EQ(label->Text(), "");
  MaskableGraphic_Extension::SetText(nullptr, caption.Get());
  MaskableGraphic_Extension::SetText(SceneObject::New("picture")->Add<Picture>(), caption.Get());
}

TEST_F(Texts, KeepsArgumentsOfLocalisedWidgets) {
  files["Strings/Global.txt"] = "Gold\n$NUM$ gold\nFood\n$NUM$ food for $NAME$";
  const auto args = New<MadlibBlock>();
  args->AddArg("NUM", 5);
  auto* label = SceneObject::New("Label")->Add<LocalizedText>();
  MaskableGraphic_Extension::SetText(label, New<LocalizationText>("Global_Gold").Get(), args.Get());
  EXPECT_EQ(label->Text(), "5 gold");
  MaskableGraphic_Extension::SetText(label, New<LocalizationText>("Global_Food").Get());
  EXPECT_EQ(label->Text(), "5 food for NAME");
  MaskableGraphic_Extension::SetMadlibArgs(label, "NUM", 2.5f, false);
  EXPECT_EQ(label->Text(), "5 food for NAME");
  MaskableGraphic_Extension::SetMadlibArgs(label, "NAME", "Bob", true);
  EXPECT_EQ(label->Text(), "2.50 food for Bob");
}

TEST_F(Texts, FormatsSmallCapitals) {
  EXPECT_EQ(LocalizedTextPlus::ToSmallCaps("hello world", 60, 50, true),
            "<SIZE=50><SIZE=60>H</SIZE>ELLO <SIZE=60>W</SIZE>ORLD</SIZE>");
  EXPECT_EQ(LocalizedTextPlus::ToSmallCaps("été ", 60, 50, true), "<SIZE=50><SIZE=60>É</SIZE>TÉ </SIZE>");
  EXPECT_EQ(LocalizedTextPlus::ToSmallCaps("", 60, 50, true), "");
}

TEST_F(Texts, OpensLinksOnlyAtTheirWords) {
  Display::SetSize(1000, 1000);
  auto* canvas = SceneObject::New("Canvas")->Add<Canvas>();
  auto* text = SceneObject::New("Text", &canvas->Owner())->Add<LocalizedHyperlinkText>();
  text->SetText("Read our <a href=\"https://x.example/p\">Privacy Policy</a> now");
  text->Place().SetSizeDelta({900, 100});
  EXPECT_EQ(text->Text(), "Read our Privacy Policy now");
  const std::string url = "https://x.example/p";
  ASSERT_EQ(text->CharsIdForClass().at(url), (std::vector<LocalizedHyperlinkText::CharRange>{{9, 22}}));
  TestClock::Frames(2);
  ASSERT_EQ(text->AreaForClass().at(url)[0].size(), 1u);
  auto* button = text->Owner().FindChild(url)->Get<LocalizedHyperlinkTextButton>();
  EXPECT_EQ(button->Owner().Rect()->Width(), 900);  // otherwise, taps outside of it do not reach the link
  const Vector2 local = text->AreaForClass().at(url)[0][0].Center();
  const Vector3 at = text->Owner().PointToWorld({local.x, local.y, 0});
  EXPECT_TRUE(button->TakesHit({at.x, at.y}, nullptr));
  EXPECT_FALSE(button->TakesHit({at.x + 400, at.y}, nullptr));
  Pointers::Select(&button->Owner());
  PointerData tap;
  tap.selected = &button->Owner();
  text->OpenUrl(tap);
  ASSERT_FALSE(Device::Actions().empty());
  EXPECT_EQ(Device::Actions().back(), (DeviceAction{DeviceAction::OpenLink, url}));
  text->SetText("none");
  EXPECT_FALSE(button->TakesHit({at.x, at.y}, nullptr));
  EXPECT_FALSE(button->Owner().Active());
  DestroyNow(&canvas->Owner());
}

TEST_F(Texts, RoundsDurationsDown) {
  const auto settings = New<LocSettings>();
  *settings->NumDaysAndHours() = LocalizationText("Global_DH");
  *settings->NumSecondsAbbreviation() = LocalizationText("Global_S");
  *settings->NumMinutesAndSeconds() = LocalizationText("Global_MS");
  files["Strings/Global.txt"] = "DH\n$NUM$d $NUM2$h\nS\n$NUM$s\nMS\n$NUM$:$NUM2$";
  EXPECT_EQ(settings->GetTimeString(TimeSpan(0, 29, 0, 0)), "1d 5h");
  EXPECT_EQ(settings->GetTimeString(-90.0f), "-30s");
  auto* label = SceneObject::New("Label")->Add<LocalizedText>();
  settings->FormatWithCombatTime(label, TimeSpan::FromSeconds(75));
  EXPECT_EQ(label->Text(), "1:15");
  settings->FormatWithTimeSpanApproximation(label, TimeSpan(), false);
  EXPECT_EQ(label->GetLocalizationText(), settings->OnlineNow());
  EXPECT_EQ(settings->GetTileCountLocText(1100.0f, true, false), settings->TilesStat());
  EXPECT_EQ(settings->GetTileCountLocText(1100.5f, true, false), settings->EverywhereStat());
  EXPECT_EQ(settings->GetNthText(10), settings->TenthText());
  EXPECT_EQ(settings->GetNthText(11), settings->Nothing());
  EXPECT_EQ(settings->Error()->Text(), "*Global_");
  DestroyNow(&label->Owner());
}

}  // namespace
}  // namespace qorv
