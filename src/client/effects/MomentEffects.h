// Effects that create no objects: a camera animation, a sound, and a trigger of an animator.
#pragma once

#include "simulation/effects/CombatEffect.h"
#include "simulation/effects/presentation/PresentationEffectInfo.h"

namespace qorv {

class CombatEffectTimeData;
class GameEventParticipant;

class CameraPresentationEffect final : public CombatEffect {
 public:
  CameraPresentationEffect(PresentationEffectInfo& a_info, const GameEventParticipant& a_participant);
  ~CameraPresentationEffect() override;

  void OnStart() override { UpdateEffect(); }
  void UpdateEffect() override;
  bool IsComplete() override { return m_animationTriggered; }

 private:
  const PresentationEffectInfo::CamAnim m_anim;
  Ref<CombatEffectTimeData> m_effectTimeData;  // if set, the animation waits until the shot has arrived
  bool m_animationTriggered = false;
};

class SoundPresentationEffect final : public CombatEffect {
 public:
  explicit SoundPresentationEffect(PresentationEffectInfo& a_info);

  void OnStart() override;
  bool IsComplete() override { return true; }

 private:
  const std::string m_sound;
};

class AnimationTriggerPresentationEffect final : public CombatEffect {
 public:
  AnimationTriggerPresentationEffect(PresentationEffectInfo& a_info, GameEventParticipant& a_participant);
  ~AnimationTriggerPresentationEffect() override;

  void OnStart() override;
  bool IsComplete() override { return true; }

 private:
  const Ref<PresentationEffectInfo> m_description;
  const Ref<GameEventParticipant> m_participant;
};

}  // namespace qorv
