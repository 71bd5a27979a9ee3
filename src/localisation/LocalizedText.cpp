#include "localisation/LocalizedText.h"

#include "foundation/text/Letters.h"
#include "foundation/text/Utf16.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "localisation/QVLocale.h"
#include "localisation/StringTable.h"

namespace qorv {

QORV_DESCRIBE(LocalizedText) {
  QORV_FIELDS(m_text, m_bForceUpper, m_bForceLower);
}

QORV_DESCRIBE(LocalizedTextPlus) {
  QORV_FIELDS(m_bForceSmallCaps, m_bCapEachWord, m_smallCapsTallSize, m_smallCapsShortSize);
}

LocalizedText::LocalizedText() : m_text(New<LocalizationText>()), m_madLibs(New<MadlibBlock>()) {}

LocalizationText* LocalizedText::GetLocalizationText() const {
  return m_text.Get();
}
void LocalizedText::SetLocalizationText(LocalizationText* a_text) {
  m_text = a_text;
}
MadlibBlock* LocalizedText::MadLibs() const {
  return m_madLibs.Get();
}
void LocalizedText::SetMadLibs(MadlibBlock* a_madLibs) {
  if (a_madLibs) {
    m_madLibs = a_madLibs;
  } else {
    m_madLibs->Clear();
  }
}

std::string LocalizedText::GenerateDisplayString() const {
  if (!m_text) return "";
  return m_madLibs->Empty() ? m_text->Text() : m_text->GetStringWithFormat(*m_madLibs);
}

void LocalizedText::RefreshText() {
  std::string text = GenerateDisplayString();
  if (m_bForceUpper) {
    text = ToUpper(text);
  } else if (m_bForceLower) {
    text = ToLower(text);
  }
  SetText(std::move(text));
}

void LocalizedText::OnStarted() {
  Label::OnStarted();
  StringTable::Instance();  // must subscribe to OnTextsChanged before this text, to clear its cache first
  ShowOwnText();
  // Not removed in OnDestroyed: events skip destroyed components, and each removal copies the list of all texts.
  QVLocale::OnTextsChanged.Add(this, &LocalizedText::ShowOwnText);
}

// Without a key, the label keeps its present text.
void LocalizedText::ShowOwnText() {
  if (m_text && m_text->Key()) RefreshText();
}

void LocalizedTextPlus::RefreshText() {
  if (!m_bForceSmallCaps) return LocalizedText::RefreshText();
  SetText(ToSmallCaps(GenerateDisplayString(), m_smallCapsTallSize, m_smallCapsShortSize, m_bCapEachWord));
}

std::string LocalizedTextPlus::ToSmallCaps(std::string_view a_text, int32_t a_tall, int32_t a_small,
                                           bool a_capEachWord) {
  // The number of characters that the tags add for sizes of two digits. Spaces within that distance are skipped.
  constexpr size_t step = 18;
  std::u32string text;
  while (!a_text.empty()) text += TakeCharacter(a_text);
  if (text.empty()) return "";
  std::u32string open = U"<size=";
  for (const char digit : std::to_string(a_tall)) open += static_cast<char32_t>(digit);
  open += U">";
  const auto wrap = [&](size_t a_index) {
    text.insert(a_index + 1, U"</size>");
    text.insert(a_index, open);
  };
  wrap(0);
  for (size_t i = step; a_capEachWord && i < text.size();) {
    if (text[i++] != U' ' || i >= text.size()) continue;
    wrap(i);
    i += step;
  }
  std::string result = "<size=" + std::to_string(a_small) + ">";
  for (const char32_t character : text) AppendCharacter(result, character);
  return ToUpper(result + "</size>");
}

}  // namespace qorv
