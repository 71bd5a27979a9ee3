#include "engine/sound/SoundMixer.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/frame/FrameLoop.h"
#include "engine/routines/Operation.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/SoundComponents.h"
#include "engine/sound/SoundDevice.h"
#include "engine/sound/Voice.h"
#include "engine/storage/Preferences.h"
#include "foundation/math/Chance.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(SoundVariation) {
  type.Namespace("Engine");
  QORV_FIELDS(clip, pitch, volume, weight);
}
QORV_DESCRIBE_STRUCT(MixerGroupData) {
  type.Namespace("Engine");
  QORV_FIELDS(name, variations, volume, bus, loops, reach);
}
QORV_DESCRIBE(MixerGroup) {
  type.Namespace("Engine");
}

namespace {

struct Playing {
  Ref<MixerGroup> group;
  Ref<SoundClip> clip;
  double start = 0;  // as Clock::Real
  Ref<SceneObject> follow;
  Vector3 place;  // the last position of `follow`
  float volume = 1;
  Voice voice;
  Ref<Operation> done;
};

struct Ducking {
  float riseStart = 1;
  float share = 1;
};

struct HighPass {
  std::string number;
  std::string bus;
  float hertz = 0;
};

struct State {
  bool ready = true;
  std::vector<Ref<MixerGroup>> groups;
  std::vector<Playing> playing;
  std::map<std::string, float, std::less<>> buses;
  std::map<std::string, Ducking, std::less<>> ducks;
  std::vector<std::string> events;
  std::vector<HighPass> highPasses{{"BigWeaponHighPass", "BigWeapon"},
                                   {"TowersAffectedHighPass", "TowersAffected"},
                                   {"UnitsAffectedHighPass", "UnitsAffected"}};
  std::vector<std::string> calls;
  float volume = 1;
  float musicVolume = 1;
  bool muted = false;
  bool musicMuted = false;
  bool paused = false;
};

void Step();

State& The() {
  static State state;
  // Runs before the routines, which may wait for sounds to end.
  [[maybe_unused]] static const bool registered = FrameLoop::Register(FrameLoop::Phase::Pointers, &Step, -100);
  return state;
}

struct Loudness {
  float left = 1;
  float right = 1;
};

Loudness LoudnessOf(const Playing& a_playing) {
  const float reach = a_playing.group->Data().reach;
  const SoundListener* listener = reach > 0 && a_playing.follow.Identity() ? SoundListener::Current() : nullptr;
  if (!listener) return {};
  const Vector3 way = listener->Owner().DirectionToLocal(a_playing.place - listener->Owner().Position());
  const float distance = way.Magnitude();
  const float near = std::clamp(1 - distance / reach, 0.0f, 1.0f);
  // At most 0.7, so that both ears hear some of the sound.
  const float side = distance > 0 ? way.x / distance * 0.7f : 0;
  return {near * std::min(1 - side, 1.0f), near * std::min(1 + side, 1.0f)};
}

bool IsAudible(const Playing& a_playing) {
  const Loudness loudness = LoudnessOf(a_playing);
  return loudness.left > 0 || loudness.right > 0;
}

void Update(Playing& a_playing) {
  State& state = The();
  if (a_playing.follow) a_playing.place = a_playing.follow->Position();
  const MixerGroupData& data = a_playing.group->Data();
  const auto bus = state.buses.find(data.bus);
  const float volume = state.muted ? 0 : state.volume * a_playing.volume * (bus != state.buses.end() ? bus->second : 1);
  const auto highPass = std::ranges::find(state.highPasses, data.bus, &HighPass::bus);
  const Loudness loudness = LoudnessOf(a_playing);
  a_playing.voice.Update(volume * loudness.left, volume * loudness.right,
                         highPass != state.highPasses.end() ? highPass->hertz : 0);
}

void Step() {
  State& state = The();
  for (Playing& playing : state.playing) Update(playing);
  std::erase_if(state.playing, [](Playing& a_playing) {
    if (!a_playing.voice.Ended()) return false;
    if (a_playing.done) a_playing.done->Finish();
    return true;
  });
  SoundDevice::FreeEnded();
}

// Limits sounds that start almost simultaneously: two audible ones per group, and one per clip.
bool IsCrowded(const Ref<MixerGroup>& a_group, const SoundVariation& a_variation, double a_start) {
  constexpr double c_moment = 0.1;
  constexpr double c_echo = 0.03;  // seconds from which on two identical sounds are heard separately
  constexpr int c_atOnce = 2;
  const bool isDouble = std::ranges::any_of(The().playing, [&](const Playing& a_playing) {
    return a_playing.clip == a_variation.clip && std::abs(a_playing.start - a_start) < c_echo && IsAudible(a_playing);
  });
  if (isDouble) return true;
  return std::ranges::count_if(The().playing, [&](const Playing& a_playing) {
           return a_playing.group == a_group && std::abs(a_playing.start - a_start) < c_moment && IsAudible(a_playing);
         }) >= c_atOnce;
}

const SoundVariation* Draw(const MixerGroupData& a_data) {
  int all = 0;
  for (const SoundVariation& variation : a_data.variations) all += std::max(variation.weight, 0);
  if (all == 0) return nullptr;
  int drawn = Chance::Integer(1, all + 1);
  for (const SoundVariation& variation : a_data.variations) {
    drawn -= std::max(variation.weight, 0);
    if (drawn <= 0) return &variation;
  }
  return nullptr;
}

bool Start(std::string_view a_group, const SoundPlay& a_how, Ref<Operation> a_done) {
  State& state = The();
  SoundMixer::LogCall("play " + std::string(a_group));
  const Ref<MixerGroup> group = SoundMixer::FindGroup(a_group);
  const SoundVariation* variation = group && state.ready ? Draw(group->Data()) : nullptr;
  if (!variation || !variation->clip) return false;
  const double start = Clock::Real() + std::max(a_how.delay, 0.0f);
  if (!group->Data().loops && IsCrowded(group, *variation, start)) {
    SoundMixer::LogCall("skip " + std::string(a_group));
    return false;
  }
  Playing& playing = state.playing.emplace_back();
  playing.group = group;
  playing.clip = variation->clip;
  playing.start = start;
  playing.follow = a_how.follow;
  playing.volume = a_how.volume * variation->volume * group->Data().volume;
  playing.voice = Voice(variation->clip, a_how.pitch.value_or(variation->pitch), group->Data().loops, a_how.delay);
  playing.voice.SetPaused(state.paused);
  playing.done = std::move(a_done);
  Update(playing);
  if (!IsAudible(playing)) SoundMixer::LogCall("far " + std::string(a_group));
  return true;
}

template <class Test>
void Stop(float a_fade, Test a_test) {
  for (Playing& playing : The().playing) {
    if (a_test(playing)) playing.voice.FadeOut(a_fade);
  }
  if (a_fade <= 0) Step();
}

}  // namespace

