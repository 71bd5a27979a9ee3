// An offer to which the player can add extras. Each combination is an item of the catalog with its own price. It is
// found by the letters in the codes of the selected extras, and is displayed and bought on a DMOfferUISingle above this
// screen.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ui/offers/DMOfferUI.h"

namespace qorv {

class DMOfferAlacarteAnimatorHelper;
class DMOfferAlacarteFreeView;
class DMOfferUISingle;
class DMOfferViewAlaCarte;
class DMOfferViewBaseAlaCarte;
class Item;
class Picture;
class Shadow;
class TowerDataTemplate;
struct Product;

class DMOfferUIAlaCarte final : public DMOfferUI {
  QORV_TYPE(DMOfferUIAlaCarte, DMOfferUI)
 public:
  static constexpr size_t COMBO_TAG_BASE_LENGTH = 1;     // length of the base offer's code
  static constexpr size_t COMBO_TAG_DISPLAY_LENGTH = 2;  // length of an extra's code

  DMOfferUIAlaCarte();
  ~DMOfferUIAlaCarte() override;

  void OnDestroyed() override;
  void Init(DMOfferGroup& a_group, std::function<void()> a_closedCallback, bool a_openedFromShop) override;
  using DMOfferUI::BuyOffer;
  void BuyOffer(QorvCatalogStoreItem& a_storeItem) override { DMOfferUI::BuyOffer(a_storeItem, nullptr); }
  void AnimateClose() override;
  void MoveParticlesToNewParent() override { MoveFXToNewParent(m_displayFX.Get(), Rarity()); }

  QorvCatalogStoreItem* BaseOffer() const { return m_baseOffer.Get(); }
  std::string BaseOfferCombo() const;
  std::vector<Product> BaseOfferProducts() const;
  int32_t GetBaseOfferTotalResource(Enums::RTYPE a_type) const;
  Enums::RARITY Rarity() const;
  const std::vector<Ref<DMOfferViewAlaCarte>>& Entries() const { return m_entries; }
  const Ref<DMOfferViewBaseAlaCarte>& BaseOfferView() const { return m_baseOfferView; }

  void ItemSelected(DMOfferViewAlaCarte& a_card, bool a_selected, bool a_initBaseOffer);
  void InitBaseOffer(Ref<QorvCatalogStoreItem> a_item);
  // Returns the catalog item for the selected extras, or null if there is none.
  Ref<QorvCatalogStoreItem> GetOfferFromCombo() const;
  static Item* FindCombo(const DMOfferGroup& a_group, const std::string& a_base,
                         const std::vector<std::string>& a_selected);
  static bool CheckForFreeItem(const QorvCatalogStoreItem& a_item);
  void CreateFreeItem(const Ref<QorvCatalogStoreItem>& a_item);  // does nothing when called again
  void Load3DUnit(Ref<UnitTemplate> a_unit);
  void Load3DTower(Ref<TowerDataTemplate> a_tower);

  void OnViewOffer();
  void OnDetailsViewClosed();
  void OnBeginAnimateClose();
  void LockButtons(bool a_lock);
  void ShowContent(bool a_show);
  void ShowEntries(bool a_show);
  void EnableClickBlocker(bool a_enable);

  void Animator_OnIntroFinished();
  void Animator_AddItem(int32_t a_index);
  void FinishTutorialAnimation();

 private:
  void CreateCards();
  void ShowPortrait();
  void ShowRarity();
  Routine DemonstrateCR();
  Routine HideEntriesCR();
  Routine SlideInPortraitCR();

  // Set by the .tree file.
  int32_t m_dmOfferViewPrefab = 0;
  Ref<SceneObject> m_content;
  Ref<DMOfferViewBaseAlaCarte> m_baseOfferView;
  int32_t m_dmOfferFreeViewPrefab = 0;
  Ref<LocalizedText> m_titleText;
  Ref<SceneObject> m_entriesAnchor;
  Ref<Button> m_viewButton;
  int32_t m_dmOfferDetailsPrefab = 0;
  // Parent of the details; must have no other children, because screens are sorted among their siblings.
  Ref<SceneObject> m_detailViewAnchor;
  Ref<Visual> m_3DPortrait;
  std::vector<Ref<SceneObject>> m_objectsToHide;
  Ref<Animator> m_unitAnimator;
  Ref<LocalizedText> m_introAnimationText;
  Ref<Animator> m_tutorialAnimator;
  Ref<DMOfferAlacarteAnimatorHelper> m_animatorHelper;
  Ref<SceneObject> m_clickBlocker;
  Ref<SceneObject> m_tutorialHandObject;
  Ref<Picture> m_background;
  Ref<Picture> m_backgroundGradient;
  Ref<Picture> m_titleBackground;
  Ref<Shadow> m_titleOutline;

  std::vector<Ref<DMOfferViewAlaCarte>> m_entries;
  std::vector<std::string> m_selectedOffers;  // codes of the selected extras, in the order of selection
  Ref<QorvCatalogStoreItem> m_baseOffer;
  Ref<DMOfferUISingle> m_detailView;
  Ref<DMOfferAlacarteFreeView> m_freeDisplay;
  RoutineHandle m_hiding;
};

// Forwards the events of the demonstration's animator to DMOfferUIAlaCarte. Belongs on the animated object.
class DMOfferAlacarteAnimatorHelper final : public Component {
  QORV_TYPE(DMOfferAlacarteAnimatorHelper, Component)
 public:
  void Init(DMOfferUIAlaCarte* a_screen) { m_parent = a_screen; }
  void Animator_AddItem(int32_t a_index);
  void Animator_DisableClickBlocker();

 private:
  Ref<DMOfferUIAlaCarte> m_parent;
};

}  // namespace qorv
