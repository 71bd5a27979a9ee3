// Holds the events until they are sent: at most 25 in a request, one request at a time, and every 60 seconds whatever
// has come together. What cannot be sent goes into the backup file, and returns from there once the service can be
// reached; markers around such events tell the service so.
//
// Each event has the next number of its account. The numbers are stored before an event leaves the program, so that
// none is given twice, and events that are merely noted cost no writing.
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
  static constexpr int c_frameOrder = -50;  // what others log while the program quits arrives first

  static constexpr float SUBMIT_INTERVAL = 60;
  static constexpr size_t BATCH_SIZE = 25;
  static constexpr const char* OFFLINE_EVENT = "OFFLINETRANSITION";
  static constexpr const char* PREFIX = "AnalyticsSequence_";

  struct SequenceData {
    QORV_STRUCT(SequenceData)
    int32_t m_sequence = 1;  // the next number
  };
  struct Batch {
    std::vector<Event> m_submissionBatch;  // with the markers
    std::vector<Event> m_originalBatch;
  };
  using FieldDefs = std::vector<EventFormats::FieldDef>;

  Queue();
  ~Queue() override;

  void InitFormats(const EventFormats* a_formats) { m_formats = a_formats; }  // borrowed
  // Begins to send; without a connection all goes into the backup file.
  void InitConnection(Ref<ServerConnection> a_connection);
  // An event that does not fit its format is dropped.
  void AddEvent(const std::string& a_type, const std::vector<Value>& a_params);

  // With the values as VerifyEvent gives them.
  Event CreateEvent(const std::string& a_type, const FieldDefs* a_defs = nullptr, std::vector<Json> a_values = {});
  Event CreateOfflineTransitionEvent(bool a_events_now_live);

  void StartSubmission();
  void StopSubmission() { m_stopped = true; }
  void SubmitImmediate();
  void Flush();  // drops all that waits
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
  std::vector<Event> m_pending;    // that came while others are being sent
  std::vector<Event> m_submitted;  // on their way
  bool m_quitting = false;
  bool m_stopped = true;
  bool m_submitting = false;
  RoutineHandle m_cycle;
  std::map<std::string, JsonCache<SequenceData>::Record> m_sequences;  // by account
  std::map<std::string, int32_t> m_storedSequences;
};

}  // namespace qorv::Platform
