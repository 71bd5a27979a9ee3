// Synchronizes records with the persistence service.
#include <algorithm>

#include "engine/net/WebForm.h"
#include "foundation/json/QorvTime.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Fill.h"
#include "foundation/text/String_Extension.h"
#include "net/ClientConfig.h"
#include "net/QVWWW.h"
#include "net/ports/LoginIDsPort.h"
#include "platform/tasks/Runnable.h"
#include "serialization/json/SerializerBridge.h"
#include "storage/PersistClient.h"

namespace qorv {

using Status = QVWWW::Status;

// Exchanges records with the service and settles which copy counts. An upload requires one full
// load since Initialize, recorded in m_loadedFromWeb; if that load changes anything, the upload is
// cancelled and DataMismatchEvent is raised. Merge compares update times, and HandleSaved copies
// the service's times into the local records so that later comparisons match. The Dirty flag links
// the steps: saves and Merge set it, an upload clears it, and a failed upload sets it again.
// Uploads and loads hold m_state while they wait for a reply and return it to Default before
// calling back.
PersistClient::ServerContext PersistClient::SplitServerContextID(const std::string& a_id) {
  const std::vector<std::string_view> parts = String_Extension::Split(a_id, "-");
  // An id with another number of parts yields an entirely empty result.
  if (parts.size() != 2 && parts.size() != 3) return {};
  ServerContext context{std::string(parts[0]), std::nullopt, std::nullopt};
  // Reverses the "0" that GetServerContextID writes for a missing context: "42-0-Settings" gives
  // profile "42", no context and object "Settings".
  if (parts[1] != "0") context.contextID = parts[1];
  if (parts.size() == 3) context.objectID = parts[2];
  return context;
}

static Ref<QVWWW::Request> Post(const std::string& a_url, const std::string& a_cid, WebForm a_form) {
  return QVWWW::RequestContentsWithTransaction(a_url, a_cid, std::move(a_form));
}

WebForm PersistClient::AddressForm(const Text& a_contextID, const std::string& a_objectID) const {
  WebForm form;
  form.Add("cid", LoginIDsPort::Get().CID());
  form.Add("appId", ClientConfig::Get().Get("AppID"));
  // The context sent to the service includes the PID, as in "42-0".
  form.Add("contextId", GetServerContextID(a_contextID));
  // Without this field the request covers all records, which is how a full load is made.
  if (!a_objectID.empty()) form.Add("objectId", a_objectID);
  return form;
}

// --- Uploading ---

void PersistClient::EnableRemoteStorage(bool a_enabled) {
  // Comparing with the previous value makes a repeated call with the same setting do nothing.
  if (std::exchange(m_enableRemoteStorage, a_enabled) != a_enabled) StartFlushTimer();
}

void PersistClient::StartFlushTimer() {
  // An interval of 0 needs no timer, since SaveObject then uploads by itself. The running flag
  // prevents a second timer.
  if (!m_enableRemoteStorage || m_remoteSaveTimer == 0 || m_flushTimerRunning) return;
  m_flushTimerRunning = true;
  Runnable::Run(FlushTimer(), "PersistClient");
}
Routine PersistClient::FlushTimer() {
  // Holds the timer back until a full load has succeeded, or ends the wait if remote storage is
  // switched off.
  co_await While([this] { return m_enableRemoteStorage && !m_loadedFromWeb; });
  while (m_enableRemoteStorage) {
    // Waits before the first upload as well, so with an interval of 60 it comes about a minute
    // after the load.
    co_await RealSeconds(static_cast<float>(m_remoteSaveTimer));
    // Checks m_enableRemoteStorage again, as it may have been switched off during the wait.
    FlushWeb(nullptr);
  }
}

void PersistClient::FlushWeb(std::function<void()> a_onFlushComplete) {
  // With no records in memory there is nothing to send, and the callback runs at once.
  if (m_enableRemoteStorage && !m_objectMap.empty()) {
    const auto done = [a_onFlushComplete](bool) {
      if (a_onFlushComplete) a_onFlushComplete();
    };
    Runnable::Run(SaveObjectWeb(done), "PersistClient");
  } else if (a_onFlushComplete) {
    a_onFlushComplete();
  }
}

Json PersistClient::EncodeForWeb(const PersistObjectWrap& a_record) {
  const Value& object = a_record.WrappedObject();
  // ReadWrapped looks for this value under the same key, "Obj", so the two must change together.
  const Json tagged = JsonRecords::Write(TypeOf<Value>(), &object, PersistSerializer::JSerializerSettings());
  // The update time is not sent. The service returns its own, which HandleSaved stores.
  return Json::Object({{"contextId", GetServerContextID(a_record.ContextID)},
                       {"objectId", a_record.ObjectID.value_or("")},
                       {"dataType", "JSON"},
                       {"data", Json::Object({{"Obj", tagged}})},
                       {"version", a_record.Version},
                       {"type", object.Type().FullName()}});
}

Routine PersistClient::SaveObjectWeb(std::function<void(bool)> a_onSaveComplete) {
  // A load that is already running may set m_loadedFromWeb, so the flag is tested again after the
  // wait.
  if (!m_loadedFromWeb) {
    co_await While([this] { return m_state != State::Default; });
  }
  if (!m_loadedFromWeb) {
    bool isUnchanged = false;
    const auto note = [&isUnchanged](const Loaded& a_loaded) { isUnchanged = a_loaded.isAlreadyLoaded; };
    // An empty object id requests all records. The lambda may refer to isUnchanged because this
    // routine is suspended until the load ends.
    co_await Through(LoadObjectInternal(note, std::nullopt, "", false));
    // The load failed or remote storage is off. The records keep their Dirty flags for a later
    // attempt.
    if (!m_loadedFromWeb) co_return;
    // Either the service had a newer or unknown record, or some local records were not yet in
    // memory. Since m_loadedFromWeb is now set, the next upload skips this check.
    if (!isUnchanged) {
      DataMismatchEvent.Raise();
      co_return;
    }
  }
  // Another routine may have taken the state in the meantime.
  co_await While([this] { return m_state != State::Default; });
  m_state = State::Saving;
  Records sent;
  Json objects = Json::Array();
  for (const auto& [id, record] : m_objectMap) {
    // Clears the flag before the request, so that a save made during the upload sets it again and
    // is sent next time. The flag of a local-only record is cleared too, although it is not sent.
    if (!std::exchange(record->Dirty, false) || record->LocalOnly) continue;
    sent.push_back(record);
    objects.Add(EncodeForWeb(*record));
  }
  // Having nothing to send counts as success and makes no request.
  bool isSaved = sent.empty();
  if (!isSaved) {
    const std::string cid = LoginIDsPort::Get().CID();
    WebForm form;
    form.Add("cid", cid);
    form.Add("data", Json::Object({{"objects", std::move(objects)}}).ToText());
    const Ref<QVWWW::Request> request = Post(m_serverBaseURL + "bulkSave", cid, std::move(form));
    co_await request;
    std::string problem;
    const Json& reply = request->json();
    if (request->Status() != Status::Success) {
      // These results are neither logged nor reported, but the records are still marked for
      // another attempt.
      static constexpr std::array c_silent{Status::NoConnection, Status::UnableToRetrieveToken,
                                           Status::InvalidToken, Status::TransactionCanceled,
                                           Status::OutOfDate,    Status::BadRequest,
                                           Status::NotFound,     Status::TimedOut};
      if (std::ranges::find(c_silent, request->Status()) == c_silent.end()) {
        problem = "SaveObjectWeb() failed, status: " + Value(request->Status()).ToText();
      }
    } else if (reply.IsNull()) {
      // Prefers the error message over the body. The text goes through WithoutTokens because it
      // ends up in the log and in an analytics event.
      const std::string text = request->error().empty() ? request->text() : request->error();
      problem = "SaveObjectWeb() failed to parse response: '" + QVWWW::Request::WithoutTokens(text) + "'";
    } else if (QVWWW::IsAccepted(reply)) {
      // A reply that is not accepted skips this, so isSaved stays false and the records are sent
      // again.
      isSaved = HandleSaved(reply["result"], sent);
      if (!isSaved) {
        problem = "SaveObjectWeb() succeeded with no results, expected " + std::to_string(sent.size());
      }
    }
    if (!problem.empty()) {
      log::Final(SubSys.Error() + problem);
      OnSaveObjectFailed("REMOTE", Value(), problem, nullptr);
    }
  }
  if (!isSaved) {
    // Covers every kind of failure above, including an accepted reply without results.
    for (const Ref<PersistObjectWrap>& record : sent) record->Dirty = true;
  }
  // Comes before the callback so that work started there does not wait for this upload.
  m_state = State::Default;
  if (a_onSaveComplete) a_onSaveComplete(isSaved);
}

// Copies the update times from the response to the local records. Returns false if the response contains no records.
bool PersistClient::HandleSaved(const Json& a_result, const Records& a_sent) {
  for (const Json& answer : a_result.Items()) {
    const std::string contextID = answer["contextId"].AsText().value_or("");
    const std::string objectID = answer["objectId"].AsText().value_or("");
    const ServerContext context = SplitServerContextID(contextID);
    // The id is built with the local PID, not the one in the reply. A reply for another player is
    // therefore recognized only by the profile check below.
    const std::string id = GetFullID(context.contextID, objectID);
    const auto known = m_objectMap.find(id);
    if (known != m_objectMap.end()) {
      // Once both sides have the same time, the next Merge keeps the local copy and writes no
      // file.
      known->second->UpdateTimeString = answer["updateTime"].AsText().value_or("");
      // Leaves Dirty alone, so a change made during the upload is still sent later.
      SaveObjectLocal(known->second);
      continue;
    }
    // Applies, for example, to a record that was deleted while its upload was running.
    const bool isSent = std::ranges::any_of(a_sent, [&](const Ref<PersistObjectWrap>& a_record) {
      return GetFullID(a_record->ContextID, a_record->ObjectID) == id;
    });
    std::string problem = "Server returned the object ID " + id;
    // Tested first, because with a foreign PID the local id says nothing about the cause.
    if (context.profileID != m_listPID) {
      problem = "PID mismatch: Server returned the object ID " + context.profileID.value_or("") +
                " which does not match the local profile " + m_listPID.value_or("");
    } else if (std::ranges::find(m_savedObjectList, id) != m_savedObjectList.end()) {
      problem += " which is not in the local object map but is contained in the StoredObjectIDs";
    } else if (isSent) {
      problem += " which was requested to save but is no longer in the local object map";
    } else {
      problem += " which is not in the local object map";
    }
    log::Final(SubSys.Error() + problem);
    OnSaveObjectFailed("REMOTE", Value(), problem, nullptr);
  }
  return !a_result.Items().empty();
}

// --- Loading ---

static Value ReadWrapped(const Json& a_data) {
  Value object = PersistSerializer::DeserializeJObject<Value>(a_data["Obj"]);
  if (!object.IsNone()) return object;  // otherwise it is JSON text, or an object with template references
  // Text is parsed as it stands, while an object is first turned back into text.
  return SerializerBridge::FromJson(a_data.IsObject() ? a_data.ToText() : a_data.AsText().value_or(""));
}

Ref<PersistObjectWrap> PersistClient::DecodeFromWeb(const Json& a_record) {
  try {
    Value object = ReadWrapped(a_record["data"]);
    const Text objectID = a_record["objectId"].AsText();
    // A record without content or object id is unusable, and callers skip the null result.
    if (object.IsNone() || !objectID) return nullptr;
    // Drops the PID from the service's id; GetFullID later files the record under the current
    // player.
    const Text contextID = SplitServerContextID(a_record["contextId"].AsText().value_or("")).contextID;
    // Rejects the record here, before its id can become a file title in SaveObjectLocal.
    PersistSerializer::GetFullPath(contextID.value_or("") + *objectID);  // throws if it is no valid file name
    return New<PersistObjectWrap>(contextID, objectID, a_record["version"].AsInt().value_or(0), std::move(object),
                                  a_record["updateTime"].AsText().value_or(""), false);
  } catch (const std::exception&) {
    return nullptr;
  }
}

Routine PersistClient::LoadObjectWeb(LoadDone a_callback, bool a_alreadyLoaded, Text a_contextID,
                                     std::string a_objectID) {
  // Expects the caller to have set m_state and returns it to Default at the end, on success and on
  // failure alike.
  Loaded loaded;
  loaded.isAlreadyLoaded = a_alreadyLoaded;
  WebForm form = AddressForm(a_contextID, a_objectID);
  form.Add("addDataToJsonStructure", "true");
  const Ref<QVWWW::Request> request = Post(m_serverBaseURL + "load", LoginIDsPort::Get().CID(), std::move(form));
  co_await request;
  const Json& reply = request->json();
  const bool isAnswered = request->Status() == Status::Success && reply.IsObject();
  if (isAnswered && QVWWW::IsAccepted(reply)) {
    // Loading a single record says nothing about the others, so only a full load opens the way for
    // uploads.
    if (a_objectID.empty()) m_loadedFromWeb = true;
    Merge(reply["result"], loaded);
  } else {
    // Filled only if the service answered. After a connection failure the error stays empty.
    if (isAnswered) loaded.error = reply["statusMessage"].AsText().value_or("");
    // On failure the callback receives whatever is in memory, even if a single record was
    // requested.
    for (const auto& [id, record] : m_objectMap) loaded.objects.push_back(record);
  }
  m_state = State::Default;
  if (a_callback) a_callback(loaded);
}

static std::string TimesOf(const PersistObjectWrap& a_local, const PersistObjectWrap& a_remote) {
  const auto date = [](const PersistObjectWrap& a_record) {
    // Negative times are raised to 0 before they are converted to a date.
    return QorvTime(static_cast<double>(std::max<int64_t>(a_record.UpdateTime(), 0))).AsDateTime().ToText();
  };
  return Fill(" (localUpdateTime={0}, remoteUpdateTime={1})", date(a_local), date(a_remote));
}

// Keeps the newer copy of each record, or the local copy if both have the same time.
void PersistClient::Merge(const Json& a_result, Loaded& a_loaded) {
  std::vector<std::string> remoteIDs;
  for (const Json& item : a_result.Items()) {
    const Ref<PersistObjectWrap> remote = DecodeFromWeb(item);
    // The id of an undecodable record does not enter remoteIDs, so a local copy is treated below
    // as absent from the reply.
    if (!remote) continue;
    const std::string id = GetFullID(remote->ContextID, remote->ObjectID);
    remoteIDs.push_back(id);
    const std::string objectID = remote->ObjectID.value_or("");
    const auto local = m_objectMap.find(id);
    if (local == m_objectMap.end()) {
      log::Final(SubSys.Status() + "LoadObjectWeb: Using remote " + objectID + " (local version does not exist)");
    } else if (local->second->UpdateTime() >= remote->UpdateTime()) {
      log::Final(SubSys.Status() + "LoadObjectWeb: Using local " + objectID + " over remote" +
                 TimesOf(*local->second, *remote));
      a_loaded.objects.push_back(local->second);
      continue;
    } else {
      log::Final(SubSys.Status() + "LoadObjectWeb: Using remote " + objectID + " over local" +
                 TimesOf(*local->second, *remote));
    }
    // Writes the file and replaces the map entry, so the remote copy also survives a restart.
    SaveObjectLocal(remote);
    // Tells SaveObjectWeb that the data has changed, which cancels the upload it was about to
    // make.
    a_loaded.isAlreadyLoaded = false;
    a_loaded.objects.push_back(remote);
  }
  for (const auto& [id, record] : m_objectMap) {
    // Skips records whose id does not begin with the current PID, and those already handled above.
    if (!id.starts_with(m_pid) || std::ranges::find(remoteIDs, id) != remoteIDs.end()) continue;
    // The reply did not contain this record, so it is marked for the next upload. Local-only
    // records are passed to the callback but not marked.
    if (!record->LocalOnly) record->Dirty = true;
    a_loaded.objects.push_back(record);
  }
}

// --- Deletion, conflicts and pending data ---

Routine PersistClient::DeleteObjectWeb(std::string a_objectID, Text a_contextID, std::function<void()> a_onDeleted) {
  const Ref<QVWWW::Request> request =
      Post(m_serverBaseURL + "delete", LoginIDsPort::Get().CID(), AddressForm(a_contextID, a_objectID));
  co_await request;
  // Called whatever the outcome of the request, because DeleteMatchingCR waits for it before it
  // goes on.
  if (a_onDeleted) a_onDeleted();
}

// Keeps the previous player's files. The current player's records from the service are passed to the handler, but not
// kept on the device.
Routine PersistClient::DetectConflict(ConflictResolutionHandler a_onConflictDetected) {
  m_state = State::ConflictDetection;
  std::map<std::string, Value> existing, requested;
  for (const auto& record : LoadObjectLocal(std::nullopt, "").objects) {
    // The key omits the context, so of two records with the same object id in different contexts
    // the later one remains.
    existing[record->ObjectID.value_or("")] = record->WrappedObject();
  }
  // Otherwise Merge would compare the previous player's records with those of the current player.
  m_objectMap.clear();
  // Sets the previous player's list aside. Records that arrive now enter an empty list, so
  // DeleteAllLocalObjects below removes only those and not the previous player's files.
  const std::vector<std::string> list = std::exchange(m_savedObjectList, {});
  const Text listPID = std::exchange(m_listPID, m_pid);
  const auto note = [&requested](const Loaded& a_loaded) {
    for (const auto& record : a_loaded.objects) requested[record->ObjectID.value_or("")] = record->WrappedObject();
  };
  // Called directly because LoadObjectInternal would wait for Default, which this routine has
  // replaced. If the request fails, the map is empty and so is requested.
  co_await Through(LoadObjectWeb(note, false, std::nullopt, ""));
  // LoadObjectWeb has set the state to Default.
  m_state = State::ConflictDetection;
  // The downloaded records are discarded, so they must not count as loaded.
  m_loadedFromWeb = false;
  m_objectMap.clear();
  DeleteAllLocalObjects();
  m_savedObjectList = list;
  m_listPID = listPID;
  // DeleteAllLocalObjects has removed the list file and cleared m_hasList. Marking the list dirty
  // makes the next line write the previous player's list again.
  m_hasList = m_isListDirty = true;
  SaveObjectList();
  // Runs in the state ConflictDetection, from which Initialize may be called again.
  a_onConflictDetected(existing, requested);
}

void PersistClient::AcceptPendingData(const std::string& a_cid) {
  Runnable::Run(ProcessPendingData(a_cid, true), "AcceptPendingData");
}
void PersistClient::RejectPendingData(const std::string& a_cid) {
  Runnable::Run(ProcessPendingData(a_cid, false), "RejectPendingData");
}
Routine PersistClient::ProcessPendingData(std::string a_cid, bool a_accept) {
  const std::string base =
      m_serverBaseURL.empty() ? ClientConfig::Get().GetVeskarURL("PersistService") : m_serverBaseURL;
  WebForm form;
  // Uses the account given by the caller, not the one from LoginIDsPort.
  form.Add("cid", a_cid);
  const char* method = a_accept ? "acceptGameState" : "rejectGameState";
  const Ref<QVWWW::Request> request = Post(base + method, a_cid, std::move(form));
  // The reply is not evaluated, and local records stay unchanged.
  co_await request;
}

}  // namespace qorv
