#include "engine/sound/SoundMixer.h"

#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "engine/routines/Operation.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/sound/MixerBank.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundComponents.h"
#include "engine/sound/SoundStream.h"
#include "foundation/files/Files.h"
#include "foundation/types/Describe.h"
#include "tests/support/LogLines.h"

namespace qorv {

class Caller : public Component {
  QORV_TYPE(Caller, Component)
 public:
  double ended = 0;
  Routine WaitCR(Ref<Operation> a_sound) {
    co_await Done(a_sound);
    ended = Clock::Real();
  }
};
QORV_DESCRIBE(Caller) {}

namespace {

MixerGroupData Group(const char* a_name, float a_seconds) {
  return {.name = a_name, .variations = {{.clip = SoundClip::Silence(a_seconds, a_name)}}};
}

struct SoundMixerTest : testing::Test {
  TestClock clock;
  SceneObject* object = SceneObject::New("Tower");
  Caller* caller = object->Add<Caller>();

  SoundMixerTest() { SoundMixer::AddGroup(Group("Voice", 1.5f)); }

  // Returns the seconds until a routine that waits for the sound resumes.
  double Listen(const Ref<Operation>& a_sound) {
    const double start = Clock::Real();
    caller->Start(caller->WaitCR(a_sound));
    for (int i = 0; i < 80 && caller->ended == 0; ++i) TestClock::Frames(1);
    return caller->ended - start;
  }
};

TEST_F(SoundMixerTest, EndsSoundsWithoutDevice) {
  EXPECT_EQ(Listen(SoundMixer::PlayAndWait("Voice", {.follow = object})), 1.5);
}

TEST_F(SoundMixerTest, FinishesOperationOfStoppedSound) {
  const Ref<Operation> sound = SoundMixer::PlayAndWait("Voice", {.follow = object});
  TestClock::Frames(8);
  EXPECT_FALSE(sound->Done());
  SoundMixer::StopGroupOn(SceneObject::New("Other"), "Voice");
  EXPECT_FALSE(sound->Done());
  SoundMixer::StopGroupOn(object, "Voice");
  EXPECT_TRUE(sound->Done());
}

TEST_F(SoundMixerTest, AppliesPitchDelayFadeAndPauseToLength) {
  EXPECT_EQ(Listen(SoundMixer::PlayAndWait("Voice", {.pitch = 0.5f, .delay = 0.25f})), 3.25);
  caller->ended = 0;
  const Ref<Operation> faded = SoundMixer::PlayAndWait("Voice");
  SoundMixer::StopGroup("Voice", 0.5f);
  EXPECT_EQ(Listen(faded), 0.5);

  const Ref<Operation> paused = SoundMixer::PlayAndWait("Voice");
  TestClock::Frames(4);
  SoundMixer::Pause();
  TestClock::Frames(40);
  SoundMixer::Resume();
  caller->ended = 0;
  EXPECT_EQ(Listen(paused), 1);
}

// A pitched sound is resampled as a whole, so its memory grows with its length.
TEST_F(SoundMixerTest, LimitsLengthOfPitchedSounds) {
  const Ref<Operation> slow = SoundMixer::PlayAndWait("Voice", {.pitch = 0.0001f});
  TestClock::Frames(1, 149);
  EXPECT_FALSE(slow->Done());
  TestClock::Frames(2, 1);
  EXPECT_TRUE(slow->Done());
  const Ref<Operation> fast = SoundMixer::PlayAndWait("Voice", {.pitch = 1e9f});
  TestClock::Frames(1, 0.01f);
  EXPECT_FALSE(fast->Done());
  TestClock::Frames(2, 0.01f);
  EXPECT_TRUE(fast->Done());
  const Ref<Operation> none = SoundMixer::PlayAndWait("Voice", {.pitch = 0});
  TestClock::Frames(1);
  EXPECT_TRUE(none->Done());
}

TEST_F(SoundMixerTest, FinishesUnknownSoundsImmediately) {
  EXPECT_TRUE(SoundMixer::PlayAndWait("NoSuchGroup")->Done());
  SoundMixer::AddGroup({.name = "Empty"});
  EXPECT_TRUE(SoundMixer::PlayAndWait("Empty")->Done());
  SoundMixer::SetReady(false);
  EXPECT_TRUE(SoundMixer::PlayAndWait("Voice")->Done());
  SoundMixer::StopGroup("NoSuchGroup");
  SoundMixer::FireEvent("NoSuchEvent", {});
  SoundMixer::SetBusVolume("NoSuchBus", 1);
  EXPECT_FALSE(SoundMixer::SetNumber("NoSuchNumber", 1));
  EXPECT_EQ(SoundMixer::CallLog().front(), "play NoSuchGroup");
}

TEST_F(SoundMixerTest, LoopsUntilGroupIsRemoved) {
  MixerGroupData data = Group("Wind", 1);
  data.loops = true;
  const Ref<MixerGroup> wind = SoundMixer::AddGroup(data);
  const Ref<Operation> sound = SoundMixer::PlayAndWait("Wind");
  TestClock::Frames(100);
  EXPECT_TRUE(SoundMixer::IsPlaying("Wind"));
  SoundMixer::RemoveGroup(wind);
  EXPECT_TRUE(sound->Done());
  EXPECT_FALSE(SoundMixer::FindGroup("Wind"));
}

TEST_F(SoundMixerTest, LimitsSimultaneousSounds) {
  SoundMixer::Play("Voice");
  EXPECT_TRUE(SoundMixer::PlayAndWait("Voice")->Done()) << "the same twice is only louder; who waits for it goes on";
  TestClock::Frames(1, 0.05f);
  EXPECT_FALSE(SoundMixer::PlayAndWait("Voice")->Done());
  EXPECT_TRUE(SoundMixer::PlayAndWait("Voice", {.delay = 0.04f})->Done()) << "the third";
  EXPECT_FALSE(SoundMixer::PlayAndWait("Voice", {.delay = 0.2f})->Done());
}

TEST_F(SoundMixerTest, DucksMusicWhileGroupPlays) {
  SoundMixer::Duck("Voice", 0.5f, 0.2f);
  EXPECT_EQ(SoundMixer::DuckedShare(), 1);
  SoundMixer::Play("Voice");
  TestClock::Frames(6);
  EXPECT_EQ(SoundMixer::DuckedShare(), 0.2f);
  TestClock::Frames(3);
  EXPECT_NEAR(SoundMixer::DuckedShare(), 0.6f, 0.001f);
  TestClock::Frames(3);
  EXPECT_EQ(SoundMixer::DuckedShare(), 1);

  MixerGroupData siren = Group("Siren", 0.5f);
  siren.loops = true;
  SoundMixer::AddGroup(siren);
  SoundMixer::Duck("Siren", 0.5f, 0.2f);
  SoundMixer::Play("Siren");
  TestClock::Frames(20);
  EXPECT_EQ(SoundMixer::DuckedShare(), 0.2f) << "as long as it goes on";
}

TEST_F(SoundMixerTest, DucksMusicOnlyForAudibleSounds) {
  SoundMixer::Duck("Voice", 0.5f, 0);
  SoundMixer::Play("Voice");
  EXPECT_EQ(SoundMixer::DuckedShare(), 0);
  SoundMixer::SetMuted(true);
  EXPECT_EQ(SoundMixer::DuckedShare(), 1);
  SoundMixer::SetMuted(false);
  SoundMixer::SetVolume(0);
  EXPECT_EQ(SoundMixer::DuckedShare(), 1);
  SoundMixer::SetVolume(1);

  SoundMixer::StopGroup("Voice", 0.5f);
  TestClock::Frames(2);
  EXPECT_FLOAT_EQ(SoundMixer::DuckedShare(), 0.5f) << "the music returns while the sound fades out";
}

TEST_F(SoundMixerTest, StoresAndRestoresSettings) {
  EXPECT_FALSE(SoundSettings::Muted());
  SoundSettings::SetMusicVolume(0.25f);
  SoundSettings::SetMuted(false);
  SoundMixer::MuteEverything();
  EXPECT_TRUE(SoundMixer::Muted());
  EXPECT_FALSE(*SoundSettings::Muted()) << "muting for a while is no choice";
  SoundSettings::Restore();
  EXPECT_FALSE(SoundMixer::Muted());
  EXPECT_FALSE(SoundMixer::MusicMuted());
  EXPECT_EQ(SoundMixer::MusicVolume(), 0.25f);
  EXPECT_EQ(SoundMixer::Volume(), 1);
}

TEST_F(SoundMixerTest, BankAddsAndRemovesItsGroups) {
  Ref<SceneObject> source = SceneObject::NewTemplate("Bank");
  auto* bank = source->Add<MixerBank>();
  bank->groups = {Group("Horn", 1), Group("Drum", 1)};
  bank->buses = {{.name = "Battle", .volume = 0.5f}};
  SoundMixer::AddBus("Battle", 1);
  bank->CreateBuses();
  EXPECT_TRUE(bank->buses[0].existedBefore);
  EXPECT_FALSE(SoundMixer::FindGroup("Horn")) << "a template's groups are made one by one";
  EXPECT_TRUE(bank->CreateGroup("Horn"));
  EXPECT_FALSE(bank->CreateGroup("Flute"));
  EXPECT_FALSE(SoundMixer::FindGroup("Drum"));

  source->Enter();
  EXPECT_TRUE(SoundMixer::FindGroup("Drum"));
  source->SetActive(false);
  EXPECT_FALSE(SoundMixer::FindGroup("Drum"));
  EXPECT_TRUE(SoundMixer::FindGroup("Voice"));
}

TEST_F(SoundMixerTest, EventSoundPlaysOnItsEvent) {
  auto* heard = object->Add<EventSound>();
  heard->event = "SND_CIN_Start";
  heard->group = "Voice";
  SoundMixer::FireEvent("SND_CIN_Start", {});
  EXPECT_FALSE(SoundMixer::IsPlaying("Voice")) << "nobody made that event";
  SoundMixer::CreateEvent("SND_CIN_Start");
  SoundMixer::FireEvent("SND_CIN_Start", {});
  EXPECT_TRUE(SoundMixer::IsPlaying("Voice"));
}

TEST_F(SoundMixerTest, EventMusicIsNotLoweredForSilentSpeech) {
  auto* music = object->Add<EventMusic>();
  music->event = "SND_CIN_Start";
  music->volume = 0.35f;
  SoundMixer::CreateEvent("SND_CIN_Start");
  SoundMixer::SetMuted(true);
  SoundMixer::FireEvent("SND_CIN_Start", {});
  EXPECT_EQ(SoundMixer::CallLog().back(), "fire SND_CIN_Start");
  SoundMixer::SetMuted(false);
  SoundMixer::FireEvent("SND_CIN_Start", {});
  EXPECT_EQ(SoundMixer::CallLog().back(), "fade music");
}

TEST_F(SoundMixerTest, ClickSoundIgnoresTapsWithoutEffect) {
  auto* sound = object->Add<ClickSound>();
  sound->press = "Press";
  sound->group = "Tap";
  auto* button = object->Add<Button>();
  // Returns the number of sounds that a tap plays.
  const auto tap = [&] {
    const size_t before = SoundMixer::CallLog().size();
    PointerData data;
    sound->OnPointerDown(data);
    sound->OnPointerClick(data);
    return SoundMixer::CallLog().size() - before;
  };
  EXPECT_EQ(tap(), 2u);
  button->SetInteractive(false);
  EXPECT_EQ(tap(), 0u);
  button->onRefused.Add(caller, [] {});  // explains why
  EXPECT_EQ(tap(), 2u);

  object->Add<FadeGroup>()->SetInteractive(false);
  EXPECT_EQ(tap(), 0u) << "does not explain it now";
  button->SetInteractive(true);
  EXPECT_EQ(tap(), 0u);
  DestroyNow(button);
  EXPECT_EQ(tap(), 2u) << "not all clickable objects are controls";
}

struct PlaylistsTest : SoundMixerTest {
  PlaylistController* controller = SceneObject::New("Music")->Add<PlaylistController>();
  std::vector<std::string> ended;

