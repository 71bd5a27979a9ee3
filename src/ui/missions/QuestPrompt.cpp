#include "ui/missions/QuestPrompt.h"

#include "foundation/types/Describe.h"
#include "simulation/units/CitizenInstance.h"

namespace qorv {

QORV_DESCRIBE(QuestPrompt) {
  type.Add("m_completion", &Self::m_completion);
}

QuestPrompt::QuestPrompt() = default;
QuestPrompt::~QuestPrompt() = default;

void QuestPrompt::SetCitizen(CitizenInstance* a_citizen) {
  m_instance = a_citizen;
}

}  // namespace qorv
