#include <gmock/gmock.h>

#include "engine/frame/FrameLoop.h"
#include "engine/screen/Button.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Display.h"
#include "engine/screen/Effects.h"
#include "engine/screen/HitFilter.h"
#include "engine/screen/Input.h"
#include "engine/screen/Picture.h"
#include "engine/screen/PointerTrigger.h"
#include "engine/screen/ScrollView.h"
#include "engine/view/Camera.h"
#include "foundation/types/Describe.h"

namespace qorv {

// Records the events that it receives, and runs a function in OnDragBegin.
class PointerLog : public Component,
                   public PointerDownHandler,
                   public PointerUpHandler,
                   public PointerClickHandler,
                   public DragReadyHandler,
                   public DragBeginHandler,
                   public DragHandler,
                   public DragEndHandler {
  QORV_TYPE(PointerLog, Component)
 public:
  void OnPointerDown(PointerData&) override { text += "down "; }
  void OnPointerUp(PointerData&) override { text += "up "; }
  void OnPointerClick(PointerData&) override { text += "click "; }
  void OnDragReady(PointerData&) override { text += "ready "; }
  void OnDragBegin(PointerData& a_data) override {
    text += "begin ";
    if (onBegin) onBegin(a_data);
  }
  void OnDrag(PointerData&) override { text += "drag "; }
  void OnDragEnd(PointerData& a_data) override { text += a_data.cancelled ? "cut " : "end "; }

  std::string text;
  std::function<void(PointerData&)> onBegin;
};
QORV_DESCRIBE(PointerLog) {}

// Handles the press and the drag, and passes the drag on to its list.
class RowGrip : public Component,
                public PointerDownHandler,
                public DragBeginHandler,
                public DragHandler,
                public DragEndHandler {
  QORV_TYPE(RowGrip, Component)
 public:
  void OnPointerDown(PointerData&) override {}
  void OnDragBegin(PointerData& a_data) override { list->OnDragBegin(a_data); }
  void OnDrag(PointerData& a_data) override { list->OnDrag(a_data); }
  void OnDragEnd(PointerData& a_data) override { list->OnDragEnd(a_data); }

  Ref<ScrollView> list;
};
QORV_DESCRIBE(RowGrip) {}

// Stays where it is and counts as tapped.
class ShortDrag : public Component, public DragHandler, public DragEndHandler {
  QORV_TYPE(ShortDrag, Component)
 public:
  void OnDrag(PointerData&) override {}
  void OnDragEnd(PointerData& a_data) override { Pointers::CountAsTap(a_data); }
};
QORV_DESCRIBE(ShortDrag) {}

class LeftHalf : public Component, public HitFilter {
  QORV_TYPE(LeftHalf, Component)
 public:
  bool TakesHit(Vector2 a_pixel, const Camera*) override { return a_pixel.x < Owner().Position().x; }
};
QORV_DESCRIBE(LeftHalf) {}

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A display of 1000 x 1000 pixels with one canvas. Objects are placed in pixels from the lower left corner.
struct PointerTest : testing::Test {
  PointerTest() {
    Display::SetSize(1000, 1000);
    canvas = SceneObject::New("Canvas")->Add<Canvas>();
  }

  SceneObject* Add(const char* a_name, Rect a_at, SceneObject* a_parent = nullptr) {
    SceneObject* object = SceneObject::New(a_name, a_parent ? a_parent : &canvas->Owner());
    object->Add<Picture>();
    object->Rect()->SetSizeDelta(a_at.Size());
    object->SetPosition(Vector3(a_at.Center()));
    return object;
  }
  static std::vector<std::string> Hit(Vector2 a_pixel) {
    static std::vector<Visual*> found;
    Pointers::HitAll(a_pixel, found);
    std::vector<std::string> names;
    for (const Visual* visual : found) names.push_back(visual->Name());
    return names;
  }
  // Runs a frame.
  static void Frame() { FrameLoop::Step(0.02f); }
  static void Tap(Vector2 a_at, int a_finger = 1) {
    Input::FingerDown(a_finger, a_at);
    Frame();
    Input::FingerUp(a_finger, a_at);
    Frame();
  }

