#include "tutorial/TutorialSequence.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TutorialSequence) {
  QORV_FIELDS(m_id, m_predecessor, m_markAsComplete);
}

}  // namespace qorv
