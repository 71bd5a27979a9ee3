#include "engine/screen/PointerEvents.h"

#include <algorithm>
#include <memory>
#include <optional>

#include "engine/screen/Button.h"
#include "engine/screen/CanvasContent.h"
#include "engine/screen/Control.h"
#include "engine/screen/Display.h"
#include "engine/screen/Input.h"
#include "engine/screen/PointerTrigger.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/TextInput.h"
#include "engine/screen/Visual.h"
#include "foundation/logging/Guarded.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(PointerEvent) {
  type.Namespace("Engine");
  QORV_MEMBERS(PointerEvent, PointerEnter, PointerExit, PointerDown, PointerUp, PointerClick, DragReady, DragBegin,
               Drag, DragEnd);
}

QORV_DESCRIBE(PointerData) {
  type.Namespace("Engine");
}

namespace {

Ref<SceneObject> s_selected;

// Calls the component's handler for the event. Returns false if it has none. If a_data is null, only checks for a
// handler.
template <class Handler>
bool Handle(Component& a_component, void (Handler::*a_method)(PointerData&), PointerData* a_data) {
  auto* handler = dynamic_cast<Handler*>(&a_component);
  if (handler && a_data) (handler->*a_method)(*a_data);
  return handler != nullptr;
}

bool Handle(Component& a_component, PointerEvent a_kind, PointerData* a_data) {
  if (auto* trigger = As<PointerTrigger>(&a_component)) {
    const bool handles = trigger->Handles(a_kind);
    if (handles && a_data) trigger->Raise(a_kind, *a_data);
    return handles;
  }
  switch (a_kind) {
    case PointerEvent::PointerEnter:
      return Handle(a_component, &PointerEnterHandler::OnPointerEnter, a_data);
    case PointerEvent::PointerExit:
      return Handle(a_component, &PointerExitHandler::OnPointerExit, a_data);
    case PointerEvent::PointerDown:
      return Handle(a_component, &PointerDownHandler::OnPointerDown, a_data);
    case PointerEvent::PointerUp:
      return Handle(a_component, &PointerUpHandler::OnPointerUp, a_data);
    case PointerEvent::PointerClick:
      return Handle(a_component, &PointerClickHandler::OnPointerClick, a_data);
    case PointerEvent::DragReady:
      return Handle(a_component, &DragReadyHandler::OnDragReady, a_data);
    case PointerEvent::DragBegin:
      return Handle(a_component, &DragBeginHandler::OnDragBegin, a_data);
    case PointerEvent::Drag:
      return Handle(a_component, &DragHandler::OnDrag, a_data);
    case PointerEvent::DragEnd:
      return Handle(a_component, &DragEndHandler::OnDragEnd, a_data);
  }
  return false;
}

bool Handles(const SceneObject& a_object, PointerEvent a_kind) {
  return std::ranges::any_of(a_object.Components(), [&](const Ref<Component>& a_component) {
    return a_component && a_component->Running() && Handle(*a_component, a_kind, nullptr);
  });
}

bool WillBeDestroyed(const SceneObject* a_object) {
  while (a_object && !a_object->WillBeDestroyed()) a_object = a_object->Parent();
  return a_object;
}

// Returns the nearest object with a handler for the event, starting with a_object itself, then upwards.
SceneObject* FindHandler(SceneObject* a_object, PointerEvent a_kind) {
  if (WillBeDestroyed(a_object))
    return nullptr;  // for example, a second finger on the button that has closed the window
  while (a_object && !Handles(*a_object, a_kind)) a_object = a_object->Parent();
  return a_object;
}

// A reference to an object that becomes null when the object is hidden.
class ShownRef {
 public:
  ShownRef& operator=(SceneObject* a_object) {
    m_object = a_object;
    m_hideCount = a_object ? a_object->HideCount() : 0;
    return *this;
  }
  SceneObject* Get() const { return m_object && m_object->HideCount() == m_hideCount ? m_object.Get() : nullptr; }
  // Compares the original objects, even if they were destroyed.
  bool operator==(const ShownRef& a_other) const {
    return m_object.Identity() == a_other.m_object.Identity() && m_hideCount == a_other.m_hideCount;
  }

