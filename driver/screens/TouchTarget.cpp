/*
 * Lists the places where a tap would have an effect right now, either on the controls of the
 * canvases or on objects in the world behind them. Both lists depend on the hit test at a single
 * pixel: a control must be the first hit at its own middle, while a world object needs a pixel
 * where no visual is hit. NextTab builds on the controls and lets a caller visit one new tab per
 * call, with the caller's list as its memory.
 */
#include "driver/screens/TouchTarget.h"

#include <algorithm>
#include <set>

#include "client/buildings/BuildingRenderBehavior.h"
#include "client/camera/QorvSimCamera.h"
#include "client/world/POINode.h"
#include "client/world/WorldMap_RegionObject.h"
#include "engine/content/TreePath.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Control.h"
#include "engine/screen/Display.h"
#include "engine/screen/Input.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/Visual.h"
#include "engine/view/Camera.h"

namespace qorv {

std::string TouchTarget::Name() const {
  return TreePath::Of(*object);
}

bool TouchTarget::IsOnDisplay(Vector2 a_at) {
  // The far edges are excluded: on a display 1080 pixels wide, 1079.5 is inside and 1080 is not.
  return a_at.x >= 0 && a_at.y >= 0 && a_at.x < static_cast<float>(Display::Width()) &&
         a_at.y < static_cast<float>(Display::Height());
}

std::vector<TouchTarget> TouchTarget::Controls() {
  std::vector<TouchTarget> found;
  std::set<const SceneObject*> seen;
  std::vector<Visual*> hits;
  for (const Canvas* canvas : Scenes::All<Canvas>()) {
    if (!canvas->IsRoot()) continue;
    for (PointerClickHandler* handler : canvas->Owner().GetAllInChildren<PointerClickHandler>()) {
      const auto* component = dynamic_cast<const Component*>(handler);
      if (!component || !component->Running() || !component->Owner().Rect()) continue;
      const SceneObject& object = component->Owner();
      // An object with several click handlers is listed only once.
      if (!seen.insert(&object).second) continue;
      const auto corners = object.Rect()->Corners();
      const Vector2 middle = ((corners[0] + corners[2]) * 0.5f).XY();
      if (!IsOnDisplay(middle)) continue;
      Pointers::HitAll(middle, hits);
      // Only the middle is tested, so a control that is covered there is left out even if its
      // edges are free.
      if (hits.empty() || !hits[0]->Owner().IsInside(&object)) continue;
      const Control* control = object.Get<Control>();
      // Objects that handle clicks without being a Control have no disabled state and count as
      // usable.
      found.push_back({middle, &object, !control || control->Usable()});
    }
  }
  return found;
}

std::optional<TouchTarget> TouchTarget::NextTab(std::vector<std::string>& a_seen) {
  constexpr std::string_view c_tabs = "/Tabs/";
  for (const TouchTarget& control : Controls()) {
    const std::string name = control.Name();
    const size_t at = name.find(c_tabs);
    if (at == name.npos || !control.isUsable) continue;
    // In "ArsenalUI/Tabs/Towers/Button", `at` is 9 and the next slash after the tab's name is at
    // 21, which gives 11 characters: "Tabs/Towers". Without a further slash the rest of the name
    // is taken.
    std::string tab = name.substr(at + 1, name.find('/', at + c_tabs.size()) - at - 1);
    if (std::ranges::count(a_seen, tab) > 0) continue;
    a_seen.push_back(std::move(tab));
    return control;
  }
  return std::nullopt;
}

std::vector<TouchTarget> TouchTarget::World() {
  std::vector<TouchTarget> found;
  const Camera* camera = QorvSimCamera::MainCamera();
  if (!camera) return found;
  std::vector<Visual*> hits;
  const auto add = [&](const SceneObject& a_object) {
    const Vector2 at = camera->WorldToPixel(a_object.Position()).XY();
    if (!IsOnDisplay(at)) return;
    Pointers::HitAll(at, hits);
    if (hits.empty()) found.push_back({at, &a_object});
  };
  for (const POINode* node : Scenes::All<POINode>()) {
    const SceneObject* touch = node->Owner().FindChild("Touch");
    add(touch ? *touch : node->Owner());
  }
  for (const WorldMap_RegionObject* region : Scenes::All<WorldMap_RegionObject>()) add(region->Owner());
  // Buildings are a fallback: one node or region that can be touched is enough to leave them out.
  if (found.empty()) {
    for (const BuildingRenderBehavior* building : Scenes::All<BuildingRenderBehavior>()) add(building->Owner());
  }
  return found;
}

}  // namespace qorv
