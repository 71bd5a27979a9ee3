// The stages of the start that find out who plays: sign-in, what this device keeps of him, and his data from the
// server. One that cannot go on opens a box, and never completes.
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
  static constexpr int32_t MAX_LOGIN_RETRIES = 2;  // after the first attempt
  static constexpr float RETRY_DELAY = 4;          // seconds

 protected:
  Routine ProcessingRoutine() override;

 private:
  static Routine WaitForConnection();
  // Tries until the player has a handle, or no attempt is left.
  Routine TryToGetHandle(std::function<Routine()> a_attempt);

  bool m_isSuccessful = false;
  int32_t m_retries = 0;
};

class GameInitStageLoadLocalData final : public StageFlowMachine::FlowStage {
  QORV_TYPE(GameInitStageLoadLocalData, StageFlowMachine::FlowStage)
 protected:
  Routine ProcessingRoutine() override;

 private:
  void OnAccountData(const PersistClient::Loaded& a_loaded);
  // That the server does not know yet.
  static Routine UploadDelayedPvPRecord(Ref<BattleRecordPvP> a_battleRecord);
};

// Where a player was asked once to link his account.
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
