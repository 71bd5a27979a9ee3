#include "assets/bundles/BundleManifest.h"

#include <algorithm>
#include <set>

#include "assets/AssetFactory.h"
#include "engine/content/Asset.h"
#include "engine/content/Bundle.h"
#include "engine/content/Content.h"
#include "engine/net/DownloadCache.h"
#include "foundation/files/Cipher.h"
#include "foundation/json/JsonRecords.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(BundleManifest::VerifyUnlockedContentResult) {
  QORV_MEMBERS(BundleManifest::VerifyUnlockedContentResult, Error, Valid, MissingOptional, MissingRequired);
}

using Result = BundleManifest::VerifyUnlockedContentResult;

static bool Contains(const std::vector<std::string>& a_names, const std::string& a_name) {
  return std::ranges::find(a_names, a_name) != a_names.end();
}

BundleManifest::BundleManifest(AssetDownloader::StatusCallback a_statusCallback)
    : m_statusCallback(std::move(a_statusCallback)) {}

// --- Reading ---

void BundleManifest::Load(const TextResource& a_text, ManifestType a_manifestType, int32_t a_version) {
  m_crc = static_cast<int32_t>(Cipher::Crc32(a_text.Bytes()));
  m_version = a_version;
  try {
    Ref<BMList> list;
    if (a_manifestType == ManifestType::BINARY) list = BMList::FromByteArray(a_text.Bytes());
    if (a_manifestType == ManifestType::JSON) list = FromJson<Ref<BMList>>(std::string(a_text.Text()));
    if (!list) {
      log::Final(AssetFactory::SubSys.Error() + "Failed to load BundleList class from asset.");
      return;
    }
    for (const Ref<BMEntry>& entry : list->items) Add(entry);
    m_isValid = true;
  } catch (const std::exception&) {  // IsValid remains false
  }
}

void BundleManifest::Add(const Ref<BMEntry>& a_entry) {
  if (!m_bundlesByName.emplace(a_entry->m_name, a_entry).second) throw ManifestError("duplicate bundle name");
  for (const std::string& scene : std::exchange(a_entry->m_zscenes, {})) {
    if (!m_bundlesByScene.emplace(scene, a_entry).second) throw ManifestError("duplicate scene name");
  }
  for (const std::string& asset : std::exchange(a_entry->m_zassets, {})) m_bundlesByAssetName[asset] = a_entry;
  m_bundleList.push_back(a_entry);
  if (DownloadCache::Contains(a_entry->m_name, a_entry->m_version)) {
    DownloadCache::Touch(a_entry->m_name, a_entry->m_version);
  }
}

void BundleManifest::ImportPlayerManifestSettings(const BundleManifest& a_playerBundleManifest) {
  for (const Ref<BMEntry>& entry : m_bundleList) {
    entry->SetRootBundleVersion(Find(a_playerBundleManifest.m_bundlesByName, entry->m_name).Get());
  }
}

BundleManifest& BundleManifest::InheritState(const BundleManifest& a_bundleManifest) {
  if (&a_bundleManifest == this) return *this;
  for (const Ref<BMEntry>& entry : m_bundleList) {
    const Ref<BMEntry> before = Find(a_bundleManifest.m_bundlesByName, entry->m_name);
    const bool isSame = before && before->m_version == entry->m_version;
    if (isSame && before->m_loadedInMemory) entry->m_assetBundle = before->m_assetBundle;
    // The bundle may have been unloaded while another manifest was in use.
    if (entry->m_assetBundle && !entry->m_assetBundle->Loaded()) entry->m_assetBundle = nullptr;
    entry->m_loadedInMemory = static_cast<bool>(entry->m_assetBundle);
  }
  return *this;
}

// --- State of the bundles ---

Ref<BMEntry> BundleManifest::Find(const Index& a_index, std::string_view a_name) {
  const auto found = a_index.find(a_name);
  return found == a_index.end() ? nullptr : found->second;
}

