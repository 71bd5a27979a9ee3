#include "ui/base/boxes/DesktopQuestion.h"

#include <memory>

#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"

namespace qorv {

// The buttons' callbacks share ownership of a_answer. If the box is reused for another message, the callbacks are
// destroyed, and the use count shows that no answer can come any more.
static Ref<MessageBox> Open(const Ref<LocalizationText>& a_title, const Ref<LocalizationText>& a_question,
                            const Ref<MadlibBlock>& a_madlibs, const std::vector<Ref<LocalizationText>>& a_buttons,
                            const std::shared_ptr<int32_t>& a_answer) {
  auto* box = MainUICanvas::HasInstance() ? As<QorvPlatformMessageBox>(MessageBox::Open()) : nullptr;
  if (!box) return nullptr;
  MessageBox::ButtonConfigs buttons;
  for (size_t i = 0; i < a_buttons.size(); ++i) {
    const auto answer = [a_answer, i] { *a_answer = static_cast<int32_t>(i); };
    buttons.emplace_back(MessageBox::ButtonConfig(answer, a_buttons[i]));
  }
  box->InitMessageBox(a_title, a_question, nullptr, a_madlibs, nullptr, true, buttons);
  box->SetStaysUntilAnswered(true);  // like a native dialog, it must not be closed by the game
  return box;
}

Routine DesktopQuestion::AskCR(Ref<LocalizationText> a_title, Ref<LocalizationText> a_question,
                               Ref<MadlibBlock> a_madlibs, std::vector<Ref<LocalizationText>> a_buttons,
                               int32_t& a_answer) {
  const auto answer = std::make_shared<int32_t>(c_none);
  const Ref<MessageBox> box = Open(a_title, a_question, a_madlibs, a_buttons, answer);
  co_await While([&] { return *answer == c_none && box && box->Owner().Active() && answer.use_count() > 1; });
  a_answer = *answer;
}

}  // namespace qorv
