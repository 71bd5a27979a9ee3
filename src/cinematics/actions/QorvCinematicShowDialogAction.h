// Somebody speaks. With a duration the bubble goes by itself, and the timeline runs on. Without one it waits for the
// player: at 0 while the timeline runs on, below 0 the timeline waits, too.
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

  // Set in the content.
  int32_t m_unitID = 0;  // whose face is shown
  Ref<LocalizationText> m_dialogText = New<LocalizationText>();
  DialogPosition m_dialogPosition{};
  Vector2 m_offset;
  float m_duration = -1;
  int32_t m_fallbackIconID = 0;  // when the unit has no face
  DialogTextOrientation m_textOrientation{};
  Ref<LocalizationText> m_speakerNameText = New<LocalizationText>();
  Ref<SpecificSoundGroup> m_emoteSoundInfo;
  std::vector<Ref<SpecificSoundGroup>> m_soundFX;
};

}  // namespace qorv