 private:
  Ref<SceneObject> m_object;
  uint16_t m_hideCount = 0;
};

void Send(const Ref<SceneObject>& a_object, PointerEvent a_kind, PointerData& a_data) {
  if (!a_object) return;
  a_data.selected = s_selected;
  // A copy: the handlers may change the components.
  const std::vector<Ref<Component>> components = a_object->Components();
  for (const Ref<Component>& component : components) {
    if (!component || !component->Running()) continue;
    Guarded(component.Get(), "a pointer event", [&] { Handle(*component, a_kind, &a_data); });
  }
}

// The mouse can be outside of the window while a button is held.
bool IsOnDisplay(Vector2 a_pixel) {
  return a_pixel.x >= 0 && a_pixel.y >= 0 && a_pixel.x <= static_cast<float>(Display::Width()) &&
         a_pixel.y <= static_cast<float>(Display::Height());
}

SceneObject* HitFirst(Vector2 a_pixel) {
  static std::vector<Visual*> hits;
  hits.clear();
  CanvasContent::HitAll(a_pixel, hits, true);
  return hits.empty() ? nullptr : &hits[0]->Owner();
}

// Remembers the last tap at a place, to ignore further taps that are meant for an object which has been replaced by
// another one in the meantime. For buttons with needsRest, the player must pause before.
class LastTap {
 public:
  explicit LastTap(Vector2 a_at) : m_at(a_at) {}

  // Records a tap. Returns true if it is meant for the object that is there now.
  bool Take(Vector2 a_at) {
    m_at = a_at;
    m_there = Find();
    const bool isIntended = IsIntended();
    if (isIntended) {
      m_intended = m_there;
      m_isForTab = IsTab(ButtonThere());
    }
    m_rest = 0;
    return isIntended;
  }
  // For a touch that has become a drag. It still counts as the latest one.
  void Forget() { m_at.reset(); }

  // Checks whether the object at this place has changed. Called in each frame.
  void Look() {
    m_age += Clock::RealStep();
    m_rest += Clock::RealStep();
    if (!m_at) return;
    ShownRef there;
    there = Find();
    if (there == m_there) return;
    m_there = there;
    m_age = 0;
  }

  // A tolerance, since repeated taps do not hit exactly the same pixel.
  bool IsNear(Vector2 a_at) const { return m_at && Distance(*m_at, a_at) < Pointers::SlipDistance(); }
  bool Covers(Vector2 a_at) const { return IsNear(a_at) && !IsIntended(); }
  bool HasRested() const { return m_rest >= c_noticed; }

 private:
  // Seconds. After c_longest, taps are accepted even without a pause.
  static constexpr float c_noticed = 0.5f;
  static constexpr float c_finalNoticed = 1.5f;
  static constexpr float c_longest = 3;

  bool IsIntended() const {
    if (m_there == m_intended || m_age >= c_longest) return true;
    const Button* button = ButtonThere();
    if (m_isForTab && IsTab(button)) return true;
    const float pause = button && button->isFinal ? c_finalNoticed : c_noticed;
    return m_age >= pause && (m_rest >= pause || !button || !button->needsRest);
  }
  const Button* ButtonThere() const { return m_there.Get() ? m_there.Get()->Get<Button>() : nullptr; }
  static bool IsTab(const Button* a_button) { return a_button && a_button->isTab; }
  SceneObject* Find() const {
    SceneObject* hit = HitFirst(*m_at);
    SceneObject* handler = FindHandler(hit, PointerEvent::PointerClick);
    return handler ? handler : hit;
  }

