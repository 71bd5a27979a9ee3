#include "engine/animation/Animator.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include "driver/TestClock.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/content/ContentReader.h"
#include "engine/screen/Display.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/UprightRect.h"
#include "engine/view/Camera.h"
#include "foundation/types/Describe.h"
#include "tests/engine/content/ContentFiles.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Records the methods that clips call, with the milliseconds since the start of the test.
class Panel final : public Component {
  QORV_TYPE(Panel, Component)
 public:
  std::vector<std::string> calls;
  std::function<void()> onCall;
  float opacity = 1;
  int frame = 0;
  double start = Clock::Game();

  void Note(const std::string& a_call) {
    calls.push_back(a_call);
    if (onCall) onCall();
  }
  void Animator_OnFinishClosing() { Note("closed at " + std::to_string(std::lround((Clock::Game() - start) * 1000))); }
  void A() { Note("A"); }
  void B() { Note("B"); }
  void Add(int a_count) { Note("add " + std::to_string(a_count)); }
  Routine WaitCR() {
    Note("waits");
    co_await NextFrame();
    Note("waited");
  }
};
QORV_DESCRIBE(Panel) {
  QORV_FIELDS(opacity, frame);
  QORV_METHODS(Animator_OnFinishClosing, A, B, Add, WaitCR);
}

// Runs a function when its object is shown or hidden.
class Listener final : public Component {
  QORV_TYPE(Listener, Component)
 public:
  std::function<void()> onShown = [] {};
  std::function<void()> onHidden = [] {};
  void OnEnabled() override { onShown(); }
  void OnDisabled() override { onHidden(); }
};
QORV_DESCRIBE(Listener) {}

struct AnimatorTest : testing::Test {
  void Use(const char* a_graph) { animator->SetGraph(AnimatorGraph::FromText(a_graph)); }
  bool Is(const char* a_state) const { return animator->State().Is(a_state); }

  TestClock clock;
  SceneObject* object = SceneObject::New("Panel");
  Panel* panel = object->Add<Panel>();
  Animator* animator = object->Add<Animator>();
};

constexpr const char* c_closing =
    R"({"transitions": [{"when": "tExit", "after": 0.2, "call": "Animator_OnFinishClosing"}]})";

TEST_F(AnimatorTest, CallsEventOnceAtAnyFrameRate) {
  for (const float step : {0.2f, 0.1f, 0.05f, 5.0f}) {
    Use(c_closing);
    panel->calls.clear();
    panel->start = Clock::Game();
    animator->Trigger("tExit");
    animator->Trigger("tExit");
    TestClock::Frames(static_cast<int>(std::ceil(5 / step)), step);
    EXPECT_THAT(panel->calls, ElementsAre(step < 1 ? "closed at 200" : "closed at 5000")) << step;
  }
}

TEST_F(AnimatorTest, OpensAndClosesScreensWithoutClips) {
  Use(R"({"transitions": [{"when": "bShow", "events": [[0, "A"], [0.2, "B"]]},
                          {"from": "bShow", "when": "!bShow", "after": 0.2, "call": "Animator_OnFinishClosing"}]})");
  TestClock::Frames(10, 0.1f);
  EXPECT_THAT(panel->calls, IsEmpty());
  for (const bool show : {true, false, true}) {
    animator->Set("bShow", show);
    TestClock::Frames(10, 0.1f);
  }
  EXPECT_THAT(panel->calls, ElementsAre("A", "B", "closed at 2200", "A", "B"));
}

