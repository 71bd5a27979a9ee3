// The replacement for a phone's store.
#include "store/purchases/DesktopStore.h"

#include <gtest/gtest.h>

#include "engine/device/NativeBridge.h"
#include "foundation/files/Files.h"
#include "foundation/threads/Signal.h"
#include "platform/device/OS.h"
#include "store/catalog/Item.h"

namespace qorv {

// The order service rejects purchases whose price is different.
TEST(DesktopStore, PricesMatchCatalog) {
  std::map<std::string, Decimal> prices;
  const Json articles = Json::Parse(Files::Read("content/resources/DesktopPrices.txt"));
  for (const Json& article : articles.Items()) {
    prices[article["sku"].AsText().value_or("")] = Item::LocalizedCostToDecimal(article["price"].AsText().value_or(""));
  }
  size_t count = 0;
  const auto compare = [&](const Json& a_items) {
    for (const Json& item : a_items.Items()) {
      if (item["currency"].AsText() != "real") continue;
      ++count;
      EXPECT_EQ(prices[item["sku"].AsText().value_or("")].ToText(), item["sale"].AsDigits()) << item["sku"].ToText();
    }
  };
  compare(Json::Parse(Files::Read("content/server/Catalog.json"))["bundles"]);
  const Json offers = Json::Parse(Files::Read("content/server/Offers.json"));
  for (const Json& offer : offers["offers"].Items()) compare(offer["items"]);
  EXPECT_GT(count, 0U);
  EXPECT_EQ(prices.size(), count);
}

TEST(DesktopStore, KeepsDamagedFile) {
  const std::string file = OS::GetStableFilesDirectory() + "/DesktopStore.json";
  Files::Replace(file, R"([{"sku": "gems)");
  New<DesktopStore>();
  EXPECT_EQ(Files::Read(file + ".damaged"), R"([{"sku": "gems)");
}

static std::string ListPurchases() {
  std::string listed;
  Signal isOver;
  const NativeObject listener = NativeBridge::Listener(
      "Listener", {{"onPurchased", [&](int32_t, std::string a_sku, std::string, std::string) { listed += a_sku; }},
                   {"onFinished", [&] { isOver.Set(); }}});
  const Ref<DesktopStore> store = New<DesktopStore>();
  NativeObject(store).Call("GetPendingPurchases", listener);
  isOver.Wait();
  return listed;
}

TEST(DesktopStore, ReadsCopyIfFileIsMissingOrUnreadable) {
  const std::string file = OS::GetStableFilesDirectory() + "/DesktopStore.json";
  Files::Replace(file + ".copy", R"([{"sku": "gems", "purchaseToken": "T", "developerPayload": "", "paidAt": 0}])");
  EXPECT_EQ(ListPurchases(), "gems");
  Files::MakeFolders(file);  // a folder cannot be read
  EXPECT_EQ(ListPurchases(), "gems");
}

}  // namespace qorv
