// Asks the player to rate the game.
#pragma once

#include <cstdint>

#include "engine/scene/Component.h"

namespace qorv {

class RateTheGame final : public Component {
  QORV_TYPE(RateTheGame, Component)
 public:
  enum class PromptLocation : int32_t { None, PvPLevelUp, RareSafeAward };
  static PromptLocation CurrentPrompt;  // where the next one may come from
  static bool ShouldShow();
};
QORV_ENUM(RateTheGame::PromptLocation)

}  // namespace qorv
