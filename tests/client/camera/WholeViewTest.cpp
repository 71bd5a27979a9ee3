#include "client/camera/WholeView.h"

#include <gtest/gtest.h>

#include "client/TestView.h"
#include "engine/screen/Display.h"

namespace qorv {
namespace {

struct WholeViewTest : testing::Test, TestView {};

TEST_F(WholeViewTest, AWholeTownIsSeenBelowTheClockOnAnyDisplay) {
  const std::vector<Vector3> corners = {
      {-110, 0, -110}, {110, 0, -110}, {-110, 0, 110}, {110, 30, 110}, {-110, 30, 110}};
  constexpr std::pair<int, int> c_displays[] = {{1136, 640}, {2400, 1080}, {1024, 768}, {720, 1280}, {1080, 2400}};
  for (const auto& [width, height] : c_displays) {
    Display::SetSize(width, height);
    const Ref<CameraLocation> place = camera->CreateNewCameraLocation("Town", nullptr);
    SeeAll(*place, corners, {corners.front()});
    camera->ResetLocation(place);
    for (const Vector3& corner : corners) {
      const Vector3 seen = eye->WorldToViewport(corner);
      EXPECT_TRUE(seen.x > 0 && seen.x < 1 && seen.y > 0.08f && seen.y < 0.95f)
          << width << "x" << height << ": " << seen.x << " " << seen.y;
    }
    // The aim in front lies above the powers, which stand over the army.
    EXPECT_GT(eye->WorldToViewport(corners.front()).y, width > height ? 0.33f : 0.1f) << width << "x" << height;
    const float before = place->m_dist;
    SeeAll(*place, corners, {corners.front()});
    EXPECT_LE(place->m_dist, before);
  }
}

}  // namespace
}  // namespace qorv
