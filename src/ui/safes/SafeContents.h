// Calculates what a safe may contain and shows it line by line, before the safe is opened.
#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "foundation/types/Enums.h"

namespace qorv {

class LocalizedText;
class LootAmountsTemplate;
class SafeTemplate;

struct SafeContents {
  SafeContents(const SafeTemplate& a_safe, const LootAmountsTemplate& a_amounts);

  // In addition to the amounts in a_amounts.
  int32_t gold = 0;
  int32_t tp = 0;
  int32_t dust = 0;
  int32_t total = 0;  // tokens and artifacts, including those in a_amounts
  // Guaranteed minimum per rarity.
  int32_t rare = 0;
  int32_t epic = 0;
  int32_t legendary = 0;

  // Returns the amounts that the safe defines itself, otherwise those for the player's rank. May return null.
  static LootAmountsTemplate* AmountsOf(const SafeTemplate& a_safe);
  // Returns the amount if the safe always gives the same amount of one resource and nothing else, otherwise 0.
  static int32_t FixedAmount(const SafeTemplate& a_safe);
  // Whether the safe may contain the artifacts of the current day of the week (DOTW).
  static bool ContainsDOTWCrystals(const SafeTemplate& a_safe, const LootAmountsTemplate& a_amounts);

  // Each shows one line of a list. The parent of a_text, which also holds the caption, is hidden if there is no amount.
  static void ShowRange(const Ref<LocalizedText>& a_text, const LootAmountsTemplate& a_amounts, Enums::RTYPE a_type,
                        int32_t a_extra);
  static void ShowCount(const Ref<LocalizedText>& a_text, int32_t a_value, bool a_isAllowed = true);
  // Shows the word after the number, such as "tokens" or "artifacts".
  static void ShowUnit(const Ref<LocalizedText>& a_text, bool a_isMeteor, int32_t a_total);
  static bool IsLineShown(const Ref<LocalizedText>& a_text);
};

}  // namespace qorv
