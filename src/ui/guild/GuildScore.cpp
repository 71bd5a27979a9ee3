#include "ui/guild/GuildScore.h"

#include "ui/base/GameSettings.h"
#include "ui/ranks/RankSettings.h"

namespace qorv {

int64_t GuildScore::Of(int32_t a_rating, int32_t a_rank) {
  return a_rating + int64_t{a_rank} * GameSettings::Ranks().EloAmountRankMultiplier();
}

}  // namespace qorv
