#include "ui/shop/ShopItemEntry.h"

#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Picture.h"
#include "engine/view/Sprite.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "store/shop/QorvStoreItem.h"
#include "ui/army/TokenView.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/hud/ResourceShowerSettings.h"

namespace qorv {

QORV_DESCRIBE(ShopItemEntry) {}

LogSubSystem& ShopItemEntry::SubSys = LogSubSystem::Create("ShopItemEntry", LogLevel::All);
Event<> ShopItemEntry::OnPurchaseComplete;
Event<> ShopItemEntry::OnTokenPurchased;

ShopItemEntry::ShopItemEntry() = default;
ShopItemEntry::~ShopItemEntry() = default;

QorvStoreItem* ShopItemEntry::StoreItem() const {
  return m_item.Get();
}
const SceneObject* ShopItemEntry::ResourceEmitPoint() const {
  return m_resourceEmitPoint.Get();
}
ResourceShowerSettings* ShopItemEntry::ShowerSettings() const {
  return m_resourceShowerSettings.Get();
}

void ShopItemEntry::Initialize(QorvStoreItem* a_item, QorvShopCategory* a_parent) {
  m_item = Ref<QorvStoreItem>(a_item);
  m_parent = a_parent;
}
void ShopItemEntry::BaseRefresh(QorvStoreItem* /*a_item*/) {}
void ShopItemEntry::OnDestroyed() {
  m_parent = nullptr;
}

bool ShopItemEntry::CanAffordItem(const QorvStoreItem& a_item) {
  const TenderType tender = a_item.Currency();
  if (tender != TenderType::Premium && tender != TenderType::Basic) return true;
  const Enums::RTYPE type = tender == TenderType::Premium
                                ? Enums::RTYPE::TP
                                : QorvCurrencyConverter::GetResourceTypeForCurrencyName(a_item.CurrencyName());
  const PlayerData* player = PlayerData::Current();
  return player && Decimal(player->Info->GetResourceBalance(type)) >= a_item.Cost();
}

}  // namespace qorv
