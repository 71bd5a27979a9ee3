#include "driver/screens/TouchFaults.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <string>
#include <string_view>

#include "driver/screens/ScreenChecks.h"
#include "driver/screens/TouchTarget.h"
#include "engine/content/Content.h"
#include "engine/content/TreePath.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"

namespace qorv {

namespace {

struct TouchArea {
  const SceneObject* object;
  Rect seen;       // display pixels
  Rect touch;      // includes the invisible margin
  float unit;      // size of a canvas unit in display pixels
  float distance;  // required between the touch area and other controls; canvas units
};

Rect RectOf(const SceneObject& a_object) {
  const auto corners = a_object.Rect()->Corners();
  return Rect::FromCorners(corners[0].XY(), corners[2].XY());
}
Rect Enlarged(const Rect& a_rect, float a_by) {
  return {a_rect.x - a_by, a_rect.y - a_by, a_rect.width + 2 * a_by, a_rect.height + 2 * a_by};
}
Rect Union(const Rect& a_one, const Rect& a_other) {
  return Rect::FromCorners({std::min(a_one.x, a_other.x), std::min(a_one.y, a_other.y)},
                           {std::max(a_one.Max().x, a_other.Max().x), std::max(a_one.Max().y, a_other.Max().y)});
}
// Returns an empty rectangle if they do not overlap.
Rect Overlap(const Rect& a_one, const Rect& a_other) {
  const Vector2 low(std::max(a_one.x, a_other.x), std::max(a_one.y, a_other.y));
  const Vector2 high(std::min(a_one.Max().x, a_other.Max().x), std::min(a_one.Max().y, a_other.Max().y));
  return low.x < high.x && low.y < high.y ? Rect::FromCorners(low, high) : Rect();
}

// Buttons with a bin that need no distance, given by the ends of their names.
constexpr std::string_view c_harmless[] = {
    "BuildingMoveUI/Buttons/Remove/Button",  // puts the building back among the cards
    "FriendEntry/Buttons/Remove",            // is never shown together with the buttons beside it
};

// Returns true for icons of buttons that delete something, and for currencies on buttons with a price.
bool IsCostly(const Picture& a_picture) {
  constexpr std::array c_icons = {"Icons/Bin", "Icons/Gold", "Icons/Gem", "Icons/Gems", "Icons/Dust"};
  return std::ranges::any_of(
      c_icons, [&](const char* a_icon) { return a_picture.GetSprite() == Content::Load<Sprite>(a_icon); });
}

TouchArea Measure(Control& a_control) {
  constexpr float c_costly = 19;  // 2 mm on a phone
  const SceneObject& object = a_control.Owner();
  const Visual* target = a_control.Target();
  const Rect seen = RectOf(target ? target->Owner() : object);
  TouchArea area{&object, seen, seen, object.Rect()->GetCanvas()->Root().Density(), 0};
  const std::string name = WithoutCloneSuffixes(TreePath::Of(object));
  const bool isHarmless =
      std::ranges::any_of(c_harmless, [&](std::string_view a_end) { return name.ends_with(a_end); });
  // Only buttons change their sprites. Cards, tabs and rows with the icon of a currency do not spend it.
  const bool mayCost = As<Button>(&a_control) && a_control.Look() == ControlLook::Sprites && !isHarmless;
  const bool isCostlyWithoutIcon = name.ends_with("/Sell") || name.ends_with("/Revenge");  // may cost trophies
  if (mayCost && isCostlyWithoutIcon) area.distance = c_costly;
  for (Visual* visual : object.GetAllInChildren<Visual>()) {
    if (!visual->Running() || visual->Owner().GetInParents<Control>() != &a_control) continue;
    if (visual->TakesHits()) area.touch = Union(area.touch, RectOf(visual->Owner()));
    const Picture* picture = As<Picture>(visual);
    if (mayCost && picture && IsCostly(*picture)) area.distance = c_costly;
  }
  return area;
}

// Returns false for controls that are faded out, and for the console, which does not exist for players.
bool IsForPlayers(const Control& a_control) {
  const bool isFaded = a_control.Interactive() && !a_control.Usable();
  return !isFaded && a_control.Owner().Name() != "ConsoleButton";
}

std::vector<TouchArea> MeasureAll() {
  std::vector<TouchArea> areas;
  for (const TouchTarget& target : TouchTarget::Controls()) {
    Control* control = target.object->Get<Control>();
    if (!control || !control->Place().GetCanvas()->Root().IsOverlaid()) continue;
    if (IsForPlayers(*control)) areas.push_back(Measure(*control));
  }
  return areas;
}

bool ReceivesTouches(const SceneObject& a_object, Vector2 a_at) {
  std::vector<Visual*> hits;
  Pointers::HitAll(a_at, hits);
  return !hits.empty() && hits[0]->Owner().IsInside(&a_object);
}

}  // namespace

std::vector<CoveredContent> FindTouchFaults() {
  constexpr float c_rounding = 0.5f;  // canvas units
  std::vector<CoveredContent> found;
  const std::vector<TouchArea> areas = MeasureAll();
  for (const TouchArea& area : areas) {
    for (const TouchArea& other : areas) {
      const bool isNested = area.object->IsInside(other.object) || other.object->IsInside(area.object);
      // CoveredContent::FindAll reports controls that cover each other visibly.
      if (isNested || Overlap(Enlarged(area.seen, -c_rounding * area.unit), other.seen).width > 0) continue;
      const Rect reached = Overlap(area.touch, Enlarged(other.seen, (area.distance - c_rounding) * area.unit));
      if (reached.width <= 0 || !ReceivesTouches(*area.object, reached.Center())) continue;
      found.push_back({fmt::format("{} reacts to touches {} {}", TreePath::Of(*area.object),
                                   area.distance > 0 ? "less than 2 mm beside" : "on", TreePath::Of(*other.object)),
                       reached});
    }
  }
  return found;
}

}  // namespace qorv
