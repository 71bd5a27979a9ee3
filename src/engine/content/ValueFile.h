// A curve (`.curve`) or colour gradient (`.gradient`) in a file of its own. A field of such a type copies the value if
// it refers to the file: "m_fadeCurve": "@Curves/Fade". A `.style` file contains fields of components (TreeFile.h).
#pragma once

#include "engine/content/Asset.h"
#include "foundation/types/Value.h"

namespace qorv {

class ValueFile final : public Asset {
  QORV_TYPE(ValueFile, Asset)
 public:
  explicit ValueFile(Value a_value) : value(std::move(a_value)) {}
  const Value value;
};

}  // namespace qorv
