#include "ui/tutorial/GivesWay.h"

#include <algorithm>
#include <utility>

#include "client/input/InputManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Effects.h"
#include "engine/screen/PointerEvents.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/UIPrefab.h"
#include "ui/base/UIUtils.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/flow/FightScreens.h"
#include "ui/town/TownEditHUDUI.h"
#include "ui/widgets/UIFocus.h"

namespace qorv {

QORV_DESCRIBE(GivesWay) {}

GivesWay::GivesWay() = default;
GivesWay::~GivesWay() = default;

// Returns the parent of all windows; null if there is no canvas.
static const SceneObject* Windows() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  return canvas && canvas->OffsetTransform() ? &canvas->OffsetTransform()->Owner() : nullptr;
}

static bool IsAtAFight() {
  const CombatHUDUI* fight = Screens::Fight() ? Screens::Fight()->CombatHUD() : nullptr;
  return fight && fight->Running();
}
static bool IsInTownEditor() {
  const TownEditHUDUI* editor = Screens::Buildings() ? Screens::Buildings()->TownEditHUD() : nullptr;
  return editor && editor->Running();
}

void GivesWay::OnCreated() {
  const SceneObject* windows = Windows();
  for (int32_t i = 0; windows && i < windows->ChildCount(); ++i) {
    if (windows->Child(i)->Active()) m_earlierWindows.emplace_back(windows->Child(i));
  }
}
void GivesWay::OnStarted() {
  m_isOfAFight = IsAtAFight();
  m_isOfTheEditor = IsInTownEditor();
  std::vector<Ref<SceneObject>> earlier;
  const SceneObject* windows = Windows();
  for (int32_t i = 0; windows && i < windows->ChildCount(); ++i) {
    SceneObject* window = windows->Child(i);
    const bool isScreen = window->Get<UIPrefab>() || window->Get<IQorvUIFocus>();  // excludes other tutorial popups
    const bool isInTheWay = m_target && !m_target->IsInside(window);
    // The player may have opened a screen since OnCreated, in the same frame.
    if (window->Active() && !(isScreen && (isInTheWay || !IsEarlier(*window)))) earlier.emplace_back(window);
  }
  m_earlierWindows = std::move(earlier);
}

bool GivesWay::IsEarlier(const SceneObject& a_window) const {
  return std::ranges::count(m_earlierWindows, &a_window, &Ref<SceneObject>::Get) > 0;
}

// Called for several positions in each frame, so it does not search the scene for the parent of the message boxes.
static bool IsInBox(const SceneObject& a_object) {
  const SceneObject* object = &a_object;
  while (object && object->Tag() != "Boxes") object = object->Parent();
  return object;
}

bool GivesWay::IsLaterAt(Vector2 a_pixel) const {
  std::vector<Visual*> hits;
  Pointers::HitAll(a_pixel, hits);
  // Message boxes do not count: the popup stays visible or hidden below them.
  const auto below = std::ranges::find_if(
      hits, [&](const Visual* a_hit) { return !a_hit->Owner().IsInside(&Owner()) && !IsInBox(a_hit->Owner()); });
  if (below == hits.end()) return false;
  const SceneObject* window = &(*below)->Owner();
  while (window && window->Parent() != Windows()) window = window->Parent();
  if (window) return !IsEarlier(*window);
  // Panels that are part of the town HUD, such as the one for safes. Their invisible areas do not count: they fill the
  // screen to detect taps beside the panel.
  const UIFocus* panel = (*below)->GetColor().a > 0 ? (*below)->Owner().GetInParents<UIFocus>() : nullptr;
  return panel && !(m_target && m_target->IsInside(&panel->Owner()));
}

bool GivesWay::IsOverALaterWindow() const {
  // Usually no window is open, so the position tests can be skipped.
  const InputManager* input = InputManager::Instance();
  if (!Windows() || !input || !input->IsUIWithFocus()) return false;
  for (int32_t i = 0; i < Owner().ChildCount(); ++i) {
    const SceneObject& part = *Owner().Child(i);
    const Rect area = part.Rect()->Area();  // without the scale, which animations change
    for (const Vector2 side : {Vector2(0.5f, 0), Vector2(0.5f, 1), Vector2(0, 0.5f), Vector2(1, 0.5f)}) {
      const Vector2 at = area.Min() + Vector2(area.width * side.x, area.height * side.y);
      if (IsLaterAt(Owner().LocalToWorld().Point(part.LocalPosition() + Vector3(at)).XY())) return true;
    }
  }
  return false;
}

bool GivesWay::IsClipped(const SceneObject& a_target) {
  const ViewMask* view = a_target.Rect() ? a_target.GetInParents<ViewMask>() : nullptr;
  if (!view) return false;
  const Vector3 middle = a_target.LocalToWorld().Point(Vector3(a_target.Rect()->Area().Center()));
  return !view->Area().Contains(view->Owner().PointToLocal(middle).XY());
}

void GivesWay::OnFrame() {
  const bool isClipped = m_target && IsClipped(*m_target);
  const bool isOfThisPlace = (m_isOfAFight || !IsAtAFight()) && (m_isOfTheEditor || !IsInTownEditor());
  const bool isSeen = isOfThisPlace && !isClipped && !IsOverALaterWindow();
  if (isSeen == m_hidden.empty()) return;
  for (const Ref<SceneObject>& part : std::exchange(m_hidden, {})) UIUtils::SetActive(part, true);
  for (int32_t i = 0; !isSeen && i < Owner().ChildCount(); ++i) {
    if (Owner().Child(i)->Active()) m_hidden.emplace_back(Owner().Child(i))->SetActive(false);
  }
}

}  // namespace qorv
