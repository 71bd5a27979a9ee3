#include "client/combat/CombatIconDisplay.h"

#include "assets/AssetFactory.h"
#include "driver/TestClock.h"
#include "engine/content/Content.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"

namespace qorv {
namespace {

constexpr int32_t c_icon = 7009133;

struct CombatIconsTest : testing::Test {
  TestClock clock;
  Ref<SceneObject> unit = SceneObject::New("Unit");
  Ref<CombatIconDisplay> icons = New<CombatIconDisplay>();

  CombatIconsTest() {
    Content::SetFolder("content");
    AssetFactory::Instance();
    icons->CreateIconContainer(unit.Get(), {0, 9, 0});
  }
  static void Seconds(double a_seconds) { TestClock::Frames(static_cast<int>(a_seconds * 8)); }
  bool IsShown() const { return unit->GetInChildren<StatusEffectIndicator>() != nullptr; }
};

}  // namespace

TEST_F(CombatIconsTest, HidesIconIfRequestedAgainTooSoon) {
  icons->ShowCombatIcon(c_icon, false);
  EXPECT_TRUE(IsShown());
  Seconds(1);
  icons->ShowCombatIcon(c_icon, false);
  EXPECT_FALSE(IsShown());
  Seconds(2);
  icons->ShowCombatIcon(c_icon, false);  // the time since the last request counts
  EXPECT_FALSE(IsShown());
  Seconds(3);
  icons->ShowCombatIcon(c_icon, false);
  EXPECT_TRUE(IsShown());
}

TEST_F(CombatIconsTest, ShowsStillIconAfterAnimatedOne) {
  icons->ShowCombatIcon(c_icon, true);
  Seconds(2);
  icons->ShowCombatIcon(c_icon + 1, false);
  ASSERT_TRUE(IsShown());
  const SceneObject& icon = unit->GetInChildren<StatusEffectIndicator>()->Owner();
  EXPECT_EQ(icon.Get<Picture>()->GetColor().a, 1);
  EXPECT_EQ(icon.LocalPosition().y, 0);
}

TEST_F(CombatIconsTest, ReturnsIconsToPool) {
  icons->ShowCombatIcon(c_icon, false);
  Seconds(3.25);
  EXPECT_EQ(unit->GetAllInChildren<StatusEffectIndicator>(true).size(), 0u);
  icons->ShowCombatIcon(c_icon, true);  // animated
  EXPECT_TRUE(IsShown());
  Seconds(2);
  EXPECT_EQ(unit->GetAllInChildren<StatusEffectIndicator>(true).size(), 0u);

  icons->ShowCombatIcon(c_icon + 1, false);
  icons->ReleaseObjectsToPool();
  EXPECT_EQ(unit->ChildCount(), 0);
  icons->CreateIconContainer(unit.Get(), {});
  Seconds(3);
  icons->ShowCombatIcon(c_icon + 1, false);
  EXPECT_TRUE(IsShown());
}

}  // namespace qorv
