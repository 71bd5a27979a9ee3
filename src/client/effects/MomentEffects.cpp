#include "client/effects/MomentEffects.h"

#include "client/camera/QorvSimCamera.h"
#include "client/sound/AudioManager.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/presentation/CombatPresentationData.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/units/TargetableInstance.h"
#include "ui/base/UIUtils.h"

namespace qorv {

CameraPresentationEffect::CameraPresentationEffect(PresentationEffectInfo& a_info,
                                                   const GameEventParticipant& a_participant)
    : CombatEffect(&a_info), m_anim(a_info.m_cameraInfo) {
  if (a_info.m_delayCameraAnim) m_effectTimeData = a_participant.GetDataByType<CombatEffectTimeData>();
}
CameraPresentationEffect::~CameraPresentationEffect() = default;

void CameraPresentationEffect::UpdateEffect() {
  if (m_animationTriggered || (m_effectTimeData && m_elapsedTime < m_effectTimeData->FrameDuration)) return;
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->PlayAnim(static_cast<CamAnim>(m_anim));
  m_animationTriggered = true;
}

SoundPresentationEffect::SoundPresentationEffect(PresentationEffectInfo& a_info)
    : CombatEffect(&a_info), m_sound(a_info.m_soundInfo) {}

void SoundPresentationEffect::OnStart() {
  if (AudioManager* audio = AudioManager::Instance()) audio->Play(m_sound);
}

AnimationTriggerPresentationEffect::AnimationTriggerPresentationEffect(PresentationEffectInfo& a_info,
                                                                       GameEventParticipant& a_participant)
    : CombatEffect(&a_info), m_description(&a_info), m_participant(&a_participant) {}
AnimationTriggerPresentationEffect::~AnimationTriggerPresentationEffect() = default;

void AnimationTriggerPresentationEffect::OnStart() {
  const auto* sides = m_participant->GetDataByType<CombatResultTargetData>();
  const bool isVictim = m_description->m_pointInfo.m_attachTo == PresentationEffectInfo::Target::Victim;
  const TargetableInstance* instance =
      sides ? sides->GetTarget(isVictim ? CombatResultTargetSelector::Primary : CombatResultTargetSelector::Source)
            : nullptr;
  const SceneObject* object = instance ? instance->ViewObject() : nullptr;
  if (!object) return;
  UIUtils::SetTrigger(object->GetInChildren<Animator>(), m_description->m_animTriggerInfo.m_trigger);
}

}  // namespace qorv
