// Shows localised texts on widgets that implement ILocalizedText and on plain labels. Does nothing if the widget is
// null or does not show text.
#pragma once

#include <string>

#include "foundation/types/Value.h"

namespace qorv {

class LocalizationText;
class MadlibBlock;
class Visual;

struct MaskableGraphic_Extension {
  // If a_madlibs is null, a localised widget keeps its present arguments.
  static void SetText(const Ref<Visual>& a_widget, LocalizationText* a_caption, MadlibBlock* a_madlibs = nullptr);
  // Sets an argument of a localised widget. To set several, pass true for a_refresh only with the last one.
  static void SetMadlibArgs(const Ref<Visual>& a_widget, const std::string& a_arg, const Value& a_value,
                            bool a_refresh);
};

}  // namespace qorv