bool SoundMixer::Ready() {
  return The().ready;
}
void SoundMixer::SetReady(bool a_ready) {
  The().ready = a_ready;
}

Ref<MixerGroup> SoundMixer::AddGroup(MixerGroupData a_data) {
  if (Ref<MixerGroup> known = FindGroup(a_data.name)) return known;
  return The().groups.emplace_back(New<MixerGroup>(std::move(a_data)));
}

Ref<MixerGroup> SoundMixer::FindGroup(std::string_view a_name) {
  const std::vector<Ref<MixerGroup>>& groups = The().groups;
  const auto found = std::ranges::find(
      groups, a_name, [](const Ref<MixerGroup>& a_group) -> std::string_view { return a_group->Name(); });
  return found != groups.end() ? *found : nullptr;
}

void SoundMixer::RemoveGroup(const Ref<MixerGroup>& a_group) {
  Stop(0, [&](const Playing& a_playing) { return a_playing.group == a_group; });
  if (a_group) The().ducks.erase(a_group->Name());
  std::erase(The().groups, a_group);
}

void SoundMixer::Play(std::string_view a_group, const SoundPlay& a_how) {
  Start(a_group, a_how, nullptr);
}

Ref<Operation> SoundMixer::PlayAndWait(std::string_view a_group, const SoundPlay& a_how) {
  Ref<Operation> operation = New<Operation>();
  if (!Start(a_group, a_how, operation)) operation->Finish();
  return operation;
}

