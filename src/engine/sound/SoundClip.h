// A sound. Short sounds are decoded to 16-bit samples before they are played. Long ones, such as music, are decoded
// while they are playing. The length is known even without a sound device.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Asset.h"
#include "foundation/threads/LazyValue.h"

namespace qorv {

class SoundClip final : public Asset {
  QORV_TYPE(SoundClip, Asset)
 public:
  static constexpr int c_rate = 44100;            // frames per second; a frame consists of a left and a right sample
  static constexpr float c_longestUnpacked = 10;  // seconds; longer sounds are decoded while they are playing

  SoundClip() = default;
  // Decodes an OGG or WAV file, which may come from an untrusted source. Returns null and logs the reason if it is
  // invalid.
  static Ref<SoundClip> Decode(std::string_view a_file, std::string a_name = "");
  // For files that were already checked by Content::CheckAll. The file is decoded when the sound is first played, since
  // there are hundreds of them. Damaged files result in silence.
  static Ref<SoundClip> DecodeLater(const std::string& a_file, std::string a_name);
  // Called when a sound device is available. After this, DecodeLater decodes on a background thread.
  static void DecodeInBackground();
  // Creates a silent sound, for tests.
  static Ref<SoundClip> Silence(float a_seconds, std::string a_name = "");

  float Length() const { return m_length; }  // seconds
  const std::vector<int16_t>& Samples() const { return m_later ? m_later->Get() : m_samples; }
  const std::string& Packed() const { return m_packed; }  // the encoded file of a long sound, which has no samples

  size_t MemoryUsed() const override;

 private:
  float m_length = 0;
  std::vector<int16_t> m_samples;
  std::optional<LazyValue<std::vector<int16_t>>> m_later;  // decodes m_samples; empty if already decoded
  std::string m_packed;
};

}  // namespace qorv
