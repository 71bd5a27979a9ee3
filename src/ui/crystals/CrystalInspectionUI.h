// Displays one crystal, with the actions that are available where the screen was opened: equip, remove, upgrade, sell,
// recycle during an event, or buy. The caller fills the screen and can reuse it for other crystals:
//
//   auto* screen = UIManager::Get().OpenUI<CrystalInspectionUI>(settings.CrystalInspectionTID());
//   screen->UpdateView(crystal, Enums::Position::Center);
//   screen->SetOwner(citizen);   // the unit whose crystals are inspected
//
// The visible buttons depend on the data that was set: an owner, an inventory, an event, or an item of the store.
// Implemented in CrystalInspectionUI.cpp, CrystalInspectionActions.cpp and CrystalInspectionUpgrade.cpp.
#pragma once

#include <functional>
#include <vector>

#include "foundation/events/Event.h"
#include "foundation/math/Vectors.h"
#include "foundation/types/Enums.h"
#include "net/QVServiceClient.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class Button;
class CellLayout;
class CitizenData;
class CrystalInspectionStatEntry;
class CrystalInspectionUnitPanel;
class CrystalInstance;
class CrystalInventory;
class CrystalInventoryEntry;
class CrystalInventoryUI;
class CrystalSlotData;
class Drawn;
class EquippedCrystalsPanel;
class LocalizationText;
class LogSubSystem;
class MeshHolder;
class MeteorMeltdownEventDetailsPanel;
class Particles;
class PayThroughTemplate;
class Picture;
class QorvDustStoreCrystalSlotItem;
class ScreenRect;
class TokenView;
class Visual;

class CrystalInspectionUI final : public QorvBaseUI {
  QORV_TYPE(CrystalInspectionUI, QorvBaseUI)
 public:
  using Crystal = qorv::CrystalInstance;
  static constexpr const char* LEFT_ANIM = "bLeft";
  static constexpr const char* CENTER_ANIM = "bCenter";
  static constexpr const char* RIGHT_ANIM = "bRight";
  static LogSubSystem& SubSys;

  // Raised after each attempt to remove a crystal from its unit on this screen.
  static Event<Crystal*> del_CrystalUnequiped;
  static Event<bool> OnShowCrystalInspection;  // true when the screen opens, false when it closes
  static Event<Crystal*> OnShowUpgradeScreen;

  Event<CrystalInspectionUI*> del_CrystalSold;  // sold or recycled; CrystalInstance() still returns it
  Event<Crystal*> del_CrystalUpgraded;
  Event<Crystal*> del_CrystalEquipedViaOwner;
  Event<> OnCloseButton;  // raised when the screen begins to close
  Event<Crystal*> OnEquipCrystal;
  // True when the player requests an upgrade. False when the server has responded or the screen closes before that, and
  // whenever UpdateView displays a crystal; not if the player declines to pay.
  Event<bool> OnUpgradeRequested;
  Event<> OnUpgradeScreenClose;

  CrystalInspectionUI();
  ~CrystalInspectionUI() override;

  // --- Content ---
  void UpdateView(Crystal* a_crystal, Enums::Position a_position);
  void UpdateView(Crystal* a_crystal, Ref<CrystalInventory> a_inventory, Enums::Position a_position);
  void UpdateView(Crystal* a_crystal, Ref<CrystalSlotData> a_slotData, Enums::Position a_position);
  void UpdateWithStoreView(Ref<QorvDustStoreCrystalSlotItem> a_item, std::function<void()> a_buyCallback);
  void CrystalPurchaseSuccess(Crystal* a_crystal);
  void SetOwner(CitizenData* a_citizen);
  CitizenData* GetOwner() const;
  bool HasOwner() const { return GetOwner() != nullptr; }
  Crystal* CrystalInstance() const;
  // Sets the unit and the slot for the "Equip" button.
  void UpdateInspectionCitizenAndSlot(CitizenData* a_citizen, int32_t a_slot);
  CitizenData* InspectingCitizen() const;
  void SetInspectingCitizen(CitizenData* a_citizen);
  void SetForEvent(MeteorMeltdownEventDetailsPanel* a_panel);
  void SetResourceShowerPosition(Vector3 a_position) { m_resourceShowerPosition = a_position; }

  // --- Screen behind this one ---
  // Once a_ui has been destroyed, upgrades are refused.
  void ListenForCloseEvent(CrystalInventoryUI* a_ui);
  void StopListeningForCloseEvent(CrystalInventoryUI* a_ui);