// The panel leaves through a trigger while bShow is still true. Setting bShow to false afterwards completes the
// closing.
TEST_F(AnimatorTest, OpensAndClosesPanelsWithoutClips) {
  Use(R"({"transitions": [{"when": "tExit", "after": 0.2, "call": "Animator_OnFinishClosing"},
                          {"when": "bShow", "events": [[0, "A"], [0.2, "B"]]},
                          {"from": "bShow", "when": "!bShow", "after": 0.2, "call": "Add", "with": 1},
                          {"from": "tExit", "when": "!bShow", "to": "!bShow"}]})");
  panel->onCall = [&] {
    if (panel->calls.back().starts_with("closed")) animator->Set("bShow", false);
  };
  animator->Set("bShow", true);
  TestClock::Frames(10, 0.1f);
  animator->Trigger("tExit");
  TestClock::Frames(10, 0.1f);
  EXPECT_THAT(panel->calls, ElementsAre("A", "B", "closed at 1200", "add 1"));
}

TEST_F(AnimatorTest, KeepsItsStateWhileDisabled) {
  Use(c_closing);
  animator->Trigger("tExit");
  TestClock::Frames(1, 0.1f);
  animator->SetEnabled(false);
  TestClock::Frames(100, 0.1f);
  EXPECT_TRUE(Is("tExit"));
  EXPECT_THAT(panel->calls, IsEmpty());
  animator->SetEnabled(true);
  TestClock::Frames(1, 0.1f);
  EXPECT_THAT(panel->calls, ElementsAre("closed at 10200"));
}

TEST_F(AnimatorTest, RestartsAfterBeingHidden) {
  Use(R"({"parameters": {"Tier": 3}, "states": [{"name": "Idle"}, {"name": "Open"}],
          "transitions": [{"to": "Open", "when": "bShow, Tier > 4, !bLocked"}]})");
  for (const bool isOff : {false, true}) {
    animator->Set("bShow", true);
    animator->Set(HashName("Tier"), 5);
    TestClock::Frames(1);
    EXPECT_TRUE(Is("Open"));
    animator->SetEnabled(!isOff);
    object->SetActive(false);
    animator->Set("Tier", 9);
    EXPECT_FALSE(animator->Ready());
    EXPECT_EQ(animator->GetInt("Tier"), 0);
    object->SetActive(true);
    animator->SetEnabled(true);
    EXPECT_TRUE(Is("Idle"));
    EXPECT_EQ(animator->GetInt("Tier"), 3);
    EXPECT_FALSE(animator->GetBool("bShow"));
  }
}

// Components read the state in OnDisabled to restore it later.
TEST_F(AnimatorTest, ProvidesItsStateDuringOnDisabled) {
  Listener* after = object->Add<Listener>();
  SceneObject* other = SceneObject::New("Other");
  Listener* before = other->Add<Listener>();
  other->Add<Animator>();
  for (Listener* listener : {before, after}) {
    Animator* its = listener->Get<Animator>();
    its->SetGraph(AnimatorGraph::FromText(R"({"states": [{"name": "Idle"}, {"name": "Open"}]})"));
    its->Play("Open");
    bool isOpen = false;
    listener->onHidden = [&] { isOpen = its->State().Is("Open"); };
    listener->Owner().SetActive(false);
    EXPECT_TRUE(isOpen);
    EXPECT_EQ(its->State().nameHash, 0);
  }
}

TEST_F(AnimatorTest, TakesFirstDueTransition) {
  Use(R"({"parameters": {"Speed": 0.5, "Attack": "trigger"},
          "states": [{"name": "Idle", "clip": {"length": 2}, "loop": true}, {"name": "Run", "speed": 2}, {"name": "Hit"}],
          "transitions": [{"from": "Idle", "to": "Run", "when": "Speed > 1"}, {"to": "Hit", "when": "Attack"},
                          {"from": "Run", "to": "Idle", "when": "Speed < 1", "share": 1.5}]})");
  animator->Trigger("Attack");
  animator->Set("Speed", 2.0f);
  TestClock::Frames(1, 0.5f);
  EXPECT_TRUE(Is("Hit"));  // passes through Run in the same frame
  animator->Play("0.Run");
  animator->Set("Speed", 0.5f);
  TestClock::Frames(1, 0.5f);
  EXPECT_TRUE(Is("Run"));
  EXPECT_FLOAT_EQ(animator->State().share, 1);
  TestClock::Frames(1, 0.5f);
  EXPECT_TRUE(Is("Idle"));
  EXPECT_FLOAT_EQ(animator->State().share, 0.125f);  // the rest of the frame's time is applied to the new state
  TestClock::Frames(1, 4.75f);
  EXPECT_FLOAT_EQ(animator->State().share, 2.5f);
  EXPECT_TRUE(animator->HasState("Hit") && !animator->HasState("Die"));
}

