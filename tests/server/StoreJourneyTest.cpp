// Goods for game money, by fingers, with the local server.
#include <gmock/gmock.h>

#include "server/EventJourney.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/world/MapPOIData.h"
#include "store/catalog/CatalogManager.h"
#include "store/shop/QorvStoreManager.h"
#include "ui/base/QorvPlatformMessageBox.h"
#include "ui/events/ActiveEventsUI.h"
#include "ui/shop/AcceleratorPopupUI.h"

namespace qorv {
namespace {

struct StoreJourneyTest : EventJourney {
  static constexpr int32_t c_squatters = 4;

  StoreJourneyTest() {
    Wait([] { return !CatalogManager::Instance()->IsStoreStarted(); });
    server.Give(QorvUserManager::LocalPlayerHandleID(), "TP", 80);
    LoadAnew();
  }
  static void LoadAnew() {
    const Ref<PlayerData> before(Game().Player->Data);
    QorvSimClient::Instance()->ReloadPlayerData(false, false, false);
    Wait([&] { return !Game().Player || Game().Player->Data == before; });
  }
  static int32_t Has(Enums::RTYPE a_type) { return Game().Player->Data->Info->GetResourceBalance(a_type); }
  int32_t HasOnServer(const char* a_resource) const {
    const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
    return record["Info"]["ResourceAmount"]["m_resources"][a_resource].AsInt().value_or(-1);
  }
  static bool IsQueueActive() { return QorvStoreManager::Instance()->IsQueueActive(); }
};

}  // namespace

TEST_F(StoreJourneyTest, ABoosterOpensTheWholeMapOfItsEvent) {
  Begin({"Squatters"});
  OpenEvents().Press("Rows/Squatters");
  Rest();
  const auto buy = [] {
    Seen<ActiveEventsUI>().Press("About/Booster");
    Rest();
    EXPECT_EQ(Seen<AcceleratorPopupUI>().Text("Price/Number"), "40");
    Seen<AcceleratorPopupUI>().Press("Buy");
    Rest();
  };
  server.Disturb({.call = "RqCrEvBo", .what = Fault::Refuse, .code = 0, .text = R"({\"BoosterID\":99})"});
  buy();
  EXPECT_FALSE(IsQueueActive());
  EXPECT_EQ(Has(Enums::RTYPE::TP), 100);
  EXPECT_EQ(HasOnServer("TP"), 100);
  EXPECT_EQ(Seen<QorvPlatformMessageBox>().Text("Message"), "Lantern could not be bought. Try again in a while.");
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  Rest();
  EXPECT_FALSE(Events().FindActiveEventWithID(c_squatters)->Boosted());

  buy();
  EXPECT_FALSE(IsQueueActive());
  EXPECT_TRUE(Events().FindActiveEventWithID(c_squatters)->Boosted());
  EXPECT_FALSE(Seen<ActiveEventsUI>().IsShown("About/Booster"));
  const auto maps = Events().m_activeMapContainer.FindAll(*Events().FindActiveEventWithID(c_squatters));
  ASSERT_EQ(maps.size(), 1U);
  for (const Ref<MapPOIData>& point : maps[0]->POIs()) EXPECT_FALSE(point->UnlockTime()) << point->TemplateID();
  EXPECT_EQ(Has(Enums::RTYPE::TP), 60);
  EXPECT_EQ(HasOnServer("TP"), 60);
}

}  // namespace qorv
