// Commands that put the player where somebody else has got to by playing: level, band, rating, defence rewards and
// crystals.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class ProgressCommands final : public Object {
  QORV_TYPE(ProgressCommands, Object)
 public:
  static void SetLevel(int32_t a_level);
  static void SetPvPBand(int32_t a_bandID);
  static void SetELO(int32_t a_elo);  // as it is shown, with what the band adds to it
  static void LevelUp();              // the server does not hear of it
  static void SetCurrentDefenseRewardDuration(int32_t a_minutes);
  static void UnlockArtifactAccess();
};

}  // namespace qorv