TEST_F(AnimatorTest, CallsEventsInOrderAcrossRepetitions) {
  Use(R"({"states": [{"name": "Idle", "loop": true, "clip": {"length": 1,
          "events": [[0.75, "Add", 2], [0, "A"], [1, "B"], [0.5, "Nobody"], [0.25, "WaitCR"]]}}]})");
  TestClock::Frames(1, 1.25f);
  EXPECT_THAT(panel->calls, ElementsAre("A", "waits", "add 2", "B", "A", "waits"));
  panel->calls.clear();
  TestClock::Frames(1, 0.5f);
  EXPECT_THAT(panel->calls, ElementsAre("waited", "waited", "add 2"));
}

TEST_F(AnimatorTest, DoesNotRepeatClipsWithoutLength) {
  for (const char* length : {"0", "1e-9", "1e-30"}) {
    Use(fmt::format(R"({{"states": [{{"name": "Idle", "loop": true,
                                      "clip": {{"length": {}, "events": [[0, "A"]]}}}}]}})",
                    length)
            .c_str());
    panel->calls.clear();
    TestClock::Frames(4);
    EXPECT_THAT(panel->calls, ElementsAre("A")) << length;
  }
}

TEST_F(AnimatorTest, CompletesFrameWithAbsurdSpeed) {
  Use(R"({"states": [{"name": "Idle", "loop": true, "speed": 1e6, "clip": {"events": [[1, "A"]]}}]})");
  TestClock::Frames(1);
  EXPECT_LE(panel->calls.size(), 100u);
}

// A closing screen would hang if the event at the end of its clip was lost. Steps of 0.02 s add up to slightly less
// than 0.5 s.
TEST_F(AnimatorTest, CallsLastEventBeforeLeavingState) {
  for (const float step : {0.02f, 0.1f, 0.3f, 1 / 60.0f}) {
    Use(R"({"states": [{"name": "Open", "clip": {"events": [[0.5, "A"]]}}, {"name": "Idle"}],
            "transitions": [{"from": "Open", "to": "Idle", "share": 1}]})");
    panel->calls.clear();
    TestClock::Frames(static_cast<int>(0.6f / step) + 1, step);
    EXPECT_THAT(panel->calls, ElementsAre("A")) << step;
    EXPECT_TRUE(Is("Idle"));
  }
}

TEST_F(AnimatorTest, SkipsRemainingEventsAfterStateChange) {
  constexpr const char* c_two = R"({"states": [
      {"name": "First", "clip": {"events": [[0.1, "A"], [0.2, "B"]]}}, {"name": "Second", "clip": {"events": [[0.3, "Add", 2]]}}]})";
  Use(c_two);
  panel->onCall = [&] {
    if (panel->calls.size() == 1) animator->Play("Second");
  };
  TestClock::Frames(1, 1);
  EXPECT_THAT(panel->calls, ElementsAre("A", "add 2"));

  panel->calls.clear();
  panel->onCall = [&] { animator->SetGraph(nullptr); };
  Use(c_two);
  TestClock::Frames(2, 1);
  EXPECT_THAT(panel->calls, ElementsAre("A"));
  EXPECT_FALSE(animator->HasGraph() || animator->Ready());

  panel->calls.clear();
  panel->onCall = [&] { DestroyNow(object); };
  Use(c_two);
  FrameLoop::Step(1);
}

