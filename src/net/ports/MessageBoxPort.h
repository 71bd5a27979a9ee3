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
    Ref<LocalizationText> title = nullptr;  // may be none, as the arguments of the text
    Ref<LocalizationText> text = nullptr;
    Ref<MadlibBlock> arguments = nullptr;
    std::function<void()> onOK = nullptr;  // or Yes, or the green button
    std::function<void()> onNo = nullptr;  // or the red one
    bool hasCloseButton = true;            // off: one with OK alone stays until it is answered
  };

  virtual ~MessageBoxPort() = default;
  // With OK alone. Nobody waits for it; without a text there is no box.
  void Tell(Ref<LocalizationText> a_text, Ref<MadlibBlock> a_arguments = nullptr);
  virtual void QorvOK(Box /*a_box*/) {}
  virtual void QorvYesNo(Box /*a_box*/) {}
  virtual void GreenRed(Box /*a_box*/, Ref<LocalizationText> /*a_greenText*/, Ref<LocalizationText> /*a_redText*/) {}
  // What the operators of the servers have to say.
  virtual void QorvOpsMessage(Ref<LocalizationText> /*a_title*/, const std::string& /*a_opsMessage*/) {}

  static MessageBoxPort& None();
};

}  // namespace qorv
