// Commands that repeat and skip tutorials. Whoever skips them gets what they would have brought him, too.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class TutorialCommands final : public Object {
  QORV_TYPE(TutorialCommands, Object)
 public:
  static void SetActiveTutorialComplete();
  static void MarkTutorialComplete(int32_t a_tutorialId);
  // Leads to a town in which all is open. Only its name is left to the player.
  static void SkipTutorial(bool a_skipEquipCrystals, bool a_skipPvETutorials);
  // These two also win what lies before it on the map.
  static void SkipToCrystalTutorials(bool a_skipEquipTutorials);
  static void SkipToMeteors();
  static void ResetTutorial(int32_t a_id);
};

}  // namespace qorv
