/*
 * Describes the id list as a field and hands it to PrefillHelper, which skips null ids; the count
 * of 1 is a total per pool.
 */
#include "platform/pools/PrecacheBehaviour.h"

#include "foundation/types/Describe.h"
#include "platform/pools/PrefillHelper.h"

namespace qorv {

QORV_DESCRIBE(PrecacheBehaviour) {
  QORV_FIELDS(m_precacheTIDs);
}

void PrecacheBehaviour::OnPrecache(bool /*a_async*/) {
  PrefillHelper::CacheAndPrefill(m_precacheTIDs, 1);
}

}  // namespace qorv
