// In the newspaper: how the player's fights went since he was last here.
#pragma once

#include "ui/missions/NewspaperEntry.h"

namespace qorv {

class Label;

class PvPPerformanceNewsEntry final : public NewspaperEntry {
  QORV_TYPE(PvPPerformanceNewsEntry, NewspaperEntry)
 public:
  PvPPerformanceNewsEntry();
  ~PvPPerformanceNewsEntry() override;

  bool Init() override;
  void OnClicked() override;

 private:
  // Set in the tree; each may be missing.
  Ref<Label> m_starAvgTxt;
  Ref<Label> m_starDeltaTxt;
  Ref<Label> m_eloTxt;
  Ref<Label> m_eloDeltaTxt;
};

}  // namespace qorv
