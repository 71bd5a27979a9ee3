#include <gmock/gmock.h>

#include "client/input/InputManager.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Picture.h"
#include "engine/screen/Toggle.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "tests/engine/content/ContentFiles.h"
#include "tests/support/TestScreens.h"
#include "ui/options/QorvCreditsManager.h"
#include "ui/widgets/ColorPulseAnimationHelper.h"
#include "ui/widgets/EnforceLastChild.h"
#include "ui/widgets/ExtendedInput.h"
#include "ui/widgets/FlashObjectHelper.h"
#include "ui/widgets/LimitedLifetime.h"
#include "ui/widgets/PulseAnimationHelper.h"
#include "ui/widgets/QVControls.h"
#include "ui/widgets/QorvInputField.h"
#include "ui/widgets/QorvProgressBar.h"
#include "ui/widgets/TabbedUI.h"
#include "ui/widgets/TimedObject.h"
#include "ui/widgets/UIFocus.h"
#include "ui/widgets/UIOpenedTimerHelper.h"

namespace qorv {

class TestTabs final : public TabbedUI {
  QORV_TYPE(TestTabs, TabbedUI)
};
QORV_DESCRIBE(TestTabs) {}

class TestPage final : public TabPanelContents {
  QORV_TYPE(TestPage, TabPanelContents)
};
QORV_DESCRIBE(TestPage) {}

class TestOpenedTimer final : public UIOpenedTimerHelper {
  QORV_TYPE(TestOpenedTimer, UIOpenedTimerHelper)
 public:
  std::vector<int> reports;

