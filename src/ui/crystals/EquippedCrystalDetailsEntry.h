// One of the five crystal slots in EquippedCrystalsPanel.
#pragma once

#include "engine/view/Color32.h"
#include "foundation/events/Event.h"
#include "ui/army/TokenView.h"

namespace qorv {

class Button;
class CrystalInventory;
class CrystalSlotData;
class LocalizationText;
class Visual;

class EquippedCrystalDetailsEntry final : public TokenView {
  QORV_TYPE(EquippedCrystalDetailsEntry, TokenView)
 public:
  using Crystal = qorv::CrystalInstance;
  using UICrystalViewClicked = std::function<void(EquippedCrystalDetailsEntry*)>;

  // Raised when the slot is tapped. Afterwards, its crystal is marked as viewed.
  Event<EquippedCrystalDetailsEntry*> del_CrystalViewClicked;

  EquippedCrystalDetailsEntry();
  ~EquippedCrystalDetailsEntry() override;

  // If a_crystalInstance is null, displays the empty slot a_emptySlotNum, from 1.
  void UpdateView(Crystal* a_crystalInstance, Ref<CrystalSlotData> a_crystalSlotData, int32_t a_emptySlotNum);
  void SetEmpty(int32_t a_slotNum);
  Crystal* CrystalInstance() const;
  void SetOpenButtonInteractive(bool a_interactive);
  void RefreshSetHighlighting() {}
  SceneObject* OpenButton() const;  // may be null

  // Called by name from .tree and .graph files.
  void OnShowDetails();

  void OnStarted() override;

 private:
  void ShowCrystal(Crystal& a_crystal);

  // Set by the .tree file.
  int32_t m_slotNum = 1;
  Ref<Picture> m_crystalBGImage;
  Ref<Picture> m_crystalImage;
  Ref<Picture> m_setImage;
  Ref<Picture> m_rarityBG;
  Ref<Picture> m_primaryEffectIcon;
  Ref<Picture> m_levelBG;
  Ref<Visual> m_levelValueText;
  Ref<Button> m_openButton;
  Ref<LocalizationText> m_maxValueText;
  Color32 m_bgTintCitizen{255, 255, 255, 255};
  Color32 m_setTintCitizen{80, 80, 80, 255};

  Ref<Crystal> m_crystalInstance;
  Ref<CrystalInventory> m_inventoryData;
  Ref<CrystalSlotData> m_SlotData;
  bool m_viewInitComplete = false;
};

}  // namespace qorv
