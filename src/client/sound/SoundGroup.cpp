/*
 * Forwards calls on a sound reference to the AudioManager, with the group name, volume 1 and the
 * pitch of the group. Without an AudioManager, sounds are skipped, their callbacks are not called
 * and lengths are 0.
 */
#include "client/sound/SoundGroup.h"

#include "client/sound/AudioManager.h"

namespace qorv {

QORV_DESCRIBE(SoundGroup) {
  QORV_FIELDS(m_soundGroup);
}
// The subclasses without fields of their own are still described, while m_soundGroup comes from
// the description of SoundGroup.
QORV_DESCRIBE(GenericSoundGroup) {}
QORV_DESCRIBE(GlobalSoundGroup) {}
QORV_DESCRIBE(SpecificSoundGroup) {
  QORV_FIELDS(m_soundBank);
}

float SoundGroup::GetLength() const {
  AudioManager* audio = AudioManager::Instance();
  return audio && !m_soundGroup.empty() ? audio->GetClipLength(m_soundGroup, 0) : 0;
}
void SoundGroup::Play(ClipFinishedCallback a_callback) const {
  if (AudioManager* audio = AudioManager::Instance()) {
    // BankID is virtual, so the same code plays from the global bank or from the bank of a
    // SpecificSoundGroup.
    audio->Play(m_soundGroup, BankID(), 1, std::nullopt, std::move(a_callback));
  }
}
void SoundGroup::Play(const Component* a_host, ClipFinishedCallback a_callback) const {
  if (AudioManager* audio = AudioManager::Instance()) {
    audio->Play(a_host, m_soundGroup, BankID(), 1, std::nullopt, std::move(a_callback));
  }
}
void SoundGroup::Play(SceneObject* a_object, ClipFinishedCallback a_callback) const {
  if (AudioManager* audio = AudioManager::Instance()) {
    audio->Play(a_object, m_soundGroup, BankID(), 1, std::nullopt, std::move(a_callback));
  }
}
void SoundGroup::Stop(const Component* a_host, float a_fadeTimeInSecs) const {
  // A null host becomes a null object, which stops the group everywhere, whereas Play with null
  // plays nothing.
  Stop(a_host ? &a_host->Owner() : nullptr, a_fadeTimeInSecs);
}
void SoundGroup::Stop(SceneObject* a_object, float a_fadeTimeInSecs) const {
  if (AudioManager* audio = AudioManager::Instance()) audio->Stop(a_object, m_soundGroup, a_fadeTimeInSecs);
}

void SpecificSoundGroup::Preload() const {
  if (AudioManager* audio = AudioManager::Instance()) audio->Preload(m_soundGroup, m_soundBank);
}
float SpecificSoundGroup::GetLength() const {
  if (m_soundBank == 0) return 0;
  Preload();
  return SoundGroup::GetLength();
}
}  // namespace qorv
