#include "engine/sound/SoundComponents.h"

#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/sound/Playlists.h"
#include "engine/sound/SoundMixer.h"
#include "engine/view/ShownList.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(SoundSource) {
  type.Namespace("Engine");
  QORV_FIELDS(clip, volume, pitch, loops, playsWhenShown);
  QORV_METHODS(Play, Stop);
}
QORV_DESCRIBE(SoundListener) {
  type.Namespace("Engine");
}
QORV_DESCRIBE(ClickSound) {
  type.Namespace("Engine");
  QORV_FIELDS(press, group);
}
QORV_DESCRIBE(EventSound) {
  type.Namespace("Engine");
  QORV_FIELDS(event, group);
}
QORV_DESCRIBE(EventMusic) {
  type.Namespace("Engine");
  QORV_FIELDS(event, volume, seconds);
}
QORV_DESCRIBE(StepSound) {
  type.Namespace("Engine");
  QORV_FIELDS(group);
  QORV_METHODS(Step);
}

void SoundSource::Play() {
  m_voice = Voice(clip, pitch, loops);
  OnLateFrame();
}
void SoundSource::Stop() {
  m_voice.FadeOut(0);
  m_voice = Voice();
}
void SoundSource::OnEnabled() {
  if (playsWhenShown) Play();
}
void SoundSource::OnDisabled() {
  Stop();
}
void SoundSource::OnLateFrame() {
  const float heard = SoundMixer::Muted() ? 0 : volume * SoundMixer::Volume();
  m_voice.Update(heard, heard);
}

SoundListener* SoundListener::Current() {
  const std::vector<SoundListener*>& listeners = ShownList<SoundListener>::The().Items();
  return listeners.empty() ? nullptr : listeners.front();
}
void SoundListener::OnEnabled() {
  ShownList<SoundListener>::The().Add(this, m_place);
}
void SoundListener::OnDisabled() {
  ShownList<SoundListener>::The().Remove(m_place);
}

// False for disabled controls, except for buttons that explain why they are disabled.
bool ClickSound::HasEffect() const {
  const auto* control = Get<Control>();
  const auto* button = Get<Button>();
  return button ? button->RespondsToTaps() : !control || control->Usable();
}
void ClickSound::OnPointerDown(PointerData&) {
  if (!press.empty() && HasEffect()) SoundMixer::Play(press);
}
void ClickSound::OnPointerClick(PointerData&) {
  if (!group.empty() && HasEffect()) SoundMixer::Play(group);
}

void EventSound::HandleEvent(std::string_view a_event, Vector3) {
  for (EventSound* sound : ShownList<EventSound>::The().Items()) {
    if (sound->event == a_event) SoundMixer::Play(sound->group, {.follow = &sound->Owner()});
  }
}
void EventSound::OnEnabled() {
  ShownList<EventSound>::The().Add(this, m_place);
}
void EventSound::OnDisabled() {
  ShownList<EventSound>::The().Remove(m_place);
}

void EventMusic::HandleEvent(std::string_view a_event) {
  for (const EventMusic* music : ShownList<EventMusic>::The().Items()) {
    const bool isNeeded = music->volume >= 1 || !SoundMixer::Silent();
    if (music->event == a_event && isNeeded) PlaylistController::FadeAll(music->volume, music->seconds);
  }
}
void EventMusic::OnEnabled() {
  ShownList<EventMusic>::The().Add(this, m_place);
}
void EventMusic::OnDisabled() {
  ShownList<EventMusic>::The().Remove(m_place);
}

void StepSound::Step() {
  SoundMixer::Play(group, {.follow = &Owner()});
}

}  // namespace qorv
