// How fingers and the mouse reach the components of screens. A component hears of an event by deriving from its
// handler; the nearest object that has such a component, from the one that was hit upwards, gets the event, with all
// its components that handle it. Those that are switched off are passed over. What was hidden or is about to be
// destroyed hears no more of a finger that was on it, also when it is shown again. What comes or is uncovered where a
// finger tapped last takes no clicks for half a second: they are meant for what was there before.
//
// In a gesture: down, ready, begin, drags, up, click, end. Each finger has its own.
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
  PointerClick = 4,  // pressed and released over the same object, which the finger has not pulled along
  DragReady = 5,     // at the press, for who would get the drags
  DragBegin = 6,     // the finger has moved far enough to mean it
  Drag = 7,
  DragEnd = 8,
};
QORV_ENUM(PointerEvent)

class PointerData : public Object {
  QORV_TYPE(PointerData, Object)
 public:
  PointerData() = default;

  int finger = -1;  // -1: the mouse
  Vector2 at;       // display pixels from the bottom left
  Vector2 moved;    // since the last event
  Vector2 pressedAt;
  float movingFor = 0;          // seconds since it left that place
  bool cancelled = false;       // the system took the finger away: what it drags is not dropped here
  Ref<SceneObject> pressed;     // who got the press; none once it is over
  Ref<SceneObject> selected;    // see Pointers::Selected
  Ref<SceneObject> dragTarget;  // who gets the drags; OnDragBegin may hand them to somebody else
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
  // The visuals under a display pixel that take hits, front to back, in place of what the list held.
  static void HitAll(Vector2 a_pixel, std::vector<Visual*>& a_found);
  // Whether a finger, or the mouse (-1), is over any of them, or where it has just tapped one away.
  static bool Over(int a_finger = -1);

  // The control that was touched last, or what code put in its place.
  static SceneObject* Selected();
  static void Select(SceneObject* a_object);

  // How far a finger moves before it drags: pixels on a display of 160 dots per inch, and more on a finer one.
  static float DragDistance();

  // The step of the frame: tells everybody what fingers, mouse and keys did.
  static void Run();
};

}  // namespace qorv
