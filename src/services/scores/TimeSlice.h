// The period for which scores of a board count.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace qorv {

enum class TimeSlice : int32_t { Today, Week, Month, AllTime };

// As the service calls it. Texts that name none are today.
std::string KeyOf(TimeSlice a_slice);
TimeSlice TimeSliceOf(std::string_view a_key);

}  // namespace qorv
