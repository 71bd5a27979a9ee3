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

bool AreButtonsHidden(const SceneObject& a_panel, const SceneObject& a_screen, const SceneObject* a_cover) {
  // Calculated from the size of the panel, because its buttons grow while they appear.
  float width = 0;
  for (const Button* button : a_panel.GetAllInChildren<Button>()) width += button->Owner().Rect()->Width();
  if (width == 0) return false;
  Rect row = DisplayedArea(a_panel);
  const float margin = row.width * (1 - width / a_panel.Rect()->Width()) / 2;
  row.x += margin;
  row.width -= 2 * margin;
  const Rect screen = DisplayedArea(a_screen);
  const bool isOutside =
      !screen.Contains(row.Center()) || row.x < screen.x || row.x + row.width > screen.x + screen.width;
  const auto covers = [&](const SceneObject& a_object) { return DisplayedArea(a_object).Overlaps(row); };
  return isOutside || (a_cover && a_cover->Shown() && covers(*a_cover)) ||
         std::ranges::any_of(a_screen.GetAllInChildren<Button>(),
                             [&](const Button* a_button) { return covers(a_button->Owner()); });
}

}  // namespace qorv
