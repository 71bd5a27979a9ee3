// The details of an event with a map of its own: the map itself, in place of a picture, with its points and a bar.
#pragma once

#include "ui/events/ActiveEventEntry.h"

namespace qorv {

class MapEventsDetailsPanel final : public ActiveEventEntry {
  QORV_TYPE(MapEventsDetailsPanel, ActiveEventEntry)
 public:
  MapEventsDetailsPanel();
  ~MapEventsDetailsPanel() override;

  void Init(Ref<QorvEventInstance> a_event, ActiveEventsUI* a_parentUI) override;
  void OnShopButtonClicked() override;
  void OnMapLoadComplete();
};

}  // namespace qorv