  std::optional<Vector2> m_at;
  ShownRef m_there;     // the object at the position of the last tap; null: the world
  ShownRef m_intended;  // the object that the taps so far were meant for; it may be covered temporarily
  bool m_isForTab = false;
  float m_age = c_longest;  // seconds since the object at this position has changed
  float m_rest = 0;         // seconds since the last tap
};

// One for each place that is being tapped, because two players may tap in turn. The latest tap is at the end. The
// others are removed after a pause, because a player who then returns to a place means what is there now.
std::vector<LastTap> s_lastTaps;

bool TakeTap(Vector2 a_at) {
  const auto known = std::ranges::find_if(s_lastTaps, [&](const LastTap& a_tap) { return a_tap.IsNear(a_at); });
  if (known == s_lastTaps.end()) {
    s_lastTaps.emplace_back(a_at);
  } else {
    std::rotate(known, known + 1, s_lastTaps.end());
  }
  return s_lastTaps.back().Take(a_at);
}

void UpdateTaps() {
  for (LastTap& tap : s_lastTaps) tap.Look();
  std::erase_if(s_lastTaps, [](const LastTap& a_tap) { return a_tap.HasRested() && &a_tap != &s_lastTaps.back(); });
}

// A touch, or the use of the mouse, from start to end.
class Gesture {
 public:
  explicit Gesture(int a_finger, Vector2 a_at) {
    m_data.finger = a_finger;
    m_data.at = a_at;
  }
  int Finger() const { return m_data.finger; }

  void Press(Vector2 a_at) {
    m_data.at = m_data.pressedAt = a_at;
    m_data.moved = {};
    m_data.movingFor = 0;
    m_data.mayBeTap = true;
    m_data.cancelled = false;
    SceneObject* hit = Hover();
    SelectAbove(hit);
    const bool hasStopped = StopLists(hit);
    const bool isIntended = TakeTap(a_at);
    m_click = isIntended && !hasStopped ? FindHandler(hit, PointerEvent::PointerClick) : nullptr;
    if (m_click.Get()) m_clickedAt = m_click.Get()->Position();
    m_data.pressed = FindHandler(hit, PointerEvent::PointerDown);
    m_data.dragTarget = FindHandler(hit, PointerEvent::Drag);
    m_pressed = m_data.pressed ? m_data.pressed.Get() : m_click.Get();
    m_dragged = m_data.dragTarget.Get();
    m_isDragging = m_hasEndedPress = false;
    if (m_data.pressed) {
      Send(m_data.pressed, PointerEvent::PointerDown, m_data);
    } else {
      m_data.pressed = m_click.Get();
    }
    Send(m_data.dragTarget, PointerEvent::DragReady, m_data);
  }

  void Move(Vector2 a_at, bool a_isDown) {
    m_data.moved = a_at - m_data.at;
    m_data.at = a_at;
    if (m_data.movingFor > 0 || a_at != m_data.pressedAt) m_data.movingFor += Clock::RealStep();
    if (Distance(a_at, m_data.pressedAt) > Pointers::SlipDistance()) m_data.mayBeTap = false;
    ForgetHidden();
    Hover();
    if (!a_isDown) return;
    if (!m_isDragging && m_data.dragTarget && Distance(a_at, m_data.pressedAt) > Pointers::DragDistance()) {
      m_isDragging = true;
      m_grip = m_data.dragTarget;
      Send(m_grip, PointerEvent::DragBegin, m_data);
      m_dragged = m_data.dragTarget.Get();  // OnDragBegin may have changed the target
    }
    if (m_isDragging && !m_hasEndedPress && !HasSlippedOnList()) EndPress();
    if (m_isDragging && m_data.moved != Vector2()) SendToTarget(PointerEvent::Drag);
  }

