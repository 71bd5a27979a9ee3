// Shows message boxes above all screens. Implemented by QorvPlatformMessageBox, and by PlainMessageBox if that cannot
// be shown.
#pragma once

#include <functional>

#include "foundation/Port.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"

namespace qorv {

class MessageBoxPort : public PortOf<MessageBoxPort> {
 public:
  struct Box {
    Ref<LocalizationText> title = nullptr;  // title and arguments may be null
    Ref<LocalizationText> text = nullptr;
    Ref<MadlibBlock> arguments = nullptr;
    std::function<void()> onOK = nullptr;  // also for Yes and the green button
    std::function<void()> onNo = nullptr;  // also for the red button
    bool hasCloseButton = true;            // if false, the player must press a button
    bool isFinal = false;                  // for questions about something that cannot be undone: ignores late taps
  };

  virtual ~MessageBoxPort() = default;
  // Shows a text with an OK button. Does nothing if a_text is null.
  void ShowMessage(Ref<LocalizationText> a_text, Ref<MadlibBlock> a_arguments = nullptr);
  virtual void QorvOK(Box /*a_box*/) {}
  virtual void QorvYesNo(Box /*a_box*/) {}
  virtual void GreenRed(Box /*a_box*/, Ref<LocalizationText> /*a_greenText*/, Ref<LocalizationText> /*a_redText*/) {}
  // Shows a message from the operators of the servers.
  virtual void QorvOpsMessage(Ref<LocalizationText> /*a_title*/, const std::string& /*a_opsMessage*/) {}
};

}  // namespace qorv
