// Feedback for a tap where no unit can be deployed: a marker, pulsing deployment zones, a message and an icon. Used by
// InputManager.
#pragma once

#include "engine/routines/Routine.h"
#include "foundation/Ref.h"

namespace qorv {

class AreaDrawerPulseData;
class CombatIconDisplay;
class LocalizationText;
class SceneObject;

class InvalidSpawnLocationFeedbackData final : public Object {
  QORV_TYPE(InvalidSpawnLocationFeedbackData, Object)
 public:
  // What happens if the previous feedback is still visible: it is replaced, both are shown, or the new one is skipped.
  enum class DisplayType : int32_t { Override, Addative, WaitTillFinished };

  InvalidSpawnLocationFeedbackData();
  ~InvalidSpawnLocationFeedbackData() override;

  bool IsValid() const;

  // Set by the .tree file.
  Ref<AreaDrawerPulseData> m_incorrectDeploymentPulse;  // its duration is used for the whole feedback
  int32_t m_invalidTouchTID = 0;                        // template id of the marker
  Ref<LocalizationText> m_invaidTouchMessage;
  Ref<LocalizationText> m_noUnitSelectedMessage;
  Ref<LocalizationText> m_suppressedAreaMessage;
  int32_t m_suppressedSDD = 0;  // template id of the icon for suppressed zones; 0: none
  DisplayType m_displayType = DisplayType::Override;
};
QORV_ENUM(InvalidSpawnLocationFeedbackData::DisplayType)

// Feedback that is currently visible.
class InvalidSpawnLocationDisplayInstance final : public Object {
  QORV_TYPE(InvalidSpawnLocationDisplayInstance, Object)
 public:
  InvalidSpawnLocationDisplayInstance();
  ~InvalidSpawnLocationDisplayInstance() override;

  float Duration = 0;  // seconds
  Ref<SceneObject> TouchDisplayObject;
  Ref<CombatIconDisplay> SuppressedIcon;
  RoutineHandle CleanUpRoutine;
};

}  // namespace qorv
