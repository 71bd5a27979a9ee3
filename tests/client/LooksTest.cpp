// Checks properties of the shipped models that the code relies on.
#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "engine/animation/Animator.h"
#include "engine/content/Content.h"
#include "engine/content/TreePath.h"
#include "tests/support/LogLines.h"

namespace qorv {
namespace {

struct LooksTest : testing::Test {
  LooksTest() { Content::SetFolder("content"); }
  TestClock clock;
  LogLines logged;
};

TEST_F(LooksTest, ModelsContainRequiredNodes) {
  const struct {
    const char* look;
    std::vector<const char*> nodes;
  } cases[] = {
      {"Building", {"NodeSystem", "ImpactNode"}},
      {"Wall", {"NodeSystem", "ImpactNode"}},
      {"Tower", {"NodeSystem", "ImpactNode", "CODE_ROTATION", "CODE_PITCH", "ProjNode"}},
      {"Unit", {"Unit_Shadow", "CHAR_CIT_Weapon"}},
  };
  for (const auto& [look, nodes] : cases) {
    const Ref<SceneObject> tree = Content::Load<SceneObject>(std::string("Looks/") + look);
    ASSERT_TRUE(tree) << logged.Text();
    for (const char* node : nodes) EXPECT_TRUE(TreePath::FindNamed(*tree, node)) << look << " without " << node;
    EXPECT_FALSE(TreePath::FindNamed(*tree, "No_Node_Attach")) << look;
  }
}

// A unit that is removed from a battle stays in use until its animator has played "Default". This is checked once per
// frame.
TEST_F(LooksTest, UnitsPlayDefaultStateAtEveryBattleSpeed) {
  for (const float speed : {1.0f, 2.0f, 4.0f}) {
    for (const float frame : {1.0f / 60, 1.0f / 30}) {
      for (const bool isToldAgain : {false, true}) {
        SceneObject* unit = SceneObject::Clone(*Content::Load<SceneObject>("Looks/Unit"));
        Animator& animator = *unit->Get<Animator>();
        animator.speed = speed;
        animator.Trigger("Active");
        TestClock::Frames(20);
        EXPECT_TRUE(animator.State().Is("Idle"));

        animator.Play("Death");
        if (isToldAgain) animator.Trigger("Active");
        animator.Trigger("Respawn");
        TestClock::Frames(1, frame);
        EXPECT_TRUE(animator.State().Is("Default"));
        int frames = 1;
        while (animator.State().Is("Default") && animator.State().share < 0.95f && frames < 200) {
          TestClock::Frames(1, frame);
          ++frames;
        }
        EXPECT_LT(frames, 200) << "speed " << speed << ", frames of " << frame;
        // Models are reused, so the next unit must stand upright and have a ring of the original size.
        const SceneObject& body = *TreePath::FindNamed(*unit, "Model");
        EXPECT_NEAR(body.LocalRotation().ToEuler().x, 0, 0.01f);
        EXPECT_NEAR(TreePath::FindNamed(*unit, "Round")->LocalScale().x, 1, 0.01f);
        Destroy(unit);
      }
    }
  }
}

}  // namespace
}  // namespace qorv
