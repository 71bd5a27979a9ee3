// Shows that a building is selected: tints it, and marks the range of a tower with rings and squares on the ground. The
// subclasses in TowerRenderControllers.h also handle the buildings that are linked to a tower.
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
  // Also show the ranges of towers that are not selected; for the town editor.
  static inline bool AlwaysShowRanges = false;

  // a_tintCurve may be null.
  BuildingDataRenderController(SceneObject& a_displayParent, BuildingInstance& a_buildingInstance,
                               TintCurveBehaviour* a_tintCurve);
  ~BuildingDataRenderController() override;

  virtual void OnBuildingSelected() { StartSelectedTintCurve(); }
  virtual void OnBuildingUnselected() { StopSelectedTintCurve(); }
  virtual void RefreshAllRangeIndicators() {}            // call this after changing AlwaysShowRanges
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
  // Marks the footprint of the building and a_range tiles around it.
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
