#include "ui/widgets/CullToRect.h"

#include <gmock/gmock.h>

#include "engine/screen/ScrollView.h"
#include "foundation/types/Describe.h"
#include "tests/support/TestScreens.h"

namespace qorv {

class TestRow final : public PoolCullNodeData {
  QORV_TYPE(TestRow, PoolCullNodeData)
 public:
  TestRow(const Ref<CullGameObjectPool>& a_pool, int a_number) : PoolCullNodeData(a_pool), number(a_number) {}
  SceneObject* Entry() const { return m_instance.Get(); }
  bool Contains(const Object* a_object) const override { return a_object == m_instance.Get(); }
  int number;
};
QORV_DESCRIBE(TestRow) {}

namespace {

struct CullToRectTest : testing::Test {
  CullToRectTest() {
    entry->MakeRect().SetSizeDelta({100, 50});
    for (int i = 0; i < 100; ++i) {
      rows.push_back(New<TestRow>(pool, i));
      list.AddCullNode(rows.back());
    }
    TestClock::Frames(2);
  }
  // a_distance: from the top of the list
  void ScrollTo(float a_distance) {
    scroll.Content()->SetAtY(a_distance);
    TestClock::Frames(1);
  }
  std::vector<int> Seen() const {
    std::vector<int> seen;
    for (const Ref<TestRow>& row : rows) {
      if (row->Entry()) seen.push_back(row->number);
    }
    return seen;
  }

  TestGame game;
  TestScreen screen = game.OpenTree(R"({
    "rect": {"size": [100, 200]},
    "parts": [{"type": "ScrollView", "horizontal": false, "content": "#Content/ScreenRect"}],
    "children": [
      { "name": "Content",
        "rect": {"anchors": [0, 1, 1, 1], "pivot": [0.5, 1], "size": [0, 0]},
        "parts": [
          {"type": "ColumnLayout"},
          {"type": "FitToContent", "height": "Preferred"},
          {"type": "CullToRect", "m_cullRect": "#"} ] } ]})");
  ScrollView& scroll = *screen.Get<ScrollView>();
  CullToRect& list = *screen.Get<CullToRect>();
  Ref<SceneObject> entry = SceneObject::NewTemplate("Entry");
  Ref<CullGameObjectPool> pool = New<CullGameObjectPool>(entry, screen.Top());
  std::vector<Ref<TestRow>> rows;
};

using testing::ElementsAre;

TEST_F(CullToRectTest, CreatesEntriesOnlyForVisibleRows) {
  EXPECT_FLOAT_EQ(scroll.Content()->Height(), 5000);
  EXPECT_THAT(Seen(), ElementsAre(0, 1, 2, 3));
  EXPECT_EQ(pool->CountAll(), 4);
  const SceneObject* first = rows[0]->Entry();
  ScrollTo(50);
  EXPECT_THAT(Seen(), ElementsAre(1, 2, 3, 4));
  EXPECT_EQ(pool->CountAll(), 4);
  EXPECT_EQ(rows[4]->Entry(), first);
  ScrollTo(75);
  EXPECT_THAT(Seen(), ElementsAre(1, 2, 3, 4, 5));
  EXPECT_EQ(pool->CountAll(), 5);
  ScrollTo(0);
  EXPECT_EQ(pool->CountActive(), 4);
}

TEST_F(CullToRectTest, RemovesHidesAndSortsRows) {
  list.SetCullNodeActive(rows[1].Get(), false);
  TestClock::Frames(2);
  EXPECT_THAT(Seen(), ElementsAre(0, 2, 3, 4));
  list.SetCullNodeActive(rows[1].Get(), true);
  EXPECT_EQ(list.RemoveCullNodeAt(0), rows[0]);
  list.RemoveCullNodeOf(rows[2]->Entry());
  TestClock::Frames(2);
  EXPECT_THAT(Seen(), ElementsAre(1, 3, 4, 5));
  list.SortNodes([](CullNodeData* a, CullNodeData* b) {
    return static_cast<TestRow*>(b)->number - static_cast<TestRow*>(a)->number;
  });
  TestClock::Frames(2);
  EXPECT_THAT(Seen(), ElementsAre(96, 97, 98, 99));
  EXPECT_EQ(list.GetIndex(rows[99]->Entry()), 0);
  list.Clear();
  EXPECT_EQ(pool->CountActive(), 0);
  EXPECT_EQ(list.Owner().ChildCount(), 0);
}

TEST(CullPool, ReleasesOnlyOwnEntriesOnce) {
  const Ref<CullGameObjectPool> pool = New<CullGameObjectPool>(SceneObject::NewTemplate("Entry"), nullptr);
  SceneObject* lent = pool->Get();
  pool->Release(SceneObject::New("Foreign"));
  pool->Release(lent);
  pool->Release(lent);
  EXPECT_EQ(pool->CountInactive(), 1);
  EXPECT_EQ(pool->Get(), lent);
  pool->Clear();
  EXPECT_EQ(pool->CountAll(), 0);
}

}  // namespace
}  // namespace qorv
