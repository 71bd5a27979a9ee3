// The period for which the scores of a leaderboard count.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace qorv {

enum class TimeSlice : int32_t { Today, Week, Month, AllTime };

// Convert to and from the names of the scoring service. Unknown names map to TimeSlice::Today.
std::string KeyOf(TimeSlice a_slice);
TimeSlice TimeSliceOf(std::string_view a_key);

}  // namespace qorv
