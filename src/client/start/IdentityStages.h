// The start-up stages that sign in the player and load the player's data from this device and from the server. If a
// stage fails, a message box is shown and the stage never completes.
#pragma once

#include "client/start/StageFlowMachine.h"
#include "net/QVServiceClient.h"
#include "storage/PersistClient.h"

namespace qorv {

class BattleRecordPvP;
class LocalizationText;

class LoginAuthenticationStage final : public StageFlowMachine::FlowStage {
  QORV_TYPE(LoginAuthenticationStage, StageFlowMachine::FlowStage)
 public:
  static constexpr int32_t MAX_LOGIN_RETRIES = 2;  // in addition to the first attempt
  static constexpr float RETRY_DELAY = 4;          // seconds

 protected:
  Routine ProcessingRoutine() override;

 private:
  static Routine WaitForConnection();
  // Repeats a_attempt until the player has a handle or the maximum number of retries is reached.
  Routine TryToGetHandle(std::function<Routine()> a_attempt);

  bool m_isSuccessful = false;
  int32_t m_retries = 0;
};

class GameInitStageLoadLocalData final : public StageFlowMachine::FlowStage {
  QORV_TYPE(GameInitStageLoadLocalData, StageFlowMachine::FlowStage)
 public:
  // Uploads the result of the last duel if the server has not received it, after the player's data is loaded.
  static void UploadStoredDuel();

 protected:
  Routine ProcessingRoutine() override;

 private:
  void OnAccountData(const PersistClient::Loaded& a_loaded);
  static Routine UploadDelayedPvPRecord(Ref<BattleRecordPvP> a_battleRecord);
};

// Formerly asked players to link their account. Now only waits for PersistManager.
class GameInitStageFacebookLoginPrompt final : public StageFlowMachine::FlowStage {
  QORV_TYPE(GameInitStageFacebookLoginPrompt, StageFlowMachine::FlowStage)
 protected:
  Routine ProcessingRoutine() override;
};

class GameInitStageLoadPlayerData final : public StageFlowMachine::FlowStage {
  QORV_TYPE(GameInitStageLoadPlayerData, StageFlowMachine::FlowStage)
 protected:
  Routine ProcessingRoutine() override;

 private:
  void OnLoadPlayerDataResponse(const QVServiceClient::ServiceResponse* a_response);
  void OKorCSDialog(const Ref<LocalizationText>& a_msg);
};

class GameInitStageDecodePlayerData final : public StageFlowMachine::FlowStage {
  QORV_TYPE(GameInitStageDecodePlayerData, StageFlowMachine::FlowStage)
 protected:
  Routine ProcessingRoutine() override;
};

}  // namespace qorv
