// Plays the sounds and music of the game by name. Extends SoundMixer: sounds requested before OnStarted are played
// later, sound banks are loaded on demand, and the player's sound settings are saved.
//
//   AudioManager::Get().Play(this, "UI_Button_Confirm");
//   AudioManager::Get().Play("UI_Reward", 0, 1, std::nullopt, [](SceneObject*, const std::string&) { ... });
//
// Fields of components that refer to a sound have the type SoundGroup or one of its subclasses.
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

  // --- Sounds. Without a_pitch, the pitch of the group is used. Bank 0 is the global bank ---
  void Play(const std::string& a_group, int32_t a_bankTemplateID = 0, float a_volume = 1,
            std::optional<float> a_pitch = std::nullopt, ClipFinishedCallback OnClipFinished = nullptr);
  // Play the sound at the position of the object. If the object is null, no sound is played.
  void Play(const Component* a_host, const std::string& a_group, int32_t a_bankTemplateID = 0, float a_volume = 1,
            std::optional<float> a_pitch = std::nullopt, ClipFinishedCallback OnClipFinished = nullptr);
  void Play(SceneObject* a_object, const std::string& a_group, int32_t a_bankTemplateID = 0, float a_volume = 1,
            std::optional<float> a_pitch = std::nullopt, ClipFinishedCallback OnClipFinished = nullptr);
  // Stops a group on the object, or everywhere if a_object is null. An empty a_group stops all groups on the object.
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

  // --- Music. An empty controller name refers to the only controller, and in StopMusic to all of them. Starting music
  // --- on one controller stops the others, except for music that was started in the same frame ---
  void StartMusic(const std::string& a_playlistName, const std::string& a_playlistControllerName, bool a_startPlaying);
  void StopMusic(const std::string& a_playlistControllerName);
  void QueueSong(const std::string& a_songPath, bool a_loop);

  // --- Sound settings of the player ---
  bool MuteMusic() const;
  void SetMuteMusic(bool a_mute);
  bool MuteSound() const;
  void SetMuteSound(bool a_mute);
  float MusicVolume() const;
  void SetMusicVolume(float a_volume);
  float SoundVolume() const;
  void SetSoundVolume(float a_volume);

  SoundListener* Listener();
  void AttachListener(SceneObject* a_parent);  // null: attach to the camera
  bool LogAllSoundEvents() const;

  // The component that plays the click sound of a button.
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
  std::map<int32_t, Ref<SceneObject>> m_soundBanks;  // by template id; null if the asset contains no bank
  Ref<SceneObject> m_globalBank;
  std::vector<SoundRequest> m_frameSounds;    // requested in this frame
  std::vector<SoundRequest> m_pendingSounds;  // requested before OnStarted
  uint64_t m_musicFrame = 0;                  // the last frame in which music was started
  std::vector<std::string> m_busesToRemove;
  std::vector<Ref<MixerGroup>> m_groupsToRemove;
};
QORV_ENUM(AudioManager::ListenerFlags)

// Settings of AudioManager. A component on an asset.
class AudioSystemSettings final : public Component {
  QORV_TYPE(AudioSystemSettings, Component)
 public:
  static constexpr const char* DEFAULT_PATH = "Audio/AudioSystemSettings";

  // Set by the .tree file.
  AudioManager::ListenerFlags m_listenerMode = AudioManager::ListenerFlags::NONE;
  bool m_logAllSoundEvents = false;
  std::string m_pathGlobalSoundBank;
  Vector3 m_fixedListenerOrientation;
};

}  // namespace qorv