  void Release(bool a_isCancelled) {
    m_data.moved = {};
    m_data.cancelled = a_isCancelled;
    ForgetHidden();
    SceneObject* hit = HitFirst(m_data.at);
    const Ref<SceneObject> pressed = m_data.pressed;
    Send(pressed, PointerEvent::PointerUp, m_data);
    if (!m_hasEndedPress) EndDrag();  // a click on a row may scroll the list
    const Ref<SceneObject> click = m_click.Get();
    if (!a_isCancelled && pressed && click && !WasPulledAlong(*click) &&
        FindHandler(hit, PointerEvent::PointerClick) == click.Get()) {
      Send(click, PointerEvent::PointerClick, m_data);
    }
    m_data.pressed = nullptr;
    EndDrag();
    m_data.dragTarget = nullptr;
  }

  void Leave() { HoverOver(nullptr); }

 private:
  SceneObject* Hover() {
    SceneObject* hit = HitFirst(m_data.at);
    SceneObject* enter = FindHandler(hit, PointerEvent::PointerEnter);
    SceneObject* exit = FindHandler(hit, PointerEvent::PointerExit);
    HoverOver(enter && (!exit || enter->IsInside(exit)) ? enter : exit);
    return hit;
  }
  void HoverOver(SceneObject* a_object) {
    if (m_hovered.Identity() == a_object) return;
    const Ref<SceneObject> left = m_hovered;
    m_hovered = a_object;
    Send(left, PointerEvent::PointerExit, m_data);
    Send(m_hovered, PointerEvent::PointerEnter, m_data);
  }

  // Clears references to objects that were hidden while the finger was on them, because list rows may return to a pool
  // and be reused for other content.
  void ForgetHidden() {
    if (!m_pressed.Get()) m_data.pressed = nullptr;
    if (!m_dragged.Get()) m_data.dragTarget = nullptr;
  }

  // True if the drag may be a tap on a row, because the list cannot be scrolled in that direction.
  bool HasSlippedOnList() const {
    const ScrollView* list = m_data.dragTarget ? m_data.dragTarget->Get<ScrollView>() : nullptr;
    return list && m_data.mayBeTap && !list->CanScroll(m_data.at - m_data.pressedAt);
  }

  // Dragging something away from below a button is not a click.
  void EndPress() {
    m_hasEndedPress = true;
    // The objects below the finger change because of the drag.
    for (LastTap& tap : s_lastTaps) {
      if (tap.IsNear(m_data.pressedAt)) tap.Forget();
    }
    if (m_click.Get() != m_grip.Get()) m_click = nullptr;
    if (m_data.pressed == m_grip) return;
    const Ref<SceneObject> pressed = std::exchange(m_data.pressed, nullptr);
    Send(pressed, PointerEvent::PointerUp, m_data);
  }

  void EndDrag() {
    if (std::exchange(m_isDragging, false)) SendToTarget(PointerEvent::DragEnd);
  }

  // True if a button that follows an object in the world has moved with the finger. The player has then dragged the
  // world instead of tapping the button.
  bool WasPulledAlong(const SceneObject& a_button) const {
    return Distance(m_data.at, m_data.pressedAt) > Pointers::DragDistance() &&
           Distance(a_button.Position(), m_clickedAt) > Pointers::DragDistance();
  }

  void SendToTarget(PointerEvent a_kind) {
    const Ref<SceneObject> target = m_data.dragTarget;
    Send(target, a_kind, m_data);
  }

  static void SelectAbove(SceneObject* a_hit) {
    while (a_hit && !a_hit->Get<Control>()) a_hit = a_hit->Parent();
    Pointers::Select(a_hit);
  }

  // Stops scrolling lists at the touched position, even if their rows handle drags themselves. Returns true if a list
  // was too fast to tap a specific row.
  static bool StopLists(const SceneObject* a_hit) {
    constexpr float c_fast = 200;  // canvas units per second
    bool wasFast = false;
    for (; a_hit; a_hit = a_hit->Parent()) {
      ScrollView* list = a_hit->Get<ScrollView>();
      if (!list) continue;
      wasFast |= list->Velocity().Magnitude() > c_fast;
      list->SetVelocity({});
    }
    return wasFast;
  }

