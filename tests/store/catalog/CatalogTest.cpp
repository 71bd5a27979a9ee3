#include "store/catalog/Catalog.h"

#include <gmock/gmock.h>

#include <mutex>

#include "engine/device/Device.h"
#include "engine/view/Texture.h"
#include "foundation/files/Files.h"
#include "foundation/json/JsonRecords.h"
#include "foundation/time/Clock.h"
#include "platform/device/OS.h"
#include "store/catalog/ImageCache.h"
#include "tests/store/TestStore.h"
#include "tests/support/Syncs.h"

namespace qorv {
namespace {

using testing::ElementsAre;

struct CatalogTest : TestStore {
  static std::vector<std::string> Skus(const char* a_category) {
    std::vector<std::string> skus;
    for (const Ref<Item>& item : Catalog::Get().GetAllItems(a_category)) skus.push_back(item->sku);
    return skus;
  }
  static Catalog& The() { return Catalog::Get(); }
};

TEST(Prices, ParsesLocalizedPrices) {
  const std::pair<const char*, const char*> cases[] = {
      {"$4.99", "4.99"},
      {"US$ 4.99", "4.99"},
      {"4,99 €", "4.99"},
      {"1 299,00", "1299.00"},
      {"1\u2009299,00", "1299.00"},
      {"¥1,200", "1200"},
      {"12.5", "125"},
      {"1.250", "1250"},
      {",99", "99"},
      {"499", "499"},
      {"1'234'567.89", "1234567.89"},
      {"CA $4.99", "4.99"},
      {"MX $ 89.00", "89.00"},
      {"Rs. 499", "499"},
      {"1\u202F099,00 €", "1099.00"},
      {"CHF 1’099.00", "1099.00"},
      {"", "0"},
      {"free", "0"},
      {"soon, maybe", "0"},
  };
  for (const auto& [text, price] : cases) EXPECT_EQ(Item::LocalizedCostToDecimal(text).ToText(), price) << text;
}

TEST_F(CatalogTest, SortsItemsAndCategoriesByPosition) {
  Open(R"({"sku": "late", "position": 2, "currency": "basic", "banner": "new", "purchasable": 0},
          {"sku": "one", "position": 1, "currency": "premium", "banner": "best", "type": "entitlement"},
          {"sku": "two", "position": 1, "currency": "gold?"}, {"sku": "one", "title": "again"},
          {"sku": "real", "currency": "Real", "banner": "paid"})",
       R"({"name": "B", "position": 2, "skus": ["late", "gone", "two", "one"]},
          {"name": "A", "position": 1, "skus": ["real"]}, {"name": "C", "position": 3, "skus": ["late"]})");
  EXPECT_THAT(Skus("B"), ElementsAre("two", "one", "late"));
  EXPECT_THAT(Skus(""), ElementsAre("real", "one", "two", "late"));
  EXPECT_TRUE(Skus("none").empty());
  std::string categories;
  for (const Ref<ItemCategory>& category : The().GetCategories()) {
    categories += category->name + (category->containsBanner ? "!" : "");
  }
  EXPECT_EQ(categories, "AB!C");  // items for real money have no price yet when the category is checked
  EXPECT_EQ(The().GetItem("one")->type, PurchaseType::Durable);
  EXPECT_EQ(The().GetItem("two")->currency, TenderType::Unknown);
  EXPECT_EQ(The().GetItem("late")->availability(), Item::Availability::NotAvailable);
}

// Updates run one after another. The new list is saved for the next run.
TEST_F(CatalogTest, ReplacesCatalogAfterUpdate) {
  Open(R"({"sku": "old", "currency": "basic"})");
  server.Reply("getCatalog", [](const Listener::Request& a_request) {
    EXPECT_EQ(a_request.body.substr(0, 34), "cid=C1&appId=A&version=1.2&locale=");
    return Listener::Reply{.headers = "Content-Type: application/json\r\n",
                           .body = R"({"status": 0, "bundles": [{"sku": "new", "currency": "real", "cost": 7.5}]})"};
  });
  std::vector<bool> answers, areLast;
  for (int times = 0; times < 2; ++times) {
    The().UpdateFromServer("C1", [&](bool a_isGood) {
      answers.push_back(a_isGood);
      areLast.push_back(The().IsCatalogLoaded());  // IsCatalogLoaded is only true after the last update
    });
    EXPECT_FALSE(The().IsCatalogLoaded());
  }
  EXPECT_THAT(Skus(""), ElementsAre("old"));
  server.Frames([&] { return answers.size() < 2; });
  TestGameServer::Pass(1);
  EXPECT_THAT(answers, ElementsAre(true, true));
  EXPECT_THAT(areLast, ElementsAre(false, true));
  EXPECT_THAT(Skus(""), ElementsAre("new"));
  const Json kept = Json::Parse(Files::Read(OS::GetStableFilesDirectory() + "/Catalog.json"));
  EXPECT_EQ(kept["items"][0]["cost"].AsDigits(), "0.99") << kept.ToText();
  EXPECT_EQ(kept["items"][0]["currency"].AsInt(), 2);
}

// Items that cost real money cannot be bought without a connection; others can.
TEST_F(CatalogTest, UsesSavedCatalogWithoutConnection) {
  Files::Replace(OS::GetStableFilesDirectory() + "/Catalog.json",
                 R"({"categories": [{"name": "A", "title": "x", "skus": null}],
                     "items": [{"sku": "real", "currency": 2, "cost": 1.99}, {"sku": "game", "currency": 0}]})");
  server.Reply("getCatalog", "", "500 Broken");
  Store::Manager::OpenStore();
  server.Frames([] { return !Store::Manager::IsOpen(); });
  EXPECT_EQ(The().GetCategories().size(), 1U);
  EXPECT_EQ(The().GetItem("real")->availability(), Item::Availability::NotAvailable);
  EXPECT_EQ(The().GetItem("real")->cost.ToText(), "1.99");
  EXPECT_EQ(The().GetItem("game")->availability(), Item::Availability::Available);
}

