// Which boards the game needs at the scoring service: one for each PvP band, the guilds', the world's, and twenty by
// the numbers of attributes. Whoever sets up the service takes them from here.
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
