// A label that shows a localised text with its arguments and reads it anew when the language changes.
#pragma once

#include "engine/screen/Label.h"
#include "platform/ports/LocalizedTextPort.h"

namespace qorv {

class LocalizedText : public Label, public ILocalizedText {
  QORV_TYPE(LocalizedText, Label)
 public:
  LocalizedText();

  LocalizationText* GetLocalizationText() const override;
  void SetLocalizationText(LocalizationText* a_text) override;
  MadlibBlock* MadLibs() const override;
  void SetMadLibs(MadlibBlock* a_madLibs) override;
  bool ForceUpper() const override { return m_bForceUpper; }  // wins over lower case
  void SetForceUpper(bool a_forces) override { m_bForceUpper = a_forces; }
  bool ForceLower() const override { return m_bForceLower; }
  void SetForceLower(bool a_forces) override { m_bForceLower = a_forces; }

  void RefreshText() override;
  // Before its letter case is forced. Without arguments the mark-up of the text shows as it stands.
  std::string GenerateDisplayString() const;

  void OnStarted() override;
  void OnDestroyed() override;

 private:
  void ShowOwnText();

  Ref<LocalizationText> m_text;
  Ref<MadlibBlock> m_madLibs;  // never none
  bool m_bForceUpper = false;
  bool m_bForceLower = false;
};

// In small capitals: the first letter, or that of each word, is larger.
class LocalizedTextPlus final : public LocalizedText {
  QORV_TYPE(LocalizedTextPlus, LocalizedText)
 public:
  LocalizedTextPlus() = default;

  bool m_bForceSmallCaps = false;
  bool m_bCapEachWord = false;
  int32_t m_smallCapsTallSize = 60;
  int32_t m_smallCapsShortSize = 50;

  void RefreshText() override;
  static std::string ToSmallCaps(std::string_view a_text, int32_t a_tall, int32_t a_small, bool a_capEachWord);
};

}  // namespace qorv
