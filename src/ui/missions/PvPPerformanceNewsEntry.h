// Newspaper entry for the player's results against other players: the average number of stars and the rating, with
// their changes since the last report.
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
  // Set by the .tree file. Each may be null.
  Ref<Label> m_starAvgTxt;
  Ref<Label> m_starDeltaTxt;
  Ref<Label> m_eloTxt;
  Ref<Label> m_eloDeltaTxt;
};

}  // namespace qorv
