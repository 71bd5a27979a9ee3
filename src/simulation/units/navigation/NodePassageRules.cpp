#include "simulation/units/navigation/NodePassageRules.h"

#include <fmt/format.h>

namespace qorv {

std::string NodePassageRules::ToString() const {
  return fmt::format("[IgnoreGates={},WallThreshold={},UseIntermediate={}]", m_ignoreGates ? "True" : "False",
                     m_wallThreshold, m_canUseIntermediateNodes ? "True" : "False");
}

}  // namespace qorv
