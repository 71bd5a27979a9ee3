// Shows notifications on the desktop, outside the game's window. Implemented by DesktopNotifications, which is
// installed only if the desktop has a service for notifications.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "foundation/Port.h"

namespace qorv {

class NotificationPort : public PortOf<NotificationPort> {
 public:
  virtual ~NotificationPort() = default;
  // Replaces a notification with the same id. a_onClicked is called on the main thread, at most once, and not after the
  // notification has been removed.
  virtual void Show(int32_t /*a_id*/, const std::string& /*a_title*/, const std::string& /*a_text*/,
                    std::function<void()> /*a_onClicked*/) {}
  virtual void Remove(int32_t /*a_id*/) {}  // does nothing if it is not shown
};

}  // namespace qorv
