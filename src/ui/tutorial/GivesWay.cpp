#include "ui/tutorial/GivesWay.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/screen/PointerEvents.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/UIPrefab.h"
#include "ui/base/UIUtils.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/flow/FightScreens.h"
#include "ui/tutorial/TutorialHand.h"
#include "ui/widgets/UIFocus.h"

namespace qorv {

QORV_DESCRIBE(GivesWay) {}

GivesWay::GivesWay() = default;
GivesWay::~GivesWay() = default;

// Below which each window is a child; none outside of the game.
static const SceneObject* Windows() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  return canvas && canvas->OffsetTransform() ? &canvas->OffsetTransform()->Owner() : nullptr;
}

static bool IsAtAFight() {
  const CombatHUDUI* fight = Screens::Fight() ? Screens::Fight()->CombatHUD() : nullptr;
  return fight && fight->Running();
}

void GivesWay::OnStarted() {
  m_isOfAFight = IsAtAFight();
  const SceneObject* windows = Windows();
  for (int32_t i = 0; windows && i < windows->ChildCount(); ++i) {
    SceneObject* window = windows->Child(i);
    const bool isScreen = window->Get<UIPrefab>() || window->Get<IQorvUIFocus>();  // and no popup of the lesson
    const bool isInTheWay = m_target && isScreen && !m_target->IsInside(window);
    if (window->Active() && !isInTheWay) m_earlierWindows.emplace_back(window);
  }
}

bool GivesWay::IsEarlier(const SceneObject& a_window) const {
  return std::ranges::count(m_earlierWindows, &a_window, &Ref<SceneObject>::Get) > 0;
}

bool GivesWay::IsOverALaterWindow() const {
  const SceneObject* windows = Windows();
  const ScreenRect* rect = Owner().Rect();
  if (!windows || !rect) return false;
  // Mostly there is none, and nobody needs to know what lies where.
  const bool isHand = Owner().Get<TutorialHand>();
  bool isAnyLater = isHand;
  for (int32_t i = 0; i < windows->ChildCount() && !isAnyLater; ++i) {
    const SceneObject& window = *windows->Child(i);
    isAnyLater = window.Active() && &window != &Owner() && !IsEarlier(window);
  }
  if (!isAnyLater) return false;
  const auto corners = rect->Corners();
  std::vector<Visual*> hits;
  Pointers::HitAll(((corners[0] + corners[2]) * 0.5f).XY(), hits);
  const auto below =
      std::ranges::find_if(hits, [&](const Visual* a_hit) { return !a_hit->Owner().IsInside(&Owner()); });
  if (below == hits.end()) return false;
  const SceneObject* window = &(*below)->Owner();
  while (window && window->Parent() != windows) window = window->Parent();
  if (window) return !IsEarlier(*window);
  // A panel of the town's buttons, as that of a safe, leaves room for words; but a hand would point through it.
  const UIFocus* panel = isHand ? (*below)->Owner().GetInParents<UIFocus>() : nullptr;
  return panel && !(m_target && m_target->IsInside(&panel->Owner()));
}

void GivesWay::OnFrame() {
  const bool isSeen = (m_isOfAFight || !IsAtAFight()) && !IsOverALaterWindow();
  for (int32_t i = 0; i < Owner().ChildCount(); ++i) UIUtils::SetActive(Owner().Child(i), isSeen);
}

}  // namespace qorv
