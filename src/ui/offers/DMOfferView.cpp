#include "ui/offers/DMOfferView.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizedText.h"
#include "store/offers/DMOfferDisplayData.h"
#include "store/offers/DMOfferSettings.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "ui/offers/DMOfferUI.h"
#include "ui/offers/OfferProducts.h"

namespace qorv {

QORV_DESCRIBE(DMOfferView) {
  QORV_FIELDS(m_animator, m_contentParent, m_priceText, m_gemIcon, m_background);
}

DMOfferView::DMOfferView() = default;
DMOfferView::~DMOfferView() = default;

void DMOfferView::Init(Ref<QorvCatalogStoreItem> a_item, DMOfferUI& a_parent) {
  m_storeItem = std::move(a_item);
  m_parent = &a_parent;
  m_dmSettings = DMOfferSettings::Current();
  OfferProducts::ShowPrice(*m_storeItem, m_priceText, m_gemIcon);
}

Enums::RARITY DMOfferView::GetHighestRarity() const {
  Enums::RARITY highest = Enums::RARITY::STARTER;
  for (const Product& product : m_storeItem->GetBundleProducts()) {
    highest = std::max(highest, DMOfferDisplayData(product).GetHighestRarity());
  }
  return highest;
}

}  // namespace qorv
