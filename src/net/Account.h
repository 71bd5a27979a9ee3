// Whose account it is: who is signed in, and whose town the game shows. Between the two may lie a choice of the player,
// or a town that is still on its way.
//
// Answers that come once another account has signed in count as none already: QVServiceClient takes care of that.
// Whoever waits for something else keeps the number, and asks when it is there:
//
//   [account = Account::Number()] { if (Account::HasChangedSince(account)) return; ... }
#pragma once

#include <cstdint>

#include "foundation/events/Event.h"

namespace qorv {

class Account {
 public:
  enum class Town {
    Own,         // that of whoever is signed in
    OfNobody,    // who plays here is about to sign in once more
    OfAnother,   // that of whoever is signed in is on its way
    ToBeChosen,  // the player is being asked which one he wants, or goes back to that of before
  };
  static Town ShownTown();
  // The game must not change the account with what is done in that town.
  static bool ShowsTownOfAnother() { return ShownTown() == Town::OfAnother || ShownTown() == Town::ToBeChosen; }
  // Nothing is between the player and his town.
  static bool IsSettled() { return !IsLeaving && ShownTown() == Town::Own; }

  // When another account comes to play, not at the start. Whoever keeps something that belongs to one forgets it at the
  // first, and begins anew at the second, when the new player and its town are there. They may hear of it in any order.
  static Event<> OnGoes;
  static Event<> OnCame;

  // Grows with each account that signs in; 0 before the first one. Who signs in once more keeps his number.
  static int32_t Number();
  // What nobody has asked for is for the first who signs in.
  static bool HasChangedSince(int32_t a_number) { return a_number != 0 && a_number != Number(); }

  static inline bool IsLeaving = false;     // from its last words until the next one has signed in
  static inline bool IsToBeChosen = false;  // as long as the player has not decided between two towns
};

}  // namespace qorv
