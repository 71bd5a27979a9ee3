// Decides when the player needs a new instance of a live event. The event's template names its controller.
#pragma once

#include <cstdint>

#include "foundation/time/DateTime.h"
#include "simulation/economy/rules/EventParticipant.h"

namespace qorv {

class PlayerData;
class WorldEventList;

// The data for one decision about live events.
class QorvEventUpdateData : public ServerShared::EventData {
  QORV_TYPE(QorvEventUpdateData, ServerShared::EventData)
 public:
  QorvEventUpdateData(Ref<qorv::PlayerData> a_playerData, DateTime a_utcNow);
  ~QorvEventUpdateData() override;

  Ref<qorv::PlayerData> PlayerData;
  DateTime UTCNow;                                              // the server's time at the decision
  Ref<WorldEventList> EventList;                                // may be null
  Ref<ServerShared::EventParticipant> MissionEventParticipant;  // the mission event to process; may be null
  bool RequiresSync = false;                                    // the server must update the player's live events
};

class QorvEventLifetimeControllerTemplate : public Object {
  QORV_TYPE(QorvEventLifetimeControllerTemplate, Object)
 public:
  // Reads the QorvEventUpdateData of a_participant.
  virtual bool IsNewInstanceRequired(ServerShared::EventParticipant& a_participant) = 0;

  int32_t TemplateID = 0;
};

// For live events that customer service starts. They never start by themselves.
class CSROverrideLifetimeControllerTemplate : public QorvEventLifetimeControllerTemplate {
  QORV_TYPE(CSROverrideLifetimeControllerTemplate, QorvEventLifetimeControllerTemplate)
 public:
  bool IsNewInstanceRequired(ServerShared::EventParticipant&) override { return false; }
};

}  // namespace qorv
