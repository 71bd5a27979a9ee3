// Commands that set the progress of the player: level, band, rating, defense rewards and access to crystals.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class ProgressCommands final : public Object {
  QORV_TYPE(ProgressCommands, Object)
 public:
  static void SetLevel(int32_t a_level);
  static void SetPvPBand(int32_t a_bandID);
  static void SetELO(int32_t a_elo);  // the displayed value, which includes an amount for the band
  static void LevelUp();              // only changes local data
  static void SetCurrentDefenseRewardDuration(int32_t a_minutes);
  static void UnlockArtifactAccess();
};

}  // namespace qorv
