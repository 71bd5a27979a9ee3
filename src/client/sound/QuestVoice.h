// Plays the recorded voice of a quest. Fires the sound event "SND_CIN_Start" before it and "SND_CIN_End" after it, so
// that music can be turned down.
#pragma once

namespace qorv {

class QuestTemplate;

struct QuestVoice {
  static void Preload(const QuestTemplate& a_quest);
  static void Play(const QuestTemplate& a_quest);
  static void Stop(const QuestTemplate& a_quest);  // can also be called if the voice has already ended
};

}  // namespace qorv
