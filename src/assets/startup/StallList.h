// The reasons why the stages of the game start have to wait. Each waiting operation adds an entry and removes it at its
// end. A stage starts when no entry applies to it. Identical entries are counted separately.
#pragma once

#include <string>
#include <vector>

#include "foundation/Object.h"

namespace qorv {

// In the order of execution.
enum class StartupStage : int32_t {
  Completed = -2,
  Error,
  None,
  Initialize,
  LoadPlayerBundles,
  Load_Localization_PrePatch,
  Load_Localization_PrePatchComplete,
  ReachabilityCheck,
  Confirm_PrivacyPolicy,
  CheckClientOutOfDate,
  Check_Login,
  Verify_Login,
  Load_Login,
  InitialLogin,
  CheckForPatchOnWeb,
  Check_PatchingExperience,
  Verify_PatchingExperience,
  Load_Localization_PostPatch,
  Load_Localization_PostPatchComplete,
  Load_PatchingExperience,
  Check_MainGame,
  Verify_MainGame,
  Check_Cinematic,
  Load_MainGame,
  Check_Content,
  Verify_Content,
  GameInitialize,
  GameStart,
  EndStep,
};
QORV_ENUM(StartupStage)

enum class StartupStall : int32_t {
  None,
  UserInput,  // a prompt is open
  StringsLoad,
  Event,
  Cinematic,
  LoadBundles,
  AsyncCode,
  ReachabilityCheck,
  PrivacyPolicyNotice,
  LoggingIn,
};
QORV_ENUM(StartupStall)

class StallList {
 public:
  using Stage = StartupStage;
  using Stall = StartupStall;

  // Without a stage, the entry applies to all stages. Otherwise, only that stage cannot start.
  void Add(Stall a_reason) { Add(Stage::None, a_reason); }
  void Add(Stage a_stage, Stall a_reason) { m_list.push_back({a_stage, a_reason}); }
  void Remove(Stall a_reason) { Remove(Stage::None, a_reason); }
  void Remove(Stage a_stage, Stall a_reason);
  bool IsReady(Stage a_atStage) const;
  std::string ToString() const;  // "None.StringsLoad, GameStart.Cinematic"

 private:
  struct Entry {
    Stage stage;
    Stall reason;
    bool operator==(const Entry&) const = default;
  };
  std::vector<Entry> m_list;
};

// Blocks all stages during its lifetime. Used as a local variable in routines that the stages have to wait for.
class StallHold {
 public:
  StallHold(StallList& a_list, StartupStall a_reason) : m_list(a_list), m_reason(a_reason) { m_list.Add(m_reason); }
  ~StallHold() { m_list.Remove(m_reason); }
  StallHold(const StallHold&) = delete;
  StallHold& operator=(const StallHold&) = delete;

 private:
  StallList& m_list;
  const StartupStall m_reason;
};

}  // namespace qorv
