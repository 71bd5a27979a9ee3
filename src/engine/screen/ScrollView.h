// A window on content that is larger than it: lists, maps, long texts. Fingers drag the content, which then runs on
// for a while.
#pragma once

#include <climits>

#include "engine/content/BoundEvent.h"
#include "engine/screen/PointerEvents.h"
#include "engine/screen/ScreenPart.h"

namespace qorv {

class ScrollBar;

// Springy content can be pulled over its ends and comes back by itself.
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

  // Once in a frame in which the content lies elsewhere in the view than was told last, or one of them has another
  // size, whoever or whatever changed it.
  BoundEvent<Vector2> onMoved;

  ScreenRect* Content() const { return m_content.Get(); }
  void SetContent(Ref<ScreenRect> a_content);
  // None: the own rectangle.
  ScreenRect& View() const { return m_view ? *m_view : Place(); }
  void SetBar(Ref<ScrollBar> a_bar);

  bool horizontal = true;
  bool vertical = true;
  ScrollMovement movement = ScrollMovement::Springy;

  // Which part is seen: (0, 0) is the bottom left end of the content, (1, 1) the top right one. Along an axis on which
  // the content is not larger than the view it reads 0 across and 1 up, and the content stands where its pivot says.
  // Content that is put somewhere stays there: it no longer runs on from a drag.
  Vector2 Position() const;
  void SetPosition(Vector2 a_position);
  void SetPositionX(float a_x) { SetPosition({a_x, Position().y}); }
  void SetPositionY(float a_y) { SetPosition({Position().x, a_y}); }

  // Canvas units a second.
  Vector2 Velocity() const { return m_velocity; }
  void SetVelocity(Vector2 a_velocity) { m_velocity = a_velocity; }

  // By rows of a wheel, no further than to its ends.
  void Turn(Vector2 a_rows);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;
  void OnDragReady(PointerData& a_data) override;
  void OnDragBegin(PointerData& a_data) override;
  void OnDrag(PointerData& a_data) override;
  void OnDragEnd(PointerData& a_data) override;

  // After the layout: raises onMoved of all that moved. False when nobody was told.
  static bool TellMoved();

 private:
  // Of the content, in the view's own space.
  Rect ContentBounds() const;
  // By how much content whose lower left corner is there leaves the view uncovered.
  Vector2 Gap(Vector2 a_min) const;
  void Shift(Vector2 a_by);
  bool ToView(Vector2 a_pixel, Vector2& a_local) const;
  void TakeHold(const PointerData& a_data, Vector2 a_from);
  void MeasureSpeed(const PointerData& a_data);
  bool IsHeld() const;
  bool WasTold() const;
  void NoteTold();

  void JoinBar();
  void LeaveBar();
  void UpdateBar();

  Ref<ScreenRect> m_content;
  Ref<ScreenRect> m_view;
  Ref<ScrollBar> m_verticalBar;
  Vector2 m_velocity;
  Rect m_toldContent;
  Rect m_toldView;
  uint64_t m_toldFrame = 0;
  bool m_isNew = true;  // its first layout is nothing to tell

  static constexpr int c_nobody = INT_MIN;
  int m_finger = c_nobody;  // that drags it
  Vector2 m_dragStart;      // in the view's space
  Vector2 m_contentStart;   // lower left corner of the content then
  Vector2 m_lastMin;        // the same corner when the speed was measured
  float m_lastTime = 0;     // and for how long the finger had been moving
};

}  // namespace qorv
