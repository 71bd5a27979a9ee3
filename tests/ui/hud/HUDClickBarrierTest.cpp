#include "ui/hud/HUDClickBarrier.h"

#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "engine/screen/PointerEvents.h"
#include "ui/hud/BlockWorldInteractionBehavior.h"

namespace qorv {

TEST(HUDClickBarrier, OneTapClosesAllPopups) {
  TestClock clock;
  auto* barrier = SceneObject::New("Barrier")->Add<HUDClickBarrier>();
  int32_t hidden = 0;
  int32_t closed = 0;
  barrier->del_OnScreenHidden.Add(nullptr, [&] { ++hidden; });
  SceneObject* one = SceneObject::New("One");
  one->Add<BlockWorldInteractionBehavior>()->OnHideCallback = [&] { ++closed; };
  SceneObject* other = SceneObject::New("Other");
  other->Add<BlockWorldInteractionBehavior>();
  EXPECT_TRUE(barrier->IsShown());

  PointerData tap;
  barrier->OnPointerClick(tap);
  EXPECT_EQ(closed, 1);
  EXPECT_TRUE(one->Shown());
  EXPECT_FALSE(other->Shown());
  EXPECT_FALSE(barrier->IsShown());
  EXPECT_EQ(hidden, 1);
  barrier->OnPointerClick(tap);
  EXPECT_EQ(closed, 1);
}

}  // namespace qorv