  bool IsEquippable() const { return m_isEquippable; }
  bool RequestingEquip() const { return m_requestingEquip; }
  bool RequestingUpgrade() const { return m_requestingUpgrade; }
  void SetRequestingUpgrade(bool a_requesting);

  void EquipCrystal(std::function<void()> a_callback, std::function<void()> a_failedCallback);
  bool CanUnequipCrystal();
  void SetAsViewed();
  void RefreshSellButton();
  void RefreshEquipButton();
  void UnselectEquipButton();
  void PulsePrimaryStatIcon();
  void Destroy();
  void OnUpgradeScreenClosed() { OnUpgradeScreenClose.Raise(); }
  void BackButtonClicked() override { Destroy(); }
  // Ignores the back key during an upgrade request, so that the player cannot start a second one.
  void CloseUI(bool a_force) override {
    if (a_force || !m_requestingUpgrade) Super::CloseUI(a_force);
  }
  bool IsClosing() const { return m_isLeaving || Super::IsClosing(); }

  // Called by name from .tree and .graph files.
  void OnSellCrystalClicked();
  void OnRecycleCrystalClicked();
  void OnEquipCrystalClicked();
  void OnUnequipCrystalClicked();
  void OnBuyCrystalClicked();
  void OnClickedSetBonus();
  void OnUpgradeCrystalClicked();
  void ClickedShowUpgradeInfoButton();
  void ClickedHideUpgradInfoButton();
  void AdvanceAnimation();
  void Animator_SeenOutcome() { m_seenOutcome = true; }
  void Animator_UpdateLevelText() { SetLevelText(); }
  void Animator_UpdateAllStatValues();
  void Animator_UpdateStatValuesWithDelay(float a_delay);
  void Animator_ShowNextUpgradeValues();
  void Animator_ShowNextLevelValue();
  void Animator_OnUpgradeSucceedFinished();
  void Animator_OnUpgradeFailFinished();
  void Animator_OnShowNewStoreModel();

  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override;
  void OnDisabled() override;
  void OnDestroyed() override;

  // CrystalInventoryPanel sets m_inventoryData and Entry. The others are set by the functions above.
  Ref<CrystalInventory> m_inventoryData;
  Ref<MeteorMeltdownEventDetailsPanel> m_eventParent;
  bool m_inspectingSlot = false;
  int32_t m_inspectingSlotNum = -1;
  Ref<CitizenData> m_inspectingCitizen;
  Ref<CrystalInventoryUI> m_uiToClose;
  bool m_listeningForClose = false;
  Ref<CrystalInventoryEntry> Entry;  // only if opened from the grid of an event

 private:
  // --- Display ---
  void FinishInit();
  void ShowPosition();
  void FitDisplay();
  void OnDisplayChanged();
  Routine FitDisplayCR();
  void ShowRemoveCost();
  void ShowUnknownSet();
  static void ShowResource(const Ref<Picture>& a_icon, Enums::RTYPE a_type);
  void RaiseClosed();
  static void OverlayNameplate(bool a_show);
  static void ShowNextLevelStats(bool a_show);
  bool CanEquip() const;
  void SetLevelText();
  void SetRarityTint(Enums::RARITY a_rarity);
  void UpdateButtons();
  void CreateStatEntries();
  void CreatePrimaryRow();
  void DestroyStatEntries();
  void RefreshSetHighlighting(int32_t a_setIndex, Crystal* a_crystal);
  void SetCrystalMesh(int32_t a_slot, Enums::FACTION a_faction, int32_t a_setIndex);
  void OnShowingNextUpgradeStatsChanged(bool a_showing);

  // --- Actions ---
  void ConfirmSell();
  bool CanRecycle() const;
  void ConfirmRecycle();
  void CompleteRecycling();
  void OnCrystalEquipped(bool a_success);
  void OnCrystalUnequipped(bool a_success);

  // --- Upgrade ---
  void CrystalUpgradeRequested();
  void CompleteCrystalUpgrade(Enums::RTYPE a_primaryType, int32_t a_primaryAmount,
                              Ref<PayThroughTemplate> a_payThroughTemplate, int32_t a_secondaryAmount);
  void PrepareUnitPanel();
  void CrystalUpgradeFailed();
  void OnUpgradeRequestResponse(const QVServiceClient::ServiceResponse* a_response);
  void AnimatePanel(bool a_success, bool a_max);
  void AnimateSecondaryStats(bool a_unlockFail);
  void AnimateUpdates(Crystal* a_crystal);
  void CrystalUpgradeSuccess();
  void UpgradeFinished();
  void OnMoveUpgradeFinished();
  void OnCrystalUpgradeCallback(Crystal* a_crystal);
  Routine UpdateStatValuesCR(float a_delay);

