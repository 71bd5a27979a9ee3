#include "engine/screen/TextInput.h"

#include <algorithm>
#include <climits>

#include "engine/screen/Canvas.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/text/Utf16.h"
#include "foundation/types/Describe.h"

namespace qorv {

namespace {

Ref<TextInput> s_focused;

bool IsFirstHalf(char16_t a_unit) {
  return a_unit >= 0xd800 && a_unit < 0xdc00;
}
bool IsSecondHalf(char16_t a_unit) {
  return a_unit >= 0xdc00 && a_unit < 0xe000;
}

// Zero width joiners and variation selectors connect or change emoji, and are invisible without them.
bool BelongsToEmoji(char16_t a_unit) {
  return a_unit == 0x200d || (a_unit >= 0xfe00 && a_unit <= 0xfe0f);
}

}  // namespace

QORV_DESCRIBE(TextInput) {
  type.Namespace("Engine");
  type.Add("text", &Self::m_text).Then<&ScreenPart::FieldWasWritten>();
  type.Add("limit", &Self::m_limit);
  type.Add("display", &Self::m_display).Then<&ScreenPart::FieldWasWritten>();
  type.Add("placeholder", &Self::m_placeholder).Then<&ScreenPart::FieldWasWritten>();
  QORV_FIELDS(onChanged, onEndEdit);
}

void TextInput::SetText(std::string a_text) {
  if (a_text == m_text) return;
  m_text = std::move(a_text);
  m_caret = Utf16Length(m_text);
  Show();
  onChanged.Raise(m_text);
}

Label* TextInput::Display() const {
  return m_display.Get();
}

void TextInput::SetDisplay(Ref<Label> a_label) {
  m_display = std::move(a_label);
  Show();
}

bool TextInput::Focused() const {
  return s_focused.Get() == this;
}
TextInput* TextInput::Current() {
  return s_focused.Get();
}

void TextInput::Focus() {
  if (Focused() || !Usable()) return;
  Pointers::Select(&Owner());
  if (s_focused) s_focused->Unfocus();
  s_focused = this;
  m_caret = Utf16Length(m_text);
  ShowCaret();
}

void TextInput::Unfocus() {
  if (!Focused()) return;
  s_focused = nullptr;  // set first, since a listener may focus the field again
  ShowCaret();
  onEndEdit.Raise(m_text);
}

void TextInput::OnEnabled() {
  Control::OnEnabled();
  Show();
}

void TextInput::OnDisabled() {
  Control::OnDisabled();
  Unfocus();
}

void TextInput::OnResized(bool a_width, bool /*a_height*/) {
  if (a_width && Focused()) ShowCaret();
}

void TextInput::OnFieldWritten() {
  Control::OnFieldWritten();
  Show();
}

void TextInput::OnPointerClick(PointerData& a_data) {
  if (!Focused()) return Focus();
  if (!m_display) return;
  const Canvas* canvas = m_display->Place().GetCanvas();
  Vector2 at;
  if (!Canvas::ScreenToLocal(m_display->Place(), a_data.at, canvas ? canvas->Root().GetCamera() : nullptr, at)) return;
  m_caret = static_cast<size_t>(m_display->PlaceAt(at));
  ShowCaret();
}

void TextInput::TypeNow() {
  const std::vector<Typed> typed = Input::TypedNow();
  for (const Typed& now : typed) {
    const Ref<TextInput> field = s_focused;
    if (!field) return;
    if (now.key == KeyCode::Count) {
      field->Type(now.text);
    } else {
      field->Press(now.key);
    }
  }
}

EventToken TextInput::AddValidator(Validator a_validator) {
  m_validators.emplace_back(++m_lastToken, std::move(a_validator));
  return {m_lastToken};
}
void TextInput::RemoveValidator(EventToken a_token) {
  std::erase_if(m_validators, [&](const auto& a_entry) { return a_entry.first == a_token.number; });
}

char16_t TextInput::Validate(const std::u16string& a_text, char16_t a_unit) const {
  if (m_validators.empty()) return a_unit;
  const std::string text = ToUtf8(a_text);
  const auto validators = m_validators;
  for (const auto& [token, validator] : validators) {
    if (a_unit == 0) break;
    a_unit = validator(text, static_cast<int>(m_caret), a_unit);
  }
  return a_unit;
}

void TextInput::Type(std::string_view a_text) {
  std::u16string text = ToUtf16(m_text);
  const std::u16string typed = ToUtf16(a_text);
  bool wasRejected = false;
  for (size_t i = 0; i < typed.size(); ++i) {
    if (wasRejected && BelongsToEmoji(typed[i])) continue;
    const bool isPair = IsFirstHalf(typed[i]) && i + 1 < typed.size();
    std::u16string units;
    for (char16_t unit : std::u16string_view(typed).substr(i, isPair ? 2 : 1)) {
      if (unit < ' ') continue;
      if (const char16_t valid = Validate(text, unit)) units += valid;
    }
    if (isPair) ++i;
    wasRejected = units.empty() || (isPair && units.size() < 2);  // also if only half of a surrogate pair is valid
    if (wasRejected) continue;
    if (m_limit > 0 && text.size() + units.size() > static_cast<size_t>(m_limit)) break;
    m_caret = std::min(m_caret, text.size());
    text.insert(m_caret, units);
    m_caret += units.size();
  }
  Change(std::move(text));
}

void TextInput::Press(KeyCode a_key) {
  const std::u16string text = ToUtf16(m_text);
  m_caret = std::min(m_caret, text.size());
  const size_t before = m_caret - (m_caret > 0 ? 1 : 0) - (m_caret > 1 && IsSecondHalf(text[m_caret - 1]) ? 1 : 0);
  size_t after = std::min(m_caret + 1, text.size());
  if (after < text.size() && IsSecondHalf(text[after])) ++after;
  switch (a_key) {
    case KeyCode::Return:
    case KeyCode::KeypadEnter:
      Unfocus();
      return;
    case KeyCode::Escape:
      Input::Use(a_key);  // keeps the key from closing the window as well
      Unfocus();
      return;
    case KeyCode::Backspace:
      Remove(before, m_caret);
      return;
    case KeyCode::Delete:
      Remove(m_caret, after);
      return;
    case KeyCode::Left:
      m_caret = before;
      break;
    case KeyCode::Right:
      m_caret = after;
      break;
    case KeyCode::Home:
      m_caret = 0;
      break;
    case KeyCode::End:
      m_caret = text.size();
      break;
    default:
      return;
  }
  ShowCaret();
}

void TextInput::Remove(size_t a_first, size_t a_end) {
  std::u16string text = ToUtf16(m_text);
  text.erase(a_first, a_end - a_first);
  m_caret = a_first;
  Change(std::move(text));
}

void TextInput::Change(std::u16string a_text) {
  std::string text = ToUtf8(a_text);
  if (text == m_text) return;
  m_text = std::move(text);
  Show();
  onChanged.Raise(m_text);
}

void TextInput::Show() {
  if (m_display) {
    m_display->SetRichText(false);
    m_display->SetWraps(false);
    m_display->SetText(m_text);
  }
  if (m_placeholder) m_placeholder->SetEnabled(m_text.empty());
  ShowCaret();
}

// Shows the caret as a thin line in the colour of the text.
void TextInput::ShowCaret() {
  if (!m_display) return;
  if (!Focused()) {
    if (m_caretMark) m_caretMark->SetActive(false);
    KeepInView(m_display->Place().Area().x);
    return;
  }
  constexpr float c_width = 2;
  Label& label = *m_display;
  if (!m_caretMark) {
    m_caretMark = SceneObject::New("Caret", &label.Owner());
    m_caretMark->MakeRect();
    Picture* line = m_caretMark->Add<Picture>();
    line->SetTakesHits(false);
  }
  m_caretMark->Get<Picture>()->SetColor(label.GetColor());
  m_caretMark->SetActive(true);
  const Rect at = label.CaretAt(static_cast<int>(m_caret));
  ScreenRect& rect = *m_caretMark->Rect();
  const Vector2 pivot = label.Place().Pivot();
  rect.SetAnchors(pivot, pivot);
  rect.SetPivot({0.5f, 0});
  rect.SetSizeDelta({c_width, at.height});
  rect.SetAt(at.Min());
  KeepInView(at.x);
}

// Scrolls a text that is wider than the field, so that the caret remains visible.
void TextInput::KeepInView(float a_caret) {
  ScreenRect& rect = m_display->Place();
  const Rect area = rect.Area();
  const float hidden = m_display->CaretAt(INT_MAX).x - area.Max().x;
  const float shift = std::max(std::min(std::clamp(m_shift, a_caret - area.Max().x, a_caret - area.x), hidden), 0.0f);
  if (shift != m_shift) rect.SetAtX(rect.At().x + m_shift - shift);
  m_shift = shift;
  if (rect.Owner().IsTemplate()) return;
  // The mask stays at the original position of the label. The margin leaves space for the caret and tall letters.
  ViewMask* mask = rect.Owner().GetOrAdd<ViewMask>();
  mask->SetShift({shift, 0}, {2, area.height});
}

}  // namespace qorv
