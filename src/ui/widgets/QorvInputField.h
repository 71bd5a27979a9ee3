// The game's text field, and what keeps characters out of it that other players might not see: everything outside of
// the first plane of Unicode, such as emoji.
#pragma once

#include "engine/screen/TextInput.h"

namespace qorv {

class QorvInputField final : public TextInput {
  QORV_TYPE(QorvInputField, TextInput)
};

struct InputFieldValidator {
  // For TextInput::AddValidator.
  static const TextInput::Validator& Get();
  // The 16-bit unit, or 0 when it is refused.
  static char16_t InputValidate(char16_t a_unit);
};

}  // namespace qorv
