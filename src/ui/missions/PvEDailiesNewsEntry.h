// In the newspaper: the points of the map that are targets today, and when there are new ones.
#pragma once

#include <vector>

#include "engine/routines/Routine.h"
#include "ui/missions/NewspaperEntry.h"

namespace qorv {

class DailyTownDetails;
class Label;

class PvEDailiesNewsEntry final : public NewspaperEntry {
  QORV_TYPE(PvEDailiesNewsEntry, NewspaperEntry)
 public:
  PvEDailiesNewsEntry();
  ~PvEDailiesNewsEntry() override;

  bool Init() override;
  void OnClicked() override;

  void OnEnabled() override;

 private:
  Routine UpdateTimeCR();

  // Set in the tree; each may be missing.
  std::vector<Ref<DailyTownDetails>> m_activeDailies;
  Ref<SceneObject> m_allClearTransform;
  Ref<SceneObject> m_timeTransform;
  Ref<Label> m_timeLeftTxt;
  Ref<SceneObject> m_meteorTownsEntry;
  Ref<SceneObject> m_noMeteorsEntry;

  RoutineHandle m_timeCR;
};

}  // namespace qorv
