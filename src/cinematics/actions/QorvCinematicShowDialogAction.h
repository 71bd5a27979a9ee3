// Shows a speech bubble. If m_duration is above 0, the bubble closes after that many seconds. Otherwise it stays until
// the player continues, and if m_duration is below 0, the timeline waits for that as well.
#pragma once

#include <vector>

#include "cinematics/actions/CinematicAction.h"
#include "foundation/math/Vectors.h"
#include "localisation/LocalizationText.h"

namespace qorv {

class SpecificSoundGroup;
enum class DialogPosition : int32_t;
enum class DialogTextOrientation : int32_t;

class QorvCinematicShowDialogAction final : public QorvCinematicAction {
  QORV_TYPE(QorvCinematicShowDialogAction, QorvCinematicAction)
 public:
  QorvCinematicShowDialogAction();
  ~QorvCinematicShowDialogAction() override;

  bool Blocking() const override { return m_duration < 0; }
  ActionStatus Run(ActionTimelineExecutionContext& a_context) override;

 private:
  int32_t FindPortrait() const;

  // Set by the content.
  int32_t m_unitID = 0;  // the unit whose portrait is shown
  Ref<LocalizationText> m_dialogText = New<LocalizationText>();
  DialogPosition m_dialogPosition{};
  Vector2 m_offset;
  float m_duration = -1;
  int32_t m_fallbackIconID = 0;  // the portrait if the unit has none
  DialogTextOrientation m_textOrientation{};
  Ref<LocalizationText> m_speakerNameText = New<LocalizationText>();
  Ref<SpecificSoundGroup> m_emoteSoundInfo;
  std::vector<Ref<SpecificSoundGroup>> m_soundFX;
};

}  // namespace qorv
