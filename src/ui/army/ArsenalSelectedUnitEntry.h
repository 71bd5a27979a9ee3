// A slot of the arsenal. It holds a unit of the army, a tower of the town's defence, or the building whose appearance
// is being changed, or it is empty or locked. It accepts cards from ArsenalTokenDragger and reports taps.
#pragma once

#include "engine/scene/Component.h"
#include "engine/view/Color32.h"
#include "foundation/events/Event.h"

namespace qorv {

class Animator;
class ArsenalTokenDragger;
class ArsenalTokenEntry;
class ArsenalUI;
class BuildingAppearanceTemplate;
class BuildingInstance;
class Button;
class CitizenData;
class DefenseTowerUnitData;
class IconIdentifier;
class LocalizedText;
class Picture;
class Sprite;

class ArsenalSelectedUnitEntry final : public Component {
  QORV_TYPE(ArsenalSelectedUnitEntry, Component)
 public:
  Event<ArsenalSelectedUnitEntry*> OnItemClicked;

  ArsenalSelectedUnitEntry();
  ~ArsenalSelectedUnitEntry() override;

  // --- Content ---
  void LoadData(CitizenData* a_citizenData, bool a_locked, bool a_showExhaustion);
  void LoadData(DefenseTowerUnitData* a_tower);  // null: an empty slot
  void LoadLockedTowerSlot(int32_t a_ndx);
  void LoadData(BuildingInstance* a_building);
  void LoadData(BuildingAppearanceTemplate* a_buildingTemplate);  // changes only the picture
  void ClearOldData();
  void RefreshCitizen();
  void RefreshTower();

  const Ref<CitizenData>& GetCitizen() const { return m_citizenData; }
  const Ref<DefenseTowerUnitData>& GetTower() const { return m_TowerUnitData; }
  bool IsCitizen() const { return m_citizenData != nullptr; }
  bool IsEmpty() const { return !m_citizenData && !m_TowerUnitData && !m_buildingInstance; }
  int32_t GetUnitID() const;  // -1 if it holds no unit or tower
  Ref<Sprite> GetPortrait() const;
  bool IsShowingRadiation() const;

  const Ref<ArsenalTokenEntry>& TokenEntry() const { return m_tokenEntry; }
  const Ref<Button>& SlotButton() const { return m_slotButton; }
  const Ref<SceneObject>& Container() const { return m_container; }
  const Ref<ArsenalTokenDragger>& UnitDragger() const { return m_unitDragger; }
  int32_t SlotNumber() const { return m_slotNumber; }
  void SetSlotNumber(int32_t a_number) { m_slotNumber = a_number; }
  bool Locked() const { return m_locked; }
  void SetLocked(bool a_locked);
  qorv::ArsenalUI* ArsenalUI() const;
  void SetArsenalUI(qorv::ArsenalUI* a_arsenal);

  void SetSelected(bool a_selected);
  void ShowHighlight(bool a_show);
  void Slam();
  void ShowLevel(bool a_show);
  void UpdateRadiation();
  void SetRadiatedObject(bool a_enable);
  void TriggerRadiationCleansedFX();

  // Called by name from .tree and .graph files.
  void ClickedOnSlot() { OnItemClicked.Raise(this); }
  void EmitLockedQuestText();

  void OnCreated() override;

 private:
  void ClearDisplay();
  void SetToGrayScale(bool a_on);
  void ShowPortrait(int32_t a_spriteTID);
  void ShowCost(bool a_show, bool a_hasEnergy, int32_t a_cost);

  // Set by the .tree file. Each may be null.
  Ref<Picture> m_PortraitImage;
  Ref<SceneObject> m_AddPromptGO;
  Ref<Animator> m_viewAnimator;
  Ref<LocalizedText> m_deployCostText;  // its parent object is the frame of the cost
  Ref<SceneObject> m_gooCostIconGO;
  Ref<ArsenalTokenEntry> m_tokenEntry;
  Ref<SceneObject> m_baseLevelGO;
  Ref<SceneObject> m_progressBarPulseObject;
  Ref<SceneObject> m_radiationCleansedFX;
  Ref<Button> m_slotButton;
  Ref<SceneObject> m_container;
  Ref<IconIdentifier> m_lockTootip;
  Ref<SceneObject> m_highlightObject;
  Ref<Picture> m_backPanel;
  Color m_lockedPanelTintColor{0.5f, 0.5f, 0.5f, 1};
  Ref<ArsenalTokenDragger> m_unitDragger;
  Ref<SceneObject> m_tiredShade;  // darkens exhausted units if the army does not accept them

  int32_t m_slotNumber = 0;
  Ref<DefenseTowerUnitData> m_TowerUnitData;
  Ref<BuildingInstance> m_buildingInstance;
  Ref<CitizenData> m_citizenData;
  bool m_locked = false;
  bool m_showExhaustion = true;
  bool m_amGray = false;
};

}  // namespace qorv
