#include <gmock/gmock.h>

#include "client/sound/AudioManager.h"
#include "engine/ports/NotificationPort.h"
#include "engine/screen/Input.h"
#include "engine/screen/Label.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/SizeHint.h"
#include "engine/screen/Slider.h"
#include "engine/sound/SoundMixer.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "localisation/LocalizationText.h"
#include "tests/support/TestScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/options/CreditsUI.h"
#include "ui/options/OptionsView.h"
#include "ui/options/QorvCreditsManager.h"

namespace qorv {
namespace {

TEST(Options, StoresOnlyChangedValues) {
  TestGame game;
  ASSERT_FALSE(SoundSettings::MusicVolume());
  AudioManager::Instance();
  SoundMixer::SetMusicVolume(0.4f);
  const TestScreen options = game.Open("OptionsView");
  game.Settle();
  auto* volume = options.Find("Music/Volume")->Get<Slider>();
  EXPECT_FLOAT_EQ(volume->Value(), 0.4f);
  EXPECT_FALSE(SoundSettings::MusicVolume());
  volume->SetValue(0.6f);
  EXPECT_FLOAT_EQ(SoundSettings::MusicVolume().value_or(0), 0.6f);
  options.Get<OptionsView>()->OnCloseClicked();
  game.Settle();
  EXPECT_THAT(Files::Read(Folders::Files() + "/Preferences"), testing::HasSubstr("Mixer.MusicVolume\t0.6"));
}

TEST(Options, OffersRemindersOnlyIfDesktopShowsThem) {
  TestGame game;
  const TestScreen before = game.Open("OptionsView");
  EXPECT_FALSE(before.IsShown("Reminders"));
  DestroyNow(before.Top());
  const NotificationPort::Installation shown(NotificationPort::None());
  EXPECT_TRUE(game.Open("OptionsView").IsShown("Reminders"));
}

TEST(Options, ShowsRemainingTimeOfLinkCode) {
  TestGame game;
  const TestScreen canvas(&game.Canvas());
  const TestScreen options = game.Open("OptionsView");
  game.Settle();
  options.Get<OptionsView>()->ShowLinkCode("ABC", {});
  EXPECT_FALSE(canvas.IsShown("CodeText"));
  auto* fault = canvas.Get<QorvPlatformMessageBox>();
  ASSERT_TRUE(fault);
  fault->ForceCloseUI();
  TestClock::Frames(4);

  options.Get<OptionsView>()->ShowLinkCode("ABC", TimeSpan::FromSeconds(90));
  TestClock::Frames(1);
  EXPECT_EQ(canvas.Text("CodeText"), "ABC");
  const std::string first = canvas.Text("TimeRemainingText");
  EXPECT_NE(first, "");
  TestClock::Frames(40, 1);
  const std::string later = canvas.Text("TimeRemainingText");
  EXPECT_NE(later, first);
  DestroyNow(options.Top());
  TestClock::Frames(40, 1);
  EXPECT_EQ(canvas.Text("TimeRemainingText"), later);
}

Ref<LocalizationText> CreditsText(const char* a_key) {
  return New<LocalizationText>(QorvCreditsManager::LOC_TABLE, a_key);
}

TEST(Credits, CreatesLinesOnce) {
  TestGame game;
  const auto section = New<QorvCreditsSectionTemplate>();
  section->SectionTitleText = CreditsText("Game");
  for (const char* name : {"Founders", "TypeName"}) {
    const auto lead = New<QorvCreditsEntryTemplate>();
    lead->CreditsText = CreditsText(name);
    section->m_leads.push_back(lead);
  }
  New<QorvCreditsManager>()->Manifest->m_sectionData = {section};
  const TestScreen credits = game.Open("CreditsUI");
  auto* view = credits.Find("View")->Get<ScreenRect>();
  view->SetSize(Axis::Vertical, 476);
  for (int i = 0; i < 2; ++i) credits.Get<CreditsUI>()->Init();
  std::vector<std::string> lines;
  for (const Label* line : credits.Find("Lines")->GetAllInChildren<Label>()) lines.push_back(line->Text());
  EXPECT_THAT(lines, testing::ElementsAre("<size=48>Made by</size>\n", "The founders of the town", "Open Sans\n"));
  EXPECT_FLOAT_EQ(credits.Find("Top")->Get<SizeHint>()->PreferredHeight(), 491);
  EXPECT_FLOAT_EQ(credits.Find("Bottom")->Get<SizeHint>()->PreferredHeight(), 100);
}

TEST(Credits, ScrollAgainAfterTouch) {
  TestGame game;
  const TestScreen credits = game.Open("CreditsUI");
  credits.Get<CreditsUI>()->Init();
  TestClock::Frames(20);
  const ScreenRect& lines = *credits.Find("Content")->Get<ScreenRect>();
  const auto isMoving = [&] {
    const float before = lines.At().y;
    TestClock::Frames(2);
    return lines.At().y > before;
  };
  EXPECT_TRUE(isMoving());
  const auto corners = credits.Find("View")->Get<ScreenRect>()->Corners();
  const Vector2 middle = ((corners[0] + corners[2]) * 0.5f).XY();
  Input::FingerDown(1, middle);
  EXPECT_FALSE(isMoving());
  Input::FingerUp(1, middle);
  TestClock::Frames(1);
  EXPECT_TRUE(isMoving());
}

}  // namespace
}  // namespace qorv
