// The shop by fingers: browsed, bought from, and found by whoever lacks money.
#include <gmock/gmock.h>

#include "engine/animation/Animator.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/ScrollView.h"
#include "server/Journey.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "store/catalog/CatalogManager.h"
#include "store/shop/QorvStoreItem.h"
#include "store/shop/QorvStoreManager.h"
#include "ui/base/QorvPlatformMessageBox.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/safes/SafeDetailsPopupUI.h"
#include "ui/safes/SafeOpenUI.h"
#include "ui/shop/CurrencyDetailsPopupUI.h"
#include "ui/shop/QorvShopUI.h"
#include "ui/shop/ShopItemEntry.h"
#include "ui/shop/ShopSectionUI.h"

namespace qorv {
namespace {

using CategoryType = QorvShopCategory::CategoryType;
using RTYPE = Enums::RTYPE;

struct ShopJourneyTest : Journey {
  ShopJourneyTest() {
    Wait([] { return !CatalogManager::Instance()->IsStoreStarted(); });
  }
  // So that the client has it, too.
  void Give(int32_t a_tp) const {
    server.Give(QorvUserManager::LocalPlayerHandleID(), "TP", a_tp);
    const Ref<PlayerData> before(Game().Player->Data);
    QorvSimClient::Instance()->ReloadPlayerData(false, false, false);
    Wait([&] { return !Game().Player || Game().Player->Data == before; });
  }

  static void Rest() { TestGameServer::Pass(2); }
  static void PressPlus(RTYPE a_type) {
    TestScreen(ResourceHUD::Instance()->GetResourceBar(a_type)).Press("Plate/Add");
    Rest();
  }
  static void OpenShop() {
    TestScreen(TownHUDUI::Instance()).Press("Menu/Shop");
    Rest();
  }
  static const ShopSectionUI* PageOf(CategoryType a_type) {
    for (const Ref<ShopSectionUI>& page : QorvShopUI::Instance()->Sections()) {
      if (page->Contains(a_type)) return page.Get();
    }
    return nullptr;
  }
  // Right of the shopkeeper, whole.
  static bool StandsAt(CategoryType a_type) {
    const ShopSectionUI* page = PageOf(a_type);
    if (!page) return false;
    const SceneObject& shop = QorvShopUI::Instance()->Owner();
    const float left = shop.PointToLocal(page->Owner().Rect()->Corners()[0]).x - shop.Rect()->Area().x;
    return left > 340 && left < 364;
  }
  static TestScreen Card(const std::string& a_sku) {
    for (const Ref<ShopSectionUI>& page : QorvShopUI::Instance()->Sections()) {
      for (const Ref<QorvShopCategory>& shelf : page->Categories()) {
        for (const Ref<ShopItemEntry>& card : shelf->Entries()) {
          if (card->StoreItem()->Sku() == a_sku) return TestScreen(card.Get());
        }
      }
    }
    ADD_FAILURE() << "no card for " << a_sku;
    return TestScreen(static_cast<SceneObject*>(nullptr));
  }
  // On both sides.
  int32_t Has(RTYPE a_type, const char* a_name) const {
    const int32_t balance = Game().Player->Data->Info->GetResourceBalance(a_type);
    const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
    EXPECT_EQ(record["Info"]["ResourceAmount"]["m_resources"][a_name].AsInt().value_or(0), balance) << a_name;
    return balance;
  }
  static int32_t Shown(RTYPE a_type) { return ResourceHUD::Instance()->GetResourceBar(a_type)->CurrentTextValue(); }
  static void WaitForQueue() {
    TestGameServer::Frames([] { return QorvStoreManager::Instance()->IsQueueActive(); });
    TestGameServer::Pass(5);
  }
};

}  // namespace

TEST_F(ShopJourneyTest, WhoLacksGoldBuysItAndThenGems) {
  const int32_t gold = Has(RTYPE::GOLD, "GOLD");
  ASSERT_EQ(Has(RTYPE::TP, "TP"), 20);
  PressPlus(RTYPE::GOLD);
  EXPECT_TRUE(StandsAt(CategoryType::Gold));

  Card("gold_small").Press("Price");
  Rest();
  EXPECT_EQ(Seen<CurrencyDetailsPopupUI>().Text("Header/Title"), "Purse of gold");
  EXPECT_EQ(Seen<CurrencyDetailsPopupUI>().Text("Amount/Number"), "500");
  Seen<CurrencyDetailsPopupUI>().Press("Buy");
  WaitForQueue();
  EXPECT_EQ(Has(RTYPE::GOLD, "GOLD"), gold + 500);
  EXPECT_EQ(Shown(RTYPE::GOLD), gold + 500);
  EXPECT_EQ(Has(RTYPE::TP, "TP"), 0);

  Card("gold_small").Press("Price");
  Rest();
  ASSERT_TRUE(Seen<QorvPlatformMessageBox>().IsOpen());
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  Rest();
  EXPECT_TRUE(StandsAt(CategoryType::ToiletPaper));
  Card("tp_small").Press("Price");
  Rest();
  Seen<CurrencyDetailsPopupUI>().Press("Buy");
  Wait([] { return !Seen<QorvPlatformMessageBox>().IsOpen(); });
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  WaitForQueue();
  EXPECT_EQ(Has(RTYPE::TP, "TP"), 100);
}

}  // namespace qorv
