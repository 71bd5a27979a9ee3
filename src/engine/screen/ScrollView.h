// Shows a part of content that is larger than the view, such as a list, a map or a long text. The content can be
// dragged and continues to move for a while. Its Position() stays the same if the size of the display changes.
#pragma once

#include <climits>

#include "engine/content/BoundEvent.h"
#include "engine/screen/PointerEvents.h"
#include "engine/screen/ScreenPart.h"

namespace qorv {

class ScrollBar;

// Springy content can be dragged beyond its ends and then returns.
enum class ScrollMovement { Free, Springy, Clamped };
QORV_ENUM(ScrollMovement)

class ScrollView final : public ScreenPart,
                         public DragReadyHandler,
                         public DragBeginHandler,
                         public DragHandler,
                         public DragEndHandler {
  QORV_TYPE(ScrollView, ScreenPart)
 public:
  ScrollView() = default;

  // Raised at most once per frame if the position of the content within the view or the size of either has changed, for
  // any reason.
  BoundEvent<Vector2> onMoved;

  ScreenRect* Content() const { return m_content.Get(); }
  void SetContent(Ref<ScreenRect> a_content);
  // The visible area. By default, the view's own rectangle.
  ScreenRect& View() const { return m_view ? *m_view : Place(); }
  // The bar is hidden while the content fits into the view.
  void SetBar(Ref<ScrollBar> a_bar);

  bool horizontal = true;
  bool vertical = true;
  ScrollMovement movement = ScrollMovement::Springy;

  // The visible part: (0, 0) is the lower left end of the content, (1, 1) the upper right one. If the content fits into
  // the view along an axis, the value is 0 for x and 1 for y, and the content is aligned according to its pivot.
  // Setting the position stops the movement after a drag.
  Vector2 Position() const;
  void SetPosition(Vector2 a_position);
  void SetPositionX(float a_x) { SetPosition({a_x, Position().y}); }
  void SetPositionY(float a_y) { SetPosition({Position().x, a_y}); }

  // In canvas units per second.
  Vector2 Velocity() const { return m_velocity; }
  void SetVelocity(Vector2 a_velocity) { m_velocity = a_velocity; }

  // True if a drag in this direction scrolls the content, or that of the list around this one. False if the content
  // fits into the view, although springy content follows the finger even then.
  bool CanScroll(Vector2 a_way) const;

  // Scrolls by rows of the mouse wheel, but not beyond the ends. If the content only moves sideways, turning the wheel
  // down scrolls to the right, because most wheels have a single axis.
  void Turn(Vector2 a_rows);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;
  void OnDragReady(PointerData& a_data) override;
  void OnDragBegin(PointerData& a_data) override;
  void OnDrag(PointerData& a_data) override;
  void OnDragEnd(PointerData& a_data) override;

  // Raises onMoved of all views whose content has moved. Called after the layout. Returns false if there were none.
  static bool RaiseMoved();

 private:
  // The bounding box of the content in the view's own space.
  Rect ContentBounds() const;
  // The position of the content's pivot in the view's own space. It does not change when rows are added or removed.
  Vector2 ContentPivot() const;
  // Returns how far content with that lower left corner has to be moved to fill the view again.
  Vector2 Gap(Vector2 a_min) const;
  void Shift(Vector2 a_by);
  // Restores m_place after a change of the display, otherwise updates it.
  void KeepPlace();
  ScrollView* OuterList(bool ScrollView::* a_axis) const;
  bool ToView(Vector2 a_pixel, Vector2& a_local) const;
  void StartDrag(const PointerData& a_data, Vector2 a_from);
  void MeasureSpeed(const PointerData& a_data);
  bool IsHeld() const;
  bool IsNotified() const;
  void StoreNotified();

  void ConnectBar();
  void DisconnectBar();
  void UpdateBar();

  Ref<ScreenRect> m_content;
  Ref<ScreenRect> m_view;
  Ref<ScrollBar> m_verticalBar;
  Vector2 m_velocity;
  Rect m_notifiedContent;
  Rect m_notifiedView;
  uint64_t m_notifiedFrame = 0;
  bool m_isNew = true;  // the first layout does not raise onMoved

  // The last position. An axis along which the content fits into the view keeps its previous value, so that the
  // content returns to its place when the display is rotated back.
  Vector2 m_place{0, 1};
  Vector2 m_display;            // size of the display in the last layout, 0 before the first one
  uint64_t m_settledFrame = 0;  // first frame in which lists and windows have adjusted to m_display

  static constexpr int c_noFinger = INT_MIN;
  int m_finger = c_noFinger;  // the finger that drags the content
  Vector2 m_dragStart;        // position of the finger in the view's space
  Vector2 m_contentStart;     // ContentPivot at that time
  Vector2 m_lastPivot;        // ContentPivot at the last speed measurement
  float m_lastTime = 0;       // PointerData::movingFor at that measurement
};

}  // namespace qorv
