// A view of the world. All its arithmetic works without a window, from the place where its object stands now.
// Pixels and viewport shares count from the lower left corner.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class CameraPicture;

class Camera final : public Component {
  QORV_TYPE(Camera, Component)
 public:
  // The first shown and enabled camera that is marked as main; none without one.
  static Camera* Main();
  // All that are enabled and shown, in the order of enabling.
  static const std::vector<Camera*>& All();

  float fieldOfView = 60;  // from the lower to the upper edge, in degrees
  float nearPlane = 0.3f;
  float farPlane = 1000;
  uint32_t layers = ~0u;  // one bit each
  bool clears = true;     // off: draws over what is there, only depth starts anew
  Color background{0.19f, 0.3f, 0.47f, 0};
  int order = 0;  // lower ones are drawn first
  bool main = false;

  // Draws into the picture in place of the display.
  const Ref<CameraPicture>& Target() const { return m_target; }
  void SetTarget(Ref<CameraPicture> a_target);

  // Of the target, or of the display.
  int PixelWidth() const;
  int PixelHeight() const;
  float Aspect() const;

  // Never true for the layer that no camera draws.
  bool Sees(int a_layer) const;

  // x and y from 0 to 1 within the view, z the distance along the view direction. Behind the camera z is below 0, and
  // x and y are what the division gives.
  Vector3 WorldToViewport(Vector3 a_point) const;
  Vector3 WorldToPixel(Vector3 a_point) const;
  Vector2 ViewportToPixel(Vector2 a_share) const;
  // From the camera's own place through the pixel.
  Ray PixelRay(Vector2 a_pixel) const;

  Matrix4x4 View() const;        // world to camera, which looks along +z
  Matrix4x4 Projection() const;  // camera to the cube from -1 to 1

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  // What the arithmetic needs of its place and its angle, computed anew only when one of them changed.
  struct Lens {
    Vector3 eye;
    Vector3 across;  // towards the right edge; a point on the edge of the view reaches 0.5 at distance 1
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
