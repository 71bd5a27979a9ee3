#include "ui/widgets/QorvInputField.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(QorvInputField) {}

// Rejects surrogates, which form a character outside of the Basic Multilingual Plane in pairs.
char16_t InputFieldValidator::InputValidate(char16_t a_unit) {
  return a_unit >= 0xD800 && a_unit <= 0xDFFF ? u'\0' : a_unit;
}

const TextInput::Validator& InputFieldValidator::Get() {
  static const TextInput::Validator validator = [](const std::string& /*a_text*/, int /*a_place*/, char16_t a_unit) {
    return InputValidate(a_unit);
  };
  return validator;
}

}  // namespace qorv
