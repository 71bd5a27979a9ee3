// The steps for updating the bundles.
#include "assets/patching/AssetFactoryPatcher.h"

#include <algorithm>

#include "engine/net/DownloadCache.h"
#include "engine/storage/Preferences.h"
#include "foundation/collections/WeakRef.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(AssetFactoryPatcher) {}
QORV_DESCRIBE_ENUM(PatcherProcessState) {
  QORV_MEMBERS(PatcherProcessState, Uninitialized, Dead, ReturnToReady, Ready, Initialize, LoadPlayerBundles,
               CheckForPatchOnWeb, DownloadPatchedBundles, Locked, Initializing, LoadingPlayerBundles,
               CheckingForPatchOnWeb, DownloadingPatchedBundles);
}
QORV_DESCRIBE_ENUM(PatcherEndState) {
  QORV_MEMBERS(PatcherEndState, Unknown, BundleManifestNotValid, PlayerBundlesIncorrect,
               SuccessfulUpdatesButBundlesStillOutOfDate, PatchingComplete, ClientOutOfDate);
}

using State = PatcherProcessState;
using Verified = VerifyUnlockedContentResult;

Event<AssetFactoryPatcher*, const AssetFactoryPatcher::PatchEventArgs&> AssetFactoryPatcher::PatchingUpdate;

void AssetFactoryPatcher::Initialize() {
  if (!UseBundles) AssetFactory::Initialize();
  const bool isAtWork = m_processState == State::ReturnToReady || m_processState > State::Ready;
  if (!isAtWork) m_processState = State::Ready;
}

std::string AssetFactoryPatcher::RootVersionKey() const {
  return ClientVersion::ConfigVersion().Version() + "_RootVersion";
}

static void StoreVersion(const std::string& a_key, int32_t a_version) {
  Preferences::Set(a_key, a_version);
  Preferences::Save();
  log::Final(AssetFactory::SubSys.Status() + "Set " + a_key + " to " + a_version);
}

// --- Steps ---

void AssetFactoryPatcher::ChangeState(State a_newPatcherProcessState) {
  const bool isRequest =
      a_newPatcherProcessState >= State::Initialize && a_newPatcherProcessState <= State::DownloadPatchedBundles;
  if (!isRequest || m_processState != State::Ready) return;
  m_processState = a_newPatcherProcessState;
  m_endState = PatcherEndState::Unknown;
  Start(Process());
}

Routine AssetFactoryPatcher::Process() {
  struct End {
    ~End() {
      // Without a bundle manifest or an asset manifest, no content can be loaded.
      const bool isUsable = hasFinished || (patcher.m_bundles && patcher.Assets);
      patcher.m_processState = patcher.m_processState == State::ReturnToReady && isUsable ? State::Ready : State::Dead;
    }
    AssetFactoryPatcher& patcher;
    bool hasFinished = false;
  } end{*this};
  while (m_processState > State::Ready) co_await Through(ProcessStep(m_processState));
  end.hasFinished = true;
}

Routine AssetFactoryPatcher::ProcessStep(State a_state) {
  co_await NextFrame();
  switch (a_state) {
    case State::Initialize:
    case State::LoadPlayerBundles:
    case State::CheckForPatchOnWeb:
    case State::DownloadPatchedBundles: {
      constexpr auto c_fromAskedToBegun =
          static_cast<int32_t>(State::Initializing) - static_cast<int32_t>(State::Initialize);
      m_processState = static_cast<State>(static_cast<int32_t>(a_state) + c_fromAskedToBegun);
      co_return;
    }
    default:
      m_processState = State::ReturnToReady;
  }
  if (a_state == State::LoadingPlayerBundles) co_await Through(Process_LoadingPlayerBundles());
  if (a_state == State::CheckingForPatchOnWeb) co_await Through(Process_CheckingForPatchOnWeb());
  if (a_state == State::DownloadingPatchedBundles) {
    co_await Through(Process_DownloadingPatchedBundles(m_unlockCodes));
    m_endState = m_bundles->EndState;
  }
}

Routine AssetFactoryPatcher::LoadPlayerManifest() {
  if (m_playerBundleManifest) co_return;
  m_playerBundleManifest = NewManifest();
  const Ref<AssetDownloadRequest> request =
      AssetDownloadRequest::FromPlayer(AssetType::AssetBundle, PLAYER_ROOT_BUNDLE);
  co_await Through(LoadBundleManifest(request, m_playerBundleManifest, 0));
}

Routine AssetFactoryPatcher::Process_LoadingPlayerBundles() {
  if (m_bundles) co_await Through(m_bundles->UnloadAsync());
  if (!m_playerBundleManifest) {
    co_await Through(LoadPlayerManifest());
    if (m_playerBundleManifest->VerifyContent() != Verified::Valid) {
      m_endState = PatcherEndState::PlayerBundlesIncorrect;
      m_processState = State::Dead;
      co_return;
    }
  }
  m_bundles = m_playerBundleManifest;
  if (!m_currentBundleManifest) co_await Through(LoadCachedManifest());
  co_await Through(LoadAssetManifest(m_bundles));
}

Routine AssetFactoryPatcher::LoadCachedManifest() {
  constexpr int32_t c_none = -999;
  const int32_t version = Preferences::Get(RootVersionKey(), c_none);
  if (version == c_none || !DownloadCache::Contains(BundleManifest::ROOT_BUNDLE, version)) co_return;
  const Ref<BundleManifest> cached = NewManifest();
  co_await Through(LoadBundleManifest(RootRequest(version), cached, version));
  if (!cached->IsValid()) co_return;
  cached->ImportPlayerManifestSettings(*m_playerBundleManifest);
  m_currentBundleManifest = cached;
  if (cached->Crc() == m_bundles->Crc() || cached->VerifyContent() != Verified::Valid) co_return;
  log::Final(SubSys.Status() + "Cached bundle manifest differs from player version. Substituting cached version.");
  m_bundles = &cached->InheritState(*m_bundles);
  StoreVersion(RootVersionKey(), version);
}

