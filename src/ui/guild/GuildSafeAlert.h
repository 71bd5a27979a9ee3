// The badge that tells of a crate which the player has won with his guild.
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
