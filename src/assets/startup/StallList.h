// Who holds up the stages of the start. Every wait puts an entry here and takes it away at its end; a stage begins once
// nothing holds it. Equal entries count separately.
#pragma once

#include <string>
#include <vector>

#include "foundation/Object.h"

namespace qorv {

// In the order in which they run.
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

  // Holds every stage, or only the beginning of one.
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

// Holds every stage for as long as it lives: a local of a routine that the stages wait for.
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