  PlaylistsTest() {
    auto song = [](const char* a_name, float a_seconds) {
      return Song{SoundClip::Silence(a_seconds, std::string("clip") + a_name), a_name};
    };
    Playlist::Add("Town", {song("A", 1), song("B", 0.5f), song("C", 1)});
    Playlist::Add("Battle", {song("D", 1)});
    controller->OnSongEnded.Add(controller, [this](const std::string& a_name) { ended.push_back(a_name); });
  }
  std::string Now() const { return controller->CurrentSong() ? controller->CurrentSong()->name : ""; }
};

TEST_F(PlaylistsTest, PlaysSongsInOrderAndRepeats) {
  controller->ChangeList(Playlist::Find("Town"), true);
  EXPECT_EQ(PlaylistController::Single(), controller);
  EXPECT_EQ(Now(), "A");
  TestClock::Frames(8);
  EXPECT_EQ(Now(), "B");
  TestClock::Frames(12);
  EXPECT_EQ(Now(), "A");
  EXPECT_EQ(ended, (std::vector<std::string>{"A", "B", "C"}));

  controller->ChangeList(Playlist::Find("Battle"), false);
  EXPECT_EQ(controller->GetState(), PlaylistController::State::Playing) << "the old song plays on";
  TestClock::Frames(8);
  EXPECT_EQ(Now(), "D");
}

TEST_F(PlaylistsTest, PlaysQueuedSongNext) {
  controller->goesOn = false;
  controller->ChangeList(Playlist::Find("Town"), true);
  controller->Queue("clipC");
  Playlist::Find("Town")->songs[2].loop = true;  // set after the song was queued
  TestClock::Frames(8);
  EXPECT_EQ(Now(), "C");
  TestClock::Frames(80);
  EXPECT_EQ(Now(), "C");
  EXPECT_EQ(ended, std::vector<std::string>{"A"});
  Playlist::Find("Town")->songs[2].loop = false;
  TestClock::Frames(8);
  EXPECT_EQ(controller->GetState(), PlaylistController::State::Stopped);
}

TEST_F(PlaylistsTest, AllowsListChangeInOnSongEnded) {
  controller->OnSongEnded.Add(controller,
                              [this](const std::string&) { controller->ChangeList(Playlist::Find("Battle"), true); });
  controller->ChangeList(Playlist::Find("Town"), true);
  TestClock::Frames(8);
  EXPECT_EQ(Now(), "D");
  PlaylistController::PauseAll();
  TestClock::Frames(80);
  PlaylistController::ResumeAll();
  EXPECT_EQ(ended.size(), 1u);
  PlaylistController::StopAll();
  EXPECT_EQ(Now(), "");
}

TEST_F(PlaylistsTest, FadesOutBeforeNextSong) {
  controller->goesOn = false;
  controller->ChangeList(Playlist::Find("Town"), true);
  TestClock::Frames(2);
  controller->ChangeList(Playlist::Find("Battle"), true);
  EXPECT_EQ(Now(), "D");
  TestClock::Frames(11);
  EXPECT_TRUE(ended.empty()) << "D lasts a second, from half a second on";
  TestClock::Frames(1);
  EXPECT_EQ(ended, std::vector<std::string>{"D"});
}

// Creates a silent 8-bit WAV file.
std::string Wav(uint32_t a_frames, uint32_t a_rate = 22050, uint32_t a_channels = 1) {
  auto number = [](uint32_t a_value, int a_bytes) {
    std::string bytes;
    for (int i = 0; i < a_bytes; ++i) bytes += static_cast<char>(a_value >> (8 * i));
    return bytes;
  };
  const std::string format =
      number(1, 2) + number(a_channels, 2) + number(a_rate, 4) + number(a_rate, 4) + number(1, 2) + number(8, 2);
  const std::string body =
      "WAVEfmt " + number(16, 4) + format + "data" + number(a_frames, 4) + std::string(a_frames, '\x80');
  return "RIFF" + number(static_cast<uint32_t>(body.size()), 4) + body;
}

TEST(SoundClip, DecodesOnlyValidFiles) {
  const Ref<SoundClip> clip = SoundClip::Decode(Wav(11025), "Half");
  ASSERT_TRUE(clip);
  EXPECT_NEAR(clip->Length(), 0.5f, 0.001f);

  const Ref<SoundClip> tone = SoundClip::Decode(Files::Read("tests/engine/sound/Tone.ogg"));
  ASSERT_TRUE(tone);
  EXPECT_NEAR(tone->Length(), 0.25f, 0.001f);
  EXPECT_GT(std::ranges::max(tone->Samples()), 8000);

  LogLines log;
  EXPECT_FALSE(SoundClip::Decode("RIFFno sound at all"));
  EXPECT_FALSE(SoundClip::Decode("OggS" + std::string(100, '\0')));
  EXPECT_FALSE(SoundClip::Decode(""));
  EXPECT_FALSE(SoundClip::Decode(Wav(400, 1))) << "120 MB at our rate";
  EXPECT_FALSE(SoundClip::Decode(Wav(100, 22050, 0)));
  EXPECT_FALSE(SoundClip::Decode(Wav(0)));
  EXPECT_FALSE(SoundClip::Decode(Wav(4000 * 60 * 60, 4000))) << "an hour";
  EXPECT_EQ(log.Count("cannot be played"), 7u);
}

TEST(SoundClip, DecodeLaterKnowsLengthImmediately) {
  const std::string file = Files::Read("tests/engine/sound/Tone.ogg");
  const Ref<SoundClip> whole = SoundClip::Decode(file);
  const Ref<SoundClip> later = SoundClip::DecodeLater(file, "Tone");
  ASSERT_TRUE(later);
  EXPECT_EQ(later->Length(), whole->Length());
  EXPECT_EQ(later->Samples(), whole->Samples());
  EXPECT_NEAR(SoundClip::DecodeLater(Wav(11025), "")->Length(), 0.5f, 0.001f);
  EXPECT_FALSE(SoundClip::DecodeLater("OggS" + std::string(100, '\0'), ""));
}

TEST(SoundClip, DecodesLongSoundsWhilePlaying) {
  const Ref<SoundClip> song = SoundClip::Decode(Wav(22050 * 11));
  ASSERT_TRUE(song);
  EXPECT_NEAR(song->Length(), 11, 0.001f);
  EXPECT_TRUE(song->Samples().empty());
  EXPECT_LT(song->MemoryUsed(), 300'000u);

  // The result must not depend on the number of frames per call, and must be the same after Rewind.
  const std::string file = Files::Read("tests/engine/sound/Tone.ogg");
  const std::vector<int16_t> whole = SoundClip::Decode(file)->Samples();
  std::string fault;
  const std::unique_ptr<SoundStream> stream = SoundStream::Open(file, fault);
  for (const size_t part : {1000u, 333u}) {
    std::vector<int16_t> heard(whole.size() + 2 * part);
    size_t at = 0;
    for (size_t read = part; read == part; at += read) read = stream->Read(heard.data() + 2 * at, part);
    heard.resize(2 * at);
    EXPECT_EQ(heard, whole);
    stream->Rewind();
  }
}

}  // namespace
}  // namespace qorv
