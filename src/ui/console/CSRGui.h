// The interface of the console window for CSRManager.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class CSRGui : public Component {
  QORV_TYPE(CSRGui, Component)
 public:
  Event<> OnClose;  // raised when the window closes itself
  virtual void OnNewMessage(const std::string& a_msg) = 0;
  virtual void PopulateCSRLogs(const std::vector<std::string>& a_msgs) = 0;

 protected:
  CSRGui() = default;
};

}  // namespace qorv
