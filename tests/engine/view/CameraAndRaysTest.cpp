#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "engine/screen/Display.h"
#include "engine/view/Camera.h"
#include "engine/view/RayBox.h"
#include "engine/view/Rays.h"
#include "engine/view/Texture.h"

namespace qorv {
namespace {

void ExpectNear(Vector3 a_found, Vector3 a_wanted, float a_error = 0.005f) {
  EXPECT_NEAR(a_found.x, a_wanted.x, a_error);
  EXPECT_NEAR(a_found.y, a_wanted.y, a_error);
  EXPECT_NEAR(a_found.z, a_wanted.z, a_error);
}

struct CameraAndRaysTest : testing::Test {
  TestClock clock;
  Camera* camera = nullptr;

  CameraAndRaysTest() {
    Display::SetSize(1000, 500);
    camera = MakeCamera("Camera");
    camera->Owner().SetPosition({0, 10, -10});
    camera->Owner().LookAt({0, 0, 0});
  }
  static Camera* MakeCamera(const char* a_name) {
    auto* made = SceneObject::New(a_name)->Add<Camera>();
    made->main = true;
    return made;
  }
  static RayBox* MakeBox(Vector3 a_size, int a_layer, Vector3 a_at = {}) {
    SceneObject* object = SceneObject::New("Box");
    object->SetLayer(a_layer);
    object->SetPosition(a_at);
    auto* box = object->Add<RayBox>();
    box->SetSize(a_size);
    return box;
  }
};

TEST_F(CameraAndRaysTest, ProjectsAndHitsWithoutAWindow) {
  ExpectNear(camera->WorldToViewport({0, 0, 0}), {0.5f, 0.5f, 14.142f});
  RayBox* box = MakeBox({4, 2, 4}, 8);
  const Ray ray = camera->PixelRay({500, 250});
  const RayHit hit = Rays::First(ray);
  ASSERT_TRUE(hit);
  EXPECT_EQ(hit.shape, box);
  EXPECT_EQ(hit.object, &box->Owner());
  EXPECT_NEAR(hit.distance, 12.73f, 0.005f);
  ExpectNear(hit.point, {0, 1, -1});
  EXPECT_FALSE(Rays::First(ray, 1 << 11));
  EXPECT_FALSE(Rays::First(ray, Rays::c_usualLayers, 12));

  box->Owner().SetPosition({5, 0, 0});
  EXPECT_FALSE(Rays::First(ray)) << "it moved in this frame";
  box->SetCenter({-5, 0, 0});
  EXPECT_TRUE(Rays::First(ray));
  box->SetEnabled(false);
  EXPECT_FALSE(Rays::First(ray));
}

TEST_F(CameraAndRaysTest, ConvertsPixelsToRaysAndBack) {
  for (Vector2 pixel : {Vector2(0, 0), Vector2(1000, 500), Vector2(123, 400)}) {
    const Vector3 back = camera->WorldToPixel(camera->PixelRay(pixel).At(7));
    ExpectNear(back, {pixel.x, pixel.y, back.z}, 0.01f);
  }
  // At distance 1, half the height of the view is the tangent of half the angle. The width is twice the height.
  camera->Owner().SetPosition({0, 0, 0});
  camera->Owner().SetAngles({0, 0, 0});
  ExpectNear(camera->WorldToViewport({2 * 0.57735f, 0.57735f, 1}), {1, 1, 1});
  ExpectNear(camera->WorldToViewport({0.57735f, 0.57735f, -1}), {0.25f, 0, -1}, 0.001f);

  camera->SetTarget(CameraPicture::Make(100, 200));
  EXPECT_EQ(camera->WorldToPixel({0, 0, 5}), Vector3(50, 100, 5));
}

TEST_F(CameraAndRaysTest, ReturnsOldestMainCamera) {
  Camera* second = MakeCamera("Second");
  EXPECT_EQ(Camera::Main(), camera);
  camera->Owner().SetActive(false);
  EXPECT_EQ(Camera::Main(), second);
  camera->Owner().SetActive(true);
  EXPECT_EQ(Camera::Main(), camera) << "shown again, it is still the older one";
  camera->main = second->main = false;
  EXPECT_EQ(Camera::Main(), nullptr);
  EXPECT_TRUE(camera->Sees(11));
  EXPECT_FALSE(camera->Sees(12)) << "no camera draws that layer";
}

TEST_F(CameraAndRaysTest, HitsNearestThenOldestShape) {
  const Ray down{{0, 10, 0}, {0, -1, 0}};
  RayBox* low = MakeBox({2, 2, 2}, 0, {0, -5, 0});
  RayBox* first = MakeBox({2, 2, 2}, 0);
  MakeBox({2, 2, 2}, 0);
  EXPECT_EQ(Rays::First(down).shape, first);
  first->SetEnabled(false);
  first->SetEnabled(true);
  EXPECT_EQ(Rays::First(down).shape, first) << "age counts, not the moment of enabling";

  const Ray inside{{0, 0, 0}, {0, -1, 0}};
  EXPECT_EQ(Rays::First(inside).shape, low) << "from within a box its own faces do not count";
  EXPECT_FALSE(Rays::First({{0, -5, 0}, {0, -1, 0}}));

  MakeBox({1, 1, 1}, 2, {0, 5, 0});
  EXPECT_EQ(Rays::First(down).shape, first) << "layer 2 is for those who ask for it";
  EXPECT_EQ(Rays::First(down, 1 << 2).object->Layer(), 2);
}

TEST_F(CameraAndRaysTest, HitsBoxWithRayAlongItsFaces) {
  MakeBox({2, 2, 2}, 0);
  for (const float side : {-1.0f, 1.0f}) {
    EXPECT_TRUE(Rays::First({{side, 0, -10}, {0, 0, 1}})) << side;
    EXPECT_TRUE(Rays::First({{0, side, -10}, {0, 0, 1}})) << side;
    EXPECT_FALSE(Rays::First({{0, side * 1.01f, -10}, {0, 0, 1}})) << side;
  }
}

TEST_F(CameraAndRaysTest, HitsRotatedAndScaledShapes) {
  RayBox* box = MakeBox({2, 2, 2}, 0);
  box->Owner().SetAngles({0, 45, 0});
  box->Owner().SetLocalScale({3, 1, 3});
  // An edge of the box points towards the ray. The corner of its bounding box next to it is empty.
  EXPECT_NEAR(Rays::First({{0, 0, -10}, {0, 0, 1}}).distance, 10 - 3 * 1.41421f, 0.001f);
  EXPECT_FALSE(Rays::First({{3, 0, -10}, {0, 0, 1}}, Rays::c_usualLayers, 8));
}

}  // namespace
}  // namespace qorv
