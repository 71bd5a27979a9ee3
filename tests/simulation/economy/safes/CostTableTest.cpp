/*
 * Checks the prices that come from cost tables, split payments and shop slots. The first two tests
 * fill a manifest by hand and call OnPostLoad before they ask for costs. The objects that ask are
 * not given the manager, so it has to exist while they are used.
 */
#include <gtest/gtest.h>

#include "simulation/economy/safes/CostTableData.h"
#include "simulation/economy/safes/PayThroughManager.h"
#include "simulation/economy/safes/PvpBandShopManager.h"
#include "simulation/world/events/QorvEventInstanceIdentifier.h"

namespace qorv {
namespace {

using enum Enums::RTYPE;

Ref<CostTableTemplate> Table(int32_t a_id, std::vector<int32_t> a_costs) {
  const auto table = New<CostTableTemplate>();
  table->m_templateID = a_id;
  table->m_costValues = std::move(a_costs);
  return table;
}

TEST(CostTable, EventsReplaceTables) {
  const auto manager = New<CostTableManager>();
  manager->Manifest = New<CostTableManager::CostTableManifest>();
  manager->Manifest->m_costTableTemplates = {Table(100, {5, 10, 20}), Table(200, {50})};
  manager->Manifest->OnPostLoad();
  CostTableData prices;
  EXPECT_EQ(prices.GetCostTableAddress({100, 2}).Cost(), 20);
  // An index past the end takes the last cost, here 20, and an unknown table costs -1.
  EXPECT_EQ(CostTableAddress(100, 9).Cost(), 20);
  EXPECT_EQ(CostTableAddress(300, 0).Cost(), -1);
  const auto event = [](int32_t a_id) { return New<QorvEventInstanceIdentifier>(a_id, std::nullopt); };
  prices.RegisterCostTableOverride(event(1), 100, 300);  // table 300 does not exist
  prices.RegisterCostTableOverride(event(2), 100, 200);
  // The override to the missing table 300 is passed over. Index 2 then exceeds the single entry of
  // table 200, which gives 50.
  EXPECT_EQ(prices.GetCostTableAddress({100, 2}).Cost(), 50);
}

TEST(CostTable, ValidatesSplitPaymentOfServer) {
  const auto manager = New<PayThroughManager>();
  manager->Manifest = New<PayThroughManager::PayThroughManifest>();
  const auto rule = New<PayThroughTemplate>();
  rule->m_secondaryResourceType = TP;
  rule->m_costModifier = FixedValue(0.25f);
  manager->Manifest->PayThroughTemplates = {rule};
  manager->Manifest->OnPostLoad();
  // 10 x 0.25 = 2.5 loses its fraction. 3 x 0.25 = 0.75 becomes 0, or 1 if true is passed.
  EXPECT_EQ(rule->GetResourceCost(10, false), 2);
  EXPECT_EQ(rule->GetResourceCost(3, false), 0);
  EXPECT_EQ(rule->GetResourceCost(3, true), 1);
  EXPECT_EQ(rule->GetResourceCost(1000000, false), 250000);  // exceeds the range of FixedValue

  CostTableMessage asked;
  CostTableResponse charged;
  asked.PrimaryAmount = charged.PrimaryAmount = 30;
  asked.SecondaryAmount = charged.SecondaryAmount = 5;
  // 30 of the 50 are covered by the primary amount, and the other 20 x 0.25 must equal the
  // secondary 5. With 4 the response is refused although it matches the request.
  EXPECT_TRUE(charged.IsValidResponse(asked, 50, false));
  asked.SecondaryAmount = charged.SecondaryAmount = 4;
  EXPECT_FALSE(charged.IsValidResponse(asked, 50, false));
}

TEST(PvpBandShop, PriceIncreasesWithEachPurchase) {
  PvpBandShopSettings shop;
  const auto slot = New<PvpBandShopSettings::TokenSlotProperties>();
  slot->StartPrice = 10;
  slot->ScalePrice = 5;
  slot->NewTokenWeightModifier = FixedValue(1.5f);
  shop.SlotProperties = {slot};
  EXPECT_EQ(shop.GetSlotPrice(0, 1), 15);
  // Three purchases from count 1 on cost 15 + 20 + 25.
  EXPECT_EQ(shop.GetCumulativeCost(0, 1, 3), 60);
  EXPECT_EQ(shop.GetCumulativeCost(0, 1, 1), 15);
  EXPECT_EQ(shop.GetCumulativeCost(0, 1, 0), 0);
  EXPECT_EQ(shop.GetNewTokenModifiedWeight(0, 5), 7);
}

}  // namespace
}  // namespace qorv
