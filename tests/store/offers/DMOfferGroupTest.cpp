#include "store/offers/DMOfferGroup.h"

#include <gmock/gmock.h>

#include <set>

#include "driver/TestClock.h"
#include "foundation/math/Chance.h"
#include "store/catalog/Item.h"
#include "store/offers/DMOfferManager.h"

namespace qorv {
namespace {

Ref<Item> Offer(const std::string& a_sku, std::vector<std::string> a_tags, const std::string& a_end = "") {
  auto item = New<Item>();
  item->sku = a_sku;
  item->tags = std::move(a_tags);
  item->expireTime = a_end;
  return item;
}

TEST(DMOfferGroupTest, ReadsSettingsFromTags) {
  using Type = DMOfferGroup::GroupType;
  const std::pair<const char*, Type> types[] = {
      {"grouptype-multiple", Type::Multiple}, {"grouptype-2", Type::Multiple}, {"grouptype-", Type::Single},
      {"grouptype-none", Type::Single},       {"other", Type::Single},         {"grouptype-0", Type::Invalid}};
  for (const auto& [tag, type] : types) EXPECT_EQ(DMOfferGroup::GetGroupType(*Offer("a", {tag})), type) << tag;

  const Ref<Item> item = Offer("a", {"groupid-a-groupid-b", "groupid-c", "weight-x", "uitag-", "combination-AB"});
  EXPECT_EQ(DMOfferGroup::GetGroupID(*item), "a-b");
  EXPECT_EQ(DMOfferGroup::GetWeight(*item), 0);
  EXPECT_EQ(DMOfferGroup::GetUITID(*item), 0);
  EXPECT_EQ(DMOfferGroup::GetCombo(*item), "AB");
  EXPECT_FALSE(DMOfferGroup::GetUIStickerKey(*item));
  EXPECT_EQ(DMOfferGroup::GetWeight(*Offer("a", {})), 1);
}

TEST(DMOfferGroupTest, KeepsOneOfferPerSkuAndFindsEarliestExpiration) {
  const TestClock clock;
  const auto inHours = [](int a_hours) {
    return std::to_string(Clock::Utc().ToUnixMilliseconds() + a_hours * 3600000);
  };
  DMOfferGroup group("");
  const Ref<Item> late = Offer("a", {}, inHours(9)), early = Offer("b", {"uitag-7"}, inHours(2));
  for (const Ref<Item>& item : {Offer("a", {}, inHours(1)), early, late}) group.AddDMOffer(item);
  EXPECT_THAT(group.DMOffers(), testing::ElementsAre(early, late));
  EXPECT_EQ(group.GetLowestExpireTime(), early.Get());
  EXPECT_FLOAT_EQ(group.GetLowestTimeRemaining(), 7200);
  EXPECT_EQ(group.GetUIPrefabTID(), 7);

  EXPECT_EQ(DMOfferManager::CalculateTimeRemaining(""), 0);
  EXPECT_LT(DMOfferManager::CalculateTimeRemaining("soon"), 0);
  EXPECT_GT(DMOfferManager::CalculateTimeRemaining("9999999999999999999"), 0);  // later than any valid date
}

TEST(DMOfferGroupTest, PicksRandomOfferByWeight) {
  Chance::Seed(1);
  DMOfferGroup group("");
  for (const char* weight : {"weight-1", "weight-0", "weight-3"}) {
    group.AddDMOffer(Offer(weight, {weight, "grouptype-Random"}));
  }
  std::map<std::string, int> drawn;
  for (int i = 0; i < 400; ++i) ++drawn[group.PickRandomOffer()->sku];
  EXPECT_EQ(drawn.size(), 2U);
  EXPECT_NEAR(drawn["weight-1"], 100, 30);

  DMOfferGroup worthless("");
  worthless.AddDMOffer(Offer("a", {"weight-0", "grouptype-Random"}));
  EXPECT_FALSE(worthless.PickRandomOffer());
  DMOfferGroup single("");
  single.AddDMOffer(Offer("a", {}));
  EXPECT_FALSE(single.PickRandomOffer());
}

}  // namespace
}  // namespace qorv
