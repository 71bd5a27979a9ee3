// Music: named lists of songs, and controllers that play one list each. A song that is stopped before its end fades
// out, and the next song of any controller starts after the fade.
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
  bool loop = false;  // repeat the song instead of ending it

  bool operator==(const Song&) const = default;
};

class Playlist final : public Object {
  QORV_TYPE(Playlist, Object)
 public:
  std::string name;
  std::vector<Song> songs;

  // All playlists in the order of adding. Adding a playlist with an existing name replaces its songs.
  static const std::vector<Ref<Playlist>>& All();
  static Ref<Playlist> Find(std::string_view a_name);
  static Ref<Playlist> Add(std::string a_name, std::vector<Song> a_songs);
};

class PlaylistController final : public Component {
  QORV_TYPE(PlaylistController, Component)
 public:
  enum class State { Stopped, Playing, Paused };

  // All returns the enabled and shown controllers. Single returns the only one, or null if there are none or several.
  // Find searches by the name of the object.
  static const std::vector<PlaylistController*>& All();
  static PlaylistController* Single();
  static PlaylistController* Find(std::string_view a_name);

  const Ref<Playlist>& Current() const { return m_list; }
  State GetState() const;
  const Song* CurrentSong() const;  // null if stopped

  // Changes the playlist. Either starts its first song, or lets the current song play to its end.
  void ChangeList(Ref<Playlist> a_list, bool a_startFirst);
  void PlayNext();  // the first song follows the last one
  // Plays the song with that clip name from the current list next, or immediately if the controller is stopped.
  void Queue(std::string_view a_clipName);
  void Stop();
  void Pause();
  void Resume();

  static constexpr float c_fadeOut = 0.5f;  // seconds

  bool goesOn = true;  // start the next song when a song has ended
  float volume = 1;
  std::string startList;  // name of the playlist that starts when the controller is shown

  Event<const std::string&> OnSongEnded;  // with the name of the song

  static void StopAll();
  static void PauseAll();
  static void ResumeAll();
  static void FadeAll(float a_volume, float a_seconds);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  static void StepAll();
  void Step();
  void FadeOutCurrent();
  float OutputVolume() const;
  void Start(Ref<SoundClip> a_clip);
  const Song* Find(const Ref<SoundClip>& a_clip) const;
  float Fade() const;

  Ref<Playlist> m_list;
  Ref<SoundClip> m_clip;  // the clip of the current song; its `loop` setting is looked up in the list when it ends
  size_t m_next = 0;
  std::deque<Ref<SoundClip>> m_queue;
  Voice m_voice;
  Voice m_leaving;  // the previous song, while it fades out
  State m_state = State::Stopped;
  int m_place = -1;
  // The current fade, in real time. Starting a song cancels it.
  float m_fadeFrom = 1;
  float m_fadeTo = 1;
  double m_fadeStart = 0;
  float m_fadeLength = 0;
};

}  // namespace qorv
