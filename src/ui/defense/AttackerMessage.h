// What an attacker had to say: one of the game's messages, or words of his own. The defence log and the newspaper show
// it.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

class BattleRecordPvP;
class Label;
class LocalizationText;

struct AttackerMessage {
  static AttackerMessage Of(const BattleRecordPvP& a_record);
  // With his rank, as screens show ratings.
  static int32_t ShownRating(const BattleRecordPvP& a_record);

  // The label is localised and has the argument "TEXT".
  void ShowOn(const Ref<Label>& a_label) const;
  bool IsEmpty() const { return !caption && text.empty(); }

  Ref<LocalizationText> caption;  // of the game; else his own
  std::string text;
  bool isPreGenerated = false;
};

}  // namespace qorv
