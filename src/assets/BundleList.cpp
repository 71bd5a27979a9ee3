/*
 * Converts the bundle list to and from its binary form, decides whether a bundle has to be
 * downloaded, and expands dependencies. The binary form is a count followed by the entries,
 * without field names or tags, so BMEntry::Write and BMEntry::FromStream must handle the same
 * fields in the same order. SetRootBundleVersion has to run before IsPatchingRequired if the
 * shipped version is to be taken into account.
 */
#include "assets/BundleList.h"

#include <algorithm>
#include <unordered_map>

#include "engine/content/Bundle.h"
#include "engine/net/DownloadCache.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(BMEntry) {
  QORV_FIELDS(m_id, m_name, m_version, m_size, m_crc, m_includedInPlayer, m_alwaysLoaded, m_alwaysDownloaded, m_zscenes,
              m_zassets, m_requiredBundleNames, m_requiredCodes);
}
QORV_DESCRIBE(BMList) {
  QORV_FIELDS(items);
}

namespace {

void WriteTexts(ByteWriter& a_writer, const std::vector<std::string>& a_texts) {
  a_writer.Number(static_cast<uint32_t>(a_texts.size()));
  for (const std::string& text : a_texts) a_writer.Text(text);
}

std::vector<std::string> ReadTexts(ManifestReader& a_reader) {
  const int32_t count = a_reader.Int();
  std::vector<std::string> texts;
  if (count <= 0) return texts;
  // Even an empty text needs at least one byte for its length, so a count above the number of
  // bytes left must be wrong. With 40 bytes left, a count of 1000000 throws here, before resize
  // allocates memory for it.
  if (static_cast<size_t>(count) > a_reader.rest.size()) throw ManifestError("the file is cut short");
  texts.resize(static_cast<size_t>(count));
  for (std::string& text : texts) text = a_reader.Text();
  return texts;
}

}  // namespace

BMEntry::BMEntry(uint8_t a_id, std::string a_name, int32_t a_version, uint32_t a_size, uint32_t a_nCrc)
    : m_id(a_id), m_name(std::move(a_name)), m_version(a_version), m_size(a_size), m_crc(a_nCrc) {}

void BMEntry::Write(ByteWriter& a_writer) const {
  a_writer.bytes += static_cast<char>(m_id);
  a_writer.Text(m_name);
  a_writer.Number(static_cast<uint32_t>(m_version));
  a_writer.Number(m_size);
  a_writer.Number(m_crc);
  for (const bool flag : {m_includedInPlayer, m_alwaysLoaded, m_alwaysDownloaded}) a_writer.bytes += flag ? '\1' : '\0';
  for (const auto* texts : {&m_zscenes, &m_zassets, &m_requiredBundleNames, &m_requiredCodes}) {
    WriteTexts(a_writer, *texts);
  }
}

Ref<BMEntry> BMEntry::FromStream(ManifestReader& a_reader) {
  // The version shipped with the program is not part of the data, so it stays 0 (unknown) and
  // IsPlayerBundle relies on the flag alone until SetRootBundleVersion is called.
  Ref<BMEntry> entry = New<BMEntry>();
  entry->m_id = a_reader.Byte();
  entry->m_name = a_reader.Text();
  entry->m_version = a_reader.Int();
  entry->m_size = a_reader.Number();
  entry->m_crc = a_reader.Number();
  entry->m_includedInPlayer = a_reader.Byte() != 0;
  entry->m_alwaysLoaded = a_reader.Byte() != 0;
  entry->m_alwaysDownloaded = a_reader.Byte() != 0;
  entry->m_zscenes = ReadTexts(a_reader);
  entry->m_zassets = ReadTexts(a_reader);
  entry->m_requiredBundleNames = ReadTexts(a_reader);
  entry->m_requiredCodes = ReadTexts(a_reader);
  return entry;
}

bool BMEntry::IsPatchingRequired() const {
  // The cache is asked for this exact version, so an older download of the same bundle does not
  // count.
  return !IsPlayerBundle() && !DownloadCache::Contains(m_name, m_version);
}

// The manifest of a newer release may mark bundles as shipped that only a later version of the program contains.
void BMEntry::SetRootBundleVersion(const BMEntry* a_rootEntry) {
  // Differs from 0, which means unknown and would make IsPlayerBundle trust the flag. As -1 does
  // not match a real version, the bundle is looked up in the download cache instead.
  constexpr int32_t c_noCopy = -1;
  const bool hasCopy = a_rootEntry && a_rootEntry->m_includedInPlayer;
  // If this entry has version 7 and the shipped one version 5, 5 is stored, IsPlayerBundle returns
  // false and version 7 must be downloaded. Entries without the flag need no value, since
  // IsPlayerBundle is false for them anyway.
  if (m_includedInPlayer) m_rootBundleVersion = hasCopy ? a_rootEntry->m_version : c_noCopy;
}

std::string BMList::ToByteArray() const {
  ByteWriter writer;
  writer.Number(static_cast<uint32_t>(items.size()));
  for (const Ref<BMEntry>& entry : items) entry->Write(writer);
  // A member of a local variable is not moved implicitly on return, so without std::move the whole
  // text would be copied.
  return std::move(writer.bytes);
}

Ref<BMList> BMList::FromByteArray(std::string_view a_bytes) {
  // 33 bytes fit an entry with an empty name and empty lists, if a number takes 4 bytes and an
  // empty text 1: 1 for the id, 1 for the name, 12 for three numbers, 3 for the flags and 16 for
  // four counts.
  constexpr size_t c_shortest = 12, c_smallestEntry = 33;
  if (a_bytes.size() < c_shortest) return nullptr;
  ManifestReader reader(a_bytes);
  Ref<BMList> list = New<BMList>();
  list->items.resize(reader.Count(c_smallestEntry));
  for (Ref<BMEntry>& entry : list->items) entry = BMEntry::FromStream(reader);
  return list;
}

void BMList::FlattenRequiredBundles() {
  // The results are collected here first and assigned only after all entries succeeded. An
  // exception thrown on the way therefore leaves the list as it was, and no entry is expanded from
  // already expanded data.
  std::unordered_map<std::string, std::vector<std::string>> flattened;
  for (const Ref<BMEntry>& entry : items) {
    std::vector<std::string> names;
    AddNestedRequiredBundles(*entry, names);
    flattened[entry->m_name] = std::move(names);
  }
  for (const Ref<BMEntry>& entry : items) entry->m_requiredBundleNames = flattened[entry->m_name];
}

void BMList::AddNestedRequiredBundles(const BMEntry& a_be, std::vector<std::string>& a_requiredBundleNames) const {
  for (const std::string& name : a_be.m_requiredBundleNames) {
    // Skipping known names removes duplicates and also ends cycles, because a name is added before
    // its own requirements are followed. If A requires B and B requires C, A gets B, C. If A and B
    // require each other, A gets B, A and the recursion stops.
    if (std::ranges::find(a_requiredBundleNames, name) != a_requiredBundleNames.end()) continue;
    a_requiredBundleNames.push_back(name);
    const auto needed = std::ranges::find(items, name, [](const Ref<BMEntry>& a_entry) { return a_entry->m_name; });
    // Names the entry that directly requires the missing bundle, which may be deep below the one
    // being expanded.
    if (needed == items.end()) throw ManifestError("Failed to find " + name + " required by " + a_be.m_name);
    AddNestedRequiredBundles(**needed, a_requiredBundleNames);
  }
}

}  // namespace qorv
