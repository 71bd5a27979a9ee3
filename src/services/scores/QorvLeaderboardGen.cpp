/*
 * Builds the definitions of the leaderboards from the PvP bands and from fixed names; nothing is
 * sent from here.
 */
#include "services/scores/QorvLeaderboardGen.h"

#include "foundation/text/Fill.h"
#include "simulation/world/PvPRankManager.h"

namespace qorv {

std::string QorvLeaderboardGen::GlobalELOBoard() {
  return PvPRankManager::s_globalELOBoard;
}

std::vector<QorvLeaderboardGen::Definition> QorvLeaderboardGen::GeneratePOILeaderboards() {
  const std::vector<std::string> categories{"SR"};
  std::vector<Definition> boards;
  const auto add = [&boards](std::string a_id, std::vector<std::string> a_categories) {
    boards.push_back({std::move(a_id), Leaderboard::SortOrder::Ascending, std::move(a_categories)});
  };
  const auto ranks = New<PvPRankManager>();
  // Without a manifest the band boards are left out, but the guild and attribute boards are still
  // listed.
  if (ranks->Manifest) {
    for (const Ref<PvPBandTemplate>& band : ranks->Manifest->PvPBandTemplates) {
      // Bands with an ID below 1 get no board.
      if (band->ID >= 1) add(PvPRankManager::GetBandLeaderboardName(band->ID), categories);
    }
  }
  add(GUILD_BOARD, categories);
  // Two times ten names, from "MM_RANK_attribute4_desc_BY_attribute1_1" to
  // "MM_RANK_attribute5_desc_BY_attribute1_10", all without categories.
  for (const int32_t first : {4, 5}) {
    for (int32_t second = 1; second <= 10; ++second) {
      add(Fill("MM_RANK_attribute{0}_desc_BY_attribute1_{1}", first, second), {});
    }
  }
  return boards;
}

std::vector<QorvLeaderboardGen::Definition> QorvLeaderboardGen::GenerateGlobalLeaderboards() {
  return {{GlobalELOBoard(), Leaderboard::SortOrder::Ascending, {}}};
}

}  // namespace qorv
