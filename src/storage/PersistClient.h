// Saves objects of the signed-in player on the device, one file per record. Can also synchronize them with the
// persistence service, but the game disables this.
//
//   PersistClient::Get().SaveObject(Value(settings), "Settings", std::nullopt, true);
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"
#include "foundation/json/Json.h"
#include "platform/instances/Singleton.h"
#include "storage/PersistObjectWrap.h"
#include "storage/PersistSerializer.h"

namespace qorv {

class WebForm;

class PersistClient : public MonoSingleton<PersistClient> {
  QORV_TYPE(PersistClient, MonoSingleton<PersistClient>)
 public:
  static constexpr const char* SAVED_OBJECT_LIST_FILE = "SavedObjectList";
  static LogSubSystem& SubSys;

  enum class State : int32_t { Default, Initializing, Loading, Saving, ConflictDetection };
  using Text = std::optional<std::string>;
  using Records = std::vector<Ref<PersistObjectWrap>>;

  struct InitializationArgs {
    bool compressStorage = true;
    bool enableCrypto = true;
    bool enableRemoteStorage = true;
    bool forceInit = false;      // deletes the records of another player
    bool allowTransfer = false;  // assigns them to the current player instead; overrides forceInit
    int32_t loadRemoteTimeout = 0;
    int32_t remoteSaveTimer = 60;  // seconds between uploads; 0: upload after each save
    std::string ToString() const;
  };
  struct Loaded {
    bool isAlreadyLoaded = false;  // all requested records were already in memory
    std::string error;             // error message of the service
    Records objects;               // a local load omits records that were already in memory
  };
  using LoadDone = std::function<void(const Loaded&)>;
  // a_existing: the previous player's records on this device. a_requested: the current player's records at the service.
  // The keys are object ids.
  using ConflictResolutionHandler = std::function<void(const std::map<std::string, Value>& a_existing,
                                                       const std::map<std::string, Value>& a_requested)>;

  // Throws if a_onConflictDetected is null, or while records are being loaded or saved. If the device contains records
  // of another player and a_args allows neither deleting nor transferring them, calls a_onConflictDetected instead of
  // a_onInitialized. That handler must call Initialize again.
  void Initialize(std::function<void()> a_onInitialized, ConflictResolutionHandler a_onConflictDetected,
                  const InitializationArgs& a_args);

  void SaveObject(Value a_object, const std::string& a_objectID, Text a_contextID, bool a_localOnly);
  // Loads all records if a_objectID is empty.
  void LoadObject(LoadDone a_callback, Text a_contextID, const std::string& a_objectID, bool a_localOnly);
  Value GetObject(const std::string& a_objectID, Text a_contextID) const;  // empty if the record is not loaded
  void DeleteObject(const std::string& a_objectID, Text a_contextID, bool a_localOnly,
                    std::function<void()> a_onDeleted = nullptr);
  void DeleteMatchingObjects(const std::string& a_substring, Text a_contextID, std::function<void()> a_onDeleted);
  bool HasDirtyData() const;
  bool IsDataForPID(const std::string& a_pid) const { return m_hasList && m_listPID == a_pid; }
  State CurrentState() const { return m_state; }

  // --- Remote storage ---
  void EnableRemoteStorage(bool a_enabled);
  void FlushWeb(std::function<void()> a_onFlushComplete);
  // Accept or reject the game state that the service holds for an account that was played on another device.
  void AcceptPendingData(const std::string& a_cid);
  void RejectPendingData(const std::string& a_cid);

  Event<> OnDiskFull;
  Event<> DataMismatchEvent;  // an upload was cancelled because the service had newer records

  bool DestroyGameObjectOnQuit() const override { return true; }

  // "PID-context" and "PID-context-object"; missing parts are "0".
  std::string GetServerContextID(const Text& a_contextID) const;
  std::string GetFullID(const Text& a_contextID, const Text& a_objectID) const;
  struct ServerContext {
    Text profileID, contextID, objectID;
  };
  static ServerContext SplitServerContextID(const std::string& a_id);
  // Deserializes a record in the format of the service. Returns null if it is invalid.
  static Ref<PersistObjectWrap> DecodeFromWeb(const Json& a_record);

 private:
  void SaveObjectLocal(const Ref<PersistObjectWrap>& a_record);
  bool Write(const std::string& a_title, const Value& a_object, bool a_waitsForDisk = true);
  void SaveObjectList();
  bool MoveToThisPlayer();
  void DeleteObjectLocal(const std::string& a_fullID);
  void DeleteAllLocalObjects();
  Loaded LoadObjectLocal(const Text& a_contextID, const std::string& a_objectID);
  Routine LoadObjectInternal(LoadDone a_callback, Text a_contextID, std::string a_objectID, bool a_localOnly);
  Routine DeleteMatchingCR(std::string a_substring, Text a_contextID, std::function<void()> a_onDeleted);
  void OnSaveObjectFailed(const char* a_type, const Value& a_object, const std::string& a_reason,
                          const std::exception* a_exception);

  void StartFlushTimer();
  Routine FlushTimer();
  Routine SaveObjectWeb(std::function<void(bool)> a_onSaveComplete);
  bool HandleSaved(const Json& a_result, const Records& a_sent);
  Routine LoadObjectWeb(LoadDone a_callback, bool a_alreadyLoaded, Text a_contextID, std::string a_objectID);
  void Merge(const Json& a_result, Loaded& a_loaded);
  Routine DeleteObjectWeb(std::string a_objectID, Text a_contextID, std::function<void()> a_onDeleted);
  Routine DetectConflict(ConflictResolutionHandler a_onConflictDetected);
  Routine ProcessPendingData(std::string a_cid, bool a_accept);
  WebForm AddressForm(const Text& a_contextID, const std::string& a_objectID) const;
  Json EncodeForWeb(const PersistObjectWrap& a_record);

  PersistSerializer m_serializer;
  bool m_enableRemoteStorage = false;
  bool m_loadedFromWeb = false;
  std::string m_serverBaseURL;
  int32_t m_remoteSaveTimer = 0;
  bool m_flushTimerRunning = false;
  std::map<std::string, Ref<PersistObjectWrap>> m_objectMap;  // the loaded records by full id
  bool m_hasList = false;                                     // false until Initialize has read the list below
  std::vector<std::string> m_savedObjectList;                 // full ids, in the order in which they were first saved
  Text m_listPID;
  bool m_isListDirty = false;
  State m_state = State::Default;
  std::string m_pid;
};
QORV_ENUM(PersistClient::State)

}  // namespace qorv
