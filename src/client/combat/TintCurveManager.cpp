/*
 * Finds tints and priority lists by name and advances the registered components once per frame.
 * TintCurveBehaviour registers itself when it is enabled and leaves when it is disabled, so the
 * time of a disabled tint stands still.
 */
#include "client/combat/TintCurveManager.h"

#include <algorithm>

#include "client/combat/TintCurve.h"
#include "client/combat/TintCurveBehaviour.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TintCurveManager) {
  QORV_FIELDS(m_tintCurveList, m_curvePriorityList);
}

TintCurveManager::TintCurveManager() = default;
TintCurveManager::~TintCurveManager() = default;

void TintCurveManager::RegisterTintable(TintCurveBehaviour& a_behaviour) {
  // A second entry would advance the component's tint twice per frame.
  if (std::ranges::find(m_tintables, &a_behaviour) == m_tintables.end()) m_tintables.push_back(&a_behaviour);
}
void TintCurveManager::UnregisterTintable(TintCurveBehaviour& a_behaviour) {
  std::erase(m_tintables, &a_behaviour);
}
void TintCurveManager::OnLateFrame() {
  // UpdateTint must not register or unregister components, because that would invalidate the
  // iterators of this loop.
  for (TintCurveBehaviour* tinted : m_tintables) tinted->UpdateTint(Clock::Step());
}

TintCurve* TintCurveManager::GetCurve(std::string_view a_name) const {
  // If several curves share a name, the first one is used.
  const auto found = std::ranges::find_if(m_tintCurveList, [&](const auto& a) { return a->Identifier() == a_name; });
  return found == m_tintCurveList.end() ? nullptr : found->Get();
}
TintCurvePriorityList* TintCurveManager::GetList(std::string_view a_name) const {
  const auto found =
      std::ranges::find_if(m_curvePriorityList, [&](const auto& a) { return a->Identifier() == a_name; });
  return found == m_curvePriorityList.end() ? nullptr : found->Get();
}
const TintCurve* TintCurveManager::ComparePriority(std::string_view a_listName, const TintCurve& a_curve1,
                                                   const TintCurve& a_curve2) const {
  const TintCurvePriorityList* list = GetList(a_listName);
  // Null means that there is no winner, either because the list is unknown or because it names
  // neither curve.
  return list ? list->ComparePriority(a_curve1, a_curve2) : nullptr;
}

}  // namespace qorv
