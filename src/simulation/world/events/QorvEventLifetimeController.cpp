/*
 * Describes the lifetime controller templates and builds the data on which they decide.
 */
#include "simulation/world/events/QorvEventLifetimeController.h"

#include "foundation/types/Describe.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/events/WorldEvent.h"

namespace qorv {

QORV_DESCRIBE(QorvEventUpdateData) {}
QORV_DESCRIBE(QorvEventLifetimeControllerTemplate) {
  QORV_FIELDS(TemplateID);
}
QORV_DESCRIBE(CSROverrideLifetimeControllerTemplate) {}

// Only the player and the time are set here; the caller adds the event list and mission event if
// the decision needs them.
QorvEventUpdateData::QorvEventUpdateData(Ref<qorv::PlayerData> a_playerData, DateTime a_utcNow)
    : PlayerData(std::move(a_playerData)), UTCNow(a_utcNow) {}
QorvEventUpdateData::~QorvEventUpdateData() = default;

}  // namespace qorv
