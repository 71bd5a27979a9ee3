#include "simulation/economy/rules/ResultList.h"

#include "foundation/types/Describe.h"
#include "simulation/economy/rules/RequirementList.h"

namespace qorv {

QORV_DESCRIBE(ServerShared::Result) {
  type.Name("Result");
  type.Namespace("ServerShared");
  QORV_FIELDS(m_ResultRequirements, m_priority);
}
QORV_DESCRIBE(ServerShared::ResultList) {
  type.Name("ResultList");
  type.Namespace("ServerShared");
  QORV_FIELDS(m_results);
  QORV_METHODS(OnPostLoad);
}

namespace ServerShared {

Result::Result() : m_ResultRequirements(New<RequirementList>()) {}
Result::~Result() = default;

void Result::AddToResultList(EventParticipant& a_participant, ResultList& a_list) {
  if (TestConditions(a_participant)) a_list.AddResult(this);
}

bool Result::TestConditions(EventParticipant& a_participant) {
  return !m_ResultRequirements || m_ResultRequirements->TestRequirement(a_participant);
}

}  // namespace ServerShared
}  // namespace qorv
