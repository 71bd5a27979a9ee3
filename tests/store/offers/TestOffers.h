// A test fixture with a catalog of offers that is defined by the test, and a player who can receive offers.
#pragma once

#include <gmock/gmock.h>

#include "driver/servers/TestGameServer.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "net/ServerActionManager.h"
#include "platform/tasks/Runnable.h"
#include "services/login/LoginIDs.h"
#include "simulation/economy/currency/Currency.h"
#include "simulation/game/SystemStatus.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/Item.h"
#include "store/offers/DMOfferGroup.h"
#include "store/offers/DMOfferManager.h"
#include "store/purchases/Manager.h"
#include "store/purchases/StubInterface.h"
#include "tests/support/TestScreens.h"
#include "ui/base/UISettings.h"

namespace qorv {

template <class AnyGame>
struct OffersIn : testing::Test {
  struct Server : TestGameServer {
    Server() { Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json")); }
  } server;
  AnyGame game{"Trained"};

  OffersIn() {
    UISettings screens;
    screens.Load();
    screens.PopulateDictionary(TestGameServer::settings);
    LoginIDs::SetCID("C1");
    server.cid = "C1";
    server.Reply("ping", R"({"status": 0})");
    server.Reply("pendingRefunds", R"({"status": 0, "result": []})");
    server.Reply("updateBalanceBatch", R"({"status": 0})");
    server.Reply("fulfillOrderV2", R"({"status": 0})");
    Store::NativeStore::Get().SetInterface(New<StubInterface>());
    Exchange::Start();
    game.Player().SystemStatus->m_dmOffersEnabled = true;
    game.Player().SystemStatus->m_enabledDMOfferTypes = "Single,Multiple,AlaCarte,Random";
  }

  // Returns the time in a_hours hours in the catalog's format.
  static std::string In(double a_hours) {
    return std::to_string(Clock::Utc().ToUnixMilliseconds() + static_cast<int64_t>(a_hours * 3600000));
  }
  static std::string Offer(const std::string& a_sku, const std::string& a_group, const std::string& a_end,
                           const std::string& a_more = "") {
    return R"({"sku": ")" + a_sku + R"(", "currency": "premium", "publicRelId": "r", "offer": true, "expireTime": ")" +
           a_end + R"(", "tags": ["groupid-)" + a_group + "\"]" + a_more + "}";
  }
  void SetCatalog(const std::string& a_bundles) {
    server.Reply("getCatalog", [a_bundles](const Listener::Request&) {
      return Listener::Reply{.headers = "Content-Type: application/json\r\n",
                             .body = R"({"status": 0, "categories": [], "bundles": [)" + a_bundles + "]}"};
    });
  }
  void Open(const std::string& a_bundles) {
    SetCatalog(a_bundles);
    Store::Manager::OpenStore();
    server.Frames([] { return !Store::Manager::IsOpen(); });
  }
  void Refresh(const std::string& a_bundles) {
    SetCatalog(a_bundles);
    bool isWaiting = true;
    Catalog::Get().UpdateFromServer("C1", [&](bool) { isWaiting = false; });
    server.Frames([&] { return isWaiting; });
  }

  template <class Action>
  static std::vector<Ref<Action>> Sent() {
    std::vector<Ref<Action>> sent;
    for (const Ref<ServerAction>& action : ServerActionManager::Get().WaitingActions()) {
      if (const Ref<Action> one = As<Action>(action)) sent.push_back(one);
    }
    return sent;
  }
  static DMOfferManager& Manager() { return DMOfferManager::Get(); }
};

using TestOffers = OffersIn<TestGame>;

}  // namespace qorv
