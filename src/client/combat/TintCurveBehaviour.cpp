#include "client/combat/TintCurveBehaviour.h"

#include "client/NotBuilt.h"
#include "engine/scene/SceneObject.h"
#include "engine/view/Drawn.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TintRenderer) {
  type.Add("m_renderer", &Self::m_renderer);
}

QORV_DESCRIBE(TintRenderBehaviour) {
  type.Add("tintColor", &Self::tintColor);
  type.Add("tintAmount", &Self::tintAmount);
  type.Add("m_startingComponentSearchPoint", &Self::m_startingComponentSearchPoint);
  type.Add("m_renderers", &Self::m_renderers);
}

QORV_DESCRIBE(TintCurveBehaviour) {
  type.Add("m_tintPriorityListName", &Self::m_tintPriorityListName);
}

TintRenderer::TintRenderer() = default;
TintRenderer::~TintRenderer() = default;

void TintRenderer::Init() {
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

TintCurveBehaviour::TintCurveBehaviour() = default;
TintCurveBehaviour::~TintCurveBehaviour() = default;

void TintCurveBehaviour::SetActiveCurve(std::string_view /*a_name*/, float /*a_duration*/) {
  NotBuilt("TintCurveBehaviour::SetActiveCurve");
}
void TintCurveBehaviour::ExtendCurrentTintCurve(float /*a_duration*/) {
  NotBuilt("TintCurveBehaviour::ExtendCurrentTintCurve");
}
void TintCurveBehaviour::StopCurrentTintCurve() {
  NotBuilt("TintCurveBehaviour::StopCurrentTintCurve");
}
void TintCurveBehaviour::StopTintCurveByName(std::string_view /*a_name*/) {
  NotBuilt("TintCurveBehaviour::StopTintCurveByName");
}
bool TintCurveBehaviour::IsTintCurvePlayingOrSuspended(std::string_view /*a_name*/) const {
  NotBuilt("TintCurveBehaviour::IsTintCurvePlayingOrSuspended");
}
void TintCurveBehaviour::Reset() {
  NotBuilt("TintCurveBehaviour::Reset");
}
void TintCurveBehaviour::StartCurrentCurve() {
  NotBuilt("TintCurveBehaviour::StartCurrentCurve");
}
void TintCurveBehaviour::UpdateTint(float /*a_frameTime*/) {
  NotBuilt("TintCurveBehaviour::UpdateTint");
}
void TintCurveBehaviour::OnCreated() {
  NotBuilt("TintCurveBehaviour::OnCreated");
}
void TintCurveBehaviour::OnEnabled() {
  NotBuilt("TintCurveBehaviour::OnEnabled");
}
void TintCurveBehaviour::OnDisabled() {
  NotBuilt("TintCurveBehaviour::OnDisabled");
}

}  // namespace qorv
