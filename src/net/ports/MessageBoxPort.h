// Boxes over everything that ask the player for an answer. The screens install their side.
#pragma once

#include <functional>

#include "foundation/Port.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"

namespace qorv {

class MessageBoxPort : public PortOf<MessageBoxPort> {
 public:
  struct Box {
    Ref<LocalizationText> title;  // may be none, as the arguments of the text
    Ref<LocalizationText> text;
    Ref<MadlibBlock> arguments;
    std::function<void()> onOK;  // or Yes, or the green button
    std::function<void()> onNo;  // or the red one
    bool hasCloseButton = true;  // off: one with OK alone stays until it is answered
  };

  virtual ~MessageBoxPort() = default;
  virtual void QorvOK(Box /*a_box*/) {}
  virtual void QorvYesNo(Box /*a_box*/) {}
  virtual void GreenRed(Box /*a_box*/, Ref<LocalizationText> /*a_greenText*/, Ref<LocalizationText> /*a_redText*/) {}
  // What the operators of the servers have to say.
  virtual void QorvOpsMessage(Ref<LocalizationText> /*a_title*/, const std::string& /*a_opsMessage*/) {}

  static MessageBoxPort& None();
};

}  // namespace qorv
