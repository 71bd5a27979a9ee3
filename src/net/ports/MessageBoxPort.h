// Boxes over everything that ask the player for an answer. The screens install their side.
#pragma once

#include <functional>

#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"

namespace qorv {

class MessageBoxPort {
 public:
  struct Box {
    Ref<LocalizationText> title;  // may be none, as the arguments of the text
    Ref<LocalizationText> text;
    Ref<MadlibBlock> arguments;
    std::function<void()> onOK;  // or Yes
    std::function<void()> onNo;
    bool hasCloseButton = true;
  };

  virtual ~MessageBoxPort() = default;
  virtual void QorvOK(Box /*a_box*/) {}
  virtual void QorvYesNo(Box /*a_box*/) {}

  static MessageBoxPort& Installed();  // never none
  static void Install(MessageBoxPort* a_port);
};

}  // namespace qorv
