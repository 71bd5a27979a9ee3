// Base class of the offer screens. Handles the remaining time, the purchase, the effects of the offer's rarity, and
// closing, and counts the open screens. DMOfferManager creates a screen from its template and calls Init. The shop and
// the HUD listen to OnOpened.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"
#include "foundation/types/Enums.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class BuildingTemplate;
class Button;
class DMOfferGroup;
class DMOfferSettings;
class LocalizedText;
class LogSubSystem;
class Visual;
class QorvCatalogStoreItem;
class SceneObject;
class UnitTemplate;

class DMOfferUI : public QorvBaseUI {
  QORV_TYPE(DMOfferUI, QorvBaseUI)
 public:
  // *_TABLE_ID: loot tables for currencies, and for tokens of any unit or tower of a rarity.
  static constexpr int32_t GOLD_TABLE_ID = 1;
  static constexpr int32_t TP_TABLE_ID = 2;
  static constexpr int32_t DUST_TABLE_ID = 3;
  static constexpr int32_t COMMON_UNIT_TABLE_ID = 11;
  static constexpr int32_t RARE_UNIT_TABLE_ID = 12;
  static constexpr int32_t EPIC_UNIT_TABLE_ID = 13;
  static constexpr int32_t LEGEND_UNIT_TABLE_ID = 14;
  static constexpr int32_t EPIC_UNIT_ALT_TABLE_ID = 8004;
  static constexpr int32_t LEGEND_UNIT_ALT_TABLE_ID = 8003;
  static constexpr int32_t COMMON_TOWER_TABLE_ID = 21;
  static constexpr int32_t RARE_TOWER_TABLE_ID = 22;
  static constexpr int32_t EPIC_TOWER_TABLE_ID = 23;
  static constexpr int32_t LEGEND_TOWER_TABLE_ID = 24;
  static constexpr int32_t EPIC_TOWER_ALT_TABLE_ID = 8002;
  static constexpr int32_t LEGEND_TOWER_ALT_TABLE_ID = 8001;
  static constexpr int32_t COMMON_TOKEN_TABLE_ID = 50;
  static constexpr int32_t RARE_TOKEN_TABLE_ID = 51;
  static constexpr int32_t EPIC_TOKEN_TABLE_ID = 52;
  static constexpr int32_t LEGEND_TOKEN_TABLE_ID = 53;
  static constexpr int32_t NUM_ITEMS_HIDE_TITLE = 7;
  static constexpr int32_t EPIC_SAFE_TID = 24;
  static constexpr int32_t EPIC_ELITE_SAFE_TID = 25;

  static LogSubSystem& SubSys;
  static Event<bool, bool> OnOpened;  // arguments: opened or closed, and whether the player has bought something
  static bool InstanceOpen() { return s_instancesOpen > 0; }
  static int32_t NumInstancesOpen() { return s_instancesOpen; }

  // Load the mascot or a model for a_portrait and then show it. Do nothing if a_portrait is null.
  static Routine LoadDidiCR(Ref<Visual> a_portrait);
  static Routine Load3DModelCR(Ref<UnitTemplate> a_unit, Ref<Visual> a_portrait);
  static Routine Load3DModelCR(Ref<BuildingTemplate> a_building, Ref<Visual> a_portrait);

  ~DMOfferUI() override;

  // Overrides must call this first. a_closedCallback is called when the screen closes, and may be null.
  virtual void Init(DMOfferGroup& a_group, std::function<void()> a_closedCallback, bool a_openedFromShop);
  virtual void BuyOffer(QorvCatalogStoreItem& a_storeItem) = 0;
  // Adds the purchase to the shop's queue. a_buyCallback is then called once, with true on success, and may be null. If
  // the offer is disabled or has changed, shows a message and closes all offer screens instead.
  void BuyOffer(QorvCatalogStoreItem& a_storeItem, std::function<void(bool)> a_buyCallback);
  virtual void ShowPurchased(bool /*a_success*/) { m_purchasing = false; }
  bool Purchased() const { return m_purchased; }
  // Call this if the player has not opened the screen himself. It then closes after its intro while a tutorial runs.
  void YieldToTutorials() { m_yieldsToTutorials = true; }

  void BackButtonClicked() override;
  virtual void PlayIntroAnimation() {}
  virtual void AnimateClose() { MoveParticlesToNewParent(); }
  virtual void MoveParticlesToNewParent() {}
  virtual void ForceCloseUI();  // closes without an animation; also called at the end of the exit animation
  // True while an offer screen waits for a purchase or for a bought item. Meanwhile, it stays open, and the shop must
  // not cover it.
  static bool IsPurchasing();
  // Closes all offer screens above the shop. Returns true if one of the offers was bought.
  static bool CloseAllForShop();
  void OnCollectItems() { ForceCloseUI(); }
  void ShowMailbox();

  void OnCreated() override;
  void OnDestroyed() override;

 protected:
  DMOfferUI();

  static void CloseShop();
  // QorvDMPurchaseProcess shows the Arsenal button above this screen, as its child.
  static void PutArmyButtonBack();
  static void MoveGoodsToMailbox();  // call this before a screen closes whose offer was bought
  virtual void OnCloseUnbought() {}  // called if the screen closes without a purchase
  void BeginClose();                 // raises OnOpened
  void EnableFX(bool a_enable, Enums::RARITY a_rarity);
  // Lets the effect fade out after the screen has closed.
  void MoveFXToNewParent(SceneObject* a_fx, Enums::RARITY a_rarity);

  // Set by the .tree file.
  Ref<Animator> m_animator;
  Ref<LocalizedText> m_expireTimeText;
  Ref<Button> m_closeButton;
  Ref<SceneObject> m_displayFXParent;
  Ref<SceneObject> m_revealFXParent;

  Ref<DMOfferGroup> m_dmOfferGroup;
  Ref<DMOfferSettings> m_dmSettings;
  std::function<void()> m_closedCallback;
  bool m_openedFromShop = false;
  bool m_purchased = false;
  bool m_purchasing = false;
  bool m_viewingDetailOffer = false;
  bool m_yieldsToTutorials = false;
  Ref<SceneObject> m_displayFX;
  Ref<SceneObject> m_revealFX;

 private:
  Routine UpdateExpireTimeCR();

  static int32_t s_instancesOpen;
  RoutineHandle m_timerUpdateCR;
};

}  // namespace qorv
