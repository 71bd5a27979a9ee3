#include <gtest/gtest.h>

#include "engine/content/ContentReader.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "engine/view/Camera.h"
#include "engine/view/MeshDrawn.h"
#include "engine/view/PictureFile.h"
#include "engine/view/Sprite.h"
#include "foundation/json/Json.h"
#include "tests/engine/content/ContentFiles.h"

namespace qorv {
namespace {

TEST(ViewFiles, ReadsModelsAndMaterials) {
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

TEST(ViewFiles, SharesCameraPictureWithScreen) {
  ContentFiles files({
      {"resources/Models.camerapicture", R"({"width": 256, "height": 128})"},
      {"resources/Huge.camerapicture", R"({"width": 100000, "height": 128})"},
      {"resources/Eye.tree", R"({"name": "Eye", "parts": [{"type": "Camera", "target": "@Models"}]})"},
      {"resources/Details.tree", R"({"name": "Details", "parts": [{"type": "TexturePicture", "texture": "@Models"}]})"},
  });
  const Ref<SceneObject> eye = Content::Load<SceneObject>("Eye");
  const Ref<SceneObject> details = Content::Load<SceneObject>("Details");
  ASSERT_TRUE(eye && details);
  EXPECT_EQ(eye->Get<Camera>()->PixelWidth(), 256);
  EXPECT_EQ(details->Get<TexturePicture>()->GetTexture(), eye->Get<Camera>()->Target());
  EXPECT_FALSE(Content::Load<CameraPicture>("Huge"));
}

TEST(ViewFiles, PrefersSpriteFileToPicture) {
  ContentFiles files({
      {"resources/Panel.png", PictureFile::WritePng({2, 1, {Color32(1, 2, 3), Color32(4, 5, 6)}})},
      {"resources/Panel.sprite", R"({"texture": "@Panel", "part": [1, 0, 1, 1], "border": [0.5, 0, 0.5, 0]})"},
      {"resources/Box.tree", R"({"name": "Box", "parts": [{"type": "Picture", "sprite": "@Panel"}]})"},
  });
  const Ref<SceneObject> box = Content::Load<SceneObject>("Box");
  ASSERT_TRUE(box);
  const Ref<Sprite> sprite = box->Get<Picture>()->GetSprite();
  EXPECT_EQ(sprite->Picture(), Content::Load<Texture>("Panel"));
  EXPECT_EQ(sprite->Part(), Rect(1, 0, 1, 1));
  EXPECT_EQ(sprite->Border(), Vector4(0.5f, 0, 0.5f, 0));
}

TEST(ViewFiles, ReadsColor32) {
  Color32 color;
  ContentReader().Read(Json::Parse("[20, 186, 52, 255]"), Color32::StaticType(), &color);
  EXPECT_EQ(color, Color32(20, 186, 52));
  EXPECT_THROW(ContentReader().Read(Json::Parse("[256, 0, 0, 255]"), Color32::StaticType(), &color), std::exception);
}

TEST(ViewFiles, RejectsMeshWithMissingVertices) {
  ContentFiles files({{"resources/Bad.mesh", R"({"vertices": [[0, 0, 0]], "triangles": [0, 1, 2]})"}});
  EXPECT_FALSE(Content::Load<Mesh>("Bad"));
}

}  // namespace
}  // namespace qorv
