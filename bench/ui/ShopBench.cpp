// Measures an open shop with nine shelves and 200 cards: an idle frame, and refilling a shelf in which one item has
// changed.
#include <benchmark/benchmark.h>

#include "driver/screens/ScreenGame.h"
#include "engine/frame/FrameLoop.h"
#include "platform/pools/GameObjectPool.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "store/shop/shelves/QorvStoreCategory.h"
#include "ui/base/MainUICanvas.h"
#include "ui/shop/QorvShopCategory.h"

namespace qorv {
namespace {

// Packs differ only in their cost, which is also the sale price. Two packs with different costs
// therefore stand for an item that has changed.
Ref<Item> Pack(int32_t a_cost) {
  const auto item = New<Item>();
  item->sku = "pack";
  item->title = "Sack";
  item->cost = item->sale = a_cost;
  item->currency = TenderType::Basic;
  item->currencyType = "QV-QS-BASIC-1";
  item->products = {{7, "QV-QS-BASIC-2", 1}};
  item->SetAvailability(Item::Availability::Available);
  return item;
}

// A category whose content is the public list `goods`, which a benchmark can change directly.
// GetStoreItems reads the list anew and wraps each item in a new object, so a replaced item
// appears at the next call, while the wrappers differ every time even if no item has changed.
struct Goods final : QorvStoreCategory {
  std::vector<Ref<Item>> goods;
  void GetStoreItems(std::vector<Ref<QorvStoreItem>>& a_fill) override {
    // The caller's vector may still hold the items of an earlier call, which would otherwise
    // appear twice.
    a_fill.clear();
    for (const Ref<Item>& item : goods) a_fill.push_back(New<QorvCatalogStoreItem>(item, false));
  }
  std::string name() const override { return "Gold"; }
  std::string displayName() const override { return "Gold"; }
  bool IsTimed() const override { return false; }
  TimeSpan TimeRemaining() const override { return {}; }
  bool RequiresRefresh() override { return false; }
  bool IsRefreshing() const override { return false; }
  bool AlwaysDisplay() const override { return false; }
};

// Fills nine shelves that all benchmarks here share. `game` must stay the first member: it is
// created before the constructor body needs the canvas and destroyed after everything else.
struct FullShop {
  ScreenGame game{"content", "Trained"};
  std::vector<Ref<Goods>> goods;
  std::vector<QorvShopCategory*> shelves;

  FullShop() {
    for (int i = 0; i < 9; ++i) {
      goods.push_back(New<Goods>());
      // Two shelves with 23 items and seven with 22 make 46 + 154 = 200 cards. The costs on each
      // shelf start at 1.
      for (int item = 0; item < (i < 2 ? 23 : 22); ++item) goods[i]->goods.push_back(Pack(item + 1));
      shelves.push_back(GameObjectPool::GetFromPool<QorvShopCategory>(7031011));
      shelves[i]->Owner().SetParent(&MainUICanvas::Instance()->Owner(), Keep::Local);
      shelves[i]->Owner().SetActive(true);
      // Passes a plain pointer. The Ref in `goods` keeps the category alive while the shelf
      // exists.
      shelves[i]->LoadCategory(goods[i].Get());
    }
    for (int i = 0; i < 30; ++i) FrameLoop::Step(1 / 30.0f);
  }
  // The body of a destructor runs before the members are destroyed, so the shelves go while the
  // game and their categories still exist.
  ~FullShop() {
    for (QorvShopCategory* shelf : shelves) DestroyNow(&shelf->Owner());
  }
};

void FrameWithOpenShop(benchmark::State& a_state) {
  FullShop shop;
  for (auto _ : a_state) FrameLoop::Step(1 / 30.0f);
}
BENCHMARK(FrameWithOpenShop)->Unit(benchmark::kMicrosecond);

void RefreshShelfWithOneNewItem(benchmark::State& a_state) {
  FullShop shop;
  // The first replacement costs 101, more than any original item on the shelf, and each further
  // one costs one more. The item therefore really changes in every iteration.
  int32_t price = 100;
  for (auto _ : a_state) {
    shop.goods[0]->goods[5] = Pack(++price);
    shop.shelves[0]->RefreshStoreItems();
  }
}
BENCHMARK(RefreshShelfWithOneNewItem)->Unit(benchmark::kMicrosecond);

void RefillShopShelf(benchmark::State& a_state) {
  FullShop shop;
  // The goods stay the same here, so this is the cost of a complete Refresh of a shelf with 23
  // unchanged items.
  for (auto _ : a_state) shop.shelves[0]->Refresh();
}
BENCHMARK(RefillShopShelf)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qorv
