// How the view of a building shows that it is selected: its tint, and the ranges of towers as rings and squares on the
// ground. Towers with buildings that belong to them have kinds of their own (TowerRenderControllers.h).
#pragma once

#include "engine/scene/SceneObject.h"
#include "foundation/math/FixedValue.h"

namespace qorv {

class BuildingInstance;
class Drawn;
class RangeIndicatorTintBehaviour;
class TintCurveBehaviour;

class BuildingDataRenderController : public Object {
  QORV_TYPE(BuildingDataRenderController, Object)
 public:
  static constexpr const char* SelectedTintCurve = "Selected";
  static inline bool AlwaysShowRanges = false;  // of all towers, while the town is edited

  // a_tintCurve may be none.
  BuildingDataRenderController(SceneObject& a_displayParent, BuildingInstance& a_buildingInstance,
                               TintCurveBehaviour* a_tintCurve);
  ~BuildingDataRenderController() override;

  virtual void OnBuildingSelected() { StartSelectedTintCurve(); }
  virtual void OnBuildingUnselected() { StopSelectedTintCurve(); }
  virtual void RefreshAllRangeIndicators() {}            // after AlwaysShowRanges has changed
  virtual FixedValue GetMinRange() const { return {}; }  // 0: no ring
  virtual FixedValue GetMaxRange() const { return {}; }

  void StartSelectedTintCurve();
  void StopSelectedTintCurve();
  bool IsPlayingSelectedTintCurve() const;
  bool IsSelected() const { return IsPlayingSelectedTintCurve(); }
  bool IsShowingRanges() const { return m_minRange || m_maxRange; }

  void ShowRangeIndicator(bool a_isSelected);
  void HideRangeIndicator();
  void RefreshRangeIndicator();
  // Its footprint, and so many tiles around it.
  void CreateTileRangeIndicator(Color a_color, int32_t a_range);
  void RemoveTileRangeIndicator();

 protected:
  BuildingInstance& Building() const;

 private:
  void ShowRing(const Ref<SceneObject>& a_template, FixedValue a_range, FixedValue a_radius, Ref<SceneObject>& a_ring,
                Ref<RangeIndicatorTintBehaviour>& a_tint);

  Ref<TintCurveBehaviour> m_tintCurve;
  Ref<SceneObject> m_displayParent;
  Ref<BuildingInstance> m_buildingInstance;
  Ref<SceneObject> m_minRange;
  Ref<RangeIndicatorTintBehaviour> m_minRangeTint;
  Ref<SceneObject> m_maxRange;
  Ref<RangeIndicatorTintBehaviour> m_maxRangeTint;
  Ref<SceneObject> m_tileRangeMarker;
  Ref<Drawn> m_tileRangeMarkerRenderer;
};

}  // namespace qorv
