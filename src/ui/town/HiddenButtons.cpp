#include "ui/town/HiddenButtons.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/ScreenRect.h"

namespace qorv {

static Rect DisplayedArea(const SceneObject& a_object) {
  const auto corners = a_object.Rect()->Corners();
  return Rect::FromCorners(corners[0].XY(), corners[2].XY());
}

static bool IsBehindButtons(const Rect& a_area, const SceneObject& a_screen) {
  return std::ranges::any_of(a_screen.GetAllInChildren<Button>(),
                             [&](const Button* a_button) { return DisplayedArea(a_button->Owner()).Overlaps(a_area); });
}
bool IsBehindButtons(const SceneObject& a_object, const SceneObject& a_screen) {
  return IsBehindButtons(DisplayedArea(a_object), a_screen);
}
bool AreButtonsOver(const SceneObject& a_panel, const SceneObject& a_object) {
  return !a_panel.GetAllInChildren<Button>().empty() &&
         DisplayedArea(a_object).Contains(DisplayedArea(a_panel).Center());
}

bool AreButtonsHidden(const SceneObject& a_panel, const SceneObject& a_screen, const SceneObject* a_cover) {
  // Calculated from the size of the panel, because its buttons grow while they appear.
  float width = 0;
  for (const Button* button : a_panel.GetAllInChildren<Button>()) width += button->Owner().Rect()->Width();
  if (width == 0) return false;
  Rect row = DisplayedArea(a_panel);
  const float margin = row.width * (1 - width / a_panel.Rect()->Width()) / 2;
  const Rect screen = DisplayedArea(a_screen);
  if (row.x + margin < screen.x || row.x + row.width - margin > screen.x + screen.width) return true;
  row.x += margin;
  row.width -= 2 * margin;
  return !DisplayedArea(a_screen).Contains(row.Center()) || IsBehindButtons(row, a_screen) ||
         (a_cover && a_cover->Shown() && DisplayedArea(*a_cover).Overlaps(row));
}

}  // namespace qorv
