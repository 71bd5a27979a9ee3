// The AssetFactory of the game. It loads content from bundles and keeps the bundles up to date. It performs one step at
// a time. Callers request a step and wait until the patcher is ready again:
//
//   patcher.ChangeState(PatcherProcessState::DownloadPatchedBundles);
//   co_await While([&] { return patcher.ProcessState() != PatcherProcessState::Ready; });  // never ends if it is Dead
//   if (patcher.EndState() == PatcherEndState::PatchingComplete) ...
//
// The files in "ReflectionFiles/" specify that it replaces AssetFactory.
#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

#include "assets/AssetFactory.h"
#include "assets/ILoadAsset.h"
#include "assets/bundles/BundleManifest.h"

namespace qorv {

class AssetFactoryPatcher : public AssetFactory, public ILoadAsset {
  QORV_TYPE(AssetFactoryPatcher, AssetFactory)
 public:
  static constexpr const char* NEXT_ROOT_VERSION_KEY = "NextRootVersion";
  static constexpr const char* STREAMING_ASSET_BUNDLE_PREFIX = "Player_";
  static constexpr const char* PLAYER_ROOT_BUNDLE = "Player_Root.ab";
  static constexpr const char* FAILED_TO_LOAD = "Failed to load {0} from bundle {1}";
  static constexpr const char* NO_TEXT = "Manifest {0} contains no text";
  static constexpr int32_t CACHE_CLIENT_VERSION_RESULT_TIME_SECS = 600;
  static constexpr float LOW_PRIORITY_TIMEOUT_LIMIT = 1.0f;

  // The progress of a download.
  struct PatchEventArgs {
    DownloadEvent Event = DownloadEvent::None;
    bool RequiresProgressBar = false;
    int64_t TotalDownloadBytes = 0;
    float OverallProgress = 0;
    PatcherEndState EndState = PatcherEndState::Unknown;
  };
  static Event<AssetFactoryPatcher*, const PatchEventArgs&> PatchingUpdate;

  // True if content is loaded from bundles.
  static inline bool UseBundles = false;

  // Returns the AssetFactory if it is a patcher, or null.
  static AssetFactoryPatcher* Instance() { return dynamic_cast<AssetFactoryPatcher*>(AssetFactory::Instance()); }

  void Initialize() override;
  bool BundlesEnabled() override { return !BundleBaseURL().empty(); }

  // Requests a step. Does nothing unless the patcher is ready.
  void ChangeState(PatcherProcessState a_newPatcherProcessState);
  PatcherProcessState ProcessState() const { return m_processState; }
  PatcherEndState EndState() const { return m_endState; }
  // The current manifest. Null until the bundles that were shipped with the program are loaded.
  const Ref<BundleManifest>& Bundles() const { return m_bundles; }
  // The preference that contains the version of the last root bundle whose content was downloaded completely.
  std::string RootVersionKey() const;

  // The unlock codes whose content is required, in the order of adding.
  using Codes = std::span<const std::string>;
  void AddUnlockCodes(Codes a_codes);
  void RemoveUnlockCodes(Codes a_codes);
  void ClearUnlockCodes() { m_unlockCodes.clear(); }
  bool TestUnlockCodes(Codes a_codes) const;  // true if all of the codes were added
  std::string GetUnlockCodesAsString(std::string_view a_delimiter) const;
  // Requires that Bundles is not null.
  VerifyUnlockedContentResult VerifyUnlockedContent() const { return m_bundles->VerifyContent(m_unlockCodes); }
  // Adds the codes. Returns true if required content is missing, or content for any code that was added so far.
  bool IsPatchingNeeded(Codes a_unlockCodesToAdd);

  // Start loading the bundle that contains the asset.
  void LoadBundleForAsset(int32_t a_id, bool a_addToExistingLoadedBundles);
  void LoadBundleForAsset(const AssetPath& a_assetPath, bool a_addToExistingLoadedBundles);

  using AssetFactory::LoadAsset;
  Ref<EngineObject> LoadAsset(const TypeInfo& a_class, const AssetPath& a_assetPath) override {
    return AssetFactory::LoadAsset(a_class, a_assetPath);
  }
  Routine AsyncLoadAssetNoAssetDereference(const TypeInfo& a_class, AssetPath a_assetPath,
                                           AsyncLoadDelegate a_delegate) override;

  // Checks whether this version of the client is still supported, according to a list on the server.
  using VersionCheckCompleteDelegate = std::function<void(bool a_versionChecked, bool a_outOfDate)>;
  static Routine CheckClientVersion(bool a_forceClientUpdate, VersionCheckCompleteDelegate a_delegate);
  static void QuitForUpdate();
  static void OpenUpdatePage();  // the configured page, or that of the device's store

 protected:
  Ref<EngineObject> LoadAssetNoValidate(const TypeInfo& a_class, const AssetPath& a_assetPath, const char* a_callerName,
                                        bool a_localize) override;
  Ref<Operation> AsyncLoadAssetNoValidate(const TypeInfo& a_class, const AssetPath& a_assetPath,
                                          bool a_localize) override;

 private:
  Routine Process();
  Routine ProcessStep(PatcherProcessState a_state);
  Routine LoadPlayerManifest();
  Routine Process_LoadingPlayerBundles();
  Routine LoadCachedManifest();
  Routine Process_CheckingForPatchOnWeb();
  Routine Process_DownloadingPatchedBundles(BundleManifest::Codes a_unlockCodes = {});

  Ref<BundleManifest> NewManifest();
  AssetDownloader::StatusCallback StatusCallback();
  void Callback(const AssetDownloader& a_downloader, DownloadEvent a_downloadEvent);

  // Creates a request for the root bundle on the server, which is cached under a_version.
  static Ref<AssetDownloadRequest> RootRequest(int32_t a_version);
  // Throw if the bundle does not contain the manifest.
  Routine LoadBundleManifest(Ref<AssetDownloadRequest> a_request, Ref<BundleManifest> a_bundleManifest,
                             int32_t a_version);
  Routine LoadAssetManifest(Ref<BundleManifest> a_bundleManifest);

  PatcherProcessState m_processState = PatcherProcessState::Uninitialized;
  PatcherEndState m_endState = PatcherEndState::Unknown;
  Ref<BundleManifest> m_playerBundleManifest;   // shipped with the program
  Ref<BundleManifest> m_currentBundleManifest;  // downloaded in an earlier session
  Ref<BundleManifest> m_bundles;
  std::vector<std::string> m_unlockCodes;
};

}  // namespace qorv
