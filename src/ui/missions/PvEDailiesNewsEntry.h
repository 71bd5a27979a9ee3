// Newspaper entry for today's target points on the map, and the time until they change.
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
  void ShowPoints();
  Routine UpdateCR();

  // Set by the .tree file. Each may be null.
  std::vector<Ref<DailyTownDetails>> m_activeDailies;
  Ref<SceneObject> m_allClearTransform;
  Ref<SceneObject> m_timeTransform;
  Ref<Label> m_timeLeftTxt;
  Ref<SceneObject> m_meteorTownsEntry;
  Ref<SceneObject> m_noMeteorsEntry;

  RoutineHandle m_updateCR;
};

}  // namespace qorv
