// The part of AssetFactoryPatcher that loads manifests and assets from bundles.
#include "assets/AssetManifest.h"
#include "assets/patching/AssetFactoryPatcher.h"
#include "engine/content/Asset.h"
#include "engine/content/Bundle.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Fill.h"
#include "platform/tasks/Runnable.h"

namespace qorv {

// --- Manifests ---

namespace {

// Unloads the bundle at the end of the scope. Assets that were loaded from it stay alive.
struct BorrowedBundle {
  ~BorrowedBundle() { Return(); }
  void Return() const {
    if (bundle) bundle->Unload(Bundle::Taken::Keep);
  }
  const Ref<Bundle> bundle;
};

[[noreturn]] void Fail(const std::string& a_message) {
  log::Final(AssetFactory::SubSys.Error() + a_message);
  throw ManifestError(a_message);
}

Ref<TextResource> ReadText(const Ref<Bundle>& a_bundle, const std::string& a_assetName,
                           const std::string& a_bundleName) {
  const Ref<TextResource> text = a_bundle ? a_bundle->Load<TextResource>(a_assetName) : nullptr;
  if (!text) Fail(Fill(AssetFactoryPatcher::FAILED_TO_LOAD, a_assetName, a_bundleName));
  return text;
}

void VerifyHasText(const TextResource& a_text, const std::string& a_assetName) {
  if (a_text.Bytes().empty()) Fail(Fill(AssetFactoryPatcher::NO_TEXT, a_assetName));
}

}  // namespace

Ref<AssetDownloadRequest> AssetFactoryPatcher::RootRequest(int32_t a_version) {
  return AssetDownloadRequest::FromUrl(AssetType::AssetBundle, BundleReleaseURL(), BundleManifest::ROOT_BUNDLE,
                                       a_version, 0, 0);
}

Routine AssetFactoryPatcher::LoadBundleManifest(Ref<AssetDownloadRequest> a_request,
                                                Ref<BundleManifest> a_bundleManifest, int32_t a_version) {
  const std::string name = BundleManifest::MANIFEST_FILES[0];
  const Ref<AssetDownloader> downloader = New<AssetDownloader>(StatusCallback(), LOW_PRIORITY_TIMEOUT_LIMIT);
  downloader->AddRequest(a_request);
  co_await Through(downloader->BeginAsync());
  BorrowedBundle root{a_request->ResultAs<Bundle>()};
  if (!root.bundle) co_return;
  const Ref<TextResource> text = ReadText(root.bundle, name, a_request->AssetName);
  co_await NextFrame();
  VerifyHasText(*text, name);
  root.Return();
  co_await NextFrame();
  const bool isJson = text->Bytes().starts_with("{\r\n");
  a_bundleManifest->Load(*text, isJson ? ManifestType::JSON : ManifestType::BINARY, a_version);
}

Routine AssetFactoryPatcher::LoadAssetManifest(Ref<BundleManifest> a_bundleManifest) {
  const std::string name = AssetManifest::MANIFEST_FILES[0];
  const std::string bundleName = a_bundleManifest->GetBundleName(name);
  const Ref<AssetDownloadRequest> request = a_bundleManifest->CreateDownloadRequest(bundleName);
  if (!request) Fail(Fill(FAILED_TO_LOAD, name, bundleName));
  if (Assets && Assets->AssetCrc == request->AssetCrc) co_return;

  const Ref<Bundle> loaded = (*a_bundleManifest)[bundleName];
  if (!loaded) {
    const Ref<AssetDownloader> downloader = New<AssetDownloader>(StatusCallback(), -1.0f);
    downloader->AddRequest(request);
    co_await Through(downloader->BeginAsync());
  }
  const BorrowedBundle fetched{request->ResultAs<Bundle>()};
  const Ref<TextResource> text = ReadText(loaded ? loaded : fetched.bundle, name, bundleName);
  co_await NextFrame();
  VerifyHasText(*text, name);
  co_await NextFrame();
  const Ref<AssetManifest> assets = New<AssetManifest>();
  assets->AssetCrc = request->AssetCrc;
  assets->Load(text, ManifestType::BINARY);
  Assets = assets;
}

// --- Assets ---

void AssetFactoryPatcher::LoadBundleForAsset(int32_t a_id, bool a_addToExistingLoadedBundles) {
  if (m_bundles) LoadBundleForAsset(FindAssetPath(a_id), a_addToExistingLoadedBundles);
}

void AssetFactoryPatcher::LoadBundleForAsset(const AssetPath& a_assetPath, bool a_addToExistingLoadedBundles) {
  const std::string name = m_bundles ? m_bundles->GetBundleName(a_assetPath.FileName()) : "";
  if (name.empty() || m_bundles->IsBundleLoaded(name)) return;
  Runnable::Run(m_bundles->LoadBundle(name, a_addToExistingLoadedBundles, false), "PatcherLoadBundle");
}

Ref<EngineObject> AssetFactoryPatcher::LoadAssetNoValidate(const TypeInfo& a_class, const AssetPath& a_assetPath,
                                                           const char* a_callerName, bool a_localize) {
  const AssetPath path = a_localize ? GetLocalizedAssetPath(a_assetPath) : a_assetPath;
  const Ref<EngineObject> asset = m_bundles ? m_bundles->LoadAsset(a_class, path.FileName()) : nullptr;
  return asset ? asset : AssetFactory::LoadAssetNoValidate(a_class, path, a_callerName, false);
}

Ref<Operation> AssetFactoryPatcher::AsyncLoadAssetNoValidate(const TypeInfo& a_class, const AssetPath& a_assetPath,
                                                             bool a_localize) {
  const AssetPath path = a_localize ? GetLocalizedAssetPath(a_assetPath) : a_assetPath;
  return m_bundles ? m_bundles->AsyncLoadAsset(a_class, path.FileName())
                   : AssetFactory::AsyncLoadAssetNoValidate(a_class, path, false);
}

Routine AssetFactoryPatcher::AsyncLoadAssetNoAssetDereference(const TypeInfo& a_class, AssetPath a_assetPath,
                                                              AsyncLoadDelegate a_delegate) {
  const AssetPath path = GetLocalizedAssetPath(a_assetPath);
  const std::string name = m_bundles ? m_bundles->GetBundleName(path.FileName()) : "";
  if (!name.empty()) co_await Through(m_bundles->LoadBundle(name, false, false));
  const Ref<Operation> operation = AsyncLoadAssetNoValidate(a_class, path, false);
  co_await Done(operation);
  // The manifest may have been replaced in the meantime.
  const bool isThere = !m_bundles || m_bundles->IsBundleLoaded(m_bundles->GetBundleName(path.FileName()));
  if (a_delegate) a_delegate(path, isThere ? operation : nullptr, nullptr);
}

}  // namespace qorv
