// A sound. A short one is unpacked before it is played: 16-bit samples that the device plays as they are. A long one,
// music above all, stays packed and is unpacked while it plays. Its length counts without a sound device too.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Asset.h"
#include "foundation/threads/Awaited.h"

namespace qorv {

class SoundClip final : public Asset {
  QORV_TYPE(SoundClip, Asset)
 public:
  static constexpr int c_rate = 44100;            // frames a second, two samples each: left and right
  static constexpr float c_longestUnpacked = 10;  // seconds

  SoundClip() = default;
  // From the bytes of an OGG or WAV file. They may come from anywhere: whatever is wrong with them is logged and gives
  // none.
  static Ref<SoundClip> Decode(std::string_view a_file, std::string a_name = "");
  // The same of a file that was checked before. It is unpacked when it is first played: a game has hundreds of them.
  // Damaged ones are silent.
  static Ref<SoundClip> DecodeLater(const std::string& a_file, std::string a_name);
  // There is a device: from here on such sounds are unpacked in the background, before they are played.
  static void ExpectPlaying();
  // For tests and stand-ins.
  static Ref<SoundClip> Silence(float a_seconds, std::string a_name = "");

  float Length() const { return m_length; }  // seconds
  const std::vector<int16_t>& Samples() const { return m_later ? m_later->Get() : m_samples; }
  const std::string& Packed() const { return m_packed; }  // the file of a long one, which has no samples

  size_t MemoryUsed() const override;

 private:
  float m_length = 0;
  std::vector<int16_t> m_samples;
  std::optional<Awaited<std::vector<int16_t>>> m_later;  // in place of them
  std::string m_packed;
};

}  // namespace qorv
