// The version of the client, and the release of the content that it uses. The release that was last fetched for a
// version is remembered on the device. The empty release stands for the content that the client was built with.
#pragma once

#include <string>
#include <string_view>

namespace qorv {

class ClientVersion {
 public:
  static constexpr const char* RELEASE_KEY_PREFIX = "RK_";
  static constexpr char SEP = '/';

  ClientVersion() = default;
  ClientVersion(std::string_view a_version, std::string_view a_release);  // "r0" is the empty release
  // "1.8A/r12" or "1.8A r12".
  static ClientVersion FromText(std::string_view a_versionRelease);
  static ClientVersion ConfigVersion();  // that of the client's configuration; throws before that is loaded

  const std::string& Version() const { return m_version; }
  const std::string& Release() const { return m_release; }
  bool IsVersionEmpty() const { return m_version.empty(); }
  bool IsReleaseEmpty() const { return m_release.empty(); }
  std::string ToString() const { return m_release.empty() ? m_version : m_version + SEP + m_release; }

  std::string GetPlayerPrefReleaseKeyPrefix() const { return RELEASE_KEY_PREFIX + m_version; }
  void SetLocalRelease() const;
  bool IsUnpatched() const;            // no release was ever remembered for the version
  ClientVersion LocalVersion() const;  // with the release that is remembered

  bool operator==(const ClientVersion&) const = default;

 private:
  std::string m_version;
  std::string m_release;
};

}  // namespace qorv