Ref<Bundle> BundleManifest::operator[](std::string_view a_bundleName) const {
  const Ref<BMEntry> entry = Find(m_bundlesByName, a_bundleName);
  return entry ? entry->m_assetBundle : nullptr;
}
std::string BundleManifest::GetBundleName(std::string_view a_assetName) const {
  const Ref<BMEntry> entry = Find(m_bundlesByAssetName, a_assetName);
  return entry ? entry->m_name : "";
}
std::string BundleManifest::GetBundleNameForScene(std::string_view a_sceneName) const {
  const Ref<BMEntry> entry = Find(m_bundlesByScene, a_sceneName);
  return entry ? entry->m_name : "";
}
bool BundleManifest::IsBundleLoaded(std::string_view a_bundleName) const {
  const Ref<BMEntry> entry = Find(m_bundlesByName, a_bundleName);
  return entry && entry->m_loadedInMemory;
}
bool BundleManifest::IsBundleLoading(std::string_view a_bundleName) const {
  return std::ranges::find(m_pendingBundles, a_bundleName) != m_pendingBundles.end();
}
bool BundleManifest::IsSceneBundleLoaded(std::string_view a_sceneName) const {
  const Ref<BMEntry> entry = Find(m_bundlesByScene, a_sceneName);
  return entry && entry->m_loadedInMemory;
}

static bool HasActiveCode(const BMEntry& a_entry, const BundleManifest::Codes& a_codes) {
  return std::ranges::any_of(a_codes,
                             [&](const std::string& a_code) { return Contains(a_entry.m_requiredCodes, a_code); });
}

// m_requiredBundleNames also contains indirect dependencies.
bool BundleManifest::IsAnyMissing(const BMEntry& a_entry) const {
  return a_entry.IsPatchingRequired() ||
         std::ranges::any_of(a_entry.m_requiredBundleNames, [this](const std::string& a_name) {
           const Ref<BMEntry> needed = Find(m_bundlesByName, a_name);
           return needed && needed->IsPatchingRequired();
         });
}

Result BundleManifest::VerifyContent(const Codes& a_activeUnlockCodes) const {
  if (!m_isValid) return Result::MissingRequired;
  Result result = Result::Valid;
  for (const Ref<BMEntry>& entry : m_bundleList) {
    if (entry->IsPredownloadEligible()) return Result::MissingRequired;
    if (HasActiveCode(*entry, a_activeUnlockCodes) && IsAnyMissing(*entry)) result = Result::MissingOptional;
  }
  return result;
}

bool BundleManifest::VerifyRequiredBundles(const std::string& a_bundleName, bool a_mustBeInMemory) const {
  if (a_bundleName.empty()) return false;
  const Ref<BMEntry> target = Find(m_bundlesByName, a_bundleName);
  if (!target) {
    log::Final(AssetFactory::SubSys.Error() + "VerifyRequiredBundles " + a_bundleName +
               " requested but it does not exist in the bundle manifest.");
    return false;
  }
  return std::ranges::none_of(m_bundleList, [&](const Ref<BMEntry>& a_entry) {
    return IsLoadedWith(*a_entry, *target) &&
           ((a_mustBeInMemory && !a_entry->m_loadedInMemory) || a_entry->IsPatchingRequired());
  });
}

bool BundleManifest::IsLoadedWith(const BMEntry& a_entry, const BMEntry& a_target) {
  return &a_entry == &a_target || a_entry.m_alwaysLoaded || Contains(a_target.m_requiredBundleNames, a_entry.m_name);
}

// --- Downloading ---

Ref<AssetDownloadRequest> BundleManifest::CreateDownloadRequest(const Ref<BMEntry>& a_be,
                                                                const std::string& a_bundleUrl) {
  if (a_be->IsPlayerBundle()) {
    return AssetDownloadRequest::FromPlayer(AssetType::AssetBundle, a_be->m_name, a_be->m_size, a_be);
  }
  return AssetDownloadRequest::FromUrl(AssetType::AssetBundle, a_bundleUrl, a_be->m_name, a_be->m_version, a_be->m_size,
                                       a_be->m_crc, a_be);
}
Ref<AssetDownloadRequest> BundleManifest::CreateDownloadRequest(std::string_view a_bundleName) const {
  const Ref<BMEntry> entry = Find(m_bundlesByName, a_bundleName);
  return entry ? CreateDownloadRequest(entry, AssetFactory::BundleReleaseURL()) : nullptr;
}

