// The lines between the tiles of a town: seen in visited towns, and where the player edits or fights. The town's
// renderer fits them to each town and fades them in and out.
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

  // Set in the content. Times are seconds.
  std::string textureVectorPropName = "_MainTex_ST";
  float m_fadeInTime = 0;
  Curve m_fadeInCurve;
  float m_fadeOutTime = 0;
  Curve m_fadeOutCurve;

  RoutineHandle m_fadeRoutine;
  std::vector<RenderCurveInstance> m_renderCurves;  // of the fade, in the order of the renderers
};

}  // namespace qorv
