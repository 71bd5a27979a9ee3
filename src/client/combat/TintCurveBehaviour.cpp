/*
 * Plays named tints on a set of renderers by overriding two of their material properties.
 * SetActiveCurve looks a name up in TintCurveManager and lets the priority list decide between the
 * current and the new curve. An endless curve that loses or is replaced waits in a suspended list,
 * while a timed one is dropped. UpdateTint advances the time, writes the strength and, when the
 * time is over, resumes the next suspended curve or restores the renderers. Init has to run before
 * the first tint, because it saves the state that is restored.
 */
#include "client/combat/TintCurveBehaviour.h"

#include <algorithm>

#include "client/combat/TintCurve.h"
#include "client/combat/TintCurveManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/view/Drawn.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TintRenderer) {
  QORV_FIELDS(m_renderer);
}

QORV_DESCRIBE(TintRenderBehaviour) {
  QORV_FIELDS(tintColor, tintAmount, m_startingComponentSearchPoint, m_renderers);
}

QORV_DESCRIBE(TintCurveBehaviour) {
  QORV_FIELDS(m_tintPriorityListName);
}

TintRenderer::TintRenderer() = default;
TintRenderer::~TintRenderer() = default;

// --- TintRenderer ---

void TintRenderer::Init() {
  // ResetRenderer restores m_defaultPropBlock, which nothing else changes, while the setters
  // collect their values in m_propBlock.
  if (m_renderer) m_defaultPropBlock = m_propBlock = m_renderer->GetOverrides();
}
bool TintRenderer::IsValid() const {
  return m_renderer != nullptr;
}
void TintRenderer::SetTintColor(std::string_view a_property, Color a_color) {
  if (!m_renderer) return;
  m_propBlock.SetColor(a_property, a_color);
  m_renderer->SetOverrides(m_propBlock);
}
void TintRenderer::SetTintValue(std::string_view a_property, float a_amount) {
  if (!m_renderer) return;
  m_propBlock.SetNumber(a_property, a_amount);
  m_renderer->SetOverrides(m_propBlock);
}
void TintRenderer::SetTextureVector(std::string_view a_property, Vector4 a_vector) {
  if (!m_renderer) return;
  m_propBlock.SetVector(a_property, a_vector);
  m_renderer->SetOverrides(m_propBlock);
}
void TintRenderer::ResetRenderer() {
  if (m_renderer) m_renderer->SetOverrides(m_defaultPropBlock);
}
Color TintRenderer::GetDefaultColor(std::string_view a_property) const {
  const Material* material = m_renderer ? m_renderer->SharedMaterial().Get() : nullptr;
  return material ? material->GetColor(a_property) : Color::White;
}
Vector4 TintRenderer::GetDefaultTextureVector(std::string_view a_property) const {
  return m_defaultPropBlock.GetVector(a_property);
}

// --- TintRenderBehaviour ---

TintRenderBehaviour::TintRenderBehaviour() = default;
TintRenderBehaviour::~TintRenderBehaviour() = default;

void TintRenderBehaviour::SetTintColor(Color a_color) {
  for (const Ref<TintRenderer>& renderer : m_renderers) {
    if (renderer) renderer->SetTintColor(tintColor, a_color);
  }
}
void TintRenderBehaviour::SetTintValue(float a_amount) {
  for (const Ref<TintRenderer>& renderer : m_renderers) {
    if (renderer) renderer->SetTintValue(tintAmount, a_amount);
  }
}
void TintRenderBehaviour::ResetRenderers() {
  for (const Ref<TintRenderer>& renderer : m_renderers) {
    if (renderer) renderer->ResetRenderer();
  }
}
void TintRenderBehaviour::OnCreated() {
  for (const Ref<TintRenderer>& renderer : m_renderers) {
    if (renderer) renderer->Init();
  }
}

// --- TintCurveBehaviour ---

TintCurveBehaviour::TintCurveBehaviour() = default;
TintCurveBehaviour::~TintCurveBehaviour() = default;

