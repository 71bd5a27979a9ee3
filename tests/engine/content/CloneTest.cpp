/*
 * Clones scene trees and compares the copy with its source. The fixture builds a template with
 * three children that its panel refers to by list and by map, and the tests add further references
 * before they call SceneObject::Clone. References into the cloned tree must lead to the matching
 * object of the copy, while assets and objects outside the tree stay shared. Destruction is tested
 * as well, since parts that refer to each other form cycles.
 */
#include "engine/content/Clone.h"

#include <gmock/gmock.h>

#include <unordered_map>

#include "driver/TestClock.h"
#include "engine/content/Asset.h"
#include "engine/content/BoundEvent.h"
#include "foundation/types/Describe.h"

namespace qorv {
namespace {

// A plain object that a panel holds both by reference and by value, so that both ways of copying
// are covered.
class Slot final : public Object {
  QORV_TYPE(Slot, Object)
 public:
  Ref<SceneObject> object;
  Ref<Slot> next;
  // Not a described field, so a copy starts at 0 and reads 1 after exactly one call of
  // OnAfterDeserialize.
  int told = 0;
  void OnAfterDeserialize() { ++told; }
};
QORV_DESCRIBE(Slot) {
  QORV_FIELDS(object, next);
  QORV_METHODS(OnAfterDeserialize);
}

class ClonedPanel final : public Component {
  QORV_TYPE(ClonedPanel, Component)
 public:
  std::string title;
  float delay = 0.5f;
  std::vector<Ref<SceneObject>> rows;
  // The keys are references as well. A copy has to enter them under the new objects, because a
  // lookup by a child of the copy would otherwise find nothing.
  std::unordered_map<Ref<SceneObject>, int> order;
  std::optional<Ref<ClonedPanel>> self;
  Ref<Slot> slot;
  Slot own;
  std::vector<Slot> more;
  Ref<DataAsset> settings;
  Ref<SceneObject> outside;
  BoundEvent<> closed;
  Value any;
  int clicks = 0;  // not a described field, so not copied
  // Not described as a field either, but copied through the property "width", which reads and
  // writes it.
  int widest = 0;

