// Calculates the displayed score: the rating plus a fixed amount per rank.
#pragma once

#include <cstdint>

namespace qorv {

struct GuildScore {
  static int64_t Of(int32_t a_rating, int32_t a_rank);
  // For leaderboard scores, which contain the rank in the upper 32 bits and the rating in the lower ones.
  static int64_t Of(int64_t a_score) { return Of(static_cast<int32_t>(a_score), static_cast<int32_t>(a_score >> 32)); }
};

}  // namespace qorv
