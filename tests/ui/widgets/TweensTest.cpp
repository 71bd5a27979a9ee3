#include <gmock/gmock.h>

#include <set>

#include "driver/TestClock.h"
#include "engine/screen/Effects.h"
#include "engine/screen/LayoutGroup.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/SizeHint.h"
#include "ui/widgets/MoveToPopup.h"
#include "ui/widgets/UITween.h"

namespace qorv {
namespace {

using testing::ElementsAre;

const Easing::Ease c_linear = Easing::GetEase(Easing::EasingFunc::Linear);

struct TweensTest : testing::Test {
  TweensTest() { object->MakeRect(); }
  std::function<void()> Note(const char* a_name) {
    return [this, a_name] { calls.emplace_back(a_name + std::to_string(pass)); };
  }
  // The first pass runs at the end of the frame in which the sequence was created.
  void Passes(int a_count) {
    for (int i = 0; i < a_count; ++i) {
      ++pass;
      TestClock::Frames(1);
    }
  }

  TestClock clock;
  SceneObject* object = SceneObject::New("Object");
  std::vector<std::string> calls;
  int pass = 0;
};

TEST_F(TweensTest, EndsOneStepPerFrame) {
  UITween::On(object).Call(Note("f")).Call(Note("g")).Wait(0).Call(Note("h"));
  Passes(6);
  EXPECT_THAT(calls, ElementsAre("f1", "g2", "h4"));
}

TEST_F(TweensTest, MovesInEachFrameAfterAWeek) {
  clock.Pass(7 * 24 * 3600);
  Clock::Install(&clock);  // restarts the game time at the clock's value
  UITween::On(object).MoveToLocalPosition({8, 0, 0}, 1, c_linear);
  std::set<float> positions;
  for (int i = 0; i < 60; ++i) {
    TestClock::Frames(1, 1 / 60.0f);
    positions.insert(object->LocalPosition().x);
  }
  EXPECT_GE(positions.size(), 59u);
}

TEST_F(TweensTest, KillDiscardsQueuedSteps) {
  UITween::On(object).Wait(10).Call(Note("old"));
  Passes(1);
  UITween::Kill(object);
  UITween::On(object).Call(Note("new"));
  Passes(3);
  EXPECT_THAT(calls, ElementsAre("new2"));

  // If no further steps are queued, the running step continues.
  UITween::On(object).MoveToLocalPosition({8, 0, 0}, 0.25f, c_linear);
  Passes(2);
  UITween::Kill(object);
  UITween::On(object).Call(Note("last"));
  Passes(4);
  EXPECT_EQ(object->LocalPosition(), Vector3(8, 0, 0));
  EXPECT_EQ(calls.size(), 2u);
  UITween::On(object).Call(Note("never"));
  UITween::Kill(object);
  Passes(2);
  EXPECT_EQ(calls.size(), 2u);
}

TEST_F(TweensTest, StepsCanStartSequencesAndDestroyTarget) {
  SceneObject* other = SceneObject::New("Other");
  other->MakeRect();
  UITween::On(object).Call([&] {
    UITween::On(other).Call(Note("other"));
    DestroyNow(object);
  });
  UITween::On(SceneObject::New("Of the world")).Call(Note("never"));
  Passes(3);
  EXPECT_THAT(calls, ElementsAre("other2"));
  UITween::On(other).WaitWhile([&] { return pass >= 6; }).Call(Note("after"));  // waits until the condition is true
  Passes(5);
  EXPECT_THAT(calls, ElementsAre("other2", "after7"));
}

TEST_F(TweensTest, MoveToPopupRestoresGroup) {
  SceneObject* parent = SceneObject::New("Parent");
  SceneObject* place = SceneObject::New("Place");
  parent->MakeRect();
  place->MakeRect();
  object->SetParent(parent, Keep::Local);
  SceneObject::New("Sibling", parent)->MakeRect();
  auto* group = object->Add<FadeGroup>();
  int done = 0;
  MoveToPopup::Popup(group, 3, true, false, [&] { ++done; }, place);
  EXPECT_EQ(group->Opacity(), 0);
  EXPECT_EQ(object->Parent(), place);
  EXPECT_FALSE(group->Interactive());
  TestClock::Frames(5);
  EXPECT_EQ(group->Opacity(), 1);
  TestClock::Frames(22);
  EXPECT_EQ(object->Parent(), place);
  TestClock::Frames(6);
  EXPECT_EQ(object->Parent(), parent);
  EXPECT_EQ(object->Order(), 0);
  EXPECT_TRUE(group->Interactive());
  EXPECT_EQ(group->Opacity(), 1);
  EXPECT_EQ(done, 1);

  MoveToPopup::Remove(group, false, [&] { ++done; });  // the group is not shown
  EXPECT_EQ(done, 1);
  MoveToPopup::Popup(group, MoveToPopup::c_untilRemoved, false, true, nullptr, place);
  TestClock::Frames(100);
  EXPECT_EQ(object->Parent(), place);
  const Vector3 before = object->Position();
  parent->SetPosition({30, 40, 0});  // as when the display is rotated
  parent->SetLocalScale({2, 2, 2});
  place->SetPosition({-5, 0, 0});
  TestClock::Frames(1);
  EXPECT_EQ(object->Position(), before + Vector3(30, 40, 0));
  EXPECT_EQ(object->WorldScale(), Vector3(2, 2, 2));
  object->SetLocalScale(Vector3::One);  // the end of an animation
  MoveToPopup::Remove(group, false, [&] { ++done; });
  EXPECT_EQ(object->Parent(), parent);
  EXPECT_EQ(object->LocalScale(), Vector3::One);
  EXPECT_EQ(done, 2);
}

TEST_F(TweensTest, MoveToPopupKeepsPlacesInLayout) {
  SceneObject* row = SceneObject::New("Row");
  SceneObject* popup = SceneObject::New("Popup");
  row->Add<RowLayout>();
  popup->MakeRect();
  std::vector<FadeGroup*> groups;
  for (const char* name : {"First", "Second", "Third"}) {
    groups.push_back(SceneObject::New(name, row)->Add<FadeGroup>());
    groups.back()->Owner().Add<SizeHint>()->SetPreferredWidth(30);
  }
  TestClock::Frames(1);
  const float before = groups[2]->Place().At().x;
  for (const int index : {1, 0}) {
    MoveToPopup::Popup(groups[index], MoveToPopup::c_untilRemoved, false, true, nullptr, popup);
  }
  TestClock::Frames(1);
  EXPECT_EQ(groups[2]->Place().At().x, before);
  for (const int index : {1, 0}) MoveToPopup::Remove(groups[index], false);
  for (int index = 0; index < 3; ++index) EXPECT_EQ(groups[index]->Owner().Order(), index);
  EXPECT_EQ(row->ChildCount(), 3);
}

}  // namespace
}  // namespace qorv
