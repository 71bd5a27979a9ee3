// The game's text field, and a validator that rejects characters outside of Unicode's Basic Multilingual Plane, such as
// emoji, because other players' devices may be unable to show them.
#pragma once

#include "engine/screen/TextInput.h"

namespace qorv {

class QorvInputField final : public TextInput {
  QORV_TYPE(QorvInputField, TextInput)
};

struct InputFieldValidator {
  // The argument for TextInput::AddValidator.
  static const TextInput::Validator& Get();
  // Returns the UTF-16 code unit, or 0 if it is rejected.
  static char16_t InputValidate(char16_t a_unit);
};

}  // namespace qorv
