// The root of a screen. It is as large as the display, or as what its camera sees, in canvas units; its pivot is the
// centre. Laid over everything, a world unit is a display pixel, from the bottom left; drawn by a camera, the canvas
// stands in front of it. It can also stand in the world like any other object, for icons over those who fight there.
//
// Models below it are seen like its controls: over what comes before them in the tree, and under what comes after.
//
// A canvas below another one gives its part of the screen an order of its own. It takes pointers only with a HitTester
// beside it.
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

  // The one that draws it; none: laid over everything.
  Camera* GetCamera() const;
  void SetCamera(Ref<Camera> a_camera);
  // How far in front of its camera it stands, in world units.
  float Distance() const { return m_distance; }
  void SetDistance(float a_distance);

  // Stays where its object is, with the size it was given. Every camera that sees its layer draws it; what counts for
  // fingers is the main one, and without a HitTester beside it they go through.
  bool InWorld() const { return m_inWorld; }
  void SetInWorld(bool a_inWorld);

  // Higher ones are drawn over lower ones, and the later in the tree among equals. A canvas below another one has a
  // say in it only with an order of its own.
  bool OwnOrder() const { return m_ownOrder; }
  void SetOwnOrder(bool a_isOwn);
  int Order() const { return m_order; }
  void SetOrder(int a_order);
  // Gives a part of a screen an order of its own. Fingers still reach it.
  static void Raise(SceneObject& a_part, int a_order);

  // The outermost canvas that this one belongs to; itself when it is one.
  const Canvas& Root() const;
  bool IsRoot() const { return !Above(); }
  // Of a root canvas: no camera draws it.
  bool IsOverlaid() const { return !m_inWorld && !m_camera; }
  // Display pixels for each canvas unit.
  float Density() const { return m_density; }

  // The point of the rectangle's own space that lies under a display pixel. False, and zero, when the camera does not
  // see its plane there. Without a camera pixels are world units.
  static bool ScreenToLocal(const ScreenRect& a_rect, Vector2 a_pixel, const Camera* a_camera, Vector2& a_local);
  // The same for a point of the world that a_from sees (none: one of an overlaid canvas).
  static bool WorldToLocal(const ScreenRect& a_rect, Vector3 a_point, const Camera* a_from, const Camera* a_camera,
                           Vector2& a_local);

  // Tells the canvases above the object that what they show of it is another.
  static void LooksChanged(const SceneObject& a_object);
  // Lays out at once whatever is marked, on every canvas.
  static void UpdateNow();
  // Takes over the display's size; cameras that moved take their canvases along.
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
  std::unique_ptr<CanvasContent> m_content;  // of root canvases, made when somebody looks
};

// Beside a root canvas: makes a canvas unit as large as it is on a display of the reference size.
class ScreenScale final : public ScreenPart {
  QORV_TYPE(ScreenScale, ScreenPart)
 public:
  Vector2 Reference() const { return m_reference; }
  void SetReference(Vector2 a_size);
  // 0: the canvas is always as wide as the reference, 1: as high; in between it is something of both.
  float Match() const { return m_match; }
  void SetMatch(float a_match);
  // On a display with another shape everything gets smaller instead of losing this much room.
  void SetSmallest(Vector2 a_size);

  // Canvas units on a display of so many pixels.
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

// Lets pointers reach what is drawn by the canvas beside it, when that is an inner one or stands in the world.
class HitTester final : public ScreenPart {
  QORV_TYPE(HitTester, ScreenPart)
 public:
  HitTester() = default;
};

}  // namespace qorv
