// A text of the game by its section and key, as screens, templates and settings store it. It reads as the text of the
// player's language, which is looked up once per language; a text that was not found is looked for again at each read.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "foundation/Object.h"

namespace qorv {

class MadlibBlock;
class MadlibBlockList;

class LocalizationText : public Object {
  QORV_TYPE(LocalizationText, Object)
 public:
  static constexpr const char* NO_KEY = "??NO_LOCALIZATION_KEY??";
  static constexpr const char* DEFAULT_SECTION = "Global";

  LocalizationText() = default;
  LocalizationText(const LocalizationText& a_copy);  // without what was looked up
  LocalizationText& operator=(const LocalizationText& a_copy);
  // "Section_Key", split at the first underscore; throws without one.
  explicit LocalizationText(std::string_view a_sectionKey);
  LocalizationText(std::string a_section, std::string a_key);

  const std::optional<std::string>& Key() const { return m_localizationKey; }
  const std::string& Section() const { return m_localizationSection; }
  std::string SectionKey() const;

  const std::string& Text();
  bool IsLocaleOutOfDate() const;
  void GenerateText();
  std::string GetStringWithFormat(const MadlibBlockList& a_args);
  std::string GetStringWithFormat(const MadlibBlock& a_args);
  std::string ToString() const override;

  std::string m_localizationSection = DEFAULT_SECTION;
  std::optional<std::string> m_localizationKey;  // none and empty differ: only the latter is looked up

 private:
  std::string m_locale;
  std::string m_text;
  bool m_resolved = false;
};

}  // namespace qorv
