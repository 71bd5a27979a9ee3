// The login's interface to persistence: starts it for each account, and sends all pending changes before the account
// changes. Also loads objects from the persistence service and public data of other players.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "net/Account.h"
#include "net/AccountTakeover.h"
#include "net/PlayerSummaries.h"
#include "platform/instances/Singleton.h"
#include "platform/ports/ServiceManagers.h"

namespace qorv {

class LocalizationText;
class TownData;

class PersistManager : public MonoSingleton<PersistManager>, public IPersistManager {
  QORV_TYPE(PersistManager, MonoSingleton<PersistManager>)
 public:
  static Ref<PersistManager> CreateSingleton();
  static constexpr float c_secondsBetweenUpdates = 120;  // interval for removing expired summaries

  // The address of one or more objects at the persistence service.
  struct DataID {
    static DataID GlobalData(const std::string& a_objectID, const std::string& a_contextID);
    std::string ContactID, ProfileID, ContextID, ObjectID;
  };
  using Records = std::vector<Ref<PersistObjectWrap>>;
  using Summaries = PlayerSummaries::List;

  // a_forceRestart: true if a different player has signed in.
  void StartPersistence(bool a_forceRestart, std::function<void()> a_onPersistenceStarted) override;
  void FlushData(std::function<void()> a_onFlushComplete);
  // Call before the account changes. New actions and requests are dropped until persistence starts again.
  void FlushImmediate(std::function<void()> a_onFlushComplete) override;
  void LoadPlayerData() override;
  void OnConfirmAccountTakeover();
  void RestorePreviousAccount();
  static TownData* GetPlayerTownData();  // may be null

  void GetPlayerSummaryInfo(const std::string& a_playerID, std::function<void(Ref<PlayerSummaryData>)> a_callback);
  void GetPlayerSummaryInfo(const std::vector<std::string>& a_playerIDs, std::function<void(Summaries)> a_callback);
  Ref<PlayerSummaryData> GetSummaryFromCache(const std::string& a_playerID) const;  // null if it is not cached

  static DataID SummaryDataID(const std::string& a_handleID, const std::string& a_field);
  void Load(const DataID& a_id, std::function<void(Records)> a_callback);
  static std::string GetServerContextID(const DataID& a_id);
  static std::optional<std::string> DecodeServerContextID(const std::string& a_id);

  bool DestroyGameObjectOnQuit() const override { return true; }
  void OnFrame() override;

  static inline bool& SuppressConflictWarning = AccountTakeover::IsAgreed;
  bool Active = false;
  static inline bool& HandlingDataConflict = Account::IsToBeChosen;  // the player chooses between two towns

  Ref<LocalizationText> MessageGenericLoginFailure;
  Ref<LocalizationText> MessageConfirmAccountTakeoverNewAccountEmpty;
  Ref<LocalizationText> MessageConfirmAccountTakeoverNewAccountValid;
  Ref<LocalizationText> MessageConfirmAccountTakeoverBothAccountsValid;

 private:
  Routine LoadCR(DataID a_id, std::function<void(Records)> a_callback);

  PlayerSummaries m_summaries;
  float m_timeSinceLastUpdate = 0;
  std::string m_serverBaseURL;
};

}  // namespace qorv
