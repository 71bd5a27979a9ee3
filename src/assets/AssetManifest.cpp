/*
 * Keeps three maps in memory: id to path, path to id, and file name to id. Loading decodes the
 * complete list before it enters the first row, so damaged data leaves the maps empty. Add is the
 * one place that enters rows, and if a path or file name occurs twice, the later id wins. Lookups
 * use find and therefore never insert a row.
 */
#include "assets/AssetManifest.h"

#include "assets/AssetFactory.h"
#include "assets/LocaleManifest.h"
#include "engine/content/Asset.h"
#include "foundation/ids/HashAlgorithms.h"
#include "foundation/json/JsonRecords.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(AMEntry) {
  QORV_FIELDS(id, ap);
}
QORV_DESCRIBE_STRUCT(AMList) {
  QORV_FIELDS(items);
}
QORV_DESCRIBE(AssetManifest) {}

AssetManifest::OnAssetHashConflict AssetManifest::sm_OnAssetHashConflict;

std::string AMList::ToByteArray() const {
  ByteWriter writer;
  writer.Number(static_cast<uint32_t>(items.size()));
  for (const AMEntry& entry : items) {
    writer.Number(static_cast<uint32_t>(entry.id));
    writer.Text(entry.ap);
  }
  return std::move(writer.bytes);
}

AMList AMList::FromByteArray(std::string_view a_bytes) {
  AMList list;
  // The count is written first, as a 32-bit number. Data too short to hold it gives an empty list
  // instead of an error.
  if (a_bytes.size() < 4) return list;
  ManifestReader reader(a_bytes);
  list.items.resize(reader.Count(5));
  for (AMEntry& entry : list.items) {
    entry.id = reader.Int();
    entry.ap = reader.Text();
  }
  return list;
}

void AssetManifest::Load() {
  Clear();
  try {
    Load(LoadAsset<TextResource>(AssetPath(MANIFEST_PATHS[0])), ManifestType::BINARY);
  } catch (const std::exception&) {  // treated like a missing manifest
  }
}

void AssetManifest::Load(const Ref<TextResource>& a_text, ManifestType a_type) {
  Clear();
  if (!a_text) return;
  AMList list;
  if (a_type == ManifestType::BINARY) list = AMList::FromByteArray(a_text->Bytes());
  if (a_type == ManifestType::JSON) list = FromJson<AMList>(std::string(a_text->Text()));
  m_assetByID.reserve(list.items.size());
  m_idByName.reserve(list.items.size());
  m_idByObjectName.reserve(list.items.size());
  for (const AMEntry& entry : list.items) Add(entry.id, AssetPath(entry.ap), true);
}

void AssetManifest::Add(int32_t a_id, const AssetPath& a_assetPath, bool a_loading) {
  // a_loading prevents endless recursion: at the first entry of a load the manifest is still
  // empty, and Load would be called again.
  if (!a_loading && IsEmpty()) Load();
  const auto known = m_assetByID.find(a_id);
  if (known != m_assetByID.end() && known->second != a_assetPath && sm_OnAssetHashConflict) {
    // The handler is not asked if both paths hash to this id, as can happen when they differ only
    // in their extension. If it refuses, all three maps stay as they were.
    const bool isHashOfBoth = GetAssetHashCode(a_assetPath) == a_id && GetAssetHashCode(known->second) == a_id;
    if (!isHashOfBoth && !sm_OnAssetHashConflict(a_assetPath, known->second)) return;
  }
  m_idByName[a_assetPath] = a_id;
  m_idByObjectName[a_assetPath.FileNameWithoutExtension()] = a_id;
  m_assetByID[a_id] = a_assetPath;
}

void AssetManifest::Reassign(AssetPath a_assetPath, int32_t a_newID) {
  Remove(a_assetPath);
  Add(a_newID, a_assetPath);
}

// Takes a copy because a caller may pass the reference returned by operator[]. The first erase
// would destroy that path while it is still needed.
void AssetManifest::Remove(AssetPath a_assetPath) {
  if (IsEmpty()) Load();
  const auto row = m_idByName.find(a_assetPath);
  if (row == m_idByName.end()) return;
  m_assetByID.erase(row->second);
  m_idByName.erase(row);
  m_idByObjectName.erase(a_assetPath.FileNameWithoutExtension());
}

void AssetManifest::Remove(int32_t a_id) {
  if (IsEmpty()) Load();
  // The extracted node keeps the path alive after the row has left the map, for the two erases
  // below.
  const auto row = m_assetByID.extract(a_id);
  if (!row) return;
  m_idByName.erase(row.mapped());
  m_idByObjectName.erase(row.mapped().FileNameWithoutExtension());
}

void AssetManifest::Clear() {
  m_assetByID.clear();
  m_idByName.clear();
  m_idByObjectName.clear();
}

const AssetPath& AssetManifest::operator[](int32_t a_id) const {
  static const AssetPath none;
  const auto row = m_assetByID.find(a_id);
  return row == m_assetByID.end() ? none : row->second;
}

int32_t AssetManifest::operator[](const AssetPath& a_assetPath) const {
  const auto row = m_idByName.find(a_assetPath);
  return row == m_idByName.end() ? 0 : row->second;
}

int32_t AssetManifest::IDOfObjectName(const std::string& a_name) const {
  const auto row = m_idByObjectName.find(a_name);
  return row == m_idByObjectName.end() ? 0 : row->second;
}

int32_t AssetManifest::GetAssetHashCode(const AssetPath& a_assetPath) {
  // Clearing the top bit keeps the id from being negative: a hash of 0x80000005 gives 5.
  return static_cast<int32_t>(HashAlgorithms::DJBHash(a_assetPath.PathWithoutExtension()) & 0x7FFFFFFF);
}

Ref<LocaleManifest> AssetManifest::Locale() {
  const AssetFactory* factory = AssetFactory::Instance();
  return factory ? factory->Locale : nullptr;
}

}  // namespace qorv
