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
      m_onSafeDisplayEnd(std::move(a_onSafeDisplayEnd)),
      m_heldBars(BarHold::Except(CurrencyOf(a_shopItem ? a_shopItem->StoreItem() : nullptr))) {}
QorvLootDisplayProcess::~QorvLootDisplayProcess() = default;

std::string QorvLootDisplayProcess::ItemTitle() const {
  const QorvStoreItem* item = m_shopItem ? m_shopItem->StoreItem() : nullptr;
  return item ? item->Title() : "";
}

Enums::RTYPE QorvLootDisplayProcess::CurrencyOf(const QorvStoreItem* a_item) {
  if (a_item && a_item->Currency() == TenderType::Premium) return RTYPE::TP;
  if (!a_item || a_item->Currency() != TenderType::Basic) return RTYPE::NONE;
  return QorvCurrencyConverter::GetResourceTypeForCurrencyName(a_item->CurrencyName());
}

void QorvLootDisplayProcess::StartProcess(QorvShopProcessQueue& /*a_queue*/, std::function<void()> a_displayFinished) {
  m_displayFinishedCallback = std::move(a_displayFinished);
  if (Guarded(this, "showing the purchased items", [&] { Show(); })) return;
  HandleActionComplete();
}

void QorvLootDisplayProcess::Show() {
  if (UIRenderTextureCamera::HasInstance()) UIRenderTextureCamera::Instance()->TriggerDidiCelebrate();
  QorvStoreManager::Get().ActiveProcessItemTitle = ItemTitle();
  const Ref<LootTableRewards> rewards = m_lootBundle->GetAllRewards();
  if (rewards->Rewards.empty()) {
    HandleActionComplete();
  } else if (m_lootBundle->PurchasedCrateID < 1) {
    ShowResources(*rewards);
  } else {
    if (m_onDisplayBegin) m_onDisplayBegin(true, *m_lootBundle);
    m_safeDisplayed = true;
    ShowOpenSafeDisplay(rewards);
  }
}

// --- Resources ---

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
  if (!bar || !player || !MainUICanvas::Instance() || !WorldRegionTownNameHUDUI::HasInstance()) return;
  const SceneObject* emitPoint = a_shopItem ? a_shopItem->ResourceEmitPoint() : nullptr;
  const Vector3 from = emitPoint ? emitPoint->Position() : MainUICanvas::Instance()->Owner().Position();
  const int32_t balance = player->Info->GetResourceBalance(type);
  WorldRegionTownNameHUDUI::Instance()->GenerateResourceShower(from, type, balance - bar->CurrentTextValue(), balance,
                                                               a_shopItem ? a_shopItem->ShowerSettings() : nullptr);
}

// --- Safes ---

void QorvLootDisplayProcess::ShowOpenSafeDisplay(const Ref<LootTableRewards>& a_rewards) {
  const Ref<SafeTemplate> safe(SafeManager::Find(m_lootBundle->PurchasedCrateID));
  const auto onClosed = [self = Ref<QorvLootDisplayProcess>(this)] { self->HandleActionComplete(); };
  if (!safe || !safe->IsMeteorSafe()) {
    // If the shop was opened above another reveal, that reveal has already faded in. Only a new one hides the shop,
    // which could otherwise cover the reveal while it waits for its end.
    SafeOpenUI::CloseSafeOpen();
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
  m_heldBars = {};
  if (m_safeDisplayed && m_onSafeDisplayEnd) m_onSafeDisplayEnd();
  QorvStoreManager::Get().ActiveProcessItemTitle.clear();
  if (m_displayFinishedCallback) m_displayFinishedCallback();
}

}  // namespace qorv
