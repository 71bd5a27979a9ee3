/*
 * Checks the scene helper functions on a small tree of objects that is built anew under `top` for
 * each test. Many helpers also receive `gone`, a reference to an object already destroyed, and
 * must then do nothing or return an empty result. ScrollTest extends the fixture with a scroll
 * view whose sizes give round numbers, so that expected positions can be worked out by hand. Tests
 * that depend on layout or on delayed destruction run frames through `clock`.
 */
#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Display.h"
#include "engine/screen/Label.h"
#include "engine/screen/LayoutGroup.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/Toggle.h"
#include "engine/sound/SoundComponents.h"
#include "engine/view/Drawn.h"
#include "foundation/types/Describe.h"
#include "platform/scene/Control_Extensions.h"
#include "platform/scene/GameObject_Extension.h"
#include "platform/scene/ScrollRect_Extension.h"
#include "platform/scene/Transform_Extension.h"

namespace qorv {

// A cube with a side length of 2.
class DrawnCube final : public Drawn {
  QORV_TYPE(DrawnCube, Drawn)
 public:
  // The position is the centre and {2, 2, 2} the full size, so a cube at x = 10 reaches from 9 to
  // 11.
  Bounds Box() const override { return {Owner().Position(), {2, 2, 2}}; }
};
QORV_DESCRIBE(DrawnCube) {}

namespace {

struct SceneExtensions : testing::Test {
  SceneObject* Add(std::string a_name, SceneObject* a_parent) { return SceneObject::New(std::move(a_name), a_parent); }

