#include "services/scores/TimeSlice.h"

namespace qorv {

static constexpr const char* c_keys[] = {"Today", "This Week", "This Month", "Eternal"};

std::string KeyOf(TimeSlice a_slice) {
  return c_keys[static_cast<size_t>(a_slice)];
}

TimeSlice TimeSliceOf(std::string_view a_key) {
  for (const TimeSlice slice : {TimeSlice::Week, TimeSlice::Month, TimeSlice::AllTime}) {
    if (a_key == c_keys[static_cast<size_t>(slice)]) return slice;
  }
  return TimeSlice::Today;
}

}  // namespace qorv
