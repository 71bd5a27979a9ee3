// Sends analytics events every 60 seconds, in requests with at most 25 events, one request at a time. Events that
// cannot be sent are kept in BackupFile until the service can be reached. Marker events before and after them tell the
// service that they were delayed.
//
// The events of an account are numbered. The next number is stored before events leave the program, so that no number
// is used twice, except after a power failure, and logging an event does not write to a file.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "analytics/events/Event.h"
#include "analytics/events/EventFormats.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "serialization/json/JsonCache.h"

namespace qorv::Platform {

class ServerConnection;

class Queue final : public Component {
  QORV_TYPE(Queue, Component)
 public:
  static constexpr int c_frameOrder = -50;  // quits after other components, which may still log events

  static constexpr float SUBMIT_INTERVAL = 60;
  static constexpr size_t BATCH_SIZE = 25;
  static constexpr const char* OFFLINE_EVENT = "OFFLINETRANSITION";
  static constexpr const char* PREFIX = "AnalyticsSequence_";

  struct SequenceData {
    QORV_STRUCT(SequenceData)
    int32_t m_sequence = 1;  // the next number
  };
  struct Batch {
    std::vector<Event> m_submissionBatch;  // including the marker events
    std::vector<Event> m_originalBatch;
  };
  using FieldDefs = std::vector<EventFormats::FieldDef>;

  Queue();
  ~Queue() override;

  void InitFormats(const EventFormats* a_formats) { m_formats = a_formats; }  // not owned
  // Starts sending events. Without a connection, all of them are written to the backup file.
  void InitConnection(Ref<ServerConnection> a_connection);
  // Drops the event if it does not match its format.
  void AddEvent(const std::string& a_type, const std::vector<Value>& a_params);

  // a_values must be the result of EventFormats::VerifyEvent.
  Event CreateEvent(const std::string& a_type, const FieldDefs* a_defs = nullptr, std::vector<Json> a_values = {});
  Event CreateOfflineTransitionEvent(bool a_events_now_live);

  void StartSubmission();
  void StopSubmission() { m_stopped = true; }
  void SubmitImmediate();
  void Flush();  // discards all queued events
  bool ConnectionStatus() const;
  void Shutdown();

  void OnQuit() override { Shutdown(); }

 private:
  Routine SubmissionCycle();
  Routine SubmitQueue();
  Batch GetBatch();
  int32_t NextSequenceId();
  void StoreSequences();

  const EventFormats* m_formats = nullptr;
  Ref<ServerConnection> m_connection;
  std::vector<Event> m_active;     // the oldest first
  std::vector<Event> m_pending;    // added while others are being sent
  std::vector<Event> m_submitted;  // being sent
  bool m_quitting = false;
  bool m_stopped = true;
  bool m_submitting = false;
  RoutineHandle m_cycle;
  std::map<std::string, JsonCache<SequenceData>::Record> m_sequences;  // by account
  std::map<std::string, int32_t> m_storedSequences;
};

}  // namespace qorv::Platform