bool SoundMixer::IsPlaying(std::string_view a_group) {
  return std::ranges::any_of(The().playing, [&](const Playing& a_playing) {
    return a_playing.group->Name() == a_group && !a_playing.voice.Ended();
  });
}

void SoundMixer::StopGroup(std::string_view a_group, float a_fade) {
  LogCall("stop " + std::string(a_group));
  Stop(a_fade, [&](const Playing& a_playing) { return a_playing.group->Name() == a_group; });
}
void SoundMixer::StopGroupOn(const SceneObject* a_object, std::string_view a_group, float a_fade) {
  LogCall("stop " + std::string(a_group));
  Stop(a_fade, [&](const Playing& a_playing) {
    return a_playing.follow.Identity() == a_object && a_playing.group->Name() == a_group;
  });
}
void SoundMixer::StopAllOn(const SceneObject* a_object, float a_fade) {
  LogCall("stop all on " + (a_object ? a_object->Name() : std::string()));
  Stop(a_fade, [&](const Playing& a_playing) { return a_playing.follow.Identity() == a_object; });
}
void SoundMixer::StopAll(float a_fade) {
  LogCall("stop all");
  Stop(a_fade, [](const Playing&) { return true; });
}

bool SoundMixer::HasBus(std::string_view a_name) {
  return The().buses.contains(a_name);
}
void SoundMixer::AddBus(std::string a_name, float a_volume) {
  The().buses.emplace(std::move(a_name), a_volume);
}
void SoundMixer::SetBusVolume(std::string_view a_name, float a_volume) {
  if (const auto bus = The().buses.find(a_name); bus != The().buses.end()) bus->second = a_volume;
}
void SoundMixer::DeleteBus(std::string_view a_name) {
  if (const auto bus = The().buses.find(a_name); bus != The().buses.end()) The().buses.erase(bus);
}

void SoundMixer::Duck(std::string a_group, float a_riseStart, float a_share) {
  The().ducks.insert_or_assign(std::move(a_group), Ducking{a_riseStart, a_share});
}

float SoundMixer::DuckedShare() {
  float share = 1;
  if (Silent()) return share;
  for (const Playing& playing : The().playing) {
    const auto duck = The().ducks.find(playing.group->Name());
    if (duck == The().ducks.end()) continue;
    const float passed = playing.group->Data().loops ? 0 : playing.voice.Passed();
    const float riseStart = duck->second.riseStart;
    const float risen = passed > riseStart ? (passed - riseStart) / (1 - riseStart) : 0;
    share = std::min(share, Lerp(duck->second.share, 1, std::max(risen, 1 - playing.voice.Fade())));
  }
  return share;
}

bool SoundMixer::HasEvent(std::string_view a_name) {
  return std::ranges::find(The().events, a_name) != The().events.end();
}
void SoundMixer::CreateEvent(std::string a_name) {
  if (!HasEvent(a_name)) The().events.push_back(std::move(a_name));
}
void SoundMixer::FireEvent(std::string_view a_name, Vector3 a_place) {
  if (!HasEvent(a_name)) return;
  LogCall("fire " + std::string(a_name));
  EventSound::HandleEvent(a_name, a_place);
  EventMusic::HandleEvent(a_name);
}

void SoundMixer::Pause() {
  The().paused = true;
  for (Playing& playing : The().playing) playing.voice.SetPaused(true);
}
void SoundMixer::Resume() {
  The().paused = false;
  for (Playing& playing : The().playing) playing.voice.SetPaused(false);
}
bool SoundMixer::Paused() {
  return The().paused;
}

