// Tells which account is signed in and whose town the game shows. The two can differ while a town is being loaded, or
// while the player chooses between two towns.
//
// Callbacks of QVServiceClient get null instead of a response if another account has signed in since the request. Other
// asynchronous code must compare the account number:
//
//   [account = Account::Number()] { if (Account::HasChangedSince(account)) return; ... }
#pragma once

#include <cstdint>

#include "foundation/events/Event.h"

namespace qorv {

class Account {
 public:
  enum class Town {
    Own,         // the signed-in player's town
    OfNobody,    // nobody is signed in at the moment; the same player is expected to sign in again
    OfAnother,   // the previous player's town; that of the signed-in player is being loaded
    ToBeChosen,  // the player chooses between two towns, or returns to the previous account
  };
  static Town ShownTown();
  // If true, nothing that happens in the town may change the signed-in account.
  static bool ShowsTownOfAnother() { return ShownTown() == Town::OfAnother || ShownTown() == Town::ToBeChosen; }
  // True if the signed-in player's own town is shown and the account is not changing.
  static bool IsSettled() { return !IsLeaving && ShownTown() == Town::Own; }

  // Raised when the game changes to another account, but not for the first account after start-up. On OnChanging,
  // listeners discard data of the previous account. OnChanged is raised when the new player and town are loaded.
  // Listeners must not depend on the order in which they are called.
  static Event<> OnChanging;
  static Event<> OnChanged;

  // Changes each time another account signs in, but not if the same account signs in again. 0 before the first login.
  static int32_t Number();
  // Returns false for 0: requests made before the first login belong to the first account that signs in.
  static bool HasChangedSince(int32_t a_number) { return a_number != 0 && a_number != Number(); }

  static inline bool IsLeaving = false;     // from the last upload for an account until the next login
  static inline bool IsToBeChosen = false;  // while the player chooses between two towns
};

}  // namespace qorv
