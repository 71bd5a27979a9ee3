#include "ui/offers/DMOfferAlacarteFreeView.h"

#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "engine/screen/Toggle.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizedText.h"
#include "store/offers/DMOfferDisplayData.h"
#include "store/offers/DMOfferSettings.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/offers/DMDisplayEntry.h"
#include "ui/offers/DMOfferUIAlaCarte.h"

namespace qorv {

QORV_DESCRIBE(DMOfferAlacarteFreeView) {
  QORV_FIELDS(m_progressToggles, m_mainToggle, m_displayEntry);
}

DMOfferAlacarteFreeView::DMOfferAlacarteFreeView() = default;
DMOfferAlacarteFreeView::~DMOfferAlacarteFreeView() = default;

void DMOfferAlacarteFreeView::Init(Ref<QorvCatalogStoreItem> a_item, DMOfferUI& a_parent) {
  DMOfferView::Init(std::move(a_item), a_parent);
  m_alacarteParent = dynamic_cast<DMOfferUIAlaCarte*>(&a_parent);
  for (const Product& product : m_storeItem->GetBundleProducts()) {
    const DMOfferDisplayData data(product);
    if (m_displayEntry && data.IsFreeItem() && data.GetSafe()) m_displayEntry->Init(data, TokenSize::Large, false);
  }
}

void DMOfferAlacarteFreeView::ShowTotalToggles(int32_t a_total) {
  m_totalToggles = a_total;
  for (size_t i = 0; i < m_progressToggles.size(); ++i) {
    UIUtils::SetActive(m_progressToggles[i], static_cast<int32_t>(i) < a_total);
  }
}

void DMOfferAlacarteFreeView::ToggleItem(bool a_toggled) {
  if (a_toggled) {
    if (m_toggleIndex >= static_cast<int32_t>(m_progressToggles.size())) return;
    UIUtils::SetIsOn(m_progressToggles[static_cast<size_t>(m_toggleIndex++)], true);
    if (m_toggleIndex >= m_totalToggles) ToggleMainCheck(true);
  } else if (m_toggleIndex > 0) {
    UIUtils::SetIsOn(m_progressToggles[static_cast<size_t>(--m_toggleIndex)], false);
    ToggleMainCheck(false);
  }
}

void DMOfferAlacarteFreeView::ToggleMainCheck(bool a_toggled) {
  UIUtils::SetIsOn(m_mainToggle, a_toggled);
  const Enums::RARITY rarity = m_alacarteParent ? m_alacarteParent->Rarity() : Enums::RARITY::COMMON;
  SpriteDisplayData::UpdateImage(m_background, m_dmSettings->GetAlacarteBackground(rarity, a_toggled));
}

}  // namespace qorv
