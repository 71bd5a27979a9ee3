// Plays sounds by the names of their groups. Who plays, and until when, is counted on the real clock, so that a sound
// ends at the same moment with and without a device. Names that nobody knows are ignored.
//
// Songs are played by PlaylistController (Playlists.h); groups mostly come from a MixerBank (MixerBank.h).
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/Object.h"
#include "foundation/Ref.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class Operation;
class SceneObject;
class SoundClip;

struct SoundVariation {
  QORV_STRUCT(SoundVariation)
  Ref<SoundClip> clip;
  float pitch = 1;
  float volume = 1;
  int weight = 1;  // how often it is drawn, against the others

  bool operator==(const SoundVariation&) const = default;
};

struct MixerGroupData {
  QORV_STRUCT(MixerGroupData)
  std::string name = "";
  std::vector<SoundVariation> variations = {};
  float volume = 1;
  std::string bus = "";  // none: the master only
  bool loops = false;    // until it is stopped
  float reach = 0;       // distance from the listener at which it falls silent; 0: heard everywhere alike

  bool operator==(const MixerGroupData&) const = default;
};

// A group that can be played now.
class MixerGroup final : public Object {
  QORV_TYPE(MixerGroup, Object)
 public:
  explicit MixerGroup(MixerGroupData a_data) : m_data(std::move(a_data)) {}
  const std::string& Name() const { return m_data.name; }
  const MixerGroupData& Data() const { return m_data; }

 private:
  MixerGroupData m_data;
};

struct SoundPlay {
  SceneObject* follow = nullptr;  // none: heard everywhere alike
  float volume = 1;
  std::optional<float> pitch = std::nullopt;  // in place of the variation's own
  float delay = 0;                            // seconds
};

class SoundMixer {
 public:
  // False until the first sounds can be played; what is played before is lost.
  static bool Ready();
  static void SetReady(bool a_ready);

  static Ref<MixerGroup> AddGroup(MixerGroupData a_data);  // the existing one when the name is taken
  static Ref<MixerGroup> FindGroup(std::string_view a_name);
  static void RemoveGroup(const Ref<MixerGroup>& a_group);  // its sounds end

  static void Play(std::string_view a_group, const SoundPlay& a_how = {});
  // Done when the sound has ended or was stopped; at once when there is nothing to play.
  static Ref<Operation> PlayAndWait(std::string_view a_group, const SoundPlay& a_how = {});
  static bool IsPlaying(std::string_view a_group);

  // At once, or faded over so many seconds.
  static void StopGroup(std::string_view a_group, float a_fade = 0);
  static void StopGroupOn(const SceneObject* a_object, std::string_view a_group, float a_fade = 0);
  static void StopAllOn(const SceneObject* a_object, float a_fade = 0);
  static void StopAll(float a_fade = 0);

  static bool HasBus(std::string_view a_name);
  static void AddBus(std::string a_name, float a_volume = 1);
  static void SetBusVolume(std::string_view a_name, float a_volume);
  static void DeleteBus(std::string_view a_name);

  // While the group plays, songs go down to that share of their volume. They begin to rise again when a_riseStart of
  // the sound (0 to 1) has passed.
  static void Duck(std::string a_group, float a_riseStart, float a_share);
  static float DuckedShare();  // now

  // Events by name; EventSound components hear them.
  static bool HasEvent(std::string_view a_name);
  static void CreateEvent(std::string a_name);
  static void FireEvent(std::string_view a_name, Vector3 a_place);

  static void Pause();
  static void Resume();
  static bool Paused();

  // Of all groups, and of all songs. They hold for this run; SoundSettings keeps them.
  static float Volume();
  static void SetVolume(float a_volume);
  static bool Muted();
  static void SetMuted(bool a_muted);
  static float MusicVolume();
  static void SetMusicVolume(float a_volume);
  static bool MusicMuted();
  static void SetMusicMuted(bool a_muted);
  static void MuteEverything();

  // "BigWeaponHighPass", "TowersAffectedHighPass", "UnitsAffectedHighPass": on the bus of that name, tones below so
  // many hertz are held back. False for another name.
  static bool SetNumber(std::string_view a_name, float a_value);
  static float GetNumber(std::string_view a_name);

  // The last things it was asked for, for tests: "play Steps", "stop Steps", "fire SND_CIN_Start". When they are many,
  // the oldest go.
  static constexpr size_t c_forgotten = 128;
  static const std::vector<std::string>& Asked();
  static void Note(std::string a_what);
};

// The player's choices, kept in the preferences. What was never chosen is none.
class SoundSettings {
 public:
  static std::optional<float> Volume();
  static std::optional<bool> Muted();
  static std::optional<float> MusicVolume();
  static std::optional<bool> MusicMuted();

  // Stored, and heard at once.
  static void SetVolume(float a_volume);
  static void SetMuted(bool a_muted);
  static void SetMusicVolume(float a_volume);
  static void SetMusicMuted(bool a_muted);

  // Back to what was stored last; full and audible where nothing was.
  static void Restore();
};

}  // namespace qorv
