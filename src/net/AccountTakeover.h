// Handles a login with a different account, which may have its own town. Asks the player which town to keep, then loads
// the new town or returns to the previous account.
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
  static void RequestNewTown(const Texts& a_texts);  // asks the player which town to keep
  static void Confirm();
  static void GoBack();

  // Accept the next account without asking the player. After GoBack, this only applies to his previous account.
  static inline bool IsAgreed = false;

 private:
  static void Choose(const Texts& a_texts, const TownData* a_town);
  static void ShowLoginFailure(const Texts& a_texts);
  static void LoadTown(bool a_forceNew, bool a_forceTransition);
};

}  // namespace qorv
