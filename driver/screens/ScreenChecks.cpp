#include "driver/screens/ScreenChecks.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/animation/Animator.h"
#include "engine/content/TreePath.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Button.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Display.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/TextInput.h"
#include "engine/screen/Toggle.h"
#include "foundation/text/Utf16.h"
#include "foundation/types/TypeInfo.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"

namespace qorv {

namespace {

struct Checksum {
  uint64_t sum = 0xCBF29CE484222325;
  void Add(uint64_t a_number) { sum = (sum ^ a_number) * 0x100000001B3; }
  void Add(float a_number) { Add(static_cast<uint64_t>(std::llround(a_number * 16))); }
  void Add(Color a_color) {
    for (const float part : {a_color.r, a_color.g, a_color.b, a_color.a}) Add(part * 16);
  }
};

// Returns null if no clip is playing.
const AnimatorGraph::Node* PlayedState(const Animator* a_animator) {
  if (!a_animator || !a_animator->Ready()) return nullptr;
  const auto& states = a_animator->Graph()->Nodes();
  const auto state = std::ranges::find(states, a_animator->State().nameHash, &AnimatorGraph::Node::nameHash);
  return state != states.end() && state->clip ? &*state : nullptr;
}

bool PlaysLoop(const SceneObject& a_object) {
  const AnimatorGraph::Node* state = PlayedState(a_object.Get<Animator>());
  return state && state->loop;
}

bool IsAnimated(const Animator& a_animator) {
  const AnimatorGraph::Node* state = PlayedState(&a_animator);
  return a_animator.Running() && (a_animator.Fading() || (state && !state->loop && a_animator.State().share < 1));
}

void AddToChecksum(const SceneObject& a_object, Checksum& a_sum) {
  if (!a_object.Shown() || PlaysLoop(a_object)) return;
  if (const FadeGroup* group = a_object.Get<FadeGroup>()) a_sum.Add(group->Opacity() * 16);
  for (const Ref<Component>& component : a_object.Components()) {
    const Visual* visual = As<Visual>(component.Get());
    if (!visual || !visual->Running()) continue;
    for (const Vector3& corner : visual->Place().Corners()) {
      a_sum.Add(corner.x);
      a_sum.Add(corner.y);
    }
    a_sum.Add(visual->GetColor());
    a_sum.Add(visual->Opacity() * 16);
    if (const auto* picture = As<Picture>(component.Get())) {
      a_sum.Add(uint64_t{picture->GetSprite() ? picture->GetSprite()->Id() : 0});
      a_sum.Add(picture->FillAmount() * 64);
    }
    if (const auto* label = As<Label>(component.Get())) a_sum.Add(std::hash<std::string>()(label->Text()));
  }
  for (int i = 0; i < a_object.ChildCount(); ++i) AddToChecksum(*a_object.Child(i), a_sum);
}

// Returns the visible part of the area in display pixels, without what the masks above cut off.
Rect VisibleArea(const ScreenRect& a_rect, const Rect& a_area) {
  const Matrix4x4& toWorld = a_rect.Owner().LocalToWorld();
  Rect seen = Rect::FromCorners(toWorld.Point(Vector3(a_area.Min())).XY(), toWorld.Point(Vector3(a_area.Max())).XY());
  for (const SceneObject* object = a_rect.Owner().Parent(); object; object = object->Parent()) {
    const ViewMask* mask = object->Get<ViewMask>();
    if (!mask || !mask->Enabled()) continue;
    const auto corners = mask->Place().Corners();
    const Vector2 low(std::max(seen.x, corners[0].x), std::max(seen.y, corners[0].y));
    const Vector2 high(std::min(seen.Max().x, corners[2].x), std::min(seen.Max().y, corners[2].y));
    if (!(low.x < high.x && low.y < high.y)) return {};
    seen = Rect::FromCorners(low, high);
  }
  return seen;
}

bool FitsCompletely(Label& a_label) {
  const Rect area = a_label.Place().Area();
  const std::vector<int> lines = a_label.Lines();
  const std::u16string text = ToUtf16(a_label.Text());
  constexpr float c_rounding = 0.5f;
  // The label omits lines that fit by less than half.
  if (a_label.Height() - a_label.CaretAt(0).height / 2 > area.height + c_rounding) return false;
  for (size_t i = 0; i < lines.size(); ++i) {
    const int end = i + 1 < lines.size() ? lines[i + 1] - 1 : static_cast<int>(text.size());
    if (a_label.CaretAt(end).x - a_label.CaretAt(lines[i]).x > area.width + c_rounding) return false;
    const char16_t before = i > 0 ? text[static_cast<size_t>(lines[i]) - 1] : u' ';
    if (before > u' ' && before != u'-' && before < 0x2E80) return false;  // a word was broken because it does not fit
  }
  return true;
}

// Returns true for texts from elsewhere, such as names, which can have any length. The screen's own texts must fit.
bool MayEndInDots(const Label& a_label) {
  const auto* own = As<LocalizedText>(const_cast<Label*>(&a_label));
  const LocalizationText* text = own ? own->GetLocalizationText() : nullptr;
  const FieldInfo* field = Label::StaticType().FindField("endsInDots");
  return (!text || !text->Key()) && field->Get(&a_label).Get<bool>();
}

// Badges hang over the corner of their owner.
bool IsPartOfBadge(const SceneObject& a_object) {
  return a_object.Name() == "Badge" || (a_object.Parent() && IsPartOfBadge(*a_object.Parent()));
}

// Returns the height of the area that reacts to touches.
float HeightOfTarget(const Control& a_control) {
  float height = a_control.Place().Height();
  for (const Visual* visual : a_control.Owner().GetAllInChildren<Visual>()) {
    const bool isOwn = visual->TakesHits() && visual->Owner().GetInParents<Control>() == &a_control;
    if (isOwn) height = std::max(height, visual->Place().Height());
  }
  return height;
}

}  // namespace

uint64_t ScreenChecksum() {
  Checksum sum;
  for (const Canvas* canvas : Scenes::All<Canvas>()) {
    if (canvas->IsRoot()) AddToChecksum(canvas->Owner(), sum);
  }
  return sum.sum;
}

std::string WithoutCloneSuffixes(std::string a_path) {
  constexpr std::string_view c_copy = "(Clone)";
  for (size_t at; (at = a_path.find(c_copy)) != a_path.npos;) a_path.erase(at, c_copy.size());
  return a_path;
}

std::vector<std::string> OpenScreenNames() {
  std::vector<std::string> names;
  for (const Canvas* canvas : Scenes::All<Canvas>()) {
    if (!canvas->IsRoot() || !canvas->IsOverlaid()) continue;
    for (const Component* component : canvas->Owner().GetAllInChildren<Component>()) {
      const std::string& name = component->Owner().Name();
      if (!name.ends_with("UI(Clone)")) continue;
      std::string screen = WithoutCloneSuffixes(name);
      if (std::ranges::find(names, screen) == names.end()) names.push_back(std::move(screen));
    }
  }
  return names;
}

bool IsAnimationPlaying() {
  return std::ranges::any_of(Scenes::All<Canvas>(), [](const Canvas* a_canvas) {
    const std::vector<Animator*> animators = a_canvas->Owner().GetAllInChildren<Animator>();
    return std::ranges::any_of(animators, [](const Animator* a) { return IsAnimated(*a); });
  });
}

std::vector<std::string> FindLayoutFaults(SceneObject& a_screen) {
  constexpr float c_lowest = 44;  // canvas units
  constexpr float c_nearest = 8;
  std::vector<std::string> faults;
  const Canvas* canvas = a_screen.Rect() ? a_screen.Rect()->GetCanvas() : nullptr;
  if (!canvas) return {"does not belong to a screen"};
  const float density = canvas->Root().Density();
  const Vector2 display(static_cast<float>(Display::Width()), static_cast<float>(Display::Height()));
  const auto checkEdge = [&](const Component& a_component, const Rect& a_seen) {
    if (a_seen.width <= 0 || IsPartOfBadge(a_component.Owner())) return;
    const Vector2 far = display - a_seen.Max();
    // In a list, only the direction in which it does not scroll counts.
    const auto* list = a_component.Owner().GetInParents<ScrollView>();
    const float across = list && list->horizontal ? display.x : std::min(a_seen.x, far.x);
    const float along = list && list->vertical ? display.y : std::min(a_seen.y, far.y);
    const float gap = std::min(across, along) / density;
    if (gap < c_nearest - 0.1f) {
      faults.push_back(fmt::format("{} is {:.0f} from the edge", TreePath::Of(a_component.Owner()), gap));
    }
  };
  for (Label* label : a_screen.GetAllInChildren<Label>()) {
    const std::string& text = label->Text();
    if (text.starts_with('*') && text.find('_') != text.npos) faults.push_back("missing text " + text);
    const bool isUnset = text.empty() || text.starts_with("??") || text.find('$') != text.npos;
    if (isUnset || label->Owner().GetInParents<TextInput>()) continue;
    const Rect seen = VisibleArea(label->Place(), label->Bounds());
    if (seen.width <= 0) continue;
    if (!MayEndInDots(*label) && !FitsCompletely(*label))
      faults.push_back(TreePath::Of(label->Owner()) + " cuts off \"" + label->Text() + "\"");
    checkEdge(*label, seen);
  }
  for (Control* control : a_screen.GetAllInChildren<Control>()) {
    if (!As<Button>(control) && !As<Toggle>(control)) continue;
    const Rect seen = VisibleArea(control->Place(), control->Place().Area());
    const float height = HeightOfTarget(*control) * control->Owner().WorldScale().y / density;
    if (height < c_lowest - 0.1f) {
      faults.push_back(fmt::format("{} is only {:.0f} high", TreePath::Of(control->Owner()), height));
    }
    // A control that fills the display closes something when tapped.
    if (seen.width < display.x - 1 || seen.height < display.y - 1) checkEdge(*control, seen);
  }
  return faults;
}

void LengthenTexts(SceneObject& a_screen) {
  for (Label* label : a_screen.GetAllInChildren<Label>()) {
    const std::u16string text = ToUtf16(label->Text());
    const auto letters = std::ranges::count_if(text, [](char16_t a) { return a > u'9' && a != u':'; });
    if (letters < 3 || text.find(u'<') != text.npos) continue;
    std::u16string more = text.substr(0, (text.size() + 1) / 2);
    while (more.ends_with(u' ')) more.pop_back();
    label->SetText(ToUtf8(text + (text.find(u' ') == text.npos ? u"" : u" ") + more));
  }
}

}  // namespace qorv
