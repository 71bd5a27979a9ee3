#include "client/buildings/BuildingDataRenderController.h"

#include "client/buildings/BuildingTints.h"
#include "client/buildings/ReleaseOrDestroy.h"
#include "client/town/TownClientManager.h"
#include "engine/view/Drawn.h"
#include "foundation/types/Describe.h"
#include "simulation/town/buildings/BuildingInstance.h"

namespace qorv {

QORV_DESCRIBE(BuildingDataRenderController) {}

// Radius of the ring models at scale 1, in tiles.
static constexpr FixedValue INITIAL_RADIUS_MIN_RANGE(0.25f);
static constexpr FixedValue INITIAL_RADIUS_MAX_RANGE(0.5f);

BuildingDataRenderController::BuildingDataRenderController(SceneObject& a_displayParent,
                                                           BuildingInstance& a_buildingInstance,
                                                           TintCurveBehaviour* a_tintCurve)
    : m_tintCurve(a_tintCurve), m_displayParent(&a_displayParent), m_buildingInstance(&a_buildingInstance) {}
BuildingDataRenderController::~BuildingDataRenderController() {
  Destroy(m_minRange);
  Destroy(m_maxRange);
  ReleaseOrDestroy(m_tileRangeMarker);
}

BuildingInstance& BuildingDataRenderController::Building() const {
  return *m_buildingInstance;
}

void BuildingDataRenderController::StartSelectedTintCurve() {
  if (!m_tintCurve) return;
  m_tintCurve->StopCurrentTintCurve();
  m_tintCurve->SetActiveCurve(SelectedTintCurve, -1);
}
void BuildingDataRenderController::StopSelectedTintCurve() {
  if (m_tintCurve) m_tintCurve->StopTintCurveByName(SelectedTintCurve);
}
bool BuildingDataRenderController::IsPlayingSelectedTintCurve() const {
  return m_tintCurve && m_tintCurve->IsTintCurvePlayingOrSuspended(SelectedTintCurve);
}

void BuildingDataRenderController::ShowRing(const Ref<SceneObject>& a_template, FixedValue a_range, FixedValue a_radius,
                                            Ref<SceneObject>& a_ring, Ref<RangeIndicatorTintBehaviour>& a_tint) {
  if (a_ring || a_range == FixedValue() || !a_template || !m_displayParent) return;
  a_ring = SceneObject::Clone(*a_template, m_displayParent.Get());
  a_ring->SetLocalPosition({0, 0.25f, 0});
  const float scale = (a_range / TownClientManager::TILE_SIZE / a_radius).ToFloat();
  a_ring->SetLocalScale({scale, scale, scale});
  a_tint = a_ring->Get<RangeIndicatorTintBehaviour>();
}

void BuildingDataRenderController::ShowRangeIndicator(bool a_isSelected) {
  if (const TownClientManager* town = TownClientManager::Instance()) {
    ShowRing(town->m_minRange, GetMinRange(), INITIAL_RADIUS_MIN_RANGE, m_minRange, m_minRangeTint);
    ShowRing(town->m_maxRange, GetMaxRange(), INITIAL_RADIUS_MAX_RANGE, m_maxRange, m_maxRangeTint);
  }
  for (const Ref<RangeIndicatorTintBehaviour>& tint : {m_minRangeTint, m_maxRangeTint}) {
    if (!tint) continue;
    if (a_isSelected) {
      tint->Select();
    } else {
      tint->Unselect();
    }
  }
}

void BuildingDataRenderController::HideRangeIndicator() {
  if (AlwaysShowRanges) return ShowRangeIndicator(false);
  Destroy(m_minRange);
  Destroy(m_maxRange);
  m_minRange = m_maxRange = nullptr;
  m_minRangeTint = m_maxRangeTint = nullptr;
}

void BuildingDataRenderController::RefreshRangeIndicator() {
  if (AlwaysShowRanges && !IsShowingRanges()) ShowRangeIndicator(false);
  if (!AlwaysShowRanges && !IsSelected()) HideRangeIndicator();
}

void BuildingDataRenderController::CreateTileRangeIndicator(Color a_color, int32_t a_range) {
  TownClientManager* town = TownClientManager::Instance();
  const BuildingTemplate* building = m_buildingInstance->Template();
  if (m_tileRangeMarker || !town || !building || !m_displayParent) return;
  const Vector2 size(static_cast<float>(building->Dimension.X + 2 * a_range) * TownClientManager::c_tileSize,
                     static_cast<float>(building->Dimension.Y + 2 * a_range) * TownClientManager::c_tileSize);
  m_tileRangeMarker = town->CreateRangeMarker(m_displayParent->Position(), size, a_color, m_tileRangeMarkerRenderer);
  if (m_tileRangeMarker) m_tileRangeMarker->SetParent(m_displayParent.Get(), Keep::World);
}

void BuildingDataRenderController::RemoveTileRangeIndicator() {
  if (AlwaysShowRanges) return;
  ReleaseOrDestroy(m_tileRangeMarker);
  m_tileRangeMarkerRenderer = nullptr;
}

}  // namespace qorv
