// Plays sounds by the name of their group. The time at which a sound ends is calculated from the real clock, so it is
// the same with and without a sound device. Unknown names are ignored.
//
// Music is played by PlaylistController (Playlists.h). Most groups are registered by a MixerBank (MixerBank.h).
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
  int weight = 1;  // relative probability of being chosen

  bool operator==(const SoundVariation&) const = default;
};

struct MixerGroupData {
  QORV_STRUCT(MixerGroupData)
  std::string name = "";
  std::vector<SoundVariation> variations = {};
  float volume = 1;
  std::string bus = "";  // empty: only the master volume applies
  bool loops = false;    // until it is stopped
  float reach = 0;       // distance from the listener at which the sound becomes silent; 0: the same volume everywhere

  bool operator==(const MixerGroupData&) const = default;
};

// A registered group.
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
  SceneObject* follow = nullptr;  // the position of the sound; null: the same volume everywhere
  float volume = 1;
  std::optional<float> pitch = std::nullopt;  // replaces the pitch of the variation
  float delay = 0;                            // seconds
};

class SoundMixer {
 public:
  // True by default. While it is false, sounds are ignored.
  static bool Ready();
  static void SetReady(bool a_ready);

  static Ref<MixerGroup> AddGroup(MixerGroupData a_data);  // returns the existing group if the name is taken
  static Ref<MixerGroup> FindGroup(std::string_view a_name);
  static void RemoveGroup(const Ref<MixerGroup>& a_group);  // stops the group's sounds

  static void Play(std::string_view a_group, const SoundPlay& a_how = {});
  // The operation is done when the sound has ended or was stopped, or immediately if there is nothing to play.
  static Ref<Operation> PlayAndWait(std::string_view a_group, const SoundPlay& a_how = {});
  static bool IsPlaying(std::string_view a_group);

  // Stop immediately, or fade out over a_fade seconds.
  static void StopGroup(std::string_view a_group, float a_fade = 0);
  static void StopGroupOn(const SceneObject* a_object, std::string_view a_group, float a_fade = 0);
  static void StopAllOn(const SceneObject* a_object, float a_fade = 0);
  static void StopAll(float a_fade = 0);

  static bool HasBus(std::string_view a_name);
  static void AddBus(std::string a_name, float a_volume = 1);
  static void SetBusVolume(std::string_view a_name, float a_volume);
  static void DeleteBus(std::string_view a_name);

  // Reduces the volume of the music to a_share while the group is playing, unless Silent(). The music gets louder
  // again after a_riseStart (0 to 1) of the sound's length, and while the sound fades out.
  static void Duck(std::string a_group, float a_riseStart, float a_share);
  static float DuckedShare();  // the current factor for the volume of the music

  // Named events, which EventSound and EventMusic respond to.
  static bool HasEvent(std::string_view a_name);
  static void CreateEvent(std::string a_name);
  static void FireEvent(std::string_view a_name, Vector3 a_place);

  static void Pause();
  static void Resume();
  static bool Paused();

  // Master volumes of all groups and of the music. Not stored; use SoundSettings for that.
  static float Volume();
  static void SetVolume(float a_volume);
  static bool Silent();  // true if no group can be heard, because they are muted or their master volume is 0
  static bool Muted();
  static void SetMuted(bool a_muted);
  static float MusicVolume();
  static void SetMusicVolume(float a_volume);
  static bool MusicMuted();
  static void SetMusicMuted(bool a_muted);
  static void MuteEverything();

  // Sets the cutoff frequency in hertz of the high-pass filter of a bus: "BigWeaponHighPass", "TowersAffectedHighPass"
  // or "UnitsAffectedHighPass". Returns false for other names.
  static bool SetNumber(std::string_view a_name, float a_value);
  static float GetNumber(std::string_view a_name);

  // A log of the latest calls, for tests: "play Steps", "stop Steps", "fire SND_CIN_Start". The oldest entries are
  // removed after a while.
  static constexpr size_t c_maxLoggedCalls = 128;
  static const std::vector<std::string>& CallLog();
  static void LogCall(std::string a_what);
};

// The player's sound settings, stored in the preferences. Settings that were never changed are std::nullopt.
class SoundSettings {
 public:
  static std::optional<float> Volume();
  static std::optional<bool> Muted();
  static std::optional<float> MusicVolume();
  static std::optional<bool> MusicMuted();

  // Store the setting and apply it immediately.
  static void SetVolume(float a_volume);
  static void SetMuted(bool a_muted);
  static void SetMusicVolume(float a_volume);
  static void SetMusicMuted(bool a_muted);

  // Applies the stored settings. The default is full volume, not muted.
  static void Restore();
};

}  // namespace qorv