  int Width() const { return widest; }
  void SetWidth(int a_width) { widest = a_width; }
  void Close() { ++clicks; }
};
QORV_DESCRIBE(ClonedPanel) {
  QORV_FIELDS(title, delay, rows, order, self, slot, own, more, settings, outside, closed, any);
  type.Property("width", &Self::Width, &Self::SetWidth);
  QORV_METHODS(Close);
}

class PanelSettings final : public DataAsset {
  QORV_TYPE(PanelSettings, DataAsset)
};
QORV_DESCRIBE(PanelSettings) {}

struct CloneTest : testing::Test {
  CloneTest() {
    for (const char* name : {"A", "B", "C"}) {
      SceneObject* row = SceneObject::New(name, source.Get());
      panel->rows.push_back(row);
      // The size is read after the row was added, so A, B and C get 1, 2 and 3.
      panel->order[row] = static_cast<int>(panel->rows.size());
    }
  }
  ~CloneTest() override { DestroyNow(source); }  // needed because the parts may refer to each other
  TestClock clock;
  // Must be declared before the panel, which is added to it during initialization. Both are ready
  // when the constructor body adds the rows.
  Ref<SceneObject> source = SceneObject::NewTemplate("Panel");
  ClonedPanel* panel = source->Add<ClonedPanel>();
};

TEST_F(CloneTest, RedirectsInnerReferencesAndSharesAssets) {
  panel->title = "Shop";
  panel->widest = 12;
  panel->clicks = 3;
  panel->self = panel;
  panel->settings = New<PanelSettings>();
  panel->outside = SceneObject::New("Outside");
  panel->any = panel->rows[2];
  // This entry names its method and is copied with its target redirected. The listener added in
  // the next line is not copied, so raising the event of the copy calls Close once and leaves the
  // source at 3 clicks.
  panel->closed.calls.push_back({panel, "Close", {}});
  panel->closed.Add(panel, &ClonedPanel::Close);
  panel->slot = New<Slot>();
  panel->slot->object = panel->rows[1];
  // The slot refers to itself, so cloning must recognize an object it has already copied instead
  // of following the reference endlessly.
  panel->slot->next = panel->slot;
  panel->own.object = panel->rows[0];
  panel->more.emplace_back().object = panel->rows[2];

  SceneObject* object = SceneObject::Clone(*source);
  ClonedPanel* copy = object->Get<ClonedPanel>();
  EXPECT_EQ(object->Name(), "Panel(Clone)");
  EXPECT_EQ(copy->title, "Shop");
  EXPECT_EQ(copy->widest, 12);
  EXPECT_EQ(copy->clicks, 0);
  EXPECT_EQ(copy->self, Ref<ClonedPanel>(copy));
  EXPECT_EQ(copy->rows[1], object->FindChild("B"));
  EXPECT_EQ(copy->order[object->Child(2)], 3);
  // Checked after the lookup above because operator[] would add an entry for a missing key, which
  // would make the size 4.
  EXPECT_EQ(copy->order.size(), 3u);
  EXPECT_EQ(copy->any.GetObject(), object->Child(2));
  EXPECT_EQ(copy->settings, panel->settings);
  EXPECT_EQ(copy->outside, panel->outside);
  // The slot is neither an asset nor a scene object, but it belongs to the panel and is therefore
  // copied, unlike settings and outside.
  ASSERT_NE(copy->slot, panel->slot);
  EXPECT_EQ(copy->slot->object, object->Child(1));
  EXPECT_EQ(copy->slot->next, copy->slot);
  EXPECT_EQ(copy->slot->told, 1);
  EXPECT_EQ(copy->own.object, object->Child(0));
  EXPECT_EQ(copy->own.told, 1);
  EXPECT_EQ(copy->more[0].object, object->Child(2));

  copy->closed.Raise();
  EXPECT_EQ(copy->clicks, 1);
  EXPECT_EQ(panel->clicks, 3);
  copy->slot->next = panel->slot->next = nullptr;  // resolves the reference cycle, which the owner is responsible for
}

TEST_F(CloneTest, OutlivesItsSource) {
  SceneObject* live = SceneObject::Clone(*source);
  // Copies a copy and then destroys the one in between. Any row still pointing into the destroyed
  // tree would test as false below.
  Ref<SceneObject> copy = SceneObject::Clone(*live);
  Destroy(live);
  TestClock::Frames(1);
  ASSERT_EQ(copy->Get<ClonedPanel>()->rows.size(), 3u);
  for (const Ref<SceneObject>& row : copy->Get<ClonedPanel>()->rows) EXPECT_TRUE(row && row->Shown());
}

TEST_F(CloneTest, CopiesSettingsAndPlacement) {
  source->SetLocalAngles({0, 90, 0});
  source->SetLocalPosition({1, 2, 3});
  source->SetTag("Building");
  source->SetLayer(8);
  source->Child(0)->SetActive(false);
  panel->SetEnabled(false);
  SceneObject* parent = SceneObject::New("Parent");
  parent->SetLocalPosition({10, 0, 0});
  SceneObject* copy = SceneObject::Clone(*source, parent);
  EXPECT_EQ(copy->Parent(), parent);
  // The parent is at x = 10, but the copy keeps its local values, so it moves along with the
  // parent instead of keeping its place in the world.
  EXPECT_EQ(copy->LocalPosition(), Vector3(1, 2, 3));
  EXPECT_EQ(copy->LocalAngles(), Vector3(0, 90, 0));
  EXPECT_EQ(copy->Tag(), "Building");
  EXPECT_EQ(copy->Layer(), 8);
  EXPECT_FALSE(copy->Child(0)->Active());
  EXPECT_TRUE(copy->Child(1)->Shown());
  EXPECT_FALSE(copy->Get<ClonedPanel>()->Running());
}

// The leak check of the test build detects reference cycles that are not freed.
TEST_F(CloneTest, FreesReferenceCyclesWithTheTree) {
  SceneObject* copy = SceneObject::Clone(*source);
  // The component now holds a reference to itself, here and as the target of its event. Destroying
  // the tree has to break both, since reference counts alone would never reach zero.
  copy->Get<ClonedPanel>()->self = copy->Get<ClonedPanel>();
  copy->Get<ClonedPanel>()->closed.calls.push_back({copy->Get<ClonedPanel>(), "Close", {}});
  Destroy(copy);
  TestClock::Frames(1);
}

}  // namespace
}  // namespace qorv
