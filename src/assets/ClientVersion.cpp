/*
 * Normalises version and release texts and remembers the release per version in the preferences.
 * SetLocalRelease writes the value that IsUnpatched and LocalVersion look up under the same key.
 */
#include "assets/ClientVersion.h"

#include "engine/storage/Preferences.h"
#include "foundation/text/Letters.h"
#include "foundation/text/String_Extension.h"
#include "net/ClientConfig.h"

namespace qorv {

// Upper case makes "1.8a" and "1.8A" equal and gives them the same key, "RK_1.8A". The release
// keeps its case.
ClientVersion::ClientVersion(std::string_view a_version, std::string_view a_release)
    : m_version(ToUpper(Trim(a_version))), m_release(a_release == "r0" ? "" : Trim(a_release)) {}

ClientVersion ClientVersion::FromText(std::string_view a_versionRelease) {
  std::vector<std::string_view> parts = String_Extension::Split(a_versionRelease, {" ", "/"}, SplitOptions::DropEmpty);
  // Guarantees two parts: "1.8A" gets an empty release, and anything after the second part is
  // dropped.
  parts.resize(2);
  return {parts[0], parts[1]};
}

ClientVersion ClientVersion::ConfigVersion() {
  const ClientConfig& config = ClientConfig::Get();
  return {config.Get("AppVersion"), config.Get("Revision")};
}

void ClientVersion::SetLocalRelease() const {
  Preferences::Set(GetPlayerPrefReleaseKeyPrefix(), m_release);
  Preferences::Save();
}

bool ClientVersion::IsUnpatched() const {
  return !Preferences::Has(GetPlayerPrefReleaseKeyPrefix());
}

ClientVersion ClientVersion::LocalVersion() const {
  return IsUnpatched() ? *this : ClientVersion(m_version, Preferences::Get(GetPlayerPrefReleaseKeyPrefix(), ""));
}

}  // namespace qorv
