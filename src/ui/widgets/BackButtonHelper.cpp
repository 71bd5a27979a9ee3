/*
 * Only describes the type; its behaviour comes entirely from QorvBaseUI.
 */
#include "ui/widgets/BackButtonHelper.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(BackButtonHelper) {}

}  // namespace qorv
