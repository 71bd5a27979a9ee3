// Another account than before has signed in, which has a town of its own: the game loads that, once the player has
// agreed, or goes back to the account before.
#pragma once

#include "foundation/Ref.h"

namespace qorv {

class LocalizationText;
class TownData;

class AccountTakeover {
 public:
  struct Texts {
    Ref<LocalizationText> loginFailure;
    Ref<LocalizationText> newIsEmpty;
    Ref<LocalizationText> newIsValid;
    Ref<LocalizationText> bothAreValid;
  };
  static void Begin(const Texts& a_texts);
  static void Confirm();
  static void GoBack();

  static inline bool IsAgreed = false;  // the next one is not asked about

 private:
  static void Ask(const Texts& a_texts);
  static void Choose(const Texts& a_texts, const TownData* a_town);
  static void ShowLoginFailure(const Texts& a_texts);
};

}  // namespace qorv
