#include "assets/startup/StallList.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"

namespace qorv {

QORV_DESCRIBE_ENUM(StartupStage) {
  QORV_MEMBERS(StartupStage, Completed, Error, None, Initialize, LoadPlayerBundles, Load_Localization_PrePatch,
               Load_Localization_PrePatchComplete, ReachabilityCheck, Confirm_PrivacyPolicy, CheckClientOutOfDate,
               Check_Login, Verify_Login, Load_Login, InitialLogin, CheckForPatchOnWeb, Check_PatchingExperience,
               Verify_PatchingExperience, Load_Localization_PostPatch, Load_Localization_PostPatchComplete,
               Load_PatchingExperience, Check_MainGame, Verify_MainGame, Check_Cinematic, Load_MainGame, Check_Content,
               Verify_Content, GameInitialize, GameStart, EndStep);
}
QORV_DESCRIBE_ENUM(StartupStall) {
  QORV_MEMBERS(StartupStall, None, UserInput, StringsLoad, Event, Cinematic, LoadBundles, AsyncCode, ReachabilityCheck,
               PrivacyPolicyNotice, LoggingIn);
}

void StallList::Remove(Stage a_stage, Stall a_reason) {
  const auto found = std::ranges::find(m_list, Entry{a_stage, a_reason});
  if (found != m_list.end()) m_list.erase(found);
}

bool StallList::IsReady(Stage a_atStage) const {
  return std::ranges::none_of(m_list, [&](const Entry& a) { return a.stage == Stage::None || a.stage == a_atStage; });
}

std::string StallList::ToString() const {
  std::string text;
  for (const Entry& entry : m_list) {
    if (!text.empty()) text += ", ";
    text += Enum_Extension::GetDescription(entry.stage) + "." + Enum_Extension::GetDescription(entry.reason);
  }
  return text;
}

}  // namespace qorv
