// Lists the leaderboards that must be set up at the scoring service: one for each PvP band, one for guilds, a global
// one, and twenty for numbered attributes.
#pragma once

#include <string>
#include <vector>

#include "services/scores/Leaderboard.h"

namespace qorv {

struct QorvLeaderboardGen {
  struct Definition {
    std::string ID;
    Leaderboard::SortOrder SortOrder = Leaderboard::SortOrder::Ascending;
    std::vector<std::string> Categories;
  };

  static constexpr const char* GUILD_BOARD = "GuildLeaderboard";
  static std::string GlobalELOBoard();

  static std::vector<Definition> GeneratePOILeaderboards();
  static std::vector<Definition> GenerateGlobalLeaderboards();
};

}  // namespace qorv
