#include "engine/window/Window.h"

#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "engine/debug/DebugLines.h"
#include "engine/debug/DebugPanel.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Display.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/view/Camera.h"
#include "engine/view/Light.h"
#include "engine/view/LineDrawn.h"
#include "engine/view/MeshDrawn.h"
#include "engine/view/Particles.h"
#include "engine/view/Texture.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/types/Describe.h"

namespace qorv {

class PanelWithButton : public Component {
  QORV_TYPE(PanelWithButton, Component)
 public:
  void OnDebugPanel() override {
    DebugPanel::Box({0, 0, 60, 20});
    DebugPanel::Button({60, 0, 40, 20}, "Go");
  }
};
QORV_DESCRIBE(PanelWithButton) {}

static std::ostream& operator<<(std::ostream& a_out, Color32 a_color) {
  return a_out << int{a_color.r} << ' ' << int{a_color.g} << ' ' << int{a_color.b} << ' ' << int{a_color.a};
}

namespace {

constexpr Color32 c_red(255, 0, 0);
constexpr Color32 c_green(0, 255, 0);
constexpr Color32 c_blue(0, 0, 255);
constexpr Color32 c_black(0, 0, 0);

// Draws into a hidden window, which works without a display.
struct WindowTest : testing::Test {
  TestClock clock;
  Camera* camera = nullptr;
  PixelRows shot;

  void SetUp() override {
    std::string fault;
    ASSERT_TRUE(Window::Open(200, 100, "Test", true, fault)) << fault;
    camera = MakeCamera("Camera");
    camera->main = true;
  }
  void TearDown() override { FrameLoop::Finish(); }

  static Camera* MakeCamera(const char* a_name) {
    auto* made = SceneObject::New(a_name)->Add<Camera>();
    made->Owner().SetPosition({0, 0, -10});
    made->background = Color::Black;
    return made;
  }

  // Returns a square with a side length of 2 that faces the camera.
  static Ref<Mesh> Square() {
    Ref<Mesh> mesh = New<Mesh>();
    mesh->SetVertices({{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}});
    mesh->SetUvs({{0, 0}, {0, 1}, {1, 1}, {1, 0}});
    mesh->SetTriangles({0, 1, 2, 0, 2, 3});
    return mesh;
  }
  static MeshDrawn* Model(Vector3 a_at, Color32 a_color, const char* a_shader = "Unlit") {
    SceneObject* object = SceneObject::New("Model");
    object->SetPosition(a_at);
    object->Add<MeshHolder>()->SetShared(Square());
    Ref<Material> material = New<Material>(a_shader);
    material->SetColor(std::string_view(a_shader) == "Ground" ? "_TintColor" : "_Color", Color(a_color));
    auto* drawn = object->Add<MeshDrawn>();
    drawn->SetSharedMaterial(material);
    return drawn;
  }

