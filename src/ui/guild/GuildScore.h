// The rating that players see: what the servers count, and so much more for each rank.
#pragma once

#include <cstdint>

namespace qorv {

struct GuildScore {
  static int64_t Of(int32_t a_rating, int32_t a_rank);
  // As leaderboards store it: the rank in the upper half, the rating in the lower one.
  static int64_t Of(int64_t a_score) { return Of(static_cast<int32_t>(a_score), static_cast<int32_t>(a_score >> 32)); }
};

}  // namespace qorv
