// Puts localised texts on screen, on widgets that follow the player's language and on plain labels. Nothing happens for
// a widget that is missing, or shows no text.
#pragma once

#include <string>

#include "foundation/types/Value.h"

namespace qorv {

class LocalizationText;
class MadlibBlock;
class Visual;

struct MaskableGraphic_Extension {
  // Without arguments a localised widget keeps those it has.
  static void SetText(const Ref<Visual>& a_widget, LocalizationText* a_caption, MadlibBlock* a_madlibs = nullptr);
  // One argument of a localised widget. Several are set without refreshing but for the last.
  static void SetMadlibArgs(const Ref<Visual>& a_widget, const std::string& a_arg, const Value& a_value,
                            bool a_refresh);
};

}  // namespace qorv
