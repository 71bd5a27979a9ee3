// Lets code in inner folders show localised texts. Their classes belong to the localisation, which installs its
// implementation here. Without it, no text is shown.
#pragma once

#include <string>

#include "foundation/Port.h"

namespace qorv {

class LocalizationText;
class MadlibBlock;
class Value;

// A text widget that holds a localised text with its arguments, and is updated when the player changes the language.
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

class LocalizedTextPort : public PortOf<LocalizedTextPort> {
 public:
  virtual ~LocalizedTextPort() = default;

  virtual std::string Text(LocalizationText& /*a_text*/) { return {}; }
  virtual std::string GetStringWithFormat(LocalizationText& /*a_text*/, MadlibBlock& /*a_args*/) { return {}; }
  virtual bool Empty(const MadlibBlock& /*a_args*/) { return true; }
  // Adds or replaces an argument (see MadlibBlock::AddArg).
  virtual void AddArg(MadlibBlock& /*a_args*/, const std::string& /*a_token*/, const Value& /*a_value*/) {}

  static LocalizedTextPort& None();
};

}  // namespace qorv
