#include <gtest/gtest.h>

#include "engine/frame/FrameLoop.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/window/Window.h"

namespace qorv {
namespace {

TEST(ScreenWindowTest, AScreenIsSeenAtItsPixelsAlsoWithoutACamera) {
  std::string fault;
  ASSERT_TRUE(Window::Open(200, 100, "Test", true, fault)) << fault;
  Canvas* canvas = SceneObject::New("Canvas")->Add<Canvas>();
  Picture* picture = SceneObject::New("Picture", &canvas->Owner())->Add<Picture>();
  picture->SetColor({1, 0, 0, 1});
  picture->Place().SetSizeDelta({40, 20});
  picture->Place().SetAt({-50, 20});  // from 30 to 70 and from 60 to 80
  Label* label = SceneObject::New("Label", &canvas->Owner())->Add<Label>();
  label->Place().SetAt({50, 0});
  label->SetText("HHHH");
  FrameLoop::Step(0.01f);

  const PixelRows shot = Window::Shot();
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

}  // namespace
}  // namespace qorv
