// Offers and news, from the player's action that triggers them to the screen.
#include <gmock/gmock.h>

#include "analytics/marketing/QSMarketingManager.h"
#include "engine/screen/Display.h"
#include "engine/screen/Effects.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "net/ClientConfig.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LoginData.h"
#include "services/login/LoginIDs.h"
#include "services/mailbox/MailboxManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalAttributeManager.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/PlayerRecords.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/CatalogManager.h"
#include "store/catalog/Item.h"
#include "store/offers/DMOfferManager.h"
#include "store/offers/News.h"
#include "tests/server/Journey.h"
#include "tests/server/TestServices.h"
#include "tests/support/Authored.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialSequence.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingOverlay.h"
#include "ui/events/ThermometerEventDetailsPanel.h"
#include "ui/flow/OpenScreen.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/missions/NewspaperUI.h"
#include "ui/offers/DMOfferUISingle.h"
#include "ui/offers/DMPreOfferUI.h"
#include "ui/options/OptionsView.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/safes/SafeOpenUI.h"
#include "ui/shop/QorvShopUI.h"
#include "ui/shop/ShopItemEntry.h"
#include "ui/shop/ShopSectionUI.h"
#include "ui/web/WebPageUI.h"

namespace qorv {
namespace {

using testing::ElementsAre;

struct OfferServicesTest : TestServices {
  OfferServicesTest() : TestServices({.offers = true}) {}

