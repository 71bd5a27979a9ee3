#include "engine/sound/Playlists.h"

#include <algorithm>

#include "engine/frame/FrameLoop.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/SoundMixer.h"
#include "engine/view/ShownList.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(Song) {
  type.Namespace("Engine");
  QORV_FIELDS(clip, name, loop);
}
QORV_DESCRIBE(Playlist) {
  type.Namespace("Engine");
  QORV_FIELDS(name, songs);
}
QORV_DESCRIBE(PlaylistController) {
  type.Namespace("Engine");
  QORV_FIELDS(goesOn, volume, startList);
}

namespace {

std::vector<Ref<Playlist>>& Lists() {
  static std::vector<Ref<Playlist>> lists;
  return lists;
}

}  // namespace

const std::vector<Ref<Playlist>>& Playlist::All() {
  return Lists();
}
Ref<Playlist> Playlist::Find(std::string_view a_name) {
  const auto found =
      std::ranges::find(Lists(), a_name, [](const Ref<Playlist>& a_list) -> std::string_view { return a_list->name; });
  return found != Lists().end() ? *found : nullptr;
}
Ref<Playlist> Playlist::Add(std::string a_name, std::vector<Song> a_songs) {
  Ref<Playlist> list = Find(a_name);
  if (!list) list = Lists().emplace_back(New<Playlist>());
  list->name = std::move(a_name);
  list->songs = std::move(a_songs);
  return list;
}

const std::vector<PlaylistController*>& PlaylistController::All() {
  return ShownList<PlaylistController>::The().Items();
}
PlaylistController* PlaylistController::Single() {
  return All().size() == 1 ? All().front() : nullptr;
}
PlaylistController* PlaylistController::Find(std::string_view a_name) {
  const auto found = std::ranges::find(
      All(), a_name, [](const PlaylistController* a_controller) -> std::string_view { return a_controller->Name(); });
  return found != All().end() ? *found : nullptr;
}

void PlaylistController::OnEnabled() {
  [[maybe_unused]] static const bool registered = FrameLoop::Register(FrameLoop::Phase::Pointers, &StepAll, -90);
  ShownList<PlaylistController>::The().Add(this, m_place);
  if (m_state == State::Stopped && !startList.empty()) ChangeList(Playlist::Find(startList), true);
}
void PlaylistController::OnDisabled() {
  Stop();
  m_leaving.FadeOut(0);
  m_leaving = Voice();
  ShownList<PlaylistController>::The().Remove(m_place);
}

PlaylistController::State PlaylistController::GetState() const {
  return m_state;
}

void PlaylistController::ChangeList(Ref<Playlist> a_list, bool a_startFirst) {
  if (!a_list) return;
  m_list = std::move(a_list);
  m_next = 0;
  SoundMixer::LogCall("list " + m_list->name);
  if (a_startFirst) PlayNext();
}

void PlaylistController::PlayNext() {
  if (!m_queue.empty()) {
    Ref<SoundClip> clip = m_queue.front();
    m_queue.pop_front();
    return Start(std::move(clip));
  }
  if (!m_list || m_list->songs.empty()) return Stop();
  m_next %= m_list->songs.size();
  Start(m_list->songs[m_next++].clip);
}

const Song* PlaylistController::Find(const Ref<SoundClip>& a_clip) const {
  if (!m_list) return nullptr;
  const auto song = std::ranges::find(m_list->songs, a_clip, &Song::clip);
  return song != m_list->songs.end() ? &*song : nullptr;
}

const Song* PlaylistController::CurrentSong() const {
  return m_state == State::Stopped ? nullptr : Find(m_clip);
}

void PlaylistController::FadeOutCurrent() {
  if (m_state != State::Playing || m_voice.Ended()) return;
  m_leaving = std::exchange(m_voice, Voice());
  m_leaving.FadeOut(c_fadeOut);
}

void PlaylistController::Start(Ref<SoundClip> a_clip) {
  FadeOutCurrent();
  m_clip = std::move(a_clip);
  const bool isQuiet = std::ranges::all_of(
      All(), [](const PlaylistController* a_controller) { return a_controller->m_leaving.Ended(); });
  m_voice.FadeOut(0);  // stop explicitly: the device may still be playing the old song
  m_state = State::Playing;
  const Song* song = CurrentSong();
  m_voice = Voice(m_clip, 1, song && song->loop, isQuiet ? 0 : c_fadeOut);
  m_fadeFrom = m_fadeTo = 1;
  m_fadeLength = 0;
  if (song) SoundMixer::LogCall("song " + song->name);
}

void PlaylistController::Queue(std::string_view a_clipName) {
  if (!m_list) return;
  for (const Song& song : m_list->songs) {
    if (!song.clip || song.clip->Name() != a_clipName) continue;
    m_queue.push_back(song.clip);
    if (m_state == State::Stopped) PlayNext();
    return;
  }
}

void PlaylistController::Stop() {
  FadeOutCurrent();
  m_voice.FadeOut(0);
  m_voice = Voice();
  m_queue.clear();
  m_state = State::Stopped;
}
void PlaylistController::Pause() {
  if (m_state != State::Playing) return;
  m_state = State::Paused;
  m_voice.SetPaused(true);
}
void PlaylistController::Resume() {
  if (m_state != State::Paused) return;
  m_state = State::Playing;
  m_voice.SetPaused(false);
}

void PlaylistController::StopAll() {
  for (PlaylistController* controller : All()) controller->Stop();
}
void PlaylistController::PauseAll() {
  for (PlaylistController* controller : All()) controller->Pause();
}
void PlaylistController::ResumeAll() {
  for (PlaylistController* controller : All()) controller->Resume();
}
void PlaylistController::FadeAll(float a_volume, float a_seconds) {
  SoundMixer::LogCall("fade music");
  for (PlaylistController* controller : All()) {
    controller->m_fadeFrom = controller->Fade();
    controller->m_fadeTo = a_volume;
    controller->m_fadeStart = Clock::Real();
    controller->m_fadeLength = a_seconds;
  }
}

float PlaylistController::Fade() const {
  if (m_fadeLength <= 0) return m_fadeTo;
  return Lerp(m_fadeFrom, m_fadeTo, static_cast<float>(Clock::Real() - m_fadeStart) / m_fadeLength);
}

void PlaylistController::StepAll() {
  // A copy: listeners of OnSongEnded may add or remove controllers.
  const std::vector<PlaylistController*> controllers = All();
  for (PlaylistController* controller : controllers) controller->Step();
}

float PlaylistController::OutputVolume() const {
  return SoundMixer::MusicMuted() ? 0 : SoundMixer::MusicVolume() * volume * Fade() * SoundMixer::DuckedShare();
}

void PlaylistController::Step() {
  if (m_leaving.Ended()) {
    m_leaving = Voice();  // release the device voice, which would continue at its last volume
  } else {
    m_leaving.Update(OutputVolume(), OutputVolume());
  }
  if (m_state != State::Playing) return;
  const Song* song = CurrentSong();
  const bool loops = song && song->loop;
  if (!loops) m_voice.EndAfterRepetition();
  if (m_voice.Ended()) {
    if (loops) {  // `loop` was set after the song had started
      m_voice = Voice(m_clip, 1, true);
    } else {
      const std::string name = song ? song->name : "";
      m_state = State::Stopped;
      OnSongEnded.Raise(name);
      // A listener may have started another song.
      if (m_state == State::Stopped && (goesOn || !m_queue.empty())) PlayNext();
    }
  }
  m_voice.Update(OutputVolume(), OutputVolume());
}

}  // namespace qorv
