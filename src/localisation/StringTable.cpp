#include "localisation/StringTable.h"

#include "simulation/NotBuilt.h"

namespace qorv {

QORV_DESCRIBE(StringTable) {}

std::string StringTable::GetString(const std::string& a_section, const std::string& a_key, bool& a_found) {
  a_found = false;
  return "**" + a_section + "_" + a_key;
}

std::string StringTable::FormatString(const std::string&, const MadlibBlockList&) {
  NotBuilt("StringTable::FormatString");
}

std::string StringTable::FormatString(const std::string&, const MadlibBlock&) {
  NotBuilt("StringTable::FormatString");
}

}  // namespace qorv
