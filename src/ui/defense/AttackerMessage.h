// The message of an attacker: one of the predefined messages, or the attacker's own text. Displayed in the defence log
// and in the newspaper.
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
  // The attacker's rating as displayed on screens, which includes the rank.
  static int32_t ShownRating(const BattleRecordPvP& a_record);

  // a_label must be localised and have the argument "TEXT".
  void ShowOn(const Ref<Label>& a_label) const;
  bool IsEmpty() const { return !caption && text.empty(); }

  Ref<LocalizationText> caption;  // a predefined message; null if there is only text
  std::string text;
  bool isPreGenerated = false;
};

}  // namespace qorv
