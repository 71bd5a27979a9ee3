// What a phone's own plug-ins ask the player, asked by those that stand in for them on a desktop.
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
  static constexpr int32_t c_none = -1;  // closed, or there is no screen yet on which to ask

  // Up to three buttons; the answer is the index of one of them. It waits until the box is gone, whoever takes it away.
  static Routine AskCR(Ref<LocalizationText> a_title, Ref<LocalizationText> a_question, Ref<MadlibBlock> a_madlibs,
                       std::vector<Ref<LocalizationText>> a_buttons, int32_t& a_answer);
};

}  // namespace qorv