float SoundMixer::Volume() {
  return The().volume;
}
void SoundMixer::SetVolume(float a_volume) {
  The().volume = std::clamp(a_volume, 0.0f, 1.0f);
}
bool SoundMixer::Silent() {
  return The().muted || The().volume <= 0;
}
bool SoundMixer::Muted() {
  return The().muted;
}
void SoundMixer::SetMuted(bool a_muted) {
  The().muted = a_muted;
}
float SoundMixer::MusicVolume() {
  return The().musicVolume;
}
void SoundMixer::SetMusicVolume(float a_volume) {
  The().musicVolume = std::clamp(a_volume, 0.0f, 1.0f);
}
bool SoundMixer::MusicMuted() {
  return The().musicMuted;
}
void SoundMixer::SetMusicMuted(bool a_muted) {
  The().musicMuted = a_muted;
}
void SoundMixer::MuteEverything() {
  The().muted = The().musicMuted = true;
}

bool SoundMixer::SetNumber(std::string_view a_name, float a_value) {
  const auto found = std::ranges::find(The().highPasses, a_name, &HighPass::number);
  if (found == The().highPasses.end()) return false;
  found->hertz = a_value;
  return true;
}
float SoundMixer::GetNumber(std::string_view a_name) {
  const auto found = std::ranges::find(The().highPasses, a_name, &HighPass::number);
  return found != The().highPasses.end() ? found->hertz : 0;
}

const std::vector<std::string>& SoundMixer::CallLog() {
  return The().calls;
}
void SoundMixer::LogCall(std::string a_what) {
  std::vector<std::string>& calls = The().calls;
  if (calls.size() == 2 * c_maxLoggedCalls) calls.erase(calls.begin(), calls.begin() + c_maxLoggedCalls);
  calls.push_back(std::move(a_what));
}

namespace {

constexpr std::string_view c_volume = "Mixer.Volume";
constexpr std::string_view c_muted = "Mixer.Muted";
constexpr std::string_view c_musicVolume = "Mixer.MusicVolume";
constexpr std::string_view c_musicMuted = "Mixer.MusicMuted";

std::optional<float> StoredVolume(std::string_view a_key) {
  if (!Preferences::Has(a_key)) return std::nullopt;
  return Preferences::Get(a_key, 1.0f);
}
std::optional<bool> StoredMute(std::string_view a_key) {
  if (!Preferences::Has(a_key)) return std::nullopt;
  return Preferences::Get(a_key, 0) != 0;
}

}  // namespace

std::optional<float> SoundSettings::Volume() {
  return StoredVolume(c_volume);
}
std::optional<bool> SoundSettings::Muted() {
  return StoredMute(c_muted);
}
std::optional<float> SoundSettings::MusicVolume() {
  return StoredVolume(c_musicVolume);
}
std::optional<bool> SoundSettings::MusicMuted() {
  return StoredMute(c_musicMuted);
}

void SoundSettings::SetVolume(float a_volume) {
  SoundMixer::SetVolume(a_volume);
  Preferences::Set(c_volume, SoundMixer::Volume());
}
void SoundSettings::SetMuted(bool a_muted) {
  SoundMixer::SetMuted(a_muted);
  Preferences::Set(c_muted, int32_t{a_muted});
}
void SoundSettings::SetMusicVolume(float a_volume) {
  SoundMixer::SetMusicVolume(a_volume);
  Preferences::Set(c_musicVolume, SoundMixer::MusicVolume());
}
void SoundSettings::SetMusicMuted(bool a_muted) {
  SoundMixer::SetMusicMuted(a_muted);
  Preferences::Set(c_musicMuted, int32_t{a_muted});
}

void SoundSettings::Restore() {
  SoundMixer::SetVolume(Volume().value_or(1));
  SoundMixer::SetMuted(Muted().value_or(false));
  SoundMixer::SetMusicVolume(MusicVolume().value_or(1));
  SoundMixer::SetMusicMuted(MusicMuted().value_or(false));
}

}  // namespace qorv
