#include "ui/events/MapEventsDetailsPanel.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(MapEventsDetailsPanel) {}

MapEventsDetailsPanel::MapEventsDetailsPanel() = default;
MapEventsDetailsPanel::~MapEventsDetailsPanel() = default;

void MapEventsDetailsPanel::Init(Ref<QorvEventInstance> /*a_event*/, ActiveEventsUI* /*a_parentUI*/) {
  NotBuilt("MapEventsDetailsPanel::Init");
}
void MapEventsDetailsPanel::OnShopButtonClicked() {
  NotBuilt("MapEventsDetailsPanel::OnShopButtonClicked");
}
void MapEventsDetailsPanel::OnMapLoadComplete() {
  NotBuilt("MapEventsDetailsPanel::OnMapLoadComplete");
}

}  // namespace qorv
