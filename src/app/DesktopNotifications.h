// Shows notifications with the desktop's service for them. A click on one brings the game to the front.
#pragma once

namespace qorv {

class DesktopNotifications {
 public:
  // Installs the NotificationPort, unless the desktop has no such service. Call it after the window was opened, on the
  // main thread.
  static void Open();
};

}  // namespace qorv
