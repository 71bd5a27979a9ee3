// Small components that play and hear sounds.
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/screen/PointerEvents.h"
#include "engine/sound/Voice.h"

namespace qorv {

// Plays one clip of its own, without a group.
class SoundSource final : public Component {
  QORV_TYPE(SoundSource, Component)
 public:
  Ref<SoundClip> clip;
  float volume = 1;
  float pitch = 1;
  bool loops = false;
  bool playsWhenShown = true;

  void Play();  // from the start
  void Stop();
  bool Playing() const { return !m_voice.Ended(); }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;

 private:
  Voice m_voice;
};

// Where the player hears from: the first one that is enabled and shown.
class SoundListener final : public Component {
  QORV_TYPE(SoundListener, Component)
 public:
  static SoundListener* Current();
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  int m_place = -1;
};

// Plays a group when the object is clicked, and another one when the finger comes down on it.
class ClickSound final : public Component, public PointerDownHandler, public PointerClickHandler {
  QORV_TYPE(ClickSound, Component)
 public:
  std::string press;
  std::string group;
  void OnPointerDown(PointerData& a_data) override;
  void OnPointerClick(PointerData& a_data) override;
};

// Plays a group when the event of that name is fired.
class EventSound final : public Component {
  QORV_TYPE(EventSound, Component)
 public:
  std::string event;
  std::string group;

  static void Hear(std::string_view a_event, Vector3 a_place);
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  int m_place = -1;
};

// Brings all songs to that volume when the event of that name is fired. The next song begins at its own.
class EventMusic final : public Component {
  QORV_TYPE(EventMusic, Component)
 public:
  std::string event;
  float volume = 1;
  float seconds = 0.5f;

  static void Hear(std::string_view a_event);
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  int m_place = -1;
};

// Plays a group at each step of a walk: the clips of the model call Step.
class StepSound final : public Component {
  QORV_TYPE(StepSound, Component)
 public:
  std::string group;
  void Step();
};

}  // namespace qorv
