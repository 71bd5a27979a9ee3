// After an attack on another player: a few words for him.
#pragma once

#include <string>

#include "ui/base/QorvBaseUI.h"

namespace qorv {

class PVPMessageUI final : public QorvBaseUI {
  QORV_TYPE(PVPMessageUI, QorvBaseUI)
 public:
  void Init(bool a_victory, const std::string& a_opponentTownName);
};

}  // namespace qorv
