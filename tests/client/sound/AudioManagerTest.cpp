#include "client/sound/AudioManager.h"

#include <gmock/gmock.h>

#include "client/sound/AmbientSoundEmitter.h"
#include "client/sound/AnimationEventSoundBehavior.h"
#include "client/sound/PlaylistShuffler.h"
#include "client/sound/QorvAudioManager.h"
#include "client/sound/SoundBehaviours.h"
#include "engine/content/Content.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/ScrollView.h"
#include "engine/sound/MixerBank.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundMixer.h"
#include "foundation/math/Chance.h"
#include "tests/client/TestView.h"
#include "tests/engine/content/ContentFiles.h"
#include "tests/support/LogLines.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

MixerGroupData Group(const std::string& a_name, float a_seconds = 1, float a_pitch = 1) {
  return {.name = a_name, .variations = {{.clip = SoundClip::Silence(a_seconds, a_name), .pitch = a_pitch}}};
}

template <class T, class V>
void Set(T* a_object, const char* a_field, V a_value) {
  T::StaticType().FindField(a_field)->Set(a_object, Value(std::move(a_value)));
}

struct AudioManagerTest : testing::Test {
  TestClock clock;
  ContentFiles content;
  SceneObject* object = SceneObject::New("Tower");
  AudioManager& audio = AudioManager::Get();
  size_t heard = 0;

  AudioManagerTest() {
    for (const char* name : {"A", "B", "C"}) SoundMixer::AddGroup(Group(name));
  }
  // Returns the calls of SoundMixer since the last call of this function.
  std::vector<std::string> Asked() {
    const std::vector<std::string>& all = SoundMixer::CallLog();
    std::vector<std::string> result(all.begin() + static_cast<ptrdiff_t>(heard), all.end());
    heard = all.size();
    return result;
  }
};

TEST_F(AudioManagerTest, PlaysEarlySoundsWhenSceneIsReady) {
  for (const char* name : {"A", "B", "C"}) audio.Play(object, name);
  audio.Stop(object, "B", 0);
  EXPECT_THAT(Asked(), IsEmpty());
  TestClock::Frames(1);
  EXPECT_THAT(Asked(), ElementsAre("play A", "play C"));
}

TEST_F(AudioManagerTest, CallsFinishedCallbackEvenWithoutSound) {
  TestClock::Frames(1);
  std::vector<std::string> told;
  const auto tell = [&](SceneObject* a_object, const std::string& a_group) {
    told.push_back((a_object ? a_object->Name() : "none") + " " + a_group);
  };
  audio.Play(object, "", 0, 1, std::nullopt, tell);
  audio.Play(static_cast<SceneObject*>(nullptr), "A", 0, 1, std::nullopt, tell);
  EXPECT_THAT(told, ElementsAre("Tower ", "none A"));
  audio.Play(object, "A", 0, 1, std::nullopt, tell);
  TestClock::Frames(6);
  EXPECT_EQ(told.size(), 2u);
  TestClock::Frames(4);
  EXPECT_EQ(told.back(), "Tower A");
}

TEST_F(AudioManagerTest, StopsSoundOfSameFrameWithoutFading) {
  TestClock::Frames(1);
  audio.Play(object, "A");
  audio.Stop(object, "A", 1);
  EXPECT_FALSE(SoundMixer::IsPlaying("A"));
  audio.Play(object, "A");
  TestClock::Frames(1);
  audio.Stop(object, "A", 0.5f);
  EXPECT_TRUE(SoundMixer::IsPlaying("A"));
}

TEST_F(AudioManagerTest, LoadsBanksOnDemandUntilNextScene) {
  TestClock::Frames(1);
  const Ref<SceneObject> tree = SceneObject::NewTemplate("Bank");
  MixerBank* bank = tree->Add<MixerBank>();
  bank->groups = {Group("Door", 3, -1.5f), Group("Still", 3, 0)};
  bank->buses = {{.name = "Safe"}};
  bank->ducked = {{.group = "Door", .riseStart = 0.5f, .share = 0.2f}};
  Content::Add("Bank", 77, tree);
  EXPECT_EQ(audio.GetClipLength("Door", 77), 2);
  EXPECT_EQ(audio.GetClipLength("Still", 77), 0);
  EXPECT_EQ(audio.GetClipLength("Nobody", 77), 0);
  EXPECT_TRUE(SoundMixer::HasBus("Safe"));
  audio.Play("Door", 77);
  EXPECT_FLOAT_EQ(SoundMixer::DuckedShare(), 0.2f);
  Scenes::Loaded.Raise("Next");
  EXPECT_FALSE(SoundMixer::HasBus("Safe"));
  EXPECT_FALSE(SoundMixer::FindGroup("Door"));
}

