#include "ui/offers/DMOfferUIAlaCarte.h"

#include <algorithm>

#include "assets/AssetCacher.h"
#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Picture.h"
#include "foundation/collections/StableSort.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "store/catalog/Item.h"
#include "store/offers/DMOfferDisplayData.h"
#include "store/offers/DMOfferGroup.h"
#include "store/offers/DMOfferSettings.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/UIRenderTextureCamera.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/offers/DMOfferAlacarteFreeView.h"
#include "ui/offers/DMOfferUISingle.h"
#include "ui/offers/DMOfferViewAlaCarte.h"
#include "ui/offers/DMOfferViewBaseAlaCarte.h"

namespace qorv {

QORV_DESCRIBE(DMOfferUIAlaCarte) {
  QORV_FIELDS(m_dmOfferViewPrefab, m_content, m_baseOfferView, m_dmOfferFreeViewPrefab, m_titleText, m_entriesAnchor,
              m_viewButton, m_dmOfferDetailsPrefab, m_detailViewAnchor, m_3DPortrait, m_objectsToHide, m_unitAnimator,
              m_introAnimationText, m_tutorialAnimator, m_animatorHelper, m_clickBlocker, m_tutorialHandObject,
              m_background, m_backgroundGradient, m_titleBackground, m_titleOutline);
  QORV_METHODS(OnViewOffer);
  type.Method("Animator_OnIntroFinished", &Self::Animator_OnIntroFinished).With(New<AwaitedCall>());
}
QORV_DESCRIBE(DMOfferAlacarteAnimatorHelper) {
  QORV_METHODS(Animator_AddItem);
  type.Method("Animator_DisableClickBlocker", &Self::Animator_DisableClickBlocker).With(New<AwaitedCall>());
}

DMOfferUIAlaCarte::DMOfferUIAlaCarte() = default;
DMOfferUIAlaCarte::~DMOfferUIAlaCarte() = default;

// The cards own this screen (reference cycle).
void DMOfferUIAlaCarte::OnDestroyed() {
  m_entries.clear();
  DMOfferUI::OnDestroyed();
}

// --- Base offer and extras ---

void DMOfferUIAlaCarte::Init(DMOfferGroup& a_group, std::function<void()> a_closedCallback, bool a_openedFromShop) {
  DMOfferUI::Init(a_group, std::move(a_closedCallback), a_openedFromShop);
  if (UIRenderTextureCamera* stage = UIRenderTextureCamera::Instance()) {
    stage->CleanUp();
    if (stage->DidiLoaded()) stage->ShowDidi(false, 0, false, false);
  }
  if (m_animatorHelper) m_animatorHelper->Init(this);
  const auto& offers = a_group.DMOffers();
  const auto base = std::ranges::find_if(
      offers, [](const Ref<Item>& a_item) { return DMOfferGroup::GetCombo(*a_item).size() == COMBO_TAG_BASE_LENGTH; });
  if (base == offers.end()) {
    ForceCloseUI();
    QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Server", "Error"));
    return;
  }
  m_baseOffer = New<QorvCatalogStoreItem>(*base, false);
  InitBaseOffer(m_baseOffer);
  CreateCards();
  Start(DemonstrateCR());
  ShowPortrait();
  LocalizationText* title = a_group.GetCustomTitle();
  UIUtils::SetText(m_titleText, Ref(title ? title : m_dmSettings->MultiOfferBoosterTitle()));
  const bool isUnit = m_baseOfferView && m_baseOfferView->IsUnit();
  UIUtils::SetText(m_introAnimationText,
                   Ref(isUnit ? m_dmSettings->AlacarteExplanationUnit() : m_dmSettings->AlacarteExplanationTower()));
  ShowRarity();
  UIUtils::SetActive(m_entriesAnchor, false);
  UIUtils::SetActive(m_baseOfferView, false);
  UIUtils::SetActive(m_3DPortrait, false);
  UIUtils::SetTrigger(m_animator, "tNormalReveal");
}

void DMOfferUIAlaCarte::CreateCards() {
  const std::string letter = BaseOfferCombo();
  for (const Ref<Item>& item : m_dmOfferGroup->DMOffers()) {
    const std::string code = DMOfferGroup::GetCombo(*item);
    const bool isExtra = code.size() == COMBO_TAG_DISPLAY_LENGTH && code.find(letter) != std::string::npos;
    if (item.Get() == m_baseOffer->CatalogItem() || !isExtra) continue;
    const auto extra = New<QorvCatalogStoreItem>(item, false);
    if (CheckForFreeItem(*extra)) {
      CreateFreeItem(extra);
      continue;
    }
    auto* card = m_entriesAnchor ? AssetCacher::Get().InstantiateComponent<DMOfferViewAlaCarte>(m_dmOfferViewPrefab,
                                                                                                m_entriesAnchor.Get())
                                 : nullptr;
    if (!card) continue;
    card->Init(extra, *this);
    m_entries.emplace_back(card);
  }
  StableSort(m_entries, [](const auto& a_one, const auto& a_other) {
    return a_other->GetHighestRarity() <=> a_one->GetHighestRarity();
  });
  for (const Ref<DMOfferViewAlaCarte>& card : m_entries) card->Owner().SetOrder(m_entriesAnchor->ChildCount() - 1);
  if (m_freeDisplay) m_freeDisplay->ShowTotalToggles(static_cast<int32_t>(m_entries.size()));
}

void DMOfferUIAlaCarte::InitBaseOffer(Ref<QorvCatalogStoreItem> a_item) {
  if (m_baseOfferView) m_baseOfferView->Init(std::move(a_item), *this);
}
std::string DMOfferUIAlaCarte::BaseOfferCombo() const {
  return m_baseOffer ? DMOfferGroup::GetCombo(*m_baseOffer->CatalogItem()) : "";
}
std::vector<Product> DMOfferUIAlaCarte::BaseOfferProducts() const {
  return m_baseOffer ? m_baseOffer->GetBundleProducts() : std::vector<Product>();
}
int32_t DMOfferUIAlaCarte::GetBaseOfferTotalResource(Enums::RTYPE a_type) const {
  using enum Enums::RTYPE;
  if (a_type != GOLD && a_type != TP && a_type != DUST) return 0;
  int32_t total = 0;
  for (const Product& product : BaseOfferProducts()) total += DMOfferDisplayData(product).GetTotal(a_type, false);
  return total;
}
Enums::RARITY DMOfferUIAlaCarte::Rarity() const {
  return m_baseOfferView ? m_baseOfferView->OfferRarity() : Enums::RARITY::COMMON;
}

// --- Selection ---

void DMOfferUIAlaCarte::ItemSelected(DMOfferViewAlaCarte& a_card, bool a_selected, bool a_initBaseOffer) {
  const auto known = std::ranges::find(m_selectedOffers, a_card.ComboString());
  if (a_selected) {
    m_selectedOffers.push_back(a_card.ComboString());
  } else if (known != m_selectedOffers.end()) {
    m_selectedOffers.erase(known);
  }
  if (m_freeDisplay) m_freeDisplay->ToggleItem(a_selected);
  const Ref<QorvCatalogStoreItem> picked = a_initBaseOffer ? GetOfferFromCombo() : nullptr;
  if (picked) InitBaseOffer(picked);
}

static std::string Sorted(std::string a_code) {
  std::ranges::sort(a_code);
  return a_code;
}

// Prefers an item whose code has exactly these letters. Otherwise returns the first one whose sorted code contains them
// consecutively.
Item* DMOfferUIAlaCarte::FindCombo(const DMOfferGroup& a_group, const std::string& a_base,
                                   const std::vector<std::string>& a_selected) {
  std::string key = a_base;
  for (const std::string& code : a_selected) {
    if (code.size() == COMBO_TAG_DISPLAY_LENGTH) key += code[code.starts_with(a_base) ? 1 : 0];
  }
  key = Sorted(key);
  for (const bool isExact : {true, false}) {
    for (const Ref<Item>& item : a_group.DMOffers()) {
      const std::string code = Sorted(DMOfferGroup::GetCombo(*item));
      if (isExact ? code == key : code.find(key) != std::string::npos) return item.Get();
    }
  }
  return nullptr;
}

Ref<QorvCatalogStoreItem> DMOfferUIAlaCarte::GetOfferFromCombo() const {
  const Ref<Item> item(FindCombo(*m_dmOfferGroup, BaseOfferCombo(), m_selectedOffers));
  return item ? New<QorvCatalogStoreItem>(item, false) : nullptr;
}

// --- Free item ---

bool DMOfferUIAlaCarte::CheckForFreeItem(const QorvCatalogStoreItem& a_item) {
  return std::ranges::any_of(a_item.GetBundleProducts(),
                             [](const Product& a_product) { return DMOfferDisplayData(a_product).IsFreeItem(); });
}

void DMOfferUIAlaCarte::CreateFreeItem(const Ref<QorvCatalogStoreItem>& a_item) {
  if (m_freeDisplay || m_dmOfferFreeViewPrefab == 0 || !m_entriesAnchor) return;
  m_freeDisplay =
      AssetCacher::Get().InstantiateComponent<DMOfferAlacarteFreeView>(m_dmOfferFreeViewPrefab, m_entriesAnchor.Get());
  if (!m_freeDisplay) return;
  m_freeDisplay->Init(a_item, *this);
  m_freeDisplay->ShowTotalToggles(static_cast<int32_t>(m_entries.size()));
  for (size_t i = 0; i < m_selectedOffers.size(); ++i) m_freeDisplay->ToggleItem(true);
}

// --- Appearance ---

void DMOfferUIAlaCarte::ShowRarity() {
  SpriteDisplayData::UpdateImage(m_background, m_dmSettings->GetMultiBackgroundSprite(Rarity()));
  if (m_backgroundGradient) m_backgroundGradient->SetColor(m_dmSettings->GetMultiColorForGradient(Rarity()));
  SpriteDisplayData::UpdateImage(m_titleBackground, m_dmSettings->GetTitleBackground(Rarity()));
  if (m_titleOutline) m_titleOutline->SetColor(m_dmSettings->GetLabelColors(Rarity()));
}

void DMOfferUIAlaCarte::Load3DUnit(Ref<UnitTemplate> a_unit) {
  Start(Load3DModelCR(std::move(a_unit), m_3DPortrait));
}
void DMOfferUIAlaCarte::Load3DTower(Ref<TowerDataTemplate> a_tower) {
  Start(Load3DModelCR(Ref<BuildingTemplate>(a_tower), m_3DPortrait));
}
void DMOfferUIAlaCarte::ShowPortrait() {
  if (!m_3DPortrait) return;
  if (m_baseOfferView && m_baseOfferView->Unit()) return Load3DUnit(m_baseOfferView->Unit());
  if (m_baseOfferView && m_baseOfferView->Tower()) return Load3DTower(m_baseOfferView->Tower());
  if (UIRenderTextureCamera* stage = UIRenderTextureCamera::Instance()) stage->ShowDidi(true, 0, false, true);
  Start(LoadDidiCR(m_3DPortrait));
}
Routine DMOfferUIAlaCarte::SlideInPortraitCR() {
  UIUtils::SetActive(m_3DPortrait, false);
  co_await Seconds(0.5f);
  UIUtils::SetActive(m_3DPortrait, true);
  UIUtils::SetTrigger(m_unitAnimator, "tSlide");
  ShowPortrait();
}

void DMOfferUIAlaCarte::Animator_OnIntroFinished() {
  UIUtils::SetActive(m_entriesAnchor, true);
  UIUtils::SetActive(m_baseOfferView, true);
  UIUtils::SetActive(m_3DPortrait, true);
  EnableFX(true, Rarity());
  if (m_yieldsToTutorials && TutorialManager::ActiveTutorial()) CloseUI(false);
}

// --- Demonstration by an animated hand ---

Routine DMOfferUIAlaCarte::DemonstrateCR() {
  if (m_tutorialHandObject) m_tutorialHandObject->SetOrder(m_tutorialHandObject->Parent()->ChildCount() - 1);
  EnableClickBlocker(m_tutorialAnimator != nullptr);
  co_await Seconds(1);
  UIUtils::SetEnabled(m_tutorialAnimator, true);
}
void DMOfferUIAlaCarte::Animator_AddItem(int32_t a_index) {
  const auto index = static_cast<size_t>(a_index);
  if (index < m_entries.size()) m_entries[index]->PlayTutorialPressedAnimation();
}
void DMOfferUIAlaCarte::FinishTutorialAnimation() {
  EnableClickBlocker(false);
  UIUtils::SetEnabled(m_tutorialAnimator, false);
  for (const Ref<DMOfferViewAlaCarte>& card : m_entries) card->StopTutorialPressedAnimation();
}
void DMOfferUIAlaCarte::EnableClickBlocker(bool a_enable) {
  UIUtils::SetActive(m_clickBlocker, a_enable);
}
void DMOfferAlacarteAnimatorHelper::Animator_AddItem(int32_t a_index) {
  if (m_parent) m_parent->Animator_AddItem(a_index);
}
void DMOfferAlacarteAnimatorHelper::Animator_DisableClickBlocker() {
  if (m_parent) m_parent->FinishTutorialAnimation();
}

// --- Details ---

// Does nothing if the catalog has no item for the selection.
void DMOfferUIAlaCarte::OnViewOffer() {
  const Ref<QorvCatalogStoreItem> picked = GetOfferFromCombo();
  const Ref<DMOfferUISingle> details(
      picked && m_detailViewAnchor
          ? AssetCacher::Get().InstantiateComponent<DMOfferUISingle>(m_dmOfferDetailsPrefab, m_detailViewAnchor.Get())
          : nullptr);
  if (!details) return;
  m_detailView = details;
  LockButtons(true);
  ShowContent(false);
  const auto onClosed = [self = Ref(this)] {
    if (self) self->OnDetailsViewClosed();
  };
  const auto onBeginClose = [self = Ref(this)] {
    if (self) self->OnBeginAnimateClose();
  };
  // a_openedFromShop is true, so that closing the details does not remove the model.
  details->Init(*picked->CatalogItem(), *m_dmOfferGroup, onClosed, onBeginClose, true, true);
  details->SetTitles(m_titleText ? m_titleText->Text() : "", picked->Title());
  m_hiding = Start(HideEntriesCR());
  m_viewingDetailOffer = true;
}
Routine DMOfferUIAlaCarte::HideEntriesCR() {
  co_await Seconds(0.5f);
  ShowEntries(false);
}

void DMOfferUIAlaCarte::OnBeginAnimateClose() {
  m_hiding.Stop();
  ShowContent(true);
  ShowEntries(true);
}
void DMOfferUIAlaCarte::OnDetailsViewClosed() {
  m_viewingDetailOffer = false;
  m_purchased = m_detailView && m_detailView->Purchased();
  LockButtons(false);
  ShowContent(true);
}

void DMOfferUIAlaCarte::ShowContent(bool a_show) {
  UIUtils::SetActive(m_content, a_show);
}
void DMOfferUIAlaCarte::ShowEntries(bool a_show) {
  for (const Ref<DMOfferViewAlaCarte>& card : m_entries) UIUtils::SetActive(card->ContentParent(), a_show);
  if (m_baseOfferView) UIUtils::SetActive(m_baseOfferView->ContentParent(), a_show);
  for (const Ref<SceneObject>& object : m_objectsToHide) UIUtils::SetActive(object, a_show);
  EnableFX(a_show, Rarity());
  if (a_show) Start(SlideInPortraitCR());
}
void DMOfferUIAlaCarte::LockButtons(bool a_lock) {
  UIUtils::SetInteractive(m_closeButton, !a_lock);
  UIUtils::SetInteractive(m_viewButton, !a_lock);
  for (const Ref<DMOfferViewAlaCarte>& card : m_entries) card->LockButtons(a_lock);
}

void DMOfferUIAlaCarte::AnimateClose() {
  MoveParticlesToNewParent();
  LockButtons(true);
  UIUtils::SetTrigger(m_animator, "tExit");
  BeginClose();
}

}  // namespace qorv