 private:
  void SendAnalytic(int32_t a_seconds) override { reports.push_back(a_seconds); }
};
QORV_DESCRIBE(TestOpenedTimer) {}

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

template <class T>
void Set(T* a_on, const char* a_field, Value a_value) {
  T::StaticType().FindField(a_field)->Set(a_on, a_value);
}

TEST(ExtendedInputTest, DistinguishesPresses) {
  TestClock clock;
  TestClock::Frames(1);
  auto* input = SceneObject::New("Control")->Add<ExtendedInput>();
  std::string told;
  input->onShortClick.Add(nullptr, [&] { told += "short "; });
  input->onDoubleClick.Add(nullptr, [&] { told += "double "; });
  input->onLongPress.Add(nullptr, [&] { told += "long "; });
  input->onLongPressUp.Add(nullptr, [&] { told += "up "; });
  const Ref<PointerData> finger = New<PointerData>();
  const auto press = [&](int a_hundredths) {
    input->OnPointerDown(*finger);
    TestClock::Frames(a_hundredths, 0.01f);
    input->OnPointerUp(*finger);
  };
  press(10);
  TestClock::Frames(10, 0.01f);
  press(10);
  TestClock::Frames(5, 0.01f);
  press(10);
  EXPECT_EQ(told, "short double short short ");
  told.clear();
  TestClock::Frames(50, 0.01f);
  press(40);
  EXPECT_EQ(told, "long up ");
  told.clear();
  input->OnPointerDown(*finger);
  input->OnPointerExit(*finger);
  input->OnPointerUp(*finger);
  EXPECT_EQ(told, "");
}

TEST(TabsTest, ShowsOnePageAfterRepeatedInitialize) {
  TestClock clock;
  SceneObject* root = SceneObject::New("Screen");
  auto* tabs = root->Add<TestTabs>();
  std::vector<Ref<MenuPanelEntry>> entries;
  for (const char* name : {"Units", "Towers"}) {
    SceneObject* tab = SceneObject::New(name, root);
    tab->Add<Toggle>()->SetQuietly(false);
    tab->Add<TabPanelTab>();
    Set(tab->Get<TabPanelTab>(), "m_toggle", Value(tab->Get<Toggle>()));
    tab->Get<Toggle>()->onChanged.Add(nullptr, [tab](bool) { tab->Get<TabPanelTab>()->HandleTabClicked(); });
    entries.push_back(New<MenuPanelEntry>());
    Set(entries.back().Get(), "m_menuName", Value(name));
    Set(entries.back().Get(), "m_menuTab", Value(tab->Get<TabPanelTab>()));
    Set(entries.back().Get(), "m_menuContents", Value(SceneObject::New("Page", root)->Add<TestPage>()));
  }
  Set(tabs, "m_menuPanelEntries", Value(entries));
  const auto shown = [&] {
    std::string names;
    for (const Ref<MenuPanelEntry>& entry : entries) {
      if (entry->Contents()->Owner().Active()) names += entry->Name();
    }
    return names;
  };
  for (int i = 0; i < 2; ++i) {
    tabs->Initialize("Towers");
    EXPECT_EQ(shown(), "Towers");
  }
  entries[0]->Tab()->Get<Toggle>()->SetOn(true);
  EXPECT_EQ(shown(), "Units");
  EXPECT_FALSE(entries[1]->Tab()->Get<Toggle>()->On());
  tabs->Initialize("Nothing");
  EXPECT_EQ(shown(), "Units");
  EXPECT_FALSE(tabs->GetTabWithID(""));
  EXPECT_EQ(tabs->GetTabWithID("Towers"), entries[1]->Tab());
}

TEST(ProgressBarTest, ShowsCurrentAndTotal) {
  TestGame game;
  const TestScreen screen = game.OpenTree(R"({
    "rect": {"size": [100, 20]},
    "parts": [{"type": "QorvProgressBar", "m_bar": "#Bar/QVImage", "m_pulseGO": "#Pulse/QVImage",
               "m_text": "#Text/LocalizedText", "m_showPulseWhenFull": true, "m_fullColor": [0, 1, 0, 1]}],
    "children": [
      {"name": "Bar", "parts": [{"type": "QVImage"}]},
      {"name": "Pulse", "parts": [{"type": "QVImage"}]},
      {"name": "Text", "parts": [{"type": "LocalizedText"}]} ]})");
  auto* bar = screen.Get<QorvProgressBar>();
  bar->UpdateProgressBar(5, 10, true);
  EXPECT_EQ(screen.Text("Text"), "5 / 10");
  EXPECT_FLOAT_EQ(bar->fillAmount(), 0.5f);
  EXPECT_FALSE(screen.IsShown("Pulse"));
  bar->IncrementProgressBarBy(5, false);
  EXPECT_TRUE(bar->isFull() && screen.IsShown("Pulse"));
  EXPECT_EQ(screen.Get<QVImage>()->GetColor(), Color(0, 1, 0, 1));
  bar->UpdateProgressBar(0, 0, false);
  EXPECT_EQ(bar->fillAmount(), 0);
  bar->UpdateProgressBar(3, 0, false);
  EXPECT_EQ(bar->fillAmount(), 1);
}

TEST(PulsesTest, AlternateBetweenStartAndEnd) {
  TestClock clock;
  SceneObject* object = SceneObject::New("Object");
  object->SetActive(false);
  auto* picture = object->Add<Picture>();
  auto* scale = object->Add<PulseAnimationHelper>();
  Set(scale, "m_endScale", Value(2.0f));
  Set(scale, "m_totalPulseTime", Value(1.0f));
  Set(scale, "m_pulseYScale", Value(false));
  auto* color = object->Add<ColorPulseAnimationHelper>();
  Set(color, "m_image", Value(picture));
  Set(color, "m_endColor", Value(Color(1, 0, 0, 0)));
  Set(color, "m_totalPulseTime", Value(1.0f));
  Set(color, "m_onlyPulseOnce", Value(true));
  auto* group = object->Add<FadeGroup>();
  Set(object->Add<FlashObjectHelper>(), "m_canvasGroup", Value(group));
  Set(object->Get<FlashObjectHelper>(), "m_fadeTime", Value(1.0f));
  object->SetActive(true);
  TestClock::Frames(2);
  EXPECT_NEAR(object->LocalScale().x, 1.5f, 0.3f);
  EXPECT_EQ(object->LocalScale().y, 1);
  TestClock::Frames(2);
  EXPECT_EQ(object->LocalScale().x, 2);
  EXPECT_EQ(picture->GetColor(), Color(1, 0, 0, 1));
  scale->EnablePulse(false);
  EXPECT_EQ(object->LocalScale().x, 1);
  TestClock::Frames(4);
  EXPECT_EQ(group->Opacity(), 1);
  TestClock::Frames(4);
  EXPECT_EQ(picture->GetColor(), Color(0, 0, 0, 1));  // pulsed only once
  color->EnablePulse(true);
  TestClock::Frames(4);
  EXPECT_EQ(picture->GetColor(), Color(1, 0, 0, 1));
}

