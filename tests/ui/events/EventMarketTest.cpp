// Tests the shop of live events, and the panels of events that deal with crystals.
#include <gtest/gtest.h>

#include "driver/screens/ScreenEvents.h"
#include "engine/screen/Button.h"
#include "engine/screen/Display.h"
#include "engine/screen/Label.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/Toggle.h"
#include "net/QVServiceClient.h"
#include "net/TimeUtility.h"
#include "net/VTSServerTime.h"
#include "net/server_actions/MapActions.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventManager.h"
#include "simulation/world/events/QorvEventMarketComponentTemplate.h"
#include "tests/ui/crystals/TestCrystalScreens.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/events/EventMarketItemEntry.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/ResourceShower.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/safes/SafeDetailsPopupUI.h"

namespace qorv {
namespace {

// Template ids in the content.
constexpr int32_t c_harvestSale = 1, c_meltdown = 5, c_looseningSale = 6;
constexpr int32_t c_medals = 102, c_stardust = 501;
constexpr int32_t c_gold = 41, c_crate = 21, c_meteor = 31;
constexpr const char* c_buy = "QorvEventsAPI/RequestPurchaseEventItem";

struct EventMarketTest : TestCrystalScreens {
  QorvEventMarketComponentInstance& Market(int32_t a_id) const {
    const auto& markets = game.Player().QorvEventData->m_activeMarketContainer.m_componentInstances;
    return **std::ranges::find(markets, a_id, &QorvEventMarketComponentInstance::m_componentId);
  }
  static Ref<QorvEventMarketItemTemplate> Item(int32_t a_id, const char* a_category, int32_t a_cost, int32_t a_safe) {
    const auto item = New<QorvEventMarketItemTemplate>();
    item->m_itemTemplateID = a_id;
    item->Category = a_category;
    item->Cost = a_cost;
    item->Limit = 1;
    item->SafeID = a_safe;
    item->Name = SafeManager::Find(a_safe)->DisplayName;
    return item;
  }
  using Requirement = QorvEventMarketItemTemplate::UnlockRequirement;
  using RequirementType = Requirement::RequirementType;
  static Ref<Requirement> Needs(RequirementType a_type, int32_t a_value) {
    const auto requirement = New<Requirement>();
    requirement->m_type = a_type;
    requirement->m_value = a_value;
    return requirement;
  }
  // Opens the shop of the harvest event. Its items are named after their safes.
  void OpenMarket(const std::vector<Ref<QorvEventMarketItemTemplate>>& a_items, int32_t a_balance) {
    QorvEventManager::Get().GetMarketComponentTemplate(c_medals)->Items = a_items;
    ScreenEvents::Start(game.Player(), c_harvestSale);
    Market(c_medals).CurrencyBalance = a_balance;
    screen = game.Open("ActiveEventsUI");
    game.Settle();
    screen.Press("Rows/Harvest/Shop");
    game.Settle();
  }
  // Opens the details of the event in which crystals are recycled.
  Ref<QorvEventInstance> OpenMeltdown() {
    Ref<QorvEventInstance> event = ScreenEvents::Start(game.Player(), c_meltdown);
    screen = game.Open("ActiveEventsUI");
    game.Settle();
    screen.Press("Rows/Meltdown");
    game.Settle();
    return event;
  }
  std::string Tile(int32_t a_section) const {
    return "Strip/Content/" + Section(a_section) + "/EventMarketItemEntry(Clone)";
  }
  std::string Section(int32_t a_number) const {
    SceneObject* section = screen.Find("Strip/Content")->Child(a_number - 1);
    section->SetName("Section" + std::to_string(a_number));
    return section->Name();
  }
  // The number must be darker than usual, because some players cannot see that its outline is red.
  bool IsTooDear(int32_t a_section) const {
    return screen.Find(Tile(a_section) + "/Cost/Number")->Get<Label>()->GetColor() != Color(1, 1, 1, 1);
  }
  void Sell(const std::vector<Ref<LootTableReward>>& a_rewards, int32_t a_price) {
    const auto answer = New<QorvEventMarketPurchaseResponse>();
    answer->Quantity = 1;
    answer->CurrencySpent = a_price;
    answer->Rewards = New<LootTableRewards>();
    answer->Rewards->Rewards = a_rewards;
    TestServer::Answer(c_buy, QVServiceClient::ToJson(Value(answer)));
    game.Settle();
  }
  int32_t Shown() const { return screen.Find("Currency")->Get<ResourceBarPanel>()->CurrentTextValue(); }

