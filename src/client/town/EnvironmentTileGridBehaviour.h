// The grid lines on the ground of a town. Shown in visited towns, in the town editor and in battles. TownRenderer
// adjusts the grid to the size of the town and fades it in and out.
#pragma once

#include <string>
#include <vector>

#include "client/combat/TintCurveBehaviour.h"
#include "engine/animation/Curve.h"
#include "engine/routines/Routine.h"

namespace qorv {

class TownData;

class EnvironmentTileGridBehaviour final : public TintRenderBehaviour {
  QORV_TYPE(EnvironmentTileGridBehaviour, TintRenderBehaviour)
 public:
  void Show(const TownData& a_townData);
  void Hide();
  void FadeIn(const TownData& a_townData);
  void FadeOut();
  void ScaleToTownData(const TownData& a_townData);

 private:
  struct RenderCurveInstance {
    Color m_startColor;
    Color m_endColor;
  };

  void StopFade();
  Routine FadeCR(Curve a_curve, float a_duration, bool a_fadeIn);

  // Set by the .tree file. Times are in seconds.
  std::string textureVectorPropName = "_MainTex_ST";
  float m_fadeInTime = 0;
  Curve m_fadeInCurve;
  float m_fadeOutTime = 0;
  Curve m_fadeOutCurve;

  RoutineHandle m_fadeRoutine;
  std::vector<RenderCurveInstance> m_renderCurves;  // for the current fade; one per renderer
};

}  // namespace qorv
