#include "client/town/EnvironmentTileGridBehaviour.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "simulation/town/TownData.h"

namespace qorv {

QORV_DESCRIBE(EnvironmentTileGridBehaviour) {
  QORV_FIELDS(textureVectorPropName, m_fadeInTime, m_fadeInCurve, m_fadeOutTime, m_fadeOutCurve);
}

static bool IsValid(const Ref<TintRenderer>& a_renderer) {
  return a_renderer && a_renderer->IsValid();
}

// The texture contains 4 x 4 tiles.
void EnvironmentTileGridBehaviour::ScaleToTownData(const TownData& a_townData) {
  for (const Ref<TintRenderer>& renderer : m_renderers) {
    if (!IsValid(renderer)) continue;
    Vector4 vector = renderer->GetDefaultTextureVector(textureVectorPropName);
    vector.x = static_cast<float>(a_townData.Columns()) * 0.25f;
    vector.y = static_cast<float>(a_townData.Rows()) * 0.25f;
    renderer->SetTextureVector(textureVectorPropName, vector);
    renderer->SetTintColor(tintColor, renderer->GetDefaultColor(tintColor));
  }
}

void EnvironmentTileGridBehaviour::StopFade() {
  m_fadeRoutine.Stop();
  m_fadeRoutine = {};
}

void EnvironmentTileGridBehaviour::Show(const TownData& a_townData) {
  StopFade();
  ScaleToTownData(a_townData);
  Owner().SetActive(true);
}

void EnvironmentTileGridBehaviour::Hide() {
  StopFade();
  Owner().SetActive(false);
}

void EnvironmentTileGridBehaviour::FadeIn(const TownData& a_townData) {
  StopFade();
  ScaleToTownData(a_townData);
  Owner().SetActive(true);
  m_fadeRoutine = Start(FadeCR(m_fadeInCurve, m_fadeInTime, true));
}

void EnvironmentTileGridBehaviour::FadeOut() {
  StopFade();
  m_fadeRoutine = Start(FadeCR(m_fadeOutCurve, m_fadeOutTime, false));
}

Routine EnvironmentTileGridBehaviour::FadeCR(Curve a_curve, float a_duration, bool a_fadeIn) {
  m_renderCurves.resize(m_renderers.size());
  for (size_t i = 0; i < m_renderers.size() && a_duration > 0; ++i) {
    if (!IsValid(m_renderers[i])) continue;
    const Color shown = m_renderers[i]->GetDefaultColor(tintColor);
    const Color clear = shown.WithAlpha(0);
    m_renderCurves[i] = a_fadeIn ? RenderCurveInstance{clear, shown} : RenderCurveInstance{shown, clear};
    m_renderers[i]->SetTintColor(tintColor, m_renderCurves[i].m_startColor);
  }
  for (float elapsed = 0; !m_renderers.empty() && elapsed < a_duration;) {
    co_await NextFrame();
    elapsed += Clock::Step();
    const float progress = a_curve.At(std::min(elapsed / a_duration, 1.0f));
    for (size_t i = 0; i < m_renderers.size(); ++i) {
      if (!IsValid(m_renderers[i])) continue;
      m_renderers[i]->SetTintColor(tintColor,
                                   Lerp(m_renderCurves[i].m_startColor, m_renderCurves[i].m_endColor, progress));
    }
  }
  m_fadeRoutine = {};
  if (!a_fadeIn) Owner().SetActive(false);
}

}  // namespace qorv
