#include "foundation/time/EpochTimeConversion_Extension.h"

#include "foundation/text/Numbers.h"

namespace qorv {

DateTime EpochTimeConversion_Extension::TryParseUTC(std::string_view a_text) {
  double milliseconds = 0;
  TryParse(a_text, milliseconds);
  return TryParseUTC(milliseconds);
}

}  // namespace qorv
