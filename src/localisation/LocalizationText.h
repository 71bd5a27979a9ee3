// A localised text, stored by section and key in screens, templates and settings. Text() returns it in the player's
// language. The result is cached until the language changes, unless the text was not found.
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
  LocalizationText(const LocalizationText& a_copy);  // does not copy the cached text
  LocalizationText& operator=(const LocalizationText& a_copy);
  // Splits "Section_Key" at the first underscore. Throws std::invalid_argument if there is none.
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
  std::optional<std::string> m_localizationKey;  // an empty key is looked up, nullopt is not

 private:
  std::string m_locale;
  std::string m_text;
  bool m_resolved = false;
};

}  // namespace qorv
