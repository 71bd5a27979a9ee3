// Players repeat a tap after about a second if the device is slow. In the meantime, a button may have appeared there.
#include <gtest/gtest.h>

#include "driver/game/TestFingers.h"
#include "engine/content/Content.h"
#include "engine/screen/Button.h"
#include "engine/screen/ScreenRect.h"
#include "tests/support/TestScreens.h"
#include "ui/base/MainUICanvas.h"

namespace qorv {

TEST(LateTapTest, ButtonsWithoutQuestionIgnoreRepeatedTap) {
  const std::pair<const char*, std::vector<const char*>> trees[] = {
      {"UI/Crystals/CrystalInspectionUI", {"Upgrade", "Remove"}},
      {"UI/Friends/PlayerProfileDetailsUI", {"Promote", "Demote", "Deny", "Approve", "Part", "Revoke"}},
      {"UI/Guild/GuildMemberEntry", {"Deny", "Approve"}}};
  const TestGame game;
  for (const auto& [tree, names] : trees) {
    const Ref<SceneObject> content = Content::Load<SceneObject>(tree);
    ASSERT_TRUE(content) << tree;
    for (const char* name : names) {
      SceneObject& button = *SceneObject::Clone(*SeenScreen(content.Get()).Find(name), &game.Canvas().Owner());
      int taps = 0;
      button.Get<Button>()->onClick.Clear();
      button.Get<Button>()->onClick.Add(nullptr, [&taps] { ++taps; });
      const auto tapAfter = [&](int a_seconds) {
        TestClock::Frames(30 * a_seconds, 1.0f / 30);
        const auto corners = button.Rect()->Corners();
        TestFingers::TapPixel(((corners[0] + corners[2]) * 0.5f).XY());
        return taps;
      };
      button.SetActive(false);
      tapAfter(1);
      button.SetActive(true);
      EXPECT_EQ(tapAfter(1), 0) << tree << " " << name;
      EXPECT_EQ(tapAfter(2), 1) << tree << " " << name;
      DestroyNow(&button);
    }
  }
}

}  // namespace qorv
