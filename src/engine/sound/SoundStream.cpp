#include "engine/sound/SoundStream.h"

#include <sndfile.h>

#include <algorithm>
#include <cstdio>

#include "engine/sound/SoundClip.h"

namespace qorv {

namespace {

constexpr size_t c_longestFile = 64 << 20;
constexpr sf_count_t c_part = 4096;  // number of frames to decode at a time

// Lets libsndfile read from memory.
struct MemoryFile {
  std::string_view bytes;
  sf_count_t at = 0;

  static sf_count_t Size(void* a_file) { return static_cast<sf_count_t>(The(a_file).bytes.size()); }
  static sf_count_t Tell(void* a_file) { return The(a_file).at; }
  static sf_count_t Seek(sf_count_t a_offset, int a_whence, void* a_file) {
    MemoryFile& file = The(a_file);
    const sf_count_t from = a_whence == SEEK_SET ? 0 : a_whence == SEEK_CUR ? file.at : Size(a_file);
    return file.at = std::clamp<sf_count_t>(from + a_offset, 0, Size(a_file));
  }
  static sf_count_t Read(void* a_to, sf_count_t a_count, void* a_file) {
    MemoryFile& file = The(a_file);
    a_count = std::clamp<sf_count_t>(a_count, 0, Size(a_file) - file.at);
    std::copy_n(file.bytes.data() + file.at, a_count, static_cast<char*>(a_to));
    file.at += a_count;
    return a_count;
  }
  static MemoryFile& The(void* a_file) { return *static_cast<MemoryFile*>(a_file); }
};

}  // namespace

struct SoundStream::File {
  explicit File(std::string_view a_bytes) : memory{a_bytes} {
    SF_VIRTUAL_IO reading{&MemoryFile::Size, &MemoryFile::Seek, &MemoryFile::Read, nullptr, &MemoryFile::Tell};
    sound = sf_open_virtual(&reading, SFM_READ, &info, &memory);
  }
  ~File() {
    if (sound) sf_close(sound);
  }
  File(const File&) = delete;
  File& operator=(const File&) = delete;

  MemoryFile memory;
  SF_INFO info{};
  SNDFILE* sound = nullptr;
};

SoundStream::SoundStream(std::unique_ptr<File> a_file)
    : m_file(std::move(a_file)),
      m_seconds(static_cast<float>(std::max<sf_count_t>(m_file->info.frames, 0)) /
                static_cast<float>(m_file->info.samplerate)),
      m_part(static_cast<size_t>(c_part) * static_cast<size_t>(m_file->info.channels)) {
  sf_command(m_file->sound, SFC_SET_CLIPPING, nullptr, SF_TRUE);
}
SoundStream::~SoundStream() = default;

std::unique_ptr<SoundStream> SoundStream::Open(std::string_view a_file, std::string& a_fault) {
  if (!a_file.starts_with("RIFF") && !a_file.starts_with("OggS")) return a_fault = "not an OGG or WAV file", nullptr;
  if (a_file.size() > c_longestFile) return a_fault = "the file is too large", nullptr;
  auto file = std::make_unique<File>(a_file);
  if (!file->sound) return a_fault = sf_strerror(nullptr), nullptr;
  const SF_INFO& info = file->info;
  if (info.channels < 1 || info.channels > 8 || info.samplerate < 4000 || info.samplerate > 96000) {
    return a_fault = "unsupported sample rate or number of channels", nullptr;
  }
  std::unique_ptr<SoundStream> stream(new SoundStream(std::move(file)));
  if (!stream->Unpack(stream->m_after)) return a_fault = "it contains no samples", nullptr;
  return stream;
}

float SoundStream::SecondsOfOgg(std::string_view a_file) {
  constexpr std::string_view c_page = "OggS";
  constexpr std::string_view c_head("\x01vorbis\0\0\0\0", 11);
  constexpr size_t c_headAt = 28;  // the Vorbis header follows the page header, and is alone in the first page
  constexpr size_t c_rateAt = c_headAt + c_head.size() + 1;
  constexpr size_t c_framesAt = 6;  // offset of the granule position: the number of frames up to the end of the page
  const auto number = [&](size_t a_at, size_t a_bytes) {
    uint64_t value = 0;
    for (size_t i = a_bytes; i-- > 0;) value = value << 8 | static_cast<uint8_t>(a_file[a_at + i]);
    return value;
  };
  if (!a_file.starts_with(c_page) || a_file.size() > c_longestFile) return 0;
  if (a_file.size() < c_rateAt + 4 || a_file.substr(c_headAt, c_head.size()) != c_head) return 0;
  const size_t last = a_file.rfind(c_page);
  const uint64_t rate = number(c_rateAt, 4);
  if (rate == 0 || a_file.size() < last + c_framesAt + 8) return 0;
  return static_cast<float>(static_cast<int64_t>(number(last + c_framesAt, 8))) / static_cast<float>(rate);
}

void SoundStream::Rewind() {
  sf_seek(m_file->sound, 0, SEEK_SET);
  m_partAt = m_partEnd = 0;
  m_share = 1;
  m_isOver = !Unpack(m_after);
}

bool SoundStream::Unpack(Frame& a_frame) {
  const auto channels = static_cast<size_t>(m_file->info.channels);
  if (m_partAt == m_partEnd) {
    const sf_count_t count = sf_readf_short(m_file->sound, m_part.data(), c_part);
    if (count <= 0) return false;
    m_partAt = 0;
    m_partEnd = static_cast<size_t>(count) * channels;
  }
  a_frame = {m_part[m_partAt], m_part[m_partAt + (channels > 1 ? 1 : 0)]};
  m_partAt += channels;
  return true;
}

bool SoundStream::Next() {
  if (m_isOver) return false;
  m_before = m_after;
  m_isOver = !Unpack(m_after);
  return true;
}

size_t SoundStream::Read(int16_t* a_to, size_t a_frames) {
  const double step = static_cast<double>(m_file->info.samplerate) * m_pitch / SoundClip::c_rate;
  for (size_t i = 0; i < a_frames; ++i) {
    for (; m_share >= 1; --m_share) {
      if (!Next()) return i;
    }
    for (size_t side = 0; side < 2; ++side) {
      *a_to++ = static_cast<int16_t>(m_before[side] + (m_after[side] - m_before[side]) * m_share);
    }
    m_share += step;
  }
  return a_frames;
}

}  // namespace qorv