TEST(LifetimesTest, EndInGameTime) {
  TestClock clock;
  const Ref<SceneObject> timed = SceneObject::New("Timed");
  timed->Add<TimedObject>()->Init(0.5f);
  const Ref<SceneObject> hidden = SceneObject::New("Hidden");
  hidden->Add<LimitedLifetime>();
  TestClock::Frames(6);
  EXPECT_FALSE(timed);
  hidden->SetActive(false);
  hidden->SetActive(true);
  TestClock::Frames(6);
  EXPECT_TRUE(hidden->Active());
  TestClock::Frames(4);
  EXPECT_FALSE(hidden->Active());
}

TEST(OpenedTimerTest, ReportsWholeSecondsWithoutPauses) {
  TestClock clock;
  SceneObject* screen = SceneObject::New("Screen");
  auto* timer = screen->Add<TestOpenedTimer>();
  const auto open = [&](double a_seconds, double a_paused) {
    screen->SetActive(true);
    clock.Pass(a_seconds / 2);
    FrameLoop::SetPaused(true);
    clock.Pass(a_paused);
    FrameLoop::SetPaused(false);
    clock.Pass(a_seconds / 2);
    screen->SetActive(false);
  };
  screen->SetActive(false);
  timer->reports.clear();
  open(0.1, 0);
  EXPECT_THAT(timer->reports, IsEmpty());
  open(0.5, 0);
  open(2.9, 60);
  EXPECT_THAT(timer->reports, ElementsAre(0, 2));
}

TEST(FocusTest, BackKeyRaisesBoundEvent) {
  TestGame game;
  auto* focus = SceneObject::New("Screen")->Add<UIFocus>();
  int closes = 0;
  focus->OnFocusLostThroughKeypress.Add(nullptr, [&] { ++closes; });
  TestGame::PressBack();
  EXPECT_EQ(closes, 1);
  EXPECT_FALSE(game.Input().IsUIWithFocus());
}

TEST(TextFieldTest, RejectsSurrogates) {
  for (const auto& [unit, taken] :
       {std::pair(u'a', u'a'), {u'\u00e9', u'\u00e9'}, {char16_t(0xD83D), u'\0'}, {char16_t(0xDE00), u'\0'}}) {
    EXPECT_EQ(InputFieldValidator::Get()("", 0, unit), taken);
  }
}

TEST(CreditsTest, SortsContributorsButNotLeads) {
  EXPECT_FALSE((ContentFiles(), New<QorvCreditsManager>())->Manifest);  // the manifest asset does not exist
  const Ref<QorvCreditsSectionTemplate> section = New<QorvCreditsSectionTemplate>();
  const auto add = [](std::vector<Ref<QorvCreditsEntryTemplate>>& a_list, const char* a_name) {
    a_list.push_back(New<QorvCreditsEntryTemplate>());
    a_list.back()->NameLocKey = a_name;
  };
  for (const char* name : {"B", "A"}) add(section->m_leads, name);
  for (const char* name : {"D", "C"}) add(section->m_contributors, name);
  section->SortContributers = true;
  section->SortContributors();
  EXPECT_EQ(section->m_contributors[0]->NameLocKey, "C");
  EXPECT_EQ(section->m_leads[0]->NameLocKey, "B");

  QorvCreditsEntryTemplate& lead = *section->m_leads[0];
  lead.CreditsText = New<LocalizationText>("Buttons", "Yes");
  lead.TitleLocText = New<LocalizationText>("Buttons", "No");
  const std::string name = lead.GetFullDisplayName();
  lead.TitleLocKey = "No";
  EXPECT_EQ(lead.GetFullDisplayName(), name + " - " + lead.TitleLocText->Text());
}

}  // namespace
}  // namespace qorv
