// Commands that repeat or skip tutorials. Those that begin with "Skip" also give the player the safes that the skipped
// tutorials and fights contain.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class TutorialCommands final : public Object {
  QORV_TYPE(TutorialCommands, Object)
 public:
  static void SetActiveTutorialComplete();
  static void MarkTutorialComplete(int32_t a_tutorialId);
  // Unlocks everything that the introduction would unlock. The player only has to enter the name of the town.
  static void SkipTutorial(bool a_skipEquipCrystals, bool a_skipPvETutorials);
  // SkipToCrystalTutorials and SkipToMeteors also complete the earlier points of interest on the map.
  static void SkipToCrystalTutorials(bool a_skipEquipTutorials);
  static void SkipToMeteors();
  static void ResetTutorial(int32_t a_id);
};

}  // namespace qorv
