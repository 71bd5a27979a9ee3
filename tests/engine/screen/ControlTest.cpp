#include <gmock/gmock.h>

#include "engine/animation/Animator.h"
#include "engine/frame/FrameLoop.h"
#include "engine/screen/Button.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Display.h"
#include "engine/screen/FitToContent.h"
#include "engine/screen/Input.h"
#include "engine/screen/Label.h"
#include "engine/screen/LayoutGroup.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenDrawing.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/SizeHint.h"
#include "engine/screen/Slider.h"
#include "engine/screen/TextInput.h"
#include "engine/screen/Toggle.h"
#include "foundation/types/Describe.h"

namespace qorv {

// Sets its text in OnStarted, like localised labels.
class LateText : public Component {
  QORV_TYPE(LateText, Component)
 public:
  void OnStarted() override { Get<Label>()->SetText("whole"); }
};
QORV_DESCRIBE(LateText) {}

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

void Frame() {
  FrameLoop::Step(0.02f);
}

struct ControlTest : testing::Test {
  ControlTest() {
    Display::SetSize(1000, 1000);
    root = &SceneObject::New("Canvas")->Add<Canvas>()->Owner();
  }
  template <class T>
  T* Add(const char* a_name = "Control") {
    SceneObject* object = SceneObject::New(a_name, root);
    object->Add<Picture>();
    return object->Add<T>();
  }
  SceneObject* root;
};

// A listener may hold a reference to the button.
TEST_F(ControlTest, ReleasesListenersOfDestroyedButton) {
  struct Listener : Object {
    Ref<Button> button;
    void OnClick() {}
  };
  const Ref<Listener> listener = New<Listener>();
  listener->button = Add<Button>();
  listener->button->onClick.Add(listener.Get(), &Listener::OnClick);
  Frame();
  EXPECT_GT(listener->RefCount(), 1);
  Destroy(&listener->button->Owner());
  Frame();
  EXPECT_EQ(listener->RefCount(), 1);
}

TEST_F(ControlTest, RaisesToggleChangesAndKeepsOneOn) {
  std::vector<std::string> told;
  std::vector<Toggle*> toggles;
  ToggleSet* set = root->Add<ToggleSet>();
  for (const char* name : {"a", "b", "c"}) {
    Toggle* toggle = Add<Toggle>(name);
    toggle->SetQuietly(false);
    toggle->SetGroup(set);
    toggle->onChanged.Add(nullptr, [&told, name](bool a_on) { told.push_back(name + std::string(a_on ? "+" : "-")); });
    toggles.push_back(toggle);
  }
  EXPECT_EQ(set->FirstOn(), nullptr);
  Frame();
  EXPECT_EQ(set->FirstOn(), toggles[0]);
  EXPECT_THAT(told, IsEmpty());

  toggles[1]->SetOn(true);
  toggles[1]->SetOn(true);
  toggles[1]->SetOn(false);  // ignored: one toggle must stay on
  EXPECT_THAT(told, ElementsAre("a-", "b+"));
  told.clear();
  set->SetAllowsNone(true);
  toggles[1]->SetOn(false);
  toggles[2]->SetQuietly(true);
  EXPECT_THAT(told, ElementsAre("b-"));
  EXPECT_EQ(set->FirstOn(), toggles[2]);
}

TEST_F(ControlTest, ToggleSetWorksAcrossPages) {
  ToggleSet* set = root->Add<ToggleSet>();
  std::vector<Toggle*> cards;
  for (const char* name : {"First page", "Second page"}) {
    SceneObject* page = SceneObject::New(name, root);
    for (int i = 0; i < 2; ++i) {
      cards.push_back(SceneObject::New("Card", page)->Add<Toggle>());
      cards.back()->SetQuietly(false);
      cards.back()->SetGroup(set);
    }
  }
  auto turnTo = [&](size_t a_page) {
    for (size_t i : {0u, 1u}) cards[2 * i]->Owner().Parent()->SetActive(i == a_page);
    Frame();
  };
  auto picked = [&] {
    std::string text;
    for (const Toggle* card : cards) text += card->On() ? '+' : '-';
    return text;
  };
  turnTo(0);
  cards[1]->SetOn(true);
  turnTo(1);
  EXPECT_EQ(picked(), "-+--");
  cards[3]->SetOn(true);
  EXPECT_EQ(picked(), "---+");
  turnTo(0);
  EXPECT_EQ(picked(), "---+");
  root->SetActive(false);
  root->SetActive(true);
  EXPECT_EQ(picked(), "---+");
}

TEST_F(ControlTest, ButtonShowsStateByColorsOrSprites) {
  Button* button = Add<Button>();
  Picture* picture = button->Get<Picture>();
  const Ref<Sprite> plain = Sprite::Make(Texture::Make(2, 2));
  const Ref<Sprite> pressed = Sprite::Make(Texture::Make(2, 2));
  picture->SetSprite(plain);
  button->SetColors({.pressed = {0, 1, 0, 1}, .disabled = {0, 0, 1, 0.5f}});
  button->SetSprites({.highlighted = nullptr, .pressed = pressed, .disabled = nullptr});
  auto look = [&] {
    const ScreenDrawing& drawing = *ScreenDrawing::All().at(0);
    std::string text = drawing.runs.at(0).texture == pressed->Picture().Get() ? "pressed sprite " : "";
    const Color32 color = drawing.vertices.at(0).color;
    if (color == Color32(0, 255, 0)) text += "green ";
    if (color == Color32(0, 0, 255, 128)) text += "blue ";
    return text;
  };
  const struct {
    ControlLook look;
    const char* pressed;
    const char* disabled;
  } cases[] = {{ControlLook::Colors, "green ", "blue "},
               {ControlLook::Sprites, "pressed sprite ", ""},
               {ControlLook::Plain, "", ""}};
  for (const auto& [kind, whilePressed, whileDisabled] : cases) {
    button->SetLook(kind);
    Frame();
    EXPECT_EQ(look(), "");
    Input::FingerDown(1, {500, 500});
    Frame();
    EXPECT_EQ(look(), whilePressed);
    Input::FingerUp(1, {500, 500});
    Frame();
    EXPECT_EQ(look(), "");
    button->SetInteractive(false);
    Frame();
    EXPECT_EQ(look(), whileDisabled);
    button->SetInteractive(true);
    Frame();
  }
}

TEST_F(ControlTest, SliderFollowsFingerWithinRange) {
  Slider* slider = Add<Slider>();
  slider->Place().SetSizeDelta({200, 20});
  ScreenRect& handle = SceneObject::New("Handle", &slider->Owner())->MakeRect();
  handle.SetSizeDelta({20, 0});
  slider->SetParts(&handle, nullptr);
  EXPECT_EQ(slider->Value(), 0);
  std::vector<float> told;
  slider->onChanged.Add(nullptr, [&](float a_value) { told.push_back(a_value); });
  Input::FingerDown(1, {500, 500});
  Frame();
  Input::FingerMove(1, {550, 500});
  Frame();
  Input::FingerMove(1, {900, 500});
  Frame();
  EXPECT_THAT(told, ElementsAre(0.5f, 0.75f, 1));
  EXPECT_EQ(handle.AnchorMin().x, 1);
  slider->SetValue(-5);
  slider->SetValue(std::nanf(""));
  EXPECT_EQ(slider->Value(), 0);

  slider->SetDirection(SlideDirection::BottomToTop);
  EXPECT_EQ(handle.AnchorMin(), Vector2(0, 0));
  EXPECT_EQ(handle.AnchorMax(), Vector2(1, 0));
}

TEST_F(ControlTest, LabelFitsSizeAndHidesExcessLines) {
  Label* label = SceneObject::New("Label", root)->Add<Label>();
  label->Place().SetSizeDelta({200, 60});
  label->SetFitSizes(10, 60);
  label->SetBestFit(true);
  label->SetText("Best fit");
  const float large = label->Height();
  EXPECT_LE(large, 60);
  EXPECT_GT(large, 40);
  label->SetText("Best fit of many more words than that");
  EXPECT_LE(label->Height(), 60);
  EXPECT_GT(label->Lines().size(), 1u);
  label->MeasureWidth();  // uses the authored size and must not change the result of BestFit
  EXPECT_LE(label->Height(), 60);

  label->SetBestFit(false);
  label->SetText("one\ntwo\nthree\nfour");
  EXPECT_EQ(label->Lines(), (std::vector<int>{0, 4, 8, 14}));
  EXPECT_EQ(label->VertexCount(), 4 * 18);
  const std::vector<ScreenVertex>& vertices = label->Vertices();
  EXPECT_GT(vertices[4 * 4 + 2].at.y, vertices[4 * 4].at.y);
  EXPECT_EQ(vertices[4 * 14 + 2].at, vertices[4 * 14].at);
}

struct ListTest : ControlTest {
  // Creates a list with a height of 200 and a_rows rows of 50 each.
  ScrollView* NewList(int a_rows) {
    ScrollView* list = Add<ScrollView>("List");
    list->Place().SetSizeDelta({100, 200});
    list->horizontal = false;
    content = &SceneObject::New("Content", &list->Owner())->MakeRect();
    content->SetAnchors({0, 1}, {1, 1});
    content->SetPivot({0.5f, 1});
    content->SetSizeDelta({0, 0});
    content->Owner().Add<ColumnLayout>();
    content->Owner().Add<FitToContent>()->SetHeight(Fit::Preferred);
    for (int i = 0; i < a_rows; ++i) AddRow();
    list->SetContent(content);
    return list;
  }
  void AddRow() {
    SizeHint* hint = SceneObject::New("CullNode", &content->Owner())->Add<SizeHint>();
    hint->SetMinimumHeight(50);
    hint->SetMinimumWidth(100);
  }
  ScreenRect* content = nullptr;
};

TEST_F(ListTest, RaisesOnMovedOncePerFrame) {
  ScrollView* list = NewList(1000);
  Frame();
  EXPECT_EQ(content->Height(), 50000);
  std::vector<float> told;
  std::vector<int> shown;
  list->onMoved.Add(nullptr, [&](Vector2 a_position) {
    told.push_back(a_position.y);
    shown.clear();
    const float top = list->Place().Corners()[1].y;
    const float bottom = list->Place().Corners()[0].y;
    for (int i = 0; i < content->Owner().ChildCount(); ++i) {
      ScreenRect& row = *content->Owner().Child(i)->Rect();
      if (row.Corners()[0].y >= top || row.Corners()[1].y <= bottom) continue;
      shown.push_back(i);
      if (row.Owner().ChildCount() == 0) SceneObject::New("Entry", &row.Owner())->Add<Label>()->SetText("row");
    }
  });
  list->SetPositionY(0.5f);
  list->SetPositionY(0);
  Frame();
  EXPECT_THAT(told, ElementsAre(0));
  EXPECT_THAT(shown, ElementsAre(996, 997, 998, 999));
  Frame();
  EXPECT_EQ(told.size(), 1u);

  // A change of the size raises onMoved as well.
  AddRow();
  Frame();
  ASSERT_EQ(told.size(), 2u);
  EXPECT_FLOAT_EQ(told[1], 50 / 49850.0f);
}

TEST_F(ListTest, StartsNewRowsBeforeDrawing) {
  ScrollView* list = NewList(10);
  Frame();
  std::string drawn;
  Label* text = nullptr;
  list->onMoved.Add(nullptr, [&](Vector2) {
    text = SceneObject::New("Text", &content->Owner())->Add<Label>();
    text->Owner().Add<LateText>();
  });
  FrameLoop::Register(FrameLoop::Phase::Drawing, [&] { drawn = text ? text->Text() : ""; });
  list->SetPositionY(0);
  Frame();
  EXPECT_EQ(drawn, "whole");
}

TEST_F(ListTest, ScrollsToRowsAddedInSameFrame) {
  ScrollView* list = NewList(10);
  Frame();
  for (int i = 0; i < 5; ++i) AddRow();
  list->SetPositionY(0);
  Frame();
  EXPECT_EQ(list->Position().y, 0);
  EXPECT_EQ(content->Corners()[0].y, list->Place().Corners()[0].y);
}

TEST_F(ListTest, ReportsTopForFittingContentAndSpringsBack) {
  ScrollView* list = NewList(2);
  Frame();
  EXPECT_EQ(list->Position(), Vector2(0, 1));
  list->SetPosition({0.3f, 0.3f});
  EXPECT_EQ(list->Position(), Vector2(0, 1));
  EXPECT_EQ(content->At(), Vector2(0, 0));

  for (int i = 0; i < 6; ++i) AddRow();
  Frame();
  Input::FingerDown(1, {500, 500});
  Frame();
  Input::FingerMove(1, {500, 480});
  Frame();
  Input::FingerMove(1, {500, 400});
  Frame();
  EXPECT_GT(list->Position().y, 1.1f);
  Input::FingerUp(1, {500, 400});
  for (int i = 0; i < 60; ++i) Frame();
  EXPECT_EQ(list->Position().y, 1);

  // After a flick, the list continues to move.
  Input::FingerDown(1, {500, 450});
  Frame();
  for (float y : {470.0f, 490.0f, 510.0f}) {
    Input::FingerMove(1, {500, y});
    Frame();
  }
  Input::FingerUp(1, {500, 510});
  Frame();
  const float left = list->Position().y;
  for (int i = 0; i < 5; ++i) Frame();
  EXPECT_LT(list->Position().y, left - 0.05f);
}

TEST_F(ListTest, FlickDistanceIsIndependentOfFrameRate) {
  ScrollView* list = NewList(200);
  Frame();
  std::vector<float> reached;
  for (const int frames : {6, 3, 2, 1}) {  // number of frames in which the finger moves 250 pixels in 0.1 s
    const float step = 0.1f / static_cast<float>(frames);
    list->SetPositionY(1);
    Input::FingerDown(1, {500, 420});
    FrameLoop::Step(step);
    for (int i = 1; i <= frames; ++i) {
      Input::FingerMove(1, {500, 420 + 250.0f * static_cast<float>(i) / static_cast<float>(frames)});
      if (i == frames) Input::FingerUp(1, {500, 670});
      FrameLoop::Step(step);
    }
    for (int i = 0; i < 1000; ++i) FrameLoop::Step(step);
    reached.push_back(content->At().y);
  }
  for (const float way : reached) EXPECT_NEAR(way, reached[0], reached[0] * 0.15f);
  EXPECT_GT(reached[0], 900);
}

TEST_F(ListTest, MouseWheelScrollsUpToTheEnds) {
  ScrollView* list = NewList(6);
  Input::MouseMove({500, 500});
  Frame();
  auto turn = [&](Vector2 a_rows) {
    Input::TurnWheel(a_rows);
    Frame();
    return list->Position().y;
  };
  EXPECT_FLOAT_EQ(turn({0, -1}), 0.4f);  // 60 of 100 units
  EXPECT_EQ(turn({5, -1}), 0);
  EXPECT_EQ(turn({0, 9}), 1);
  Input::MouseMove({5, 5});
  EXPECT_EQ(turn({0, -1}), 1);
}

TEST_F(ListTest, SecondFingerTakesOverDrag) {
  ScrollView* list = NewList(200);
  Frame();
  auto move = [](int a_finger, float a_y) {
    Input::FingerMove(a_finger, {500, a_y});
    Frame();
  };
  Input::FingerDown(1, {500, 400});
  Frame();
  move(1, 450);
  Input::FingerDown(2, {500, 500});
  Frame();
  move(2, 550);
  EXPECT_EQ(content->At().y, 50);
  move(1, 460);
  EXPECT_EQ(content->At().y, 60);
  Input::FingerUp(1, {500, 460});
  Frame();
  const float left = content->At().y;
  move(2, 570);
  EXPECT_NEAR(content->At().y, left + 20, 0.01f);
  move(2, 560);
  EXPECT_NEAR(content->At().y, left + 10, 0.01f);
  Input::FingerUp(2, {500, 560});
  Frame();
  EXPECT_TRUE(list->Running());
}

TEST_F(ListTest, StaysUnderFingerWhileRowsAreAdded) {
  const ScrollView* list = NewList(20);
  Frame();
  Input::FingerDown(1, {500, 450});
  Frame();
  Input::FingerMove(1, {500, 500});
  Frame();
  for (int i = 0; i < 5; ++i) AddRow();
  Frame();
  Input::FingerMove(1, {500, 501});
  Frame();
  EXPECT_FLOAT_EQ(content->At().y, 51);
  EXPECT_LT(list->Velocity().y, 1000) << "adding rows does not count as movement";
}

TEST_F(ListTest, RaisesOnMovedUntilShrunkContentRests) {
  ScrollView* list = NewList(20);
  Frame();
  list->SetPositionY(0);
  Frame();
  float seenAt = -1;
  list->onMoved.Add(nullptr, [&](Vector2 a_position) {
    EXPECT_EQ(a_position.y, 1);
    seenAt = content->At().y;
  });
  while (content->Owner().ChildCount() > 2) DestroyNow(content->Owner().Child(2));
  for (int i = 0; i < 60; ++i) Frame();
  EXPECT_NEAR(content->At().y, 0, 0.01f);
  EXPECT_NEAR(seenAt, 0, 0.01f);
}

TEST_F(ListTest, KeepsPlaceWhenDisplayRotates) {
  ScrollView* list = NewList(20);
  list->Place().SetAnchors({0, 0}, {0, 1});  // as high as the display
  list->Place().SetSizeDelta({100, -600});
  auto rotate = [](int a_width, int a_height) {
    Display::SetSize(a_width, a_height);
    for (int i = 0; i < 10; ++i) Frame();
  };
  for (const float place : {1.0f, 0.7f, 0.05f, 0.0f}) {
    rotate(1200, 800);
    list->SetPositionY(place);
    for (const int height : {1200, 800, 2000, 800}) {  // at 2000, all rows fit into the list
      rotate(2000 - height / 2, height);
      EXPECT_NEAR(list->Position().y, height < 2000 ? place : 1, 0.001f) << place << " at " << height;
    }
  }
  // Rows that are added later don't move those in view.
  const float top = content->At().y;
  for (int i = 0; i < 20; ++i) AddRow();
  Frame();
  EXPECT_EQ(content->At().y, top);
  // Screens may scroll to another row after the rotation.
  rotate(1200, 800);
  Display::SetSize(1400, 1200);
  Frame();
  content->SetAt({0, 123});
  Frame();
  EXPECT_EQ(content->At().y, 123);
  // A finger that drags the list during the rotation continues from there.
  list->SetPositionY(0.5f);
  Input::FingerDown(1, {20, 400});
  Frame();
  Input::FingerMove(1, {20, 500});
  Frame();
  const float dragged = list->Position().y;
  ASSERT_LT(dragged, 0.5f);
  rotate(1200, 800);
  EXPECT_NEAR(list->Position().y, dragged, 0.001f);
  const float before = content->At().y;
  Input::FingerMove(1, {20, 510});
  Frame();
  EXPECT_NEAR(content->At().y, before + 10, 0.01f);
}

TEST_F(ListTest, HidesScrollBarWhileAllRowsAreVisible) {
  ScrollView* list = NewList(4);
  ScrollBar* bar = Add<ScrollBar>("Bar");
  list->SetBar(bar);
  Frame();
  EXPECT_FALSE(bar->Owner().Active());
  AddRow();
  Frame();
  EXPECT_TRUE(bar->Owner().Active());
  DestroyNow(content->Owner().Child(0));
  Frame();
  EXPECT_FALSE(bar->Owner().Active());
}

TEST_F(ListTest, ScrollBarShowsVisibleShare) {
  ScrollView* list = NewList(8);
  ScrollBar* bar = Add<ScrollBar>("Bar");
  list->SetBar(bar);
  Frame();
  EXPECT_EQ(bar->Size(), 0.5f);
  EXPECT_EQ(bar->Value(), 1);
  for (int i = 0; i < 8; ++i) AddRow();
  Frame();
  EXPECT_EQ(bar->Size(), 0.25f);
  bar->SetValue(0);
  EXPECT_EQ(list->Position().y, 0);
}

struct TextInputTest : ControlTest {
  TextInputTest() {
    field = Add<TextInput>("Field");
    display = SceneObject::New("Text", &field->Owner())->Add<Label>();
    field->SetDisplay(display);
  }
  static void Press(KeyCode a_key) {
    Input::KeyDown(a_key);
    Frame();
    Input::KeyUp(a_key);
  }
  TextInput* field;
  Label* display;
};

TEST_F(TextInputTest, ReturnEndsEditAndAllowsRefocus) {
  std::vector<std::string> sent;
  field->onEndEdit.Add(nullptr, [&](const std::string& a_text) {
    if (!Input::Key(KeyCode::Return).wentDown) return;
    sent.push_back(a_text);
    field->SetText("");
    field->Focus();
  });
  Input::FingerDown(1, {500, 500});
  Frame();
  Input::FingerUp(1, {500, 500});
  Frame();
  ASSERT_TRUE(field->Focused());
  Input::Type("hello");
  Press(KeyCode::Return);
  EXPECT_THAT(sent, ElementsAre("hello"));
  EXPECT_TRUE(field->Focused());
  Input::Type("more");
  Frame();
  EXPECT_EQ(display->Text(), "more");

  // Touching something else also ends the edit.
  Input::FingerDown(1, {5, 5});
  Frame();
  EXPECT_FALSE(field->Focused());
  EXPECT_EQ(sent.size(), 1u);
  EXPECT_EQ(field->Text(), "more");
}

TEST_F(TextInputTest, RunsValidatorsForEachUnit) {
  std::vector<std::string> told;
  field->onChanged.Add(nullptr, [&](const std::string& a_text) { told.push_back(a_text); });
  const EventToken noPairs = field->AddValidator([](const std::string&, int, char16_t a_unit) -> char16_t {
    return a_unit >= 0xd800 && a_unit < 0xe000 ? 0 : a_unit;
  });
  field->AddValidator([](const std::string& a_text, int a_place, char16_t a_unit) -> char16_t {
    return a_place > 0 && a_text.back() == '1' ? u'!' : a_unit;
  });
  field->SetLimit(5);
  field->Focus();
  Input::Type("é1a\xF0\x9F\x98\x80");
  Frame();
  EXPECT_EQ(field->Text(), "é1!");
  Input::Type("xyz");
  Frame();
  EXPECT_EQ(field->Text(), "é1!xy");
  field->SetText("é1!xy");
  EXPECT_THAT(told, ElementsAre("é1!", "é1!xy"));
  field->RemoveValidator(noPairs);
  field->SetText("");
  Input::Type("\xF0\x9F\x98\x80");
  Frame();
  EXPECT_EQ(field->Text(), "\xF0\x9F\x98\x80");
}

TEST_F(TextInputTest, RejectsEmojiAsWhole) {
  field->AddValidator([](const std::string&, int, char16_t a_unit) -> char16_t {
    return a_unit >= 0xd800 && a_unit < 0xe000 ? 0 : a_unit;
  });
  field->Focus();
  Input::Type("👨‍👩‍👧 ❤️");  // joined by invisible characters
  Frame();
  EXPECT_EQ(field->Text(), " ❤️");
}

TEST_F(TextInputTest, ClipsLongTextToField) {
  display->Place().SetSizeDelta({100, 30});
  display->SetAlignment(Align::MiddleLeft);
  field->Focus();
  Input::Type("A text that is much longer than its field");
  Frame();
  EXPECT_LT(display->Place().At().x, 0) << "it ends where the caret is";
  for (const ScreenRun& run : ScreenDrawing::All().at(0)->runs) {
    if (!run.glyphs) continue;
    ASSERT_TRUE(run.clip);
    EXPECT_NEAR(run.clip->x, -50, 2);
    EXPECT_NEAR(run.clip->Max().x, 50, 2);
  }
  // After deleting most of the text, the rest is fully visible again.
  for (int i = 0; i < 38; ++i) Input::KeyDown(KeyCode::Backspace);
  Frame();
  EXPECT_EQ(field->Text(), "A t");
  EXPECT_EQ(display->Place().At().x, 0);
}

TEST_F(TextInputTest, CaretStaysInTextWhenFieldIsResized) {
  display->Place().SetAnchors({0, 0}, {1, 1});
  display->Place().SetSizeDelta({});
  display->SetAlignment(Align::MiddleLeft);
  field->SetText("one");
  field->Focus();
  field->Place().SetSizeDelta({600, 100});
  EXPECT_EQ(display->Owner().Child(0)->LocalPosition().x, display->CaretAt(3).x);
}

TEST_F(TextInputTest, TapPlacesCaret) {
  field->Place().SetSizeDelta({400, 100});
  display->Place().SetSizeDelta({400, 100});
  display->SetWraps(false);
  field->SetText("one\nt\xF0\x9F\x98\x80o\nthree");
  field->Focus();
  auto typeAt = [&](int a_place, Vector2 a_beside) {
    const Vector2 at = display->Owner().PointToWorld(Vector3(display->CaretAt(a_place).Center() + a_beside)).XY();
    Input::FingerDown(1, at);
    Frame();
    Input::FingerUp(1, at);
    Frame();
    Input::Type("|");
    Frame();
    const std::string text = field->Text();
    field->SetText("one\nt\xF0\x9F\x98\x80o\nthree");
    return text;
  };
  EXPECT_EQ(typeAt(1, {1, 0}), "o|ne\nt\xF0\x9F\x98\x80o\nthree");
  EXPECT_EQ(typeAt(3, {80, 0}), "one|\nt\xF0\x9F\x98\x80o\nthree");
  EXPECT_EQ(typeAt(7, {-2, 0}), "one\nt\xF0\x9F\x98\x80|o\nthree");
  EXPECT_EQ(typeAt(9, {1, 0}), "one\nt\xF0\x9F\x98\x80o\n|three");
  EXPECT_EQ(typeAt(14, {90, -10}), "one\nt\xF0\x9F\x98\x80o\nthree|");
}

TEST_F(TextInputTest, BackKeyOnlyEndsEdit) {
  field->Focus();
  Input::KeyDown(KeyCode::Escape);
  Frame();
  EXPECT_FALSE(field->Focused());
  EXPECT_FALSE(Input::Key(KeyCode::Escape).wentDown);
  Input::KeyUp(KeyCode::Escape);
  Frame();
  EXPECT_FALSE(Input::Key(KeyCode::Escape).wentUp);
  Input::KeyDown(KeyCode::Escape);
  Frame();
  EXPECT_TRUE(Input::Key(KeyCode::Escape).wentDown);
}

TEST_F(TextInputTest, MovesCaretOverWholeCharacters) {
  field->SetText("a\xF0\x9F\x98\x80z");
  field->Focus();
  Press(KeyCode::Left);
  Press(KeyCode::Backspace);
  EXPECT_EQ(field->Text(), "az");
  Press(KeyCode::Home);
  Input::Type("b");
  Press(KeyCode::Delete);
  EXPECT_EQ(field->Text(), "bz");
  // Holding the key repeats it.
  Press(KeyCode::End);
  Input::KeyDown(KeyCode::Backspace);
  Frame();
  Input::KeyDown(KeyCode::Backspace);
  Frame();
  EXPECT_EQ(field->Text(), "");
  field->Owner().SetActive(false);
  EXPECT_FALSE(field->Focused());
}

}  // namespace
}  // namespace qorv
