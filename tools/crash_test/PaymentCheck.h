// Checks whether the goods of an action match its payment, however it was interrupted.
#pragma once

#include <cstdint>
#include <string>

#include "tools/crash_test/Balances.h"
#include "tools/crash_test/PlayerAction.h"

namespace qorv {

struct PaymentCheck {
  int64_t done = 0;  // how many times the action has taken effect
  bool isCorrect = false;

  struct Counts {  // copied from the client's SharedState
    int sold = 0;
    int requested = 0;
    int confirmed = 0;
  };
  PaymentCheck(PlayerAction a_action, const Balances& a_change, const Counts& a_counts);

 private:
  static bool IsPriceOfTokens(int64_t a_price, int64_t a_tokens);
  void Check(PlayerAction a_action, const Balances& a_change, const Counts& a_counts);
};

}  // namespace qorv