TEST_F(AnimatorTest, StopsCallingEventsWhenDisabledOrDestroyed) {
  constexpr const char* c_calls = R"({"states": [{"name": "Idle", "clip": {"events": [[0.1, "A"], [0.2, "B"]]}}]})";
  Use(c_calls);
  auto* player = object->Add<ClipPlayer>();
  player->clips = {animator->Graph()->Nodes()[0].clip};
  const std::string clip = player->clips[0]->Name();
  animator->SetGraph(nullptr);
  for (Component* component : {static_cast<Component*>(animator), static_cast<Component*>(player)}) {
    component == animator ? Use(c_calls) : static_cast<void>(player->Play(clip));
    panel->onCall = [&] { component->SetEnabled(false); };
    TestClock::Frames(2, 1);
    EXPECT_THAT(std::exchange(panel->calls, {}), ElementsAre("A"));
    component->SetEnabled(true);
    TestClock::Frames(1, 1);
    EXPECT_THAT(std::exchange(panel->calls, {}), ElementsAre("B"));
    component->SetEnabled(true);
    component == animator ? Use(c_calls) : static_cast<void>(player->Play(clip));
    panel->onCall = [&] { DestroyNow(component); };
    TestClock::Frames(2, 1);
    EXPECT_THAT(std::exchange(panel->calls, {}), ElementsAre("A"));
  }
}

TEST_F(AnimatorTest, KeepsPoseOfEventThatDisablesIt) {
  Use(R"({"states": [{"name": "Out", "clip": {"events": [[0.2, "A"]], "curves": {
      "#/Panel.opacity": [[0, 1], [0.1, 0], [0.3, 0], [0.4, 1]], "#/Panel.frame": [[0, 0, 0, 10], [1, 10, 10]]}}}]})");
  panel->onCall = [&] {
    animator->SetEnabled(false);
    panel->frame = 7;
  };
  TestClock::Frames(2, 0.5f);
  EXPECT_EQ(panel->opacity, 0);
  EXPECT_EQ(panel->frame, 7);
}

TEST_F(AnimatorTest, AnimatesTreeAndFadesBetweenPoses) {
  SceneObject* icon = SceneObject::New("Icon", object);
  Use(R"({"states": [
      {"name": "Idle", "clip": {"curves": {"#Icon.at.y": [[0, 0, 0, 10], [1, 10, 10]], "#/Panel.opacity": [[0, 1]],
                                           "#/Panel.frame": [[0, 0, 0, 4], [1, 4, 4]], "#Icon.active": [[0, 0], [0.5, 1]],
                                           "#None.at.x": [[0, 0]]}}},
      {"name": "Out", "clip": {"curves": {"#/Panel.opacity": [[0, 0]], "#Icon.at.y": [[0, 20]]}}}],
      "transitions": [{"to": "Out", "when": "tOut", "fade": 1}]})");
  TestClock::Frames(1, 0.5f);
  EXPECT_EQ(icon->LocalPosition(), Vector3(0, 5, 0));
  EXPECT_EQ(panel->frame, 2);
  EXPECT_TRUE(icon->Active());

  animator->Trigger("tOut");
  TestClock::Frames(1, 0.25f);
  EXPECT_TRUE(Is("Out") && animator->Fading());
  EXPECT_FLOAT_EQ(panel->opacity, 0.75f);
  EXPECT_FLOAT_EQ(icon->LocalPosition().y, 8.75f);
  TestClock::Frames(1, 0.75f);
  EXPECT_FALSE(animator->Fading());
  EXPECT_EQ(panel->opacity, 0);

  animator->Play("Idle", 1);
  animator->Advance(0);
  EXPECT_EQ(icon->LocalPosition(), Vector3(0, 10, 0));
}