  PointerData m_data;
  Ref<SceneObject> m_hovered;
  ShownRef m_click;     // the object that would be clicked
  Vector3 m_clickedAt;  // its position at the press
  ShownRef m_pressed;
  ShownRef m_dragged;
  Ref<SceneObject> m_grip;  // received DragBegin
  bool m_isDragging = false;
  bool m_hasEndedPress = false;
};

std::vector<std::unique_ptr<Gesture>> s_fingers;
std::unique_ptr<Gesture> s_mouse;

void RunFingers() {
  for (const Finger& finger : Input::Fingers()) {
    auto place = std::ranges::find(s_fingers, finger.id, [](const auto& a_gesture) { return a_gesture->Finger(); });
    if (finger.phase == FingerPhase::Began || place == s_fingers.end()) {
      if (!finger.IsDown()) continue;
      if (place != s_fingers.end()) s_fingers.erase(place);
      s_fingers.push_back(std::make_unique<Gesture>(finger.id, finger.at));
      s_fingers.back()->Press(finger.at);
      continue;
    }
    Gesture& gesture = **place;
    gesture.Move(finger.at, true);
    if (finger.IsDown()) continue;
    gesture.Release(finger.phase == FingerPhase::Cancelled);
    gesture.Leave();
    std::erase_if(s_fingers, [&](const auto& a_gesture) { return a_gesture.get() == &gesture; });
  }
}

void RunMouse() {
  if (!Input::HasMouse()) {
    if (s_mouse) {
      s_mouse->Release(true);  // the button may still be held when a finger takes over the pointer
      s_mouse->Leave();
    }
    s_mouse = nullptr;
    return;
  }
  const Vector2 at = Input::Pointer();
  if (!s_mouse) s_mouse = std::make_unique<Gesture>(-1, at);
  s_mouse->Move(at, Input::Held() || Input::Up());
  if (Input::Down()) s_mouse->Press(at);
  if (Input::Up()) s_mouse->Release(Input::WasCancelled());
  if (Input::Wheel() == Vector2()) return;
  const SceneObject* hit = HitFirst(at);
  if (ScrollView* list = hit ? hit->GetInParents<ScrollView>() : nullptr) list->Turn(Input::Wheel());
}

}  // namespace

void Pointers::HitAll(Vector2 a_pixel, std::vector<Visual*>& a_found) {
  a_found.clear();
  CanvasContent::HitAll(a_pixel, a_found);
}

bool Pointers::Over(int a_finger) {
  const auto isCovered = [](Vector2 a_at) {
    return !IsOnDisplay(a_at) || HitFirst(a_at) ||
           std::ranges::any_of(s_lastTaps, [&](const LastTap& a_tap) { return a_tap.Covers(a_at); });
  };
  if (a_finger < 0) return isCovered(Input::Pointer());
  for (const Finger& finger : Input::Fingers()) {
    if (finger.id == a_finger) return isCovered(finger.at);
  }
  return false;
}

SceneObject* Pointers::Selected() {
  return s_selected.Get();
}

void Pointers::Select(SceneObject* a_object) {
  if (s_selected.Get() == a_object) return;
  const Ref<SceneObject> before = s_selected;
  s_selected = a_object;
  if (before) {
    if (TextInput* field = before->Get<TextInput>()) field->Unfocus();
  }
}

float Pointers::DragDistance() {
  constexpr float c_pixels = 10;
  return c_pixels * std::max(Display::Facts().dotsPerInch / 160, 1.0f);
}

void Pointers::CountAsTap(PointerData& a_data) {
  const Ref<SceneObject> click = FindHandler(HitFirst(a_data.pressedAt), PointerEvent::PointerClick);
  if (TakeTap(a_data.pressedAt)) Send(click, PointerEvent::PointerClick, a_data);
}

void Pointers::Run() {
  UpdateTaps();
  RunFingers();
  RunMouse();
  TextInput::TypeNow();
}

}  // namespace qorv
