/*
 * Encloses the voice of a quest between a start and an end event. The end event comes from the
 * callback of the sound or from Stop. Without an AudioManager, nothing happens.
 */
#include "client/sound/QuestVoice.h"

#include "client/sound/AudioManager.h"
#include "simulation/economy/missions/QuestManager.h"
#include "tutorial/TutorialManager.h"

namespace qorv {

static constexpr const char* c_begin = "SND_CIN_Start";
static constexpr const char* c_end = "SND_CIN_End";

// Bank 0 is the global bank, so a voice must name a bank of its own.
static bool HasVoice(const QuestTemplate& a_quest) {
  return a_quest.m_AudioSoundBankID > 0 && !a_quest.m_AudioGroupName.empty();
}

void QuestVoice::Preload(const QuestTemplate& a_quest) {
  AudioManager* sounds = AudioManager::Instance();
  if (sounds && HasVoice(a_quest)) sounds->Preload(a_quest.m_AudioGroupName, a_quest.m_AudioSoundBankID);
}

void QuestVoice::Play(const QuestTemplate& a_quest) {
  AudioManager* sounds = AudioManager::Instance();
  if (!sounds || !HasVoice(a_quest)) return;
  // Must come before Play: the callback runs immediately if there is nothing to play, and the end
  // event would then precede the start.
  sounds->FireEvent(c_begin);
  const auto onFinished = [](SceneObject*, const std::string&) {
    // Looks up the manager again, since it may be gone when the sound ends.
    if (AudioManager::HasInstance()) AudioManager::Instance()->FireEvent(c_end);
  };
  sounds->Play(a_quest.m_AudioGroupName, a_quest.m_AudioSoundBankID, 1, std::nullopt, onFinished);
}

void QuestVoice::Stop(const QuestTemplate& a_quest) {
  AudioManager* sounds = AudioManager::Instance();
  if (!sounds || a_quest.m_AudioGroupName.empty()) return;
  const float fade = TutorialManager::HasInstance() ? TutorialManager::Instance()->AudioFadeTime() : 0;
  sounds->Stop(nullptr, a_quest.m_AudioGroupName, fade);
  sounds->FireEvent(c_end);
}

}  // namespace qorv
