#include "ui/offers/DMOfferUIMulti.h"

#include <algorithm>
#include <tuple>

#include "assets/AssetCacher.h"
#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "store/catalog/Item.h"
#include "store/offers/DMOfferGroup.h"
#include "store/offers/DMOfferSettings.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/offers/DMOfferUISingle.h"
#include "ui/offers/DMOfferViewMulti.h"

namespace qorv {

QORV_DESCRIBE(DMOfferUIMulti) {
  QORV_FIELDS(m_dmOfferViewPrefab, m_titleText, m_entriesAnchor, m_objectsToHide, m_detailViewAnchor,
              m_dmOfferDetailsPrefab, m_background, m_backgroundGradient, m_titleBackground, m_titleOutline);
  type.Method("Animator_OnIntroFinished", &Self::Animator_OnIntroFinished).With(New<AwaitedCall>());
}

DMOfferUIMulti::DMOfferUIMulti() = default;
DMOfferUIMulti::~DMOfferUIMulti() = default;

// The cards own this screen (reference cycle).
void DMOfferUIMulti::OnDestroyed() {
  m_entries.clear();
  DMOfferUI::OnDestroyed();
}

void DMOfferUIMulti::Init(DMOfferGroup& a_group, std::function<void()> a_closedCallback, bool a_openedFromShop) {
  DMOfferUI::Init(a_group, std::move(a_closedCallback), a_openedFromShop);
  std::vector<Ref<Item>> offers = a_group.DMOffers();
  std::ranges::stable_sort(offers, {}, [](const Ref<Item>& a) { return std::make_tuple(a->cost, a->products.size()); });
  a_group.SetDMOffers(offers);
  for (size_t i = 0; i < offers.size() && m_entriesAnchor; ++i) {
    auto* card = AssetCacher::Get().InstantiateComponent<DMOfferViewMulti>(m_dmOfferViewPrefab, m_entriesAnchor.Get());
    if (!card) continue;
    card->Init(New<QorvCatalogStoreItem>(offers[i], false), *this, static_cast<PackValue>(i));
    m_entries.emplace_back(card);
  }
  LocalizationText* title = a_group.GetCustomTitle();
  UIUtils::SetText(m_titleText, Ref(title ? title : m_dmSettings->MultiOfferBoosterTitle()));
  ShowRarity();
  UIUtils::SetActive(m_entriesAnchor, false);
  UIUtils::SetTrigger(m_animator, "tNormalReveal");
}

void DMOfferUIMulti::ShowRarity() {
  m_offerRarity = Enums::RARITY::COMMON;
  for (const Ref<DMOfferViewMulti>& card : m_entries) m_offerRarity = std::max(m_offerRarity, card->Rarity());
  SpriteDisplayData::UpdateImage(m_background, m_dmSettings->GetMultiBackgroundSprite(m_offerRarity));
  if (m_backgroundGradient) m_backgroundGradient->SetColor(m_dmSettings->GetMultiColorForGradient(m_offerRarity));
  SpriteDisplayData::UpdateImage(m_titleBackground, m_dmSettings->GetTitleBackground(m_offerRarity));
  if (m_titleOutline) m_titleOutline->SetColor(m_dmSettings->GetLabelColors(m_offerRarity));
}

void DMOfferUIMulti::Animator_OnIntroFinished() {
  UIUtils::SetActive(m_entriesAnchor, true);
  EnableFX(true, m_offerRarity);
  if (m_yieldsToTutorials && TutorialManager::ActiveTutorial()) CloseUI(false);
}

// --- Details ---

void DMOfferUIMulti::CreateDetailView(QorvCatalogStoreItem& a_storeItem, std::function<void()> a_onViewClosed) {
  const Ref<DMOfferUISingle> details(m_detailViewAnchor ? AssetCacher::Get().InstantiateComponent<DMOfferUISingle>(
                                                              m_dmOfferDetailsPrefab, m_detailViewAnchor.Get())
                                                        : nullptr);
  if (!details) return;
  LockButtons(true);
  m_detailView = details;
  m_onViewClosed = std::move(a_onViewClosed);
  constexpr Vector3 c_outOfSight(-10000, 0, 0);
  details->Owner().SetLocalPosition(c_outOfSight);
  const auto onClosed = [self = Ref(this)] {
    if (self) self->OnDetailsViewClosed();
  };
  const auto onBeginClose = [self = Ref(this)] {
    if (self) self->OnBeginAnimateClose();
  };
  details->Init(*a_storeItem.CatalogItem(), *m_dmOfferGroup, onClosed, onBeginClose, false, true);
  details->SetTitles(m_titleText ? m_titleText->Text() : "", a_storeItem.Title());
  m_hiding = Start(WaitForAnimCR());
  m_viewingDetailOffer = true;
}

Routine DMOfferUIMulti::WaitForAnimCR() {
  co_await NextFrame();
  if (m_detailView) m_detailView->Owner().SetLocalPosition({});
  co_await Seconds(0.5f);
  ShowEntries(false);
}

// Stops WaitForAnimCR, which may not have hidden the entries yet.
void DMOfferUIMulti::OnBeginAnimateClose() {
  m_hiding.Stop();
  ShowEntries(true);
}

void DMOfferUIMulti::OnDetailsViewClosed() {
  m_viewingDetailOffer = false;
  m_purchased = m_detailView && m_detailView->Purchased();
  LockButtons(false);
  if (m_onViewClosed) m_onViewClosed();
  if (m_purchased) ForceCloseUI();
}

void DMOfferUIMulti::ShowEntries(bool a_show) {
  for (const Ref<DMOfferViewMulti>& card : m_entries) UIUtils::SetActive(card->ContentParent(), a_show);
  for (const Ref<SceneObject>& object : m_objectsToHide) UIUtils::SetActive(object, a_show);
  EnableFX(a_show, m_offerRarity);
}
void DMOfferUIMulti::LockButtons(bool a_lock) {
  UIUtils::SetInteractive(m_closeButton, !a_lock);
  for (const Ref<DMOfferViewMulti>& card : m_entries) card->LockButtons(a_lock);
}

void DMOfferUIMulti::AnimateClose() {
  MoveParticlesToNewParent();
  LockButtons(true);
  UIUtils::SetTrigger(m_animator, "tExit");
  for (const Ref<DMOfferViewMulti>& card : m_entries) card->AnimateClose();
  BeginClose();
}

}  // namespace qorv
