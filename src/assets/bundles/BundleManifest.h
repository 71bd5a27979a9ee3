// The content bundles of a release: which of them are on the device, which have to be downloaded, and which are loaded.
// AssetFactoryPatcher::Bundles returns the current manifest. Main thread only. Names are case-sensitive.
//
// Unlock codes stand for groups of content. Bundles that are shipped with the program, always downloaded or always
// loaded are required on the device in any case. Other bundles are required if one of their codes is active.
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

  // a_statusCallback is called during all downloads of this manifest.
  explicit BundleManifest(AssetDownloader::StatusCallback a_statusCallback = nullptr);

  // Must be called only once. IsValid returns whether it was successful.
  void Load(const TextResource& a_text, ManifestType a_manifestType, int32_t a_version);
  // Must be called so that newer releases of bundles which were shipped with the program are downloaded.
  void ImportPlayerManifestSettings(const BundleManifest& a_playerBundleManifest);
  // Takes over the bundles that a_bundleManifest has loaded, if they have the same version.
  BundleManifest& InheritState(const BundleManifest& a_bundleManifest);

  bool IsValid() const { return m_isValid; }
  int32_t Crc() const { return m_crc; }  // checksum of the manifest file
  // Version under which the root bundle was downloaded; 0 if it was shipped with the program.
  int32_t Version() const { return m_version; }
  PatcherEndState EndState = PatcherEndState::Unknown;
  // The error of the last failed request in the latest download.
  AssetDownloadResultCode LastErrorCode() const { return m_lastErrorCode; }
  const std::string& LastErrorText() const { return m_lastErrorText; }

  const std::vector<Ref<BMEntry>>& BundleList() const { return m_bundleList; }
  Ref<Bundle> operator[](std::string_view a_bundleName) const;  // null if the bundle is not loaded
  // Return an empty text if no bundle contains the asset or scene.
  std::string GetBundleName(std::string_view a_assetName) const;
  std::string GetBundleNameForScene(std::string_view a_sceneName) const;
  bool IsBundleLoaded(std::string_view a_bundleName) const;
  bool IsBundleLoading(std::string_view a_bundleName) const;
  bool IsSceneBundleLoaded(std::string_view a_sceneName) const;
  // Checks whether all required bundles are on the device.
  VerifyUnlockedContentResult VerifyContent(const Codes& a_activeUnlockCodes = {}) const;
  // Checks a single bundle, the bundles that it requires, and those that are always loaded.
  bool VerifyRequiredBundles(const std::string& a_bundleName, bool a_mustBeInMemory) const;

  static Ref<AssetDownloadRequest> CreateDownloadRequest(const Ref<BMEntry>& a_be, const std::string& a_bundleUrl);
  // Null if there is no such bundle.
  Ref<AssetDownloadRequest> CreateDownloadRequest(std::string_view a_bundleName) const;

  // Downloads the bundles that are missing according to VerifyContent. LastErrorCode returns whether this has failed.
  Routine DownloadContent(Codes a_activeUnlockCodes = {});
  // Loads the bundle, those that it requires, and those that are always loaded. Unless a_addToExistingLoadedBundles is
  // set, unloads all others. If the bundle is loaded already, does nothing unless a_reloadBundle is set.
  Routine LoadBundle(std::string a_bundleName, bool a_addToExistingLoadedBundles, bool a_reloadBundle);
  // Like LoadBundle, but if the scene's bundle is loaded already, loads missing bundles that it requires.
  Routine LoadBundleForScene(std::string a_sceneName);
  // Unload all bundles. Assets that are still referenced stay alive.
  Routine UnloadAsync();
  void Unload();

  // Search only loaded bundles, by file name. Return null if there is no such asset.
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
  bool IsAnyMissing(const BMEntry& a_entry) const;  // true if the bundle or one that it requires is missing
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
  std::vector<std::string> m_pendingBundles;  // names of the bundles that are being loaded
  Index m_bundlesByName;
  Index m_bundlesByScene;
  Index m_bundlesByAssetName;
};
using VerifyUnlockedContentResult = BundleManifest::VerifyUnlockedContentResult;
QORV_ENUM(BundleManifest::VerifyUnlockedContentResult)

}  // namespace qorv
