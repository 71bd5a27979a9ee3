// The strip of the locksmith's slots on the town's screen. Safes that were won lie there; the player has one of them
// unlocked at a time, pays to have it open at once, and opens those that are ready. Slots change at once, before the
// server has answered.
//
// The town's HUD owns it. The slots can be lent to another screen, which gives them back with ReparentSlots.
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
  SafeSlot* GetSafeSlot(int32_t a_idx) const;  // may be none
  void Refresh(bool a_openRankIncreaseUI);
  void UpdateUnlockPrompts();
  void ShowUnlockPrompts(bool a_show);
  void OpenNextSafe();  // that is ready
  void ReparentSlots();

  // The reveal of a safe covers the town, or uncovers it.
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

  // --- What the slots tell ---
  void SafeSelected(int32_t a_slotNum);  // -1: none is
  void UnselectSafeIfSelected(int32_t a_slotNum);
  void SafeButtonClicked(int32_t a_slotNum);
  void DisabledSafeButtonClicked(int32_t a_slotNum);
  void SafeUnlockingComplete(int32_t a_slotNum);
  void SafeRewardsRetrieved(LootTableRewards* a_rewards);  // none: it could not be opened

  void OnCreated() override;
  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  static Locksmith* Model();  // may be none
  void BeginUnlock(SafeSlot& a_slot);
  void UnlockEarly(int32_t a_slotNum);
  void OpenSafe(int32_t a_slotNum);
  void UnselectSafe();
  SafeSlot* InfoPanel() const;  // beside the strip; may be none
  static Routine ClearOpenedSafeAfterDelayCR(Ref<SafeSlot> a_slot);

  // Set in the tree.
  int32_t m_openMeteorTID = 0;
  std::vector<Ref<SafeSlot>> m_safeSlots;
  std::vector<Ref<SceneObject>> m_safeParentSlots;  // where they belong
  Ref<SceneObject> m_safeInfoPanel;
  Ref<LocalizationText> m_unlockOtherSafeLT = New<LocalizationText>("Locksmith", "OpenOtherSafe");

  Ref<OpenMeteorUI> m_openMeteorUI;
  int32_t m_currentlySelectedSlot = -1;
  int32_t m_openingSlot = -1;  // whose rewards are on their way
};

}  // namespace qorv
