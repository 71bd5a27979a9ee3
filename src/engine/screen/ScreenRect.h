// The component that places a scene object on a screen: a rectangle that is anchored in the rectangle of its parent.
// Sizes and positions are always up to date, also in templates and hidden trees. Layout groups (LayoutGroup.h) set them
// once per frame. Lengths are in canvas units, with x to the right and y upwards.
//
// The anchors are shares of the parent's size. The size of the rectangle is the distance between the anchors plus
// `sizeDelta`. `at` is the position of the pivot, relative to the point that divides the space between the anchors like
// the pivot divides the rectangle.
#pragma once

#include <array>

#include "engine/scene/Component.h"

namespace qorv {

class Canvas;
class FitToContent;
class LayoutGroup;
class SizeHint;

enum class Axis { Horizontal, Vertical };
QORV_ENUM(Axis)

// A required size along one axis. Negative values are not specified. Remaining space is distributed according to the
// flexible shares.
struct RequiredSize {
  QORV_STRUCT(RequiredSize)
  float minimum = -1;
  float preferred = -1;
  float flexible = -1;

  bool operator==(const RequiredSize&) const = default;
};

class ScreenRect final : public Component {
  QORV_TYPE(ScreenRect, Component)
 public:
  ScreenRect() = default;
  ~ScreenRect() override;

  // Changing the anchors keeps `at` and `sizeDelta`.
  Vector2 AnchorMin() const { return m_anchorMin; }
  Vector2 AnchorMax() const { return m_anchorMax; }
  void SetAnchors(Vector2 a_min, Vector2 a_max);
  Vector2 Pivot() const { return m_pivot; }
  void SetPivot(Vector2 a_pivot);

  Vector2 At() const { return m_at; }
  void SetAt(Vector2 a_at);
  void SetAtX(float a_x) { SetAt({a_x, m_at.y}); }
  void SetAtY(float a_y) { SetAt({m_at.x, a_y}); }
  Vector2 SizeDelta() const { return m_sizeDelta; }
  void SetSizeDelta(Vector2 a_delta);

  // The distances from the anchors to the lower left and the upper right corner.
  Vector2 Lower() const { return {m_at.x - m_sizeDelta.x * m_pivot.x, m_at.y - m_sizeDelta.y * m_pivot.y}; }
  Vector2 Upper() const { return Lower() + m_sizeDelta; }
  void SetOffsets(Vector2 a_lower, Vector2 a_upper);

  Vector2 Size() const { return m_size; }
  float Width() const { return m_size.x; }
  float Height() const { return m_size.y; }
  // Keeps the anchors and the position of the pivot.
  void SetSize(Axis a_axis, float a_size);

  // In the object's own space, with the pivot at the origin.
  Rect Area() const { return {-m_pivot.x * m_size.x, -m_pivot.y * m_size.y, m_size.x, m_size.y}; }
  // In world space: lower left, upper left, upper right, lower right.
  std::array<Vector3, 4> Corners() const;

  // Returns the rectangle of the parent object, or null.
  ScreenRect* Parent() const;
  // The number of objects above this one.
  int Depth() const;
  // Returns the nearest canvas on this object or above it. May be null.
  Canvas* GetCanvas() const;

  void OnAttached() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class Canvas;
  friend class FitToContent;
  friend class Layout;
  friend class LayoutGroup;
  friend class SceneObject;
  friend class SceneTree;
  friend class ScreenPart;
  friend class SizeHint;
  friend class UprightRect;

  // Combines several changes. When the last instance is destroyed, the canvas and the components are notified.
  class Change {
   public:
    explicit Change(ScreenRect& a_rect) : m_rect(a_rect) { ++s_depth; }
    ~Change();

   private:
    static int s_depth;
    ScreenRect& m_rect;
  };

  // Must be called after the position, rotation, scale, parent or children of the object were changed.
  void OnPositionSet();
  void OnRotationSet() { InvalidateCanvas(); }
  // Replaces the anchors by a single point and keeps size and position, so that the size no longer depends on the
  // parent.
  void DetachFromEdges();
  void OnParentSet();
  void OnChildrenSet();
  void FieldWasWritten();

  // Recalculates size and position from the parent's rectangle, and updates the children if they have changed.
  void Follow(bool a_isPutByGroup = false);
  void ResizeTo(Vector2 a_size, bool a_isPutByGroup);
  void FollowChildren();
  Vector2 AnchorPoint() const;  // relative to the parent's pivot
  // Sets position and size along one axis. a_start is the distance from the left or the upper edge of the parent.
  void PutAlong(Axis a_axis, float a_start, float a_size);
  void InvalidateCanvas();

  LayoutGroup* ActiveGroup() const;
  FitToContent* ActiveFitter() const;
  bool TakesPartInLayout() const;

  Vector2 m_anchorMin{0.5f, 0.5f};
  Vector2 m_anchorMax{0.5f, 0.5f};
  Vector2 m_pivot{0.5f, 0.5f};
  Vector2 m_at;
  Vector2 m_sizeDelta{100, 100};
  Vector2 m_size{100, 100};

  // Components of the same object that are needed frequently.
  Ref<Canvas> m_canvas;
  Ref<LayoutGroup> m_group;
  Ref<FitToContent> m_fitter;
  Ref<SizeHint> m_hint;

  // The state of the layout between its steps.
  RequiredSize m_required[2];
  uint8_t m_work = 15;  // all flags of Layout::All
  bool m_isAttached = false;
  bool m_isResized = false;  // in the list of resized rectangles
};

}  // namespace qorv
