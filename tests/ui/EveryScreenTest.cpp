// Opens each tree of content/resources/UI on displays of three shapes, with all texts lengthened by half. No text may
// be cut off, controls must be large enough for a finger and may not react to touches on others, and nothing may be too
// close to the edge.
#include <gtest/gtest.h>

#include <filesystem>

#include "driver/screens/CoveredContent.h"
#include "driver/screens/ScreenChecks.h"
#include "driver/screens/TouchFaults.h"
#include "engine/content/Content.h"
#include "engine/screen/Button.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Display.h"
#include "engine/screen/LayoutGroup.h"
#include "tests/support/TestScreens.h"
#include "ui/base/UIPrefab.h"

namespace qorv {
namespace {

constexpr const char* c_folder = "content/resources/UI";

std::vector<std::string> Folders() {
  std::vector<std::string> names;
  std::error_code missing;
  for (const auto& entry : std::filesystem::directory_iterator(c_folder, missing)) {
    if (entry.is_directory()) names.push_back(entry.path().filename());
  }
  std::ranges::sort(names);
  return names;
}

// Also shows those buttons of each row and column that depend on the state of the game.
void ShowAllButtons(const SceneObject& a_screen) {
  for (const LayoutGroup* group : a_screen.GetAllInChildren<LayoutGroup>()) {
    for (int i = 0; i < group->Owner().ChildCount(); ++i) {
      SceneObject* child = group->Owner().Child(i);
      if (child->Get<Button>()) child->SetActive(true);
    }
  }
}

class EveryScreenTest : public testing::TestWithParam<std::string> {};

TEST_P(EveryScreenTest, FitsTextsAndTouchTargets) {
  TestGame game("Trained");
  for (const auto& entry : std::filesystem::recursive_directory_iterator(c_folder + ("/" + GetParam()))) {
    if (entry.path().extension() != ".tree") continue;
    const std::string name = entry.path().lexically_relative("content/resources").replace_extension();
    const Ref<SceneObject> tree = Content::Load<SceneObject>(name);
    if (!tree || tree->Get<Canvas>()) continue;
    const TestScreen screen = game.Open(name);
    TestClock::Frames(10, 0.05f);
    if (!screen.IsOpen()) continue;  // some screens close if they have no content
    LengthenTexts(*screen.Top());
    for (const auto& [width, height] : {std::pair(1136, 640), {800, 1280}, {2532, 1170}}) {
      Display::SetSize(width, height);
      TestClock::Frames(2, 0.05f);
      for (const std::string& fault : FindLayoutFaults(*screen.Top())) {
        ADD_FAILURE() << name << " at " << width << " x " << height << ": " << fault;
      }
      for (const CoveredContent& touched : FindTouchFaults()) {
        ADD_FAILURE() << name << " at " << width << " x " << height << ": " << touched.fault;
      }
      if (!tree->Get<UIPrefab>()) continue;  // other trees show alternative contents at the same time
      for (const CoveredContent& covered : CoveredContent::FindAll()) {
        ADD_FAILURE() << name << " at " << width << " x " << height << ": " << covered.fault;
      }
    }
    ShowAllButtons(*screen.Top());
    TestClock::Frames(1, 0.05f);
    for (const CoveredContent& touched : FindTouchFaults()) {
      ADD_FAILURE() << name << " with all buttons: " << touched.fault;
    }
    DestroyNow(screen.Top());
    TestClock::Frames(1);
  }
}

// These screens replace each other when a tab is tapped. A second tap at the same place must reach a tab again.
TEST(SocialScreensTest, HaveTabsAtSamePlace) {
  TestGame game("Trained");
  for (const auto& [width, height] : {std::pair(1136, 640), {1080, 2340}}) {
    std::vector<Vector3> places;
    for (const char* name : {"FriendsUI", "MailboxPanel", "GuildSearchUI"}) {
      const TestScreen screen = game.Open(name);
      Display::SetSize(width, height);
      TestClock::Frames(10, 0.05f);
      places.push_back(screen.Find("Column/Tabs")->Position());
      DestroyNow(screen.Top());
    }
    EXPECT_EQ(places[0], places[1]);
    EXPECT_EQ(places[0], places[2]);
  }
}

INSTANTIATE_TEST_SUITE_P(UI, EveryScreenTest, testing::ValuesIn(Folders()),
                         [](const auto& a_info) { return a_info.param; });

}  // namespace
}  // namespace qorv
