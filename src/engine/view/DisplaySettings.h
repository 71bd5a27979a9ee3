// How the display is driven. Kept with and without a window, which follows them from frame to frame.
#pragma once

namespace qorv {

class DisplaySettings {
 public:
  // How many refreshes of the display a frame takes at least: 0 (as fast as the target rate), 1 or 2.
  static int VerticalSync();
  static void SetVerticalSync(int a_refreshes);
  // Whether the device may switch the display off while nobody touches it.
  static bool MaySleep();
  static void SetMaySleep(bool a_maySleep);
};

}  // namespace qorv
