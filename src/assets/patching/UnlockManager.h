// Downloads additional content while the game is running. Callers pass the unlock codes of the content and are notified
// when it is available:
//
//   UnlockManager::OnPatchingFinished.Add(this, &EventMap::Open);
//   UnlockManager::Get().CheckForPatchingUpdate(false, codes);
//
// If content is missing, the game changes to the patching scene and returns afterwards. The codes remain active.
#pragma once

#include <span>
#include <string>

#include "foundation/events/Event.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class LogSubSystem;

class UnlockManager : public Singleton<UnlockManager> {
  QORV_TYPE(UnlockManager, Singleton<UnlockManager>)
 public:
  using Codes = std::span<const std::string>;

  static LogSubSystem& SubSys;
  // Raised once, after which all listeners are removed. The argument is true if the patching scene was shown.
  static Event<bool> OnPatchingFinished;

  UnlockManager() = default;
  void OnCreateInstance() override;

  // Returns true if the game changes to the patching scene. Returns false if nothing is missing; OnPatchingFinished has
  // been raised then. With a_ensureOpen, the scene is also shown if all of the content is loaded already.
  bool CheckForPatchingUpdate(bool a_ensureOpen, Codes a_unlockCodes);

 protected:
  virtual void OnConfirmDownload();
  // By default, the download starts without asking the player.
  virtual void ShowDownloadConfirmation() { OnConfirmDownload(); }
  virtual void NotifyPatchingFinished(bool a_patcherExecuted);

  // True if the content is loaded, not just downloaded. Always true if the game does not use bundles.
  bool AllUnlockCodesLoaded(Codes a_unlockCodes) const;
  bool AllAssetBundlesLoaded(const std::string& a_unlockCode) const;

 private:
  void UIPatchingFinished() { NotifyPatchingFinished(true); }
};

}  // namespace qorv
