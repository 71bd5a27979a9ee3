// Tests which offer DMOfferNotif selects.
#include "ui/offers/DMOfferNotif.h"

#include <gtest/gtest.h>

#include "store/catalog/Item.h"
#include "store/offers/DMOfferGroup.h"

namespace qorv {
namespace {

using Candidate = DMOfferNotif::Candidate;

const DateTime c_now(2020, 1, 1, DateTimeKind::Utc);

Ref<Item> Ending(const std::string& a_time) {
  auto item = New<Item>();
  item->SetAvailability(Item::Availability::Available);
  item->expireTime = a_time;
  return item;
}
Ref<Item> EndingIn(double a_hours) {
  const TimeSpan age = c_now - DateTime(1970, 1, 1, DateTimeKind::Utc);
  return Ending(std::to_string(static_cast<int64_t>(age.TotalMilliseconds() + a_hours * 3600000)));
}
Ref<Item> Choose(const std::vector<Candidate>& a_candidates) {
  return DMOfferNotif::FindNextToEnd(a_candidates, c_now).offer;
}

TEST(DMOfferNotifTest, ConsidersOnlyFirstOfferOfEachGroup) {
  const Ref<Item> first = EndingIn(2);
  const Ref<DMOfferGroup> group = New<DMOfferGroup>("");
  const Ref<DMOfferGroup> bought = New<DMOfferGroup>("");
  const std::vector<Candidate> offers = {{first, group, true},
                                         {EndingIn(1), group, true},
                                         {EndingIn(0.2), bought, false},  // already bought
                                         {EndingIn(0.1), bought, true},
                                         {Ending("abc"), New<DMOfferGroup>(""), true},
                                         {Ending("9999999999999999"), New<DMOfferGroup>(""), true},
                                         {EndingIn(-1), New<DMOfferGroup>(""), true}};
  EXPECT_EQ(Choose(offers), first);
  EXPECT_FALSE(Choose({offers.begin() + 4, offers.end()}));
}

TEST(DMOfferNotifTest, TreatsGroupsWithoutIdSeparately) {
  const Ref<Item> next = EndingIn(1);
  EXPECT_EQ(Choose({{EndingIn(2), New<DMOfferGroup>(""), true}, {next, New<DMOfferGroup>(""), true}}), next);
}

TEST(DMOfferNotifTest, SkipsUnavailableOffersOfGroup) {
  const Ref<Item> gone = EndingIn(1);
  gone->SetAvailability(Item::Availability::NotAvailable);
  const Ref<Item> next = EndingIn(3);
  const Ref<DMOfferGroup> group = New<DMOfferGroup>("");
  EXPECT_EQ(Choose({{gone, group, true}, {next, group, true}}), next);
}

}  // namespace
}  // namespace qorv
