#include "engine/view/Camera.h"

#include <cmath>

#include "engine/screen/Display.h"
#include "engine/view/ShownList.h"
#include "engine/view/Texture.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(Camera) {
  type.Namespace("Engine");
  QORV_FIELDS(fieldOfView, nearPlane, farPlane, layers, clears, background, order, main);
  type.Add("target", &Self::m_target);
}

static constexpr int c_neverDrawnLayer = 12;

const std::vector<Camera*>& Camera::All() {
  return ShownList<Camera>::The().Items();
}
void Camera::OnEnabled() {
  ShownList<Camera>::The().Add(this, m_place);
}
void Camera::OnDisabled() {
  ShownList<Camera>::The().Remove(m_place);
}

Camera* Camera::Main() {
  // The oldest one, so that hiding and showing a camera does not change the result.
  Camera* oldest = nullptr;
  for (Camera* camera : All()) {
    if (camera->main && (!oldest || camera->Id() < oldest->Id())) oldest = camera;
  }
  return oldest;
}

void Camera::SetTarget(Ref<CameraPicture> a_target) {
  m_target = std::move(a_target);
}

int Camera::PixelWidth() const {
  return m_target ? m_target->Width() : Display::Width();
}
int Camera::PixelHeight() const {
  return m_target ? m_target->Height() : Display::Height();
}
float Camera::Aspect() const {
  return static_cast<float>(PixelWidth()) / static_cast<float>(PixelHeight());
}

bool Camera::Sees(int a_layer) const {
  return a_layer != c_neverDrawnLayer && (layers >> a_layer & 1) != 0;
}

float Camera::Slope() const {
  return std::tan(fieldOfView * 0.5f * 0.017453292f);
}

const Camera::Lens& Camera::Current() const {
  const uint32_t placement = Owner().PlacementVersion();
  const float aspect = Aspect();
  if (m_lens.placement == placement && m_lens.fieldOfView == fieldOfView && m_lens.aspect == aspect) return m_lens;
  const Quaternion turn = Owner().Rotation();
  m_lens.eye = Owner().Position();
  m_lens.across = turn * Vector3::Right * (0.5f / (Slope() * aspect));
  m_lens.up = turn * Vector3::Up * (0.5f / Slope());
  m_lens.ahead = turn * Vector3::Forward;
  m_lens.placement = placement;
  m_lens.fieldOfView = fieldOfView;
  m_lens.aspect = aspect;
  return m_lens;
}

Vector3 Camera::WorldToViewport(Vector3 a_point) const {
  const Lens& lens = Current();
  const Vector3 way = a_point - lens.eye;
  const float distance = Dot(way, lens.ahead);
  return {Dot(way, lens.across) / distance + 0.5f, Dot(way, lens.up) / distance + 0.5f, distance};
}

Vector3 Camera::WorldToPixel(Vector3 a_point) const {
  const Vector3 share = WorldToViewport(a_point);
  return Vector3(ViewportToPixel(share.XY()), share.z);
}

Vector2 Camera::ViewportToPixel(Vector2 a_share) const {
  return {a_share.x * static_cast<float>(PixelWidth()), a_share.y * static_cast<float>(PixelHeight())};
}

Ray Camera::PixelRay(Vector2 a_pixel) const {
  const float across = a_pixel.x / static_cast<float>(PixelWidth()) * 2 - 1;
  const float up = a_pixel.y / static_cast<float>(PixelHeight()) * 2 - 1;
  const Vector3 direction(across * Slope() * Aspect(), up * Slope(), 1);
  return {Owner().Position(), Owner().Rotation() * direction.Normalized()};
}

Matrix4x4 Camera::View() const {
  const Quaternion turn = Owner().Rotation().Inverse();
  return Matrix4x4::FromPlacement(turn * -Owner().Position(), turn, Vector3::One);
}

Matrix4x4 Camera::Projection() const {
  Matrix4x4 matrix;
  matrix(0, 0) = 1 / (Slope() * Aspect());
  matrix(1, 1) = 1 / Slope();
  matrix(2, 2) = (farPlane + nearPlane) / (farPlane - nearPlane);
  matrix(2, 3) = -2 * farPlane * nearPlane / (farPlane - nearPlane);
  matrix(3, 2) = 1;
  matrix(3, 3) = 0;
  return matrix;
}

}  // namespace qorv
