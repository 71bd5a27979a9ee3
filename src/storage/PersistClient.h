// Keeps records of the client on the device, one file each, for the player who is signed in. It can keep a copy of them
// at the persistence service too; the game keeps that off.
//
//   PersistClient::Instance()->SaveObject(this, "LocalData", "LocalData", true);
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
    bool forceInit = false;      // drops the records of another player
    bool allowTransfer = false;  // or gives them to this one
    int32_t loadRemoteTimeout = 0;
    int32_t remoteSaveTimer = 60;  // seconds between uploads; below 1: after each save
    std::string ToString() const;
  };
  struct Loaded {
    bool isAlreadyLoaded = false;  // there was nothing new to read
    std::string error;             // of the service
    Records objects;               // read by this call
  };
  using LoadDone = std::function<void(const Loaded&)>;
  // The records of the player before, and those that the service has of this one, by their ids.
  using ConflictResolutionHandler = std::function<void(const std::map<std::string, Value>& a_existing,
                                                       const std::map<std::string, Value>& a_requested)>;

  // Throws without a handler, and while records are loaded or saved. With a conflict that the arguments do not settle
  // the handler is called instead of a_onInitialized; it initialises again.
  void Initialize(std::function<void()> a_onInitialized, ConflictResolutionHandler a_onConflictDetected,
                  const InitializationArgs& a_args);

  void SaveObject(Value a_object, const std::string& a_objectID, Text a_contextID, bool a_localOnly);
  // Without an id all records.
  void LoadObject(LoadDone a_callback, Text a_contextID, const std::string& a_objectID, bool a_localOnly);
  Value GetObject(const std::string& a_objectID, Text a_contextID) const;  // only what is loaded
  void DeleteObject(const std::string& a_objectID, Text a_contextID, bool a_localOnly,
                    std::function<void()> a_onDeleted = nullptr);
  void DeleteMatchingObjects(const std::string& a_substring, Text a_contextID, std::function<void()> a_onDeleted);
  bool HasDirtyData() const;
  bool IsDataForPID(const std::string& a_pid) const { return m_hasList && m_listPID == a_pid; }
  State CurrentState() const { return m_state; }

  // --- The copy at the service ---
  void EnableRemoteStorage(bool a_enabled);
  void FlushWeb(std::function<void()> a_onFlushComplete);
  // What the service holds for an account that another device has played.
  void AcceptPendingData(const std::string& a_cid);
  void RejectPendingData(const std::string& a_cid);

  Event<> OnDiskFull;
  Event<> DataMismatchEvent;  // the service had newer records than those to be uploaded

  bool DestroyGameObjectOnQuit() const override { return true; }

  // "PID-context-object"; parts that are missing are 0.
  std::string GetServerContextID(const Text& a_contextID) const;
  std::string GetFullID(const Text& a_contextID, const Text& a_objectID) const;
  struct ServerContext {
    Text profileID, contextID, objectID;
  };
  static ServerContext SplitServerContextID(const std::string& a_id);
  // A record as the service sends it; none when it cannot be read.
  static Ref<PersistObjectWrap> DecodeFromWeb(const Json& a_record);

 private:
  void SaveObjectLocal(const Ref<PersistObjectWrap>& a_record);
  bool Write(const std::string& a_title, const Value& a_object);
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
  std::map<std::string, Ref<PersistObjectWrap>> m_objectMap;  // by full id
  bool m_hasList = false;                                     // initialised
  std::vector<std::string> m_savedObjectList;                 // full ids, as they were first saved
  Text m_listPID;
  bool m_isListDirty = false;
  State m_state = State::Default;
  std::string m_pid;
};
QORV_ENUM(PersistClient::State)

}  // namespace qorv
