// Defines when a download counts as stalled: if it makes too little progress within a period of time.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

struct Rate {
  uint32_t Amount = 0;
  uint32_t Time = 0;  // seconds
};

enum class StallDetectionType { Size, Progress };

class StallDetection : public Object {
 public:
  Rate MinimumByteRate{30, 5};
  Rate MinimumProgressRate{1, 5};  // in percent
  uint32_t DownloadSize = 0;       // in bytes; 0: unknown
  StallDetectionType Type = StallDetectionType::Size;
};

}  // namespace qorv
