// A value that has a file of its own: a curve (`.curve`) or a colour gradient (`.gradient`). Fields of such a type copy
// it when they name the file: "m_fadeCurve": "@Curves/Fade".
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
