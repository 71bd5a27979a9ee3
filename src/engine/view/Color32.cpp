#include "engine/view/Color32.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(Color32) {
  QORV_FIELDS(r, g, b, a);
}

}  // namespace qorv