// This must also work if the last frame of a state is long.
TEST_F(AnimatorTest, KeepsFieldsThatNextStateDoesNotAnimate) {
  for (const float step : {1 / 60.0f, 1 / 30.0f, 0.3f, 2.0f}) {
    Use(R"({"states": [{"name": "Begin", "clip": {"length": 0.5, "curves": {"#/Panel.frame": [[0, 0], [0.5, 10]]}}},
                       {"name": "In", "clip": {"length": 1, "curves": {"#/Panel.opacity": [[0, 0], [1, 1]]}}},
                       {"name": "Idle", "clip": {"curves": {"#.at.x": [[0, 0]]}}}],
            "transitions": [{"from": "Begin", "to": "In", "share": 1}, {"from": "In", "to": "Idle", "share": 1}]})");
    TestClock::Frames(static_cast<int>(1.6f / step) + 1, step);
    EXPECT_TRUE(Is("Idle"));
    EXPECT_EQ(panel->frame, 10) << step;
    EXPECT_EQ(panel->opacity, 1) << step;
  }
}

TEST_F(AnimatorTest, AnimatesScreenComponents) {
  const ContentFiles files{{"resources/open.png", Texture::Make(3, 2)->ToPng()},
                           {"resources/shut.png", Texture::Make(3, 2)->ToPng()}};
  Picture* picture = SceneObject::New("Icon", object)->Add<Picture>();
  Use(R"({"states": [{"name": "Idle", "clip": {
      "curves": {"#Icon/Picture.color.a": [[0, 0.5]], "#Icon/Picture.enabled": [[0, 0]], "#Icon/ScreenRect.at.y": [[0, 7]]},
      "swaps": {"#Icon/Picture.sprite": [[0.5, "@shut"], [0, "@open"]]}}}]})");
  for (const char* sprite : {"open", "shut"}) {
    TestClock::Frames(1, 0.25f);
    EXPECT_TRUE(picture->GetSprite() && picture->GetSprite() == Content::Load<Sprite>(sprite));
  }
  EXPECT_EQ(picture->GetColor(), Color(1, 1, 1, 0.5f));
  EXPECT_EQ(picture->Place().At().y, 7);
  EXPECT_FALSE(picture->Enabled() || picture->Running());
}

// Enabling an UprightRect exchanges the size that the same pose animates.
TEST_F(AnimatorTest, EnablesComponentsBeforeOtherChanges) {
  Display::SetSize(1136, 640);
  SceneObject* window = SceneObject::New("Window", object);
  window->Add<Picture>();
  window->Add<UprightRect>()->SetEnabled(false);
  Display::SetSize(640, 1136);
  Use(R"({"states": [{"name": "Idle", "clip": {"curves": {
      "#Window/ScreenRect.sizeDelta.x": [[0, 10], [0.2, 50]], "#Window/UprightRect.enabled": [[0, 1]]}}}]})");
  TestClock::Frames(1, 0.25f);
  EXPECT_EQ(window->Rect()->SizeDelta().x, 50);
}

// Activating an object runs the hooks of its components, which may change the animator.
TEST_F(AnimatorTest, HandlesPoseThatStopsTheAnimator) {
  SceneObject* icon = SceneObject::New("Icon", object);
  icon->SetActive(false);
  Listener* listener = icon->Add<Listener>();
  const std::function<void()> ends[] = {[&] { animator->SetGraph(nullptr); }, [&] { animator->Restart(); },
                                        [&] { animator->Play("Open", 1); }, [&] { object->SetActive(false); }};
  for (const std::function<void()>& end : ends) {
    listener->onShown = end;
    Use(R"({"states": [{"name": "Idle", "clip": {"curves": {"#Icon.active": [[0, 1]], "#Icon.at.x": [[0, 1]]}}},
                       {"name": "Open", "clip": {"length": 1, "curves": {"#Icon.at.y": [[0, 7]]}}}]})");
    TestClock::Frames(2);
    icon->SetActive(false);
    object->SetActive(true);
  }
  EXPECT_EQ(icon->LocalPosition().y, 7);

  Use(R"({"states": [{"name": "Idle", "clip": {"curves": {"#.active": [[0, 0]], "#.at.x": [[0, 1]]}}}]})");
  TestClock::Frames(2);
  EXPECT_FALSE(object->Active());
}

