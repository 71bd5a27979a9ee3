#include "engine/content/ContentFolder.h"

#include <filesystem>
#include <fstream>
#include <optional>

#include "engine/content/Asset.h"
#include "engine/content/AssetTable.h"
#include "engine/content/ContentReader.h"
#include "foundation/files/Files.h"
#include "foundation/ids/HashAlgorithms.h"
#include "foundation/json/JsonTokens.h"
#include "foundation/text/ByteText.h"

namespace qorv {

std::string WriteTemplateIds(const TemplateIds& a_ids) {
  ByteWriter writer;
  writer.Number(static_cast<uint32_t>(a_ids.size()));
  for (const auto& [id, path] : a_ids) {
    writer.Number(static_cast<uint32_t>(id));
    writer.Text(path);
  }
  return std::move(writer.bytes);
}

TemplateIds ReadTemplateIds(std::string_view a_bytes) {
  ByteReader<ContentError> reader(a_bytes);
  TemplateIds ids;
  for (uint32_t rows = reader.Number(); rows > 0; --rows) {
    const int32_t id = static_cast<int32_t>(reader.Number());
    ids[id] = reader.Text();
  }
  return ids;
}

ContentFolder::ContentFolder(const std::string& a_folder) {
  AddAll(a_folder + "/resources", false);
  AddAll(a_folder + "/bundles", true);
  AddAll(a_folder + "/scenes", false);
  std::ifstream waiting(a_folder + "/waiting.txt");
  for (std::string path; std::getline(waiting, path);) {
    if (!path.empty()) m_waiting.insert(path);
  }
  std::map<std::string, std::string> names;
  for (const auto& [path, place] : m_files) {
    const auto [known, isNew] = names.emplace(path.substr(path.rfind('/') + 1), path);
    if (!isNew) m_faults.push_back(path + " and " + known->second + " have the same file name");
  }
}

void ContentFolder::AddAll(const std::string& a_folder, bool a_isBundles) {
  // Unreadable files and folders are skipped. They are reported like missing files when they are loaded.
  constexpr auto c_skips = std::filesystem::directory_options::skip_permission_denied;
  std::error_code error;
  std::filesystem::recursive_directory_iterator next(a_folder, c_skips, error);
  for (; next != std::filesystem::recursive_directory_iterator(); next.increment(error)) {
    const std::filesystem::directory_entry& entry = *next;
    if (!entry.is_regular_file(error)) continue;
    const std::string place = entry.path().string();
    const std::string path = place.substr(a_folder.size() + 1);
    if (entry.path().extension() == ".scene") {
      const auto [known, isNew] = m_scenes.emplace(entry.path().stem().string(), place);
      if (!isNew) m_faults.push_back(place + " and " + known->second + " are scenes with the same name");
    } else {
      const auto [known, isNew] = m_files.emplace(path, place);
      if (!isNew) m_faults.push_back(place + " and " + known->second + " have the same address");
    }
    if (a_isBundles) m_bundles[path.substr(0, path.find('/'))][path] = place;
  }
}

// Returns the member "id" of a JSON object, if it has one.
static std::optional<int64_t> ReadId(std::string a_text) {
  // Fast path for most files, including all large ones.
  if (a_text.find("\"id\"") == std::string::npos) return std::nullopt;
  JsonTokens tokens(std::move(a_text));
  tokens.Next();
  while (tokens.Next() && tokens.Kind() == JsonToken::Name) {
    if (tokens.Name() != "id") {
      tokens.Skip();
    } else {
      tokens.Next();
      return tokens.Integer();
    }
  }
  return std::nullopt;
}

TemplateIds ContentFolder::FindIds(std::vector<std::string>& a_faults) const {
  TemplateIds ids;
  auto add = [&](int64_t a_id, const std::string& a_path, bool a_isOwn) {
    if (a_id <= 0 || a_id > INT32_MAX) {
      a_faults.push_back(a_path + ": " + std::to_string(a_id) + " is not a template id");
      return;
    }
    const auto [known, isNew] = ids.emplace(static_cast<int32_t>(a_id), a_path);
    if (isNew || (!a_isOwn && AssetTable::AddressOf(known->second) == AssetTable::AddressOf(a_path))) return;
    a_faults.push_back(a_path + " and " + known->second + " have the same template id " + std::to_string(a_id));
  };
  for (const auto& [path, place] : m_files) {
    if (&AssetTable::ClassOf(path) == &TextResource::StaticType()) continue;
    std::ifstream file(place);
    if ((file >> std::ws).peek() != '{') {
      // Files that are not JSON, such as pictures and sounds, have no "id". Theirs is the hash of the address.
      add(HashAlgorithms::DJBHash(AssetTable::AddressOf(path)), path, false);
      continue;
    }
    try {
      if (const std::optional<int64_t> id = ReadId(Files::Read(place))) add(*id, path, true);
    } catch (const JsonError& error) {
      a_faults.push_back(path + ": " + error.what());
    }
  }
  return ids;
}

}  // namespace qorv
