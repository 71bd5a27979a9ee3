// Checks whether the goods of an action match its payment, however it was interrupted.
#pragma once

#include <cstdint>
#include <string>

#include "Books.h"
#include "Deed.h"

namespace qorv {

struct Verdict {
  int64_t done = 0;  // how many times the action has taken effect
  bool isRight = false;

  struct Counts {  // copied from the client's Board
    int sold = 0;
    int pressed = 0;
    int told = 0;
  };
  Verdict(Deed a_deed, const Books& a_change, const Counts& a_counts);

 private:
  static bool IsPriceOfTokens(int64_t a_price, int64_t a_tokens);
  void Weigh(Deed a_deed, const Books& a_change, const Counts& a_counts);
};

}  // namespace qorv