  TestScreen top = game.Open("WorldRegionTownNameHUDUI");
  TestScreen bars = game.Open("ResourceHUD");
};

TEST_F(EventMarketTest, BuysItemUntilSoldOut) {
  OpenMarket({Item(1, "Tier1", 50, c_gold), Item(2, "Tier3", 50, c_crate)}, 40);
  const std::vector<bool> shown = {true, false, true, false};
  for (int32_t i = 1; i <= 4; ++i) {
    EXPECT_EQ(screen.IsShown(Tile(i)), shown[i - 1]) << i;
    EXPECT_EQ(screen.IsShown("Others/Tab" + std::to_string(i)), shown[i - 1] && i != 1) << i;
  }
  EXPECT_TRUE(screen.IsShown("Picked/Tab1"));
  EXPECT_EQ(screen.Text(Tile(1) + "/Amount"), "x60") << "it is bought without another window that names the amount";
  EXPECT_FALSE(screen.IsShown(Tile(3) + "/Amount"));

  screen.Press(Tile(1));
  EXPECT_EQ(Said(), "You have too few of these: Medals");
  EXPECT_EQ(TestServer::Count(c_buy), 0U);

  screen.Press("Close");
  game.Settle();
  Market(c_medals).CurrencyBalance = 60;
  screen.Press("Rows/Harvest/Shop");
  game.Settle();
  EXPECT_FALSE(IsTooDear(3));
  screen.Press(Tile(1));
  EXPECT_EQ(TestServer::Count(c_buy), 1U);
  EXPECT_FALSE(screen.Find(Tile(1))->Get<Button>()->Interactive());
  const int32_t gold = game.Player().Info->GetResourceBalance(Enums::RTYPE::GOLD);
  Sell({New<ResourceReward>(Enums::RTYPE::GOLD, 30)}, 50);
  EXPECT_EQ(Shown(), 10);
  EXPECT_EQ(ResourceHUD::Get().GetResourceBar(Enums::RTYPE::GOLD)->CurrentTextValue(), gold + 30);
  EXPECT_TRUE(screen.IsShown(Tile(1) + "/SoldOut"));
  EXPECT_FALSE(screen.IsShown(Tile(1) + "/Cost"));
  EXPECT_FALSE(screen.Find(Tile(1))->Get<Button>()->Interactive());
  EXPECT_TRUE(IsTooDear(3));
}

TEST_F(EventMarketTest, SellsTokensOnlyIfPlayerNeedsThem) {
  constexpr int32_t c_kites = 44;
  const int32_t last = tech.Template()->GetMaxLevel();
  tech.SetLevel(last - 1, game.Game());
  const int32_t needed = tech.GetRewardTokensToLevelUp();
  OpenMarket({Item(1, "Tier1", 10, c_kites)}, 10);
  const auto isSold = [&](int32_t a_level, int32_t a_tokens) {
    screen.Press("Close");
    game.Settle();
    tech.SetLevel(a_level, game.Game());
    tech.SetTokenCount(a_tokens);
    screen.Press("Rows/Harvest/Shop");
    game.Settle();
    return screen.IsShown(Tile(1) + "/Cost");
  };
  EXPECT_TRUE(isSold(last - 1, needed - 1));
  EXPECT_FALSE(isSold(last - 1, needed));
  EXPECT_EQ(screen.Text(Tile(1) + "/SoldOut"), "All you need");
  EXPECT_FALSE(isSold(last, 0));
}

TEST_F(EventMarketTest, TellsWhetherSoldOutItemReturnsTomorrow) {
  const auto daily = Item(1, "Tier1", 10, c_gold);
  daily->LimitPeriodType = QorvEventMarketItemTemplate::PeriodType::Daily;
  OpenMarket({daily, Item(2, "Tier2", 10, c_gold)}, 20);
  for (const int32_t section : {1, 2}) {
    screen.Press(Tile(section));
    Sell({New<ResourceReward>(Enums::RTYPE::GOLD, 30)}, 10);
  }
  EXPECT_EQ(screen.Text(Tile(1) + "/SoldOut"), "Sold out for today");
  EXPECT_EQ(screen.Text(Tile(2) + "/SoldOut"), "Bought");

  QorvEventData& events = *game.Player().QorvEventData;
  events.m_dailyResetTime = events.m_events.back()->GMTGracePeriodEndTime;
  screen.Press("Close");
  game.Settle();
  screen.Press("Rows/Harvest/Shop");
  game.Settle();
  EXPECT_EQ(screen.Text(Tile(1) + "/SoldOut"), "Bought") << "there is no tomorrow";

  game.Player().QorvEventData->HandleDailyReset(QorvTime(TimeUtility::Server() + TimeSpan::FromDays(1)));
  EXPECT_TRUE(screen.IsShown(Tile(1) + "/Cost"));
  EXPECT_TRUE(screen.Find(Tile(1))->Get<Button>()->Interactive());
  EXPECT_TRUE(screen.IsShown(Tile(2) + "/SoldOut"));
}

TEST_F(EventMarketTest, AsksToSpendRestOnlyIfItemIsForSale) {
  constexpr int32_t c_kites = 44;
  const auto item = Item(1, "Tier1", 10, c_gold);
  QorvEventManager::Get().GetMarketComponentTemplate(c_medals)->Items = {item};
  ScreenEvents::Start(game.Player(), c_harvestSale, -3);
  screen = game.Open("ActiveEventsUI");
  const auto isAsked = [&](int32_t a_balance, int32_t a_bought) {
    Market(c_medals).CurrencyBalance = a_balance;
    Market(c_medals).GetPurchaseRecord(1)->m_purchaseCount = a_bought;
    TestClock::Frames(2, 1);
    return screen.Text("Rows/Harvest/Over") == "It is over. Spend what you have left!";
  };
  EXPECT_TRUE(isAsked(10, 0));
  EXPECT_FALSE(isAsked(9, 0));
  EXPECT_FALSE(isAsked(10, 1)) << "its limit is reached";
  item->UnlockRequirements = {Needs(RequirementType::PlayerTownLevel, 10)};
  EXPECT_FALSE(isAsked(10, 0));
  item->UnlockRequirements.clear();
  item->SafeID = c_kites;
  EXPECT_TRUE(isAsked(10, 0));
  tech.SetLevel(tech.Template()->GetMaxLevel(), game.Game());
  EXPECT_FALSE(isAsked(10, 0)) << "the player needs no more tokens";
}

TEST_F(EventMarketTest, NamesTownLevelOfLockedItems) {
  for (const int32_t market : {c_medals, c_stardust}) {
    for (const auto& item : QorvEventManager::Get().GetMarketComponentTemplate(market)->Items) {
      for (const auto& requirement : item->UnlockRequirements) {
        EXPECT_EQ(requirement->m_type, RequirementType::PlayerTownLevel) << "the text names no other requirement";
      }
    }
  }
  const auto item = Item(1, "Tier1", 10, c_gold);
  item->UnlockRequirements = {Needs(RequirementType::PlayerTownLevel, 7)};
  OpenMarket({item}, 10);
  screen.Press(Tile(1));
  EXPECT_EQ(Said(), "You can buy this from town level 7 on.");
  EXPECT_EQ(TestServer::Count(c_buy), 0U);
}

TEST_F(EventMarketTest, RefusedPurchaseCanBeRepeated) {
  OpenMarket({Item(1, "Tier1", 10, c_gold)}, 10);
  screen.Press(Tile(1));
  TestServer::Answer(c_buy, "");
  game.Settle();
  EXPECT_EQ(Shown(), 10);
  screen.Press(Tile(1));
  Sell({New<ResourceReward>(Enums::RTYPE::GOLD, 30)}, 10);
  EXPECT_EQ(Shown(), 0);
}

TEST_F(EventMarketTest, ShowsPurchaseAfterScreenIsClosed) {
  OpenMarket({Item(1, "Tier1", 10, c_gold)}, 10);
  screen.Press(Tile(1));
  DestroyNow(screen.Top());
  Sell({New<ResourceReward>(Enums::RTYPE::GOLD, 30)}, 10);
  EXPECT_EQ(ResourceHUD::Get().GetResourceBar(Enums::RTYPE::GOLD)->CurrentTextValue(),
            game.Player().Info->GetResourceBalance(Enums::RTYPE::GOLD));
}

TEST_F(EventMarketTest, ShowsCrateContentsBeforePurchase) {
  OpenMarket({Item(1, "Tier1", 10, c_crate)}, 10);
  screen.Press(Tile(1));
  game.Settle();
  const TestScreen details = Above<SafeDetailsShopPopupUI>();
  EXPECT_EQ(details.Text("Buy/Caption"), "10");
  EXPECT_EQ(TestServer::Count(c_buy), 0U);
  details.Press("Buy");
  game.Settle();
  EXPECT_FALSE(details.IsOpen());
  EXPECT_EQ(TestServer::Count(c_buy), 1U);
}

TEST_F(EventMarketTest, ShowsTokensBeforePurchase) {
  constexpr int32_t c_kites = 44;
  OpenMarket({Item(1, "Tier1", 10, c_kites)}, 10);
  screen.Press(Tile(1));
  game.Settle();
  EXPECT_EQ(Above<SafeDetailsShopPopupUI>().Text("Lines/Tokens/Text"), "5");
  EXPECT_EQ(TestServer::Count(c_buy), 0U);
}

TEST_F(EventMarketTest, ClosesShopWhenEventEnds) {
  OpenMarket({Item(1, "Tier1", 10, c_crate)}, 10);
  screen.Press(Tile(1));
  game.Settle();
  const TestScreen details = Above<SafeDetailsShopPopupUI>();
  VTSServerTimeResponse later;
  later.UTCNow = TimeUtility::Server() + TimeSpan::FromDays(30);
  VTSServerTime::Get().HandleResponse(&later);
  TestClock::Frames(20);
  game.Settle();
  EXPECT_FALSE(screen.IsShown("Strip"));
  EXPECT_FALSE(details.IsOpen());
}

TEST_F(EventMarketTest, HidesScreenWhileMeteorIsOpened) {
  OpenMarket({Item(1, "Tier2", 10, c_meteor)}, 15);
  screen.Press(Tile(2));
  game.Settle();
  Above<SafeDetailsShopPopupUI>().Press("Buy");
  game.Settle();
  const int32_t gold = game.Player().Info->GetResourceBalance(Enums::RTYPE::GOLD);
  Sell({New<ResourceReward>(Enums::RTYPE::GOLD, 5)}, 10);
  EXPECT_FALSE(screen.IsShown("Strip"));
  Above<OpenMeteorUI>().Press("Close");
  game.Settle();
  EXPECT_TRUE(screen.IsShown(Tile(2) + "/SoldOut"));
  EXPECT_EQ(Shown(), 5);
  EXPECT_EQ(ResourceHUD::Get().GetResourceBar(Enums::RTYPE::GOLD)->CurrentTextValue(), gold + 5);
}

TEST_F(EventMarketTest, SeparatesMarketsOfEvents) {
  ScreenEvents::Start(game.Player(), c_meltdown);
  OpenMarket({Item(1, "Tier1", 10, c_gold), Item(2, "Tier4", 10, c_gold)}, 10);
  EXPECT_EQ(screen.Text(Tile(1) + "/Cost/Number"), "10");
  screen.Press("Close");
  game.Settle();
  Market(c_stardust).CurrencyBalance = 7;
  screen.Press("Rows/Meltdown/Shop");
  game.Settle();
  EXPECT_EQ(Shown(), 7);
  EXPECT_TRUE(screen.IsShown("Others/Tab3"));

  screen.Press("Others/Tab4");
  game.Settle();
  EXPECT_TRUE(screen.IsShown("Picked/Tab4"));
  EXPECT_TRUE(screen.IsShown("Others/Tab1"));
}

// The previous run of the event is still in its grace period.
TEST_F(EventMarketTest, RepeatedEventShowsItemsOnce) {
  ScreenEvents::Start(game.Player(), c_harvestSale, -3);
  OpenMarket({Item(1, "Tier1", 10, c_gold)}, 0);
  const auto tiles = screen.Top()->GetAllInChildren<EventMarketItemEntry>();
  EXPECT_EQ(std::ranges::count_if(tiles, [](const auto* a_tile) { return a_tile->Owner().Shown(); }), 1);
}

TEST_F(EventMarketTest, SelectsTabDespiteHiddenSections) {
  for (const Vector2 size : {Vector2(1136, 640), Vector2(640, 1136)}) {
    Display::SetSize(static_cast<int>(size.x), static_cast<int>(size.y));
    OpenMarket({Item(1, "Tier2", 10, c_gold), Item(2, "Tier3", 10, c_gold), Item(3, "Tier4", 10, c_gold)}, 0);
    for (const char* tab : {"Tab4", "Tab3", "Tab2", "Tab3"}) {
      screen.Press("Others/" + std::string(tab));
      game.Settle();
      EXPECT_TRUE(screen.IsShown("Picked/" + std::string(tab))) << size.x;
    }
    DestroyNow(screen.Top());
  }
}

TEST_F(EventMarketTest, KeepsItemsInViewAfterRotations) {
  OpenMarket({Item(1, "Tier1", 10, c_gold), Item(2, "Tier2", 10, c_gold), Item(3, "Tier3", 10, c_gold)}, 0);
  auto* list = screen.Find("Strip")->Get<ScrollView>();
  list->SetPositionX(0.2f);
  game.Settle();
  for (const Vector2 size : {Vector2(800, 1280), Vector2(1136, 640)}) {
    Display::SetSize(static_cast<int>(size.x), static_cast<int>(size.y));
    game.Settle();
    EXPECT_NEAR(list->Position().x, 0.2f, 0.01f) << size.x;
  }
}

// --- Crystals ---

TEST_F(EventMarketTest, RecyclesCrystalsUntilEventEnds) {
  CrystalInstance* common = Own(1, {.rarity = RARITY::COMMON});
  CrystalInstance* rare = Own(2, {.rarity = RARITY::RARE});
  CrystalInstance* epic = Own(3, {.rarity = RARITY::EPIC});
  const Ref<QorvEventInstance> event = OpenMeltdown();

  screen.Press(Cell(*epic));
  game.Settle();
  Above<CrystalInspectionUI>().Press("Recycle");
  game.Settle();
  Above<QorvPlatformMessageBox>().Press("Go");
  game.Settle();
  EXPECT_EQ(Shown(), 6);
  EXPECT_EQ(Bag().CrystalCount(), 2);

  screen.Press("Several");
  game.Settle();
  screen.Press(Cell(*common));
  screen.Press(Cell(*rare));
  EXPECT_EQ(screen.Text("Sale/Amount"), "6");
  screen.Press("Sale/Sell");
  game.Settle();
  EXPECT_EQ(Shown(), 12);
  EXPECT_EQ(Bag().CrystalCount(), 0);
  EXPECT_EQ(Actions<QorvEventRecycleInventoryCrystalAciton>().size(), 3U);

  event->GMTActiveEndTime = QorvTime(TimeUtility::Server() - TimeSpan::FromHours(1));
  TestClock::Frames(9);
  EXPECT_FALSE(screen.Find("Several")->Get<Toggle>()->On());
  EXPECT_FALSE(screen.Find("Several")->Get<Toggle>()->Interactive());
  EXPECT_FALSE(screen.IsShown("Sale/Sell"));
}

TEST_F(EventMarketTest, OffersNoRecyclingAfterEventEnds) {
  CrystalInstance* crystal = Own(1, {.rarity = RARITY::COMMON});
  const Ref<QorvEventInstance> event = OpenMeltdown();
  screen.Press(Cell(*crystal));
  game.Settle();
  event->GMTActiveEndTime = QorvTime(TimeUtility::Server() - TimeSpan::FromHours(1));
  Above<CrystalInspectionUI>().Press("Recycle");
  game.Settle();
  EXPECT_TRUE(Scenes::All<QorvPlatformMessageBox>().empty());
  EXPECT_FALSE(Above<CrystalInspectionUI>().Find("Recycle")->Get<Button>()->Interactive());
}

// The player taps the next crystal while the recycled one is still disappearing.
TEST_F(EventMarketTest, KeepsCrystalChosenDuringRecycling) {
  std::vector<CrystalInstance*> crystals;
  for (int32_t slot = 1; slot <= 4; ++slot) crystals.push_back(Own(slot, {.rarity = RARITY::COMMON}));
  OpenMeltdown();
  std::vector<std::string> cells;  // Cell() would wait until the animation has ended
  for (const CrystalInstance* crystal : crystals) cells.push_back(Cell(*crystal));
  screen.Press(cells[0]);
  game.Settle();
  Above<CrystalInspectionUI>().Press("Recycle");
  game.Settle();
  Above<QorvPlatformMessageBox>().Press("Go");
  TestClock::Frames(3, 0.1f);
  screen.Press(cells[1]);
  game.Settle();
  EXPECT_EQ(Bag().CrystalCount(), 3);
  EXPECT_TRUE(Above<CrystalInspectionUI>().IsOpen());

  screen.Press("Several");
  game.Settle();
  screen.Press(cells[1]);
  screen.Press("Sale/Sell");
  TestClock::Frames(2, 0.1f);
  screen.Press(cells[1]);  // has no effect
  screen.Press(cells[2]);
  game.Settle();
  EXPECT_EQ(screen.Text("Sale/Amount"), "2");
  screen.Press("Sale/Sell");
  game.Settle();
  EXPECT_EQ(Bag().CrystalCount(), 1);
}

TEST_F(EventMarketTest, CountsFlyingCurrencyOnce) {
  CrystalInstance* epic = Own(1, {.rarity = RARITY::EPIC});
  OpenMeltdown();
  screen.Press("Several");
  game.Settle();
  screen.Press(Cell(*epic));
  screen.Press("Sale/Sell");
  EXPECT_EQ(Shown(), 0);
  screen.Press("About/Shop");
  EXPECT_EQ(Shown(), 6);
  game.Settle();
  EXPECT_EQ(Shown(), 6);
}

TEST_F(EventMarketTest, FreeRemovalEventOpensArsenal) {
  ScreenEvents::Start(game.Player(), c_looseningSale);
  screen = game.Open("ActiveEventsUI");
  game.Settle();
  screen.Press("Rows/Loosening");
  game.Settle();
  screen.Press("Body/Arsenal");
  game.Settle();
  EXPECT_FALSE(screen.IsOpen());
}

}  // namespace
}  // namespace qorv
