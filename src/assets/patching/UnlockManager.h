// Fetches more content during play. Who needs the content of some unlock codes asks, and hears when it may go on:
//
//   UnlockManager::OnPatchingFinished.Add(this, &EventMap::Open);
//   UnlockManager::Instance()->CheckForPatchingUpdate(false, codes);
//
// When something is missing the player passes through the patching scene and comes back. The codes stay wanted.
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
  // Told once, then forgotten: whether the patcher ran.
  static Event<bool> OnPatchingFinished;

  UnlockManager() = default;
  void OnCreateInstance() override;

  // True: the player leaves for the patching scene. False: nothing was missing, and the listeners know it. To ensure
  // that it is open, the scene is entered also when all of the content is loaded already.
  bool CheckForPatchingUpdate(bool a_ensureOpen, Codes a_unlockCodes);

 protected:
  virtual void OnConfirmDownload();
  virtual void ShowDownloadConfirmation() { OnConfirmDownload(); }  // nobody is asked
  virtual void NotifyPatchingFinished(bool a_patcherExecuted);

  // In memory, not just on the device. Content that is not in bundles always is.
  bool AllUnlockCodesLoaded(Codes a_unlockCodes) const;
  bool AllAssetBundlesLoaded(const std::string& a_unlockCode) const;

 private:
  void UIPatchingFinished() { NotifyPatchingFinished(true); }
};

}  // namespace qorv
