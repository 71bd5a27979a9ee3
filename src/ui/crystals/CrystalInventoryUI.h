// The crystal tab of the arsenal, with all crystals next to all units. Crystals are equipped and removed by dragging or
// in CrystalInspectionUI, and several can be sold at once. This class connects CrystalInventoryPanel and
// CrystalInventoryUnitPanel. There is at most one instance, which exists as long as its arsenal.
#pragma once

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class Animator;
class ArsenalUI;
class Button;
class CellLayout;
class CitizenData;
class CrystalInspectionUI;
class CrystalInstance;
class CrystalInventoryPanel;
class CrystalInventoryUnitPanel;
class CrystalInventoryEntry;
class Label;
class LocalizationText;
class Shadow;
class SpecificSoundGroup;
class Toggle;

class CrystalInventoryUI final : public Component {
  QORV_TYPE(CrystalInventoryUI, Component)
 public:
  static Event<bool> OnCrystalEquipCallback;  // true: a unit has got a crystal; false: EquipCrystal has failed

  CrystalInventoryUI();
  ~CrystalInventoryUI() override;

  static CrystalInventoryUI* Instance() { return s_instance; }  // may be null
  // Call each time before the screen is shown. Selects a_citizenData unless it is null.
  void Init(ArsenalUI* a_parent, CitizenData* a_citizenData);

  // --- State for the panels and other screens ---
  const Ref<CrystalInventoryPanel>& InventoryPanel() const { return m_crystalInventoryPanel; }
  const Ref<CrystalInventoryUnitPanel>& UnitPanel() const { return m_unitPanel; }
  bool IsSellMode() const { return m_sellMode; }
  bool IsSmartFilter() const;
  bool Closing() const { return m_closing; }
  Button* CloseButton() const;                    // of the arsenal; may be null
  int32_t EquipSlotSelected() const;              // selected column in the list of units; -1 if none
  CitizenData* CurrentlySelectedCitizen() const;  // may be null, like the crystals below
  CrystalInstance* UnequippedSelectedCrystal() const;
  int32_t UnequippedSlotSelected() const;  // slot of that crystal, from 1; -1 if none
  CrystalInstance* InventoryDraggingCrystal() const;
  CrystalInstance* InventorySelectedCrystal() const;  // the selected crystal, otherwise the dragged one

  // --- Actions, and changes in one panel that affect the other ---
  void EquipCrystal(CrystalInstance* a_crystal);
  void CrystalRemovedFromUnit(CitizenData* a_owner);
  void CrystalSold();
  void InventoryDetailWindowClosed();
  void UnitsDetailWindowClosed();
  void UnselectEquipButton();
  void RefreshCount();
  void CloseSellScreen();
  void LeaveSellMode();  // called when there are no crystals left to sell
  void AnimateCrystalReveal();
  void SortUnitToTop(CitizenData* a_unit);
  void ShowSortSellPanel(bool a_show);

  // Called by name from .tree and .graph files.
  void OnSmartFilter(bool a_filter);
  void OnSellMode(bool a_sellMode);

  void OnCreated() override;
  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  void OnUnequippedViewOpened(CrystalInspectionUI* a_view);
  void OnEquippedSlotSelected(int32_t a_previous, int32_t a_slot);
  void OnStartCrystalDrag(CrystalInstance* a_crystal);
  void OnEndCrystalDrag(CrystalInstance* a_crystal, bool a_success);
  void OnStartUnequipCrystalDrag(CrystalInstance* a_crystal);
  void OnEndUnequipCrystalDrag(CrystalInstance* a_crystal, bool a_success);
  void OnShowCrystalInspection(bool a_show);
  void OnCrystalRemovedFromUnitInDetails(CrystalInstance* a_crystal);
  void OnCitizenDetailsOpened();
  void OnEquippedCrystal(bool a_success);

  void Refresh();                  // shows new units and crystals
  void BlockClicks(bool a_block);  // on the surrounding arsenal
  void ReturnPictureToCell();
  void BeginDrag(CrystalInstance* a_crystal);
  void FinishDrag();
  void InspectSelectedSlot(CrystalInspectionUI& a_view);
  void ShowSwitches();
  void CompleteEquipCrystal(CrystalInstance* a_crystal, bool a_playEquipFX);
  Routine PulseSortIconsCR();
  Routine AnimateEquipCR();

  static inline CrystalInventoryUI* s_instance = nullptr;

  // Set by the .tree file.
  Ref<CrystalInventoryUnitPanel> m_unitPanel;
  Ref<CrystalInventoryPanel> m_crystalInventoryPanel;
  Ref<Label> m_quantityText;
  int32_t m_smallColumnCount = 3;
  int32_t m_sellColumnCount = 6;
  Ref<CellLayout> m_layoutGroup;
  Ref<SceneObject> m_smallTransformParent;
  Ref<SceneObject> m_sellTransformParent;
  Ref<SceneObject> m_bottomButtonsBG;
  Ref<Toggle> m_smartFilterToggle;
  Ref<Shadow> m_smartFilterToggleTextOutline;
  Ref<SceneObject> m_smartButtonCheckmarkObject;
  Ref<Toggle> m_sellButtonToggle;
  Ref<Shadow> m_sellButtonTextOutline;
  Ref<SceneObject> m_sellButtonCheckmarkObject;
  Ref<SceneObject> m_sellButtonObject;
  Ref<LocalizationText> m_failedToEquipText;
  Color m_toggleTextOutlineColorGreen;
  Color m_toggleTextOutlineColorBrown;
  Ref<SceneObject> m_sortSellPanelObject;
  Ref<Animator> m_sortSellAnimator;
  float m_crystalEquipAnimTime = 0.5f;
  float m_equipFinalScale = 0.6f;
  Ref<SpecificSoundGroup> m_equipSwooshSound;
  Ref<SpecificSoundGroup> m_equipDropSound;
  Ref<Button> m_closeButton;

  bool m_sellMode = false;
  bool m_smartFilter = false;
  Ref<CrystalInstance> m_inventoryDraggingCrystal;
  Ref<CitizenData> m_initialCitizenData;
  bool m_initialized = false;
  bool m_closing = false;
  ArsenalUI* m_parent = nullptr;
  RoutineHandle m_pulseSortIconsCR;
  Ref<CrystalInstance> m_currentEquippingCrystal;
  RoutineHandle m_equipCR;
  Ref<CrystalInventoryEntry> m_flyingEntry;  // its picture is moving to a unit; the next two fields restore it
  Ref<SceneObject> m_flyingHome;
  int32_t m_flyingOrder = 0;
  int32_t m_crystalInspectionsOpen = 0;
};

}  // namespace qorv
