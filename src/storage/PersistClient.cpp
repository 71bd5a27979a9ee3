// Saves, loads and deletes records on the device. The remote copy is handled in PersistClientRemote.cpp.
#include "storage/PersistClient.h"

#include <algorithm>
#include <set>
#include <stdexcept>

#include "engine/storage/FileWithCopy.h"
#include "foundation/files/Files.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Fill.h"
#include "foundation/time/Clock.h"
#include "foundation/time/DateTime.h"
#include "net/ClientConfig.h"
#include "net/ports/LoginIDsPort.h"
#include "platform/tasks/Runnable.h"
#include "simulation/ports/AnalyticsPort.h"

namespace qorv {

// Keeps the player's records in memory and as files, with a list file that names them and the
// player they belong to. Initialize reads that list and then moves the records to the current
// player, deletes them or starts conflict detection. Until the list is read, saves and loads have
// no effect. A save writes the record first, then the list if it has changed. Loads run as
// routines that wait until m_state is Default, so that a load does not overlap with an upload.
// Memory, list and files share one key, the full id.
QORV_DESCRIBE(PersistClient) {}
QORV_DESCRIBE_ENUM(PersistClient::State) {
  type.In<PersistClient>();
  QORV_MEMBERS(PersistClient::State, Default, Initializing, Loading, Saving, ConflictDetection);
}

LogSubSystem& PersistClient::SubSys = LogSubSystem::Create("PersistClient", LogLevel::All);

// The content of SAVED_OBJECT_LIST_FILE.
class SavedObjectList : public Object {
  QORV_TYPE(SavedObjectList, Object)
 public:
  // Full ids, which also serve as the file titles of the records.
  std::vector<std::string> StoredObjectIDs;
  // If this is absent or empty, Initialize sees no conflict and assigns the records to the current
  // player.
  std::optional<std::string> PID;
};
QORV_DESCRIBE(SavedObjectList) {
  QORV_FIELDS(StoredObjectIDs, PID);
}

// If deleting fails, the file remains on the device, but the list of saved records no longer contains it.
static void DeleteFile(const std::string& a_title) {
  try {
    FileWithCopy::Delete(PersistSerializer::GetFullPath(a_title));
  } catch (const FileError& error) {
    log::Final(PersistClient::SubSys.Error() + "Failed to delete " + a_title + ": " + error.what());
  }
}

// Hyphens separate the parts of a full id, so one inside a context id would give
// SplitServerContextID too many parts. "a-b" becomes "a_b", and both spellings address the same
// record.
static void ReplaceHyphens(PersistClient::Text& a_contextID) {
  if (a_contextID) std::ranges::replace(*a_contextID, '-', '_');
}

std::string PersistClient::InitializationArgs::ToString() const {
  return Fill(
      "InitializationArgs[compressStorage: {0}, enableCrypto: {1}, enableRemoteStorage: {2}, forceInit: {3}, "
      "allowTransfer: {4}, loadRemoteTimeout: {5}, remoteSaveTimer: {6}]",
      compressStorage, enableCrypto, enableRemoteStorage, forceInit, allowTransfer, loadRemoteTimeout, remoteSaveTimer);
}

std::string PersistClient::GetServerContextID(const Text& a_contextID) const {
  return (m_pid.empty() ? "0" : m_pid) + "-" + a_contextID.value_or("0");
}
// For PID "42", no context and object "Settings" the result is "42-0-Settings". An empty object id
// counts as missing.
std::string PersistClient::GetFullID(const Text& a_contextID, const Text& a_objectID) const {
  return GetServerContextID(a_contextID) + "-" + (a_objectID && !a_objectID->empty() ? *a_objectID : "0");
}

// --- Initialization ---

void PersistClient::Initialize(std::function<void()> a_onInitialized, ConflictResolutionHandler a_onConflictDetected,
                               const InitializationArgs& a_args) {
  if (!a_onConflictDetected) throw std::invalid_argument("OnConflictDetected");
  // The flush timer, loads, uploads and conflict detection run under this name. Deletions use
  // other names.
  Runnable::Cancel("PersistClient");
  // ConflictDetection is permitted because the conflict handler is called in that state and has to
  // call Initialize again.
  if (m_state != State::Default && m_state != State::ConflictDetection) {
    throw std::logic_error(Fill("Attempt to Initialize PersistClient while {0} in progress", Value(m_state).ToText()));
  }
  m_state = State::Initializing;
  // StartFlushTimer does nothing while this flag is set, so it must be cleared before the call at
  // the end.
  m_flushTimerRunning = false;
  m_serializer = PersistSerializer(a_args.compressStorage, a_args.enableCrypto);
  m_enableRemoteStorage = a_args.enableRemoteStorage;
  m_remoteSaveTimer = a_args.remoteSaveTimer;
  const ClientConfig* config = ClientConfig::Instance();
  m_serverBaseURL = config && config->IsInitialized() ? config->GetVeskarURL("PersistService") : "";
  // Forces a new full load from the service before the next upload.
  m_loadedFromWeb = false;
  m_pid = LoginIDsPort::Get().PID();
  m_objectMap.clear();

  // Without a readable list the client starts with an empty one that already belongs to the
  // current player, so neither a conflict nor a move follows. This needs m_pid, which is why it is
  // set first.
  const auto list = PersistSerializer::DeserializeFile<Ref<SavedObjectList>>(SAVED_OBJECT_LIST_FILE);
  m_savedObjectList = list ? list->StoredObjectIDs : std::vector<std::string>();
  m_listPID = list ? list->PID : Text(m_pid);
  m_isListDirty = false;
  m_hasList = true;

  // List PID "7" and current PID "42" give true. With no player signed in, the branches below
  // leave the list and its files as they are.
  const bool isOfAnother = m_listPID && !m_listPID->empty() && *m_listPID != m_pid;
  if (isOfAnother && !m_pid.empty() && !a_args.allowTransfer && !a_args.forceInit) {
    log::Final(SubSys.Status() + "Initialize: User conflict detected");
    // Keeps SaveObject and the flush timer from uploading while the conflict is open.
    // DetectConflict still reaches the service because it calls LoadObjectWeb directly.
    m_enableRemoteStorage = false;
    Runnable::Run(DetectConflict(std::move(a_onConflictDetected)), "PersistClient");
    return;
  }
  // Only forceInit can lead here, since the branch above has returned otherwise.
  // DeleteAllLocalObjects clears m_hasList, so it is set again to let the new player save into the
  // empty list.
  if (isOfAnother && !m_pid.empty() && !a_args.allowTransfer) {
    DeleteAllLocalObjects();
    m_hasList = true;
    m_listPID = m_pid;
  } else if (!m_pid.empty()) {
    // Start-up continues even if the move fails; the old list then stays in use.
    MoveToThisPlayer();
  }
  // Must come before the callback, because loads and uploads started there wait for Default.
  m_state = State::Default;
  if (a_onInitialized) a_onInitialized();
  StartFlushTimer();
}

// Renames all records to ids of the current player. If two records get the same id, the newer one is kept. Old files
// are deleted after the new ones have been written. Returns false and keeps the old list if writing fails.
bool PersistClient::MoveToThisPlayer() {
  std::map<std::string, Ref<PersistObjectWrap>> records;
  std::vector<std::string> ids;
  // A different PID alone requires a new list file, even if no record id changes.
  bool isMoved = m_listPID != m_pid;
  for (const std::string& id : m_savedObjectList) {
    const auto record = PersistSerializer::DeserializeFile<Ref<PersistObjectWrap>>(id);
    // A record that cannot be read keeps its old id and thus its place in the list.
    const std::string newID = record ? GetFullID(record->ContextID, record->ObjectID) : id;
    isMoved |= newID != id;
    if (std::ranges::find(ids, newID) == ids.end()) ids.push_back(newID);
    // Creates an entry even for an unreadable record. The deletion loop at the end relies on this
    // to leave its file alone.
    Ref<PersistObjectWrap>& kept = records[newID];
    // With equal times, the record that comes first in the list wins.
    if (record && (!kept || record->UpdateTime() > kept->UpdateTime())) kept = record;
  }
  if (!isMoved) return true;
  for (const auto& [id, record] : records) {
    // Uses the waiting form of Write, since the old files are deleted later in this method.
    if (record && !Write(id, Value(record))) return false;
  }
  const std::vector<std::string> old = std::exchange(m_savedObjectList, ids);
  const Text oldPID = std::exchange(m_listPID, m_pid);
  m_isListDirty = true;
  SaveObjectList();
  // SaveObjectList leaves the flag set if writing fails. The old list is then restored and no old
  // file is deleted.
  if (m_isListDirty) {
    m_savedObjectList = old;
    m_listPID = oldPID;
    return false;
  }
  for (const std::string& id : old) {
    // After a move from "7-0-A" to "42-0-A", only the second id is in records, so the first file
    // goes.
    if (!records.contains(id)) DeleteFile(id);
  }
  return true;
}

// --- Saving ---

void PersistClient::SaveObject(Value a_object, const std::string& a_objectID, Text a_contextID, bool a_localOnly) {
  ReplaceHyphens(a_contextID);
  // Before Initialize has read the list, the save is dropped without a message.
  if (!m_hasList) return;
  Ref<PersistObjectWrap> record;
  const auto known = m_objectMap.find(GetFullID(a_contextID, a_objectID));
  if (known != m_objectMap.end()) {
    record = known->second;
    // The record keeps the LocalOnly setting it already has; a_localOnly counts only for a record
    // that is not in memory.
    record->SetWrappedObject(std::move(a_object));
  } else {
    record = New<PersistObjectWrap>(a_contextID, a_objectID, 0, std::move(a_object), "", a_localOnly);
  }
  // Milliseconds as text. Merge and MoveToThisPlayer compare this time to find the newer copy.
  record->UpdateTimeString = std::to_string(Clock::Utc().ToUnixMilliseconds());
  // Set for local-only records too; the next upload clears it without sending them.
  record->Dirty = true;
  SaveObjectLocal(record);
  // With an interval of 0 no flush timer runs, so the save itself starts the upload.
  if (m_enableRemoteStorage && m_remoteSaveTimer < 1) Runnable::Run(SaveObjectWeb(nullptr), "PersistClient");
}

void PersistClient::SaveObjectLocal(const Ref<PersistObjectWrap>& a_record) {
  const std::string id = GetFullID(a_record->ContextID, a_record->ObjectID);
  // The result is ignored: even if writing fails, the record enters the map and the list, and
  // onFailed reports the error.
  Write(id, Value(a_record), false);  // called during fights
  // Replaces an existing entry, which Merge needs when a remote record supersedes the local one.
  m_objectMap[id] = a_record;
  // Saving a known id again leaves the list unchanged, so only the record file is written.
  if (std::ranges::find(m_savedObjectList, id) == m_savedObjectList.end()) {
    m_savedObjectList.push_back(id);
    m_isListDirty = true;
  }
  SaveObjectList();
}

bool PersistClient::Write(const std::string& a_title, const Value& a_object, bool a_waitsForDisk) {
  const auto onFailed = [this](const Value& a_failed, const std::string& a_reason, const std::exception& a_error) {
    OnSaveObjectFailed("LOCAL", a_failed, a_reason, &a_error);
  };
  return m_serializer.SerializeToFile(a_title, a_object, onFailed, a_waitsForDisk);
}

void PersistClient::SaveObjectList() {
  if (!m_isListDirty) return;
  const auto list = New<SavedObjectList>();
  list->StoredObjectIDs = m_savedObjectList;
  list->PID = m_listPID;
  m_isListDirty = !Write(SAVED_OBJECT_LIST_FILE, Value(list));  // if it fails, the next call tries again
}

void PersistClient::OnSaveObjectFailed(const char* a_type, const Value& a_object, const std::string& a_reason,
                                       const std::exception* a_exception) {
  Value object = a_object;
  // Reports the type of the wrapped object instead of the wrapper. Upload failures pass an empty
  // value and appear as "none".
  if (const auto* record = a_object.GetObject<PersistObjectWrap>()) object = record->WrappedObject();
  const std::string name = object.IsNone() ? "none" : object.Type().Name();
  AnalyticsPort::Get().LogEvent("SAVEOBJECTFAILED", {a_type, name, a_reason});
  // The cast yields null for a null pointer, so upload failures, which pass no exception, do not
  // raise OnDiskFull.
  const auto* error = dynamic_cast<const FileError*>(a_exception);
  if (error && error->IsInputOutput()) OnDiskFull.Raise();
}

// --- Loading ---

PersistClient::Loaded PersistClient::LoadObjectLocal(const Text& a_contextID, const std::string& a_objectID) {
  // An empty object id selects the whole list, whatever the context.
  Loaded loaded;
  const std::vector<std::string> ids =
      a_objectID.empty() ? m_savedObjectList : std::vector{GetFullID(a_contextID, a_objectID)};
  // An empty list does not count as loaded. Otherwise one id missing from memory is enough to turn
  // this false, even if its file cannot be read.
  loaded.isAlreadyLoaded = !ids.empty();
  for (const std::string& id : ids) {
    if (m_objectMap.contains(id)) continue;
    loaded.isAlreadyLoaded = false;
    const auto record = PersistSerializer::DeserializeFile<Ref<PersistObjectWrap>>(id);
    if (record) loaded.objects.push_back(record);
  }
  for (const auto& record : loaded.objects) m_objectMap[GetFullID(record->ContextID, record->ObjectID)] = record;
  return loaded;
}

void PersistClient::LoadObject(LoadDone a_callback, Text a_contextID, const std::string& a_objectID, bool a_localOnly) {
  Runnable::Run(LoadObjectInternal(std::move(a_callback), std::move(a_contextID), a_objectID, a_localOnly),
                "PersistClient");
}

// Text parameters are taken by value because the routine outlives the call that started it.
Routine PersistClient::LoadObjectInternal(LoadDone a_callback, Text a_contextID, std::string a_objectID,
                                          bool a_localOnly) {
  ReplaceHyphens(a_contextID);
  // Waits for its turn, then holds the state until the load is finished.
  co_await While([this] { return m_state != State::Default; });
  if (!m_hasList) co_return;
  m_state = State::Loading;
  const Loaded loaded = LoadObjectLocal(a_contextID, a_objectID);
  if (m_enableRemoteStorage && !a_localOnly) {
    // LoadObjectWeb takes over from here: it resets the state and calls the callback.
    co_await Through(LoadObjectWeb(std::move(a_callback), loaded.isAlreadyLoaded, a_contextID, a_objectID));
    co_return;
  }
  m_state = State::Default;
  if (a_callback) a_callback(loaded);
}

Value PersistClient::GetObject(const std::string& a_objectID, Text a_contextID) const {
  ReplaceHyphens(a_contextID);
  const auto found = m_objectMap.find(GetFullID(a_contextID, a_objectID));
  return found == m_objectMap.end() ? Value() : found->second->WrappedObject();
}

// Includes local-only records that were saved since the last upload.
bool PersistClient::HasDirtyData() const {
  return std::ranges::any_of(m_objectMap, [](const auto& a_entry) { return a_entry.second->Dirty; });
}

// --- Deleting ---

void PersistClient::DeleteObject(const std::string& a_objectID, Text a_contextID, bool a_localOnly,
                                 std::function<void()> a_onDeleted) {
  ReplaceHyphens(a_contextID);
  // The local copy is gone before the service is asked, so the record disappears from memory at
  // once.
  DeleteObjectLocal(GetFullID(a_contextID, a_objectID));
  if (!a_localOnly) {
    Runnable::Run(DeleteObjectWeb(a_objectID, a_contextID, std::move(a_onDeleted)), "DeleteObjectWeb");
  } else if (a_onDeleted) {
    a_onDeleted();
  }
}

void PersistClient::DeleteObjectLocal(const std::string& a_fullID) {
  DeleteFile(a_fullID);
  // Uses |= to keep an earlier list change that has not been written yet.
  m_isListDirty |= std::erase(m_savedObjectList, a_fullID) > 0;
  SaveObjectList();
  m_objectMap.erase(a_fullID);
}

void PersistClient::DeleteAllLocalObjects() {
  if (!m_hasList) return;
  // Iterates over a copy because DeleteObjectLocal erases from the list.
  for (const std::string& id : std::vector(m_savedObjectList)) DeleteObjectLocal(id);
  // Must follow the loop, which writes the list file again after each removal.
  DeleteFile(SAVED_OBJECT_LIST_FILE);
  m_savedObjectList.clear();
  // Saves are ignored from here on until the caller sets this again.
  m_hasList = false;
}

void PersistClient::DeleteMatchingObjects(const std::string& a_substring, Text a_contextID,
                                          std::function<void()> a_onDeleted) {
  Runnable::Run(DeleteMatchingCR(a_substring, std::move(a_contextID), std::move(a_onDeleted)),
                "WaitForDeleteMatchingObjects");
}
Routine PersistClient::DeleteMatchingCR(std::string a_substring, Text a_contextID, std::function<void()> a_onDeleted) {
  std::vector<std::string> ids;
  for (const std::string& id : m_savedObjectList) {
    // Takes the part after the last hyphen: "42-0-Settings" gives "Settings", so the PID and
    // context are not searched.
    const std::string objectID = id.substr(id.rfind('-') + 1);
    if (objectID.find(a_substring) != std::string::npos) ids.push_back(objectID);
  }
  // The ids were collected first because DeleteObject changes the list.
  for (const std::string& id : ids) {
    bool isDeleted = false;
    DeleteObject(id, a_contextID, false, [&isDeleted] { isDeleted = true; });
    // Deletes one record at a time. The captured flag stays valid because the routine is suspended
    // here until the callback sets it.
    co_await While([&isDeleted] { return !isDeleted; });
  }
  if (a_onDeleted) a_onDeleted();
}

}  // namespace qorv
