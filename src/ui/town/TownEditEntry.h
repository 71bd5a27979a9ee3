// A card of the town editor: a building that is placed by tapping or dragging the card, with its cost and the number of
// copies left. On the towers tab, a card can also be an empty slot, or a slot that is unlocked by a later level.
#pragma once

#include <functional>
#include <string>

#include "engine/view/Color32.h"
#include "foundation/events/Event.h"
#include "ui/army/TokenView.h"

namespace qorv {

class BuildingTemplate;
class Button;
class DefenseTowerUnitData;
class Label;
class LocalizedText;
class Shadow;
class PointerData;
class Sprite;
class TownEditDraggableEntry;
class TownEditHUDUI;
enum class InputType : int32_t;

class TownEditEntry final : public TokenView {
  QORV_TYPE(TownEditEntry, TokenView)
 public:
  TownEditEntry();
  ~TownEditEntry() override;

  // --- Content ---
  void InitCard_Wall(int32_t a_slotIndex, Ref<Sprite> a_portrait, const std::string& a_label);
  void InitCard_Building(int32_t a_slotIndex, BuildingTemplate* a_bT, int32_t a_appearanceID, int32_t a_towerLevel);
  void InitCard_LockedFodder(int32_t a_slotIndex, BuildingTemplate* a_bT, int32_t a_appearanceID, int32_t a_towerLevel);
  void InitCard_AddTower(int32_t a_slotIndex, bool forceLocked);
  void InitCard_LockedTower(int32_t a_slotIndex);
  void UpdatePurchasePossible();
  void UpdateBldgCounts(const BuildingTemplate* a_bt, int32_t a_appearanceID, int32_t a_additionalTowers);
  void UpdateTower(const DefenseTowerUnitData& a_towerData);
  void DisplayNormalCostColoring(bool a_OK);
  void HasSufficientResource(bool a_OK) { DisplayNormalCostColoring(a_OK); }
  void CanBuy(bool a_OK);
  void SetToGrayscale(bool a_OK) { m_amGray = a_OK; }
  void IsAvailable(bool /*a_OK*/) {}
  void SetPortraitGreyScale(bool a_gray);

  BuildingTemplate* CardTemplate() const;
  int32_t SlotIndex() const { return m_slotIndex; }
  void SetSlotIndex(int32_t a_index) { m_slotIndex = a_index; }
  int32_t CardType() const { return m_cardType; }  // a value of TownEditHUDUI::CardTypes
  void SetCardType(int32_t a_type) { m_cardType = a_type; }
  int32_t AppearanceID() const { return m_appearanceID; }
  bool IsGray() const { return m_amGray; }
  bool CanPlaceMoreCopies(const BuildingTemplate* a_buildingTemplate) const;
  bool CanBuild() const { return CanPlaceMoreCopies(CardTemplate()); }

  // --- Taps and drags ---
  Event<TownEditEntry*, bool> del_cardClicked;  // the bool is true if another copy can be placed
  Event<TownEditEntry*> del_cardDragged;
  std::function<TownEditDraggableEntry*(TownEditEntry*)> del_cloneCard;
  void ClickedOnCard();
  void CommentOnLockedCard();
  void QueryToPurchaseMissingResources();
  // Called by ItemDragIcon, and OnInputEvent by InputManager.
  void OnItemBeginDrag(PointerData& a_data);
  void OnItemDrag(PointerData& /*a_data*/) {}
  void OnItemEndDrag(PointerData& /*a_data*/) {}
  void OnInputEvent(InputType a_type);

  // --- Unlocking a slot ---
  void AnimateUnlock();
  void Animator_ShowAdd();
  void Animator_OnUnlockComplete();

  void OnCreated() override;
  void OnDisabled() override;

 private:
  TownEditHUDUI* Editor() const;
  void ShowViews(bool a_normal, bool a_add, bool a_locked);
  void ShowBuilding(int32_t a_slotIndex, BuildingTemplate* a_bT, int32_t a_towerLevel);
  void ShowLevel();
  void ShowCost(int32_t a_cost);
  void ShowUnlockLevel(int32_t a_level);
  void CompleteUnlock();

  static inline Ref<TownEditEntry> m_Dragging;  // the card being dragged; null when the finger is lifted

  // Set by the .tree file.
  Ref<SceneObject> m_levelObject;
  Ref<Label> m_level;
  Ref<Picture> m_levelBG;
  Ref<SceneObject> m_countBG;
  Ref<Label> m_countText;
  Ref<Picture> m_rarityBG;
  Ref<Button> m_button;
  Ref<SceneObject> m_costGO;
  Ref<LocalizedText> m_cost;
  Ref<Shadow> m_costOutline;
  Color32 m_costNormalColor{255, 255, 255, 255};
  Color m_costNormalOutlineColor{0, 0, 0, 1};
  Color32 m_insufficentCostColor{233, 91, 107, 255};
  Color32 m_insufficientCostOutlineColor{233, 91, 107, 255};
  Ref<SceneObject> m_normalView;
  Ref<SceneObject> m_addView;
  Ref<SceneObject> m_lockedView;
  Ref<SceneObject> m_lockedViewPanel;
  Ref<LocalizedText> m_unlockLevelText;

  Ref<BuildingTemplate> m_bTemplate;
  int32_t m_cardCost = 0;
  int32_t m_slotIndex = 0;
  int32_t m_cardType = 0;
  bool m_amGray = false;
  int32_t m_towerLevel = -1;
  int32_t m_appearanceID = 0;
  bool m_isUnlocking = false;
  Ref<TownEditDraggableEntry> m_cloneCard;
};

}  // namespace qorv
