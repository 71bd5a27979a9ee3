#include "client/input/InvalidSpawnLocationFeedback.h"

#include "client/town/AreaDrawerPulseData.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"

namespace qorv {

QORV_DESCRIBE_ENUM(InvalidSpawnLocationFeedbackData::DisplayType) {
  type.In<InvalidSpawnLocationFeedbackData>();
  QORV_MEMBERS(InvalidSpawnLocationFeedbackData::DisplayType, Override, Addative, WaitTillFinished);
}

QORV_DESCRIBE(InvalidSpawnLocationFeedbackData) {
  QORV_FIELDS(m_incorrectDeploymentPulse, m_invalidTouchTID, m_invaidTouchMessage, m_noUnitSelectedMessage,
              m_suppressedAreaMessage, m_suppressedSDD, m_displayType);
}

QORV_DESCRIBE(InvalidSpawnLocationDisplayInstance) {}

InvalidSpawnLocationFeedbackData::InvalidSpawnLocationFeedbackData() = default;
InvalidSpawnLocationFeedbackData::~InvalidSpawnLocationFeedbackData() = default;

bool InvalidSpawnLocationFeedbackData::IsValid() const {
  return m_invalidTouchTID != 0 && m_incorrectDeploymentPulse && m_invaidTouchMessage;
}

InvalidSpawnLocationDisplayInstance::InvalidSpawnLocationDisplayInstance() = default;
InvalidSpawnLocationDisplayInstance::~InvalidSpawnLocationDisplayInstance() = default;

}  // namespace qorv
