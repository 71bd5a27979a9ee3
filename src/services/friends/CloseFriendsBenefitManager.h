// What close friends gain by each other.
#pragma once

#include "simulation/game/CoreManager.h"

namespace qorv {

class CloseFriendsBenefitManager final : public CoreManager {
  QORV_TYPE(CloseFriendsBenefitManager, CoreManager)
 public:
  CloseFriendsBenefitManager();
  static CloseFriendsBenefitManager* Instance();
  void InitializeManager() override {}
};

}  // namespace qorv
