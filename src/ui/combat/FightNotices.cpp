#include "ui/combat/FightNotices.h"

#include "localisation/LocalizationText.h"

namespace qorv {

void FightNotices::Show(const Ref<LocalizationText>& a_message, int32_t a_seconds, HUDFloatyTxt::MsgType a_type) {
  Remove();
  HUDFloatyTxt::EmitCenteredFloatyText(a_message, a_seconds, a_type);
}

void FightNotices::Remove() {
  using enum HUDFloatyTxt::MsgType;
  for (const HUDFloatyTxt::MsgType type :
       {GENERIC_LIMITER, COMBAT_INVALID_UNIT_PLACEMENT, COMBAT_ABILITY_NEEDS_UNIT, COMBAT_ABILITY_ON_COOLDOWN}) {
    HUDFloatyTxt::RemoveFloatTextType(type);
  }
}

}  // namespace qorv