  // Set by the .tree file.
  Ref<ScreenRect> m_panel;
  Ref<SceneObject> m_titleGO;  // hidden if the crystal has no title
  Ref<Visual> m_TitleText;
  Ref<Picture> m_crystalImage;
  Ref<Picture> m_setImage;
  std::vector<Ref<Visual>> m_RarityTintItems;
  Ref<SceneObject> m_levelGO;
  Ref<Visual> m_levelValueText;
  Ref<TokenView> m_tokenView;
  Ref<SceneObject> m_clickBlocker;
  Ref<SceneObject> m_fadeBG;
  Ref<Button> m_setPanelPopupButton;
  Ref<MeshHolder> m_mesh;
  Ref<Drawn> m_meshMaterial;
  Ref<Picture> m_meshSetIcon;
  Ref<Visual> m_meshLevelText;
  Ref<Particles> m_explodeParticleRenderer;
  Ref<Particles> m_materializeParticleRenderer;
  int32_t m_unitPanelTID = 0;
  Ref<SceneObject> m_unitPanelParent;
  int32_t m_primaryStatEntryTID = 0;
  int32_t m_questionMarkPrimaryStatEntryTID = 0;
  Ref<SceneObject> m_primaryStatParent;
  int32_t m_inspectionStatEntryTID = 0;
  Ref<CellLayout> m_secondaryStatParent;
  std::vector<Ref<Picture>> m_placeholderStatImages;
  Ref<SceneObject> m_placeholderParentObject;
  Ref<LocalizationText> m_successSkipText;
  Ref<LocalizationText> m_failSkipText;
  Ref<SceneObject> m_setContentGO;
  std::vector<Ref<Picture>> m_setIcons;
  Ref<Visual> m_setDescriptionText;
  Ref<SceneObject> m_setBonusPopupParent;
  int32_t m_setBonusPopupTID = 0;
  Ref<Button> m_buyButton;
  Ref<Picture> m_buyButtonIcon;
  Ref<Visual> m_buyButtonAmount;
  Ref<Button> m_sellButton;
  Ref<Button> m_recycleButton;
  Ref<Button> m_equipButton;
  Ref<Button> m_unequipButton;
  Ref<Picture> m_unequipButtonIcon;
  Ref<Visual> m_unequipCostText;
  Ref<Button> m_upgradeButton;
  Ref<Picture> m_upgradeButtonIcon;
  Ref<Button> m_showUpgradeInfoBtn;
  Ref<Button> m_hideUpgradeInfoBtn;
  Ref<Visual> m_upgradeCostText;
  Ref<SceneObject> m_upgradeRiskGO;  // says that an upgrade can fail
  Ref<SceneObject> m_maxLevelGO;
  float m_upgradeTextMoveTime = 0.75f;
  std::vector<Ref<Particles>> m_debrisGradientsParticleSystems;
  std::vector<Ref<Particles>> m_glowGradientsParticleSystems;
  Ref<LocalizationText> m_maxValueText;
  Ref<EquippedCrystalsPanel> m_slots;
  bool m_isEquippable = true;

  bool m_isLeaving = false;
  bool m_isCounted = false;  // OnShowCrystalInspection was raised with true
  bool m_initialized = false;
  int m_side = 0;  // side of the arsenal on which it was opened; -1: left, 1: right, 0: elsewhere
  bool m_isLowered = false;
  Ref<Crystal> m_crystalInstance;
  Ref<CrystalSlotData> m_SlotData;
  bool m_animatingUpdates = false;
  std::vector<Ref<CrystalInspectionStatEntry>> m_statEntries;
  bool m_requestingUpgrade = false;
  bool m_requestingEquip = false;
  bool m_requestingUnequip = false;
  Vector3 m_resourceShowerPosition;
  int32_t m_eventCurrencyIcon = 0;
  int32_t m_eventValue = 0;
  int32_t m_shownRemoveCost = 0;
  Ref<CrystalInspectionUnitPanel> m_crystalInspectionUnitPanel;
  Enums::Position m_panelPosition = Enums::Position::Center;
  Ref<QorvDustStoreCrystalSlotItem> m_dustCrystalItem;
  std::function<void()> m_buyCallback;
  int32_t m_prevActiveSecondaryCount = -1;  // -1: no rows have been created yet
  Ref<CrystalInspectionStatEntry> m_primaryStatEntry;
  bool m_allowAnimationAdvance = false;
  bool m_isSuccess = false;
  bool m_seenOutcome = false;
  Ref<Crystal> m_nextCrystalInstance;  // displayed after the upgrade animation
};

}  // namespace qorv
