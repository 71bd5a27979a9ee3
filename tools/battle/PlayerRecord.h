// The players in `content/players`, as the game server sends them: {"Obj": {...}}. In place of the record of a town,
// the file may name a picture of `content/towns`, alone or with what belongs to the town but cannot be drawn:
//
//   "Town": {"picture": "Home", "AllCitizens": [...]}
#pragma once

#include <string>

#include "foundation/Ref.h"

namespace qorv {

class PlayerData;

// Throws when a file is missing or damaged.
std::string ReadPlayerRecord(const std::string& a_content, const std::string& a_name);
Ref<PlayerData> ReadPlayer(const std::string& a_content, const std::string& a_name);

}  // namespace qorv
