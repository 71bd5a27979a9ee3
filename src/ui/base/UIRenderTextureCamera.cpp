#include "ui/base/UIRenderTextureCamera.h"

#include "client/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/view/Camera.h"
#include "engine/view/Texture.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "ui/base/UITokenModel.h"

namespace qorv {

LogSubSystem& UIRenderTextureCamera::SubSys = LogSubSystem::Create("UIRenderTextureCamera", LogLevel::All);

QORV_DESCRIBE(UIRenderTextureCamera) {
  type.Add("m_square", &Self::m_square);
  type.Add("m_wide", &Self::m_wide);
  type.Add("m_prefabAttachPoint", &Self::m_prefabAttachPoint);
  type.Add("m_prefabSecondaryAttachPoint", &Self::m_prefabSecondaryAttachPoint);
  type.Add("m_combatPrefabAttachPoints", &Self::m_combatPrefabAttachPoints);
  type.Add("m_questPrefabAttachPoints", &Self::m_questPrefabAttachPoints);
  type.Add("m_DidiTID", &Self::m_DidiTID);
  type.Add("m_didiAttachPoint", &Self::m_didiAttachPoint);
  type.Add("m_artifactAttachPoint", &Self::m_artifactAttachPoint);
}

UIRenderTextureCamera::UIRenderTextureCamera() = default;
UIRenderTextureCamera::~UIRenderTextureCamera() = default;

void UIRenderTextureCamera::CleanUp() {
  NotBuilt("UIRenderTextureCamera::CleanUp");
}
bool UIRenderTextureCamera::SetupUnitView(const UnitTemplate*, bool, bool, bool) {
  NotBuilt("UIRenderTextureCamera::SetupUnitView");
}
bool UIRenderTextureCamera::SetupUnitView(const BuildingTemplate*, bool, bool) {
  NotBuilt("UIRenderTextureCamera::SetupUnitView");
}
void UIRenderTextureCamera::SetupTeamView(const std::vector<const UnitTemplate*>&, bool, bool, bool) {
  NotBuilt("UIRenderTextureCamera::SetupTeamView");
}
void UIRenderTextureCamera::ShowArtifact(bool, bool, Enums::RARITY, DMBoosterTemplate::BoosterType) {
  NotBuilt("UIRenderTextureCamera::ShowArtifact");
}
void UIRenderTextureCamera::ShowDidi(bool, float, bool, bool) {
  NotBuilt("UIRenderTextureCamera::ShowDidi");
}
void UIRenderTextureCamera::TriggerDidiCelebrate() {
  NotBuilt("UIRenderTextureCamera::TriggerDidiCelebrate");
}
void UIRenderTextureCamera::TriggerUnitAnimation(const std::string&, bool) {
  NotBuilt("UIRenderTextureCamera::TriggerUnitAnimation");
}
void UIRenderTextureCamera::TriggerUnitAnimation(const std::string&, bool, float) {
  NotBuilt("UIRenderTextureCamera::TriggerUnitAnimation");
}
Routine UIRenderTextureCamera::TriggerUnitAnimationAfterDelay(std::string, bool, float) {
  NotBuilt("UIRenderTextureCamera::TriggerUnitAnimationAfterDelay");
}
void UIRenderTextureCamera::SetBool(const std::string&, bool, bool) {
  NotBuilt("UIRenderTextureCamera::SetBool");
}
void UIRenderTextureCamera::OnCreated() {
  NotBuilt("UIRenderTextureCamera::OnCreated");
}

}  // namespace qorv
