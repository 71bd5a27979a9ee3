// Loads the players in `content/players` in the form that the game server sends: {"Obj": {...}}. Instead of a town's
// record, the file can refer to a .town file in `content/towns`, with additional fields that cannot be drawn:
//
//   "Town": {"picture": "Home", "AllCitizens": [...]}
#pragma once

#include <string>

#include "foundation/Ref.h"

namespace qorv {

class PlayerData;

// Throws if a file is missing or invalid.
std::string ReadPlayerRecord(const std::string& a_content, const std::string& a_name);
Ref<PlayerData> ReadPlayer(const std::string& a_content, const std::string& a_name);

}  // namespace qorv
