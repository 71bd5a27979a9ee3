// An offer with several packs, sorted by price. Each pack is displayed and bought on a DMOfferUISingle above this
// screen.
#pragma once

#include <functional>
#include <vector>

#include "ui/offers/DMOfferUI.h"

namespace qorv {

class DMOfferUISingle;
class DMOfferViewMulti;
class Picture;
class Shadow;

class DMOfferUIMulti final : public DMOfferUI {
  QORV_TYPE(DMOfferUIMulti, DMOfferUI)
 public:
  DMOfferUIMulti();
  ~DMOfferUIMulti() override;

  void OnDestroyed() override;
  void Init(DMOfferGroup& a_group, std::function<void()> a_closedCallback, bool a_openedFromShop) override;
  using DMOfferUI::BuyOffer;
  void BuyOffer(QorvCatalogStoreItem& a_storeItem) override { DMOfferUI::BuyOffer(a_storeItem, nullptr); }
  void AnimateClose() override;
  void MoveParticlesToNewParent() override { MoveFXToNewParent(m_displayFX.Get(), m_offerRarity); }

  // a_onViewClosed may be null.
  void CreateDetailView(QorvCatalogStoreItem& a_storeItem, std::function<void()> a_onViewClosed);
  void LockButtons(bool a_lock);
  void ShowEntries(bool a_show);
  void OnDetailsViewClosed();
  void OnBeginAnimateClose();
  void Animator_OnIntroFinished();

  const std::vector<Ref<DMOfferViewMulti>>& Entries() const { return m_entries; }

 private:
  void ShowRarity();
  Routine WaitForAnimCR();

  // Set by the .tree file.
  int32_t m_dmOfferViewPrefab = 0;
  Ref<LocalizedText> m_titleText;
  Ref<SceneObject> m_entriesAnchor;
  std::vector<Ref<SceneObject>> m_objectsToHide;
  Ref<SceneObject> m_detailViewAnchor;
  int32_t m_dmOfferDetailsPrefab = 0;
  Ref<Picture> m_background;
  Ref<Picture> m_backgroundGradient;
  Ref<Picture> m_titleBackground;
  Ref<Shadow> m_titleOutline;

  std::vector<Ref<DMOfferViewMulti>> m_entries;
  std::function<void()> m_onViewClosed;
  RoutineHandle m_hiding;
  Ref<DMOfferUISingle> m_detailView;
  Enums::RARITY m_offerRarity = Enums::RARITY::COMMON;
};

}  // namespace qorv
