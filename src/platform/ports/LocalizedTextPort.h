// How inner code puts localised texts on screen without knowing them: their classes belong to the localisation, which
// installs its side here. Without it such a text does not show.
#pragma once

#include <string>

#include "foundation/Port.h"

namespace qorv {

class LocalizationText;
class MadlibBlock;
class Value;

// A text on screen that keeps a localised text and the arguments for it, and follows the player's language.
class ILocalizedText {
 public:
  virtual ~ILocalizedText() = default;

  virtual LocalizationText* GetLocalizationText() const = 0;
  virtual void SetLocalizationText(LocalizationText* a_text) = 0;
  virtual MadlibBlock* MadLibs() const = 0;             // never none
  virtual void SetMadLibs(MadlibBlock* a_madLibs) = 0;  // none empties the present ones

  virtual bool ForceUpper() const = 0;
  virtual void SetForceUpper(bool a_forces) = 0;
  virtual bool ForceLower() const = 0;
  virtual void SetForceLower(bool a_forces) = 0;

  // Shows what was set.
  virtual void RefreshText() = 0;
};

class LocalizedTextPort : public PortOf<LocalizedTextPort> {
 public:
  virtual ~LocalizedTextPort() = default;

  virtual std::string Text(LocalizationText& /*a_text*/) { return {}; }
  virtual std::string GetStringWithFormat(LocalizationText& /*a_text*/, MadlibBlock& /*a_args*/) { return {}; }
  virtual bool Empty(const MadlibBlock& /*a_args*/) { return true; }
  // Whole numbers of 32 and 64 bits, floats, texts, localised texts and other objects.
  virtual void AddArg(MadlibBlock& /*a_args*/, const std::string& /*a_token*/, const Value& /*a_value*/) {}

  static LocalizedTextPort& None();
};

}  // namespace qorv