void TintCurveBehaviour::SetActiveCurve(std::string_view a_name, float a_duration) {
  if (m_currentTintCurve && m_currentTintCurve->Identifier() == a_name) {
    // A repeated request must not make a continuous curve jump back to its start, so it is only
    // prolonged. Other curves play again from 0.
    if (m_currentTintCurve->GetIsContinuous()) return ExtendCurrentTintCurve(a_duration);
    m_totalDuration = a_duration;
    return StartCurrentCurve();
  }
  const TintCurveManager* manager = TintCurveManager::Instance();
  const Ref<TintCurve> curve = manager ? manager->GetCurve(a_name) : nullptr;
  if (!curve) return;
  // If the list is unknown or contains neither curve, the comparison gives null and the new curve
  // wins.
  if (m_currentTintCurve &&
      manager->ComparePriority(m_tintPriorityListName, *m_currentTintCurve, *curve) == m_currentTintCurve.Get()) {
    if (a_duration < 0) m_suspendedTintCurves.insert(m_suspendedTintCurves.begin(), curve);
    return;
  }
  StartCurve(curve, a_duration);
}

void TintCurveBehaviour::StartCurve(Ref<TintCurve> a_curve, float a_duration) {
  if (m_currentTintCurve && m_totalDuration < 0) {
    m_suspendedTintCurves.insert(m_suspendedTintCurves.begin(), m_currentTintCurve);
  }
  m_currentTintCurve = std::move(a_curve);
  m_totalDuration = a_duration;
  StartCurrentCurve();
}

void TintCurveBehaviour::StartCurrentCurve() {
  if (!m_currentTintCurve) return;
  m_deltaTime = 0;
  SetTintColor(m_currentTintCurve->GetTintColor());
}

// If the curve had no end, it gets one.
void TintCurveBehaviour::ExtendCurrentTintCurve(float a_duration) {
  // At 3 seconds of 4, a request for 2 moves the end to 5, while one for 0.5 leaves it at 4. A
  // negative duration changes nothing.
  if (a_duration >= 0) m_totalDuration = std::max(m_totalDuration, m_deltaTime + a_duration);
}

void TintCurveBehaviour::StopCurrentTintCurve() {
  m_currentTintCurve = nullptr;
  if (m_suspendedTintCurves.empty()) return ResetRenderers();
  m_currentTintCurve = m_suspendedTintCurves.front();
  m_suspendedTintCurves.erase(m_suspendedTintCurves.begin());
  // Only endless curves are suspended, so the resumed one is endless too.
  m_totalDuration = -1;
  StartCurrentCurve();
}

void TintCurveBehaviour::StopTintCurveByName(std::string_view a_name) {
  // The current curve may also be suspended, if it was requested again while another one was active.
  std::erase_if(m_suspendedTintCurves, [&](const Ref<TintCurve>& a) { return a->Identifier() == a_name; });
  // This comes after the removal above, or stopping could resume a suspended copy of the same
  // curve.
  if (m_currentTintCurve && m_currentTintCurve->Identifier() == a_name) StopCurrentTintCurve();
}

bool TintCurveBehaviour::IsTintCurvePlayingOrSuspended(std::string_view a_name) const {
  return (m_currentTintCurve && m_currentTintCurve->Identifier() == a_name) ||
         std::ranges::any_of(m_suspendedTintCurves, [&](const auto& a) { return a->Identifier() == a_name; });
}

void TintCurveBehaviour::Reset() {
  // Otherwise the next line would resume a suspended curve instead of restoring the renderers.
  m_suspendedTintCurves.clear();
  StopCurrentTintCurve();
}

void TintCurveBehaviour::UpdateTint(float a_frameTime) {
  if (!m_currentTintCurve) return;
  // Checked before the time advances, so even a duration of 0 is visible for one update.
  if (m_totalDuration >= 0 && m_deltaTime > m_totalDuration) return StopCurrentTintCurve();
  m_deltaTime += a_frameTime;
  // An endless curve wraps here even if it is not continuous, when GetMagnitude alone would hold
  // its end. With a duration of 2, 2.1 becomes 0.1.
  if (m_totalDuration < 0 && m_deltaTime > m_currentTintCurve->GetCurveDuration()) {
    m_deltaTime -= m_currentTintCurve->GetCurveDuration();
  }
  SetTintValue(m_currentTintCurve->GetMagnitude(m_deltaTime));
}

void TintCurveBehaviour::OnCreated() {
  // The defaults are saved first, so the color set below does not become part of them.
  TintRenderBehaviour::OnCreated();
  StartCurrentCurve();
}
void TintCurveBehaviour::OnEnabled() {
  if (TintCurveManager* manager = TintCurveManager::Instance()) manager->RegisterTintable(*this);
  // While disabled, the component gets no updates from the manager. Its current curve then starts
  // over with its full duration.
  StartCurrentCurve();
}
void TintCurveBehaviour::OnDisabled() {
  if (TintCurveManager::HasInstance()) TintCurveManager::Instance()->UnregisterTintable(*this);
}

}  // namespace qorv
