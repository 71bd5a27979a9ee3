// A label that shows a localised text with arguments, and is updated when the language changes.
#pragma once

#include "engine/screen/Label.h"

namespace qorv {

class LocalizationText;
class MadlibBlock;

class ILocalizedText {
 public:
  virtual ~ILocalizedText() = default;
  virtual LocalizationText* GetLocalizationText() const = 0;
  virtual void SetLocalizationText(LocalizationText* a_text) = 0;
  virtual MadlibBlock* MadLibs() const = 0;             // never null
  virtual void SetMadLibs(MadlibBlock* a_madLibs) = 0;  // null clears the present arguments
  virtual bool ForceUpper() const = 0;
  virtual void SetForceUpper(bool a_forces) = 0;
  virtual bool ForceLower() const = 0;
  virtual void SetForceLower(bool a_forces) = 0;
  // Updates the widget after changes.
  virtual void RefreshText() = 0;
};

class LocalizedText : public Label, public ILocalizedText {
  QORV_TYPE(LocalizedText, Label)
 public:
  LocalizedText();

  LocalizationText* GetLocalizationText() const override;
  void SetLocalizationText(LocalizationText* a_text) override;
  MadlibBlock* MadLibs() const override;
  void SetMadLibs(MadlibBlock* a_madLibs) override;
  bool ForceUpper() const override { return m_bForceUpper; }  // takes precedence over ForceLower
  void SetForceUpper(bool a_forces) override { m_bForceUpper = a_forces; }
  bool ForceLower() const override { return m_bForceLower; }
  void SetForceLower(bool a_forces) override { m_bForceLower = a_forces; }

  void RefreshText() override;
  // The text before its case is changed. If there are no arguments, mark-up in the text is not evaluated.
  std::string GenerateDisplayString() const;

  void OnStarted() override;

 private:
  void ShowOwnText();

  Ref<LocalizationText> m_text;
  Ref<MadlibBlock> m_madLibs;  // never null
  bool m_bForceUpper = false;
  bool m_bForceLower = false;
};

// Shows the text in small capitals, with a larger first letter of the text or of each word.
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
