#include "analytics/events/Queue.h"

#include <algorithm>
#include <iterator>

#include "analytics/events/BackupFile.h"
#include "analytics/events/ServerConnection.h"
#include "foundation/logging/Guarded.h"
#include "foundation/types/Describe.h"
#include "services/login/LoginIDs.h"

namespace qorv::Platform {

QORV_DESCRIBE_STRUCT(Queue::SequenceData) {
  QORV_FIELDS(m_sequence);
}
QORV_DESCRIBE(Queue) {}

using Sequences = JsonCache<Queue::SequenceData>;

Queue::Queue() = default;
Queue::~Queue() = default;

static void Append(std::vector<Event>& a_events, std::vector<Event> a_more) {
  a_events.insert(a_events.end(), std::make_move_iterator(a_more.begin()), std::make_move_iterator(a_more.end()));
}

// --- Creating events ---

void Queue::AddEvent(const std::string& a_type, const std::vector<Value>& a_params) {
  if (m_quitting || !m_formats) return;
  std::optional<std::vector<Json>> values = m_formats->VerifyEvent(a_type, a_params);
  if (!values) return;
  (m_submitting ? m_pending : m_active).push_back(CreateEvent(a_type, (*m_formats)[a_type], std::move(*values)));
}

Event Queue::CreateEvent(const std::string& a_type, const FieldDefs* a_defs, std::vector<Json> a_values) {
  std::vector<JsonMember> values;
  const size_t count = a_defs ? std::min(a_defs->size(), a_values.size()) : 0;
  values.reserve(count);
  for (size_t i = 0; i < count; ++i) values.push_back({(*a_defs)[i].m_name, std::move(a_values[i])});
  Event event;
  event.m_jsonData = Json::Object(std::move(values));
  event.m_formatType = a_type;
  event.m_timeStamp = Event::TimeStamp();
  event.m_sequenceId = NextSequenceId();
  return event;
}

Event Queue::CreateOfflineTransitionEvent(bool a_events_now_live) {
  return CreateEvent(OFFLINE_EVENT, m_formats ? (*m_formats)[OFFLINE_EVENT] : nullptr,
                     {Json(a_events_now_live ? 1 : 0)});
}

static Sequences::Record ReadSequence(const std::string& a_account) {
  const Sequences::Record record = Sequences::GetFromCID(Queue::PREFIX, a_account);
  return record ? record : std::make_shared<Queue::SequenceData>();
}

int32_t Queue::NextSequenceId() {
  const std::string account = LoginIDs::CID();
  if (account.empty()) return 0;
  Sequences::Record& record = m_sequences[account];
  if (!record) record = ReadSequence(account);
  return record->m_sequence++;
}

void Queue::StoreSequences() {
  for (const auto& [account, record] : m_sequences) {
    int32_t& stored = m_storedSequences[account];
    if (stored == record->m_sequence) continue;
    Guarded(this, "saving the event numbers", [&, account = account, record = record] {
      if (Sequences::SaveToStorage(record, PREFIX, account, false)) stored = record->m_sequence;
    });
  }
}

// --- Sending ---

void Queue::InitConnection(Ref<ServerConnection> a_connection) {
  m_connection = std::move(a_connection);
  if (!m_connection) {
    StartSubmission();
    return;
  }
  m_connection->CheckStatus([self = Ref<Queue>(this)] {
    if (self) self->StartSubmission();
  });
}

bool Queue::ConnectionStatus() const {
  return m_connection && m_connection->IsActive();
}

void Queue::StartSubmission() {
  if (!m_stopped || m_quitting) return;
  m_stopped = false;
  m_cycle.Stop();  // a stopped cycle may still be waiting
  m_cycle = Start(SubmissionCycle());
}

Routine Queue::SubmissionCycle() {
  while (!m_stopped) {
    if (m_submitting) {
      co_await RealSeconds(0.5F);
      continue;
    }
    if (ConnectionStatus()) {
      if (std::optional<std::vector<Event>> kept = BackupFile::Load()) {
        Append(*kept, std::move(m_active));
        m_active = std::move(*kept);
      }
    }
    SubmitImmediate();
    co_await RealSeconds(SUBMIT_INTERVAL);
  }
}

void Queue::SubmitImmediate() {
  if (m_active.empty() || m_submitting || m_stopped) return;
  m_submitting = true;
  Start(SubmitQueue());
}

Routine Queue::SubmitQueue() {
  while (!m_active.empty()) {
    Batch batch = GetBatch();
    StoreSequences();
    m_submitted = std::move(batch.m_originalBatch);
    const Ref<ServerConnection> connection = m_connection;  // m_connection may change during the request
    if (connection && connection->IsActive()) {
      if (const Ref<QVWWW::Request> request = connection->CreateRequest(batch.m_submissionBatch)) {
        co_await While([&request] { return !request->isDone(); });
        connection->HandleResponse(*request);
      }
    }
    const std::vector<Event> submitted = std::move(m_submitted);
    m_submitted.clear();
    if (connection && connection->IsActive()) continue;
    BackupFile::Save(submitted);
    co_await NextFrame();
  }
  m_active = std::exchange(m_pending, {});
  m_submitting = false;
}

Queue::Batch Queue::GetBatch() {
  Batch batch;
  const auto end = m_active.begin() + static_cast<std::ptrdiff_t>(std::min(BATCH_SIZE, m_active.size()));
  batch.m_originalBatch.assign(std::make_move_iterator(m_active.begin()), std::make_move_iterator(end));
  m_active.erase(m_active.begin(), end);

  const auto isKept = [](const Event& a_event) { return a_event.m_source == Event::Source::BackupFile; };
  // Adds a marker before or after an event from the backup file, with the time of that event.
  const auto mark = [&](bool a_isLive, const Event& a_neighbour) -> Event& {
    Event& marker = batch.m_submissionBatch.emplace_back(CreateOfflineTransitionEvent(a_isLive));
    marker.m_timeStamp = a_neighbour.m_timeStamp;
    return marker;
  };
  const Event* last = nullptr;
  for (const Event& event : batch.m_originalBatch) {
    const bool wasKept = last && isKept(*last);
    if (isKept(event) != wasKept) {
      const Event& neighbour = wasKept ? *last : event;
      mark(wasKept, neighbour).m_sequenceId = neighbour.m_sequenceId;
    }
    batch.m_submissionBatch.push_back(event);
    last = &event;
  }
  if (last && isKept(*last)) mark(true, *last);  // this marker has its own number
  return batch;
}

void Queue::Flush() {
  m_active.clear();
  m_pending.clear();
}

void Queue::Shutdown() {
  m_quitting = true;
  m_stopped = true;
  StopAll();
  StoreSequences();
  // Also save events that are being sent, since the response will not be received.
  for (std::vector<Event>* events : {&m_submitted, &m_active, &m_pending}) {
    if (!events->empty()) BackupFile::Save(*events);
    events->clear();
  }
}

}  // namespace qorv::Platform
