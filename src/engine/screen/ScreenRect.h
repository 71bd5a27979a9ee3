// The part of a scene object that lays it out on a screen: a rectangle held by anchors in the rectangle of its parent.
// Sizes and places are right at any moment, also in templates and hidden trees; layout groups (LayoutGroup.h) write
// them once a frame. Canvas units, x to the right, y up.
//
// The anchors are shares of the parent's size. The rectangle is as large as the space between them plus `sizeDelta`;
// `at` is where its pivot lies, seen from the point at share pivot between the anchors.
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

// What somebody wants along one axis; below 0: nothing said. What is left over goes by the flexible shares.
struct SizeNeed {
  QORV_STRUCT(SizeNeed)
  float minimum = -1;
  float preferred = -1;
  float flexible = -1;

  bool operator==(const SizeNeed&) const = default;
};

class ScreenRect final : public Component {
  QORV_TYPE(ScreenRect, Component)
 public:
  ScreenRect() = default;
  ~ScreenRect() override;

  // Keep `at` and `sizeDelta`.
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

  // From the anchors to the corners: lower left and upper right.
  Vector2 Lower() const { return {m_at.x - m_sizeDelta.x * m_pivot.x, m_at.y - m_sizeDelta.y * m_pivot.y}; }
  Vector2 Upper() const { return Lower() + m_sizeDelta; }
  void SetOffsets(Vector2 a_lower, Vector2 a_upper);

  Vector2 Size() const { return m_size; }
  float Width() const { return m_size.x; }
  float Height() const { return m_size.y; }
  // Keeps the anchors and the pivot's place.
  void SetSize(Axis a_axis, float a_size);

  // In the object's own space, whose origin is the pivot.
  Rect Area() const { return {-m_pivot.x * m_size.x, -m_pivot.y * m_size.y, m_size.x, m_size.y}; }
  // In the world: bottom left, top left, top right, bottom right.
  std::array<Vector3, 4> Corners() const;

  // That of the parent object; none when it has none.
  ScreenRect* Parent() const;
  // How many objects lie above its own.
  int Depth() const;
  // The nearest canvas, on this object or above it.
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

  // While one of these lives, sizes and places change together; afterwards everybody concerned is told.
  class Change {
   public:
    explicit Change(ScreenRect& a_rect) : m_rect(a_rect) { ++s_depth; }
    ~Change();

   private:
    static int s_depth;
    ScreenRect& m_rect;
  };

  // Said by the object: somebody placed it, turned or scaled it, gave it another parent, or other children.
  void PlaceWasSet();
  void TurnWasSet() { TellCanvas(); }
  // Keeps its size and its place, whatever becomes of its parent's edges: it is held at one point from now on.
  void LetGoOfEdges();
  void ParentWasSet();
  void ChildrenWereSet();
  void FieldWasWritten();

  // Takes over size and place from the parent's rectangle, and so do the children where that changes something.
  void Follow(bool a_isPutByGroup = false);
  void ResizeTo(Vector2 a_size, bool a_isPutByGroup);
  void FollowChildren();
  Vector2 AnchorPoint() const;  // from the parent's pivot
  // Along one axis: as far from the left or the top edge of the parent.
  void PutAlong(Axis a_axis, float a_start, float a_size);
  void TellCanvas();

  LayoutGroup* ActiveGroup() const;
  FitToContent* ActiveFitter() const;
  bool TakesPartInLayout() const;

  Vector2 m_anchorMin{0.5f, 0.5f};
  Vector2 m_anchorMax{0.5f, 0.5f};
  Vector2 m_pivot{0.5f, 0.5f};
  Vector2 m_at;
  Vector2 m_sizeDelta{100, 100};
  Vector2 m_size{100, 100};

  // Components of the same object that others ask for all the time.
  Ref<Canvas> m_canvas;
  Ref<LayoutGroup> m_group;
  Ref<FitToContent> m_fitter;
  Ref<SizeHint> m_hint;

  // What the layout remembers between its steps.
  SizeNeed m_needs[2];
  uint8_t m_work = 15;  // everything, for the first time
  bool m_isAttached = false;
  bool m_isResized = false;  // its components will be told
};

}  // namespace qorv
