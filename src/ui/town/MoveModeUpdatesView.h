// What the levels since the last visit have brought to the editor of the town, which shows it when it opens: each gain
// is a tile. The player has then seen it.
#pragma once

#include "engine/routines/Routine.h"
#include "ui/town/RewardReveal.h"

namespace qorv {

class MoveModeUpdatesView final : public RewardReveal {
  QORV_TYPE(MoveModeUpdatesView, RewardReveal)
 public:
  // Of the last showing; the editor keeps its bars at the old state for so much.
  int32_t NumTowerPointsGained = 0;
  int32_t NumBuildingPointsGained = 0;
  int32_t NumSlotsGained = 0;

  void SetUnlockedSlotTransform(SceneObject* a_trans);  // where the tile of the new place flies to

  void OnEnabled() override;  // may switch itself off again

 protected:
  void OnAllRevealed() override;

 private:
  Routine HideCR();
};

}  // namespace qorv
