// Passes touch and mouse events to components. A component handles an event by deriving from the event's handler class.
// The event is sent to the nearest object with a handler, starting at the object that was hit and going upwards. All
// components on it that handle the event are called, except disabled ones. If an object is hidden or about to be
// destroyed, it gets no further events of the current touch, even if it is shown again. If an object appears where the
// player has just tapped, it ignores clicks for half a second, as they are meant for the previous object. Button::isTab
// and Button::isFinal make exceptions.
//
// The order of events is PointerDown, DragReady, DragBegin, Drag, PointerUp, PointerClick, DragEnd, separately for each
// finger. If the pressed object is not the one that is dragged, it gets PointerUp after DragBegin and no PointerClick.
// A short drag on a list that cannot be scrolled in that direction is also a click, after DragEnd.
#pragma once

#include <vector>

#include "engine/scene/SceneObject.h"

namespace qorv {

class Visual;

enum class PointerEvent {
  PointerEnter = 0,
  PointerExit = 1,
  PointerDown = 2,
  PointerUp = 3,
  PointerClick = 4,  // pressed and released on the same object, which was not dragged along
  DragReady = 5,     // at the press, sent to the object that would receive the drag events
  DragBegin = 6,     // after the finger has moved by Pointers::DragDistance
  Drag = 7,
  DragEnd = 8,
};
QORV_ENUM(PointerEvent)

class PointerData : public Object {
  QORV_TYPE(PointerData, Object)
 public:
  PointerData() = default;

  int finger = -1;  // -1 for the mouse
  Vector2 at;       // display pixels from the lower left corner
  Vector2 moved;    // since the last event
  Vector2 pressedAt;
  float movingFor = 0;          // seconds since the finger has left pressedAt
  bool mayBeTap = true;         // the finger has never been farther from pressedAt than Pointers::SlipDistance
  bool cancelled = false;       // the system has cancelled the touch: dragged objects must not be dropped
  Ref<SceneObject> pressed;     // received PointerDown, or would be clicked; null after the release
  Ref<SceneObject> selected;    // see Pointers::Selected
  Ref<SceneObject> dragTarget;  // receives the drag events; OnDragBegin may replace it
};

struct PointerEnterHandler {
  virtual void OnPointerEnter(PointerData& a_data) = 0;
};
struct PointerExitHandler {
  virtual void OnPointerExit(PointerData& a_data) = 0;
};
struct PointerDownHandler {
  virtual void OnPointerDown(PointerData& a_data) = 0;
};
struct PointerUpHandler {
  virtual void OnPointerUp(PointerData& a_data) = 0;
};
struct PointerClickHandler {
  virtual void OnPointerClick(PointerData& a_data) = 0;
};
struct DragReadyHandler {
  virtual void OnDragReady(PointerData& a_data) = 0;
};
struct DragBeginHandler {
  virtual void OnDragBegin(PointerData& a_data) = 0;
};
struct DragHandler {
  virtual void OnDrag(PointerData& a_data) = 0;
};
struct DragEndHandler {
  virtual void OnDragEnd(PointerData& a_data) = 0;
};

class Pointers {
 public:
  // Replaces the content of a_found by the visuals at a display pixel, front to back. Ignores visuals that do not take
  // hits.
  static void HitAll(Vector2 a_pixel, std::vector<Visual*>& a_found);
  // True if the finger, or the mouse (-1), is above a visual, where a tap has just removed one, or outside of the
  // window.
  static bool Over(int a_finger = -1);

  // The control that was touched last, or that was selected by code. Null if the last touch hit no control.
  static SceneObject* Selected();
  static void Select(SceneObject* a_object);

  // The distance in display pixels after which a touch becomes a drag. Larger on displays with a higher resolution.
  static float DragDistance();
  // The distance in display pixels by which a trembling finger may slip during a tap, or between two taps at the same
  // place. About 5 mm on phones.
  static float SlipDistance() { return 3 * DragDistance(); }

  // Counts a drag as a tap at the place where it began. Called in OnDragEnd if PointerData::mayBeTap is set, after the
  // dragged object has returned.
  static void CountAsTap(PointerData& a_data);

  // Sends all events of the current frame. Called once per frame.
  static void Run();
};

}  // namespace qorv
