#include "engine/sound/SoundDevice.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>
#include <memory>

#include "engine/frame/FrameLoop.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundStream.h"
#include "foundation/logging/Log.h"

namespace qorv {

namespace {

constexpr int c_voices = 64;

LogSubSystem& SubSys() {
  static LogSubSystem& channel = LogSubSystem::Create("SoundDevice", LogLevel::All);
  return channel;
}

struct DeviceVoice {
  int number = -1;                      // the result of Play; unique for each played sound
  Ref<SoundClip> clip;                  // owns the samples that are played
  std::vector<int16_t> pitched;         // the resampled samples, if the pitch is not 1
  std::unique_ptr<SoundStream> stream;  // the decoder of a long sound
  bool loops = false;
  std::atomic<bool> isThrough{false};  // the stream has ended
  Mix_Chunk chunk{};
  std::atomic<float> cutOff{0};  // coefficient of the high-pass filter; 0: no filter
  std::array<float, 2> input{};
  std::array<float, 2> output{};
};

std::array<DeviceVoice, c_voices> s_voices;
bool s_isOpen = false;

// Returns the SDL_mixer channel of the voice, or -1 if it has ended.
int ChannelOf(int a_voice) {
  if (!s_isOpen || a_voice < 0) return -1;
  const int channel = a_voice % c_voices;
  return s_voices[static_cast<size_t>(channel)].number == a_voice ? channel : -1;
}

void FillFromStream(DeviceVoice& a_voice, int16_t* a_samples, size_t a_frames) {
  bool isNew = false;
  while (a_frames > 0) {
    const size_t read = a_voice.isThrough ? 0 : a_voice.stream->Read(a_samples, a_frames);
    a_samples += read * 2;
    a_frames -= read;
    if (a_frames == 0) return;
    if (!a_voice.loops || (isNew && read == 0)) {
      a_voice.isThrough = true;
      std::fill_n(a_samples, a_frames * 2, int16_t{0});
      return;
    }
    a_voice.stream->Rewind();
    isNew = true;
  }
}

// Called on the audio thread.
void ShapeVoice(int, void* a_samples, int a_size, void* a_voice) {
  auto& voice = *static_cast<DeviceVoice*>(a_voice);
  if (voice.stream) FillFromStream(voice, static_cast<int16_t*>(a_samples), static_cast<size_t>(a_size) / 4);
  const float share = voice.cutOff.load(std::memory_order_relaxed);
  if (share == 0) return;
  auto* samples = static_cast<int16_t*>(a_samples);
  for (int i = 0; i < a_size / 2; ++i) {
    const size_t side = static_cast<size_t>(i % 2);
    const float input = samples[i];
    voice.output[side] = share * (voice.output[side] + input - voice.input[side]);
    voice.input[side] = input;
    samples[i] = static_cast<int16_t>(std::clamp(voice.output[side], -32768.0f, 32767.0f));
  }
}

std::vector<int16_t> Stretch(const std::vector<int16_t>& a_samples, float a_pitch) {
  const size_t frames = a_samples.size() / 2;
  const size_t count = static_cast<size_t>(static_cast<double>(frames) / a_pitch);
  std::vector<int16_t> result(count * 2);
  for (size_t i = 0; i < count; ++i) {
    const double at = static_cast<double>(i) * a_pitch;
    const size_t first = std::min(static_cast<size_t>(at), frames - 1);
    const size_t second = std::min(first + 1, frames - 1);
    const float share = static_cast<float>(at - static_cast<double>(first));
    for (size_t side = 0; side < 2; ++side) {
      const float from = a_samples[first * 2 + side];
      const float to = a_samples[second * 2 + side];
      result[i * 2 + side] = static_cast<int16_t>(from + (to - from) * share);
    }
  }
  return result;
}

class Opened {
 public:
  Opened()
      : m_fine(SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 &&
               Mix_OpenAudioDevice(SoundClip::c_rate, AUDIO_S16SYS, 2, 1024, nullptr, 0) == 0) {}
  ~Opened() {
    if (m_fine) Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
  Opened(const Opened&) = delete;
  Opened& operator=(const Opened&) = delete;
  explicit operator bool() const { return m_fine; }

 private:
  const bool m_fine;
};

std::unique_ptr<Opened> s_device;

}  // namespace

bool SoundDevice::Open() {
  if (s_isOpen) return true;
  SDL_SetHint(SDL_HINT_APP_NAME, "Qorv");  // shown in the desktop's volume settings
  s_device = std::make_unique<Opened>();
  if (!*s_device) {
    log::Final(SubSys().Status() + "cannot open a sound device: " + SDL_GetError());
    s_device.reset();
    return false;
  }
  [[maybe_unused]] static const bool registered = FrameLoop::Register(FrameLoop::Phase::Closing, &SoundDevice::Close);
  Mix_AllocateChannels(c_voices);
  SoundClip::DecodeInBackground();
  s_isOpen = true;
  return true;
}

void SoundDevice::Close() {
  if (!s_isOpen) return;
  Mix_HaltChannel(-1);
  s_isOpen = false;
  s_device.reset();
  FreeEnded();
}

int SoundDevice::Play(const Ref<SoundClip>& a_clip, float a_pitch, bool a_loop) {
  if (!s_isOpen || a_clip->Length() <= 0) return -1;
  int free = 0;
  while (free < c_voices && Mix_Playing(free)) ++free;
  if (free == c_voices) return -1;

  DeviceVoice& voice = s_voices[static_cast<size_t>(free)];
  Mix_HaltChannel(free);  // waits until the audio thread no longer uses the voice
  voice.clip = a_clip;
  voice.pitched = {};
  voice.stream = nullptr;
  voice.loops = a_loop;
  voice.isThrough = false;
  // A streamed sound plays a looping buffer of silence, which ShapeVoice overwrites with decoded samples.
  static const std::vector<int16_t> s_silence(8192);
  const std::vector<int16_t>* played = &a_clip->Samples();
  if (!a_clip->Packed().empty()) {
    std::string fault;
    voice.stream = SoundStream::Open(a_clip->Packed(), fault);
    if (!voice.stream) return -1;
    voice.stream->SetPitch(a_pitch);
    played = &s_silence;
  } else if (a_pitch != 1) {
    voice.pitched = Stretch(a_clip->Samples(), a_pitch);
    played = &voice.pitched;
  }
  const std::vector<int16_t>& samples = *played;
  voice.chunk.abuf = reinterpret_cast<Uint8*>(const_cast<int16_t*>(samples.data()));
  voice.chunk.alen = static_cast<Uint32>(samples.size() * sizeof(int16_t));
  voice.chunk.volume = MIX_MAX_VOLUME;
  voice.cutOff = 0;
  voice.input = voice.output = {};
  Mix_Volume(free, 0);
  if (Mix_PlayChannel(free, &voice.chunk, a_loop || voice.stream ? -1 : 0) < 0) return -1;
  Mix_RegisterEffect(free, &ShapeVoice, nullptr, &voice);
  static int s_plays = 0;
  s_plays = (s_plays + 1) % (1 << 24);
  return voice.number = s_plays * c_voices + free;
}

void SoundDevice::FreeEnded() {
  for (int i = 0; i < c_voices; ++i) {
    DeviceVoice& voice = s_voices[static_cast<size_t>(i)];
    if (voice.isThrough && s_isOpen) Mix_HaltChannel(i);
    if (!voice.clip || (s_isOpen && Mix_Playing(i))) continue;
    if (s_isOpen) Mix_HaltChannel(i);  // see Play
    voice.clip = nullptr;
    voice.stream = nullptr;
    voice.isThrough = false;
    voice.pitched = {};
    voice.number = -1;
  }
}

void SoundDevice::SetVolume(int a_voice, float a_left, float a_right) {
  const int channel = ChannelOf(a_voice);
  if (channel < 0) return;
  const float volume = std::clamp(std::max(a_left, a_right), 0.0f, 1.0f);
  // 4 dB of headroom, since the library clips the sum of all voices.
  constexpr float c_room = 0.63f;
  Mix_Volume(channel, static_cast<int>(std::lround(volume * c_room * MIX_MAX_VOLUME)));
  auto side = [&](float a_part) {
    return static_cast<Uint8>(volume > 0 ? std::lround(std::min(a_part / volume, 1.0f) * 255) : 255);
  };
  Mix_SetPanning(channel, side(a_left), side(a_right));
}

void SoundDevice::SetHighPass(int a_voice, float a_hertz) {
  const int channel = ChannelOf(a_voice);
  if (channel < 0) return;
  s_voices[static_cast<size_t>(channel)].cutOff =
      a_hertz > 0 ? 1 / (1 + 2 * 3.14159265f * a_hertz / SoundClip::c_rate) : 0;
}

void SoundDevice::SetPaused(int a_voice, bool a_paused) {
  if (const int channel = ChannelOf(a_voice); channel >= 0) (a_paused ? Mix_Pause : Mix_Resume)(channel);
}

void SoundDevice::Stop(int a_voice) {
  if (const int channel = ChannelOf(a_voice); channel >= 0) Mix_HaltChannel(channel);
}

}  // namespace qorv
