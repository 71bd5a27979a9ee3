// The root of a screen. It has the size of the display, or of the view of its camera, in canvas units, and its pivot is
// in the centre. Without a camera, it is drawn on top of everything, and a world unit is a display pixel, starting in
// the lower left corner. With a camera, it is placed in front of it. It can also be placed in the world like any other
// object, for example to show icons above units.
//
// Models below a canvas without a camera are drawn in the order of the tree, like its controls.
//
// A canvas inside another canvas can have its own drawing order. It receives pointer events only with a HitTester on
// the same object.
#pragma once

#include <memory>

#include "engine/screen/ScreenPart.h"

namespace qorv {

class Camera;
class CanvasContent;
class ScreenScale;

class Canvas final : public ScreenPart {
  QORV_TYPE(Canvas, ScreenPart)
 public:
  Canvas();
  ~Canvas() override;

  // The camera that draws the canvas; null if it is drawn on top of everything. For a canvas in the world, the main
  // camera, which may be null.
  Camera* GetCamera() const;
  void SetCamera(Ref<Camera> a_camera);
  // The distance to its camera in world units.
  float Distance() const { return m_distance; }
  void SetDistance(float a_distance);

  // A canvas in the world keeps the position and size of its object. It is drawn by every camera that shows its layer.
  // Pointer events use the main camera, and pass through the canvas unless it has a HitTester.
  bool InWorld() const { return m_inWorld; }
  void SetInWorld(bool a_inWorld);

  // Canvases with a higher order are drawn on top of those with a lower one. If it is equal, the nearer one in the
  // world or the later one in the tree is on top. Canvases without a camera are always on top of all others.
  int Order() const { return m_order; }
  void SetOrder(int a_order);
  // Inside another canvas, Order has an effect only if this is set. Otherwise, the order of the tree applies.
  bool OwnOrder() const { return m_ownOrder; }
  void SetOwnOrder(bool a_isOwn);
  // Gives a part of a screen its own drawing order. It still receives pointer events.
  static void Raise(SceneObject& a_part, int a_order);

  // Returns the outermost canvas above this one, or this one if there is none.
  const Canvas& Root() const;
  bool IsRoot() const { return !Above(); }
  // True if the canvas is drawn on top of everything. Call it on the root canvas.
  bool IsOverlaid() const { return !m_inWorld && !m_camera; }
  // Display pixels per canvas unit.
  float Density() const { return m_density; }

  // Converts a display pixel to a point in the rectangle's own space. Returns false and sets a_local to zero if the
  // pixel's ray does not hit the plane of the rectangle. Without a camera, pixels are world units.
  static bool ScreenToLocal(const ScreenRect& a_rect, Vector2 a_pixel, const Camera* a_camera, Vector2& a_local);
  // Converts a point in the world, as seen by the camera a_from. If that is null, a_point is on a canvas without a
  // camera.
  static bool WorldToLocal(const ScreenRect& a_rect, Vector3 a_point, const Camera* a_from, const Camera* a_camera,
                           Vector2& a_local);

  // Must be called when the look of the object has changed. Updates the canvases above it.
  static void LooksChanged(const SceneObject& a_object);
  // Performs all pending layout changes on all canvases immediately.
  static void UpdateNow();
  // Adjusts all canvases to the size of the display and the position of their cameras.
  static void FitAll();

  void OnCreated() override;
  void OnAttached() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 protected:
  void OnFieldWritten() override;

 private:
  friend class CanvasContent;
  friend class ScreenRect;
  friend class ScreenScale;

  const Canvas* Above() const;
  void FitToDisplay();
  void ContentChanged() { m_isContentOld = true; }

  Ref<Camera> m_camera;
  float m_distance = 100;
  bool m_inWorld = false;
  int m_order = 0;
  bool m_ownOrder = false;
  bool m_isContentOld = true;
  float m_density = 1;
  std::unique_ptr<CanvasContent> m_content;  // only for root canvases; created when needed
};

// Scales the root canvas on the same object, so that its content has the same size relative to the display as on a
// display of the reference size.
class ScreenScale final : public ScreenPart {
  QORV_TYPE(ScreenScale, ScreenPart)
 public:
  Vector2 Reference() const { return m_reference; }
  void SetReference(Vector2 a_size);
  // 0: the canvas always has the width of the reference, 1: its height. Values in between mix both.
  float Match() const { return m_match; }
  void SetMatch(float a_match);
  // The minimum size of the canvas in canvas units. On displays with another aspect ratio, everything gets smaller
  // instead.
  void SetSmallest(Vector2 a_size);

  // Returns the size of the canvas in canvas units on a display of the given size in pixels.
  Vector2 SizeOn(Vector2 a_display) const;

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  void OnFieldWritten() override;

 private:
  Vector2 MatchedSize(Vector2 a_display) const;

  Vector2 m_reference{800, 600};
  float m_match = 0;
  Vector2 m_smallest;
};

// Lets a canvas receive pointer events if it is in the world or below another canvas.
class HitTester final : public ScreenPart {
  QORV_TYPE(HitTester, ScreenPart)
 public:
  HitTester() = default;
};

}  // namespace qorv
