#include "engine/content/FileForm.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(FileForm) {
  type.Namespace("Engine");
}

}  // namespace qorv
