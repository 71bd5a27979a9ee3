// Shows, on a desktop, the questions that platform plug-ins ask through native dialogs on a phone.
//
//   int32_t answer = DesktopQuestion::c_none;
//   co_await Through(DesktopQuestion::AskCR(title, question, nullptr, {yes, later}, answer));
#pragma once

#include <cstdint>
#include <vector>

#include "engine/routines/Routine.h"

namespace qorv {

class LocalizationText;
class MadlibBlock;

struct DesktopQuestion {
  static constexpr int32_t c_none = -1;  // closed without an answer, or no canvas exists yet

  // Shows up to three buttons and sets a_answer to the index of the pressed one. Finishes when the box is closed, by
  // whatever means.
  static Routine AskCR(Ref<LocalizationText> a_title, Ref<LocalizationText> a_question, Ref<MadlibBlock> a_madlibs,
                       std::vector<Ref<LocalizationText>> a_buttons, int32_t& a_answer);
};

}  // namespace qorv