Routine BundleManifest::DownloadContent(Codes a_activeUnlockCodes) {
  const Ref<BundleManifest> self = this;
  Entries download;
  std::set<const BMEntry*> known;  // avoids repeated searches, since there may be hundreds of dependencies
  const auto add = [&](const Ref<BMEntry>& a_entry) {
    if (a_entry && known.insert(a_entry.Get()).second && a_entry->IsPatchingRequired()) download.push_back(a_entry);
  };
  for (const Ref<BMEntry>& entry : m_bundleList) {
    if (entry->IsRequiredDownload()) add(entry);
    if (HasActiveCode(*entry, a_activeUnlockCodes)) {
      add(entry);
      for (const std::string& name : entry->m_requiredBundleNames) add(Find(m_bundlesByName, name));
    }
    co_await NextFrame();
  }
  if (!download.empty()) co_await Through(DownloadBundles(std::move(download), true));
}

Routine BundleManifest::DownloadBundles(Entries a_download, bool a_doNotKeepLoaded) {
  m_lastErrorCode = AssetDownloadResultCode::None;
  m_lastErrorText.clear();
  const Ref<AssetDownloader> downloader = New<AssetDownloader>(m_statusCallback, -1.0f);
  for (const Ref<BMEntry>& entry : a_download) {
    const bool unloadAfter = a_doNotKeepLoaded && !entry->m_alwaysLoaded;
    if (unloadAfter && !entry->IsPatchingRequired()) continue;
    co_await Through(UnloadBundle(entry));
    downloader->AddRequest(CreateDownloadRequest(entry, AssetFactory::BundleReleaseURL()));
  }
  downloader->WriteDownloadAnalytics = true;
  AssetDownloader::RequestCallback onFetched = [this, a_doNotKeepLoaded](AssetDownloader&,
                                                                         AssetDownloadRequest& a_request,
                                                                         bool& a_cancel, std::string& a_cancelReason) {
    OnBundleFetched(a_request, a_doNotKeepLoaded, a_cancel, a_cancelReason);
  };
  co_await Through(downloader->BeginAsync(std::move(onFetched)));
}

void BundleManifest::OnBundleFetched(const AssetDownloadRequest& a_request, bool a_doNotKeepLoaded, bool& a_cancel,
                                     std::string& a_cancelReason) {
  if (!a_request.IsDone()) return;
  if (a_request.Result()->Error()) {
    m_lastErrorCode = a_request.Result()->ErrorCode;
    m_lastErrorText = a_request.Result()->ErrorMessage;
    return;
  }
  const Ref<BMEntry> entry = As<BMEntry>(a_request.UserData);
  Ref<Bundle> bundle = a_request.ResultAs<Bundle>();
  if (!bundle) {
    a_cancel = true;
    a_cancelReason = "Download failed for - " + entry->m_name + " Stopping downloads of further bundles";
    return;
  }
  if (a_doNotKeepLoaded && !entry->m_alwaysLoaded) {
    bundle->Unload(Bundle::Taken::Keep);
    bundle = nullptr;
  }
  entry->m_loadedInMemory = static_cast<bool>(bundle);
  entry->m_assetBundle = std::move(bundle);
}

// --- Loading ---

