#include "tools/fingers/SoundRecorder.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <csignal>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <memory>

#include "engine/frame/FrameLoop.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundDevice.h"
#include "engine/sound/SoundMixer.h"
#include "foundation/files/Folders.h"
#include "foundation/time/Clock.h"

namespace qorv {

namespace {

constexpr size_t c_sampleSize = 4;              // bytes; one stereo sample
constexpr size_t c_part = 1024 * c_sampleSize;  // bytes; the period of the audio device, and the minimum size of a pipe

class SoundFile {
 public:
  explicit SoundFile(const std::string& a_path) : m_file(std::fopen(a_path.c_str(), "wb")) { WriteHead(); }
  ~SoundFile() {
    if (!m_file) return;
    std::rewind(m_file);
    WriteHead();
    std::fclose(m_file);
  }
  SoundFile(const SoundFile&) = delete;
  SoundFile& operator=(const SoundFile&) = delete;

  void Add(const char* a_bytes, size_t a_count) {
    if (m_file) m_size += static_cast<uint32_t>(std::fwrite(a_bytes, 1, a_count, m_file));
  }
  double Seconds() const { return static_cast<double>(m_size / c_sampleSize) / SoundClip::c_rate; }

 private:
  void WriteHead() {
    struct {
      char riff[4] = {'R', 'I', 'F', 'F'};
      uint32_t rest = 0;
      char wave[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
      uint32_t formatSize = 16;
      uint16_t kind = 1;
      uint16_t sides = 2;
      uint32_t rate = SoundClip::c_rate;
      uint32_t bytesASecond = SoundClip::c_rate * c_sampleSize;
      uint16_t sampleSize = c_sampleSize;
      uint16_t bits = 16;
      char data[4] = {'d', 'a', 't', 'a'};
      uint32_t size = 0;
    } head;
    head.rest = m_size + sizeof head - 8;
    head.size = m_size;
    if (m_file) std::fwrite(&head, sizeof head, 1, m_file);
  }

  std::FILE* m_file;
  uint32_t m_size = 0;
};

// The audio device writes into a pipe. Each frame reads as much sound from it as the previous frame lasted, so that the
// recording follows the simulated clock regardless of the speed of the machine.
struct State {
  int pipe = -1;
  double before = 0;
  double due = 0;  // bytes to read from the pipe
  std::unique_ptr<SoundFile> sound;
  std::FILE* soundList = nullptr;
  size_t listed = 0;
};
State s_recorder;

void WriteSoundList() {
  const std::vector<std::string>& asked = SoundMixer::CallLog();
  if (asked.size() < s_recorder.listed) s_recorder.listed -= SoundMixer::c_maxLoggedCalls;
  for (; s_recorder.listed < asked.size(); ++s_recorder.listed) {
    if (s_recorder.soundList)
      std::fprintf(s_recorder.soundList, "%.3f %s\n", s_recorder.sound->Seconds(), asked[s_recorder.listed].c_str());
  }
  if (s_recorder.soundList) std::fflush(s_recorder.soundList);
}

void ReadSound() {
  WriteSoundList();
  constexpr double c_longest = 1;  // seconds; longer jumps of the clock are recorded without sound
  const double now = Clock::Real();
  s_recorder.due += std::min(now - s_recorder.before, c_longest) * SoundClip::c_rate * c_sampleSize;
  s_recorder.before = now;
  std::array<char, c_part> part{};
  while (s_recorder.due >= c_sampleSize) {
    const size_t whole = static_cast<size_t>(s_recorder.due) / c_sampleSize * c_sampleSize;
    const ssize_t read = ::read(s_recorder.pipe, part.data(), std::min(whole, part.size()));
    if (read <= 0) return;
    s_recorder.due -= static_cast<double>(read);
    if (s_recorder.sound) s_recorder.sound->Add(part.data(), static_cast<size_t>(read));
  }
}

void Open() {
  const std::string path = Folders::Application() + "/sound";
  ::unlink(path.c_str());
  if (::mkfifo(path.c_str(), 0600) == 0) s_recorder.pipe = ::open(path.c_str(), O_RDWR | O_CLOEXEC);
  if (s_recorder.pipe < 0) return;
  ::fcntl(s_recorder.pipe, F_SETPIPE_SZ, static_cast<int>(c_part));
  ::setenv("SDL_AUDIODRIVER", "disk", 1);
  ::setenv("SDL_DISKAUDIOFILE", path.c_str(), 1);
  ::setenv("SDL_DISKAUDIODELAY", "0", 1);
  if (!SoundDevice::Open()) return;
  s_recorder.before = Clock::Real();
  // One period is buffered in the pipe and another one in the device: the recording begins after these.
  s_recorder.due = c_part * 3 / 2;
  ReadSound();
  FrameLoop::Register(FrameLoop::Phase::Pointers, &ReadSound, -101);  // runs before the mixer
  std::signal(SIGPIPE, SIG_IGN);
  FrameLoop::Register(
      FrameLoop::Phase::Closing,
      [] {
        SoundRecorder::Record("");
        ::close(s_recorder.pipe);  // otherwise the device would block on the full pipe
      },
      -1);
}

}  // namespace

bool SoundRecorder::IsOpen() {
  return s_recorder.pipe >= 0;
}

void SoundRecorder::Record(const std::string& a_file) {
  if (!IsOpen()) Open();
  if (s_recorder.soundList) std::fclose(s_recorder.soundList);
  s_recorder.soundList = nullptr;
  s_recorder.sound = nullptr;
  if (a_file.empty()) return;
  s_recorder.sound = std::make_unique<SoundFile>(a_file + ".wav");
  s_recorder.soundList = std::fopen((a_file + ".txt").c_str(), "w");
}

}  // namespace qorv
