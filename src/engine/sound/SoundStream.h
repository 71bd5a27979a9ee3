// Decodes an OGG or WAV file in parts. Files may come from an untrusted source, so the length in their header is only
// an estimate.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace qorv {

class SoundStream {
 public:
  // a_file must outlive the stream. Returns null and stores the reason in a_fault if the file contains no valid sound.
  static std::unique_ptr<SoundStream> Open(std::string_view a_file, std::string& a_fault);
  ~SoundStream();
  // Reads the length from the first and the last page of an OGG file, without decoding it. Returns 0 if it cannot be
  // determined.
  static float SecondsOfOgg(std::string_view a_file);

  float Seconds() const { return m_seconds; }  // according to the file's header
  void SetPitch(float a_pitch) { m_pitch = a_pitch; }
  // Decodes up to a_frames frames in the format of SoundClip. Returns a lower number only at the end of the sound.
  size_t Read(int16_t* a_to, size_t a_frames);
  void Rewind();

 private:
  struct File;
  using Frame = std::array<int16_t, 2>;

  explicit SoundStream(std::unique_ptr<File> a_file);
  bool Next();
  bool Unpack(Frame& a_frame);

  std::unique_ptr<File> m_file;
  float m_seconds = 0;
  float m_pitch = 1;
  std::vector<int16_t> m_part;  // decoded samples with all channels of the file
  size_t m_partAt = 0;
  size_t m_partEnd = 0;
  // The two frames of the file between which the current output frame is interpolated.
  Frame m_before{};
  Frame m_after{};
  double m_share = 1;
  bool m_isOver = false;
};

}  // namespace qorv
