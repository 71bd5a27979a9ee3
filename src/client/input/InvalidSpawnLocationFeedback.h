// What the player sees when a unit may not be deployed where he tapped: a marker, pulsing zones, a text and an icon.
// The input manager has one record of it, and shows it.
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
  // What becomes of one that is still shown: it ends, stays beside the new one, or keeps the new one away.
  enum class DisplayType : int32_t { Override, Addative, WaitTillFinished };

  InvalidSpawnLocationFeedbackData();
  ~InvalidSpawnLocationFeedbackData() override;

  bool IsValid() const;

  // Set in the content.
  Ref<AreaDrawerPulseData> m_incorrectDeploymentPulse;  // its time is that of the whole feedback
  int32_t m_invalidTouchTID = 0;                        // the marker
  Ref<LocalizationText> m_invaidTouchMessage;
  Ref<LocalizationText> m_noUnitSelectedMessage;
  Ref<LocalizationText> m_suppressedAreaMessage;
  int32_t m_suppressedSDD = 0;  // the icon over a suppressed zone; 0: none
  DisplayType m_displayType = DisplayType::Override;
};
QORV_ENUM(InvalidSpawnLocationFeedbackData::DisplayType)

// One that is shown.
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
