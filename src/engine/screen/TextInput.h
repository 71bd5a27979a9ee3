// A field that the player writes into.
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

  // Raised when the text changes, whoever changed it.
  BoundEvent<std::string> onChanged;
  // Raised when the field stops taking what is typed: in the same frame as the key that ended it, or when something
  // else was touched.
  BoundEvent<std::string> onEndEdit;

  const std::string& Text() const { return m_text; }
  void SetText(std::string a_text);

  // Asked for each 16-bit unit that is typed, one after the other: with the text so far, the place and the unit, they
  // answer the unit to insert, or 0 for none.
  using Validator = std::function<char16_t(const std::string& a_text, int a_place, char16_t a_unit)>;
  EventToken AddValidator(Validator a_validator);
  void RemoveValidator(EventToken a_token);

  // In 16-bit units; 0: none. Text set by code may be longer.
  int Limit() const { return m_limit; }
  void SetLimit(int a_units) { m_limit = a_units; }

  // The label that shows the text.
  Label* Display() const;
  void SetDisplay(Ref<Label> a_label);

  bool Focused() const;
  // From now on it gets what is typed.
  void Focus();
  // Ends the edit.
  void Leave();
  // The field that is focused, or none: a phone shows its keyboard for it.
  static TextInput* Current();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnPointerClick(PointerData& a_data) override;

  // The step of the frame: hands over what was typed.
  static void TypeNow();

 protected:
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
  size_t m_caret = 0;  // place in 16-bit units
  int m_limit = 0;
  Ref<Label> m_display;
  Ref<Label> m_placeholder;
  Ref<SceneObject> m_caretMark;
  float m_shift = 0;                                         // by which a long text is pulled to the left
  std::vector<std::pair<uint64_t, Validator>> m_validators;  // with their tokens
  uint64_t m_lastToken = 0;
};

}  // namespace qorv
