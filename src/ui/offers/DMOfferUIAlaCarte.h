// An offer to which the player adds extras with a tick. What he has picked is one item of the catalog with a price of
// its own, found by the letters of its extras; it is looked at, and bought, in a screen of its own above this one.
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
  static constexpr size_t COMBO_TAG_BASE_LENGTH = 1;     // of the offer's code
  static constexpr size_t COMBO_TAG_DISPLAY_LENGTH = 2;  // of an extra's

  DMOfferUIAlaCarte();
  ~DMOfferUIAlaCarte() override;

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
  // The item with what is ticked; none when the group lacks it.
  Ref<QorvCatalogStoreItem> GetOfferFromCombo() const;
  static Item* FindCombo(const DMOfferGroup& a_group, const std::string& a_base,
                         const std::vector<std::string>& a_selected);
  static bool CheckForFreeItem(const QorvCatalogStoreItem& a_item);
  void CreateFreeItem(const Ref<QorvCatalogStoreItem>& a_item);  // once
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

  // Set in the tree.
  int32_t m_dmOfferViewPrefab = 0;
  Ref<SceneObject> m_content;
  Ref<DMOfferViewBaseAlaCarte> m_baseOfferView;
  int32_t m_dmOfferFreeViewPrefab = 0;
  Ref<LocalizedText> m_titleText;
  Ref<SceneObject> m_entriesAnchor;
  Ref<Button> m_viewButton;
  int32_t m_dmOfferDetailsPrefab = 0;
  Ref<SceneObject> m_detailViewAnchor;  // screens are ordered among their neighbours: it has none here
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
  std::vector<std::string> m_selectedOffers;  // codes, in the order of the ticks
  Ref<QorvCatalogStoreItem> m_baseOffer;
  Ref<DMOfferUISingle> m_detailView;
  Ref<DMOfferAlacarteFreeView> m_freeDisplay;
  RoutineHandle m_hiding;
};

// Passes the events of the demonstration on; it stands beside the animator.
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
