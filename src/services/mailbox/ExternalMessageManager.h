// What comes of messages that players send outside of the game.
#pragma once

#include "simulation/game/CoreManager.h"

namespace qorv {

class ExternalMessageManager final : public CoreManager {
  QORV_TYPE(ExternalMessageManager, CoreManager)
 public:
  ExternalMessageManager();
  static ExternalMessageManager* Instance();
  void InitializeManager() override {}
};

}  // namespace qorv
