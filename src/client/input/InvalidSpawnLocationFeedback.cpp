#include "client/input/InvalidSpawnLocationFeedback.h"

#include "client/NotBuilt.h"
#include "client/town/AreaDrawerPulseData.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"

namespace qorv {

QORV_DESCRIBE_ENUM(InvalidSpawnLocationFeedbackData::DisplayType) {
  type.In<InvalidSpawnLocationFeedbackData>();
  QORV_MEMBERS(InvalidSpawnLocationFeedbackData::DisplayType, Override, Addative, WaitTillFinished);
}

QORV_DESCRIBE(InvalidSpawnLocationFeedbackData) {
  type.Add("m_incorrectDeploymentPulse", &Self::m_incorrectDeploymentPulse);
  type.Add("m_invalidTouchTID", &Self::m_invalidTouchTID);
  type.Add("m_invaidTouchMessage", &Self::m_invaidTouchMessage);
  type.Add("m_noUnitSelectedMessage", &Self::m_noUnitSelectedMessage);
  type.Add("m_suppressedAreaMessage", &Self::m_suppressedAreaMessage);
  type.Add("m_suppressedSDD", &Self::m_suppressedSDD);
  type.Add("m_displayType", &Self::m_displayType);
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