  void DrawFrame() {
    FrameLoop::Step(0.01f);
    shot = Window::Screenshot();
  }
  Color32 PixelAt(Vector2 a_pixel) const {
    const size_t place =
        static_cast<size_t>(a_pixel.y) * static_cast<size_t>(shot.width) + static_cast<size_t>(a_pixel.x);
    return place < shot.pixels.size() ? shot.pixels[place] : Color32(1, 2, 3, 4);
  }
  Color32 PixelAt(Vector3 a_point) const { return PixelAt(camera->WorldToPixel(a_point).XY()); }
};

TEST_F(WindowTest, DrawsModelsAtTheirPositions) {
  MeshDrawn* near = Model({-3, 0, 0}, c_red);
  Model({-3, 0, 5}, c_green);  // behind the first model
  MeshDrawn* tinted = Model({3, 1, 0}, c_red);
  DrawFrame();
  EXPECT_EQ(shot.width, 200);
  EXPECT_EQ(PixelAt({-3, 0, 0}), c_red);
  EXPECT_EQ(PixelAt({-3.9f, 0.9f, 0}), c_red);
  EXPECT_EQ(PixelAt({-4.1f, 0, 0}), c_black);
  EXPECT_EQ(PixelAt({3, 1, 0}), c_red);

  near->Owner().SetPosition({0, 0, 0});
  Overrides blue;
  blue.SetColor("_tintColor", Color(c_blue));
  blue.SetNumber("_tintAmount", 1);
  tinted->SetOverrides(blue);
  DrawFrame();
  EXPECT_EQ(PixelAt({-3, 0, 5}), c_green) << "nothing stands before it now";
  EXPECT_EQ(PixelAt({0, 0, 0}), c_red);
  EXPECT_EQ(PixelAt({3, 1, 0}), c_blue);

  near->SetEnabled(false);
  tinted->Owner().SetLayer(12);
  DrawFrame();
  EXPECT_EQ(PixelAt({0, 0, 0}), c_black);
  EXPECT_EQ(PixelAt({3, 1, 0}), c_black) << "no camera draws layer 12";
}

TEST_F(WindowTest, DrawsHigherQueuesAndOrdersOnTop) {
  MeshDrawn* suppressed = Model({0, 0, 1}, c_green, "Ground");
  suppressed->SharedMaterial()->SetQueue(2502);
  MeshDrawn* active = Model({0, 0, 0}, c_red, "Ground");
  active->SharedMaterial()->SetQueue(2501);
  DrawFrame();
  EXPECT_EQ(PixelAt({0, 0, 0}), c_green) << "although it is farther away";

  suppressed->SharedMaterial()->SetQueue(2501);
  DrawFrame();
  EXPECT_EQ(PixelAt({0, 0, 0}), c_red) << "far to near";
  suppressed->SetSortingOrder(1);
  DrawFrame();
  EXPECT_EQ(PixelAt({0, 0, 0}), c_green);
  active->SetSortingLayer("UI_FX");
  DrawFrame();
  EXPECT_EQ(PixelAt({0, 0, 0}), c_red);
}

TEST_F(WindowTest, DrawsTexturesAfterDropCopy) {
  Ref<Texture> texture = Texture::Make(2, 2);
  texture->SetPixels({c_red, c_green, c_blue, c_blue});
  texture->SetEdges(TextureEdges::Clamp);
  texture->Upload();
  MeshDrawn* model = Model({0, 0, 0}, {255, 255, 255});
  model->SharedMaterial()->SetTexture("_MainTex", texture);
  model->Get<MeshHolder>()->Shared()->DropCopy();
  texture->DropCopy();
  for (int frame = 0; frame < 2; ++frame) {
    DrawFrame();
    EXPECT_EQ(PixelAt({-0.8f, -0.8f, 0}), c_red);
    EXPECT_EQ(PixelAt({0.8f, -0.8f, 0}), c_green);
    EXPECT_EQ(PixelAt({0, 0.8f, 0}), c_blue);
  }
}

TEST_F(WindowTest, FreesCopiesWithoutDrawing) {
  Window::SetDrawing(false);
  const size_t before = Window::Copies();
  Ref<Mesh> mesh = Square();
  Ref<Texture> texture = Texture::Make(2, 2);
  mesh->DropCopy();
  texture->DropCopy();
  FrameLoop::Step(0.01f);
  EXPECT_EQ(Window::Copies(), before + 2);
  mesh = nullptr;
  texture = nullptr;
  FrameLoop::Step(0.01f);
  EXPECT_EQ(Window::Copies(), before);
  Window::SetDrawing(true);
}

TEST_F(WindowTest, CameraPictureKeepsLastContent) {
  constexpr int c_mascotLayer = 13;
  camera->layers = ~(1u << c_mascotLayer);
  Camera* studio = MakeCamera("Studio");
  studio->layers = 1u << c_mascotLayer;
  studio->background = Color::Clear;
  Ref<CameraPicture> picture = CameraPicture::Make(64, 64);
  studio->SetTarget(picture);
  MeshDrawn* mascot = Model({0, 0, 0}, c_green);
  mascot->Owner().SetLayer(c_mascotLayer);
  Model({0, 0, 0}, {255, 255, 255})->SharedMaterial()->SetTexture("_MainTex", picture);
  DrawFrame();
  EXPECT_EQ(PixelAt({0, 0, 0}), c_green);

  studio->SetEnabled(false);
  DestroyNow(&mascot->Owner());
  DrawFrame();
  EXPECT_EQ(PixelAt({0, 0, 0}), c_green);
  picture->Release();
  DrawFrame();
  EXPECT_NE(PixelAt({0, 0, 0}), c_green);
}

TEST_F(WindowTest, MovesVerticesWithBones) {
  Ref<Mesh> mesh = Square();
  Matrix4x4 bindPose;
  mesh->SetBones(std::vector<BoneWeights>(4, {{1, 0, 0, 0}, {1, 0, 0, 0}}), {bindPose, bindPose});
  SceneObject* bone = SceneObject::New("Bone");
  auto* model = SceneObject::New("Model")->Add<SkinnedDrawn>();
  model->SetModel(mesh);
  model->SetBones({nullptr, bone});
  model->SetLocalBox({{0, 0, 0}, {10, 10, 10}});
  model->SetSharedMaterial(New<Material>("Unlit"));
  bone->SetPosition({3, 0, 0});
  DrawFrame();
  EXPECT_EQ(PixelAt({0, 0, 0}), c_black);
  EXPECT_EQ(PixelAt({3, 0, 0}), Color32(255, 255, 255));
}

TEST_F(WindowTest, DrawsLinesParticlesAndDebugLines) {
  auto* line = SceneObject::New("Beam")->Add<LineDrawn>();
  line->SetPoints({{-5, 3, 0}, {5, 3, 0}});
  line->colors.colors = {{0, Color(c_red)}, {1, Color(c_blue)}};
  auto* sparks = SceneObject::New("Sparks")->Add<Particles>();
  sparks->Owner().SetPosition({5, -3, 0});
  sparks->startSpeed = 0;
  sparks->rate = 1000;
  sparks->startSize = 2;
  sparks->colorOverLife.colors = {{0, Color(c_green)}};
  DebugLines::Line({-5, -3, 0}, {0, -3, 0}, Color(c_blue));
  DrawFrame();
  EXPECT_GT(PixelAt({-4.9f, 3, 0}).r, 200);
  EXPECT_GT(PixelAt({4.9f, 3, 0}).b, 200);
  EXPECT_EQ(PixelAt({5, -3, 0}), c_green);
  EXPECT_GT(PixelAt({-3, -3, 0}).b, 100);
  line->SetCount(0);
  DrawFrame();
  EXPECT_EQ(PixelAt({-4.9f, 3, 0}), c_black);
  EXPECT_EQ(PixelAt({-3, -3, 0}), c_black) << "a debug line lasts one frame";
}

// A screen in front of the world, with a picture on the left and a text on the right.
struct ScreenInWindowTest : WindowTest {
  Canvas* canvas = nullptr;
  Picture* picture = nullptr;
  Label* label = nullptr;

