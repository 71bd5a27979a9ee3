// The list of content bundles in the manifest of a release, with its binary and JSON form. Written by the packer and
// read from a root bundle by the game.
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
  static Ref<BMEntry> FromStream(ManifestReader& a_reader);  // throws ManifestError if the data is damaged

  bool HasRequiredCodes() const { return !m_requiredCodes.empty(); }
  bool IsRequiredDownload() const { return m_includedInPlayer || m_alwaysDownloaded || m_alwaysLoaded; }
  // True if the bundle was shipped with the program, in the required version as far as that is known.
  bool IsPlayerBundle() const {
    return m_includedInPlayer && (m_rootBundleVersion == 0 || m_rootBundleVersion == m_version);
  }
  bool IsPatchingRequired() const;  // true if the bundle is not on the device
  bool IsPredownloadEligible() const { return IsRequiredDownload() && IsPatchingRequired(); }
  // a_rootEntry is the entry of the same bundle in the manifest that was shipped with the program, or null if there is
  // none.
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
  std::vector<std::string> m_zassets;  // with extension
  std::vector<std::string> m_requiredBundleNames;
  std::vector<std::string> m_requiredCodes;

  // These fields are not stored.
  bool m_loadedInMemory = false;
  Ref<Bundle> m_assetBundle;

 private:
  int32_t m_rootBundleVersion = 0;  // version that was shipped with the program; 0: unknown, -1: none
};

class BMList : public Object {
  QORV_TYPE(BMList, Object)
 public:
  BMList() = default;
  std::string ToByteArray() const;
  // Returns null if there are less than 12 bytes. Throws ManifestError if the data is damaged.
  static Ref<BMList> FromByteArray(std::string_view a_bytes);

  // Adds indirect dependencies to the required bundles of each entry. Throws ManifestError and changes nothing if a
  // required bundle is missing.
  void FlattenRequiredBundles();

  std::vector<Ref<BMEntry>> items;

 private:
  void AddNestedRequiredBundles(const BMEntry& a_be, std::vector<std::string>& a_requiredBundleNames) const;
};

}  // namespace qorv
