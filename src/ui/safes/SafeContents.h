// What a safe may hold, as screens tell it before it is opened: the sums over its loot tables, and the lines that show
// them. The slots of the locksmith and the popups of shop and map share it.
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

  // Beside what the amounts give of each.
  int32_t gold = 0;
  int32_t tp = 0;
  int32_t dust = 0;
  int32_t total = 0;  // tokens and artifacts
  // Of them at least.
  int32_t rare = 0;
  int32_t epic = 0;
  int32_t legendary = 0;

  // What a safe gives at the player's rank, or at any when it says so itself; may be none.
  static LootAmountsTemplate* AmountsOf(const SafeTemplate& a_safe);
  // Of a safe that gives always as much of one resource, and nothing else; 0 for others.
  static int32_t FixedAmount(const SafeTemplate& a_safe);
  // Whether artifacts of the day of the week are in it.
  static bool ContainsDOTWCrystals(const SafeTemplate& a_safe, const LootAmountsTemplate& a_amounts);

  // Lines of a list, each with its caption: hidden where there is nothing to tell.
  static void ShowRange(const Ref<LocalizedText>& a_text, const LootAmountsTemplate& a_amounts, Enums::RTYPE a_type,
                        int32_t a_extra);
  static void ShowCount(const Ref<LocalizedText>& a_text, int32_t a_value, bool a_isAllowed = true);
  // The word beside the number of tokens, or of a meteor's crystals.
  static void ShowUnit(const Ref<LocalizedText>& a_text, bool a_isMeteor, int32_t a_total);
  static bool IsLineShown(const Ref<LocalizedText>& a_text);
};

}  // namespace qorv
