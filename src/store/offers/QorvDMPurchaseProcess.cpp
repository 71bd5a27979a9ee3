/*
 * Handles the end of an offer purchase. ShowGoods sums up the rewards and lets them fly to the
 * HUD, while OnFailed shows a message; both then report the outcome through Tell. The offer's
 * screen and the HUDs may be gone by then, so the steps that use them test for them first.
 */
#include "store/offers/QorvDMPurchaseProcess.h"

#include <map>

#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/ports/MessageBoxPort.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerRecords.h"
#include "store/shop/goods/LootBundle.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/offers/DMOfferUI.h"
#include "ui/widgets/MoveToPopup.h"

namespace qorv {

QORV_DESCRIBE(QorvDMPurchaseProcess) {}

QorvDMPurchaseProcess::QorvDMPurchaseProcess(Ref<QorvCatalogStoreItem> a_storeItem, DMOfferUI* a_offerUI,
                                             std::function<void(bool)> a_onRewardsShown)
    : CatalogPurchaseProcess(std::move(a_storeItem)),
      m_onRewardsShown(std::move(a_onRewardsShown)),
      m_offerUI(a_offerUI) {}
// Defined here because the header only declares DMOfferUI, while this file knows the full type
// when the Ref to it is destroyed.
QorvDMPurchaseProcess::~QorvDMPurchaseProcess() = default;

void QorvDMPurchaseProcess::OnFailed(const Purchasing::Response&, std::function<void()> a_end) {
  MessageBoxPort::Get().ShowMessage(LocSettings::Current().PurchaseDMOfferFailed());
  // The screen is told before a_end lets the process finish.
  Tell(false);
  a_end();
}

// --- Purchased goods ---

namespace {

// Adds up the rewards by kind, so that each resource or template flies once with its total: two
// rewards of 1 and 2 tokens for the same template become one entry of 3. Rewards of other kinds
// are left out of the animation.
struct Goods {
  std::map<Enums::RTYPE, int32_t> money;
  std::map<int32_t, int32_t> citizens;  // number of tokens by template id
  std::map<int32_t, int32_t> towers;

  explicit Goods(const LootTableRewards& a_rewards) {
    for (const Ref<LootTableReward>& reward : a_rewards.Rewards) {
      const auto* resource = dynamic_cast<const ResourceReward*>(reward.Get());
      const auto* token = dynamic_cast<const UnitTokenReward*>(reward.Get());
      if (resource) money[resource->ResourceType()] += resource->Amount;
      if (!token) continue;
      // The extra amount of a token counts as gold and joins the gold from resource rewards: 100
      // gold and a token with 50 extra show as 150. This applies to tokens of other kinds too,
      // although they get no shower of their own.
      if (token->m_extraGooAmount > 0) money[Enums::RTYPE::GOLD] += token->m_extraGooAmount;
      if (const auto* citizen = dynamic_cast<const CitizenTokenReward*>(token)) {
        citizens[citizen->CitizenTemplateId()] += citizen->Amount;
      } else if (const auto* tower = dynamic_cast<const DefenseTowerTokenReward*>(token)) {
        towers[tower->TowerDataTemplateId] += tower->Amount;
      }
    }
  }
};

constexpr float c_secondsInSight = 2;

void ShowMoney(Enums::RTYPE a_type, int32_t a_amount, Vector3 a_from) {
  const PlayerData* player = PlayerData::Current();
  if (a_amount <= 0 || !player) return;
  if (WorldRegionTownNameHUDUI::HasInstance()) {
    WorldRegionTownNameHUDUI::Instance()->GenerateResourceShower(a_from, a_type, a_amount,
                                                                 player->Info->GetResourceBalance(a_type));
  }
  if (ResourceHUD::HasInstance()) {
    ResourceHUD::Instance()->OverlayResourceForSecs(a_type, false, true, c_secondsInSight, false);
  }
}

}  // namespace

void QorvDMPurchaseProcess::ShowGoods(LootBundle& a_bundle) {
  // Guarded catches and logs an exception from the animation, so Tell still runs and the screen
  // gets its answer.
  Guarded(this, "showing the goods of an offer", [&] { AnimateGoods(a_bundle); });
  // If the game server has rejected the goods, the price was refunded.
  Tell(a_bundle.ExpectedCount == 0 || a_bundle.HasGoods());
}

void QorvDMPurchaseProcess::AnimateGoods(const LootBundle& a_bundle) const {
  const Goods goods(*a_bundle.GetAllRewards());
  // If the screen is closed, the goods start from a default position instead.
  const Vector3 from = m_offerUI ? m_offerUI->Owner().Position() : Vector3();
  for (const auto& [type, amount] : goods.money) {
    if (type != Enums::RTYPE::GOLD) ShowMoney(type, amount, from);
  }
  // Gold is skipped in the loop above and shown last. The test is needed because at() throws if
  // there is no gold.
  if (goods.money.contains(Enums::RTYPE::GOLD)) ShowMoney(Enums::RTYPE::GOLD, goods.money.at(Enums::RTYPE::GOLD), from);
  TownHUDUI* town = TownHUDUI::HasInstance() ? TownHUDUI::Instance() : nullptr;
  // Citizens and towers differ only in the TownHUDUI method that is passed in. Without a town HUD
  // no tokens are shown.
  const auto show = [&](const std::map<int32_t, int32_t>& a_tokens, auto a_shower) {
    for (const auto& [id, amount] : a_tokens) {
      if (amount < 1 || !town) continue;
      (town->*a_shower)(id, from, amount, nullptr, nullptr);
      FadeGroup* button = town->LibraryButton() ? town->LibraryButton()->Owner().GetOrAdd<FadeGroup>() : nullptr;
      // The popup needs the open screen as well as the button; the shower above runs without
      // either.
      if (button && m_offerUI) {
        MoveToPopup::Popup(button, c_secondsInSight, true, false, nullptr, &m_offerUI->Owner());
      }
    }
  };
  show(goods.citizens, &TownHUDUI::GenerateCitizenTokenShower);
  show(goods.towers, &TownHUDUI::GenerateTowerTokenShower);
}

// If the screen was closed, nothing opens the new items in the storage, so move them to the mailbox.
void QorvDMPurchaseProcess::Tell(bool a_isBought) {
  const PlayerData* player = PlayerData::Current();
  if (m_offerUI) {
    if (m_onRewardsShown) m_onRewardsShown(a_isBought);
  } else if (a_isBought && player && player->Info->PurchaseStorage) {
    player->Info->PurchaseStorage->AddNewItemsToMailbox();
  }
}

}  // namespace qorv
