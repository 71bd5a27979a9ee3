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
  NotBuilt("TintRenderer::Init");
}
bool TintRenderer::IsValid() const {
  NotBuilt("TintRenderer::IsValid");
}
void TintRenderer::SetTintColor(std::string_view /*a_property*/, Color /*a_color*/) {
  NotBuilt("TintRenderer::SetTintColor");
}
void TintRenderer::SetTintValue(std::string_view /*a_property*/, float /*a_amount*/) {
  NotBuilt("TintRenderer::SetTintValue");
}
void TintRenderer::SetTextureVector(std::string_view /*a_property*/, Vector4 /*a_vector*/) {
  NotBuilt("TintRenderer::SetTextureVector");
}
void TintRenderer::ResetRenderer() {
  NotBuilt("TintRenderer::ResetRenderer");
}
Color TintRenderer::GetDefaultColor(std::string_view /*a_property*/) const {
  NotBuilt("TintRenderer::GetDefaultColor");
}
Vector4 TintRenderer::GetDefaultTextureVector(std::string_view /*a_property*/) const {
  NotBuilt("TintRenderer::GetDefaultTextureVector");
}

TintRenderBehaviour::TintRenderBehaviour() = default;
TintRenderBehaviour::~TintRenderBehaviour() = default;

void TintRenderBehaviour::SetTintColor(Color /*a_color*/) {
  NotBuilt("TintRenderBehaviour::SetTintColor");
}
void TintRenderBehaviour::SetTintValue(float /*a_amount*/) {
  NotBuilt("TintRenderBehaviour::SetTintValue");
}
void TintRenderBehaviour::ResetRenderers() {
  NotBuilt("TintRenderBehaviour::ResetRenderers");
}
void TintRenderBehaviour::OnCreated() {
  NotBuilt("TintRenderBehaviour::OnCreated");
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
