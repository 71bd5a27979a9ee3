// The version of the client and the release of its content. The last downloaded release is stored on the device for
// each version. An empty release is the content that was shipped with the client.
#pragma once

#include <string>
#include <string_view>

namespace qorv {

class ClientVersion {
 public:
  static constexpr const char* RELEASE_KEY_PREFIX = "RK_";
  static constexpr char SEP = '/';

  ClientVersion() = default;
  ClientVersion(std::string_view a_version, std::string_view a_release);  // "r0" is converted to the empty release
  // Parses "1.8A/r12" or "1.8A r12".
  static ClientVersion FromText(std::string_view a_versionRelease);
  static ClientVersion ConfigVersion();  // the version in ClientConfig; throws if that is not loaded yet

  const std::string& Version() const { return m_version; }
  const std::string& Release() const { return m_release; }
  bool IsVersionEmpty() const { return m_version.empty(); }
  bool IsReleaseEmpty() const { return m_release.empty(); }
  std::string ToString() const { return m_release.empty() ? m_version : m_version + SEP + m_release; }

  std::string GetPlayerPrefReleaseKeyPrefix() const { return RELEASE_KEY_PREFIX + m_version; }
  void SetLocalRelease() const;
  bool IsUnpatched() const;            // true if no release is stored for this version
  ClientVersion LocalVersion() const;  // this version with the stored release

  bool operator==(const ClientVersion&) const = default;

 private:
  std::string m_version;
  std::string m_release;
};

}  // namespace qorv
