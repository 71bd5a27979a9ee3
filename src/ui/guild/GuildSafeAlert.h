// Badge that is visible while the player has a guild safe to open.
#pragma once

#include "ui/base/AlertUI.h"

namespace qorv {

class GuildSafeAlert final : public AlertUI {
  QORV_TYPE(GuildSafeAlert, AlertUI)
 public:
  void CheckAlertStatus() override;

  void OnCreated() override;
  void OnEnabled() override;
};

}  // namespace qorv
