#include "engine/sound/SoundClip.h"

#include <algorithm>

#include "engine/content/FileForm.h"
#include "engine/sound/SoundDevice.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(SoundClip) {
  type.Namespace("Engine");
  type.With(New<FileForm>(".ogg .wav", [](const ContentFile& a_file) -> Ref<EngineObject> {
    return SoundClip::Decode(a_file.bytes, a_file.name);
  }));
}

size_t SoundClip::MemoryUsed() const {
  return sizeof *this + m_samples.capacity() * sizeof(int16_t);
}

Ref<SoundClip> SoundClip::Decode(std::string_view a_file, std::string a_name) {
  static LogSubSystem& SubSys = LogSubSystem::Create("SoundClip", LogLevel::All);
  std::string fault;
  std::vector<int16_t> samples = SoundDevice::Decode(a_file, fault);
  if (samples.empty()) {
    log::Final(SubSys.Error() + "sound \"" + a_name + "\" is not played: " + fault);
    return nullptr;
  }
  Ref<SoundClip> clip = New<SoundClip>();
  clip->SetName(std::move(a_name));
  clip->m_samples = std::move(samples);
  return clip;
}

Ref<SoundClip> SoundClip::Silence(float a_seconds, std::string a_name) {
  Ref<SoundClip> clip = New<SoundClip>();
  clip->SetName(std::move(a_name));
  clip->m_samples.resize(static_cast<size_t>(std::max(a_seconds, 0.0f) * c_rate) * 2);
  return clip;
}

}  // namespace qorv
