#include "engine/sound/SoundClip.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "engine/content/FileForm.h"
#include "engine/sound/SoundStream.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(SoundClip) {
  type.Namespace("Engine");
  type.With(New<FileForm>(".ogg .wav", [](const ContentFile& a_file) -> Ref<EngineObject> {
    return SoundClip::DecodeLater(a_file.bytes, a_file.name);
  }));
}

size_t SoundClip::MemoryUsed() const {
  const size_t later = m_later && m_later->IsComputed() ? m_later->Get().capacity() * sizeof(int16_t) : 0;
  return sizeof *this + later + m_samples.capacity() * sizeof(int16_t) + m_packed.capacity();
}

// Lets Content::CheckAll report damaged sound files.
[[maybe_unused]] static const bool s_checked = [] {
  Content::AddCheck([](const EngineObject& a_asset) -> std::vector<std::string> {
    const auto* clip = dynamic_cast<const SoundClip*>(&a_asset);
    if (!clip || !clip->Packed().empty() || clip->Samples().size() > 2) return {};
    return {"the sound file is damaged"};
  });
  return true;
}();

static constexpr float c_longest = 10 * 60;  // seconds; also applies to music

static std::vector<int16_t> Unpack(SoundStream& a_stream, std::string& a_fault) {
  constexpr size_t c_part = 4096;  // frames
  std::vector<int16_t> samples;
  for (size_t read = c_part; read == c_part;) {
    const size_t before = samples.size();
    samples.resize(before + c_part * 2);
    read = a_stream.Read(samples.data() + before, c_part);
    samples.resize(before + read * 2);
    if (samples.size() > static_cast<size_t>(c_longest) * SoundClip::c_rate * 2) {
      a_fault = "it is too long";
      return {};
    }
  }
  samples.shrink_to_fit();
  return samples;
}

static void LogFault(const std::string& a_name, const std::string& a_fault) {
  static LogSubSystem& SubSys = LogSubSystem::Create("SoundClip", LogLevel::All);
  log::Final(SubSys.Error() + "sound \"" + a_name + "\" cannot be played: " + a_fault);
}

Ref<SoundClip> SoundClip::Decode(std::string_view a_file, std::string a_name) {
  std::string fault;
  Ref<SoundClip> clip = New<SoundClip>();
  const std::unique_ptr<SoundStream> stream = SoundStream::Open(a_file, fault);
  if (stream && stream->Seconds() > c_longest) {
    fault = "it is too long";
  } else if (stream && stream->Seconds() > c_longestUnpacked) {
    clip->m_packed = a_file;
    clip->m_length = stream->Seconds();
  } else if (stream) {
    clip->m_samples = Unpack(*stream, fault);
    clip->m_length = static_cast<float>(clip->m_samples.size() / 2) / c_rate;
  }
  if (clip->m_length <= 0) {
    LogFault(a_name, fault);
    return nullptr;
  }
  clip->SetName(std::move(a_name));
  return clip;
}

// Creates no SoundClip, because it is called on the worker thread, while the main thread may list all objects.
static std::vector<int16_t> DecodeSamples(const std::string& a_file, const std::string& a_name) {
  std::string fault = "it is too long";
  const std::unique_ptr<SoundStream> stream = SoundStream::Open(a_file, fault);
  std::vector<int16_t> samples;
  if (stream && stream->Seconds() <= SoundClip::c_longestUnpacked) samples = Unpack(*stream, fault);
  if (!samples.empty()) return samples;
  LogFault(a_name, fault);
  return std::vector<int16_t>(2);
}

static Worker* s_unpacker = nullptr;

void SoundClip::DecodeInBackground() {
  static Worker worker("Sounds");
  s_unpacker = &worker;
}

Ref<SoundClip> SoundClip::DecodeLater(const std::string& a_file, std::string a_name) {
  const float length = SoundStream::SecondsOfOgg(a_file);
  if (length <= 0 || length > c_longest) return Decode(a_file, std::move(a_name));
  Ref<SoundClip> clip = New<SoundClip>();
  clip->m_length = length;
  if (length > c_longestUnpacked) {
    clip->m_packed = a_file;
  } else {
    clip->m_later.emplace([file = a_file, name = a_name] { return DecodeSamples(file, name); });
    if (s_unpacker) clip->m_later->ComputeOn(*s_unpacker);
  }
  clip->SetName(std::move(a_name));
  return clip;
}

Ref<SoundClip> SoundClip::Silence(float a_seconds, std::string a_name) {
  Ref<SoundClip> clip = New<SoundClip>();
  clip->SetName(std::move(a_name));
  clip->m_samples.resize(static_cast<size_t>(std::max(a_seconds, 0.0f) * c_rate) * 2);
  clip->m_length = static_cast<float>(clip->m_samples.size() / 2) / c_rate;
  return clip;
}

}  // namespace qorv
