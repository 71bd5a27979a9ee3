#include "tutorial/TutorialSequence.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TutorialSequence) {
  type.Add("m_id", &Self::m_id);
  type.Add("m_predecessor", &Self::m_predecessor);
  type.Add("m_markAsComplete", &Self::m_markAsComplete);
}

}  // namespace qorv
