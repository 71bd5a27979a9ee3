// A view of the world. All calculations use the current position of its object and work without a window. Pixels and
// viewport coordinates start in the lower left corner.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class CameraPicture;

class Camera final : public Component {
  QORV_TYPE(Camera, Component)
 public:
  // Returns the oldest shown and enabled camera with `main` set, or null.
  static Camera* Main();
  // All enabled and shown cameras in the order of enabling.
  static const std::vector<Camera*>& All();

  float fieldOfView = 60;  // vertical, in degrees
  float nearPlane = 0.3f;
  float farPlane = 1000;
  uint32_t layers = ~0u;  // bit mask
  bool clears = true;     // false: draws over the existing picture and clears only the depth buffer
  Color background{0.19f, 0.3f, 0.47f, 0};
  int order = 0;  // cameras with lower values are drawn first
  bool main = false;

  // If set, the camera draws into this picture instead of the display.
  const Ref<CameraPicture>& Target() const { return m_target; }
  void SetTarget(Ref<CameraPicture> a_target);

  // Size of the target, or of the display if there is none.
  int PixelWidth() const;
  int PixelHeight() const;
  float Aspect() const;

  // Always false for the layer that is never drawn.
  bool Sees(int a_layer) const;

  // x and y range from 0 to 1 within the view, z is the distance along the view direction. For points behind the
  // camera, z is negative, and x and y are not meaningful.
  Vector3 WorldToViewport(Vector3 a_point) const;
  Vector3 WorldToPixel(Vector3 a_point) const;
  Vector2 ViewportToPixel(Vector2 a_share) const;
  // Returns the ray from the camera through the pixel.
  Ray PixelRay(Vector2 a_pixel) const;

  Matrix4x4 View() const;        // world to camera space; the camera looks along +z
  Matrix4x4 Projection() const;  // camera space to clip space, with coordinates from -1 to 1

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  // Cached values for the calculations. Updated when the placement, the field of view or the aspect ratio changes.
  struct Lens {
    Vector3 eye;
    Vector3 across;  // to the right; scaled so that a point at distance 1 on the edge of the view results in 0.5
    Vector3 up;
    Vector3 ahead;
    uint32_t placement = ~0u;
    float fieldOfView = -1;
    float aspect = 0;
  };
  const Lens& Current() const;
  float Slope() const;  // half the height of the view at distance 1

  Ref<CameraPicture> m_target;
  mutable Lens m_lens;
  int m_place = -1;
};

}  // namespace qorv
