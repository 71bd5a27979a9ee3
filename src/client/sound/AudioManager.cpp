#include "client/sound/AudioManager.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "client/start/FixedOrientationListenerController.h"
#include "engine/content/Content.h"
#include "engine/scene/Scenes.h"
#include "engine/sound/MixerBank.h"
#include "engine/sound/Playlists.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundComponents.h"
#include "engine/sound/SoundMixer.h"
#include "engine/view/Camera.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"

namespace qorv {

QORV_DESCRIBE_ENUM(AudioManager::ListenerFlags) {
  type.In<AudioManager>();
  QORV_MEMBERS(AudioManager::ListenerFlags, NONE, DONT_ATTACH_TO_CAMERA, FIXED_ORIENTATION_LISTENER, MANAGE_LISTENER);
}
QORV_DESCRIBE(AudioManager) {}
QORV_DESCRIBE(AudioSystemSettings) {
  QORV_FIELDS(m_listenerMode, m_logAllSoundEvents, m_pathGlobalSoundBank, m_fixedListenerOrientation);
}

LogSubSystem& AudioManager::SubSys = LogSubSystem::Create("AUDIO", LogLevel::All);

AudioManager::AudioManager() = default;
AudioManager::~AudioManager() = default;

void AudioManager::OnCreateInstance() {
  const Ref<SceneObject> authored = Content::Load<SceneObject>(AudioSystemSettings::DEFAULT_PATH);
  SceneObject* settings = authored ? SceneObject::Clone(*authored) : SceneObject::New("AudioSystemSettings");
  settings->SetFlags(settings->Flags() | ObjectFlags::Hidden);
  settings->KeepAcrossScenes();
  m_settings = settings->GetOrAdd<AudioSystemSettings>();
  Scenes::Loaded.Add(this, [this](const std::string&) { SetUpScene(); });
}

void AudioManager::OnCreated() {
  MonoSingleton::OnCreated();
  SoundSettings::Restore();
}
void AudioManager::OnStarted() {
  if (!m_initialSetup) SetUpScene();
}

void AudioManager::SetUpScene() {
  CreateListener(true);
  PurgeSoundBanks();
  // The global bank and its groups stay loaded when the scene changes.
  if (!m_initialSetup) LoadGlobalBank();
  m_initialSetup = true;
  for (SoundRequest& request : std::exchange(m_pendingSounds, {})) PlayInternal(std::move(request));
}

void AudioManager::LoadGlobalBank() {
  if (m_settings->m_pathGlobalSoundBank.empty()) return;
  const Ref<SceneObject> authored = AssetFactory::Get().LoadAsset<SceneObject>(m_settings->m_pathGlobalSoundBank);
  if (!authored) return;
  m_globalBank = SceneObject::Clone(*authored);
  m_globalBank->SetFlags(m_globalBank->Flags() | ObjectFlags::Hidden);
  m_globalBank->KeepAcrossScenes();
  if (MixerBank* bank = m_globalBank->Get<MixerBank>()) bank->removesGroups = false;
}

void AudioManager::OnFrame() {
  m_frameSounds.clear();
}

// --- Sounds ---

void AudioManager::Play(const std::string& a_group, int32_t a_bankTemplateID, float a_volume,
                        std::optional<float> a_pitch, ClipFinishedCallback OnClipFinished) {
  PlayInternal({nullptr, a_group, a_bankTemplateID, a_volume, a_pitch, std::move(OnClipFinished)});
}
void AudioManager::Play(const Component* a_host, const std::string& a_group, int32_t a_bankTemplateID, float a_volume,
                        std::optional<float> a_pitch, ClipFinishedCallback OnClipFinished) {
  Play(a_host ? &a_host->Owner() : nullptr, a_group, a_bankTemplateID, a_volume, a_pitch, std::move(OnClipFinished));
}
void AudioManager::Play(SceneObject* a_object, const std::string& a_group, int32_t a_bankTemplateID, float a_volume,
                        std::optional<float> a_pitch, ClipFinishedCallback OnClipFinished) {
  if (a_object) {
    PlayInternal({a_object, a_group, a_bankTemplateID, a_volume, a_pitch, std::move(OnClipFinished)});
  } else if (OnClipFinished) {
    OnClipFinished(nullptr, a_group);
  }
}

void AudioManager::PlayInternal(SoundRequest a_request) {
  if (a_request.m_group.empty()) {
    if (a_request.OnClipFinished) a_request.OnClipFinished(a_request.m_object.Get(), a_request.m_group);
    return;
  }
  if (!SoundMixer::Ready() || !m_initialSetup) {
    m_pendingSounds.push_back(std::move(a_request));
    return;
  }
  Preload(a_request.m_group, a_request.m_bankTemplateID);
  if (a_request.OnClipFinished) {
    Start(WaitForClipCR(a_request));
  } else {
    SoundMixer::Play(a_request.m_group, {a_request.m_object.Get(), a_request.m_volume, a_request.m_pitch});
  }
  m_frameSounds.push_back(std::move(a_request));
}

Routine AudioManager::WaitForClipCR(SoundRequest a_request) {
  const SoundPlay how{a_request.m_object.Get(), a_request.m_volume, a_request.m_pitch};
  co_await Done(SoundMixer::PlayAndWait(a_request.m_group, how));
  a_request.OnClipFinished(a_request.m_object.Get(), a_request.m_group);
}

void AudioManager::Stop(SceneObject* a_object, const std::string& a_group, float a_fadeTimeInSecs) {
  const auto matches = [&](const SoundRequest& a_request) {
    return a_request.m_object.Identity() == a_object && a_request.m_group == a_group;
  };
  if (std::erase_if(m_pendingSounds, matches) > 0) return;
  // Do not fade out a sound that was started in the same frame. It should not be heard at all.
  if (std::any_of(m_frameSounds.begin(), m_frameSounds.end(), matches)) a_fadeTimeInSecs = 0;
  const float fade = std::max(a_fadeTimeInSecs, 0.0f);
  if (a_object && a_group.empty()) {
    SoundMixer::StopAllOn(a_object);
  } else if (a_object) {
    SoundMixer::StopGroupOn(a_object, a_group, fade);
  } else if (!a_group.empty()) {
    SoundMixer::StopGroup(a_group, fade);
  }
}

void AudioManager::FireEvent(const std::string& a_event, Vector3 a_origin) {
  if (a_event.empty()) return;
  SoundMixer::CreateEvent(a_event);
  SoundMixer::FireEvent(a_event, a_origin);
}

float AudioManager::GetClipLength(const std::string& a_group, int32_t a_bankTemplateID) {
  Preload(a_group, a_bankTemplateID);
  const Ref<MixerGroup> group = SoundMixer::FindGroup(a_group);
  if (!group) return 0;
  for (const SoundVariation& variation : group->Data().variations) {
    if (variation.clip) return variation.pitch != 0 ? variation.clip->Length() / std::abs(variation.pitch) : 0;
  }
  return 0;
}

void AudioManager::Pause(bool a_sounds, bool a_music) {
  if (a_sounds) SoundMixer::Pause();
  if (a_music) PlaylistController::PauseAll();
}
void AudioManager::Resume(bool a_sounds, bool a_music) {
  if (a_sounds) SoundMixer::Resume();
  if (a_music) PlaylistController::ResumeAll();
}
void AudioManager::FadeOutEverything(float a_fadeTimeInSecs) {
  SoundMixer::StopAll(a_fadeTimeInSecs);
  PlaylistController::FadeAll(0, a_fadeTimeInSecs);
}

// --- Sound banks ---

void AudioManager::Preload(const std::string& a_group, int32_t a_bankTemplateID) {
  if (a_group.empty() || a_bankTemplateID == 0 || SoundMixer::FindGroup(a_group)) return;
  auto known = m_soundBanks.find(a_bankTemplateID);
  if (known == m_soundBanks.end()) {
    const Ref<SceneObject> loaded = AssetFactory::Get().LoadAsset<SceneObject>(a_bankTemplateID);
    if (!loaded) return;  // not cached: the next call tries again
    known = m_soundBanks.emplace(a_bankTemplateID, ConfigureBank(loaded)).first;
  }
  MixerBank* bank = known->second ? known->second->Get<MixerBank>() : nullptr;
  const Ref<MixerGroup> group = bank ? bank->CreateGroup(a_group) : nullptr;
  if (!group) return;
  m_groupsToRemove.push_back(group);
  const auto duck = std::find_if(bank->ducked.begin(), bank->ducked.end(),
                                 [&](const MixerBank::Ducked& a_duck) { return a_duck.group == a_group; });
  if (duck != bank->ducked.end()) SoundMixer::Duck(a_group, duck->riseStart, duck->share);
}

Ref<SceneObject> AudioManager::ConfigureBank(const Ref<SceneObject>& a_bank) {
  MixerBank* bank = a_bank->Get<MixerBank>();
  if (!bank) return nullptr;
  bank->CreateBuses();
  for (const MixerBank::Bus& bus : bank->buses) {
    if (!bus.existedBefore) m_busesToRemove.push_back(bus.name);
  }
  return a_bank;
}

RoutineHandle AudioManager::PreloadSoundBanks(std::vector<int32_t> a_bankTemplateIDs) {
  return PreloadSoundBanks(nullptr, std::move(a_bankTemplateIDs));
}
RoutineHandle AudioManager::PreloadSoundBanks(std::function<void()> OnPreloadFinished,
                                              std::vector<int32_t> a_bankTemplateIDs) {
  return Start(PreloadSoundBanksCR(std::move(OnPreloadFinished), std::move(a_bankTemplateIDs)));
}
Routine AudioManager::PreloadSoundBanksCR(std::function<void()> OnPreloadFinished,
                                          std::vector<int32_t> a_bankTemplateIDs) {
  for (int32_t id : a_bankTemplateIDs) {
    if (m_soundBanks.contains(id)) continue;
    Ref<SceneObject> loaded;
    co_await Run(AssetCacher::Get().CacheAssetAsync(
        id, 1, [&loaded](EngineObject* a_object) { loaded = As<SceneObject>(a_object); }));
    if (loaded) m_soundBanks.emplace(id, ConfigureBank(loaded));
  }
  if (OnPreloadFinished) OnPreloadFinished();
}

void AudioManager::PurgeSoundBanks() {
  for (const Ref<MixerGroup>& group : m_groupsToRemove) SoundMixer::RemoveGroup(group);
  for (const std::string& bus : m_busesToRemove) SoundMixer::DeleteBus(bus);
  m_groupsToRemove.clear();
  m_busesToRemove.clear();
  m_soundBanks.clear();
}

// --- Music ---

void AudioManager::StartMusic(const std::string& a_playlistName, const std::string& a_playlistControllerName,
                              bool a_startPlaying) {
  PlaylistController* controller = a_playlistControllerName.empty()
                                       ? PlaylistController::Single()
                                       : PlaylistController::Find(a_playlistControllerName);
  if (!controller) return;
  const Ref<Playlist>& current = controller->Current();
  if (!a_playlistName.empty() && (!current || current->name != a_playlistName)) {
    Ref<Playlist> list = Playlist::Find(a_playlistName);
    if (!list) return;
    StopOtherMusic(controller);
    controller->ChangeList(std::move(list), true);
  } else if (a_startPlaying && controller->GetState() == PlaylistController::State::Stopped) {
    StopOtherMusic(controller);
    controller->PlayNext();
  }
}

// Stops the music of all other controllers, except if music was already started in this frame: such pieces play
// together.
void AudioManager::StopOtherMusic(const PlaylistController* a_controller) {
  if (std::exchange(m_musicFrame, Clock::Frame()) == Clock::Frame()) return;
  for (PlaylistController* controller : PlaylistController::All()) {
    if (controller != a_controller) controller->Stop();
  }
}

void AudioManager::StopMusic(const std::string& a_playlistControllerName) {
  if (a_playlistControllerName.empty()) {
    PlaylistController::StopAll();
  } else if (PlaylistController* controller = PlaylistController::Find(a_playlistControllerName)) {
    controller->Stop();
  }
}

void AudioManager::QueueSong(const std::string& a_songPath, bool a_loop) {
  PlaylistController* controller = PlaylistController::Single();
  if (!controller) return;
  controller->goesOn = true;
  const std::string name = AssetPath(a_songPath).FileNameWithoutExtension();
  for (const Ref<Playlist>& list : Playlist::All()) {
    for (Song& song : list->songs) {
      if (!song.clip || song.clip->Name() != name) continue;
      if (controller->Current() != list) controller->ChangeList(list, false);
      controller->Queue(name);
      song.loop = a_loop;
      return;
    }
  }
  const Ref<SoundClip> clip = AssetFactory::Get().LoadAsset<SoundClip>(a_songPath);
  if (!clip || !controller->Current()) return;
  controller->Current()->songs.push_back({clip, name, a_loop});
  controller->Queue(name);
}

// --- Sound settings of the player ---

bool AudioManager::MuteMusic() const {
  return SoundMixer::MusicMuted();
}
void AudioManager::SetMuteMusic(bool a_mute) {
  SoundSettings::SetMusicMuted(a_mute);
}
bool AudioManager::MuteSound() const {
  return SoundMixer::Muted();
}
void AudioManager::SetMuteSound(bool a_mute) {
  SoundSettings::SetMuted(a_mute);
}
float AudioManager::MusicVolume() const {
  return SoundMixer::MusicVolume();
}
void AudioManager::SetMusicVolume(float a_volume) {
  SoundSettings::SetMusicVolume(a_volume);
}
float AudioManager::SoundVolume() const {
  return SoundMixer::Volume();
}
void AudioManager::SetSoundVolume(float a_volume) {
  SoundSettings::SetVolume(a_volume);
}

void AudioManager::OnPaused(bool a_paused) {
  if (!a_paused) {
    SoundSettings::Restore();
    return;
  }
  // Save the current state first, so that Restore can return to it.
  if (!SoundSettings::Muted()) SoundSettings::SetMuted(MuteSound());
  if (!SoundSettings::MusicMuted()) SoundSettings::SetMusicMuted(MuteMusic());
  SoundMixer::MuteEverything();
}
void AudioManager::OnQuit() {
  SoundMixer::MuteEverything();
  MonoSingleton::OnQuit();
}

// --- Listener ---

static bool Has(const Ref<AudioSystemSettings>& a_settings, AudioManager::ListenerFlags a_flag) {
  return a_settings && (static_cast<int32_t>(a_settings->m_listenerMode) & static_cast<int32_t>(a_flag)) != 0;
}

SoundListener* AudioManager::Listener() {
  CreateListener(true);
  return m_listener.Get();
}

void AudioManager::CreateListener(bool a_attach) {
  if (m_listener) return;
  if (!Has(m_settings, ListenerFlags::MANAGE_LISTENER)) {
    m_listener = SoundListener::Current();
    return;
  }
  for (SoundListener* listener : Scenes::All<SoundListener>()) {
    if (listener->Enabled()) Destroy(listener);
  }
  SceneObject* object = SceneObject::New("Listener");
  m_listener = object->Add<SoundListener>();
  if (Has(m_settings, ListenerFlags::FIXED_ORIENTATION_LISTENER)) {
    object->Add<FixedOrientationListenerController>()->SetFixedOrientation(m_settings->m_fixedListenerOrientation);
  }
  if (a_attach) AttachListener(nullptr);
}

void AudioManager::AttachListener(SceneObject* a_parent) {
  CreateListener(false);
  if (!m_listener) return;
  if (!a_parent && !Has(m_settings, ListenerFlags::DONT_ATTACH_TO_CAMERA)) {
    const Camera* camera = Camera::Main();
    if (!camera && !Camera::All().empty()) camera = Camera::All().front();
    if (camera) a_parent = &camera->Owner();
  }
  SceneObject& listener = m_listener->Owner();
  listener.SetPosition(a_parent ? a_parent->Position() : Vector3::Zero);
  listener.SetParent(a_parent, Keep::World);
}

bool AudioManager::LogAllSoundEvents() const {
  return m_settings && m_settings->m_logAllSoundEvents;
}

Component* AudioManager::GetButtonEventHandler(const SceneObject* a_obj) {
  return a_obj ? a_obj->Get<ClickSound>() : nullptr;
}
void AudioManager::EnableButtonEventHandler(const SceneObject* a_obj, bool a_enable) {
  if (Component* handler = GetButtonEventHandler(a_obj)) handler->SetEnabled(a_enable);
}

}  // namespace qorv
