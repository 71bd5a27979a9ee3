// What the manifest of a release says about its content bundles, in its two stored forms. The game reads it out of a
// root bundle; the packer writes it.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "assets/ManifestReader.h"
#include "foundation/Ref.h"

namespace qorv {

class Bundle;

class BMEntry : public Object {
  QORV_TYPE(BMEntry, Object)
 public:
  BMEntry() = default;
  BMEntry(uint8_t a_id, std::string a_name, int32_t a_version, uint32_t a_size, uint32_t a_nCrc);

  void Write(ByteWriter& a_writer) const;
  static Ref<BMEntry> FromStream(ManifestReader& a_reader);  // throws ManifestError

  bool HasRequiredCodes() const { return !m_requiredCodes.empty(); }
  bool IsRequiredDownload() const { return m_includedInPlayer || m_alwaysDownloaded || m_alwaysLoaded; }
  // The copy that ships with the program is the wanted one, or no other is known.
  bool IsPlayerBundle() const {
    return m_includedInPlayer && (m_rootBundleVersion == 0 || m_rootBundleVersion == m_version);
  }
  bool IsPatchingRequired() const;  // it is not on the device
  bool IsPredownloadEligible() const { return IsRequiredDownload() && IsPatchingRequired(); }
  // From the entry of the same bundle in the manifest that ships with the program; none when that does not list it.
  void SetRootBundleVersion(const BMEntry* a_rootEntry);

  uint8_t m_id = 0;
  std::string m_name;  // "Lang.ab"
  int32_t m_version = 0;
  uint32_t m_size = 0;
  uint32_t m_crc = 0;
  bool m_includedInPlayer = false;
  bool m_alwaysLoaded = false;
  bool m_alwaysDownloaded = false;
  std::vector<std::string> m_zscenes;
  std::vector<std::string> m_zassets;  // file names with their extension
  std::vector<std::string> m_requiredBundleNames;
  std::vector<std::string> m_requiredCodes;

  // Not stored.
  bool m_loadedInMemory = false;
  Ref<Bundle> m_assetBundle;

 private:
  int32_t m_rootBundleVersion = 0;  // of the shipped copy; 0: not known
};

class BMList : public Object {
  QORV_TYPE(BMList, Object)
 public:
  BMList() = default;
  std::string ToByteArray() const;
  // None for less than 12 bytes; throws ManifestError when it is damaged.
  static Ref<BMList> FromByteArray(std::string_view a_bytes);

  // Puts in place of the bundles that each one needs itself all those that are needed for it. Throws ManifestError, and
  // changes nothing, when one of them is missing.
  void FlattenRequiredBundles();

  std::vector<Ref<BMEntry>> items;

 private:
  void AddNestedRequiredBundles(const BMEntry& a_be, std::vector<std::string>& a_requiredBundleNames) const;
};

}  // namespace qorv
