#include "simulation/game/SystemStatus.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "foundation/types/Enum.h"
#include "serialization/json/QSJsonReader.h"

namespace qorv {

QORV_DESCRIBE_ENUM(DMOfferGroupType) {
  QORV_MEMBERS(DMOfferGroupType, Invalid, Single, Multiple, AlaCarte, Random);
}
QORV_DESCRIBE(SystemStatus) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_dmOffersEnabled, m_closeFriendsEnabled, m_closeFriendsAvailableLvl, m_eventsEnabled,
              m_enabledDMOfferTypes, m_activeOptionalTutorialIDs);
}

SystemStatus::SystemStatus(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

bool SystemStatus::IsDMGroupEnabled(DMOfferGroupType a_kind) const {
  if (!m_enabledGroups) {
    m_enabledGroups.emplace();
    const TypeInfo& kinds = TypeOf<DMOfferGroupType>();
    for (std::string_view rest = m_enabledDMOfferTypes; !rest.empty();) {
      const size_t end = std::min(rest.find(','), rest.size());
      for (const EnumMember& kind : kinds.Members()) {
        if (kind.name == rest.substr(0, end)) m_enabledGroups->push_back(static_cast<DMOfferGroupType>(kind.value));
      }
      rest.remove_prefix(std::min(end + 1, rest.size()));
    }
  }
  return std::ranges::count(*m_enabledGroups, a_kind) > 0;
}

}  // namespace qorv