  std::vector<std::string> Offered(const Account& a_player, std::string* a_end = nullptr) const {
    std::vector<std::string> skus;
    const Json catalog = Platform("OrderService/getCatalog", a_player.ByCid());
    for (const Json& item : catalog["bundles"].Items()) {
      if (item["publicRelId"].AsText().value_or("").empty()) continue;
      skus.push_back(*item["sku"].AsText());
      if (a_end) *a_end = *item["expireTime"].AsText();
    }
    return skus;
  }
  int32_t Trigger(const Account& a_player, const std::string& a_event) const {
    const std::string fields = a_player.ByCid() + "&eventCount=1&event=" + a_event;
    return Platform("OrderService/getInterstitialOfferV2", fields)["status"].AsInt().value_or(-1);
  }
};

TEST_F(OfferServicesTest, RunsTriggeredOfferOnce) {
  const Account player = SignIn("a"), other = SignIn("b");
  EXPECT_TRUE(server.Record(player.handle)["SystemStatus"]["m_dmOffersEnabled"].AsBool().value_or(false));
  EXPECT_EQ(Trigger(player, "TownLevel_2"), 1112);
  EXPECT_EQ(Trigger(player, "TownLevel_3"), 0);
  std::string end, later;
  EXPECT_THAT(Offered(player, &end), ElementsAre("offer_founder"));
  server.Forward(3600);
  Offered(player, &later);
  EXPECT_EQ(end, later);
  EXPECT_TRUE(Offered(other).empty());
  server.Forward(80 * 3600);
  EXPECT_TRUE(Offered(player).empty());
  EXPECT_EQ(Trigger(player, "TownLevel_3"), 1112);
  server.StartOffer(player.handle, "Three", 60);
  EXPECT_EQ(Offered(player).size(), 3U);
}

TEST_F(OfferServicesTest, EnablesOffersForNewGame) {
  const Account player = SignIn("a");
  Game("PlayerDataStore/LoadPlayerData", player.ByContact() + "&ForceNew=True");
  const Json record = server.Record(player.handle);
  const auto now = static_cast<double>(Clock::Utc().ToUnixMilliseconds());
  EXPECT_NEAR(record["Info"]["m_newspaperLastSeenTime"].AsNumber().value_or(0), now, 60'000);
  EXPECT_EQ(record["SystemStatus"]["m_dmOffersEnabled"].AsBool(), true);
}

// Sets the address of the news page for clients that start afterwards.
void WriteNewsAddress(const LocalServer& a_server) {
  const std::string file = Folders::Data() + "/ClientConfig.xml";
  std::string config = Files::Read(file);
  config.insert(config.find("</Configuration>"), "<DailyNewsURL>" + a_server.Address() + "/news.html</DailyNewsURL>");
  Files::Replace(file, config);
}

struct OfferJourneyTest : Journey {
  static constexpr const char* c_card = "FeaturedCategory(Clone)/ShopBundleItemEntry(Clone)/View";

  OfferJourneyTest() : Journey({.offers = true}) {
    Wait([] { return !CatalogManager::Get().IsStoreStarted(); });
  }
  void PublishNews() const {
    WriteNewsAddress(server);
    ClientConfig::Get().Reset();
    ClientConfig::Get().Load();
    TestGameServer::Pass(1);
  }
  // Returns true if the arsenal can be opened, that is if nothing covers the town.
  static bool IsFree() {
    const TestScreen home(TownHUDUI::Instance());
    home.Press("Menu/Arsenal");
    TestGameServer::Pass(2);
    const SceneObject& screens = MainUICanvas::Instance()->OffsetTransform()->Owner();
    bool isOpen = false;
    for (int i = 0; i < screens.ChildCount(); ++i) {
      isOpen = isOpen || (screens.Child(i)->Active() && screens.Child(i)->Name() == "ArsenalUI(Clone)");
    }
    SeenScreen::PressBack();
    TestGameServer::Pass(2);
    return isOpen;
  }
  void StartOffer(const char* a_group, int32_t a_seconds) {
    server.StartOffer(QorvUserManager::LocalPlayerHandleID(), a_group, a_seconds);
    QSMarketingManager::Instance()->UpdateCatalog();
  }
  // Starts an offer and waits until its screen opens by itself.
  TestScreen Offer(const char* a_group, int32_t a_seconds = 3600) {
    StartOffer(a_group, a_seconds);
    Wait([] { return !Seen<DMOfferUISingle>().IsOpen(); });
    return Seen<DMOfferUISingle>();
  }
  // Starts an offer and opens it from the shop, whose resource bars remain above it.
  TestScreen OfferInShop(const char* a_group, int32_t a_seconds = 3600) {
    Close(Offer(a_group, a_seconds));
    TestScreen(TownHUDUI::Instance()).Press("Menu/Shop");
    TestGameServer::Pass(3);
    TestScreen(QorvShopUI::Instance()).Press(c_card);
    TestGameServer::Pass(4);
    return Seen<DMOfferUISingle>();
  }
  static void PressPlus() {
    TestScreen(ResourceHUD::Get().GetResourceBar(Enums::RTYPE::GOLD)->OverlayCanvasGroup().Get()).Press("Add");
    TestGameServer::Pass(2);
  }
  static void Close(const TestScreen& a_screen) {
    a_screen.Press("Offer/Close");
    TestGameServer::Pass(4);
  }
  static void PressBox(const char* a_button) {
    Wait([] { return !Seen<QorvPlatformMessageBox>().IsOpen(); });
    Seen<QorvPlatformMessageBox>().Press(a_button);
  }
  int32_t OnServer(const char* a_resource) const {
    ServerActionManager::PushActionsToVTSImmediately();
    TestGameServer::Pass(3);
    const Json& amounts = server.Record(QorvUserManager::LocalPlayerHandleID())["Info"]["ResourceAmount"];
    return static_cast<int32_t>(amounts["m_resources"][a_resource].AsInt().value_or(0));
  }
};

// The player has everything that is needed to raise the level of the Chiller.
struct BoosterJourneyTest : Journey {
  BoosterJourneyTest()
      : Journey({.players = {"Trained"},
                 .content = ContentWith({{"Trained", "\"DefenseSlotCount\"",
                                          "\"AllDefenseTowers\": [{\"TID\": 1101, \"LVL\": 1, \"TOK\": 0}, "
                                          "{\"TID\": 1103, \"LVL\": 1, \"TOK\": 4}], \"DefenseSlotCount\""}}),
                 .offers = true}) {
    Wait([] { return !CatalogManager::Get().IsStoreStarted(); });
  }
};

}  // namespace

TEST_F(BoosterJourneyTest, ShowsOfferAfterTowerUpgrade) {
  TestScreen(TownHUDUI::Instance()).Press("Menu/Arsenal");
  TestGameServer::Pass(2);
  Seen<ArsenalUI>().Press("Tabs/Towers");
  TestGameServer::Pass(2);
  TestScreen(ArsenalUI::Instance()->GetArsenalTokenEntry(Game().PlayerTown->Data->GetTowerDataByID(1103)))
      .Press("Home");
  TestGameServer::Pass(3);
  const TestScreen details = Seen<UnitDetailsUI>();
  details.Press("Foot/Upgrade");
  TestGameServer::Pass(7);
  details.Press("Tap");
  TestGameServer::Pass(4);
  const TestScreen teaser = Seen<DMPreOfferUI>();
  EXPECT_EQ(teaser.Text("Title"), "Chiller");
  teaser.Press("Go");
  TestGameServer::Pass(4);
  EXPECT_EQ(Seen<DMOfferUISingle>().Text("Ribbon"), "A cold snap");
}

// The offer arrives while the player turns the cards.
TEST_F(OfferJourneyTest, ShowsOfferAfterMeteorWithTenthCrystal) {
  const auto attributes = New<CrystalAttributeData>();
  attributes->Rarity = Enums::RARITY::COMMON;
  attributes->Slot = 1;
  attributes->Faction = Enums::FACTION::GENERIC;
  attributes->PrimaryModifierName = CrystalAttributeManager::Get().Manifest->m_propertyModifierEntries[0]->ModifierName;
  for (int i = 0; i < 10; ++i) PlayerData::Current()->Info->CrystalInventory->AddNewCrystal(attributes);
  const auto found = New<LootTableRewards>();
  found->Rewards.push_back(New<CrystalAttributeDataReward>(attributes, 1));
  auto* meteor = MainUICanvas::Instance()->LoadAndInstantiateTID<OpenMeteorUI>(GameSettings::Screens().OpenMeteorTID());
  meteor->Show(found, SafeManager::Find(31), nullptr);
  TestGameServer::Pass(10);
  EXPECT_FALSE(DMOfferUI::InstanceOpen());
  TestScreen(meteor).Press("CrystalRewardEntry(Clone)");
  TestGameServer::Pass(4);
  TestScreen(meteor).Press("Close");
  TestGameServer::Pass(4);
  Seen<DMPreOfferUI>().Press("Go");
  TestGameServer::Pass(4);
  EXPECT_EQ(Seen<DMOfferUISingle>().Text("Ribbon"), "Ten crystals hum");
}

TEST_F(OfferJourneyTest, StaysUsableWhileServiceIsSlow) {
  server.Disturb({.call = "getInterstitialOfferV2", .what = Fault::Hold});
  TestGameServer::SetSilent("getInterstitialOfferV2", true);
  QSMarketingManager& marketing = *QSMarketingManager::Instance();
  marketing.PostEvent("TownLevel", {3});
  marketing.CheckForDMOffers();
  for (int i = 0; i < 10; ++i) TestGameServer::Pass(2);
  EXPECT_TRUE(IsFree());
  server.Release("getInterstitialOfferV2");
  TestGameServer::Pass(10);
  EXPECT_TRUE(IsFree());
  EXPECT_FALSE(marketing.AnyOffersAvailable());

  const auto comesWithCatalog = [] {
    CatalogManager::Get().LoadCatalogAsync();
    TestGameServer::Pass(5);
    return DMOfferManager::Get().ContainsOffer("offer_founder");
  };
  server.Disturb({.call = "getCatalog", .what = Fault::Code});
  EXPECT_FALSE(comesWithCatalog());
  EXPECT_TRUE(IsFree());
  EXPECT_TRUE(comesWithCatalog());
}

TEST_F(OfferJourneyTest, DelaysOffersDuringTutorial) {
  const auto asked = [this] { return server.Log("done OrderService/getCatalog").size(); };
  TutorialManager::Instance()->QueueTutorial(Authored<TutorialSequence>(
      R"({"m_id": 40, "m_tutorialActions": {"m_actions": [{"type": "TimedDelayAction", "m_timeDuration": 20}]}})"));
  TestGameServer::Pass(1);
  const size_t before = asked();
  QSMarketingManager& marketing = *QSMarketingManager::Instance();
  marketing.PostEvent("TownLevel", {3});
  marketing.CheckForDMOffers();
  TestGameServer::Pass(12);
  EXPECT_TRUE(marketing.AnyOffersAvailable());
  EXPECT_EQ(asked(), before);
  EXPECT_FALSE(DMOfferUI::InstanceOpen());
  TestGameServer::Pass(15);
  EXPECT_FALSE(marketing.AnyOffersAvailable());
  EXPECT_EQ(asked(), before + 1);
  EXPECT_TRUE(DMOfferUI::InstanceOpen());
}

TEST_F(OfferJourneyTest, StaysOpenDuringTutorialIfOpenedInShop) {
  StartOffer("Three", 3600);
  Wait([] { return !DMOfferUI::InstanceOpen(); });
  SeenScreen::PressBack();
  TestGameServer::Pass(4);
  ASSERT_FALSE(DMOfferUI::InstanceOpen());
  TutorialManager::Instance()->QueueTutorial(Authored<TutorialSequence>(
      R"({"m_id": 40, "m_tutorialActions": {"m_actions": [{"type": "TimedDelayAction", "m_timeDuration": 20}]}})"));
  TestScreen(TownHUDUI::Instance()).Press("Menu/Shop");
  TestGameServer::Pass(3);
  TestScreen(QorvShopUI::Instance()).Press(c_card);
  TestGameServer::Pass(6);
  EXPECT_TRUE(TutorialManager::ActiveTutorial());
  EXPECT_TRUE(DMOfferUI::InstanceOpen());
}

TEST_F(OfferJourneyTest, WaitsUntilUnitDetailsAreClosed) {
  const TestScreen home(&MainUICanvas::Instance()->Owner());
  for (const char* button : {"Menu/Arsenal", "Seats/Row/ArsenalSelectedUnitEntry(Clone)/Home"}) {
    home.Press(button);
    TestGameServer::Pass(2);
  }
  PressPlus();  // closes the arsenal, but not the details
  SeenScreen::PressBack();
  TestGameServer::Pass(2);
  ASSERT_TRUE(Seen<UnitDetailsUI>().IsOpen());
  ASSERT_FALSE(ArsenalUI::Instance());
  StartOffer("Kite", 3600);
  TestGameServer::Pass(6);
  EXPECT_FALSE(DMOfferUI::InstanceOpen());
  SeenScreen::PressBack();
  Wait([] { return !DMOfferUI::InstanceOpen(); });
}

TEST_F(OfferJourneyTest, WaitsUntilRewardPopupIsClosed) {
  ASSERT_TRUE(OpenScreen<ThermometerEventDetailsPanel>(&QorvUISettings::EventsTieredSpenderPopupUITID));
  StartOffer("Kite", 3600);
  TestGameServer::Pass(6);
  EXPECT_FALSE(DMOfferUI::InstanceOpen());
  SeenScreen::PressBack();
  Wait([] { return !DMOfferUI::InstanceOpen(); });
}

// The offer would open behind them.
TEST_F(OfferJourneyTest, WaitsUntilRanksAreClosed) {
  TestScreen(&MainUICanvas::Instance()->Owner()).Press("Trophies");
  StartOffer("Kite", 3600);
  TestGameServer::Pass(6);
  EXPECT_FALSE(DMOfferUI::InstanceOpen());
  SeenScreen::PressBack();
  Wait([] { return !DMOfferUI::InstanceOpen(); });
}

TEST_F(OfferJourneyTest, WaitsUntilDefenceTestEnds) {
  const TestScreen all(&MainUICanvas::Instance()->Owner());
  WorldRegionTownNameHUDUI::Get().OwnTownAttackButtonClicked();
  StartOffer("Kite", 3600);
  TestGameServer::Pass(6);
  EXPECT_FALSE(DMOfferUI::InstanceOpen());
  all.Press("Scouting/Attack");
  TestGameServer::Pass(2);
  CombatManager& combat = *Game().Combat;
  combat.EndCombat(false);
  TestGameServer::Frames(
      [&] { return combat.CurrentStage != CombatManager::Stage::OutOfCombat && !DMOfferUI::InstanceOpen(); });
  EXPECT_FALSE(DMOfferUI::InstanceOpen());
  Wait([] { return !DMOfferUI::InstanceOpen(); });
  EXPECT_TRUE(DMOfferUI::InstanceOpen());
}

TEST_F(OfferJourneyTest, OpensPurchasesOrStoresThemInMailbox) {
  Close(Offer("Kite"));
  const int32_t gold = OnServer("GOLD");
  const TestScreen offer = Offer("Founder");
  offer.Press("OfferRow(Clone)/OfferEntry(Clone)");
  TestGameServer::Pass(4);
  EXPECT_TRUE(Seen<UnitDetailsUI>().IsOpen());
  SeenScreen::PressBack();
  TestGameServer::Pass(4);
  offer.Press("Buy");
  PressBox("Buttons/Go");
  Wait([&] { return !offer.IsShown("DMInventoryItem(Clone)"); });
  TestGameServer::Pass(2);
  EXPECT_EQ(OnServer("GOLD"), gold + 2500);

  offer.Press("DMInventoryItem(Clone)/Open");
  Wait([] { return !SafeOpenUI::IsOpen(); });
  for (int taps = 0; SafeOpenUI::IsOpen() && taps < 20; ++taps) {
    TapPixel({568, 40});
    TestGameServer::Pass(3);
  }
  const size_t letters = MailboxManager::Get().Mail().size();
  EXPECT_TRUE(offer.IsOpen());
  Close(offer);
  EXPECT_FALSE(DMOfferUI::InstanceOpen());
  EXPECT_EQ(MailboxManager::Get().Mail().size(), letters + 1);
  EXPECT_NE(TestScreen(TownHUDUI::Instance()).Text("Shop/Offer"), "");
  EXPECT_TRUE(IsFree());
  EXPECT_TRUE(server.Log("refused").empty());
}

TEST_F(OfferJourneyTest, StaysOpenUntilCrystalsArrive) {
  constexpr const char* c_crystals = "GenerateStorageCrystalPack";
  const TestScreen offer = OfferInShop("Founder");
  offer.Press("Buy");
  PressBox("Buttons/Go");
  Wait([&] { return !offer.IsShown("DMInventoryItem(Clone)"); });
  TestGameServer::Pass(2);
  server.Disturb({.call = c_crystals, .what = Fault::Hold});
  TestGameServer::SetSilent(c_crystals, true);
  TestScreen(offer.Find("Bought")->Child(1)).Press("Open");
  TestGameServer::Pass(1);
  SeenScreen::PressBack();
  PressPlus();
  ASSERT_TRUE(offer.IsShown("Bought"));
  offer.Press("Offer/Spinner");  // fails if the shop covers the offer
  server.Release(c_crystals);
  TestGameServer::SetSilent(c_crystals, false);
  Wait([] { return !Seen<OpenMeteorUI>().IsOpen(); });
  EXPECT_FALSE(offer.IsShown("Bought"));
}

TEST_F(OfferJourneyTest, ShowsOfferInShopUntilItEnds) {
  const TestScreen offer = OfferInShop("Kite", 120);
  const TestScreen shop(QorvShopUI::Instance());
  ASSERT_TRUE(offer.IsOpen());
  EXPECT_FALSE(shop.IsShown("Header"));
  Close(offer);
  EXPECT_FALSE(DMOfferUI::InstanceOpen());
  EXPECT_TRUE(shop.IsShown("Header"));
  EXPECT_TRUE(shop.IsShown(c_card));
  server.Forward(200);
  TestGameServer::Pass(60);  // the client synchronizes with the server's clock
  EXPECT_FALSE(shop.IsShown(c_card));
  EXPECT_TRUE(shop.IsOpen());
}

TEST_F(OfferJourneyTest, TabsOfShopLeadToPagesAfterOfferEnds) {
  Close(Offer("Founder"));
  Close(Offer("Kite", 120));
  TestScreen(TownHUDUI::Instance()).Press("Menu/Shop");
  TestGameServer::Pass(3);
  const TestScreen shop(QorvShopUI::Instance());
  const auto leftOfSafes = [&] {
    for (const char* tab : {"Tabs/Offers", "Tabs/Safes"}) {
      shop.Press(tab);
      TestGameServer::Pass(1);
    }
    return shop.Top()->PointToLocal(shop.Get<QorvShopUI>()->Sections()[1]->Owner().Rect()->Corners()[0]).x;
  };
  const float before = leftOfSafes();
  server.Forward(200);
  TestGameServer::Pass(60);  // the client synchronizes with the server's clock
  EXPECT_NEAR(leftOfSafes(), before, 1);
}

TEST_F(OfferJourneyTest, ShopShowsFirstOfferWhenDisplayRotates) {
  Close(Offer("Founder"));
  TestScreen(TownHUDUI::Instance()).Press("Menu/Shop");
  TestGameServer::Pass(3);
  Display::SetSize(640, 1136);
  TestGameServer::Pass(2);
  const TestScreen shop(QorvShopUI::Instance());
  const ScreenRect& card = *shop.Get<ShopItemEntry>()->Owner().Rect();
  EXPECT_GE(shop.Top()->PointToLocal(card.Corners()[0]).x, shop.Top()->Rect()->Area().x);
}

// After some time, a player always gets another offer.
struct GapJourneyTest : Journey {
  GapJourneyTest()
      : Journey({.content = ContentWith({{"Trained", "\"Version\": 1,",
                                          "\"Version\": 1, \"m_XP\": {\"m_level\": 5, \"m_points\": 3000},"}}),
                 .offers = true}) {}
};
TEST_F(GapJourneyTest, ShowsNextOfferAfterNextAction) {
  Wait([] { return !DMOfferUI::InstanceOpen(); });
  Seen<DMOfferUISingle>().Press("Offer/Close");
  constexpr int32_t c_gone = 50 * 3600;
  clock.Pass(c_gone);
  server.Forward(c_gone);
  QSMarketingManager::Instance()->PostEvent("MapComplete", {"Hamlet"});
  QSMarketingManager::Instance()->CheckForDMOffers();
  TestGameServer::Pass(10);
  Seen<NewspaperUI>().Press("Close");  // a new day has begun
  TestGameServer::Pass(2);
  TestScreen(TownHUDUI::Instance()).Press("Menu/Shop");
  TestGameServer::Pass(3);
  EXPECT_TRUE(TestScreen(QorvShopUI::Instance()).IsShown("Tabs/Offers"));
}

TEST_F(OfferJourneyTest, DelaysOfferUntilReloadIsComplete) {
  constexpr const char* c_load = "LoadPlayerData";
  server.Disturb({.call = c_load, .what = Fault::Hold});
  TestGameServer::SetSilent(c_load, true);
  QorvSimClient::Get().ReconnectingPlayer = true;
  ServerActionManager::ForceRestart();
  StartOffer("Founder", 3600);
  TestGameServer::Pass(5);
  server.Release(c_load);
  TestGameServer::SetSilent(c_load, false);
  Wait([] { return QorvSimClient::Get().ReconnectingPlayer; });
  TestGameServer::Pass(5);
  EXPECT_TRUE(DMOfferUI::InstanceOpen());
}

// The offer expires while the arsenal delays it. Its screen then closes by itself.
TEST_F(OfferJourneyTest, AcceptsTapsAfterExpiredOfferCloses) {
  const TestScreen town(TownHUDUI::Instance());
  town.Press("Menu/Arsenal");
  TestGameServer::Pass(3);
  StartOffer("Founder", 100);
  TestGameServer::Pass(5);
  ASSERT_TRUE(DMOfferManager::Get().HasOffersWaitingToShow());
  clock.Pass(400);  // the game then reloads the player, which closes the arsenal
  server.Forward(400);
  TestGameServer::Frames([] { return !DMOfferUI::InstanceOpen(); });
  TestGameServer::Frames([] { return DMOfferUI::InstanceOpen(); });
  TestGameServer::Step(0.1f);
  town.Press("Menu/Arsenal");
  TestGameServer::Pass(2);
  EXPECT_TRUE(Seen<ArsenalUI>().IsOpen());
}

TEST_F(OfferJourneyTest, ShowsNextOfferOnBadge) {
  Close(Offer("Founder"));
  Close(Offer("Kite", 120));
  std::vector<std::string> texts;
  for (const int seconds : {200, 600}) {
    server.Forward(seconds);
    TestGameServer::Pass(60);  // the client synchronizes with the server's clock
    texts.push_back(TestScreen(TownHUDUI::Instance()).Text("Shop/Offer"));
  }
  EXPECT_NE(texts[0], texts[1]);
}

TEST_F(OfferJourneyTest, RemovesBoughtOfferFromShopAfterReload) {
  const TestScreen offer = OfferInShop("Founder");
  const TestScreen shop(QorvShopUI::Instance());
  offer.Press("Buy");
  PressBox("Buttons/Go");
  Wait([&] { return !offer.IsShown("DMInventoryItem(Clone)"); });
  const Ref<PlayerData> before(Game().Player->Data);
  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  Wait([&] { return Game().Player->Data == before; });
  EXPECT_TRUE(shop.IsOpen());
  EXPECT_FALSE(shop.IsShown(c_card));
  EXPECT_TRUE(shop.IsShown("ShopItemEntry(Clone)/Price"));
  // They are in the mailbox, so the next offer must not list them.
  EXPECT_TRUE(Game().Player->Data->Info->PurchaseStorage->GetNewItems().empty());
}

TEST_F(OfferJourneyTest, MovesPurchasesToMailboxWhenShopClosesOffer) {
  const TestScreen offer = OfferInShop("Founder");
  const TestScreen shop(QorvShopUI::Instance());
  offer.Press("Buy");
  PressBox("Buttons/Go");
  Wait([&] { return !offer.IsShown("DMInventoryItem(Clone)"); });
  const size_t letters = MailboxManager::Get().Mail().size();
  PressPlus();
  EXPECT_FALSE(offer.IsOpen());
  EXPECT_EQ(MailboxManager::Get().Mail().size(), letters + 2);
  EXPECT_FALSE(shop.IsShown(c_card));
  EXPECT_TRUE(shop.IsShown("ShopItemEntry(Clone)/Price"));
}

TEST_F(OfferJourneyTest, DeliversGoodsAfterOfferHasEnded) {
  server.Disturb({.call = "RqCRC", .what = Fault::Hold});
  TestGameServer::SetSilent("RqCRC", true);
  const TestScreen offer = Offer("Founder", 20);
  offer.Press("Buy");
  PressBox("Buttons/Go");
  TestGameServer::Pass(25);
  EXPECT_TRUE(offer.IsShown("Offer/Spinner"));
  SeenScreen::PressBack();
  TestGameServer::Pass(2);
  EXPECT_TRUE(offer.IsOpen());
  server.Release("RqCRC");
  TestGameServer::SetSilent("RqCRC", false);
  Wait([&] { return !offer.IsShown("DMInventoryItem(Clone)"); });
  EXPECT_FALSE(offer.IsShown("Offer/Spinner"));
  Close(offer);
  EXPECT_FALSE(DMOfferUI::InstanceOpen());
}

TEST_F(OfferJourneyTest, AllowsNewPurchaseAfterRefusedGoods) {
  server.Give(QorvUserManager::LocalPlayerHandleID(), "TP", 100);
  const Ref<PlayerData> before(Game().Player->Data);
  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  Wait([&] { return !Game().Player || Game().Player->Data == before; });
  const auto gems = [] { return Game().Player->Data->Info->GetResourceBalance(Enums::RTYPE::TP); };
  const int32_t had = gems();
  const TestScreen offer = Offer("Kite");
  EXPECT_EQ(offer.Text("Buy/Price"), "40");
  for (const char* call : {"RqCRC", "RqCrStCr"}) {
    server.Disturb({.call = call, .what = Fault::Refuse, .code = 1, .text = "no"});
  }
  offer.Press("Buy");
  PressBox("Buttons/Go");  // confirms the error message
  TestGameServer::Pass(2);
  EXPECT_EQ(gems(), had);
  const Item& item = *Catalog::Get().GetItem("offer_kite");
  EXPECT_EQ(item.availability(), Item::Availability::Available);
  EXPECT_FALSE(DMOfferManager::Get().IsPurchasedItem(item));

  TestGameServer::Pass(5);
  if (offer.IsOpen()) Close(offer);
  DMOfferManager::Get().CreateAndDisplayOffer(item, nullptr, false, true);
  TestGameServer::Pass(2);
  Seen<DMOfferUISingle>().Press("Buy");
  Wait([&] { return !Seen<DMOfferUISingle>().IsShown("DMInventoryItem(Clone)"); });
  EXPECT_EQ(gems(), had - 40);
  EXPECT_TRUE(DMOfferManager::Get().IsPurchasedItem(item));
}

TEST_F(OfferJourneyTest, ChangesNothingAfterRefusedPurchase) {
  const int32_t gold = OnServer("GOLD");
  const TestScreen offer = Offer("Founder");
  server.Disturb({.call = "verifyPurchase2", .what = Fault::Refuse, .code = 1, .text = "no"});
  offer.Press("Buy");
  PressBox("Buttons/Go");
  PressBox("Buttons/Go");
  TestGameServer::Pass(2);
  EXPECT_FALSE(offer.IsShown("Offer/Spinner"));
  EXPECT_EQ(OnServer("GOLD"), gold);
  Close(offer);
  EXPECT_TRUE(IsFree());
}

TEST_F(OfferJourneyTest, OpensAndClosesNews) {
  PublishNews();
  const TestScreen home(&MainUICanvas::Instance()->Owner());
  home.Press("Side/Options");
  TestGameServer::Pass(2);
  Seen<OptionsView>().Press("News");
  TestGameServer::Pass(4);
  const TestScreen page = Seen<WebPageUI>();
  EXPECT_EQ(page.Text("Title"), "News");
  page.Press("Close");
  TestGameServer::Pass(2);
  EXPECT_FALSE(page.IsOpen());
  SeenScreen::PressBack();
  TestGameServer::Pass(2);
  EXPECT_TRUE(IsFree());
}

TEST(FirstStartTest, ShowsNewsAfterTutorial) {
  const LocalServer server;
  WriteNewsAddress(server);
  TestClock clock;
  clock.SetUtc(Clock::Utc());
  Journey::StartClient();
  TestGameServer::Pass(10);
  const TestScreen page = Journey::Seen<WebPageUI>();
  ASSERT_TRUE(page.IsOpen());
  EXPECT_EQ(page.Text("Title"), "News");
}

TEST_F(OfferJourneyTest, ShowsNewspaperAfterNewsIsClosed) {
  PublishNews();
  QorvSimClient& client = QorvSimClient::Get();
  client.Game()->Player->Data->Info->SetNewspaperLastSeen(TimeUtility::Server() - TimeSpan::FromDays(1));
  ServerActionManager::PushActionsToVTSImmediately();
  TestGameServer::Pass(2);
  News::Delete(LoginIDs::CID());
  client.ReloadPlayerData(false, false, false);
  TestGameServer::Pass(10);
  EXPECT_FALSE(Seen<NewspaperUI>().IsOpen());
  Seen<WebPageUI>().Press("Close");
  TestGameServer::Pass(4);
  EXPECT_TRUE(Seen<NewspaperUI>().IsOpen());
}

TEST_F(OfferJourneyTest, ShowsNewsAfterShopIsClosed) {
  PublishNews();
  TestScreen(TownHUDUI::Instance()).Press("Menu/Shop");
  TestGameServer::Pass(2);
  News::Delete(LoginIDs::CID());
  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  TestGameServer::Pass(10);
  EXPECT_FALSE(Seen<WebPageUI>().IsOpen());
  LoginData::GetFromCID(LoginIDs::CID())->SetDailyNewsUpdateTimeSecs(1);  // old news count as read once opened
  server.Disturb({.call = "news.html", .what = Fault::Hold});
  TestGameServer::SetSilent("news.html", true);
  SeenScreen::PressBack();
  TestGameServer::Pass(1);
  EXPECT_TRUE(UIManager::Get().IsOpen(LoadingOverlay::ModalTID()));
  server.Release("news.html");
  TestGameServer::SetSilent("news.html", false);
  TestGameServer::Pass(4);
  EXPECT_TRUE(Seen<WebPageUI>().IsOpen());
}

TEST_F(OfferJourneyTest, ShowsNoNewsIfNewTownHasBegunMeanwhile) {
  PublishNews();
  TestScreen(TownHUDUI::Instance()).Press("Menu/Shop");
  TestGameServer::Pass(2);
  News::Delete(LoginIDs::CID());
  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  TestGameServer::Pass(10);
  Game().Player = New<PlayerInstance>(Game().Player->Data, &Game(), "");  // has not completed the tutorial
  SeenScreen::PressBack();
  TestGameServer::Pass(5);
  EXPECT_FALSE(Seen<WebPageUI>().IsOpen());
}

TEST_F(OfferJourneyTest, NamesOfferInNewspaper) {
  Close(Offer("Kite"));
  TestScreen(TownHUDUI::Instance()).Press("Side/Newspaper");
  TestGameServer::Pass(2);
  EXPECT_EQ(Seen<NewspaperUI>().Text("Offer/Text"), Catalog::Get().GetItem("bundle_starter")->title);
}

TEST_F(OfferJourneyTest, ReportsNewsThatCannotBeLoaded) {
  PublishNews();
  TestScreen(&MainUICanvas::Instance()->Owner()).Press("Side/Options");
  TestGameServer::Pass(2);
  server.Disturb({.call = "news.html", .what = Fault::Code, .code = 404});
  Seen<OptionsView>().Press("News");
  TestGameServer::Pass(2);
  EXPECT_FALSE(Seen<WebPageUI>().IsOpen());
  PressBox("Go");
  TestGameServer::Pass(1);
  Seen<OptionsView>().Press("News");
  TestGameServer::Pass(2);
  Seen<WebPageUI>().Press("Close");
  TestGameServer::Pass(2);
  EXPECT_FALSE(Seen<QorvPlatformMessageBox>().IsOpen());
}

}  // namespace qorv
