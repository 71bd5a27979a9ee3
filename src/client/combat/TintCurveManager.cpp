#include "client/combat/TintCurveManager.h"

#include "client/NotBuilt.h"
#include "client/combat/TintCurve.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TintCurveManager) {
  type.Add("m_tintCurveList", &Self::m_tintCurveList);
  type.Add("m_curvePriorityList", &Self::m_curvePriorityList);
}

TintCurveManager::TintCurveManager() = default;
TintCurveManager::~TintCurveManager() = default;

void TintCurveManager::RegisterTintable(TintCurveBehaviour& /*a_behaviour*/) {
  NotBuilt("TintCurveManager::RegisterTintable");
}
void TintCurveManager::UnregisterTintable(TintCurveBehaviour& /*a_behaviour*/) {
  NotBuilt("TintCurveManager::UnregisterTintable");
}
TintCurve* TintCurveManager::GetCurve(std::string_view /*a_name*/) const {
  NotBuilt("TintCurveManager::GetCurve");
}
TintCurvePriorityList* TintCurveManager::GetList(std::string_view /*a_name*/) const {
  NotBuilt("TintCurveManager::GetList");
}
const TintCurve* TintCurveManager::ComparePriority(std::string_view /*a_listName*/, const TintCurve& /*a_curve1*/,
                                                   const TintCurve& /*a_curve2*/) const {
  NotBuilt("TintCurveManager::ComparePriority");
}

}  // namespace qorv
