#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "engine/view/LineDrawn.h"
#include "engine/view/Material.h"
#include "engine/view/MeshDrawn.h"
#include "engine/view/Texture.h"

namespace qorv {
namespace {

constexpr Color c_green(0, 1, 0);
constexpr Color c_blue(0, 0, 1);

Ref<Mesh> Triangle() {
  Ref<Mesh> mesh = New<Mesh>();
  mesh->SetVertices({{0, 0, 0}, {0, 2, 0}, {4, 0, 0}});
  mesh->SetTriangles({0, 1, 2});
  return mesh;
}

MeshDrawn* Model(const Ref<Mesh>& a_mesh, const Ref<Material>& a_material = nullptr) {
  SceneObject* object = SceneObject::New("Model");
  object->Add<MeshHolder>()->SetShared(a_mesh);
  auto* drawn = object->Add<MeshDrawn>();
  drawn->SetSharedMaterial(a_material);
  return drawn;
}

struct ModelsTest : testing::Test {
  TestClock clock;
};

TEST_F(ModelsTest, OverridesDoNotChangeTheMaterial) {
  Ref<Material> material = New<Material>("Tinted");
  material->SetColor("_tintColor", c_green);
  material->SetNumber("_tintAmount", 0.25f);
  const uint32_t change = material->Change();
  MeshDrawn* drawn = Model(Triangle(), material);
  Overrides first;
  first.SetVector("_MainTex_ST", {9, 9});
  drawn->SetOverrides(first);

  const Overrides before = drawn->GetOverrides();
  Overrides tinted = before;
  tinted.SetNumber("_tintAmount", 1);
  drawn->SetOverrides(tinted);
  EXPECT_EQ(drawn->GetOverrides().GetNumber("_tintAmount"), 1);
  EXPECT_EQ(drawn->GetOverrides().GetVector("_MainTex_ST"), Vector4(9, 9));

  drawn->SetOverrides(before);
  EXPECT_FALSE(drawn->GetOverrides().FindNumber("_tintAmount"));
  EXPECT_EQ(drawn->GetOverrides().GetVector("_MainTex_ST"), Vector4(9, 9));
  EXPECT_EQ(drawn->SharedMaterial(), material);
  EXPECT_EQ(material->Change(), change);
  EXPECT_EQ(material->GetNumber("_tintAmount"), 0.25f);
}

TEST_F(ModelsTest, OwnMaterialAffectsOnlyItsRenderer) {
  Ref<Material> material = New<Material>("Lit");
  MeshDrawn* one = Model(Triangle(), material);
  MeshDrawn* other = Model(Triangle(), material);

  material->SetColor("_Color", c_green);
  EXPECT_EQ(other->SharedMaterial()->GetColor("_Color"), c_green);
  one->OwnMaterial()->SetColor("_Color", c_blue);
  EXPECT_EQ(one->OwnMaterial()->GetColor("_Color"), c_blue) << "the copy is kept";
  EXPECT_EQ(other->SharedMaterial()->GetColor("_Color"), c_green);
  EXPECT_EQ(one->SharedMaterial(), one->OwnMaterial());
  EXPECT_FALSE(Model(Triangle())->OwnMaterial());
}

TEST_F(ModelsTest, MaterialsKeepUnknownValues) {
  Ref<Material> material = New<Material>("NoSuchShader");
  Ref<Texture> texture = Texture::Make(1, 1);
  material->SetTexture("_Odd", texture);
  material->SetNumber("_Odd", 3);
  material->SetTextureScale("_MainTex", {2, 3});
  material->SetQueue(2501);
  Ref<Material> copy = material->Copy();
  material->SetNumber("_Odd", 4);
  EXPECT_EQ(copy->Shader(), "NoSuchShader");
  EXPECT_EQ(copy->GetTexture("_Odd"), texture);
  EXPECT_EQ(copy->GetNumber("_Odd"), 3);
  EXPECT_EQ(copy->GetVector("_MainTex_ST"), Vector4(2, 3, 0, 0));
  EXPECT_EQ(copy->Queue(), 2501);
  EXPECT_EQ(copy->GetColor("_TintColor"), Color::White);
  EXPECT_EQ(copy->GetTextureScale("_Other"), Vector2(1, 1));
}

TEST_F(ModelsTest, UpdatesBoxesImmediately) {
  MeshDrawn* drawn = Model(Triangle());
  EXPECT_EQ(drawn->Box(), Bounds({2, 1, 0}, {4, 2, 0}));
  drawn->Owner().SetPosition({10, 0, 0});
  drawn->Owner().SetLocalScale({2, 1, 1});
  EXPECT_EQ(drawn->Box(), Bounds({14, 1, 0}, {8, 2, 0}));
  drawn->Owner().SetAngles({0, 90, 0});  // x now points along -z
  EXPECT_NEAR(drawn->Box().Size().z, 8, 1e-4f);
  EXPECT_NEAR(drawn->Box().center.z, -4, 1e-4f);

  SkinnedDrawn* skinned = SceneObject::New("Walker")->Add<SkinnedDrawn>();
  skinned->SetModel(Triangle());
  skinned->SetLocalBox({{0, 5, 0}, {2, 10, 2}});
  skinned->Owner().SetPosition({0, 1, 0});
  EXPECT_EQ(skinned->Box(), Bounds({0, 6, 0}, {2, 10, 2})) << "the authored box, whatever the pose";

  LineDrawn* line = SceneObject::New("Beam")->Add<LineDrawn>();
  line->SetPoints({{0, 0, 0}, {0, 0, 8}});
  EXPECT_EQ(line->Box(), Bounds({0, 0, 4}, {1, 1, 9}));
  line->SetCount(0);
  EXPECT_EQ(line->Box().Size(), Vector3::Zero);
}

TEST_F(ModelsTest, OwnMeshAffectsOnlyItsHolder) {
  Ref<Mesh> shared = Triangle();
  MeshDrawn* one = Model(shared);
  MeshDrawn* other = Model(shared);
  auto* holder = one->Get<MeshHolder>();
  holder->Own()->SetBox({{0, 0, 0}, {100, 100, 100}});
  holder->Own()->SetColors({c_green, c_green, c_blue});
  EXPECT_EQ(one->Box().Size().x, 100);
  EXPECT_EQ(other->Box().Size().x, 4);
  EXPECT_TRUE(shared->Colors().empty());
  EXPECT_EQ(one->Model(), holder->Own());
}

TEST_F(ModelsTest, MeshDataIsReadableUntilDropCopy) {
  Ref<Mesh> mesh = Triangle();
  const std::vector<Color> odd{{0.1f, 2, -1, 0.3f}, c_green, c_blue};
  mesh->SetColors(odd);
  EXPECT_EQ(mesh->Colors(), odd) << "not cut to bytes";
  EXPECT_EQ(Color32(mesh->Colors()[0]), Color32(26, 255, 0, 77));
  EXPECT_THROW(mesh->SetTriangles({0, 1, 3}), IndexOutOfRange);
  EXPECT_THROW(mesh->SetTriangles({0, 1}), std::invalid_argument);
  EXPECT_EQ(mesh->Triangles(), (std::vector<uint32_t>{0, 1, 2}));

  mesh->DropCopy();
  EXPECT_THROW(mesh->Vertices(), std::logic_error);
  EXPECT_THROW(mesh->SetColors({}), std::logic_error);
  EXPECT_EQ(mesh->Box().Size(), Vector3(4, 2, 0));
  EXPECT_FALSE(mesh->DataToDraw().vertices.empty());
  FrameLoop::Step(0.1f);
  EXPECT_TRUE(mesh->DataToDraw().vertices.empty());
  EXPECT_EQ(mesh->VertexCount(), 3);
}

TEST_F(ModelsTest, ListsOnlyEnabledAndShownRenderers) {
  MeshDrawn* first = Model(Triangle());
  MeshDrawn* second = Model(Triangle());
  MeshDrawn* third = Model(Triangle());
  second->Owner().SetActive(false);
  first->SetEnabled(false);
  EXPECT_EQ(Drawn::All(), std::vector<Drawn*>{third});
  first->SetEnabled(true);
  DestroyNow(third);
  EXPECT_EQ(Drawn::All(), std::vector<Drawn*>{first});
}

}  // namespace
}  // namespace qorv
