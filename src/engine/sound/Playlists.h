// Music: lists of songs by name, and the controllers that play one list each. A song that has to go before its end
// fades out; the next one of that controller begins when it is gone.
#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/sound/Voice.h"
#include "foundation/events/Event.h"

namespace qorv {

struct Song {
  QORV_STRUCT(Song)
  Ref<SoundClip> clip;
  std::string name;
  bool loop = false;  // starts again instead of ending

  bool operator==(const Song&) const = default;
};

class Playlist final : public Object {
  QORV_TYPE(Playlist, Object)
 public:
  std::string name;
  std::vector<Song> songs;

  // All, in the order in which they were added. Adding one of a known name replaces its songs.
  static const std::vector<Ref<Playlist>>& All();
  static Ref<Playlist> Find(std::string_view a_name);
  static Ref<Playlist> Add(std::string a_name, std::vector<Song> a_songs);
};

class PlaylistController final : public Component {
  QORV_TYPE(PlaylistController, Component)
 public:
  enum class State { Stopped, Playing, Paused };

  // All that are enabled and shown; the only one, or none when there are several; one by the name of its object.
  static const std::vector<PlaylistController*>& All();
  static PlaylistController* Single();
  static PlaylistController* Find(std::string_view a_name);

  const Ref<Playlist>& Current() const { return m_list; }
  State GetState() const;
  const Song* CurrentSong() const;  // none when it is stopped

  // Changes the list; its first song starts, or the old one plays on to its end.
  void ChangeList(Ref<Playlist> a_list, bool a_startFirst);
  void PlayNext();  // behind the last song comes the first
  // The song with the clip of that name, from the current list, comes next; at once when nothing plays.
  void Queue(std::string_view a_clipName);
  void Stop();
  void Pause();
  void Resume();

  static constexpr float c_fadeOut = 0.5f;  // seconds

  bool goesOn = true;  // plays the next song by itself when one has ended
  float volume = 1;
  std::string startList;  // played as soon as the controller is shown

  Event<const std::string&> OnSongEnded;  // with its name

  static void StopAll();
  static void PauseAll();
  static void ResumeAll();
  static void FadeAll(float a_volume, float a_seconds);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  static void StepAll();
  void Step();
  void LetGo();
  float Heard() const;
  void Start(Ref<SoundClip> a_clip);
  const Song* Find(const Ref<SoundClip>& a_clip) const;
  float Fade() const;

  Ref<Playlist> m_list;
  Ref<SoundClip> m_clip;  // of the song that plays; whether it loops is asked of the list when it has ended
  size_t m_next = 0;
  std::deque<Ref<SoundClip>> m_queue;
  Voice m_voice;
  Voice m_leaving;  // fades out
  State m_state = State::Stopped;
  int m_place = -1;
  // From one volume to another over a time of the real clock; a song that starts ends it.
  float m_fadeFrom = 1;
  float m_fadeTo = 1;
  double m_fadeStart = 0;
  float m_fadeLength = 0;
};

}  // namespace qorv
