#include "client/sound/AnimationEventSoundBehavior.h"

#include <algorithm>

#include "client/sound/AudioManager.h"
#include "foundation/text/Letters.h"

namespace qorv {

QORV_DESCRIBE(AnimationEventSoundBehavior) {
  QORV_FIELDS(m_logAudioEvents, m_eventSounds);
  QORV_METHODS(TriggerAudioEvent);
}
QORV_DESCRIBE_STRUCT(AnimationEventSoundBehavior::EventSound) {
  type.In<AnimationEventSoundBehavior>();
  QORV_FIELDS(m_eventName, m_animationContext, m_globalSoundsToPlay, m_soundsToPlay, m_soundsToStop, m_audioTriggers);
}
QORV_DESCRIBE_STRUCT(AnimationEventSoundBehavior::StopSoundInfo) {
  type.In<AnimationEventSoundBehavior>();
  QORV_FIELDS(m_group, m_fadeTimeInSecs);
}

std::vector<AnimationEventSoundBehavior*> AnimationEventSoundBehavior::sm_behaviors;

void AnimationEventSoundBehavior::OnCreated() {
  sm_behaviors.push_back(this);
  std::stable_sort(m_eventSounds.begin(), m_eventSounds.end(), [](const EventSound& a_lhs, const EventSound& a_rhs) {
    return CompareEventSounds(a_lhs, a_rhs) < 0;
  });
}
void AnimationEventSoundBehavior::OnStarted() {
  for (const EventSound& entry : m_eventSounds) {
    for (const Ref<SpecificSoundGroup>& sound : entry.m_soundsToPlay) {
      if (sound) sound->Preload();
    }
  }
}
void AnimationEventSoundBehavior::OnDestroyed() {
  std::erase(sm_behaviors, this);
}

void AnimationEventSoundBehavior::TriggerAudioEvent(const std::string& a_eventName) {
  for (const EventSound& entry : m_eventSounds) {
    if (CompareEventNames(entry.m_eventName, a_eventName) != 0 || !IsValidForContext(entry)) continue;
    if (!sm_disabled && !m_muted) {
      for (const Ref<SpecificSoundGroup>& sound : entry.m_soundsToPlay) {
        if (sound) sound->Play(this);
      }
      for (const Ref<GlobalSoundGroup>& sound : entry.m_globalSoundsToPlay) {
        if (sound) sound->Play(this);
      }
    }
    for (const StopSoundInfo& stop : entry.m_soundsToStop) {
      if (stop.m_group) stop.m_group->Stop(this, stop.m_fadeTimeInSecs);
    }
    for (const std::string& trigger : entry.m_audioTriggers) {
      if (AudioManager* audio = AudioManager::Instance()) audio->FireEvent(trigger);
    }
  }
}

void AnimationEventSoundBehavior::StopAll() {
  for (const EventSound& entry : m_eventSounds) {
    for (const Ref<SpecificSoundGroup>& sound : entry.m_soundsToPlay) {
      if (sound) sound->Stop(this, 1);
    }
    for (const Ref<GlobalSoundGroup>& sound : entry.m_globalSoundsToPlay) {
      if (sound) sound->Stop(this, 1);
    }
  }
}

void AnimationEventSoundBehavior::SetMuteSounds(bool a_mute) {
  if (m_muted == a_mute) return;
  m_muted = a_mute;
  if (a_mute) StopAll();
}
void AnimationEventSoundBehavior::SetDisablePlayingSounds(bool a_disable) {
  if (sm_disabled == a_disable) return;
  sm_disabled = a_disable;
  if (!a_disable) return;
  for (AnimationEventSoundBehavior* behavior : sm_behaviors) behavior->StopAll();
}

bool AnimationEventSoundBehavior::IsValidForContext(const EventSound& a_eventSound) const {
  return a_eventSound.m_animationContext.empty() || EqualsIgnoreCase(a_eventSound.m_animationContext, m_activeContext);
}

int32_t AnimationEventSoundBehavior::CompareEventNames(std::string_view a_lhs, std::string_view a_rhs) {
  return ToUpper(a_lhs).compare(ToUpper(a_rhs));
}
int32_t AnimationEventSoundBehavior::CompareEventSounds(const EventSound& a_lhs, const EventSound& a_rhs) {
  return CompareEventNames(a_lhs.m_eventName, a_rhs.m_eventName);
}

}  // namespace qorv
