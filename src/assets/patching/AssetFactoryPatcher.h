// The asset factory that the client uses on the device: takes content from bundles, and keeps the bundles up to date.
// It works on one step at a time. Who wants a step asks for it and waits until the patcher is ready again:
//
//   patcher.ChangeState(PatcherProcessState::DownloadPatchedBundles);
//   co_await While([&] { return patcher.ProcessState() != PatcherProcessState::Ready; });  // for ever once it is Dead
//   if (patcher.EndState() == PatcherEndState::PatchingComplete) ...
//
// It takes the place of AssetFactory where the lists below "ReflectionFiles/" name the two.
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

  // How a download of the patcher goes.
  struct PatchEventArgs {
    DownloadEvent Event = DownloadEvent::None;
    bool RequiresProgressBar = false;
    int64_t TotalDownloadBytes = 0;
    float OverallProgress = 0;
    PatcherEndState EndState = PatcherEndState::Unknown;
  };
  static Event<AssetFactoryPatcher*, const PatchEventArgs&> PatchingUpdate;

  // Whether content comes from bundles.
  static inline bool UseBundles = false;

  // The asset factory, if it is a patcher.
  static AssetFactoryPatcher* Instance() { return dynamic_cast<AssetFactoryPatcher*>(AssetFactory::Instance()); }

  void Initialize() override;
  bool BundlesEnabled() override { return !BundleBaseURL().empty(); }

  // Asks for a step. Ignored unless the patcher is ready.
  void ChangeState(PatcherProcessState a_newPatcherProcessState);
  PatcherProcessState ProcessState() const { return m_processState; }
  PatcherEndState EndState() const { return m_endState; }
  // The manifest that counts; none before the bundles of the program are loaded.
  const Ref<BundleManifest>& Bundles() const { return m_bundles; }
  // Under which the version of the root bundle is remembered whose content is complete.
  std::string RootVersionKey() const;

  // The codes whose content is wanted, in the order in which they were added.
  using Codes = std::span<const std::string>;
  void AddUnlockCodes(Codes a_codes);
  void RemoveUnlockCodes(Codes a_codes);
  void ClearUnlockCodes() { m_unlockCodes.clear(); }
  bool TestUnlockCodes(Codes a_codes) const;  // all of them are wanted
  std::string GetUnlockCodesAsString(std::string_view a_delimiter) const;
  // Needs a manifest.
  VerifyUnlockedContentResult VerifyUnlockedContent() const { return m_bundles->VerifyContent(m_unlockCodes); }
  // Adds the codes, and tells whether anything is missing then.
  bool IsPatchingNeeded(Codes a_unlockCodesToAdd);

  // Begins to load the bundle that holds the asset.
  void LoadBundleForAsset(int32_t a_id, bool a_addToExistingLoadedBundles);
  void LoadBundleForAsset(const AssetPath& a_assetPath, bool a_addToExistingLoadedBundles);

  using AssetFactory::LoadAsset;
  Ref<EngineObject> LoadAsset(const TypeInfo& a_class, const AssetPath& a_assetPath) override {
    return AssetFactory::LoadAsset(a_class, a_assetPath);
  }
  Routine AsyncLoadAssetNoAssetDereference(const TypeInfo& a_class, AssetPath a_assetPath,
                                           AsyncLoadDelegate a_delegate) override;

  // Whether this client may still play, by the list of versions on the web.
  using VersionCheckCompleteDelegate = std::function<void(bool a_versionChecked, bool a_outOfDate)>;
  static Routine CheckClientVersion(bool a_forceClientUpdate, VersionCheckCompleteDelegate a_delegate);
  static void QuitForUpdate();
  static void OpenUpdatePage();  // that of the device's store where no other is configured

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

  // The root bundle on the web, kept under that version.
  static Ref<AssetDownloadRequest> RootRequest(int32_t a_version);
  // Both throw when the bundle does not hold what it should.
  Routine LoadBundleManifest(Ref<AssetDownloadRequest> a_request, Ref<BundleManifest> a_bundleManifest,
                             int32_t a_version);
  Routine LoadAssetManifest(Ref<BundleManifest> a_bundleManifest);

  PatcherProcessState m_processState = PatcherProcessState::Uninitialized;
  PatcherEndState m_endState = PatcherEndState::Unknown;
  Ref<BundleManifest> m_playerBundleManifest;   // of the root bundle that ships with the program
  Ref<BundleManifest> m_currentBundleManifest;  // of the one that an earlier run has left
  Ref<BundleManifest> m_bundles;
  std::vector<std::string> m_unlockCodes;
};

}  // namespace qorv
