// Shows one slot of the locksmith: empty, or with a locked, unlocking or unlocked safe. The same class is the info
// panel that lists what a safe may contain. It does not change the safe itself, but raises events for that.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/types/Enums.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/SafeManager.h"

namespace qorv {

class Animator;
class Button;
class CrateData;
class DailyArtifactsPanel;
class Label;
class LocalizedText;
class LootAmountsTemplate;
class Picture;
class RankIconPanel;
class SafeData;
class Sprite;

class SafeSlot : public Component {
  QORV_TYPE(SafeSlot, Component)
 public:
  using SlotStatus = Locksmith::SlotStatus;

  static constexpr int32_t c_noSlot = -1;  // for safes that are not in the locksmith
  static constexpr int c_frameOrder = 10;  // after VTSServerTime, which updates the time that the slot displays

  SafeSlot();
  ~SafeSlot() override;

  // Raised with the number of the slot.
  Event<int32_t> OnBtnClicked;
  Event<int32_t> OnDisabledBtnClicked;
  Event<int32_t> OnUnlockingFinished;
  Event<int32_t> OnSafeSelected;  // -1 if no slot is selected

  int32_t SlotNum() const { return m_slotNum; }
  qorv::SafeData* SafeData() const;  // null if the slot is empty
  SlotStatus State() const { return m_status; }
  int32_t CurrentUnlockEarlyCost() const;
  Enums::RARITY GetRarity() const;
  SafePrefabType GetPrefabType() const;

  // a_forceShowRMT: also show the price for opening a locked safe immediately.
  void SetupSlot(int32_t a_slotNum, Ref<qorv::SafeData> a_data, SlotStatus a_status, bool a_forceShowRMT,
                 bool a_forceRefresh);
  void SetupSlot(Ref<CrateData> a_data, bool a_forceRefresh);
  void Clear(bool a_forceRefresh);
  void SetState(SlotStatus a_status, bool a_forceRefresh);
  // Shows what the safe may contain.
  void SetupInfoPanel(SafeTemplate& a_safeTemplate, LootAmountsTemplate& a_amounts, bool a_useSafeLevel);
  void SetBand(Enums::SURVIVALREWARDBAND a_band);
  void AdoptPlayerBand();
  void SetLevelText(int32_t a_level);
  void SetInteractable(bool a_interactable);
  void ShowGlowFX(bool a_show);
  void UpdatePurchaseButtonImage(Enums::RTYPE a_type);
  void UpdatePurchaseButtonImage(int32_t a_spriteTID);
  void UpdatePurchaseButtonText(int32_t a_cost);
  void SetButtonCallbackActions(std::function<void()> a_onContinue, std::function<void()> a_onCancel);
  void OnContinueButton();
  void OnCancelButton();

  void SetSelected(bool a_selected);
  bool IsSelected() const;
  void Unselect();
  void ShowUnlockPrompt(bool a_show);
  void ShowExpandedSafeInfo();
  void RefreshExpandedSafeInfo();
  void UpdateInfoSafeView();
  void Hide();

  void StartButtonClicked();
  void DisabledStartButtonClicked();
  void UnlockingButtonClicked() { UnlockingButtonClicked(false); }
  // Raises OnBtnClicked several times, so that LocksmithPanel unlocks a safe, charges the price and opens it after a
  // single tap. a_bypassAutoUnlock: do not open it.
  void UnlockingButtonClicked(bool a_bypassAutoUnlock);
  void UnlockedButtonClicked();

  void OnEnabled() override;
  void OnFrame() override;

 private:
  LootAmountsTemplate* Amounts() const;  // may be null
  void ShowState(const Ref<SceneObject>& a_state);
  void ShowLocked();
  void ShowUnlocking();
  void ShowUnlocked();
  void ShowIcon(const Ref<Picture>& a_image) const;
  void ShowTime(const Ref<Label>& a_label, bool a_zeroEqualsInstant);
  void UpdateTimer();
  void UpdateCost();
  void AnimateAsNewSafe();
  Routine AnimateAsNewSafeCR();

  // Adds a row for an entry that gives tokens. Returns false for other entries.
  bool AddTokenRow(const SafeTemplate& a_safe, const SafeTemplate::LootEntry& a_entry);
  void ShowRarityObjects(Enums::RARITY a_rarity);
  void ShowPanel();  // shows m_SafeInfoPanel
  Routine PlayCharacterCR(Ref<Animator> a_character);
  Routine RefreshPanelCR();
  Routine DisableCR();
  Routine RebuildCR();

