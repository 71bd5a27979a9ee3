// Switches by which the game server turns features on and off.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class QSJsonReader;

// How the offers of a group are shown.
enum class DMOfferGroupType : int32_t { Invalid, Single, Multiple, AlaCarte, Random };
QORV_ENUM(DMOfferGroupType)

class SystemStatus : public Object {
  QORV_TYPE(SystemStatus, Object)
 public:
  SystemStatus() = default;
  explicit SystemStatus(QSJsonReader& a_reader);

  bool IsDMGroupEnabled(DMOfferGroupType a_kind) const;

  bool m_dmOffersEnabled = false;
  bool m_closeFriendsEnabled = false;
  int32_t m_closeFriendsAvailableLvl = 0;  // the town level that they need
  bool m_eventsEnabled = false;
  std::string m_enabledDMOfferTypes;  // names with commas between them; read at the first question
  std::vector<int32_t> m_activeOptionalTutorialIDs;

 private:
  mutable std::optional<std::vector<DMOfferGroupType>> m_enabledGroups;
};

}  // namespace qorv