  // Members are constructed in order of declaration, so the clock exists before the scene objects
  // and is destroyed after them.
  TestClock clock;
  SceneObject* top = SceneObject::New("top");
  // Refers to an object that is destroyed before the test body starts, which is a different case
  // from a null pointer.
  Ref<SceneObject> gone = [] {
    Ref<SceneObject> object = SceneObject::New("gone");
    DestroyNow(object);
    return object;
  }();
};

using Objects = GameObject_Extension;

TEST_F(SceneExtensions, FindsComponentsByName) {
  // The inactive "Icon" comes first. A search that includes inactive objects stops at it, and one
  // that skips them has to go on to the second.
  SceneObject* hidden = Add("Icon", top);
  hidden->SetActive(false);
  hidden->Add<DrawnCube>();
  SceneObject* shown = Add("Icon", top);
  shown->Add<DrawnCube>();
  top->Add<DrawnCube>();
  EXPECT_EQ(Objects::GetComponentWithName<DrawnCube>(top, "Icon", false), shown->Get<DrawnCube>());
  EXPECT_EQ(Objects::GetComponentWithName<DrawnCube>(top, "Icon", true), hidden->Get<DrawnCube>());
  // The search starts with the given object itself, not with its children.
  EXPECT_EQ(Objects::GetComponentWithName<DrawnCube>(top, "top", false), top->Get<DrawnCube>());
  EXPECT_EQ(Objects::GetComponentWithName<DrawnCube>(top, "icon", true), nullptr);
  EXPECT_EQ(Objects::GetComponentWithName<DrawnCube>(gone, "gone", true), nullptr);

  // Takes the inactive object too, and returns the component it has changed.
  EXPECT_EQ(Objects::SetBehaviorEnabled<DrawnCube>(top, "Icon", false), hidden->Get<DrawnCube>());
  EXPECT_FALSE(hidden->Get<DrawnCube>()->Enabled());
  Objects::SetChildObjectActive(top, "Icon", true);
  EXPECT_TRUE(hidden->Active());
  // A name that is not found is ignored.
  Objects::SetChildObjectActive(top, "none", true);
}

TEST_F(SceneExtensions, SetsLabelsAndPicturesByName) {
  SceneObject* child = Add("Title", top);
  // The label is found although its object is inactive.
  child->SetActive(false);
  auto* label = child->Add<Label>();
  Objects::SetLabelText(top, "Title", "Hello");
  EXPECT_EQ(label->Text(), "Hello");
  auto* picture = Add("Icon", top)->Add<Picture>();
  picture->SetSprite(New<Sprite>());
  Objects::SetImage(top, "Icon", nullptr);
  EXPECT_FALSE(picture->GetSprite());
}

TEST_F(SceneExtensions, FindsNodesDepthFirstIgnoringCase) {
  // "HEAD" lies one level deeper than "head" but in an earlier branch, so a search level by level
  // would return the wrong one.
  SceneObject* deep = Add("HEAD", Add("Body", top));
  SceneObject* direct = Add("head", top);
  EXPECT_EQ(TransformUtils::FindNode(top, "Head"), deep);
  // Unlike GetComponentWithName, FindNode does not test the object it starts from.
  EXPECT_EQ(TransformUtils::FindNode(direct, "head"), nullptr);
  EXPECT_EQ(TransformUtils::FindNode(gone, "head"), nullptr);

  SceneObject* copy = Add("Tower(Clone)", top);
  EXPECT_EQ(Objects::FindOrFindClone("Tower"), copy);
  // The suffix is only added to the requested name, never removed from it, so this does not find
  // "Tower(Clone)".
  EXPECT_EQ(Objects::FindOrFindClone("Tower(Clone)(Clone)"), nullptr);
  // The exact name wins over the clone, even though the clone was added first.
  SceneObject* plain = Add("Tower", top);
  EXPECT_EQ(Objects::FindOrFindClone("Tower"), plain);
}

TEST_F(SceneExtensions, SetsPropertiesOfWholeTrees) {
  SceneObject* deep = Add("deep", Add("child", top));
  Objects::SetLayerRecursive(top, 9);
  Objects::SetHideFlagsRecursive(top, ObjectFlags::Hidden);
  EXPECT_EQ(deep->Layer(), 9);
  EXPECT_EQ(deep->Flags(), ObjectFlags::Hidden);
  Objects::SetLayerRecursive(gone, 9);

  Objects::AddRequiredClickAudio(top);
  // The second call finds the component of the first and adds no other.
  Objects::AddRequiredClickAudio(top);
  Objects::AddRequiredStepAudio(gone);
  EXPECT_EQ(top->GetAllInChildren<ClickSound>().size(), 1u);
}

TEST_F(SceneExtensions, CalculatesBoundsOfVisibleParts) {
  top->SetPosition({5, 0, 0});
  // Without visible parts the result is an empty box at the object's own position.
  EXPECT_EQ(Objects::GetTotalBounds(top), Bounds({5, 0, 0}, {}));
  for (const float x : {10.0f, 20.0f, 30.0f}) {
    SceneObject* child = Add("child", top);
    child->SetPosition({x, 0, 0});
    // Leaves one cube that counts: the one at 20 has a disabled component and the one at 30 an
    // inactive object.
    child->Add<DrawnCube>()->SetEnabled(x != 20);
    child->SetActive(x != 30);
  }
  // The box starts as the point x = 5 of `top` and grows to take in the cube from 9 to 11, hence 5
  // to 11.
  EXPECT_EQ(Objects::GetTotalBounds(top), Bounds::FromCorners({5, -1, -1}, {11, 1, 1}));
  EXPECT_EQ(Objects::GetTotalBounds(gone), Bounds());
}

TEST_F(SceneExtensions, DestroysObjectsInNextFrame) {
  const Ref<SceneObject> object = Add("object", top), other = Add("other", top);
  Objects::DestroyAfter(object);
  Objects::DestroyAfter(other);
  Objects::DestroyAfter(gone);
  // An object may be destroyed by other means while its delayed destruction is pending, and the
  // next frame must cope with that.
  DestroyNow(other);
  EXPECT_TRUE(object);
  clock.Frames(1);
  EXPECT_FALSE(object);
}

TEST_F(SceneExtensions, KeepsWorldPositionUnderNewParent) {
  SceneObject* object = Add("object", top);
  object->SetPosition({1, 2, 3});
  object->SetAngles({0, 90, 0});
  object->SetLocalScale({2, 3, 4});
  SceneObject* parent = Add("parent", top);
  parent->SetPosition({5, 5, 5});
  parent->SetLocalScale({4, 1, 1});
  Transform_Extension::SetParentWorldPositionStays(object, parent);
  EXPECT_EQ(object->Parent(), parent);
  EXPECT_EQ(object->Position(), Vector3(1, 2, 3));
  // 0.5 is the quotient of the x scales, 2 / 4. The y and z scales get the same value, not 3 / 1
  // and 4 / 1.
  EXPECT_EQ(object->LocalScale(), Vector3(0.5f, 0.5f, 0.5f));

  // Keep::Local leaves the local scale at 0.5 while the object is detached, so the check below can
  // tell that it has not changed.
  object->SetParent(nullptr, Keep::Local);
  // A parent scale of 0 cannot be divided by, so the object keeps the scale it has.
  parent->SetLocalScale({0, 1, 1});
  Transform_Extension::SetParentWorldPositionStays(object, parent);
  EXPECT_EQ(object->LocalScale(), Vector3(0.5f, 0.5f, 0.5f));
  Transform_Extension::SetParentWorldPositionStays(gone, parent);

  Transform_Extension::Reset(object);
  EXPECT_EQ(object->LocalPosition(), Vector3());
  EXPECT_EQ(object->LocalScale(), Vector3::One);
}

TEST_F(SceneExtensions, IgnoresUnchangedValues) {
  auto* toggle = top->Add<Toggle>();
  int told = 0;
  toggle->onChanged.Add(nullptr, [&](bool) { ++told; });
  // Setting the present value must not raise onChanged.
  Toggle_Extension::SetIsOn(toggle, toggle->On());
  EXPECT_EQ(told, 0);
  Toggle_Extension::SetIsOn(toggle, !toggle->On());
  EXPECT_EQ(told, 1);
  Behaviour_Extension::SetEnabled(toggle, false);
  EXPECT_FALSE(toggle->Enabled());
  const Ref<Toggle> ended = toggle;
  DestroyNow(toggle);
  Toggle_Extension::SetIsOn(ended, true);
  Behaviour_Extension::SetEnabled(nullptr, true);
}

struct ScrollTest : SceneExtensions {
  // The content is larger than the view by 100 in both directions, so one unit of offset equals
  // 0.01 of the scroll position.
  ScrollTest() {
    Display::SetSize(1000, 1000);
    SceneObject* canvas = &SceneObject::New("Canvas")->Add<Canvas>()->Owner();
    view = SceneObject::New("View", canvas)->Add<ScrollView>();
    view->Place().SetSizeDelta({200, 100});
    content = &SceneObject::New("Content", &view->Owner())->MakeRect();
    content->SetSizeDelta({300, 200});
    view->SetContent(content);
    // Position {0, 0} shows the lower left corner of the content. It is set last, when both sizes
    // and the content are known.
    view->SetPosition({0, 0});
  }
  // a_at is the offset from the lower left corner of the content.
  ScreenRect* Item(Vector2 a_at, Vector2 a_size) {
    ScreenRect* item = &SceneObject::New("Item", &content->Owner())->MakeRect();
    // With anchors and pivot in the lower left corner, a_at is the distance between the two lower
    // left corners.
    item->SetAnchors({0, 0}, {0, 0});
    item->SetPivot({0, 0});
    item->SetAt(a_at);
    item->SetSizeDelta(a_size);
    return item;
  }
  void ExpectPosition(float a_x, float a_y) {
    EXPECT_NEAR(view->Position().x, a_x, 1e-5f);
    EXPECT_NEAR(view->Position().y, a_y, 1e-5f);
  }

