/*
 * Finds objects by paths that may skip levels and operates them the way a finger or the keyboard
 * would. An action on a path first goes through FindTouchPoint, which resolves the path, scrolls
 * the lists around the object and asks the hit test whether a finger would get there. Only if that
 * succeeds is input sent, with the frame loop stepped by hand so that the game can react. A screen
 * keeps nothing but its top object, so paths are resolved anew in each call.
 */
#include "driver/screens/SeenScreen.h"

#include <algorithm>

#include "engine/frame/FrameLoop.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Control.h"
#include "engine/screen/Display.h"
#include "engine/screen/Input.h"
#include "engine/screen/Label.h"
#include "engine/screen/Layout.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/TextInput.h"
#include "platform/scene/ScrollRect_Extension.h"

namespace qorv {

namespace {

// Seconds per simulated frame. A Hold of half a second runs about 30 such frames between finger
// down and finger up.
constexpr float c_step = 1.0f / 60;

// Cloned trees, such as the rows of a list, also match the name of the original tree.
bool HasName(const SceneObject& a_object, std::string_view a_name) {
  // Only one suffix is removed: "Row" matches "Row(Clone)" but not "Row(Clone)(Clone)".
  constexpr std::string_view c_copy = "(Clone)";
  std::string_view name = a_object.Name();
  if (name == a_name) return true;
  if (!name.ends_with(c_copy)) return false;
  name.remove_suffix(c_copy.size());
  return name == a_name;
}

// Collects all objects below with this name, the visible ones first, each in the order of the tree.
void Collect(SceneObject& a_object, std::string_view a_name, bool a_isShown, std::vector<SceneObject*>& a_found) {
  // One call takes only objects whose Shown() equals `a_isShown`, but it descends through the
  // others too. FindBelow gets the visible ones first by calling it twice on the same list.
  for (int i = 0; i < a_object.ChildCount(); ++i) {
    SceneObject& child = *a_object.Child(i);
    if (HasName(child, a_name) && child.Shown() == a_isShown) a_found.push_back(&child);
    Collect(child, a_name, a_isShown, a_found);
  }
}

// Searches with backtracking: if the first "Tabs" has no visible "Towers" below it, the next
// "Tabs" is tried. A hidden match is returned only if no candidate leads to a visible one.
SceneObject* FindBelow(SceneObject& a_top, std::string_view a_path) {
  if (a_path.empty()) return &a_top;
  const size_t slash = std::min(a_path.find('/'), a_path.size());
  // The inner min keeps substr from throwing at the last name. "Tabs/Towers" has its slash at 4
  // and leaves "Towers"; "Towers" has none, so `slash` is 6, the rest is empty and the recursion
  // ends.
  const std::string_view rest = a_path.substr(std::min(slash + 1, a_path.size()));
  std::vector<SceneObject*> candidates;
  Collect(a_top, a_path.substr(0, slash), true, candidates);
  Collect(a_top, a_path.substr(0, slash), false, candidates);
  SceneObject* hidden = nullptr;
  for (SceneObject* candidate : candidates) {
    SceneObject* found = FindBelow(*candidate, rest);
    if (found && found->Shown()) return found;
    if (!hidden) hidden = found;
  }
  return hidden;
}

std::string PathOf(const SceneObject& a_object) {
  const SceneObject* parent = a_object.Parent();
  return parent ? PathOf(*parent) + "/" + a_object.Name() : a_object.Name();
}

// Returns the object that would receive a tap here, or null.
const SceneObject* HandlerAbove(const SceneObject* a_object) {
  while (a_object && !a_object->Get<PointerClickHandler>() && !a_object->Get<PointerDownHandler>()) {
    a_object = a_object->Parent();
  }
  return a_object;
}

// Corners 0 and 2 lie diagonally opposite, so their mean is the centre even if the object is
// rotated.
Vector2 MiddleOf(const SceneObject& a_object) {
  const auto corners = a_object.Rect()->Corners();
  return ((corners[0] + corners[2]) * 0.5f).XY();
}

}  // namespace

SceneObject* SeenScreen::Find(std::string_view a_path) const {
  return m_top ? FindBelow(*m_top, a_path) : nullptr;
}

bool SeenScreen::IsShown(std::string_view a_path) const {
  const SceneObject* found = Find(a_path);
  return found && found->Shown();
}

std::string SeenScreen::Text(std::string_view a_path) const {
  const SceneObject* found = Find(a_path);
  const Label* label = found && found->Shown() ? found->GetInChildren<Label>() : nullptr;
  return label ? label->Text() : "";
}

// Returns an empty text if a finger at `a_at` would touch the object, otherwise the reason why not.
std::string SeenScreen::FindTouchPoint(std::string_view a_path, Vector2& a_at) const {
  const std::string path(a_path);
  if (!m_top) return "the screen is closed";
  SceneObject* object = Find(a_path);
  if (!object) return "there is no " + path;
  if (!object->Shown()) return path + " is hidden";
  if (!object->Rect()) return path + " does not belong to a screen";
  // Goes on to the root instead of stopping at the first list, because a list can lie inside
  // another one and each may have to scroll.
  for (SceneObject* above = object->Parent(); above; above = above->Parent()) {
    if (ScrollView* list = above->Get<ScrollView>()) ScrollRect_Extension::MoveToItem(list, object->Rect());
  }
  // Must come after the scrolling and before the corners are read, so that the middle and the hit
  // test use the new positions.
  Canvas::UpdateNow();
  a_at = MiddleOf(*object);
  if (!Rect(0, 0, static_cast<float>(Display::Width()), static_cast<float>(Display::Height())).Contains(a_at)) {
    return path + " is outside of the display";
  }
  std::vector<Visual*> hits;
  Pointers::HitAll(a_at, hits);
  if (hits.empty()) return path + " does not receive touches";
  const SceneObject& hit = hits[0]->Owner();
  const SceneObject* handler = HandlerAbove(&hit);
  // Two cases count as reaching the object: the finger hits something inside it, such as the icon
  // of a button, or the object lies inside the handler that would get the tap, such as a label
  // whose button is hit.
  if (!hit.IsInside(object) && !(handler && object->IsInside(handler))) return PathOf(hit) + " covers " + path;
  // Looks upwards as well, so a path to the label of a disabled button is also reported as
  // disabled.
  const Control* control = object->GetInParents<Control>();
  if (control && !control->Usable()) return path + " is disabled";
  return "";
}

std::string SeenScreen::Press(std::string_view a_path) const {
  return Hold(a_path, c_step);
}

std::string SeenScreen::Hold(std::string_view a_path, float a_seconds) const {
  Vector2 at;
  if (std::string fault = FindTouchPoint(a_path, at); !fault.empty()) return fault;
  Input::FingerDown(1, at);
  // For Press, `a_seconds` equals one step, so exactly one frame passes while the finger is down.
  for (float passed = 0; passed < a_seconds; passed += c_step) FrameLoop::Step(c_step);
  Input::FingerUp(1, at);
  FrameLoop::Step(c_step);
  FrameLoop::Step(c_step);  // a second frame, so that the result is visible
  return "";
}

// Runs 15 frames: one with the finger at rest, twelve with equal moves and two after the release.
// The small moves let the game see a drag instead of a jump.
void SeenScreen::Swipe(Vector2 a_from, Vector2 a_to) {
  constexpr int c_frames = 12;
  Input::FingerDown(1, a_from);
  FrameLoop::Step(c_step);
  for (int i = 1; i <= c_frames; ++i) {
    Input::FingerMove(1, Lerp(a_from, a_to, static_cast<float>(i) / c_frames));
    FrameLoop::Step(c_step);
  }
  Input::FingerUp(1, a_to);
  FrameLoop::Step(c_step);
  FrameLoop::Step(c_step);
}

std::string SeenScreen::Drag(std::string_view a_path, Vector2 a_by) const {
  Vector2 at;
  if (std::string fault = FindTouchPoint(a_path, at); !fault.empty()) return fault;
  const Canvas* canvas = Find(a_path)->Rect()->GetCanvas();
  // Converts canvas units to pixels: at a density of 2, a drag by 100 units moves the finger by
  // 200 pixels.
  Swipe(at, at + a_by * (canvas ? canvas->Root().Density() : 1));
  return "";
}

std::string SeenScreen::DragTo(std::string_view a_path, std::string_view a_target) const {
  Vector2 from;
  Vector2 to;
  // Each check may scroll lists. The start is checked last so that `from` is current, and the
  // middle of the target is computed again below because the second check may have moved it.
  if (std::string fault = FindTouchPoint(a_target, to); !fault.empty()) return fault;
  if (std::string fault = FindTouchPoint(a_path, from); !fault.empty()) return fault;
  Swipe(from, MiddleOf(*Find(a_target)));
  return "";
}

std::string SeenScreen::Type(std::string_view a_path, std::string_view a_text) const {
  // Input::Type is not told which field to fill, so the press has to come first.
  if (std::string fault = Press(a_path); !fault.empty()) return fault;
  TextInput* field = Find(a_path)->GetInParents<TextInput>();
  if (!field) return std::string(a_path) + " is no text field";
  field->SetText("");
  Input::Type(a_text);
  FrameLoop::Step(c_step);
  return "";
}

// Down and up get a frame each; within a single frame the key might never be seen as pressed.
void SeenScreen::PressBack() {
  Input::KeyDown(KeyCode::Escape);
  FrameLoop::Step(c_step);
  Input::KeyUp(KeyCode::Escape);
  FrameLoop::Step(c_step);
}

}  // namespace qorv
