#include "tools/crash_test/PaymentCheck.h"

#include <algorithm>

namespace qorv {

PaymentCheck::PaymentCheck(PlayerAction a_action, const Balances& a_change, const Counts& a_counts) {
  Check(a_action, a_change, a_counts);
  // Token requests may receive several donations, and one tap collects all gifts.
  if (done > a_counts.requested && a_action != PlayerAction::Request && a_action != PlayerAction::Gift)
    isCorrect = false;
  // The client reports all other actions as complete before the server has processed them.
  if (a_action == PlayerAction::Donate && a_counts.confirmed > done) isCorrect = false;
}

// Returns true if the price is possible for this many tokens. Each token costs more than the previous one of its slot.
bool PaymentCheck::IsPriceOfTokens(int64_t a_price, int64_t a_tokens) {
  constexpr struct {
    int64_t first, step;
  } c_slots[] = {{10, 5}, {40, 20}, {400, 200}};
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

void PaymentCheck::Check(PlayerAction a_action, const Balances& a_change, const Counts& a_counts) {
  const auto is = [&](Balances a_expected) {
    a_expected.goods = a_change.goods;
    a_expected.sales = a_change.sales;
    return a_change.ToText() == a_expected.ToText();
  };
  const int64_t money = a_change.gold + a_change.tp + a_change.dust;
  switch (a_action) {
    case PlayerAction::Money:
      done = a_counts.sold;
      isCorrect = is({.tp = 100 * done});
      break;
    case PlayerAction::Gold:
      done = a_change.gold / 500;
      isCorrect = is({.tp = -20 * done, .gold = 500 * done});
      break;
    case PlayerAction::Dust:
      done = a_change.dust / 50;
      isCorrect = is({.tp = -25 * done, .dust = 50 * done});
      break;
    case PlayerAction::Safe:  // may contain anything
      done = a_change.sales;
      isCorrect = a_change.goods == done && a_change.tp >= -15 * done && (done > 0 || is({}));
      break;
    case PlayerAction::Bundle:
      done = a_change.sales;
      isCorrect = is({.tp = -70 * done, .gold = 1000 * done, .stored = 2 * done});
      break;
    case PlayerAction::Tokens:
      done = a_change.tokens;
      isCorrect = is({.gold = a_change.gold, .tokens = done}) &&
                  (done == 0 ? a_change.gold == 0 : IsPriceOfTokens(-a_change.gold, done));
      break;
    case PlayerAction::Crystal: {  // paid with a single currency
      done = a_change.crystals;
      const int kinds = (a_change.gold < 0) + (a_change.tp < 0) + (a_change.dust < 0);
      isCorrect = done == 0 ? is({}) : kinds == 1 && money < 0;
      break;
    }
    case PlayerAction::Meteor:  // contains crystals, tokens or money
      done = money != 0 || a_change.crystals > 0 ? 1 : 0;
      isCorrect =
          done == 0 ? is({}) : a_change.crystals > 0 || a_change.tokens != 0 || a_change.gold > 0 || a_change.dust > 0;
      break;
    case PlayerAction::Mail:
      done = -a_change.mails;
      isCorrect = is({.gold = 50 * done, .mails = -done});
      break;
    case PlayerAction::Gift:
      done = -a_change.gifts;
      isCorrect = is({.gold = 10 * done, .gifts = -done});
      break;
    case PlayerAction::Request:
      done = a_change.tokens;
      isCorrect = is({.tokens = a_change.given, .given = a_change.given});
      break;
    case PlayerAction::Donate:  // donations are rewarded with gold
      done = -a_change.tokens;
      isCorrect = done >= 0 && a_change.given == done && a_change.gold >= 0 && (done == 0) == (a_change.gold == 0);
      break;
    case PlayerAction::Idle:
      isCorrect = is({});
  }
}

}  // namespace qorv
