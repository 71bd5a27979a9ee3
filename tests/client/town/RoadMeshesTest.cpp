// TownRenderer merges the roads of a town into one mesh per material.
#include <gtest/gtest.h>

#include "client/town/EnvironmentMesh.h"
#include "client/town/TownRenderer.h"
#include "engine/content/Content.h"
#include "engine/scene/Scenes.h"
#include "engine/view/MeshDrawn.h"
#include "platform/pools/PrefillHelper.h"
#include "simulation/town/land/EnvironmentManager.h"
#include "tests/client/TestView.h"

namespace qorv {
namespace {

using RoadShape = RoadTileOccupant::Shape;

struct RoadMeshesTest : testing::Test {
  TestView view;
  Ref<EnvironmentManager> lands;
  Ref<TownRenderer> renderer;

  RoadMeshesTest() {
    Content::SetFolder("content");
    lands = New<EnvironmentManager>();
    renderer = New<TownRenderer>(view.town.town);
    renderer->LoadEnvironmentAsync(Enums::ENVITYPE::FOREST, false);
    while (PrefillHelper::AsyncCaching()) view.Frames(1);
  }
  static size_t VerticesOf(const char* a_piece) {
    return Content::Load<EnvironmentMesh>(std::string("Looks/Land/") + a_piece)->MeshData()->Vertices().size();
  }
  static int Merged() {
    const SceneObject* object = Scenes::Find("ShapeCombine:Paint");
    return object ? object->Get<MeshHolder>()->Shared()->VertexCount() : 0;
  }
};

TEST_F(RoadMeshesTest, MergesPiecesWithSameMaterial) {
  EXPECT_EQ(renderer->GetShape(RoadShape::Empty, {}, {}), -1);
  EXPECT_EQ(renderer->GetVariant(0, {}, {}), -1);
  EXPECT_EQ(renderer->GetShape(RoadShape::Straight, {}, {}), 0);
  EXPECT_EQ(renderer->GetShape(RoadShape::Straight, {11, 0, 0}, {}), 1);
  EXPECT_EQ(renderer->GetShape(RoadShape::Turn, {22, 0, 0}, Quaternion::FromEuler({0, 90, 0})), 2);
  renderer->CreateShapeMeshes();
  EXPECT_EQ(Merged(), 0) << "there is no land yet";

  renderer->SpawnOutskirts();
  renderer->CreateShapeMeshes();
  const size_t straight = VerticesOf("RoadStraight");
  const size_t turn = VerticesOf("RoadTurn");
  EXPECT_EQ(Merged(), static_cast<int>(2 * straight + turn));
  const Ref<SceneObject> before = Scenes::Find("ShapeCombine:Paint");
  EXPECT_FALSE(before->Get<MeshDrawn>()->castsShadows);
  renderer->CreateShapeMeshes();
  EXPECT_EQ(Scenes::Find("ShapeCombine:Paint"), before) << "nothing has changed";

  renderer->RemoveShapeOrVariant(1);
  renderer->RemoveShapeOrVariant(-1);
  renderer->GetShape(RoadShape::Turn, {}, {});
  renderer->CreateShapeMeshes();
  view.Frames(1);
  EXPECT_EQ(Merged(), static_cast<int>(straight + 2 * turn));
  renderer->DestroyAll();
}

}  // namespace
}  // namespace qorv