  void SetUp() override {
    WindowTest::SetUp();
    canvas = SceneObject::New("Canvas")->Add<Canvas>();
    picture = SceneObject::New("Picture", &canvas->Owner())->Add<Picture>();
    picture->SetColor(Color(c_blue));
    picture->Place().SetSizeDelta({40, 20});
    picture->Place().SetAt({-60, 0});
    label = SceneObject::New("Label", &canvas->Owner())->Add<Label>();
    label->SetText("HHH");
    label->SetSize(30);
    label->SetColor(Color(c_green));
    label->Place().SetSizeDelta({90, 40});
    label->Place().SetAt({50, 0});
  }
  // Returns the share of a control's pixels that have the given colour.
  float Share(const Visual& a_control, Color32 a_color) const {
    const auto corners = a_control.Place().Corners();
    int all = 0;
    int found = 0;
    for (float y = corners[0].y + 0.5f; y < corners[2].y; ++y) {
      for (float x = corners[0].x + 0.5f; x < corners[2].x; ++x) {
        ++all;
        found += PixelAt(Vector2(x, y)) == a_color;
      }
    }
    return static_cast<float>(found) / static_cast<float>(all);
  }
};

TEST_F(ScreenInWindowTest, DrawsControlsAtTheirPositions) {
  Model({0, 0, 0}, c_red);
  auto* sparks = SceneObject::New("Sparks")->Add<Particles>();
  sparks->Owner().SetPosition({0, 4, 0});
  sparks->startSpeed = 0;
  sparks->rate = 1000;
  DrawFrame();
  EXPECT_EQ(PixelAt({0, 0, 0}), c_red);
  EXPECT_EQ(PixelAt({0, 4, 0}), Color32(255, 255, 255));
  EXPECT_EQ(Share(*picture, c_blue), 1);
  EXPECT_EQ(PixelAt(Vector2(61, 50)), c_black) << "just beside the picture";
  EXPECT_GT(Share(*label, c_green), 0.03f);
  EXPECT_GT(Share(*label, c_black), 0.3f);

  picture->Place().SetAt({-60, 30});
  label->Owner().SetActive(false);
  DrawFrame();
  EXPECT_EQ(Share(*picture, c_blue), 1);
  EXPECT_EQ(Share(*label, c_green), 0);
}

TEST_F(ScreenInWindowTest, AppliesMasksAndGreyMaterials) {
  picture->Owner().Add<ViewMask>();
  Picture* inside = SceneObject::New("Inside", &picture->Owner())->Add<Picture>();
  inside->SetColor(Color(c_red));
  inside->SetMaterial(New<Material>("GreyPicture"));
  inside->Place().SetSizeDelta({20, 100});
  DrawFrame();
  EXPECT_EQ(PixelAt(Vector2(40, 50)), Color32(76, 76, 76));
  EXPECT_EQ(PixelAt(Vector2(40, 65)), c_black);
  EXPECT_EQ(PixelAt(Vector2(25, 50)), c_blue);
}

TEST_F(ScreenInWindowTest, TransparentPixelsDoNotAffectNeighbours) {
  const Ref<Texture> dark = Texture::Make(4, 4);
  std::vector<Color32> pixels(16, Color32(255, 255, 255, 0));
  for (const size_t i : {5u, 6u, 9u, 10u}) pixels[i] = Color32(0, 0, 0, 255);
  dark->SetPixels(pixels);
  picture->SetColor(Color::White);
  picture->SetSprite(Sprite::Make(dark));
  DrawFrame();
  EXPECT_EQ(Share(*picture, c_black), 1);
}

TEST_F(ScreenInWindowTest, ShowsCameraPictureUntilItIsDestroyed) {
  constexpr int c_mascotLayer = 13;
  Camera* studio = MakeCamera("Studio");
  studio->layers = 1u << c_mascotLayer;
  Ref<CameraPicture> target = CameraPicture::Make(32, 32);
  studio->SetTarget(target);
  MeshDrawn* mascot = Model({0, 0, 0}, c_green);
  mascot->Owner().SetLayer(c_mascotLayer);
  mascot->Owner().SetLocalScale({20, 20, 1});
  camera->layers = 0;
  auto* shown = SceneObject::New("Portrait", &canvas->Owner())->Add<TexturePicture>();
  shown->Place().SetSizeDelta({20, 20});
  shown->SetTexture(target);
  DrawFrame();
  EXPECT_EQ(Share(*shown, c_green), 1);
  studio->SetEnabled(false);
  DestroyNow(&mascot->Owner());
  DrawFrame();
  EXPECT_EQ(Share(*shown, c_green), 1);
  DestroyNow(target);
  EXPECT_FALSE(shown->GetTexture());
  DrawFrame();
  EXPECT_EQ(Share(*shown, c_green), 0);
}

TEST_F(ScreenInWindowTest, DrawsModelsBetweenControls) {
  picture->Place().SetSizeDelta({200, 100});
  picture->Place().SetAt({0, 0});
  MeshDrawn* model = Model({}, c_red);
  model->Owner().SetParent(&canvas->Owner(), Keep::Local);
  model->Owner().SetLocalPosition({50, 0, 0});
  model->Owner().SetLocalScale({10, 10, 10});
  label->Owner().SetActive(false);
  DrawFrame();
  EXPECT_EQ(PixelAt(Vector2(150, 50)), c_red);
  EXPECT_EQ(PixelAt(Vector2(150, 62)), c_blue);

  // Models on a screen are lit, but not affected by haze.
  Light* sun = SceneObject::New("Sun")->Add<Light>();
  sun->haze = {.color = Color(c_green), .start = 0, .end = 100};
  MeshDrawn* lit = Model({}, c_red, "Lit");
  lit->Owner().SetParent(&canvas->Owner(), Keep::Local);
  lit->Owner().SetLocalScale({10, 10, 10});
  Color32 seen[2];
  for (int i = 0; i < 2; ++i) {
    lit->Owner().SetLocalPosition({-50, 0, i * 190.0f});
    DrawFrame();
    seen[i] = PixelAt(Vector2(50, 50));
  }
  EXPECT_EQ(seen[0], seen[1]);
  EXPECT_NE(seen[0], c_blue);
  DestroyNow(&lit->Owner());
  DestroyNow(&sun->Owner());

  // Masks also clip models.
  SceneObject* mask = SceneObject::New("Mask", &canvas->Owner());
  mask->Add<ViewMask>()->Place().SetSizeDelta({100, 100});
  model->Owner().SetParent(mask, Keep::Local);
  DrawFrame();
  EXPECT_EQ(PixelAt(Vector2(145, 50)), c_red);
  EXPECT_EQ(PixelAt(Vector2(155, 50)), c_blue);
  model->Owner().SetParent(&canvas->Owner(), Keep::Local);
  DestroyNow(mask);

  // Controls after a model in the tree are drawn on top of it. Adding a model must update the screen, even if nothing
  // else changes.
  SceneObject* anchor = SceneObject::New("Anchor", &canvas->Owner());
  SceneObject* box = SceneObject::New("Box", &canvas->Owner());
  box->Add<Picture>()->SetColor(Color(c_green));
  box->Rect()->SetSizeDelta({10, 100});
  box->Rect()->SetAt({50, 0});
  DrawFrame();
  EXPECT_EQ(PixelAt(Vector2(150, 50)), c_green);
  EXPECT_EQ(PixelAt(Vector2(143, 50)), c_red);
  MeshDrawn* second = Model({}, c_red);
  second->Owner().SetLocalScale({10, 10, 10});
  SceneObject::Clone(second->Owner(), SceneObject::New("Point", anchor));
  DrawFrame();
  EXPECT_EQ(PixelAt(Vector2(100, 50)), c_red);
  DestroyNow(&second->Owner());
  DestroyNow(anchor);
  DestroyNow(box);

  // On a canvas with a camera, the order depends on the depth, and effects are drawn on top.
  canvas->SetCamera(camera);
  canvas->SetDistance(10);
  model->Owner().SetLocalPosition({50, 0, -10});
  MeshDrawn* effect = Model({}, c_green, "Ground");
  effect->Owner().SetParent(&canvas->Owner(), Keep::Local);
  effect->Owner().SetLocalPosition({-50, 0, 10});
  effect->Owner().SetLocalScale({10, 10, 10});
  DrawFrame();
  EXPECT_EQ(PixelAt(Vector2(150, 50)), c_red);
  EXPECT_EQ(PixelAt(Vector2(50, 50)), c_blue);
  effect->SetSortingLayer("UI_FX");
  DrawFrame();
  EXPECT_EQ(PixelAt(Vector2(50, 50)), c_green);
}

TEST_F(WindowTest, DrawsDebugPanelsOnTop) {
  Model({0, 0, 0}, {255, 255, 255})->Owner().SetLocalScale({50, 50, 1});
  SceneObject::New("Panel")->Add<PanelWithButton>();
  DrawFrame();
  EXPECT_LT(PixelAt(Vector2(20, 95)).r, 200) << "pixels of panels count from the top";
  EXPECT_EQ(PixelAt(Vector2(20, 5)), Color32(255, 255, 255));
}

TEST_F(WindowTest, KeepsContentWhenResized) {
  MeshDrawn* model = Model({0, 0, 0}, c_red);
  model->Get<MeshHolder>()->Shared()->DropCopy();
  DrawFrame();
  Display::SetSize(100, 300);
  DrawFrame();
  EXPECT_EQ(shot.width, 100);
  EXPECT_EQ(shot.height, 300);
  EXPECT_EQ(PixelAt({0, 0, 0}), c_red);

  std::string fault;
  ASSERT_TRUE(Window::Open(300, 200, "Test", true, fault)) << fault;
  DrawFrame();
  EXPECT_EQ(shot.width, 300);
  EXPECT_EQ(shot.height, 200);
  EXPECT_EQ(PixelAt({0, 0, 0}), c_red);
}

TEST_F(WindowTest, WritesScreenshot) {
  const std::string file = Folders::Files() + "/shot.png";
  DrawFrame();
  EXPECT_TRUE(Window::Screenshot(file));
  EXPECT_EQ(Texture::Decode(Files::Read(file))->Width(), 200);
  EXPECT_FALSE(Window::Screenshot(Folders::Files() + "/no/such/folder.png"));
  Window::Close();
  EXPECT_FALSE(Window::Screenshot(file));
}

TEST_F(WindowTest, DrawsSimilarModelsInOneCall) {
  Ref<Mesh> mesh = Square();
  Ref<Material> material = New<Material>("Lit");
  DrawFrame();
  const int before = Window::DrawCalls();
  for (int i = 0; i < 100; ++i) {
    MeshDrawn* model = Model({static_cast<float>(i % 10), 0, static_cast<float>(i)}, c_red);
    model->Get<MeshHolder>()->SetShared(mesh);
    model->SetSharedMaterial(material);
  }
  DrawFrame();
  EXPECT_EQ(Window::DrawCalls(), before + 2) << "the things, and the shadows that they cast";
}

}  // namespace
}  // namespace qorv
