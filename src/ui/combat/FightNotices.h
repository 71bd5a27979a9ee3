// The short messages in the middle of the screen during a fight, such as "Not enough energy". All types share one
// place, so a new message replaces the previous one even if that has another type.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"
#include "ui/base/boxes/HUDFloatyTxt.h"

namespace qorv {

class LocalizationText;

class FightNotices {
 public:
  static void Show(const Ref<LocalizationText>& a_message, int32_t a_seconds, HUDFloatyTxt::MsgType a_type);
  static void Remove();
};

}  // namespace qorv