TEST_F(AudioManagerTest, PreloadsBanks) {
  content.Write(
      {{"resources/Bank.tree", R"({"id": 78, "parts": [{"type": "MixerBank", "buses": [{"name": "Safe"}]}]})"}});
  TestClock::Frames(1);
  int told = 0;
  audio.PreloadSoundBanks([&] { ++told; }, {});
  EXPECT_EQ(told, 1);
  audio.PreloadSoundBanks([&] { ++told; }, {78, 79});
  TestClock::Frames(10);
  EXPECT_EQ(told, 2);
  EXPECT_TRUE(SoundMixer::HasBus("Safe"));
}

TEST(AudioManager, RestoresMutedMusicAtStart) {
  const TestClock clock;
  const ContentFiles content;
  SoundSettings::SetMusicMuted(true);
  SoundMixer::SetMusicMuted(false);  // the state at the start of a new process
  EXPECT_TRUE(AudioManager::Get().MuteMusic());
}

TEST_F(AudioManagerTest, RestoresSoundSettingsAfterPause) {
  TestClock::Frames(1);
  audio.SetMuteMusic(true);
  audio.SetSoundVolume(0.5f);
  audio.OnPaused(true);
  EXPECT_TRUE(audio.MuteSound());
  audio.OnPaused(false);
  EXPECT_FALSE(audio.MuteSound());
  EXPECT_TRUE(audio.MuteMusic());
  EXPECT_EQ(audio.SoundVolume(), 0.5f);
}

TEST_F(AudioManagerTest, AnimationEventsPlayAndStopSounds) {
  auto* sounds = object->Add<AnimationEventSoundBehavior>();
  AnimationEventSoundBehavior::EventSound open;
  open.m_eventName = "Open";
  open.m_globalSoundsToPlay = {New<GlobalSoundGroup>("A")};
  AnimationEventSoundBehavior::EventSound other = open;
  other.m_eventName = "OPEN";
  other.m_globalSoundsToPlay = {New<GlobalSoundGroup>("B")};
  other.m_soundsToStop = {{New<GenericSoundGroup>("C"), 1}};
  AnimationEventSoundBehavior::EventSound elsewhere = open;
  elsewhere.m_animationContext = "Shop";
  Set(sounds, "m_eventSounds", std::vector{open, other, elsewhere});
  TestClock::Frames(2);
  sounds->TriggerAudioEvent("open");
  EXPECT_THAT(Asked(), ElementsAre("play A", "play B", "stop C"));
  sounds->SetActiveContext("shop");
  sounds->SetMuteSounds(true);
  Asked();
  sounds->TriggerAudioEvent("Open");
  EXPECT_THAT(Asked(), ElementsAre("stop C"));
}

TEST_F(AudioManagerTest, PlaysSoundOneFrameAfterObjectIsShown) {
  const Ref<SceneObject> tree = SceneObject::NewTemplate("Dust");
  Set(tree->Add<PlaySoundOnEnable>(), "m_sound", New<SpecificSoundGroup>("A", 0));
  TestClock::Frames(1);
  SceneObject* dust = SceneObject::Clone(*tree);
  dust->SetActive(false);
  TestClock::Frames(2);
  EXPECT_THAT(Asked(), IsEmpty()) << "it was gone before";
  dust->SetActive(true);
  TestClock::Frames(2);
  EXPECT_THAT(Asked(), ElementsAre("play A"));
}

TEST_F(AudioManagerTest, StartingMusicStopsOtherControllers) {
  std::map<std::string, PlaylistController*> controllers;
  for (const char* name : {"Town", "Battle", "Tension"}) {
    Playlist::Add(name, {{SoundClip::Silence(10, name), name}});
    controllers[name] = SceneObject::New(name)->Add<PlaylistController>();
  }
  const auto playing = [&] {
    std::string names;
    for (const auto& [name, controller] : controllers) names += controller->CurrentSong() ? name + " " : "";
    return names;
  };
  TestClock::Frames(1);
  audio.StartMusic("Town", "Town", true);
  TestClock::Frames(1);
  audio.StartMusic("Battle", "Battle", true);
  audio.StartMusic("Tension", "Tension", true);
  EXPECT_EQ(playing(), "Battle Tension ");
  TestClock::Frames(1);
  audio.StartMusic("Battle", "Battle", true);
  EXPECT_EQ(playing(), "Battle Tension ") << "it plays already";
  audio.StartMusic("Town", "Town", true);
  EXPECT_EQ(playing(), "Town ");
  audio.StopMusic("");
  EXPECT_EQ(playing(), "");
}

