// A sound that was decoded when it was loaded: 16-bit samples that the device plays as they are. Its length counts
// without a sound device too.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Asset.h"

namespace qorv {

class SoundClip final : public Asset {
  QORV_TYPE(SoundClip, Asset)
 public:
  static constexpr int c_rate = 44100;  // frames a second, two samples each: left and right

  SoundClip() = default;
  // From the bytes of an OGG or WAV file. They may come from anywhere: whatever is wrong with them is logged and gives
  // none.
  static Ref<SoundClip> Decode(std::string_view a_file, std::string a_name = "");
  // For tests and stand-ins.
  static Ref<SoundClip> Silence(float a_seconds, std::string a_name = "");

  float Length() const { return static_cast<float>(m_samples.size() / 2) / c_rate; }  // seconds
  const std::vector<int16_t>& Samples() const { return m_samples; }

  size_t MemoryUsed() const override;

 private:
  std::vector<int16_t> m_samples;
};

}  // namespace qorv
