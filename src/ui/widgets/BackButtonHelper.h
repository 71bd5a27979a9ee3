// Makes the back key close a screen that has no component class of its own.
#pragma once

#include "ui/base/QorvBaseUI.h"

namespace qorv {

class BackButtonHelper final : public QorvBaseUI {
  QORV_TYPE(BackButtonHelper, QorvBaseUI)
};

}  // namespace qorv
