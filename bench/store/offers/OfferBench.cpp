// Measures grouping the offers of a large catalog, finding the next one to show, and opening their screens.
#include <benchmark/benchmark.h>

#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "tests/store/offers/TestOffers.h"
#include "ui/base/MainUICanvas.h"
#include "ui/offers/DMOfferUIAlaCarte.h"
#include "ui/offers/DMOfferUISingle.h"
#include "ui/offers/DMOfferViewBaseAlaCarte.h"

namespace qorv {
namespace {

struct BenchClock {
  TestClock clock;
};
// Base classes are constructed in the order of this list. The clock sits in a base of its own so
// that it exists before ScreenGame starts, and it is destroyed after the game.
struct BenchGame : BenchClock, ScreenGame {
  explicit BenchGame(const char* a_player) : ScreenGame("content", a_player) {}
};

struct BenchOffers : OffersIn<BenchGame> {
  void TestBody() override {}

  // The tags and products are inserted as they are, so callers pass valid JSON fragments with
  // their own quotes and commas. An empty string gives an empty array.
  std::string Item(const std::string& a_sku, const std::string& a_tags, const std::string& a_products) const {
    return R"({"sku": ")" + a_sku + R"(", "title": ")" + a_sku + R"(", "currency": "premium", "publicRelId": "r",)" +
           R"("offer": true, "expireTime": ")" + end + R"(", "sale": 5, "tags": [)" + a_tags + R"(], "products": [)" +
           a_products + "]}";
  }
  void Show(const std::string& a_sku) {
    Manager().CreateAndDisplayOffer(*Catalog::Get().GetItem(a_sku), [] {}, false, true);
  }
  // Searches below the owner of the main canvas. Callers test the result for null, which tells
  // them that the screen is not open.
  template <class Screen>
  Screen* Find() const {
    return game.Canvas().Owner().GetInChildren<Screen>();
  }

  // Computed once when the object is created, so all offers built by the same object carry the
  // same expiry text.
  const std::string end = In(1);
};

// Returns 1000 offers in groups of ten.
std::string ThousandOffers(const BenchOffers& a_offers) {
  std::string bundles;
  for (int i = 0; i < 1000; ++i) {
    // The integer division forms the groups: offers 0 to 9 get groupid-0, 10 to 19 get groupid-1,
    // and 990 to 999 get groupid-99.
    bundles += (i > 0 ? "," : "") + a_offers.Item("i" + std::to_string(i), "\"groupid-" + std::to_string(i / 10) + "\"",
                                                  R"({"itemId": "Safe11", "price": 1, "quantity": 1})");
  }
  return bundles;
}

void Group1000Offers(benchmark::State& a_state) {
  BenchOffers offers;
  offers.Open(ThousandOffers(offers));
  // The catalog and the manager are kept between passes, and no frame is stepped, so work that is
  // left to later frames is not included.
  for (auto _ : a_state) offers.Manager().CheckAndShowDMOffers();
}
BENCHMARK(Group1000Offers)->Unit(benchmark::kMillisecond);

// A frame while a hundred groups of offers wait to be shown. DMOfferManager checks for them once per second.
void FrameWithPendingOffers(benchmark::State& a_state) {
  BenchOffers offers;
  offers.Open(ThousandOffers(offers));
  offers.Manager().CheckAndShowDMOffers();
  // Each step advances the game by a whole second, so that the check that comes once per second is
  // due in the measured frames.
  for (auto _ : a_state) FrameLoop::Step(1);
}
BENCHMARK(FrameWithPendingOffers)->Unit(benchmark::kMillisecond);

// Up to the first frame in which the offer is visible.
void OpenOfferOfTenProducts(benchmark::State& a_state) {
  BenchOffers offers;
  std::string products;
  for (const char* item : {"FounderSafe", "KiteSafe", "TokenSafe", "ChestSafe", "ChestGoldSafe", "Safe11", "Safe22",
                           "QV-QS-BASIC-1", "QV-QS-BASIC-2", "ChestCrystals"}) {
    products +=
        std::string(products.empty() ? "" : ",") + R"({"itemId": ")" + item + R"(", "price": 1, "quantity": 1})";
  }
  offers.Open(offers.Item("a", R"("groupid-a")", products));
  offers.Manager().CheckAndShowDMOffers();
  for (auto _ : a_state) {
    offers.Show("a");
    FrameLoop::Step(1.0F / 30);
    // Closing the screen and the frame after it are not timed. They are needed so that the next
    // pass opens the offer anew instead of finding it on the screen.
    a_state.PauseTiming();
    auto* screen = offers.Find<DMOfferUISingle>();
    if (!screen) a_state.SkipWithError("The offer did not open.");
    // SkipWithError marks the run as failed but does not leave the loop body, so the pointer has
    // to be tested again.
    if (screen) screen->ForceCloseUI();
    FrameLoop::Step(1.0F / 30);
    a_state.ResumeTiming();
  }
}
BENCHMARK(OpenOfferOfTenProducts)->Unit(benchmark::kMillisecond);

// Switches an open offer screen to another combination of its group, again and again, without
// stepping a frame.
void SelectExtraOfOffer(benchmark::State& a_state) {
  BenchOffers offers;
  // Both combinations share groupid-G, so they form one group, and differ in their last tag and in
  // the quantity. For example, combo("AB", 1500) has the tag combination-AB and 1500 of the second
  // product.
  const auto combo = [&](const std::string& a_code, int a_gold) {
    return offers.Item(a_code, R"("groupid-G", "grouptype-AlaCarte", "combination-)" + a_code + "\"",
                       R"({"itemId": "FounderSafe", "price": 1, "quantity": 1},)"
                       R"({"itemId": "QV-QS-BASIC-1", "price": 1, "quantity": )" +
                           std::to_string(a_gold) + "}");
  };
  offers.Open(combo("A", 1000) + "," + combo("AB", 1500));
  offers.Manager().CheckAndShowDMOffers();
  offers.Show("A");
  FrameLoop::Step(1.0F / 30);
  auto* screen = offers.Find<DMOfferUIAlaCarte>();
  if (!screen) return a_state.SkipWithError("The offer did not open.");
  // Created once before the loop, so that a pass measures only how the view is filled.
  const auto bundle = New<QorvCatalogStoreItem>(Ref<qorv::Item>(Catalog::Get().GetItem("AB")), false);
  for (auto _ : a_state) screen->BaseOfferView()->Init(bundle, *screen);
}
BENCHMARK(SelectExtraOfOffer)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
