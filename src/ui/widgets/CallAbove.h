// For buttons in templates that several screens share: a tap calls the method m_method of the nearest component that
// has it, searching from this object upwards through its parents.
#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace qorv {

class CallAbove final : public Component {
  QORV_TYPE(CallAbove, Component)
 public:
  void OnCreated() override;

 private:
  void Call();

  // Set by the .tree file.
  std::string m_method;
};

}  // namespace qorv
