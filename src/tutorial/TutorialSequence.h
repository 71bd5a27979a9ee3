// One tutorial: what must be so before it starts, and its steps.
#pragma once

#include <cstdint>

#include "engine/content/Asset.h"

namespace qorv {

class TutorialSequence final : public DataAsset {
  QORV_TYPE(TutorialSequence, DataAsset)
 public:
  int32_t ID() const { return m_id; }
  int32_t Predecessor() const { return m_predecessor; }

 private:
  int32_t m_id = 0;
  int32_t m_predecessor = 0;  // must be complete before; 0: none
  bool m_markAsComplete = false;
};

}  // namespace qorv
