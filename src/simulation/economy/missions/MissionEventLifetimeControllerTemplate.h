// Starts a live event when a mission event meets the requirements.
#pragma once

#include <array>

#include "simulation/world/events/QorvEventLifetimeController.h"

namespace qorv {

namespace ServerShared {
class RequirementList;
}

class MissionEventLifetimeControllerTemplate : public QorvEventLifetimeControllerTemplate {
  QORV_TYPE(MissionEventLifetimeControllerTemplate, QorvEventLifetimeControllerTemplate)
 public:
  static constexpr std::array<int32_t, 3> BEGINNER_TIERED_SPENDER_CONTROLLER_IDS{13, 14, 15};

  MissionEventLifetimeControllerTemplate();
  ~MissionEventLifetimeControllerTemplate() override;
  bool IsNewInstanceRequired(ServerShared::EventParticipant& a_participant) override;

  Ref<ServerShared::RequirementList> m_requirements;
  int32_t m_activeDurationSeconds = 0;
  int32_t m_gracePeriodDurationSeconds = 0;
  // If true, QorvEventData stores that an event of this controller has ended, as a condition for world events.
  bool m_tracked = false;
};

}  // namespace qorv
