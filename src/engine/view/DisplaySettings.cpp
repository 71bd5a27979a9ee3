#include "engine/view/DisplaySettings.h"

#include <algorithm>

namespace qorv {

static int s_verticalSync = 1;
static bool s_maySleep = true;

int DisplaySettings::VerticalSync() {
  return s_verticalSync;
}
void DisplaySettings::SetVerticalSync(int a_refreshes) {
  s_verticalSync = std::clamp(a_refreshes, 0, 2);
}
bool DisplaySettings::MaySleep() {
  return s_maySleep;
}
void DisplaySettings::SetMaySleep(bool a_maySleep) {
  s_maySleep = a_maySleep;
}

}  // namespace qorv
