// Commands that save, play and check recordings of battles, and start attacks on chosen targets.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

class BattleCommands final : public Object {
  QORV_TYPE(BattleCommands, Object)
 public:
  static void SaveBattleRecording(const std::string& a_name);
  static void AttackPvP(const std::string& a_name);
  static void AttackPvPSeed(int32_t a_tid);
  static void AttackChallengeMap(int32_t a_tid);
  static void ForceSeedMatch(int32_t a_state);
  static void LoadBattleRecording(const std::string& a_name);
  static void PlayBattleRecording();
  static void CheckReplays();
  static void VTSReplay(const std::string& a_attacker, const std::string& a_defender);
  static void ServerVerifyRecording(const std::string& a_savedRecording);  // empty: the current recording
  static void WipeServerReplayLog();
  static void GetServerReplayLog();  // loads the battles that the server has found invalid
  static void PlayServerReplay(int32_t a_logEntry);
  static void AddVP(int32_t a_amount);
  static void InitiatePvP(const std::string& a_enemyID);  // a handle id; empty: opens ConfirmPvPBrochureUI
  static void AttackPOI(const std::string& a_poi, bool a_cinematicsEnabled);
  static void AttackSelf();
};

}  // namespace qorv
