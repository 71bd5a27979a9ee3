#include "ui/base/UIManager.h"

#include <gmock/gmock.h>

#include "driver/TestClock.h"
#include "engine/animation/Animator.h"
#include "tests/engine/content/ContentFiles.h"

namespace qorv {
namespace {

using testing::ElementsAre;

// Writes screen templates into a content folder and opens them below an object with the tag "Root".
struct UIManagerTest : testing::Test {
  UIManagerTest() {
    root->MakeRect();
    root->SetTag("Root");
    UIManager::OnPopStackChanged.Add(nullptr, [this] { ++stackChanges; });
    UIManager::OnModalOverlayChanged.Add(
        nullptr, [this](SceneObject* a_overlay) { overlays.push_back(a_overlay ? a_overlay->Name() : "none"); });
  }

  // a_more: more members of the object; a_fields: fields of its UIPrefab
  void Screen(int a_tid, const std::string& a_fields = "", const std::string& a_more = "") {
    const std::string id = std::to_string(a_tid);
    files.Write({{"resources/S" + id + ".tree", R"({"rect": {}, "id": )" + id + a_more +
                                                    R"(, "parts": [{"type": "UIPrefab", "m_parentTag": "Root")" +
                                                    a_fields + "}]}"}});
  }
  void Overlay(int a_tid) {
    const std::string id = std::to_string(a_tid);
    files.Write({{"resources/S" + id + ".tree", R"({"rect": {}, "id": )" + id + "}"}});
  }

  std::vector<std::string> Siblings() const {
    std::vector<std::string> names;
    for (int i = 0; i < root->ChildCount(); ++i) {
      if (root->Child(i)->Active()) names.push_back(root->Child(i)->Name().substr(0, root->Child(i)->Name().find('(')));
    }
    return names;
  }
  std::vector<int> OpenTIDs() const {
    std::vector<int> tids;
    for (UIPrefab* ui = manager.GetTopUI(UIManager::MAX_PRIORITY, true); ui; ui = manager.GetNextUI(ui)) {
      tids.push_back(ui->TID());
    }
    return tids;
  }

