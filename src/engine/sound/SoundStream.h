// Unpacks an OGG or WAV file piece by piece: at once for short sounds, while they play for long ones. The files may
// come from anywhere; what their heads say of their length is no more than a hint.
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
  // The file has to stay as long as the stream. None, and why, when it holds no sound.
  static std::unique_ptr<SoundStream> Open(std::string_view a_file, std::string& a_fault);
  ~SoundStream();
  // As the first and the last page of an OGG file tell it, without unpacking anything; 0 when they do not.
  static float SecondsOfOgg(std::string_view a_file);

  float Seconds() const { return m_seconds; }  // as the head says
  void SetPitch(float a_pitch) { m_pitch = a_pitch; }
  // Fills in so many frames as clips have them (SoundClip), left and right; less than that at its end.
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
  std::vector<int16_t> m_part;  // unpacked, with all channels of the file
  size_t m_partAt = 0;
  size_t m_partEnd = 0;
  // What is heard lies between two frames of the file.
  Frame m_before{};
  Frame m_after{};
  double m_share = 1;
  bool m_isOver = false;
};

}  // namespace qorv
