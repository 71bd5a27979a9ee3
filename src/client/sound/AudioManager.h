// Plays everything that the game has to say, by the names of content. It adds to the mixer what the game needs: sounds
// that are asked for too early wait, sound banks are loaded when one of their groups is played, and what the player
// chose holds across runs.
//
//   AudioManager::Instance()->Play(this, "UI_Button_Confirm");
//   AudioManager::Instance()->Play("UI_Reward", 0, 1, std::nullopt, [](SceneObject*, const std::string&) { ... });
//
// Content names its sounds with SoundGroup and its like.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "client/sound/ClipFinishedCallback.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class AudioSystemSettings;
class LogSubSystem;
class MixerGroup;
class PlaylistController;
class Routine;
class RoutineHandle;
class SoundListener;

class AudioManager final : public MonoSingleton<AudioManager> {
  QORV_TYPE(AudioManager, MonoSingleton<AudioManager>)
 public:
  using ClipFinishedCallback = qorv::ClipFinishedCallback;

  // Bit flags.
  enum class ListenerFlags : int32_t {
    NONE = 0,
    DONT_ATTACH_TO_CAMERA = 1,
    FIXED_ORIENTATION_LISTENER = 2,
    MANAGE_LISTENER = 4,
  };
  struct SoundRequest {
    Ref<SceneObject> m_object;
    std::string m_group;
    int32_t m_bankTemplateID = 0;
    float m_volume = 1;
    std::optional<float> m_pitch;
    ClipFinishedCallback OnClipFinished;
  };

  static constexpr const char* BUTTON_EVENT_HANDLER = "ClickSound";
  static LogSubSystem& SubSys;

  AudioManager();
  ~AudioManager() override;

  // --- Sounds. Without a pitch a group has its own; without a bank it is one of those that are always there ---
  void Play(const std::string& a_group, int32_t a_bankTemplateID = 0, float a_volume = 1,
            std::optional<float> a_pitch = std::nullopt, ClipFinishedCallback OnClipFinished = nullptr);
  // From where the object is. Without an object nothing plays.
  void Play(const Component* a_host, const std::string& a_group, int32_t a_bankTemplateID = 0, float a_volume = 1,
            std::optional<float> a_pitch = std::nullopt, ClipFinishedCallback OnClipFinished = nullptr);
  void Play(SceneObject* a_object, const std::string& a_group, int32_t a_bankTemplateID = 0, float a_volume = 1,
            std::optional<float> a_pitch = std::nullopt, ClipFinishedCallback OnClipFinished = nullptr);
  // On that object, or everywhere; an empty group stands for all on the object.
  void Stop(SceneObject* a_object, const std::string& a_group, float a_fadeTimeInSecs);
  void FireEvent(const std::string& a_event, Vector3 a_origin = Vector3::Zero);
  float GetClipLength(const std::string& a_group, int32_t a_bankTemplateID);  // seconds; 0: unknown
  void Pause(bool a_sounds, bool a_music);
  void Resume(bool a_sounds, bool a_music);
  void FadeOutEverything(float a_fadeTimeInSecs);

  // --- Sound banks ---
  void Preload(const std::string& a_group, int32_t a_bankTemplateID);
  RoutineHandle PreloadSoundBanks(std::vector<int32_t> a_bankTemplateIDs);
  RoutineHandle PreloadSoundBanks(std::function<void()> OnPreloadFinished, std::vector<int32_t> a_bankTemplateIDs);
  void PurgeSoundBanks();

  // --- Music. An empty controller stands for the only one, or, to stop, for all. A piece that starts takes the place
  // of those that play on other controllers ---
  void StartMusic(const std::string& a_playlistName, const std::string& a_playlistControllerName, bool a_startPlaying);
  void StopMusic(const std::string& a_playlistControllerName);
  void QueueSong(const std::string& a_songPath, bool a_loop);

  // --- What the player chose ---
  bool MuteMusic() const;
  void SetMuteMusic(bool a_mute);
  bool MuteSound() const;
  void SetMuteSound(bool a_mute);
  float MusicVolume() const;
  void SetMusicVolume(float a_volume);
  float SoundVolume() const;
  void SetSoundVolume(float a_volume);

  SoundListener* Listener();
  void AttachListener(SceneObject* a_parent);  // none: to the camera
  bool LogAllSoundEvents() const;

  // The part of a button that makes it click.
  static Component* GetButtonEventHandler(const SceneObject* a_obj);
  static void EnableButtonEventHandler(const SceneObject* a_obj, bool a_enable);

  bool DestroyGameObjectOnQuit() const override { return true; }
  void OnCreateInstance() override;
  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnPaused(bool a_paused) override;
  void OnQuit() override;

 private:
  void SetUpScene();
  void LoadGlobalBank();
  void PlayInternal(SoundRequest a_request);
  Routine WaitForClipCR(SoundRequest a_request);
  Routine PreloadSoundBanksCR(std::function<void()> OnPreloadFinished, std::vector<int32_t> a_bankTemplateIDs);
  Ref<SceneObject> ConfigureBank(const Ref<SceneObject>& a_bank);
  void StopOtherMusic(const PlaylistController* a_controller);
  void CreateListener(bool a_attach);

  Ref<SoundListener> m_listener;
  Ref<AudioSystemSettings> m_settings;
  bool m_initialSetup = false;
  std::map<int32_t, Ref<SceneObject>> m_soundBanks;  // by template id; none: there is no bank on it
  Ref<SceneObject> m_globalBank;
  std::vector<SoundRequest> m_frameSounds;    // asked for in this frame
  std::vector<SoundRequest> m_pendingSounds;  // asked for before anything could play
  uint64_t m_musicFrame = 0;                  // in which a piece was started last
  std::vector<std::string> m_busesToRemove;
  std::vector<Ref<MixerGroup>> m_groupsToRemove;
};
QORV_ENUM(AudioManager::ListenerFlags)

// How the audio manager works in this game. On an object of the content.
class AudioSystemSettings final : public Component {
  QORV_TYPE(AudioSystemSettings, Component)
 public:
  static constexpr const char* DEFAULT_PATH = "Audio/AudioSystemSettings";

  // Set in the content.
  AudioManager::ListenerFlags m_listenerMode = AudioManager::ListenerFlags::NONE;
  bool m_logAllSoundEvents = false;
  std::string m_pathGlobalSoundBank;
  Vector3 m_fixedListenerOrientation;
};

}  // namespace qorv
