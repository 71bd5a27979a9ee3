// The voice in which a citizen tells of his quest. Whoever plays music turns it down meanwhile: the sound events
// "SND_CIN_Start" and "SND_CIN_End" say when.
#pragma once

namespace qorv {

class QuestTemplate;

struct QuestVoice {
  static void Preload(const QuestTemplate& a_quest);
  static void Play(const QuestTemplate& a_quest);
  static void Stop(const QuestTemplate& a_quest);  // also when it is over already
};

}  // namespace qorv
