/*
 * Decides whether an incoming event starts a new instance of a live event. The update data must
 * carry a mission participant, and the requirements are tested against that participant, not
 * against the outer one.
 */
#include "simulation/economy/missions/MissionEventLifetimeControllerTemplate.h"

#include "foundation/types/Describe.h"
#include "simulation/economy/rules/RequirementList.h"

namespace qorv {

QORV_DESCRIBE(MissionEventLifetimeControllerTemplate) {
  QORV_FIELDS(m_requirements, m_activeDurationSeconds, m_gracePeriodDurationSeconds, m_tracked);
}

MissionEventLifetimeControllerTemplate::MissionEventLifetimeControllerTemplate()
    : m_requirements(New<ServerShared::RequirementList>()) {}
MissionEventLifetimeControllerTemplate::~MissionEventLifetimeControllerTemplate() = default;

bool MissionEventLifetimeControllerTemplate::IsNewInstanceRequired(ServerShared::EventParticipant& a_participant) {
  const auto* update = a_participant.GetDataByType<QorvEventUpdateData>();
  // Other kinds of events carry no such data and start nothing.
  if (!update || !update->MissionEventParticipant) return false;
  // A null list sets no condition, so each mission event is accepted.
  return !m_requirements || m_requirements->TestRequirement(*update->MissionEventParticipant);
}

}  // namespace qorv
