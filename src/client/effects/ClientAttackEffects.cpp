#include "client/effects/ClientAttackEffects.h"

#include "engine/animation/Animator.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(SerializedAnimationTriggerData) {
  QORV_FIELDS(m_animTrigger);
}
QORV_DESCRIBE(ClientAttackEffects::Data) {
  type.In<ClientAttackEffects>();
  QORV_FIELDS(m_fxNode);
}
QORV_DESCRIBE(ClientAttackEffects) {
  QORV_FIELDS(m_attackEffectData, m_additionalDeathTriggers);
}

LogSubSystem& ClientAttackEffects::SubSys = LogSubSystem::Create("ClientAttackEffects", LogLevel::All);

int32_t SerializedAnimationTriggerData::AnimTriggerID() {
  if (m_animTriggerID == INVALID_TRIGGER_ID && !m_animTrigger.empty()) m_animTriggerID = HashName(m_animTrigger);
  return m_animTriggerID;
}

SceneObject* ClientAttackEffects::Data::GetFxNode(SceneObject& a_object) const {
  if (m_fxNode.empty()) return &a_object;
  for (int i = 0; i < a_object.ChildCount(); ++i) {
    SceneObject* child = a_object.Child(i);
    if (!child->Active()) continue;
    if (child->Name() == m_fxNode) return child;
    if (SceneObject* found = GetFxNode(*child); found != child) return found;
  }
  return &a_object;
}

ClientAttackEffects::Data* ClientAttackEffects::GetAttackEffectData(int32_t a_index) const {
  return a_index >= 0 && static_cast<size_t>(a_index) < m_attackEffectData.size()
             ? m_attackEffectData[static_cast<size_t>(a_index)].Get()
             : nullptr;
}

void ClientAttackEffects::SetAdditionalDeathTriggers(Animator* a_animator) const {
  for (const Ref<SerializedAnimationTriggerData>& trigger : m_additionalDeathTriggers) {
    if (trigger && trigger->HasValidAnimTrigger()) UIUtils::SetTrigger(a_animator, trigger->AnimTriggerID());
  }
}

}  // namespace qorv
