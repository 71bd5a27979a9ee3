#include "assets/patching/UnlockManager.h"

#include <algorithm>

#include "assets/patching/AssetFactoryPatcher.h"
#include "assets/startup/UIPatching.h"
#include "engine/scene/Scenes.h"
#include "foundation/logging/Log.h"

namespace qorv {

QORV_DESCRIBE(UnlockManager) {}

LogSubSystem& UnlockManager::SubSys = LogSubSystem::Create("UnlockManager", LogLevel::All);
Event<bool> UnlockManager::OnPatchingFinished;

void UnlockManager::OnCreateInstance() {
  UIPatching::OnPatchingFinished.Add(this, &UnlockManager::UIPatchingFinished);
}

bool UnlockManager::CheckForPatchingUpdate(bool a_ensureOpen, Codes a_unlockCodes) {
  AssetFactoryPatcher* patcher = AssetFactoryPatcher::Instance();
  const bool isNeeded = patcher && patcher->IsPatchingNeeded(a_unlockCodes);
  if (isNeeded || (a_ensureOpen && AllUnlockCodesLoaded(a_unlockCodes))) {
    ShowDownloadConfirmation();
    return true;
  }
  NotifyPatchingFinished(false);
  return false;
}

void UnlockManager::OnConfirmDownload() {
  // If the patching scene is still active, the previous destination remains set.
  if (Scenes::ActiveName() != UIPatching::PATCH_SCENE_NAME) {
    UIPatching::SetDestinationScenes(UIPatching::CancellationSceneName, Scenes::ActiveName());
  }
  Scenes::Load(UIPatching::PATCH_SCENE_NAME);
}

// The listeners are removed first, since they may start another download and add themselves again.
void UnlockManager::NotifyPatchingFinished(bool a_patcherExecuted) {
  const Event<bool> listeners = std::exchange(OnPatchingFinished, {});
  listeners.Raise(a_patcherExecuted);
}

bool UnlockManager::AllUnlockCodesLoaded(Codes a_unlockCodes) const {
  return std::ranges::all_of(a_unlockCodes, [this](const std::string& a) { return AllAssetBundlesLoaded(a); });
}

bool UnlockManager::AllAssetBundlesLoaded(const std::string& a_unlockCode) const {
  const AssetFactoryPatcher* patcher = AssetFactoryPatcher::Instance();
  if (!AssetFactoryPatcher::UseBundles || a_unlockCode.empty() || !patcher || !patcher->Bundles()) return true;
  return std::ranges::none_of(patcher->Bundles()->BundleList(), [&](const Ref<BMEntry>& a_entry) {
    const std::vector<std::string>& codes = a_entry->m_requiredCodes;
    return !a_entry->m_loadedInMemory && std::ranges::find(codes, a_unlockCode) != codes.end();
  });
}

}  // namespace qorv
