// The market of a live event, from melting crystals to spending the currency, with a server whose responses are
// sometimes late or lost.
#include <algorithm>

#include "localisation/LocalizationText.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LoginIDs.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventMarketComponentTemplate.h"
#include "tests/server/EventJourney.h"
#include "tests/server/OtherDevice.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/safes/SafeDetailsPopupUI.h"

namespace qorv {
namespace {

struct EventMarketJourneyTest : EventJourney {
  static constexpr const char* c_buy = "RequestPurchaseEventItem";

  // The player has two legendary crystals.
  EventMarketJourneyTest()
      : EventJourney({{"Trained", "\"m_crystals\": []",
                       R"("m_crystals": [
                        {"AttributeData": {"S": 1, "FAC": -1, "RAR": 4, "IDX": -1, "PMN": "HealthPercent", "SMN": [],
                          "FLG": 0}, "Level": 1},
                        {"AttributeData": {"S": 2, "FAC": -1, "RAR": 4, "IDX": -1, "PMN": "HealthPercent", "SMN": [],
                          "FLG": 0}, "Level": 1}])"}}) {}

  static QorvEventMarketComponentInstance& Market() {
    return *Events().m_activeMarketContainer.m_componentInstances.back();
  }
  static int32_t Shown() {
    return Seen<ActiveEventsUI>().Find("Currency")->Get<ResourceBarPanel>()->CurrentTextValue();
  }
  // Returns the market's currency and the gold on the server.
  std::pair<int32_t, int32_t> Kept() const {
    const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
    const Json& markets = record["QorvEventData"]["m_activeMarketContainer"]["m_componentInstances"];
    return {markets.Items().back()["CurrencyBalance"].AsInt().value_or(-1), GoldOnServer()};
  }
  TestScreen OpenMarket(int32_t a_currency) {
    StartEvents({"Meltdown"});
    Market().AddCurrency(a_currency, nullptr);
    const TestScreen events = OpenEvents();
    events.Press("Rows/Meltdown");
    WaitUntilIdle();
    events.Press("About/Shop");
    WaitUntilIdle();
    return events;
  }
};

}  // namespace

TEST_F(EventMarketJourneyTest, ChargesOnceForEachPurchase) {
  StartEvents({"Meltdown"});
  const TestScreen events = OpenEvents();
  events.Press("Rows/Meltdown");
  WaitUntilIdle();
  events.Press("Crystals/Content/Crystal(Clone)");
  WaitUntilIdle();
  Seen<CrystalInspectionUI>().Press("Recycle");
  WaitUntilIdle();
  Seen<QorvPlatformMessageBox>().Press("Go");
  WaitUntilIdle();
  events.Press("Several");
  WaitUntilIdle();
  events.Press("Crystals/Content/Crystal(Clone)");
  events.Press("Sale/Sell");
  WaitUntilIdle();
  EXPECT_EQ(Market().CurrencyBalance, 20);
  EXPECT_EQ(Shown(), 20);

  // The item costs 2 and contains gold.
  events.Press("About/Shop");
  WaitUntilIdle();
  const int32_t gold = Gold();
  int32_t balance = 20;
  const std::vector<std::optional<Fault>> faults = {
      std::nullopt,
      Fault{.call = c_buy, .what = Fault::LoseResponse},
      Fault{.call = c_buy, .what = Fault::Code, .times = 2},
  };
  int32_t gain = 0;
  for (const std::optional<Fault>& fault : faults) {
    if (fault) server.Disturb(*fault);
    events.Press("Strip/EventMarketItemEntry(Clone)");
    EXPECT_TRUE(LoadingPopupUI::Instance());  // blocks a second tap
    WaitUntilIdle();
    balance -= 2;
    if (gain == 0) gain = Gold() - gold;
    EXPECT_GT(gain, 0);
    EXPECT_FALSE(LoadingPopupUI::Instance());
    EXPECT_EQ(Shown(), balance);
    EXPECT_EQ(Kept(), std::pair(balance, Gold()));
  }
  EXPECT_EQ(Gold(), gold + 3 * gain);
  PressWithoutRequest(events, "Strip/EventMarketItemEntry(Clone)");

  // A client that overestimates its balance gets no legendary crate.
  const auto before = Kept();
  Market().CurrencyBalance = 1000;
  events.Find("Strip/Content")->Child(3)->SetName("Dearest");
  for (int times = 0; times < 2; ++times) {
    events.Press("Dearest/EventMarketItemEntry(Clone)");
    WaitUntilIdle();
    Seen<SafeDetailsShopPopupUI>().Press("Buy");
    WaitUntilIdle();
    EXPECT_FALSE(LoadingPopupUI::Instance());
    EXPECT_EQ(Kept(), before);
  }

  events.Press("Close");
  WaitUntilIdle();
  events.Press("Side/Arsenal");
  WaitUntilIdle();
  EXPECT_FALSE(events.IsOpen());
  EXPECT_TRUE(Seen<CrystalInventoryUI>().IsOpen());
}

TEST_F(EventMarketJourneyTest, UpdatesCurrencyThatWasSpentOnOtherDevice) {
  const TestScreen events = OpenMarket(3);
  const int32_t item = Market().CheapestAffordableItem()->m_itemTemplateID;
  const auto order =
      New<QorvEventMarketPurchaseMessage>(Market().m_instanceIdentifier, Market().m_componentId, item, 1);
  OtherDevice(server).Game("QorvEventsAPI/RequestPurchaseEventItem", "a_purchaseMessage", order);
  EXPECT_EQ(Kept().first, 1);
  EXPECT_EQ(Shown(), 3);
  events.Press("Strip/EventMarketItemEntry(Clone)");
  WaitUntilIdle();
  TestGameServer::Pass(3);
  EXPECT_EQ(Shown(), 1);
  EXPECT_EQ(Kept(), std::pair(1, Gold()));
}

TEST_F(EventMarketJourneyTest, SellsNothingElseThanDisplayed) {
  const TestScreen events = OpenMarket(10);
  const auto before = Kept();
  QorvEventMarketItemTemplate& item = *Market().Template()->Items.front();
  const auto refuses = [&](LocalizationText a_text) {
    events.Press("Strip/EventMarketItemEntry(Clone)");
    WaitUntilIdle();
    EXPECT_EQ(Seen<QorvPlatformMessageBox>().Text("Message"), a_text.Text());
    EXPECT_FALSE(LoadingPopupUI::Instance());
    Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
    WaitUntilIdle();
    EXPECT_EQ(Kept(), before);
  };
  const int32_t cost = std::exchange(item.Cost, 1);  // the server charges more
  refuses({"Server", "NewPrice"});
  item.Cost = cost;
  const int32_t safe = std::exchange(item.SafeID, 43);  // the server sells another one
  refuses({"Store", "NoLongerOnSale"});
  item.SafeID = safe;
  const int32_t id = std::exchange(item.m_itemTemplateID, 99);  // the server has removed the item
  Market().GetPurchaseRecord(id)->m_itemTemplateID = 99;
  refuses({"Store", "NoLongerOnSale"});
  item.m_itemTemplateID = id;
}

TEST_F(EventMarketJourneyTest, SendsGoldForUnspentCurrency) {
  StartEvents({"Meltdown"});
  Market().AddCurrency(7, nullptr);
  const TestScreen events = OpenEvents();
  EXPECT_FALSE(events.IsShown("Rows/Meltdown/Over"));
  AdvanceServer(c_hour);
  TestGameServer::Pass(4);
  EXPECT_EQ(events.Text("Rows/Meltdown/Over"), "It is over. Spend what you have left!");
  server.Forward(2 * c_hour);
  Sync();
  const Json letters =
      Json::Parse(server.SendRequest("/mobile/rest/external/MailboxService/getMessagesV2", "cid=" + LoginIDs::CID()));
  EXPECT_TRUE(std::ranges::any_of(letters["result"].Items(), [](const Json& a_letter) {
    return a_letter["action"]["Gift"]["QV-QS-BASIC-1"].AsInt() == 600 &&  // 200 for each 2
           a_letter["body"].AsText().value_or("").ends_with("The market has bought back what you did not spend.");
  }));
}

TEST_F(EventMarketJourneyTest, ContinuesAfterQuestionDuringPurchase) {
  const TestScreen events = OpenMarket(20);
  // The first fault offers a retry, the second one reloads the player.
  for (const Fault& fault : {Fault{.call = c_buy, .what = Fault::Code, .times = 4},
                             Fault{.call = c_buy, .what = Fault::Refuse, .code = 1, .text = "BadParameters"}}) {
    server.Disturb(fault);
    events.Press("Strip/EventMarketItemEntry(Clone)");
    TestGameServer::Pass(15);
    Seen<QorvPlatformMessageBox>().Press("Go");
    WaitUntilIdle();
    EXPECT_FALSE(LoadingPopupUI::Instance());
  }
  EXPECT_FALSE(events.IsOpen());
}

}  // namespace qorv