Routine BundleManifest::LoadBundle(std::string a_bundleName, bool a_addToExistingLoadedBundles, bool a_reloadBundle) {
  const Ref<BundleManifest> self = this;
  const Ref<BMEntry> target = Find(m_bundlesByName, a_bundleName);
  if (!target) {
    log::Final(AssetFactory::SubSys.Error() + "LoadBundle " + a_bundleName +
               " requested but it does not exist in the bundle manifest.");
    co_return;
  }
  co_await While([&] { return IsBundleLoading(a_bundleName); });
  if (target->m_loadedInMemory && !a_reloadBundle) co_return;

  // Other callers wait until the name is removed, so this must also happen after an exception.
  struct Pending {
    Pending(std::vector<std::string>& a_all, const std::string& a_name) : all(a_all), name(a_name) {
      all.push_back(name);
    }
    ~Pending() { std::erase(all, name); }
    std::vector<std::string>& all;
    const std::string& name;
  } pending(m_pendingBundles, a_bundleName);

  Entries download, load, unload;
  for (const Ref<BMEntry>& entry : m_bundleList) {
    if (a_reloadBundle && entry == target && entry->m_loadedInMemory) {
      unload.push_back(entry);
      load.push_back(entry);
    } else if (IsLoadedWith(*entry, *target)) {
      if (!entry->m_loadedInMemory) load.push_back(entry);
    } else if (!a_addToExistingLoadedBundles && entry->m_loadedInMemory) {
      unload.push_back(entry);
    }
  }
  for (const Ref<BMEntry>& entry : unload) {
    if (const Ref<Bundle> bundle = std::exchange(entry->m_assetBundle, nullptr)) {
      bundle->Unload(Bundle::Taken::Keep);
      co_await NextFrame();
    }
    entry->m_loadedInMemory = false;
  }
  for (const Ref<BMEntry>& entry : load) {
    if (!entry->m_assetBundle) {
      download.push_back(entry);
      continue;
    }
    entry->m_loadedInMemory = true;
    co_await NextFrame();
  }
  if (!download.empty()) co_await Through(DownloadBundles(std::move(download), false));
}

Routine BundleManifest::LoadBundleForScene(std::string a_sceneName) {
  const Ref<BundleManifest> self = this;
  const std::string name = GetBundleNameForScene(a_sceneName);
  const Ref<BMEntry> target = Find(m_bundlesByName, name);
  // LoadBundle ignores a loaded bundle, but a bundle that it requires may have failed to download before.
  if (target && target->m_loadedInMemory) {
    for (const std::string& needed : target->m_requiredBundleNames) {
      if (Find(m_bundlesByName, needed)) co_await Through(LoadBundle(needed, true, false));
    }
  }
  co_await Through(LoadBundle(name, false, false));
}

Routine BundleManifest::UnloadBundle(Ref<BMEntry> a_be) {
  if (!std::exchange(a_be->m_loadedInMemory, false) || !a_be->m_assetBundle) co_return;
  co_await NextFrame();
  if (const Ref<Bundle> bundle = std::exchange(a_be->m_assetBundle, nullptr)) bundle->Unload(Bundle::Taken::Keep);
  const Ref<Operation> sweep = Content::UnloadUnused();
  co_await Done(sweep);
}

Routine BundleManifest::UnloadAsync() {
  const Ref<BundleManifest> self = this;
  for (const Ref<BMEntry>& entry : m_bundleList) co_await Through(UnloadBundle(entry));
}

void BundleManifest::Unload() {
  for (const Ref<BMEntry>& entry : m_bundleList) {
    entry->m_loadedInMemory = false;
    if (const Ref<Bundle> bundle = std::exchange(entry->m_assetBundle, nullptr)) bundle->Unload(Bundle::Taken::Keep);
  }
  Content::UnloadUnused();
}

Ref<EngineObject> BundleManifest::LoadAsset(const TypeInfo& a_class, std::string_view a_assetName) const {
  const Ref<BMEntry> entry = Find(m_bundlesByAssetName, a_assetName);
  return entry && entry->m_assetBundle ? entry->m_assetBundle->Load(a_class, a_assetName) : nullptr;
}
Ref<Operation> BundleManifest::AsyncLoadAsset(const TypeInfo& a_class, const std::string& a_assetName) const {
  const Ref<BMEntry> entry = Find(m_bundlesByAssetName, a_assetName);
  return entry && entry->m_assetBundle ? entry->m_assetBundle->LoadLater(a_class, a_assetName) : nullptr;
}

}  // namespace qorv
