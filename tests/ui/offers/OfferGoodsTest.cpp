// Tests the animation of purchased items.
#include <gmock/gmock.h>

#include <utility>

#include "engine/screen/Button.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/RewardActions.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "store/offers/DMOfferGroup.h"
#include "store/offers/QorvDMPurchaseProcess.h"
#include "store/shop/goods/LootBundle.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "tests/ui/hud/TestHomeScreen.h"
#include "ui/base/MainUICanvas.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/ResourceShower.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/offers/DMOfferUIMulti.h"

namespace qorv {

using enum Enums::RTYPE;

class OfferGoodsTest : public TestHomeScreen {};

TEST_F(OfferGoodsTest, AnimatesAllGoldTogetherAfterDust) {
  ServerActionManager::Get().m_debugBlockBatchSend = true;
  const auto tokens = New<CitizenTokenReward>(game.Player().Town->AllCitizens.at(0)->TemplateID(), 3);
  tokens->m_extraGooAmount = 20;
  const auto rewards = New<LootTableRewards>();
  rewards->Rewards = {New<ResourceReward>(GOLD, 100), New<ResourceReward>(DUST, 50), tokens};
  const auto bundle = New<LootBundle>();
  bundle->ExpectedCount = 1;
  bundle->ReportLootRewards(rewards);

  const auto item = New<Item>();
  item->sku = "offer1";
  auto* screen = SceneObject::New("Offer", &game.Canvas().Owner())->Add<DMOfferUIMulti>();
  std::vector<bool> answers;
  const auto process = New<QorvDMPurchaseProcess>(New<QorvCatalogStoreItem>(item, false), screen,
                                                  [&](bool a_isBought) { answers.push_back(a_isBought); });
  const PlayerInfoData& info = *game.Player().Info;
  for (const auto type : {GOLD, DUST}) game.Player().Info->IncrementResource(type, 500);
  process->DisplayLootBundle(*bundle);

  std::vector<Enums::RTYPE> showers;
  for (const ResourceShower* shower : game.Canvas().Owner().GetAllInChildren<ResourceShower>()) {
    showers.push_back(shower->ResourceType());
  }
  EXPECT_THAT(showers, testing::ElementsAre(DUST, GOLD, Enums::RTYPE::NONE)) << "the last one are the tokens";
  EXPECT_EQ(resources().GetResourceBar(DUST)->CurrentTextValue(), info.GetResourceBalance(DUST) - 50);
  EXPECT_EQ(resources().GetResourceBar(GOLD)->CurrentTextValue(), info.GetResourceBalance(GOLD) - 120);
  EXPECT_THAT(answers, testing::ElementsAre(true));
  int reports = 0;
  for (const Ref<ServerAction>& action : ServerActionManager::Get().WaitingActions()) {
    const auto* report = dynamic_cast<const PurchasedBundleAction*>(action.Get());
    if (!report) continue;
    ++reports;
    EXPECT_EQ(report->SKU, "offer1");
  }
  EXPECT_EQ(reports, 1);
}

// Otherwise, the screen would wait forever.
TEST_F(OfferGoodsTest, CallsCallbackIfAnimationFails) {
  const auto rewards = New<LootTableRewards>();
  rewards->Rewards = {New<ResourceReward>(GOLD, 100)};
  const auto bundle = New<LootBundle>();
  bundle->ExpectedCount = 1;
  bundle->ReportLootRewards(rewards);
  auto* screen = SceneObject::New("Offer", &game.Canvas().Owner())->Add<DMOfferUIMulti>();
  std::vector<bool> answers;
  const auto process = New<QorvDMPurchaseProcess>(New<QorvCatalogStoreItem>(New<Item>(), false), screen,
                                                  [&](bool a_isBought) { answers.push_back(a_isBought); });
  const Ref<PlayerInfoData> info = std::exchange(game.Player().Info, nullptr);  // the animation needs the balance
  process->DisplayLootBundle(*bundle);
  game.Player().Info = info;
  EXPECT_THAT(answers, testing::ElementsAre(true));
}

// While tokens fly to the Arsenal button, it is shown above the offer screen, as its child.
TEST_F(OfferGoodsTest, KeepsArsenalButtonWhenScreenCloses) {
  const Ref<SceneObject> place(buttons().LibraryButton()->Owner().Parent());
  const auto rewards = New<LootTableRewards>();
  rewards->Rewards = {New<CitizenTokenReward>(game.Player().Town->AllCitizens.at(0)->TemplateID(), 3)};
  const auto bundle = New<LootBundle>();
  bundle->ExpectedCount = 1;
  bundle->ReportLootRewards(rewards);
  auto* screen = SceneObject::New("Offer", &game.Canvas().Owner())->Add<DMOfferUIMulti>();
  const auto process = New<QorvDMPurchaseProcess>(New<QorvCatalogStoreItem>(New<Item>(), false), screen, nullptr);
  process->DisplayLootBundle(*bundle);
  ASSERT_EQ(buttons().LibraryButton()->Owner().Parent(), &screen->Owner());

  screen->ForceCloseUI();
  game.Settle();
  ASSERT_TRUE(buttons().LibraryButton());
  EXPECT_EQ(buttons().LibraryButton()->Owner().Parent(), place);
}

}  // namespace qorv
