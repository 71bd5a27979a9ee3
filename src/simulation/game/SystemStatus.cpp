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
}

SystemStatus::SystemStatus(QSJsonReader& a_reader) {
  a_reader.ProcessObject([this](QSJsonReader& a_reader, const std::string& a_name) {
    if (a_name == "m_dmOffersEnabled") m_dmOffersEnabled = a_reader.ValueAsBool();
    if (a_name == "m_closeFriendsEnabled") m_closeFriendsEnabled = a_reader.ValueAsBool();
    if (a_name == "m_closeFriendsAvailableLvl") m_closeFriendsAvailableLvl = a_reader.ValueAsInt();
    if (a_name == "m_eventsEnabled") m_eventsEnabled = a_reader.ValueAsBool();
    if (a_name == "m_enabledDMOfferTypes") m_enabledDMOfferTypes = a_reader.ValueAsString();
    if (a_name == "m_activeOptionalTutorialIDs") {
      for (const int32_t id : a_reader.ValueAsIntList()) m_activeOptionalTutorialIDs.push_back(id);
    }
  });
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
