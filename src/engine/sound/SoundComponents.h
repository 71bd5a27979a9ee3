// Small components that play sounds, and the listener.
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/screen/PointerEvents.h"
#include "engine/sound/Voice.h"

namespace qorv {

// Plays a single clip, without a mixer group.
class SoundSource final : public Component {
  QORV_TYPE(SoundSource, Component)
 public:
  Ref<SoundClip> clip;
  float volume = 1;
  float pitch = 1;
  bool loops = false;
  bool playsWhenShown = true;

  void Play();  // from the beginning
  void Stop();
  bool Playing() const { return !m_voice.Ended(); }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;

 private:
  Voice m_voice;
};

// The position from which sounds are heard: the first enabled and shown listener in the scene.
class SoundListener final : public Component {
  QORV_TYPE(SoundListener, Component)
 public:
  static SoundListener* Current();
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  int m_place = -1;
};

// Plays the sound group `press` when the object is touched, and `group` when it is clicked. Add it before the
// control, so that a button that disables itself when it is clicked still plays its sound.
class ClickSound final : public Component, public PointerDownHandler, public PointerClickHandler {
  QORV_TYPE(ClickSound, Component)
 public:
  std::string press;
  std::string group;
  void OnPointerDown(PointerData& a_data) override;
  void OnPointerClick(PointerData& a_data) override;

 private:
  bool HasEffect() const;
};

// Plays a sound group when SoundMixer::FireEvent is called with that event name.
class EventSound final : public Component {
  QORV_TYPE(EventSound, Component)
 public:
  std::string event;
  std::string group;

  static void HandleEvent(std::string_view a_event, Vector3 a_place);
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  int m_place = -1;
};

// Fades the music to a volume when SoundMixer::FireEvent is called with that event name. The next song starts at its
// normal volume. Does not lower the music while sounds are silent, because the events belong to speech.
class EventMusic final : public Component {
  QORV_TYPE(EventMusic, Component)
 public:
  std::string event;
  float volume = 1;
  float seconds = 0.5f;

  static void HandleEvent(std::string_view a_event);
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  int m_place = -1;
};

// Plays a sound group for each step of a walking model, whose animation clips call Step.
class StepSound final : public Component {
  QORV_TYPE(StepSound, Component)
 public:
  std::string group;
  void Step();
};

}  // namespace qorv
