// Shown when the town editor opens after one or more level-ups: one tile for each kind of gain since the editor was
// last opened. Each gain is shown only once. The tiles disappear when the player picks up a building, because they
// would cover it. They stay if the editor was opened by picking one up, since they would never be seen otherwise.
#pragma once

#include "engine/routines/Routine.h"
#include "ui/town/RewardReveal.h"

namespace qorv {

class MoveModeUpdatesView final : public RewardReveal {
  QORV_TYPE(MoveModeUpdatesView, RewardReveal)
 public:
  // The gains shown last. The editor's bars exclude them until they have been animated.
  int32_t NumTowerPointsGained = 0;
  int32_t NumBuildingPointsGained = 0;
  int32_t NumSlotsGained = 0;  // at most 1

  void SetUnlockedSlotTransform(SceneObject* a_trans);  // target position for the animated tile of a new tower slot

  void OnEnabled() override;  // deactivates the object if there are no new gains
  void OnFrame() override;

 protected:
  void OnAllRevealed() override;

 private:
  Routine HideCR();

  Ref<SceneObject> m_heldAtStart;  // the building that was picked up when the editor opened; null once it is put down
};

}  // namespace qorv
