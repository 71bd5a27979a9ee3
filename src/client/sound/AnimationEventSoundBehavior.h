// Plays sounds for the events of an animation. Animation clips or code call TriggerAudioEvent with the name of an
// event. The list of EventSound defines which sounds to play or stop and which sound events to fire.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "client/sound/SoundGroup.h"
#include "engine/scene/Component.h"

namespace qorv {

class AnimationEventSoundBehavior final : public Component {
  QORV_TYPE(AnimationEventSoundBehavior, Component)
 public:
  struct StopSoundInfo {
    QORV_STRUCT(StopSoundInfo)
    Ref<GenericSoundGroup> m_group = New<GenericSoundGroup>();
    float m_fadeTimeInSecs = 1;
    bool operator==(const StopSoundInfo&) const = default;
  };
  struct EventSound {
    QORV_STRUCT(EventSound)
    std::string m_eventName;         // case-insensitive
    std::string m_animationContext;  // empty: valid in all contexts
    std::vector<Ref<GlobalSoundGroup>> m_globalSoundsToPlay;
    std::vector<Ref<SpecificSoundGroup>> m_soundsToPlay;
    std::vector<StopSoundInfo> m_soundsToStop;
    std::vector<std::string> m_audioTriggers;
    bool operator==(const EventSound&) const = default;
  };

  void TriggerAudioEvent(const std::string& a_eventName);
  void StopAll();
  bool MuteSounds() const { return m_muted; }  // sounds are still stopped and events still fired
  void SetMuteSounds(bool a_mute);
  static bool DisablePlayingSounds() { return sm_disabled; }  // for all instances
  static void SetDisablePlayingSounds(bool a_disable);
  const std::string& ActiveContext() const { return m_activeContext; }
  void SetActiveContext(std::string a_context) { m_activeContext = std::move(a_context); }
  bool IsValidForContext(const EventSound& a_eventSound) const;

  static int32_t CompareEventNames(std::string_view a_lhs, std::string_view a_rhs);
  static int32_t CompareEventSounds(const EventSound& a_lhs, const EventSound& a_rhs);

  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  static inline bool sm_disabled = false;
  static std::vector<AnimationEventSoundBehavior*> sm_behaviors;

  // Set by the .tree file.
  bool m_logAudioEvents = false;
  std::vector<EventSound> m_eventSounds;  // sorted by name

  bool m_muted = false;
  std::string m_activeContext;
};

}  // namespace qorv
