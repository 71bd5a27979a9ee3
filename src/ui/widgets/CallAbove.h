// On a button of a piece that several screens use: a tap calls a method of the screen, the nearest component above that
// has one of that name.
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

  // Set in the tree.
  std::string m_method;
};

}  // namespace qorv