TEST_F(AudioManagerTest, ShufflerPlaysEachPlaylistOncePerRound) {
  Chance::Seed(1);
  auto* controller = SceneObject::New("Music")->Add<PlaylistController>();
  const std::vector<std::string> names{"X", "Y", "Z"};
  for (const std::string& name : names) Playlist::Add(name, {{SoundClip::Silence(1, name), name}});
  const Ref<SceneObject> tree = SceneObject::NewTemplate("Shuffler");
  Set(tree->Add<PlaylistShuffler>(), "m_playlists", names);
  PlaylistShuffler* shuffler = SceneObject::Clone(*tree)->Get<PlaylistShuffler>();
  TestClock::Frames(1);
  shuffler->ShuffleToNextPlaylist();
  std::string last;
  for (int round = 0; round < 10; ++round) {
    std::vector<std::string> played;
    for (size_t i = 0; i < names.size(); ++i) {
      played.push_back(controller->Current()->name);
      EXPECT_NE(played.back(), last);
      last = played.back();
      TestClock::Frames(8);  // the only song of the playlist ends
    }
    EXPECT_THAT(played, testing::UnorderedElementsAreArray(names));
  }
}

TEST_F(AudioManagerTest, EmitterPlaysSoundsAtIntervals) {
  const Ref<SceneObject> tree = SceneObject::NewTemplate("Yard");
  auto* emitter = tree->Add<AmbientSoundEmitter>();
  Set(emitter, "m_ambientSound", New<SpecificSoundGroup>("C", 0));
  Set(emitter, "m_oneOffSounds", std::vector{New<SpecificSoundGroup>("A", 0), New<SpecificSoundGroup>("B", 0)});
  TestClock::Frames(1);
  SceneObject* yard = SceneObject::Clone(*tree);
  EXPECT_THAT(Asked(), ElementsAre("play C"));
  TestClock::Frames(320);  // 40 seconds, with intervals of 2 to 10 seconds
  const std::vector<std::string> asked = Asked();
  ASSERT_GE(asked.size(), 4u);
  EXPECT_LE(asked.size(), 20u);
  for (size_t i = 0; i < asked.size(); ++i) EXPECT_EQ(asked[i], i % 2 == 0 ? "play A" : "play B");
  yard->SetActive(false);
  EXPECT_THAT(Asked(), ElementsAre(asked.size() % 2 == 0 ? "stop B" : "stop A", "stop C"));
}

TEST(QorvAudioManager, HighPassDependsOnCameraDistance) {
  TestView view;
  SceneObject::New("Audio")->Add<QorvAudioManager>();
  for (const auto& [distance, hertz] : {std::pair(150.0f, 10.0f), {525.0f, 505.0f}, {900.0f, 1000.0f}}) {
    view.camera->Loc().m_dist = distance;
    view.Frames(1);
    for (const char* name : {"BigWeaponHighPass", "TowersAffectedHighPass", "UnitsAffectedHighPass"}) {
      EXPECT_NEAR(SoundMixer::GetNumber(name), hertz, 0.01f);
    }
  }
}

TEST(SoundCheck, ReportsMissingSounds) {
  const ContentFiles content{
      {"resources/Audio/Sounds.tree", R"({"parts": [{"type": "MixerBank", "groups": [{"name": "UI_Tap"}]}]})"},
      {"resources/Door.tree", R"({"parts": [
           {"type": "PlaySoundOnEnable", "m_sound": {"m_soundGroup": "UI_Tap"}},
           {"type": "AnimationEventSoundBehavior", "m_eventSounds": [
             {"m_eventName": "Open", "m_globalSoundsToPlay": [{"m_soundGroup": "UI_Tpa"}]}]}]})"}};
  LogLines log;
  EXPECT_FALSE(Content::CheckAll());
  EXPECT_EQ(log.Count("there is no sound"), 1u);
  EXPECT_EQ(log.Count("there is no sound UI_Tpa"), 1u) << log.Text();
}

}  // namespace
}  // namespace qorv