  Canvas* canvas;
};

TEST_F(PointerTest, FindsHitsFrontToBack) {
  SceneObject* back = Add("Back", {0, 0, 500, 500});
  SceneObject* front = Add("Front", {100, 100, 100, 100});
  SceneObject* child = Add("Child", {150, 150, 200, 100}, front);
  EXPECT_THAT(Hit({160, 160}), ElementsAre("Child", "Front", "Back"));
  EXPECT_THAT(Hit({340, 160}), ElementsAre("Child", "Back"));
  EXPECT_THAT(Hit({600, 600}), IsEmpty());

  front->Add<ViewMask>();
  EXPECT_THAT(Hit({340, 160}), ElementsAre("Back"));
  child->Get<Visual>()->SetTakesHits(false);
  EXPECT_THAT(Hit({160, 160}), ElementsAre("Front", "Back"));
  front->Get<Visual>()->SetColor({1, 1, 1, 0});  // transparent visuals can still be hit
  EXPECT_THAT(Hit({160, 160}), ElementsAre("Front", "Back"));
  front->SetPosition({150, 400, 0});
  EXPECT_THAT(Hit({160, 160}), ElementsAre("Back"));

  back->Add<LeftHalf>();
  EXPECT_THAT(Hit({260, 160}), IsEmpty());
  FadeGroup* group = back->Add<FadeGroup>();
  EXPECT_THAT(Hit({160, 160}), ElementsAre("Back"));
  group->SetBlocksHits(false);
  EXPECT_THAT(Hit({160, 160}), IsEmpty());
  group->SetBlocksHits(true);

  // With an order of its own, the canvas is in front of later ones. It then needs a HitTester.
  Canvas* inner = back->Add<Canvas>();
  inner->SetOwnOrder(true);
  inner->SetOrder(10);
  EXPECT_THAT(Hit({110, 360}), ElementsAre("Front"));
  back->Add<HitTester>();
  EXPECT_THAT(Hit({110, 360}), ElementsAre("Back", "Front"));
  back->SetActive(false);
  EXPECT_THAT(Hit({110, 360}), ElementsAre("Front"));
  back->SetActive(true);
  back->SetParent(nullptr, Keep::World);  // a separate screen now, with the size of the display
  Frame();
  EXPECT_THAT(Hit({10, 990}), ElementsAre("Back"));
}

TEST_F(PointerTest, ClipsHitsOnCanvasWithCamera) {
  canvas->SetCamera(SceneObject::New("Eye")->Add<Camera>());
  SceneObject* list = SceneObject::New("List", &canvas->Owner());
  list->MakeRect().SetSizeDelta({100, 100});
  list->Add<ViewMask>();
  SceneObject* row = SceneObject::New("Row", list);
  row->Add<Picture>();
  row->Rect()->SetSizeDelta({100, 400});
  EXPECT_THAT(Hit({500, 540}), ElementsAre("Row"));
  EXPECT_THAT(Hit({500, 560}), IsEmpty());
  canvas->GetCamera()->SetEnabled(false);  // its canvas is not visible any more
  EXPECT_THAT(Hit({500, 540}), IsEmpty());
}

TEST_F(PointerTest, RequiresHitTesterForInnerCanvas) {
  SceneObject* outer = Add("Outer", {0, 0, 300, 300});
  SceneObject* inner = Add("Inner", {0, 0, 100, 100}, outer);
  outer->Add<Canvas>();
  EXPECT_THAT(Hit({50, 50}), IsEmpty());
  inner->Add<Canvas>();
  inner->Add<HitTester>();
  EXPECT_THAT(Hit({50, 50}), ElementsAre("Inner"));
}

TEST_F(PointerTest, LaterCanvasIsInFront) {
  SceneObject* later = &SceneObject::New("Later")->Add<Canvas>()->Owner();
  Add("One", {0, 0, 100, 100});
  Add("Two", {0, 0, 100, 100}, later);
  canvas->Owner().SetActive(false);
  canvas->Owner().SetActive(true);  // shown last, but still behind
  EXPECT_THAT(Hit({50, 50}), ElementsAre("Two", "One"));
  later->MoveFirst();
  EXPECT_THAT(Hit({50, 50}), ElementsAre("One", "Two"));
}

TEST_F(PointerTest, SendsEventsInFixedOrder) {
  PointerLog* log = Add("Card", {0, 0, 200, 200})->Add<PointerLog>();
  Tap({50, 50});
  EXPECT_EQ(log->text, "down ready up click ");
  log->text.clear();

  Input::FingerDown(1, {50, 50});
  Frame();
  Input::FingerMove(1, {60, 50});  // ten pixels are not a drag yet
  Frame();
  Input::FingerMove(1, {70, 50});
  Frame();
  Input::FingerUp(1, {70, 50});
  Frame();
  EXPECT_EQ(log->text, "down ready begin drag up click end ");
  log->text.clear();

  // If the object is hidden during the touch, it receives no further events. The next press works as usual.
  Input::FingerDown(1, {50, 50});
  Frame();
  log->Owner().SetActive(false);
  Frame();
  log->Owner().SetActive(true);
  Input::FingerUp(1, {50, 50});
  Frame();
  FrameLoop::Step(0.5f);  // new objects ignore taps for half a second
  Tap({50, 50});
  EXPECT_EQ(log->text, "down ready down ready up click ");
}

TEST_F(PointerTest, StopsEventsForHiddenObjects) {
  PointerLog* log = Add("Row", {0, 0, 200, 200})->Add<PointerLog>();
  auto hideAndShow = [&] {
    log->Owner().SetActive(false);
    log->Owner().SetActive(true);
  };
  // Even if the object is shown again before the next frame, it counts as a different one.
  Input::FingerDown(1, {50, 50});
  Frame();
  hideAndShow();
  Input::FingerUp(1, {50, 50});
  Frame();
  EXPECT_EQ(log->text, "down ready ");
  log->text.clear();

  auto drag = [&] {
    Input::FingerDown(1, {50, 50});
    Frame();
    Input::FingerMove(1, {90, 50});
    Frame();
  };
  drag();
  hideAndShow();
  Input::FingerMove(1, {120, 50});
  Frame();
  Input::FingerUp(1, {120, 50});
  Frame();
  EXPECT_EQ(log->text, "down ready begin drag ");
  log->text.clear();

  // If the system cancels the touch, for example because of a phone call, nothing is dropped.
  drag();
  Input::FingerCancel(1);
  Frame();
  EXPECT_EQ(log->text, "down ready begin drag up cut ");
  log->text.clear();
  drag();
  Input::FingerUp(1, {90, 50});
  Frame();
  EXPECT_EQ(log->text, "down ready begin drag up click end ");
}

TEST_F(PointerTest, CancelsMouseDragWithoutRelease) {
  PointerLog* log = Add("Card", {0, 0, 200, 200})->Add<PointerLog>();
  const auto drag = [&] {
    log->text.clear();
    Input::MouseMove({50, 50});
    Input::MouseDown();
    Frame();
    Input::MouseMove({90, 50});
    Frame();
  };
  drag();
  Input::ReleaseAll();  // the window has lost the focus
  Frame();
  EXPECT_EQ(log->text, "down ready begin drag up cut ");
  drag();
  Tap({500, 500});  // on a touch display, while the mouse button is held
  EXPECT_EQ(log->text, "down ready begin drag up cut ");
}

TEST_F(PointerTest, TreatsOutsideOfWindowAsCovered) {
  const auto isOver = [](Vector2 a_at) {
    Input::MouseMove(a_at);
    Frame();
    return Pointers::Over();
  };
  EXPECT_FALSE(isOver({0, 1000}));
  EXPECT_TRUE(isOver({500, -1}));
  EXPECT_TRUE(isOver({1001, 500}));
}

TEST_F(PointerTest, DestroyedWindowIgnoresSecondTap) {
  SceneObject* window = Add("Window", {0, 0, 500, 500});
  int bought = 0;
  int below = 0;
  Add("Below", {0, 0, 500, 500})->Add<Button>()->onClick.Add(nullptr, [&] { ++below; });
  window->MoveLast();
  Add("Buy", {0, 0, 200, 200}, window)->Add<Button>()->onClick.Add(nullptr, [&] {
    ++bought;
    Destroy(window);
  });
  Input::FingerDown(1, {50, 50});
  Input::FingerDown(2, {90, 50});
  Frame();
  Input::FingerUp(1, {50, 50});
  Input::FingerUp(2, {90, 50});
  Frame();
  Frame();
  EXPECT_EQ(bought, 1);
  EXPECT_EQ(below, 0);
  FrameLoop::Step(0.5f);
  Tap({50, 50});
  EXPECT_EQ(below, 1);
}

TEST_F(PointerTest, IgnoresTapsMeantForPreviousObject) {
  SceneObject* back = Add("Back", {0, 0, 500, 500});
  SceneObject* window = Add("Window", {0, 0, 200, 200});
  PointerLog* below = back->Add<PointerLog>();
  int closed = 0;
  window->Add<Button>()->onClick.Add(nullptr, [&] { ++closed; });
  const auto isClicked = [&](Vector2 a_at) {
    below->text.clear();
    Tap(a_at);
    return below->text == "down ready up click ";
  };
  Tap({50, 50});
  Tap({50, 50});
  EXPECT_EQ(closed, 2) << "it was there all along";

  window->SetActive(false);
  EXPECT_FALSE(isClicked({50, 50}));
  EXPECT_FALSE(isClicked({60, 55}));
  EXPECT_TRUE(isClicked({300, 300})) << "no finger was there";
  EXPECT_FALSE(isClicked({50, 50})) << "another finger has tapped elsewhere";

  Tap({50, 50});
  window->SetActive(true);
  Tap({50, 50});
  EXPECT_EQ(closed, 2);
  FrameLoop::Step(0.5f);
  Tap({50, 50});
  EXPECT_EQ(closed, 3);

  back->MoveLast();
  Frame();
  window->MoveLast();
  Tap({50, 50});
  EXPECT_EQ(closed, 4) << "it was only covered for a moment";

  Input::FingerDown(1, {300, 300});
  Frame();
  Input::FingerMove(1, {300, 400});
  Frame();
  Input::FingerUp(1, {300, 400});
  FrameLoop::Step(0.5f);
  window->SetActive(false);
  EXPECT_TRUE(isClicked({50, 50})) << "a drag may have changed what is there";

  // The world behind the screens ignores such taps as well.
  const auto isOver = [](Vector2 a_at) {
    Input::FingerDown(1, a_at);
    Frame();
    const bool isOver = Pointers::Over(1);
    Input::FingerUp(1, a_at);
    Frame();
    return isOver;
  };
  window->SetActive(false);
  back->SetActive(false);
  EXPECT_TRUE(isOver({50, 50}));
  EXPECT_FALSE(isOver({300, 300}));
  FrameLoop::Step(0.5f);
  EXPECT_FALSE(isOver({50, 50}));
}

TEST_F(PointerTest, NeedsRestIgnoresRepeatedTaps) {
  constexpr Vector2 c_at(50, 50);
  Button* button = Add("Attack", {0, 0, 200, 200})->Add<Button>();
  button->needsRest = true;
  int begun = 0;
  button->onClick.Add(nullptr, [&] { ++begun; });
  // Taps every 0.4 seconds for the given time. A second finger may tap elsewhere just before each tap.
  const auto tapOn = [&](float a_seconds, bool a_hasSecond = false) {
    for (; a_seconds > 0; a_seconds -= 0.4f) {
      FrameLoop::Step(0.4f);
      if (a_hasSecond) Input::FingerDown(2, {300, 300});
      Tap(c_at);
      if (a_hasSecond) Input::FingerUp(2, {300, 300});
    }
  };
  const auto comeAnew = [&] {
    button->Owner().SetActive(false);
    Tap(c_at);
    button->Owner().SetActive(true);
    Frame();
    begun = 0;
  };
  comeAnew();
  tapOn(2);
  EXPECT_EQ(begun, 0);
  FrameLoop::Step(0.5f);
  Tap(c_at);
  Tap(c_at);
  EXPECT_EQ(begun, 2) << "from then on it is what he means";

  comeAnew();
  tapOn(2, true);
  EXPECT_EQ(begun, 0);

  comeAnew();
  tapOn(4);
  EXPECT_GT(begun, 0) << "it does not shut him out for ever";
}

// On slow devices, players repeat a tap after about a second.
TEST_F(PointerTest, PurchaseIgnoresRepeatedTapForLonger) {
  constexpr Vector2 c_at(50, 50);
  Button* button = Add("Buy", {0, 0, 200, 200})->Add<Button>();
  int bought = 0;
  button->onClick.Add(nullptr, [&] { ++bought; });
  const auto tapAfter = [&](float a_seconds) {
    bought = 0;
    button->Owner().SetActive(false);
    Tap(c_at);
    button->Owner().SetActive(true);
    Frame();
    FrameLoop::Step(a_seconds);
    Tap(c_at);
    return bought;
  };
  EXPECT_EQ(tapAfter(1), 1);
  button->isFinal = true;
  for (const bool needsRest : {false, true}) {
    button->needsRest = needsRest;
    EXPECT_EQ(tapAfter(1), 0);
    FrameLoop::Step(1);
    Tap(c_at);
    EXPECT_EQ(bought, needsRest ? 0 : 1);
  }
  EXPECT_EQ(tapAfter(2), 1);
  Tap(c_at);
  EXPECT_EQ(bought, 2) << "it was there all along";
}

TEST_F(PointerTest, IgnoresSecondTapOfDoubleTapPerButton) {
  std::string taps;
  for (const float x : {0.0f, 100.0f}) {
    Button* card = Add("Card", {x, 0, 100, 100})->Add<Button>();
    card->ignoresDoubleTaps = true;
    card->onClick.Add(nullptr, [&taps, x] { taps += x > 0 ? "B" : "A"; });
  }
  for (const float x : {95.0f, 95.0f, 105.0f}) Tap({x, 50});
  EXPECT_EQ(taps, "AB");
  FrameLoop::Step(0.3f);
  Tap({95, 50});
  EXPECT_EQ(taps, "ABA");
  FrameLoop::Step(0.3f);  // a long frame because of the first tap
  Tap({95, 50});
  EXPECT_EQ(taps, "ABA");
}

TEST_F(PointerTest, OnlyTabsAcceptTapsWhenTheyReappear) {
  constexpr Vector2 c_first(50, 50);
  constexpr Vector2 c_second(350, 50);
  SceneObject* first = Add("First", {0, 0, 200, 200});
  SceneObject* second = Add("Second", {300, 0, 200, 200});
  // Each button is hidden until the other one is chosen.
  int chosen = 0;
  first->Add<Button>()->onClick.Add(nullptr, [&] {
    ++chosen;
    first->SetActive(false);
    second->SetActive(true);
  });
  SceneObject* returning = first;
  second->Add<Button>()->onClick.Add(nullptr, [&] {
    second->SetActive(false);
    returning->SetActive(true);
  });
  const auto chooseTwice = [&] {
    FrameLoop::Step(0.5f);
    chosen = 0;
    for (const Vector2 at : {c_first, c_second, c_first}) Tap(at);
    return chosen;
  };
  EXPECT_EQ(chooseTwice(), 1);
  first->Get<Button>()->isTab = true;
  EXPECT_EQ(chooseTwice(), 2);

  // The other page has its own tabs.
  returning = Add("Copy", {0, 0, 200, 200});
  returning->SetActive(false);
  auto* copy = returning->Add<Button>();
  copy->isTab = true;
  copy->onClick.Add(nullptr, [&] { ++chosen; });
  second->SetActive(false);
  first->SetActive(true);
  EXPECT_EQ(chooseTwice(), 2);
  returning->SetActive(false);

  // The second tap is meant for the button that has opened the window with the tab.
  first->SetActive(false);
  SceneObject* open = Add("Open", {0, 0, 200, 200});
  open->Add<Button>()->onClick.Add(nullptr, [&] {
    open->SetActive(false);
    first->SetActive(true);
  });
  Frame();
  FrameLoop::Step(0.5f);
  chosen = 0;
  Tap(c_first);
  Tap(c_first);
  EXPECT_EQ(chosen, 0);
}

TEST_F(PointerTest, AllowsDragAndTapWithTwoFingers) {
  SceneObject* list = Add("List", {0, 0, 200, 400});
  ScrollView* scroll = list->Add<ScrollView>();
  scroll->movement = ScrollMovement::Clamped;
  scroll->horizontal = false;
  SceneObject* content = Add("Content", {0, -400, 200, 800}, list);
  scroll->SetContent(content->Rect());
  int rowClicks = 0;
  int clicks = 0;
  Add("Row", {0, 100, 200, 100}, content)->Add<Button>()->onClick.Add(nullptr, [&] { ++rowClicks; });
  Add("Button", {500, 500, 100, 100})->Add<Button>()->onClick.Add(nullptr, [&] { ++clicks; });
  Frame();
  EXPECT_EQ(scroll->Position(), Vector2(0, 1));

  Input::FingerDown(1, {50, 150});
  Frame();
  Input::FingerMove(1, {50, 170});
  Input::FingerDown(2, {550, 550});
  Frame();
  Input::FingerMove(1, {50, 350});
  Input::FingerUp(2, {550, 550});
  Frame();
  EXPECT_EQ(clicks, 1);
  EXPECT_FLOAT_EQ(scroll->Position().y, 0.5f);  // 200 of 400, from the position of the press
  EXPECT_TRUE(Pointers::Over(1));
  Input::FingerUp(1, {50, 350});
  Frame();
  EXPECT_EQ(rowClicks, 0);
  Tap({50, 350});  // this tap stops the list
  EXPECT_EQ(rowClicks, 0);
  Tap({50, 350});
  EXPECT_EQ(rowClicks, 1);
}

TEST_F(PointerTest, IgnoresTapAfterDragThatCountedAsTap) {
  std::string taps;
  SceneObject* card = Add("Card", {0, 0, 200, 200});
  Add("Picture", {0, 0, 200, 200}, card)->Add<ShortDrag>();
  SceneObject* buy = Add("Buy", {0, 0, 200, 200});
  buy->SetActive(false);
  card->Add<Button>()->onClick.Add(nullptr, [&] {
    taps += "card ";
    buy->SetActive(true);
  });
  buy->Add<Button>()->onClick.Add(nullptr, [&] { taps += "buy "; });
  Input::FingerDown(1, {50, 50});
  Frame();
  Input::FingerMove(1, {65, 50});
  Frame();
  Input::FingerUp(1, {65, 50});
  Frame();
  FrameLoop::Step(0.3f);
  Tap({65, 50});
  EXPECT_EQ(taps, "card ");
}

TEST_F(PointerTest, PassesDragToAnotherObject) {
  PointerLog* card = Add("Card", {0, 0, 100, 100})->Add<PointerLog>();
  PointerLog* dragged = Add("Dragged", {700, 700, 100, 100})->Add<PointerLog>();
  card->onBegin = [&](PointerData& a_data) { a_data.dragTarget = &dragged->Owner(); };
  Input::FingerDown(1, {50, 50});
  Frame();
  for (float x : {80.0f, 120.0f, 200.0f}) {
    Input::FingerMove(1, {x, 50});
    Frame();
  }
  Input::FingerUp(1, {200, 50});
  Frame();
  EXPECT_EQ(card->text, "down ready begin up ");
  EXPECT_EQ(dragged->text, "drag drag drag end ");
}

TEST_F(PointerTest, ScrollsListThroughRowsWithOwnDrag) {
  SceneObject* object = Add("List", {0, 0, 200, 400});
  ScrollView* list = object->Add<ScrollView>();
  list->movement = ScrollMovement::Free;
  SceneObject* content = Add("Content", {0, -400, 200, 800}, object);
  list->SetContent(content->Rect());
  SceneObject* row = Add("Row", {0, 0, 200, 200}, content);
  int clicks = 0;
  row->Add<Button>()->onClick.Add(nullptr, [&] { ++clicks; });
  RowGrip* grip = Add("Grip", {50, 50, 100, 100}, row)->Add<RowGrip>();
  grip->list = list;
  Frame();
  auto pull = [] {
    Input::FingerDown(1, {100, 100});
    Frame();
    for (const float y : {120.0f, 130.0f}) {
      Input::FingerMove(1, {100, y});
      Frame();
    }
  };

  // The list stops when it is touched, or when code sets its position.
  list->SetVelocity({0, 100});
  Tap({100, 100});
  EXPECT_EQ(list->Velocity(), Vector2());
  EXPECT_EQ(clicks, 1);
  list->SetVelocity({0, 100});
  list->SetPositionY(1);
  Frame();
  EXPECT_EQ(list->Position().y, 1);

  // A row that moves too fast cannot be tapped.
  list->SetVelocity({0, 1000});
  Tap({100, 100});
  EXPECT_EQ(list->Velocity(), Vector2());
  EXPECT_EQ(clicks, 1);
  list->SetPositionY(1);
  Frame();

  // Dragging a row is not a click, even if the finger never leaves it.
  pull();
  EXPECT_FLOAT_EQ(list->Position().y, 1 - 30 / 400.0f);
  Input::FingerUp(1, {100, 130});
  Frame();
  EXPECT_EQ(clicks, 1);

  // A disabled list does not move.
  list->SetPositionY(1);
  list->SetEnabled(false);
  pull();
  EXPECT_EQ(list->Position().y, 1);
}

TEST_F(PointerTest, ClicksRowIfFingerSlipsWhereListCannotScroll) {
  ScrollView* list = Add("List", {0, 0, 400, 400})->Add<ScrollView>();
  list->horizontal = false;
  SceneObject* content = Add("Content", {0, 0, 400, 400}, &list->Owner());
  list->SetContent(content->Rect());
  int clicks = 0;
  SceneObject* row = Add("Row", {0, 100, 400, 200}, content);
  row->Add<Button>()->onClick.Add(nullptr, [&] { ++clicks; });
  Frame();
  // Returns true if the row was clicked.
  const auto drag = [&](std::initializer_list<Vector2> a_way) {
    constexpr Vector2 c_from(200, 200);
    clicks = 0;
    Input::FingerDown(1, c_from);
    Frame();
    Vector2 at = c_from;
    for (const Vector2 step : a_way) {
      at = c_from + step;
      Input::FingerMove(1, at);
      Frame();
    }
    Input::FingerUp(1, at);
    Frame();
    FrameLoop::Step(0.5f);  // the content returns
    return clicks == 1;
  };
  EXPECT_TRUE(drag({{20, 3}}));
  EXPECT_TRUE(drag({{2, 15}}));
  EXPECT_FALSE(drag({{40, 3}})) << "too far for a tap";
  EXPECT_FALSE(drag({{40, 3}, {10, 0}}));

  content->Rect()->SetSizeDelta({400, 800});
  list->SetPositionY(1);
  row->SetPosition({200, 200, 0});
  Frame();
  EXPECT_TRUE(drag({{20, 3}}));
  const float before = list->Position().y;
  EXPECT_FALSE(drag({{2, 20}}));
  EXPECT_LT(list->Position().y, before);
  EXPECT_FALSE(drag({{20, 3}, {20, 100}, {0, 0}})) << "scrolled and returned";

  row->Get<Button>()->onClick.Add(nullptr, [&] { list->SetPositionY(0.5f); });
  EXPECT_TRUE(drag({{20, 3}}));
  EXPECT_FLOAT_EQ(list->Position().y, 0.5f) << "scrolled by the click only";
}

TEST_F(PointerTest, NestedListPassesOtherDirectionToOuterList) {
  auto addList = [&](const char* a_name, Rect a_at, Rect a_content, SceneObject* a_parent) {
    ScrollView* list = Add(a_name, a_at, a_parent)->Add<ScrollView>();
    list->SetContent(Add("Content", a_content, &list->Owner())->Rect());
    return list;
  };
  ScrollView* list = addList("List", {0, 0, 400, 400}, {0, -400, 400, 800}, nullptr);
  list->horizontal = false;
  ScrollView* shelf = addList("Shelf", {0, 0, 400, 200}, {0, 0, 800, 200}, &list->Content()->Owner());
  shelf->vertical = false;
  Frame();
  const Vector2 listAt = list->Content()->At();
  const Vector2 shelfAt = shelf->Content()->At();
  auto pull = [](Vector2 a_to) {
    Input::FingerDown(1, {200, 100});
    Frame();
    Input::FingerMove(1, a_to);
    Frame();
    Input::FingerMove(1, a_to);
    Input::FingerCancel(1);
    Frame();
  };
  pull({205, 150});
  EXPECT_GT(list->Content()->At().y, listAt.y + 40);
  EXPECT_EQ(shelf->Content()->At(), shelfAt);
  const float before = list->Content()->At().x;
  pull({150, 105});
  EXPECT_LT(shelf->Content()->At().x, shelfAt.x - 40);
  EXPECT_EQ(list->Content()->At().x, before);

  // The mouse wheel only scrolls sideways if no list scrolls up and down.
  const auto turn = [&] {
    list->SetPosition({0, 1});
    shelf->SetPosition({0, 1});
    Input::MouseMove({200, 100});
    Input::TurnWheel({0, -1});
    Frame();
    return Vector2(shelf->Position().x, list->Position().y);
  };
  EXPECT_EQ(turn(), Vector2(0, 0.85f));  // 60 of 400 units
  list->SetEnabled(false);
  EXPECT_EQ(turn(), Vector2(0.15f, 1));
}

TEST_F(PointerTest, DoesNotClickDisabledButton) {
  SceneObject* object = Add("Button", {0, 0, 100, 100});
  Button* button = object->Add<Button>();
  int clicks = 0;
  button->onClick.Add(nullptr, [&] { ++clicks; });
  Input::FingerDown(1, {50, 50});
  Frame();
  button->SetInteractive(false);
  Input::FingerUp(1, {50, 50});
  Frame();
  EXPECT_EQ(clicks, 0);
  button->Press();
  EXPECT_EQ(clicks, 0);
  int refusals = 0;
  button->onRefused.Add(nullptr, [&] { ++refusals; });
  Tap({50, 50});
  EXPECT_EQ(refusals, 1);
  button->SetInteractive(true);
  FadeGroup* group = canvas->Owner().Add<FadeGroup>();
  group->SetInteractive(false);
  Tap({50, 50});
  EXPECT_EQ(clicks, 0);
  button->SetInteractive(false);
  Tap({50, 50});
  EXPECT_EQ(refusals, 1) << "the whole screen is off: nothing to say";
  button->SetInteractive(true);
  group->SetInteractive(true);
  Tap({50, 50});
  EXPECT_EQ(clicks, 1);
  // The button may destroy itself in its own click.
  button->onClick.Add(nullptr, [&] { DestroyNow(object); });
  Tap({50, 50});
  EXPECT_EQ(clicks, 2);
  EXPECT_THAT(Hit({50, 50}), IsEmpty());
}

TEST_F(PointerTest, DoesNotClickButtonMovingWithFinger) {
  SceneObject* object = Add("Button", {0, 0, 100, 100});
  int clicks = 0;
  object->Add<Button>()->onClick.Add(nullptr, [&] { ++clicks; });
  Input::FingerDown(1, {50, 50});
  Frame();
  for (const float way : {20.0f, 300.0f}) {  // the object to which the button is attached is dragged
    Input::FingerMove(1, {50 + way, 50});
    object->SetPosition({50 + way, 50, 0});
    Frame();
  }
  Input::FingerUp(1, {350, 50});
  Frame();
  EXPECT_EQ(clicks, 0);
  Tap({350, 50});
  EXPECT_EQ(clicks, 1);
  Input::FingerDown(1, {320, 50});
  Frame();
  Input::FingerMove(1, {380, 50});
  Frame();
  Input::FingerUp(1, {380, 50});
  Frame();
  EXPECT_EQ(clicks, 2) << "it stood still";
}

TEST_F(PointerTest, TriggerHandlesOnlyItsEntries) {
  SceneObject* parent = Add("Parent", {0, 0, 300, 300});
  PointerLog* log = parent->Add<PointerLog>();
  PointerTrigger* trigger = Add("Child", {0, 0, 100, 100}, parent)->Add<PointerTrigger>();
  std::vector<std::string> told;
  Ref<PointerEntry> entry = New<PointerEntry>(PointerEvent::PointerDown);
  entry->onEvent.Add(nullptr, [&](PointerData* a_data) { told.push_back(a_data->finger == 1 ? "one" : "other"); });
  trigger->entries.push_back(entry);
  Tap({50, 50});
  EXPECT_THAT(told, ElementsAre("one"));
  EXPECT_EQ(log->text, "ready click ");
  trigger->entries.clear();
  Tap({50, 50});
  EXPECT_EQ(log->text, "ready click down ready up click ");
}

}  // namespace
}  // namespace qorv
