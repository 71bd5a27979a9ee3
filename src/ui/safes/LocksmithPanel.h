// The row of safe slots in the town HUD. The player unlocks one safe at a time, can pay to finish it early, and opens
// the safes that are ready. Unlocking is shown immediately, without waiting for the server.
//
// Owned by TownHUDUI. Other screens may borrow the slots and must return them with ReparentSlots.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "localisation/LocalizationText.h"

namespace qorv {

class Locksmith;
class LootTableRewards;
class OpenMeteorUI;
class Routine;
class SafeSlot;

class LocksmithPanel final : public Component {
  QORV_TYPE(LocksmithPanel, Component)
 public:
  LocksmithPanel();
  ~LocksmithPanel() override;

  Event<> del_closedWindow;

  const std::vector<Ref<SafeSlot>>& SafeSlots() const { return m_safeSlots; }
  SafeSlot* GetSafeSlot(int32_t a_idx) const;  // null if there is no such slot
  void Refresh(bool a_openRankIncreaseUI);
  void UpdateUnlockPrompts();
  void ShowUnlockPrompts(bool a_show);
  void OpenNextSafe();  // opens the first unlocked safe, if any
  void ReparentSlots();

  // a_shown: true if SafeOpenUI covers the town, false if it does not cover it any more.
  void OnOpenSafeShown(bool a_shown);
  void ResyncResetLocksmith();
  void ForceCloseSafeOpeningScreen();

  // --- Buttons ---
  void OnRaidButtonClicked();
  void OnMapButtonClicked();
  void CloseScreen();
  void ClickedClose();
  void CloseUI() { ClickedClose(); }
  void DeclineRemoteOpen() {}

  // --- Callbacks of the slots ---
  void SafeSelected(int32_t a_slotNum);  // -1 clears the selection
  void UnselectSafeIfSelected(int32_t a_slotNum);
  void SafeButtonClicked(int32_t a_slotNum);
  void DisabledSafeButtonClicked(int32_t a_slotNum);
  void SafeUnlockingComplete(int32_t a_slotNum);
  void SafeRewardsRetrieved(LootTableRewards* a_rewards);  // null if the safe could not be opened

  void OnCreated() override;
  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  static Locksmith* Model();  // null before the player is loaded
  void BeginUnlock(SafeSlot& a_slot);
  void UnlockEarly(int32_t a_slotNum);
  void OpenSafe(int32_t a_slotNum);
  void UnselectSafe();
  SafeSlot* InfoPanel() const;  // details of the selected safe; may be null
  static Routine ClearOpenedSafeAfterDelayCR(Ref<SafeSlot> a_slot);

  // Set by the .tree file.
  int32_t m_openMeteorTID = 0;
  std::vector<Ref<SafeSlot>> m_safeSlots;
  std::vector<Ref<SceneObject>> m_safeParentSlots;  // the original parents of the slots
  Ref<SceneObject> m_safeInfoPanel;
  Ref<LocalizationText> m_unlockOtherSafeLT = New<LocalizationText>("Locksmith", "OpenOtherSafe");

  Ref<OpenMeteorUI> m_openMeteorUI;
  int32_t m_currentlySelectedSlot = -1;
  int32_t m_openingSlot = -1;  // the slot whose rewards were requested, or -1
};

}  // namespace qorv
