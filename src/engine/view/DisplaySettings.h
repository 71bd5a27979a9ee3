// Settings of the display. The window, if there is one, applies them in each frame.
#pragma once

namespace qorv {

class DisplaySettings {
 public:
  // The minimum number of display refreshes per frame: 0 (no vertical sync), 1 or 2.
  static int VerticalSync();
  static void SetVerticalSync(int a_refreshes);
  // Whether the device may turn off the display while the player is inactive.
  static bool MaySleep();
  static void SetMaySleep(bool a_maySleep);
};

}  // namespace qorv
