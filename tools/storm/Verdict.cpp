#include "Verdict.h"

#include <algorithm>

namespace qorv {

Verdict::Verdict(Deed a_deed, const Books& a_change, const Counts& a_counts) {
  Weigh(a_deed, a_change, a_counts);
  // Token requests may receive several donations, and one tap collects all gifts.
  if (done > a_counts.pressed && a_deed != Deed::Ask && a_deed != Deed::Gift) isRight = false;
  // The client reports all other actions as complete before the server has processed them.
  if (a_deed == Deed::Give && a_counts.told > done) isRight = false;
}

// Returns true if the price is possible for this many tokens. Each token costs more than the previous one of its slot.
bool Verdict::IsPriceOfTokens(int64_t a_price, int64_t a_tokens) {
  constexpr struct { int64_t first, step; } c_slots[] = {{10, 5}, {40, 20}, {400, 200}};
  constexpr int64_t c_mostInADay = 20;
  for (const auto& slot : c_slots) {
    for (int64_t had = 0; had < c_mostInADay; ++had) {
      int64_t price = 0;
      for (int64_t i = had; i < had + a_tokens; ++i) price += slot.first + slot.step * i;
      if (price == a_price) return true;
    }
  }
  return false;
}

void Verdict::Weigh(Deed a_deed, const Books& a_change, const Counts& a_counts) {
  const auto is = [&](Books a_expected) {
    a_expected.goods = a_change.goods;
    a_expected.sales = a_change.sales;
    return a_change.ToText() == a_expected.ToText();
  };
  const int64_t money = a_change.gold + a_change.tp + a_change.dust;
  switch (a_deed) {
    case Deed::Money:
      done = a_counts.sold;
      isRight = is({.tp = 100 * done});
      break;
    case Deed::Gold:
      done = a_change.gold / 500;
      isRight = is({.tp = -20 * done, .gold = 500 * done});
      break;
    case Deed::Dust:
      done = a_change.dust / 50;
      isRight = is({.tp = -25 * done, .dust = 50 * done});
      break;
    case Deed::Safe:  // may contain anything
      done = a_change.sales;
      isRight = a_change.goods == done && a_change.tp >= -15 * done && (done > 0 || is({}));
      break;
    case Deed::Bundle:
      done = a_change.sales;
      isRight = is({.tp = -70 * done, .gold = 1000 * done, .stored = 2 * done});
      break;
    case Deed::Tokens:
      done = a_change.tokens;
      isRight = is({.gold = a_change.gold, .tokens = done}) &&
                (done == 0 ? a_change.gold == 0 : IsPriceOfTokens(-a_change.gold, done));
      break;
    case Deed::Crystal: {  // paid with a single currency
      done = a_change.crystals;
      const int kinds = (a_change.gold < 0) + (a_change.tp < 0) + (a_change.dust < 0);
      isRight = done == 0 ? is({}) : kinds == 1 && money < 0;
      break;
    }
    case Deed::Meteor:  // contains crystals, tokens or money
      done = money != 0 || a_change.crystals > 0 ? 1 : 0;
      isRight =
          done == 0 ? is({}) : a_change.crystals > 0 || a_change.tokens != 0 || a_change.gold > 0 || a_change.dust > 0;
      break;
    case Deed::Mail:
      done = -a_change.mails;
      isRight = is({.gold = 50 * done, .mails = -done});
      break;
    case Deed::Gift:
      done = -a_change.gifts;
      isRight = is({.gold = 10 * done, .gifts = -done});
      break;
    case Deed::Ask:
      done = a_change.tokens;
      isRight = is({.tokens = a_change.given, .given = a_change.given});
      break;
    case Deed::Give:  // donations are rewarded with gold
      done = -a_change.tokens;
      isRight = done >= 0 && a_change.given == done && a_change.gold >= 0 && (done == 0) == (a_change.gold == 0);
      break;
    case Deed::Idle:
      isRight = is({});
  }
}

}  // namespace qorv
