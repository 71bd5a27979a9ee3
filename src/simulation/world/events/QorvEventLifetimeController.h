// Decides when the player needs a new instance of a live event. The event's template names its controller.
#pragma once

#include <cstdint>

#include "foundation/time/DateTime.h"
#include "simulation/economy/rules/EventParticipant.h"

namespace qorv {

class PlayerData;
class WorldEventList;

// The context of one decision about live events.
class QorvEventUpdateData : public ServerShared::EventData {
  QORV_TYPE(QorvEventUpdateData, ServerShared::EventData)
 public:
  QorvEventUpdateData(Ref<qorv::PlayerData> a_playerData, DateTime a_utcNow);
  ~QorvEventUpdateData() override;

  Ref<qorv::PlayerData> PlayerData;
  DateTime UTCNow;                                              // all states are judged at this instant
  Ref<WorldEventList> EventList;                                // may be none
  Ref<ServerShared::EventParticipant> MissionEventParticipant;  // of the mission event that is applied; may be none
  bool RequiresSync = false;                                    // the server has to look at the player's events
};

class QorvEventLifetimeControllerTemplate : public Object {
  QORV_TYPE(QorvEventLifetimeControllerTemplate, Object)
 public:
  // The participant holds a QorvEventUpdateData.
  virtual bool IsNewInstanceRequired(ServerShared::EventParticipant& a_participant) = 0;

  int32_t TemplateID = 0;
};

// Of events that customer service starts: they never begin by themselves.
class CSROverrideLifetimeControllerTemplate : public QorvEventLifetimeControllerTemplate {
  QORV_TYPE(CSROverrideLifetimeControllerTemplate, QorvEventLifetimeControllerTemplate)
 public:
  bool IsNewInstanceRequired(ServerShared::EventParticipant&) override { return false; }
};

}  // namespace qorv
