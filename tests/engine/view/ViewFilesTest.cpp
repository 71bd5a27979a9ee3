#include <gtest/gtest.h>

#include "engine/content/ContentFiles.h"
#include "engine/scene/SceneObject.h"
#include "engine/view/MeshDrawn.h"
#include "engine/view/PictureFile.h"
#include "engine/view/Sprite.h"

namespace qorv {
namespace {

TEST(ViewFiles, ModelsAndTheirLooksAreAuthored) {
  ContentFiles files({
      {"resources/Looks/Grass.png", PictureFile::WritePng({2, 1, {Color32(1, 2, 3), Color32(4, 5, 6)}})},
      {"resources/Looks/Meadow.material", R"({"id": 5, "shader": "Tinted", "queue": 2501,
          "colors": {"_tintColor": [0, 1, 0, 1]}, "numbers": {"_tintAmount": 0.25},
          "textures": {"_MainTex": "@Looks/Grass"}, "textureScales": {"_MainTex": [3, 4]}})"},
      {"resources/Looks/Roof.mesh", R"({"vertices": [[0, 0, 0], [0, 2, 0], [4, 0, 0]], "triangles": [0, 1, 2],
          "uvs": [[0, 0], [0, 1], [1, 0]], "colors": [[1, 0, 0, 1], [1, 0, 0, 1], [1, 0, 0, 1]]})"},
      {"resources/House.tree", R"({"name": "House", "parts": [{"type": "MeshHolder", "mesh": "@Looks/Roof"},
          {"type": "MeshDrawn", "material": "@Looks/Meadow", "sortingLayer": "UI_FX"},
          {"type": "RayBox", "center": [0, 1, 0], "size": [4, 2, 4]}, {"type": "Camera", "fieldOfView": 20}]})"},
  });
  const Ref<Material> material = Content::Load<Material>("Looks/Meadow");
  ASSERT_TRUE(material);
  EXPECT_EQ(material->Shader(), "Tinted");
  EXPECT_EQ(material->Queue(), 2501);
  EXPECT_EQ(material->GetColor("_tintColor"), Color(0, 1, 0));
  EXPECT_EQ(material->GetNumber("_tintAmount"), 0.25f);
  EXPECT_EQ(material->GetTextureScale("_MainTex"), Vector2(3, 4));
  EXPECT_EQ(material->GetTexture("_MainTex"), Content::Load<Texture>("Looks/Grass"));
  EXPECT_EQ(Content::Load<Sprite>("Looks/Grass")->Picture(), Content::Load<Texture>("Looks/Grass"));

  const SceneObject* house = SceneObject::Clone(*Content::Load<SceneObject>("House"));
  const auto* drawn = house->Get<MeshDrawn>();
  EXPECT_EQ(drawn->SharedMaterial(), material);
  EXPECT_EQ(drawn->Box(), Bounds({2, 1, 0}, {4, 2, 0}));
  EXPECT_EQ(drawn->Model()->Colors()[2], Color(1, 0, 0));
}

TEST(ViewFiles, AMeshWithAMissingVertexIsNone) {
  ContentFiles files({{"resources/Bad.mesh", R"({"vertices": [[0, 0, 0]], "triangles": [0, 1, 2]})"}});
  EXPECT_FALSE(Content::Load<Mesh>("Bad"));
}

}  // namespace
}  // namespace qorv
