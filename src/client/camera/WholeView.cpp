#include "client/camera/WholeView.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "client/camera/CameraSettings.h"
#include "client/camera/QorvSimCamera.h"
#include "engine/screen/Display.h"

namespace qorv {

namespace {

// Shares of the view, from -1 at the left and lower edge to 1.
struct Frame {
  float left = std::numeric_limits<float>::max();
  float lower = left;
  float right = -left;
  float upper = -left;

  bool Holds(const Frame& a_other) const {
    return left <= a_other.left && lower <= a_other.lower && right >= a_other.right && upper >= a_other.upper;
  }
};

// Screens are laid out on 1136 by 640: the share of one of these units.
Vector2 Unit() {
  const auto width = static_cast<float>(Display::Width());
  const auto height = static_cast<float>(Display::Height());
  const float scale = std::min(std::max(width, height) / 1136, std::min(width, height) / 640);
  return {2 * scale / width, 2 * scale / height};
}

// What the name and the clock above and the army below leave free.
Frame BetweenTheBars() {
  constexpr float c_side = 44, c_above = 56, c_below = 170;
  const Vector2 unit = Unit();
  return {-1 + c_side * unit.x, -1 + c_below * unit.y, 1 - c_side * unit.x, 1 - c_above * unit.y};
}

// Above the army stand its powers, in the middle: aims that they would hide have to lie higher.
float PowersBelow(float a_x) {
  constexpr float c_halfWidth = 230, c_height = 60;
  const Vector2 unit = Unit();
  return std::abs(a_x) < c_halfWidth * unit.x ? c_height * unit.y : 0;
}

class View {
 public:
  View(const CameraLocation& a_place, float a_distance) : m_distance(a_distance) {
    const CameraSettings& settings = *a_place.m_settings;
    m_pitch = settings.PitchAt(a_distance);
    m_turn = Quaternion::FromEuler({m_pitch, a_place.m_yaw, 0});
    m_yaw = Quaternion::FromEuler({0, a_place.m_yaw, 0});
    m_halfWidth = QorvSimCamera::HalfWidth(settings.m_gameFOV);
    m_halfHeight = m_halfWidth * static_cast<float>(Display::Height()) / static_cast<float>(Display::Width());
  }

  Frame Around(const std::vector<Vector3>& a_points, const std::vector<Vector3>& a_aims, Vector3 a_focus) const {
    Frame frame;
    for (const Vector3& point : a_points) {
      const Vector2 at = Seen(point, a_focus);
      frame = {std::min(frame.left, at.x), std::min(frame.lower, at.y), std::max(frame.right, at.x),
               std::max(frame.upper, at.y)};
    }
    for (const Vector3& aim : a_aims) {
      const Vector2 at = Seen(aim, a_focus);
      frame.lower = std::min(frame.lower, at.y - PowersBelow(at.x));
    }
    return frame;
  }

  // The way over the ground after which the first frame lies in the middle of the other one, nearly. What is too high
  // for it ends at its upper edge: the army hides less than the clock.
  Vector3 WayInto(const Frame& a_from, const Frame& a_to) const {
    const float above = a_from.upper - a_to.upper;
    const float below = a_from.lower - a_to.lower;
    const float x = (a_from.left + a_from.right - a_to.left - a_to.right) * 0.5f * m_halfWidth * m_distance;
    const float y = std::max(above, (above + below) * 0.5f) * m_halfHeight * m_distance;
    return m_yaw * Vector3(x, 0, y / std::sin(m_pitch * c_toRadians));
  }

 private:
  Vector2 Seen(Vector3 a_point, Vector3 a_focus) const {
    const Vector3 seen = m_turn.Inverse() * (a_point - a_focus);
    const float depth = std::max(1.0f, seen.z + m_distance);
    return {seen.x / depth / m_halfWidth, seen.y / depth / m_halfHeight};
  }

  static constexpr float c_toRadians = std::numbers::pi_v<float> / 180;

  float m_distance;
  float m_pitch = 0;
  Quaternion m_turn;
  Quaternion m_yaw;
  float m_halfWidth = 0;  // of the view at distance 1
  float m_halfHeight = 0;
};

}  // namespace

void SeeAll(CameraLocation& a_place, const std::vector<Vector3>& a_points, const std::vector<Vector3>& a_aims) {
  constexpr float c_step = 10;
  constexpr float c_farthest = 1200;
  constexpr int c_corrections = 4;  // the ground is seen aslant: one move is never quite right
  const Frame free = BetweenTheBars();
  // An upright display has room above and below: there the width alone decides.
  if (Display::IsUpright()) a_place.m_dist = std::min(a_place.m_dist, a_place.m_settings->DefaultDistance());
  const auto sees = [&](const View& a_view) {
    return free.Holds(a_view.Around(a_points, a_aims, a_place.m_focalGroundPoint));
  };
  if (a_points.empty() || sees(View(a_place, a_place.m_dist))) return;
  Vector3 least = a_points.front();
  Vector3 most = least;
  for (const Vector3& point : a_points) {
    least = {std::min(least.x, point.x), 0, std::min(least.z, point.z)};
    most = {std::max(most.x, point.x), 0, std::max(most.z, point.z)};
  }
  for (;; a_place.m_dist += c_step) {
    const View view(a_place, a_place.m_dist);
    Vector3& focus = a_place.m_focalGroundPoint;
    focus = (least + most) * 0.5f;
    for (int i = 0; i < c_corrections; ++i) focus += view.WayInto(view.Around(a_points, a_aims, focus), free);
    if (a_place.m_dist >= c_farthest || sees(view)) return;
  }
}

}  // namespace qorv
