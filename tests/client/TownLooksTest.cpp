// Limits the cost of rendering a town during a battle.
#include <gtest/gtest.h>

#include <string>

#include "engine/content/Content.h"
#include "engine/frame/FrameLoop.h"
#include "engine/view/MeshDrawn.h"
#include "engine/window/Window.h"

namespace qorv {
namespace {

// Needs a real window, because the draw calls are counted by the renderer.
TEST(TownLooks, LimitsDrawCallsAndTrianglesInBattle) {
  std::string fault;
  ASSERT_TRUE(Window::Open(1136, 640, "Test", true, fault)) << fault;
  Content::SetFolder("content");
  // Includes the landscape, the camera and seven towers.
  ASSERT_TRUE(SceneObject::Clone(*Content::Load<SceneObject>("Start/StartTown")));
  const auto put = [](const std::string& a_tree, int a_count, float a_z) {
    // Objects stand 9 apart, starting at x = -50: eight units reach 13, five towers reach -14.
    for (int i = 0; i < a_count; ++i) {
      SceneObject* object = SceneObject::Clone(*Content::Load<SceneObject>("Looks/" + a_tree));
      object->SetPosition({static_cast<float>(i) * 9 - 50, 0, a_z});
    }
  };
  // z is raised before each row is placed, so the units stand at -52 to -20 and the towers at 0,
  // 20 and 40.
  float z = -60;
  for (const char* unit : {"Brawler", "Marksman", "Caller", "Kite", "Spark"}) {
    put(std::string("Units/") + unit, 8, z += 8);
  }
  for (const char* tower : {"Repeater", "Mortar", "Chiller"}) put(std::string("Towers/") + tower, 5, z += 20);

  // The counter keeps running, so the cost of a frame is the difference. The first check makes
  // sure that anything was drawn at all.
  const int before = Window::DrawCalls();
  FrameLoop::Step(1 / 60.0f);
  EXPECT_GT(Window::DrawCalls(), before);
  EXPECT_LT(Window::DrawCalls() - before, 100);
  size_t triangles = 0;
  for (const Drawn* drawn : Drawn::All()) {
    const auto* mesh = dynamic_cast<const MeshDrawn*>(drawn);
    // Three corner entries make one triangle.
    if (mesh && mesh->Model()) triangles += mesh->Model()->Triangles().size() / 3;
  }
  EXPECT_LT(triangles, 60000u);
  Window::Close();
}

}  // namespace
}  // namespace qorv