  ScrollView* view = nullptr;
  ScreenRect* content = nullptr;
};

TEST_F(ScrollTest, MovesJustFarEnoughToShowAnItem) {
  // With vertical scrolling off, y has to stay 0 although the item lies above the visible part.
  view->vertical = false;
  ScreenRect* item = Item({160, 150}, {50, 20});
  ScrollRect_Extension::MoveToItem(view, item);
  // The item ends at 160 + 50 = 210 and the view shows 0 to 200, so it moves by 10 of 100.
  ExpectPosition(0.1f, 0);
  const Vector2 before = view->Position();
  // An item that is already visible does not move the view.
  ScrollRect_Extension::MoveToItem(view, item);
  EXPECT_EQ(view->Position(), before);

  view->vertical = true;
  ScrollRect_Extension::MoveToItem(view, item);  // shows the item's lower right corner
  // The item's upper edge is at 150 + 20 = 170. With a view height of 100 the offset is 70 of 100.
  ExpectPosition(0.1f, 0.7f);
  ScrollRect_Extension::MoveToItem(view, Item({0, 80}, {10, 10}));
  // Both values match the item's lower left corner: 0 / 100 and 80 / 100.
  ExpectPosition(0, 0.8f);
  // A missing item and, below, a view without content are both ignored.
  ScrollRect_Extension::MoveToItem(view, nullptr);
  view->SetContent(nullptr);
  ScrollRect_Extension::MoveToItem(view, item);
}

TEST_F(ScrollTest, IncludesPaddingOfList) {
  view->vertical = false;
  Item({0, 0}, {100, 20});
  ScreenRect* item = Item({100, 0}, {80, 20});
  auto* group = content->Owner().Add<RowLayout>();
  // The items end at 100 + 80 = 180, which is already visible. Only the padding of 30 brings the
  // end to 210 and the position to 0.1.
  group->SetPadding({.right = 30});
  group->SetDrivesWidth(false);
  // The layout group needs a frame to arrange the items before their places can be used.
  clock.Frames(1);
  ScrollRect_Extension::MoveToItem(view, item);
  ExpectPosition(0.1f, 0);
}

TEST_F(ScrollTest, CentersAnItem) {
  ScrollRect_Extension::CenterToItem(view, Item({130, 90}, {20, 20}));
  // The item's centre is (140, 100). Less half the view, (100, 50), this gives the offset (40, 50)
  // of 100.
  ExpectPosition(0.4f, 0.5f);
  ScrollRect_Extension::CenterToItem(view, Item({280, 0}, {20, 20}));
  // The centre (290, 10) would need the offset (190, -40), which is limited to the range 0 to 1.
  ExpectPosition(1, 0);
}

}  // namespace
}  // namespace qorv
