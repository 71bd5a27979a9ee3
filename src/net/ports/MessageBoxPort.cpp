#include "net/ports/MessageBoxPort.h"

namespace qorv {

void MessageBoxPort::ShowMessage(Ref<LocalizationText> a_text, Ref<MadlibBlock> a_arguments) {
  if (!a_text) return;
  Box box;
  box.text = std::move(a_text);
  box.arguments = std::move(a_arguments);
  QorvOK(std::move(box));
}

}  // namespace qorv