TEST_F(AnimatorTest, StopsWhenGraphIsUnloaded) {
  const Ref<AnimatorGraph> graph = AnimatorGraph::FromText(R"({"states": [{"name": "Idle"}]})");
  SceneObject::New("Other")->Add<Animator>()->SetGraph(graph);
  Animator* last = SceneObject::New("Last")->Add<Animator>();
  last->SetGraph(AnimatorGraph::FromText(R"({"states": [{"name": "Idle", "clip": {"length": 1}}]})"));
  TestClock::Frames(1, 0.25f);
  Content::Unload(graph.Get());
  TestClock::Frames(1, 0.25f);
  EXPECT_FLOAT_EQ(last->State().share, 0.5f);
}

TEST_F(AnimatorTest, AppliesSpeed) {
  Use(R"({"states": [{"name": "Idle", "clip": {"name": "Walk", "length": 2, "events": [[1, "A"]]}}]})");
  animator->speed = 4;
  TestClock::Frames(1, 0.25f);
  EXPECT_THAT(panel->calls, ElementsAre("A"));
  animator->speed = 0;
  TestClock::Frames(5, 1);
  EXPECT_FLOAT_EQ(animator->State().share, 0.5f);
  ASSERT_EQ(animator->Clips().size(), 1u);
  EXPECT_EQ(animator->Clips()[0].name, "Walk");
  EXPECT_EQ(animator->Clips()[0].length, 2);
}

TEST_F(AnimatorTest, NamesInlineClipAfterItsState) {
  Use(R"({"states": [{"name": "Active", "clip": {"length": 2}}]})");
  ASSERT_EQ(animator->Clips().size(), 1u);
  EXPECT_EQ(animator->Clips()[0].name, "Active");
}

TEST_F(AnimatorTest, CallsEventsWhileNotVisible) {
  animator->hiddenMode = HiddenMode::PoseWhenSeen;
  Use(R"({"states": [{"name": "Idle", "clip": {"curves": {"#.at.x": [[0, 5]]}, "events": [[0.1, "A"]]}}]})");
  TestClock::Frames(2, 1);
  EXPECT_THAT(panel->calls, ElementsAre("A"));
  EXPECT_EQ(object->LocalPosition().x, 0);
  SceneObject::New("Camera")->Add<Camera>();
  TestClock::Frames(1, 1);
  EXPECT_EQ(object->LocalPosition().x, 5);
}

// Two states that lead to each other immediately must not block the program.
TEST_F(AnimatorTest, LimitsStateChangesPerFrame) {
  Use(R"({"states": [{"name": "On", "clip": {"events": [[0, "A"]]}}, {"name": "Off"}],
          "transitions": [{"from": "On", "to": "Off"}, {"from": "Off", "to": "On"}]})");
  TestClock::Frames(1);
  EXPECT_LE(panel->calls.size(), 8u);
}

TEST(AnimatorGraphTest, ReportsErrorsWithPosition) {
  const struct {
    const char* text;
    const char* fault;
  } cases[] = {
      {R"({"transitions": [{"when": "a", "to": "Nowhere"}]})", "transitions[0]: there is no state Nowhere"},
      {R"({"transitions": [{"when": "a > b", "call": "A"}]})", "a is not compared with a number"},
      {R"({"parameters": {"a": "switch"}})", "parameters.a"},
      {R"({"parameters": {"a": "trigger"}, "transitions": [{"when": "!a", "call": "A"}]})",
       "a is not declared as a bool"},
      {R"({"parameters": {"a": false}, "transitions": [{"when": "a = 1", "call": "A"}]})",
       "a is not declared as a number"},
      {R"({"transitions": [{"when": "a && b", "call": "A"}]})", R"(there is no parameter "a && b")"},
  };
  for (const auto& [text, fault] : cases) {
    try {
      AnimatorGraph::FromText(text);
      ADD_FAILURE() << text;
    } catch (const ContentError& error) {
      EXPECT_THAT(error.what(), HasSubstr(fault));
    }
  }
}

}  // namespace
}  // namespace qorv