  // Set by the .tree file.
  Ref<SceneObject> m_EmptyState;
  Ref<SceneObject> m_LockedState;
  Ref<SceneObject> m_UnlockingState;
  Ref<SceneObject> m_UnlockedState;
  Ref<SceneObject> m_commonObject;
  Ref<Button> m_lockedActionButton;
  Ref<SceneObject> m_lockedActionButtonInactiveTooltip;
  Ref<Animator> m_lockedButtonAnimator;
  Ref<Label> m_lockedTime;
  Ref<Picture> m_lockedSafeIcon;
  Ref<SceneObject> m_lockedSelected;
  Ref<SceneObject> m_unlockPromptGO;
  Ref<Animator> m_unlockingButtonAnimator;
  Ref<Button> m_unlockingActionButton;
  Ref<Label> m_unlockingTime;
  Ref<Picture> m_unlockingSafeIcon;
  Ref<Label> m_unlockingCostText;
  Ref<Picture> m_unlockingFillImg;
  Ref<SceneObject> m_unlockingSelected;
  Ref<Animator> m_unlockedButtonAnimator;
  Ref<Button> m_unlockedActionButton;
  Ref<Picture> m_unlockedSafeIcon;
  Ref<SafeSlot> m_SafeInfoPanel;
  Ref<LocalizedText> m_safeName;
  Ref<Label> m_safeDescription;
  Ref<Label> m_safeRarity;
  Ref<Picture> m_infoPanelSafeIcon;
  Ref<SceneObject> m_levelGO;
  Ref<LocalizedText> m_levelText;
  Ref<Animator> m_animator;
  std::vector<Ref<SceneObject>> m_commonSafeGOs;
  std::vector<Ref<SceneObject>> m_rareSafeGOs;
  std::vector<Ref<SceneObject>> m_epicSafeGOs;
  std::vector<Ref<SceneObject>> m_legendarySafeGOs;
  Ref<LocalizedText> m_goldRangeText;
  Ref<LocalizedText> m_dustRangeText;
  Ref<LocalizedText> m_tpRangeText;
  Ref<LocalizedText> m_numTokensText;
  Ref<SceneObject> m_extraTokensGO;
  Ref<LocalizedText> m_numRareTokensText;
  Ref<LocalizedText> m_numEpicTokensText;
  Ref<LocalizedText> m_numLegendaryTokensText;
  Ref<SceneObject> m_chanceAtTokensGO;
  Ref<LocalizedText> m_numRareTokensChanceAtText;
  Ref<LocalizedText> m_numEpicTokensChanceAtText;
  Ref<LocalizedText> m_numLegendaryTokensChanceAtText;
  Ref<LocalizedText> m_guaranteedTokenTitleText;
  Ref<Picture> m_guaranteedTokenIcon;
  Ref<Sprite> m_tokensIcon;
  Ref<Sprite> m_crystalsIcon;  // replaces m_tokensIcon for meteors
  Ref<LocalizedText> m_guaranteeLabel;
  Ref<RankIconPanel> m_detailRankIconView;
  Ref<DailyArtifactsPanel> m_dailyArtifactsPanel;
  Ref<SceneObject> m_rebuildRect;
  int32_t m_tokenRewardEntryTID = 0;
  int32_t m_blockTokenRewardEntryTID = 0;
  Ref<SceneObject> m_tokenParent;
  Ref<Animator> m_characterAnimator;
  Ref<Picture> m_purchaseIcon;
  Ref<LocalizedText> m_purchaseCostText;
  std::vector<Ref<RankIconPanel>> m_rankIcons;
  Ref<Picture> m_rewardBandImage;
  Ref<Label> m_safeLevelText;
  Ref<Picture> m_safeLevelPanel;
  Ref<SceneObject> m_glowFXObject;
  Ref<LocalizationText> m_instantLT = New<LocalizationText>("Time", "Instant");

  Ref<qorv::SafeData> m_data;
  int32_t m_slotNum = 0;
  SlotStatus m_status = SlotStatus::None;
  Ref<SceneObject> m_activeState;
  bool m_forceShowRMT = false;
  double m_refreshAt = 0;  // when the displayed time changes next, by Clock::Real()
  bool m_animateAsNewWhenEnabled = false;
  bool m_initialStatusStateSet = false;
  RoutineHandle m_disabledPanelCR;  // hides the panel
  std::function<void()> m_onContinueButton;
  std::function<void()> m_onCancelButton;
};

}  // namespace qorv