Routine AssetFactoryPatcher::Process_CheckingForPatchOnWeb() {
  co_await Through(LoadPlayerManifest());
  int32_t version = Preferences::Get(NEXT_ROOT_VERSION_KEY, m_bundles->Version()) + 1;
  while (DownloadCache::Contains(BundleManifest::ROOT_BUNDLE, version)) ++version;
  StoreVersion(NEXT_ROOT_VERSION_KEY, version);
  const Ref<BundleManifest> web = NewManifest();
  co_await Through(LoadBundleManifest(RootRequest(version), web, version));
  if (web->IsValid()) {
    web->ImportPlayerManifestSettings(*m_playerBundleManifest);
    if (web->Crc() != m_bundles->Crc()) {
      log::Final(SubSys.Status() + "Web bundle manifest differs from cached version. Substituting web version.");
      m_bundles = &web->InheritState(*m_bundles);
    }
    WebVersion().SetLocalRelease();
  }
  co_await Through(Process_DownloadingPatchedBundles());
  m_endState = m_bundles->EndState;

  const Ref<BundleManifest>& cached = m_currentBundleManifest;
  if (m_endState != PatcherEndState::PatchingComplete && cached && cached->Version() != m_bundles->Version() &&
      cached->VerifyContent() == Verified::Valid) {
    log::Final(SubSys.Status() + "Web version of manifest download incomplete, falling back to prior manifest");
    m_bundles = &cached->InheritState(*m_bundles);
    co_await Through(Process_DownloadingPatchedBundles());
    m_endState = m_bundles->EndState;
  }
  m_playerBundleManifest = nullptr;
  m_currentBundleManifest = nullptr;
}

Routine AssetFactoryPatcher::Process_DownloadingPatchedBundles(BundleManifest::Codes a_unlockCodes) {
  const Ref<BundleManifest> bundles = m_bundles;
  bundles->EndState = bundles->IsValid() ? PatcherEndState::Unknown : PatcherEndState::BundleManifestNotValid;
  if (!bundles->IsValid()) co_return;
  if (bundles->VerifyContent(a_unlockCodes) != Verified::Valid) {
    co_await Through(bundles->DownloadContent(a_unlockCodes));
    if (bundles->VerifyContent(a_unlockCodes) != Verified::Valid) {
      log::Final(SubSys.Error() + "Patch failed. Bundles for unlock codes not up-to-date.");
      bundles->EndState = PatcherEndState::SuccessfulUpdatesButBundlesStillOutOfDate;
      co_return;
    }
  }
  co_await Through(LoadAssetManifest(bundles));
  StoreVersion(RootVersionKey(), bundles->Version());
  bundles->EndState = PatcherEndState::PatchingComplete;
}

// --- Progress of downloads ---

Ref<BundleManifest> AssetFactoryPatcher::NewManifest() {
  return New<BundleManifest>(StatusCallback());
}

// Uses a weak reference, since downloads may outlive the patcher when the program ends.
AssetDownloader::StatusCallback AssetFactoryPatcher::StatusCallback() {
  const auto patcher = std::make_shared<WeakRef<AssetFactoryPatcher>>(this);
  return [patcher](AssetDownloader& a_downloader, DownloadEvent a_downloadEvent) {
    if (const Ref<AssetFactoryPatcher> self = patcher->Target()) self->Callback(a_downloader, a_downloadEvent);
  };
}

void AssetFactoryPatcher::Callback(const AssetDownloader& a_downloader, DownloadEvent a_downloadEvent) {
  PatchEventArgs args;
  args.Event = a_downloadEvent;
  args.RequiresProgressBar = a_downloader.RequiresProgressBar();
  args.TotalDownloadBytes = a_downloader.TotalBytesToDownload();
  args.OverallProgress = a_downloader.GetTotalDownloadProgress();
  PatchingUpdate.Raise(this, args);
}

// --- Unlock codes ---

static bool IsIn(const std::vector<std::string>& a_codes, const std::string& a_code) {
  return std::ranges::find(a_codes, a_code) != a_codes.end();
}

void AssetFactoryPatcher::AddUnlockCodes(Codes a_codes) {
  for (const std::string& code : a_codes) {
    if (!code.empty() && !IsIn(m_unlockCodes, code)) m_unlockCodes.push_back(code);
  }
}
void AssetFactoryPatcher::RemoveUnlockCodes(Codes a_codes) {
  for (const std::string& code : a_codes) std::erase(m_unlockCodes, code);
}
bool AssetFactoryPatcher::TestUnlockCodes(Codes a_codes) const {
  return std::ranges::all_of(
      a_codes, [this](const std::string& a_code) { return a_code.empty() || IsIn(m_unlockCodes, a_code); });
}
std::string AssetFactoryPatcher::GetUnlockCodesAsString(std::string_view a_delimiter) const {
  std::string text;
  for (const std::string& code : m_unlockCodes) text.append(text.empty() ? "" : a_delimiter).append(code);
  return text;
}
bool AssetFactoryPatcher::IsPatchingNeeded(Codes a_unlockCodesToAdd) {
  AddUnlockCodes(a_unlockCodesToAdd);
  return m_bundles && VerifyUnlockedContent() >= Verified::MissingOptional;
}

}  // namespace qorv