  TestClock clock;
  ContentFiles files;
  SceneObject* root = SceneObject::New("Root");
  UIManager& manager = UIManager::Get();
  int stackChanges = 0;
  std::vector<std::string> overlays;
};

TEST_F(UIManagerTest, PopReopensDisplacedScreen) {
  Screen(11, R"(, "m_exclusive": true)", R"(, "tag": "Tile")");
  Screen(12, R"(, "m_exclusive": true)", R"(, "tag": "Tile")");
  manager.OpenUI(11);
  manager.PushUI(12);
  EXPECT_THAT(OpenTIDs(), ElementsAre(12));
  EXPECT_EQ(stackChanges, 1);
  manager.PopUI();
  EXPECT_THAT(OpenTIDs(), ElementsAre(11));
  EXPECT_EQ(stackChanges, 2);
  manager.PopUI();
  EXPECT_EQ(stackChanges, 2);
  EXPECT_EQ(manager.CloseUIsWithTag("Untagged"), 0);
  EXPECT_EQ(manager.CloseUIsWithTag("Tile"), 11);
}

TEST_F(UIManagerTest, PlacesOverlayBelowTopmostModalScreen) {
  Overlay(900);
  Overlay(901);
  Screen(1, R"(, "m_priority": 50, "m_modalTID": 900)");
  Screen(2, R"(, "m_priority": 50)");
  Screen(3, R"(, "m_priority": 60, "m_modalTID": 901)");
  manager.OpenUI(1);
  manager.OpenUI(2);
  EXPECT_THAT(Siblings(), ElementsAre("S2", "S900", "S1"));
  EXPECT_THAT(OpenTIDs(), ElementsAre(1, 2));
  manager.OpenUI(3);
  EXPECT_THAT(Siblings(), ElementsAre("S2", "S1", "S901", "S3"));
  manager.CloseUI(3);
  EXPECT_THAT(Siblings(), ElementsAre("S2", "S900", "S1"));
  overlays.clear();
  manager.CloseUI(1);
  EXPECT_THAT(overlays, ElementsAre("none"));
  EXPECT_THAT(Siblings(), ElementsAre("S2"));
  EXPECT_FALSE(manager.ModalOverlay());
}

TEST_F(UIManagerTest, ReusesClosedScreens) {
  Screen(1);
  Screen(2, R"(, "m_allowMultiple": true)");
  Screen(3, R"(, "m_destroyOnClose": true)");
  const Ref<UIPrefab> single = manager.OpenUI(1);
  int shows = 0;
  single->OnShow.Add(nullptr, [&](bool a_isShown) { shows += a_isShown; });
  manager.OpenUI(2);
  EXPECT_EQ(manager.OpenUI(1), single.Get());
  EXPECT_THAT(OpenTIDs(), ElementsAre(1, 2));
  EXPECT_EQ(shows, 1);

  const Ref<UIPrefab> first = manager.GetUI(2);
  const Ref<UIPrefab> second = manager.OpenUI(2);
  EXPECT_NE(first, second);
  EXPECT_EQ(manager.GetUI(2), second.Get());
  manager.CloseUI(second.Get());
  EXPECT_EQ(manager.OpenUI(2), second.Get());
  manager.CloseUI(2);
  EXPECT_FALSE(manager.IsOpen(2));
  manager.OpenUI(2);
  manager.DestroyUI(2);
  TestClock::Frames(1);
  EXPECT_EQ(Ref<UIPrefab>(first) != nullptr, Ref<UIPrefab>(second) == nullptr);

  // A screen that will be destroyed at the end of the frame is not reused.
  const Ref<UIPrefab> old = manager.OpenUI(3);
  manager.CloseUI(3);
  const Ref<UIPrefab> anew = manager.OpenUI(3);
  EXPECT_NE(old, anew);
  TestClock::Frames(1);
  EXPECT_TRUE(anew);
  EXPECT_FALSE(old);
  EXPECT_FALSE(manager.OpenUI(0));
  EXPECT_FALSE(manager.OpenUI(99));
}

TEST_F(UIManagerTest, ClosesScreenWithoutRequestedComponent) {
  Screen(1);
  EXPECT_TRUE(manager.OpenUI<UIPrefab>(1));
  EXPECT_FALSE(manager.OpenUI<Animator>(1));
  TestClock::Frames(1);
  EXPECT_THAT(Siblings(), ElementsAre());
  EXPECT_TRUE(manager.OpenUI<UIPrefab>(1));
}

TEST_F(UIManagerTest, ClearsScreensUpToPriority) {
  Screen(1, R"(, "m_priority": 10)");
  Screen(2, R"(, "m_priority": 20)");
  Screen(3, R"(, "m_priority": 30)");
  for (int tid : {3, 1, 2}) manager.PushUI(tid);
  manager.ClearUIs(20, false);
  EXPECT_THAT(OpenTIDs(), ElementsAre(3, 2));
  EXPECT_EQ(stackChanges, 4);
  manager.ClearUIs(20, true);
  EXPECT_THAT(OpenTIDs(), ElementsAre(3));
  EXPECT_EQ(stackChanges, 4);
}

TEST_F(UIManagerTest, CachesOneInstancePerFrame) {
  Screen(1, R"(, "m_destroyOnClose": true)");
  Screen(2, "", R"(, "active": false)");
  const auto count = [&] { return root->ChildCount(); };
  for (const int tid : {1, 2}) manager.CacheUI(tid, 3, 1);
  for (int frames = 0; count() < 3 && frames < 20; ++frames) {
    const int before = count();
    TestClock::Frames(1);
    EXPECT_LE(count() - before, 1);
  }
  EXPECT_EQ(count(), 3);  // templates that start inactive are not attached to their parent yet
  TestClock::Frames(2);
  for (const int tid : {1, 2}) {
    EXPECT_FALSE(manager.IsOpen(tid));
    const Ref<UIPrefab> opened = manager.OpenUI(tid);
    ASSERT_TRUE(opened);
    EXPECT_EQ(opened->TID(), tid);
  }
  EXPECT_EQ(count(), 4);
}

// A screen whose animation clips call UIPrefab's callbacks.
constexpr const char* c_animated = R"({"rect": {}, "id": 1, "parts": [
  {"type": "UIPrefab", "m_animator": "#/Animator"},
  {"type": "Animator", "graph": {"transitions": [
    {"when": "bShow", "events": [[0.2, "OnOpenBegin"], [0.4, "OnOpenComplete"]]},
    {"from": "bShow", "when": "!bShow", "after": 0.3, "call": "OnCloseComplete"}]}}]})";

TEST_F(UIManagerTest, ChangesStateWithAnimations) {
  files.Write({{"resources/S1.tree", c_animated}});
  const Ref<UIPrefab> screen = manager.OpenUI(1);
  std::vector<UIState> states{screen->State()};
  screen->OnStateChange.Add(nullptr, [&](UIState a_state) { states.push_back(a_state); });
  screen->CloseSelf();  // before the opening animation has begun
  EXPECT_FALSE(screen->Running());
  EXPECT_THAT(states, ElementsAre(UIState::Opening, UIState::Closed));

  states.clear();
  manager.OpenUI(1);
  TestClock::Frames(6);
  screen->CloseSelf();
  manager.OpenUI(1);  // cancels the closing
  TestClock::Frames(6);
  EXPECT_TRUE(screen->Running());
  screen->CloseSelf();
  TestClock::Frames(6);
  EXPECT_FALSE(screen->Running());
  using enum UIState;
  EXPECT_THAT(states, ElementsAre(Opening, Open, Closing, Opening, Open, Closing, Closed));
}

}  // namespace
}  // namespace qorv
