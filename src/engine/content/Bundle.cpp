/*
 * Packs files into one string of bytes and serves assets and scenes from such a string. The
 * constructor reads the table and notes where each packed file lies; a file is unpacked only when
 * the asset table or FindScene asks Read for it. An opened bundle enters itself in s_loaded, which
 * FindScene and FindPath search in the order of opening, until Unload takes it out.
 */
#include "engine/content/Bundle.h"

#include <algorithm>

#include "engine/content/AssetTable.h"
#include "engine/content/Content.h"
#include "engine/content/ContentReader.h"
#include "engine/content/FileForm.h"
#include "foundation/files/Cipher.h"
#include "foundation/files/Deflate.h"
#include "foundation/files/Files.h"
#include "foundation/text/ByteText.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(Bundle) {
  type.Namespace("Engine");
}

constinit std::vector<Bundle*> Bundle::s_loaded;

namespace {

constexpr std::string_view c_mark = "QAB1";
constexpr std::string_view c_sceneEnding = ".scene";
constexpr uint32_t c_bestRatio = 1032;         // the best compression ratio that zlib can reach
constexpr uint32_t c_largestFile = 256 << 20;  // bytes of an unpacked file; a bundle must not use up all memory

std::string SceneName(std::string_view a_path) {
  // Without a slash, rfind returns npos and adding 1 wraps to 0, so nothing is removed.
  // "Levels/Start.scene" gives "Start". The path must end with c_sceneEnding.
  a_path.remove_prefix(a_path.rfind('/') + 1);
  return std::string(a_path.substr(0, a_path.size() - c_sceneEnding.size()));
}

}  // namespace

std::string Bundle::Write(const std::vector<File>& a_files) {
  ByteWriter table;
  std::string packed;
  table.Number(static_cast<uint32_t>(a_files.size()));
  for (const File& file : a_files) {
    const std::string bytes = Deflate::Compress(file.bytes);
    table.Text(file.path);
    table.Number(static_cast<uint32_t>(file.id));
    table.Number(static_cast<uint32_t>(bytes.size()));
    table.Number(static_cast<uint32_t>(file.bytes.size()));
    packed += bytes;
  }
  ByteWriter whole;
  whole.bytes = c_mark;
  whole.Number(Cipher::Crc32(table.bytes + packed));
  return whole.bytes + table.bytes + packed;
}

Ref<Bundle> Bundle::Open(std::string a_bytes, std::string* a_error) {
  try {
    return Ref<Bundle>::Adopt(new Bundle(std::move(a_bytes)));
  } catch (const ContentError& error) {
    if (a_error) *a_error = error.what();
    return nullptr;
  }
}

Ref<Bundle> Bundle::OpenFile(const std::string& a_path, std::string* a_error) {
  try {
    return Open(Files::Read(a_path), a_error);
  } catch (const FileError& error) {
    if (a_error) *a_error = error.what();
    return nullptr;
  }
}

Bundle::Bundle(std::string a_bytes) : m_bytes(std::move(a_bytes)) {
  ByteReader<ContentError> reader(m_bytes);
  if (!m_bytes.starts_with(c_mark)) throw ContentError("not a bundle");
  reader.Take(c_mark.size());
  if (reader.Number() != Cipher::Crc32(reader.rest)) throw ContentError("CRC Mismatch: the bundle is damaged");

  std::vector<std::pair<std::string, Packed>> files;
  for (uint32_t rest = reader.Number(); rest > 0; --rest) {
    std::string path = reader.Text();
    // Id 0 is not entered. If two files have the same id, the later one wins.
    if (const auto id = static_cast<int32_t>(reader.Number())) m_ids[id] = path;
    const uint32_t packedLength = reader.Number();
    const uint32_t length = reader.Number();
    // The division rounds down, so a packed size of 10 allows up to 11351 bytes: 11351 / 1032 is
    // 10, 11352 / 1032 is 11.
    if (length / c_bestRatio > packedLength || length > c_largestFile) {
      throw ContentError(path + " has an invalid length");
    }
    // The offset is still 0 because the files start after the table, whose end is not known yet.
    files.push_back({std::move(path), {0, packedLength, length}});
  }
  m_assets = std::make_unique<AssetTable>([this](const std::string& a_path) { return Read(a_path); });
  for (auto& [path, packed] : files) {
    // The reader drops bytes from the front, so the difference is the current position: with 100
    // bytes in all and 40 left, the file starts at 60.
    packed.offset = m_bytes.size() - reader.rest.size();
    reader.Take(packed.packedLength);
    if (path.ends_with(c_sceneEnding)) {
      m_scenes.push_back(SceneName(path));
    } else {
      m_assets->AddFile(path);
    }
    // Moves the path away, so this has to follow its other uses.
    m_files.emplace(std::move(path), packed);
  }
  // Has to be the last step: if the constructor throws, the destructor does not run and could not
  // remove the pointer.
  s_loaded.push_back(this);
}

Bundle::~Bundle() {
  Unload(Taken::Keep);
}

std::string Bundle::Read(const std::string& a_path) const {
  const Packed& packed = m_files.at(a_path);
  std::optional<std::string> bytes =
      Deflate::Decompress(std::string_view(m_bytes).substr(packed.offset, packed.packedLength), packed.length);
  if (!bytes) throw ContentError("the packed file is damaged");
  return std::move(*bytes);
}

Ref<EngineObject> Bundle::Load(const TypeInfo& a_class, std::string_view a_fileName) {
  return m_assets ? m_assets->LoadFile(a_class, a_fileName) : nullptr;
}

Ref<Operation> Bundle::LoadLater(const TypeInfo& a_class, std::string a_fileName) {
  // The captured Ref keeps the bundle alive until the load has run. If Unload comes first, Load
  // finds no asset table and the operation finishes with null.
  return Content::DoLater(
      [self = Ref<Bundle>(this), &a_class, name = std::move(a_fileName)] { return self->Load(a_class, name); });
}

void Bundle::Unload(Taken a_taken) {
  if (!m_assets) return;
  std::erase(s_loaded, this);
  if (a_taken == Taken::Destroy) m_assets->DestroyAll();
  AssetTable::Retire(std::move(m_assets));
  // m_files keeps offsets into the bytes dropped here, so Read must not be called from now on.
  // Load checks m_assets, and FindScene no longer sees this bundle.
  m_bytes = {};
}

bool Bundle::FindScene(const std::string& a_name, ContentFile& a_file) {
  for (const Bundle* bundle : s_loaded) {
    for (const auto& [path, packed] : bundle->m_files) {
      if (!path.ends_with(c_sceneEnding) || SceneName(path) != a_name) continue;
      a_file = {path, a_name, bundle->Read(path)};
      return true;
    }
  }
  return false;
}

std::string Bundle::FindPath(int32_t a_id) {
  for (const Bundle* bundle : s_loaded) {
    const auto found = bundle->m_ids.find(a_id);
    if (found != bundle->m_ids.end()) return found->second;
  }
  return "";
}

}  // namespace qorv
