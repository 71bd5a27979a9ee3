// The content bundles of one release: which of them are on the device, which have to be fetched, and which are loaded.
// The patcher holds the manifest that counts (AssetFactoryPatcher::Bundles). Main thread only; names are exact.
//
// Unlock codes name groups of content. Bundles that ship with the program or are always wanted belong on the device
// whatever the codes; any other does when one of its codes is given.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "assets/BundleList.h"
#include "assets/download/AssetDownloader.h"
#include "assets/patching/PatcherStates.h"
#include "engine/routines/Operation.h"

namespace qorv {

class TextResource;

class BundleManifest final : public Object {
 public:
  static constexpr const char* MANIFEST_FILE = "BundleManifest";
  static constexpr const char* MANIFEST_FILES[] = {"BundleManifest.bytes", "BundleManifestJSON.txt"};
  static constexpr const char* ROOT_NAME = "Root";
  static constexpr const char* ROOT_BUNDLE = "Root.ab";
  static constexpr const char* LANG_NAME = "Lang";
  static constexpr const char* LANG_BUNDLE = "Lang.ab";

  enum class VerifyUnlockedContentResult : int32_t { Error, Valid, MissingOptional, MissingRequired };
  using Codes = std::vector<std::string>;

  // The callback hears how the downloads of this manifest go.
  explicit BundleManifest(AssetDownloader::StatusCallback a_statusCallback = nullptr);

  // Once. IsValid tells whether it went well.
  void Load(const TextResource& a_text, ManifestType a_manifestType, int32_t a_version);
  // So that a newer release of a bundle that ships with the program is downloaded.
  void ImportPlayerManifestSettings(const BundleManifest& a_playerBundleManifest);
  // What is loaded there is loaded here too, unless it is another version.
  BundleManifest& InheritState(const BundleManifest& a_bundleManifest);

  bool IsValid() const { return m_isValid; }
  int32_t Crc() const { return m_crc; }          // equal for equal files
  int32_t Version() const { return m_version; }  // its root bundle was fetched under; 0: ships with the program
  PatcherEndState EndState = PatcherEndState::Unknown;
  // Of the last request that failed in the latest download.
  AssetDownloadResultCode LastErrorCode() const { return m_lastErrorCode; }
  const std::string& LastErrorText() const { return m_lastErrorText; }

  const std::vector<Ref<BMEntry>>& BundleList() const { return m_bundleList; }
  Ref<Bundle> operator[](std::string_view a_bundleName) const;  // none unless it is loaded
  // Empty when no bundle holds it.
  std::string GetBundleName(std::string_view a_assetName) const;
  std::string GetBundleNameForScene(std::string_view a_sceneName) const;
  bool IsBundleLoaded(std::string_view a_bundleName) const;
  bool IsBundleLoading(std::string_view a_bundleName) const;
  bool IsSceneBundleLoaded(std::string_view a_sceneName) const;
  // Whether all is on the device that belongs there.
  VerifyUnlockedContentResult VerifyContent(const Codes& a_activeUnlockCodes = {}) const;
  // The same for one bundle and those that it needs.
  bool VerifyRequiredBundles(const std::string& a_bundleName, bool a_mustBeInMemory) const;

  static Ref<AssetDownloadRequest> CreateDownloadRequest(const Ref<BMEntry>& a_be, const std::string& a_bundleUrl);
  Ref<AssetDownloadRequest> CreateDownloadRequest(std::string_view a_bundleName) const;  // none for an unknown name

  // Fetches what VerifyContent misses. Failures show in LastErrorCode.
  Routine DownloadContent(Codes a_activeUnlockCodes = {});
  // Loads it with the bundles that it needs. Unless told to add, unloads what is neither needed nor always loaded.
  Routine LoadBundle(std::string a_bundleName, bool a_addToExistingLoadedBundles, bool a_reloadBundle);
  Routine LoadBundleForScene(std::string a_sceneName);
  // All of them. What was taken from them lives on.
  Routine UnloadAsync();
  void Unload();

  // Out of loaded bundles only, by the file's name; none when there is no such asset.
  template <class T>
  auto LoadAsset(std::string_view a_assetName) const {
    return As<T>(LoadAsset(T::StaticType(), a_assetName));
  }
  Ref<EngineObject> LoadAsset(const TypeInfo& a_class, std::string_view a_assetName) const;
  Ref<Operation> AsyncLoadAsset(const TypeInfo& a_class, const std::string& a_assetName) const;

 private:
  using Entries = std::vector<Ref<BMEntry>>;
  using Index = std::map<std::string, Ref<BMEntry>, std::less<>>;

  static Ref<BMEntry> Find(const Index& a_index, std::string_view a_name);
  void Add(const Ref<BMEntry>& a_entry);
  bool IsAnyMissing(const BMEntry& a_entry) const;  // it, or one that it needs
  static bool IsLoadedWith(const BMEntry& a_entry, const BMEntry& a_target);
  Routine DownloadBundles(Entries a_download, bool a_doNotKeepLoaded);
  void OnBundleFetched(const AssetDownloadRequest& a_request, bool a_doNotKeepLoaded, bool& a_cancel,
                       std::string& a_cancelReason);
  static Routine UnloadBundle(Ref<BMEntry> a_be);

  const AssetDownloader::StatusCallback m_statusCallback;
  bool m_isValid = false;
  int32_t m_crc = 0;
  int32_t m_version = 0;
  AssetDownloadResultCode m_lastErrorCode = AssetDownloadResultCode::None;
  std::string m_lastErrorText;
  Entries m_bundleList;
  std::vector<std::string> m_pendingBundles;  // that are being loaded
  Index m_bundlesByName;
  Index m_bundlesByScene;
  Index m_bundlesByAssetName;
};
using VerifyUnlockedContentResult = BundleManifest::VerifyUnlockedContentResult;
QORV_ENUM(BundleManifest::VerifyUnlockedContentResult)

}  // namespace qorv
