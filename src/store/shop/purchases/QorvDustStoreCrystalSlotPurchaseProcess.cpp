#include "store/shop/purchases/QorvDustStoreCrystalSlotPurchaseProcess.h"

#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/shelves/QorvDustStoreCrystalSlotItem.h"
#include "ui/base/UIRenderTextureCamera.h"
#include "ui/shop/ShopItemEntry.h"

namespace qorv {

QORV_DESCRIBE(QorvDustStoreCrystalSlotPurchaseProcess) {}
QORV_DESCRIBE(QorvDustStoreCrystalSlotDisplayProcess) {}

// --- QorvDustStoreCrystalSlotPurchaseProcess ---

QorvDustStoreCrystalSlotPurchaseProcess::QorvDustStoreCrystalSlotPurchaseProcess(
    Ref<QorvDustStoreCrystalSlotItem> a_item, std::function<void()> a_callback, ShopItemEntry* a_shopItem)
    : DailyPurchaseProcess(std::move(a_callback)), m_crystalSlotItem(std::move(a_item)), m_shopItem(a_shopItem) {}
QorvDustStoreCrystalSlotPurchaseProcess::~QorvDustStoreCrystalSlotPurchaseProcess() = default;

DailyStoreItem& QorvDustStoreCrystalSlotPurchaseProcess::Item() const {
  return *m_crystalSlotItem;
}

bool QorvDustStoreCrystalSlotPurchaseProcess::Buy(DailyStoreItem::Callback a_callback) {
  if (m_shopItem) m_shopItem->TriggerCrystalRevealStart();
  return m_crystalSlotItem->Buy(std::move(a_callback));
}

// Also ends the animation after a successful purchase, because the display process reveals the crystal.
void QorvDustStoreCrystalSlotPurchaseProcess::OnAnswer() {
  if (m_shopItem) m_shopItem->TriggerCrystalRevealFail();
}

Ref<QorvShopProcess> QorvDustStoreCrystalSlotPurchaseProcess::MakeDisplay(LootBundle& a_bundle) {
  return New<QorvDustStoreCrystalSlotDisplayProcess>(Ref<LootBundle>(&a_bundle), m_shopItem.Get());
}

// --- QorvDustStoreCrystalSlotDisplayProcess ---

QorvDustStoreCrystalSlotDisplayProcess::QorvDustStoreCrystalSlotDisplayProcess(Ref<qorv::LootBundle> a_lootBundle,
                                                                               ShopItemEntry* a_shopItem)
    : m_lootBundle(std::move(a_lootBundle)), m_shopItem(a_shopItem) {}
QorvDustStoreCrystalSlotDisplayProcess::~QorvDustStoreCrystalSlotDisplayProcess() = default;

void QorvDustStoreCrystalSlotDisplayProcess::StartProcess(QorvShopProcessQueue& /*a_queue*/,
                                                          std::function<void()> a_displayFinished) {
  Guarded(this, "showing the purchased crystal", [&] { Reveal(); });
  a_displayFinished();
}

void QorvDustStoreCrystalSlotDisplayProcess::Reveal() const {
  if (UIRenderTextureCamera::HasInstance()) UIRenderTextureCamera::Instance()->TriggerDidiCelebrate();
  const QorvStoreItem* item = m_shopItem ? m_shopItem->StoreItem() : nullptr;
  QorvStoreManager::Get().ActiveProcessItemTitle = item ? item->Title() : "";
  if (!m_shopItem) return;
  const Ref<LootTableRewards> rewards = m_lootBundle->GetAllRewards();
  const auto* crystal =
      rewards->Rewards.empty() ? nullptr : dynamic_cast<const CrystalAttributeDataReward*>(rewards->Rewards[0].Get());
  if (crystal && crystal->AttributeData()) {
    m_shopItem->TriggerCrystalRevealSuccess(*crystal->AttributeData());
  } else {
    m_shopItem->TriggerCrystalRevealFail();
  }
}

}  // namespace qorv
