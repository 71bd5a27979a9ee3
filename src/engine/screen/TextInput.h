// A text field.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/content/BoundEvent.h"
#include "engine/screen/Control.h"
#include "engine/screen/Input.h"

namespace qorv {

class Label;

class TextInput : public Control, public PointerClickHandler {
  QORV_TYPE(TextInput, Control)
 public:
  TextInput() = default;

  // Raised when the text changes, also by code.
  BoundEvent<std::string> onChanged;
  // Raised when the field loses the focus: in the frame of the key that has ended the input, when something else is
  // touched, or when the field is hidden.
  BoundEvent<std::string> onEndEdit;

  const std::string& Text() const { return m_text; }
  void SetText(std::string a_text);

  // Called for each typed UTF-16 unit with the current text, the position and the unit. Returns the unit to insert, or
  // 0 to reject it.
  using Validator = std::function<char16_t(const std::string& a_text, int a_place, char16_t a_unit)>;
  EventToken AddValidator(Validator a_validator);
  void RemoveValidator(EventToken a_token);

  // The maximum length in UTF-16 units; 0: unlimited. Does not apply to SetText.
  int Limit() const { return m_limit; }
  void SetLimit(int a_units) { m_limit = a_units; }

  // The label that shows the text.
  Label* Display() const;
  void SetDisplay(Ref<Label> a_label);

  bool Focused() const;
  // Directs typed text to this field.
  void Focus();
  // Removes the focus and raises onEndEdit.
  void Unfocus();
  // Returns the focused field or null. Phones show their keyboard while there is one.
  static TextInput* Current();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnPointerClick(PointerData& a_data) override;

  // Passes typed text to the focused field. Called once per frame.
  static void TypeNow();

 protected:
  void OnResized(bool a_width, bool a_height) override;
  void OnFieldWritten() override;

 private:
  void Type(std::string_view a_text);
  void Press(KeyCode a_key);
  char16_t Validate(const std::u16string& a_text, char16_t a_unit) const;
  void Remove(size_t a_first, size_t a_end);
  void Change(std::u16string a_text);
  void Show();
  void ShowCaret();
  void KeepInView(float a_caret);

  std::string m_text;
  size_t m_caret = 0;  // position of the caret in UTF-16 units
  int m_limit = 0;
  Ref<Label> m_display;
  Ref<Label> m_placeholder;
  Ref<SceneObject> m_caretMark;
  float m_shift = 0;                                         // distance by which a long text is scrolled to the left
  std::vector<std::pair<uint64_t, Validator>> m_validators;  // with the tokens for RemoveValidator
  uint64_t m_lastToken = 0;
};

}  // namespace qorv
