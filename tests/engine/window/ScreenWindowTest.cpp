#include <gtest/gtest.h>

#include <algorithm>

#include "engine/frame/FrameLoop.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/PointerEvents.h"
#include "engine/screen/Visual.h"
#include "engine/view/Camera.h"
#include "engine/window/Window.h"

namespace qorv {
namespace {

TEST(ScreenWindowTest, DrawsScreenWithoutCamera) {
  std::string fault;
  ASSERT_TRUE(Window::Open(200, 100, "Test", true, fault)) << fault;
  Canvas* canvas = SceneObject::New("Canvas")->Add<Canvas>();
  Picture* picture = SceneObject::New("Picture", &canvas->Owner())->Add<Picture>();
  picture->SetColor({1, 0, 0, 1});
  picture->Place().SetSizeDelta({40, 20});
  picture->Place().SetAt({-50, 20});  // covers x from 30 to 70 and y from 60 to 80
  Label* label = SceneObject::New("Label", &canvas->Owner())->Add<Label>();
  label->Place().SetAt({50, 0});
  label->SetText("HHHH");
  FrameLoop::Step(0.01f);

  const PixelRows shot = Window::Screenshot();
  ASSERT_EQ(shot.pixels.size(), 200u * 100);
  auto pixel = [&](int a_x, int a_y) { return shot.pixels[static_cast<size_t>(a_y * 200 + a_x)]; };
  EXPECT_EQ(pixel(31, 61), Color32(255, 0, 0));
  EXPECT_EQ(pixel(69, 79), Color32(255, 0, 0));
  EXPECT_EQ(pixel(29, 61), Color32(0, 0, 0));
  EXPECT_EQ(pixel(31, 81), Color32(0, 0, 0));
  int ink = 0;
  for (int y = 0; y < 100; ++y) {
    for (int x = 100; x < 200; ++x) ink += pixel(x, y).r > 128;
  }
  EXPECT_GT(ink, 100);
  Window::Close();
}

TEST(ScreenWindowTest, DrawsLettersThatAreAddedLater) {
  std::string fault;
  ASSERT_TRUE(Window::Open(200, 100, "Test", true, fault)) << fault;
  Canvas* canvas = SceneObject::New("Canvas")->Add<Canvas>();
  Label* label = SceneObject::New("Label", &canvas->Owner())->Add<Label>();
  for (const char* text : {"A", "Ag", "Ag%"}) {
    label->SetText(text);
    FrameLoop::Step(0.01f);
  }
  const PixelRows shot = Window::Screenshot();
  Window::Close();
  // A new window gets all letters at once.
  ASSERT_TRUE(Window::Open(200, 100, "Test", true, fault)) << fault;
  FrameLoop::Step(0.01f);
  EXPECT_TRUE(shot.pixels == Window::Screenshot().pixels);
  EXPECT_TRUE(std::ranges::any_of(shot.pixels, [](Color32 a_pixel) { return a_pixel.r > 128; }));
  Window::Close();
}

TEST(ScreenWindowTest, CanvasInWorldFollowsItsObject) {
  std::string fault;
  ASSERT_TRUE(Window::Open(200, 100, "Test", true, fault)) << fault;
  Camera* camera = SceneObject::New("Camera")->Add<Camera>();
  camera->Owner().SetPosition({0, 0, -10});
  camera->background = Color::Black;
  camera->main = true;
  SceneObject* unit = SceneObject::New("Unit");
  // Adds an icon of 2 x 2 world units above the unit.
  auto addIcon = [&](Vector3 a_at, Color a_color) {
    SceneObject* icon = SceneObject::New("Icon", unit);
    auto* canvas = icon->Add<Canvas>();
    canvas->SetInWorld(true);
    canvas->Place().SetSizeDelta({20, 20});
    icon->SetLocalScale({0.1f, 0.1f, 0.1f});
    icon->SetLocalPosition(a_at);
    SceneObject* picture = SceneObject::New("Picture", icon);
    picture->Add<Picture>()->SetColor(a_color);
    picture->Rect()->SetSizeDelta({20, 20});
    return icon;
  };
  SceneObject* nearer = addIcon({0, 2, 0}, {1, 0, 0});
  SceneObject* farther = addIcon({0, 2, 1}, {0, 1, 0});
  auto colorAt = [&](Vector3 a_point) {
    FrameLoop::Step(0.01f);
    const PixelRows shot = Window::Screenshot();
    const Vector3 pixel = camera->WorldToPixel(a_point);
    return shot.pixels.at(static_cast<size_t>(pixel.y) * 200 + static_cast<size_t>(pixel.x));
  };

  EXPECT_EQ(colorAt({0, 2, 0}), Color32(255, 0, 0)) << "the nearer one, though it comes first in the tree";
  EXPECT_EQ(colorAt({1.2f, 2, 0}), Color32(0, 0, 0));
  unit->SetPosition({3, 0, 0});
  EXPECT_EQ(colorAt({3, 2, 0}), Color32(255, 0, 0));
  EXPECT_EQ(colorAt({0, 2, 0}), Color32(0, 0, 0));
  auto hit = [&](Vector3 a_point) {
    std::vector<Visual*> hits;
    Pointers::HitAll(camera->WorldToPixel(a_point).XY(), hits);
    return hits.empty() ? nullptr : hits.front()->Owner().Parent();
  };
  EXPECT_EQ(hit({3, 2, 0}), nullptr);
  farther->Add<HitTester>();
  EXPECT_EQ(hit({3, 2, 0}), farther);
  nearer->Add<HitTester>();
  EXPECT_EQ(hit({3, 2, 0}), nearer);
  unit->SetPosition({-3, 0, 0});
  EXPECT_EQ(hit({3, 2, 0}), nullptr);
  EXPECT_EQ(hit({-3, 2, 0}), nearer);
  unit->SetPosition({3, 0, 0});
  farther->SetLocalPosition({0, 2, -1});
  EXPECT_EQ(colorAt({3, 2, -1}), Color32(0, 255, 0));
  camera->layers = 2;
  EXPECT_EQ(colorAt({3, 2, -1}), Color32(0, 0, 0));
  EXPECT_EQ(hit({3, 2, -1}), nullptr);
  Window::Close();
}

}  // namespace
}  // namespace qorv
