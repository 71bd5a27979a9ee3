#include "ui/offers/DMInventoryItem.h"

#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "simulation/player/PlayerRecords.h"
#include "store/offers/DMOfferSettings.h"
#include "store/shop/goods/StoredPurchase.h"
#include "ui/base/icons/SpriteDisplayData.h"

namespace qorv {

QORV_DESCRIBE(DMInventoryItem) {
  QORV_FIELDS(m_labelText, m_itemImg, m_backgroundImage, m_gradientImage);
  QORV_METHODS(OnCollectButtonClicked);
}

DMInventoryItem::DMInventoryItem() = default;
DMInventoryItem::~DMInventoryItem() = default;

void DMInventoryItem::Init(Ref<StorageItem> a_item, std::function<void(DMInventoryItem&)> a_onCollectCallback) {
  m_item = std::move(a_item);
  m_onCollectCallback = std::move(a_onCollectCallback);
  const Enums::RARITY rarity = StoredPurchase::GetRarity(*m_item);
  const Ref<DMOfferSettings> looks = DMOfferSettings::Current();
  if (m_labelText) {
    m_labelText->SetText(StoredPurchase::GetName(*m_item));
    m_labelText->SetColor(looks->GetInventoryTitleColor(rarity));
  }
  SpriteDisplayData::UpdateImage(m_itemImg, StoredPurchase::GetIcon(*m_item));
  SpriteDisplayData::UpdateImage(m_backgroundImage, looks->GetInventoryItemBG(rarity));
  if (m_gradientImage) m_gradientImage->SetColor(looks->GetInventoryGradientColor(rarity));
}

void DMInventoryItem::OnCollectButtonClicked() {
  if (m_onCollectCallback) m_onCollectCallback(*this);
}

}  // namespace qorv