// --- Images ---

struct ImageCacheTest : CatalogTest {
  int asked = 0;
  std::string since;
  std::string status = "200 OK";
  const std::string png = Texture::Make(16, 16)->ToPng();
  std::mutex lock;  // the server answers several requests at a time
  ImageCacheTest() {
    server.Reply("x.png", [this](const Listener::Request& a_request) {
      const std::lock_guard guard(lock);
      ++asked;
      since = a_request.Header("if-modified-since");
      return Listener::Reply{.status = status, .headers = "Content-Type: image/png\r\n", .body = png};
    });
  }
  Ref<Item> MakeItem(const std::string& a_sku) const {
    const auto item = New<Item>();
    item->sku = a_sku;
    item->imagePath = server.Address("x.png");
    return item;
  }
};

TEST_F(ImageCacheTest, DownloadsImageOnceUnlessItChanged) {
  const Ref<Item> item = MakeItem("one");
  std::vector<Ref<Texture>> got;
  const auto note = [&](const Ref<Texture>& a_texture) { got.push_back(a_texture); };
  item->LoadImage(nullptr);
  item->LoadImage(note);
  const uint32_t canceled = item->LoadImage(note);
  item->CancelLoadImage(canceled);
  qorv::Device::Facts();  // the first call stores an id if the machine has none
  const int syncs = SyncsOfThisThread();
  server.Frames([&] { return got.empty(); });
  EXPECT_EQ(SyncsOfThisThread(), syncs);
  ASSERT_TRUE(got[0]);
  EXPECT_EQ(got.size(), 1U);
  EXPECT_EQ(item->icon(), got[0]);
  EXPECT_EQ(asked, 1);
  EXPECT_EQ(since, "");

  status = "304 Not Modified";
  ImageCache::Clear();  // simulates a restart
  const std::string file = OS::GetStableFilesDirectory() + "/ImageCache/item_one.png";
  server.Frames([&] { return !Files::Exists(file); });
  Files::SetLastModified(file, Clock::Utc());  // the file must not be newer than the clock of this test
  MakeItem("one")->LoadImage(note);
  server.Frames([&] { return got.size() < 2; });
  ASSERT_TRUE(got[1]);
  EXPECT_EQ(got[1]->Width(), 16);
  EXPECT_TRUE(since.ends_with("GMT")) << since;
}

// One item has no URL, one has a name that is too long for a file, and one is waiting when the cache is cleared.
TEST_F(ImageCacheTest, ContinuesAfterImageErrors) {
  std::vector<bool> got;
  const auto note = [&](const Ref<Texture>& a_texture) { got.push_back(a_texture != nullptr); };
  const auto none = New<Item>();
  none->sku = "none";
  const Ref<Item> large = MakeItem(std::string(300, 'x'));
  const Ref<Item> last = MakeItem("last");
  for (const Ref<Item>& item : {Ref<Item>(none), large, last}) item->LoadImage(note);
  server.Frames([&] { return got.size() < 3; });
  EXPECT_THAT(got, ElementsAre(false, true, true));
  const Ref<Item> dropped = MakeItem("dropped");
  dropped->LoadImage(note);
  ImageCache::Clear();
  EXPECT_EQ(got.size(), 4U);
  dropped->LoadImage(note);
  server.Frames([&] { return got.size() < 5; });
  EXPECT_TRUE(got.back());
}

}  // namespace
}  // namespace qorv
