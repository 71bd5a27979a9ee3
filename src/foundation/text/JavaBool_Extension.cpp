/*
 * Compares text with "true", ignoring case; "1" therefore gives false.
 */
#include "foundation/text/JavaBool_Extension.h"

#include "foundation/text/Letters.h"

namespace qorv {

bool JavaBool_Extension::TryParseJavaBool(std::string_view a_text) {
  return EqualsIgnoreCase(a_text, "true");
}

}  // namespace qorv
