// Switches with which the game server enables and disables features.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class QSJsonReader;

// How the offers of a group are presented.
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
  int32_t m_closeFriendsAvailableLvl = 0;  // required town level
  bool m_eventsEnabled = false;
  std::string m_enabledDMOfferTypes;  // comma-separated names; parsed on the first call of IsDMGroupEnabled
  std::vector<int32_t> m_activeOptionalTutorialIDs;

 private:
  mutable std::optional<std::vector<DMOfferGroupType>> m_enabledGroups;
};

}  // namespace qorv
