#include "store/shop/purchases/QorvLootDisplayProcess.h"

#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "store/shop/QorvStoreManager.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIRenderTextureCamera.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/safes/SafeOpenUI.h"
#include "ui/shop/ShopItemEntry.h"

namespace qorv {

QORV_DESCRIBE(QorvLootDisplayProcess) {}

using RTYPE = Enums::RTYPE;

QorvLootDisplayProcess::QorvLootDisplayProcess(Ref<qorv::LootBundle> a_bundle, ShopItemEntry* a_shopItem,
                                               std::function<void(bool, qorv::LootBundle&)> a_onDisplayBegin,
                                               std::function<void()> a_onSafeDisplayEnd)
    : m_lootBundle(std::move(a_bundle)),
      m_shopItem(a_shopItem),
      m_onDisplayBegin(std::move(a_onDisplayBegin)),
      m_onSafeDisplayEnd(std::move(a_onSafeDisplayEnd)) {}
QorvLootDisplayProcess::~QorvLootDisplayProcess() = default;

static void LockBars(bool a_locks, RTYPE a_type) {
  if (ResourceHUD::HasInstance()) ResourceHUD::Instance()->LockResourceChanges(a_locks, a_type);
}

std::string QorvLootDisplayProcess::ItemTitle() const {
  const QorvStoreItem* item = m_shopItem ? m_shopItem->StoreItem() : nullptr;
  return item ? item->Title() : "";
}

void QorvLootDisplayProcess::UnlockPurchaseCurrency() const {
  const QorvStoreItem* item = m_shopItem ? m_shopItem->StoreItem() : nullptr;
  if (!item) return;
  if (item->Currency() == TenderType::Premium) LockBars(false, RTYPE::TP);
  if (item->Currency() == TenderType::Basic) {
    LockBars(false, QorvCurrencyConverter::GetResourceTypeForCurrencyName(item->CurrencyName()));
  }
}

void QorvLootDisplayProcess::StartProcess(QorvShopProcessQueue& /*a_queue*/, std::function<void()> a_displayFinished) {
  m_displayFinishedCallback = std::move(a_displayFinished);
  if (Guarded(this, "the display of loot", [&] { Show(); })) return;
  LockBars(false, RTYPE::NONE);
  HandleActionComplete();
}

void QorvLootDisplayProcess::Show() {
  if (UIRenderTextureCamera::HasInstance()) UIRenderTextureCamera::Instance()->TriggerDidiCelebrate();
  LockBars(true, RTYPE::NONE);
  UnlockPurchaseCurrency();
  QorvStoreManager::Instance()->ActiveProcessItemTitle = ItemTitle();
  if (UIManager* screens = UIManager::Instance()) screens->CloseUI(GameSettings::Screens().ClickBlockerUITID());
  const Ref<LootTableRewards> rewards = m_lootBundle->GetAllRewards();
  if (rewards->Rewards.empty()) {
    LockBars(false, RTYPE::NONE);
    HandleActionComplete();
  } else if (m_lootBundle->PurchasedCrateID < 1) {
    ShowResources(*rewards);
  } else {
    if (m_onDisplayBegin) m_onDisplayBegin(true, *m_lootBundle);
    m_safeDisplayed = true;
    ShowOpenSafeDisplay(rewards);
  }
}

// --- Money ---

void QorvLootDisplayProcess::ShowResources(const LootTableRewards& a_rewards) {
  const auto* canvas = MainUICanvas::Instance();
  const bool isOne = a_rewards.Rewards.size() == 1;
  for (const Ref<LootTableReward>& reward : a_rewards.Rewards) {
    const auto* money = dynamic_cast<const ResourceReward*>(reward.Get());
    if (!money) continue;
    if (isOne) {
      ShowResourceShower(m_shopItem.Get(), *money);
    } else if (WorldRegionTownNameHUDUI::HasInstance() && canvas) {
      const Vector3 from = m_shopItem ? m_shopItem->Owner().Position() : canvas->Owner().Position();
      WorldRegionTownNameHUDUI::Instance()->GenerateResourceShower(from, money->ResourceType(), money->Amount);
    }
  }
  HandleActionComplete();
  if (m_onDisplayBegin) m_onDisplayBegin(false, *m_lootBundle);
}

void QorvLootDisplayProcess::ShowResourceShower(const ShopItemEntry* a_shopItem, const ResourceReward& a_reward) {
  SafeOpenUI::CloseSafeOpen();
  const RTYPE type = a_reward.ResourceType();
  const PlayerData* player = PlayerData::Current();
  const ResourceBarPanel* bar = ResourceHUD::HasInstance() ? ResourceHUD::Instance()->GetResourceBar(type) : nullptr;
  if (!bar || !player || !MainUICanvas::Instance() || !WorldRegionTownNameHUDUI::HasInstance()) {
    LockBars(false, RTYPE::NONE);
    return;
  }
  LockBars(true, type);
  const SceneObject* emitPoint = a_shopItem ? a_shopItem->ResourceEmitPoint() : nullptr;
  const Vector3 from = emitPoint ? emitPoint->Position() : MainUICanvas::Instance()->Owner().Position();
  const int32_t balance = player->Info->GetResourceBalance(type);
  WorldRegionTownNameHUDUI::Instance()->GenerateResourceShower(from, type, balance - bar->CurrentTextValue(), balance,
                                                               a_shopItem ? a_shopItem->ShowerSettings() : nullptr);
}

// --- Safes ---

void QorvLootDisplayProcess::ShowOpenSafeDisplay(const Ref<LootTableRewards>& a_rewards) {
  LockBars(true, RTYPE::NONE);
  const Ref<SafeTemplate> safe(SafeManager::Find(m_lootBundle->PurchasedCrateID));
  const auto onClosed = [self = Ref<QorvLootDisplayProcess>(this)] { self->HandleActionComplete(); };
  if (!safe || !safe->IsMeteorSafe()) {
    SafeOpenUI::OpenSafeOpen(a_rewards, safe, onClosed, SafeOpenUI::PrefabType::NONE, -1);
    if (!SafeOpenUI::IsOpen()) throw std::runtime_error("The safe cannot be shown.");
    return;
  }
  MainUICanvas* canvas = MainUICanvas::Instance();
  auto* screen =
      canvas ? canvas->LoadAndInstantiateTID<OpenMeteorUI>(GameSettings::Screens().OpenMeteorTID()) : nullptr;
  if (!screen) throw std::runtime_error("The meteor cannot be shown.");
  screen->Show(a_rewards, safe, onClosed);
}

void QorvLootDisplayProcess::HandleActionComplete() {
  if (std::exchange(m_isComplete, true)) return;
  if (m_safeDisplayed && m_onSafeDisplayEnd) m_onSafeDisplayEnd();
  QorvStoreManager::Instance()->ActiveProcessItemTitle.clear();
  if (m_displayFinishedCallback) m_displayFinishedCallback();
}

}  // namespace qorv
