#include "engine/view/Color32.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(Color32) {
  type.Add("r", &Self::r);
  type.Add("g", &Self::g);
  type.Add("b", &Self::b);
  type.Add("a", &Self::a);
}

}  // namespace qorv
