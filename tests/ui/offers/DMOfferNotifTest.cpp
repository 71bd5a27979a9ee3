// Which offer the badge on the shop's button counts down.
#include "ui/offers/DMOfferNotif.h"

#include <gtest/gtest.h>

#include "store/catalog/Item.h"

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

TEST(DMOfferNotifTest, TheFirstOfEachGroupCounts) {
  const Ref<Item> first = EndingIn(2);
  const std::vector<Candidate> offers = {{first, "1", true},
                                         {EndingIn(1), "1", true},
                                         {EndingIn(0.2), "2", false},  // something of it was bought
                                         {EndingIn(0.1), "2", true},
                                         {Ending("abc"), "3", true},
                                         {Ending("9999999999999999"), "4", true},
                                         {EndingIn(-1), "5", true},
                                         {EndingIn(0.1), "", true}};
  EXPECT_EQ(Choose(offers), first);
  EXPECT_FALSE(Choose({offers.begin() + 4, offers.end()}));
}

TEST(DMOfferNotifTest, WhatCannotBeHadLeavesItsGroupToTheNext) {
  const Ref<Item> gone = EndingIn(1);
  gone->SetAvailability(Item::Availability::NotAvailable);
  const Ref<Item> next = EndingIn(3);
  EXPECT_EQ(Choose({{gone, "1", true}, {next, "1", true}}), next);
}

}  // namespace
}  // namespace qorv
