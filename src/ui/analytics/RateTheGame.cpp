#include "ui/analytics/RateTheGame.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(RateTheGame::PromptLocation) {
  QORV_MEMBERS(RateTheGame::PromptLocation, None, PvPLevelUp, RareSafeAward);
}

QORV_DESCRIBE(RateTheGame) {}

RateTheGame::PromptLocation RateTheGame::CurrentPrompt = PromptLocation::None;

bool RateTheGame::ShouldShow() {
  return false;
}

}  // namespace qorv
